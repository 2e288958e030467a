import { Database, Save, SaveAll } from 'lucide-react';
import { messageOf } from '../../basics/errors';
import { overlayStore } from '../../state/overlay-store';
import { showMessage } from '../../ui/dialogs/questions';
import { type Command, hasProject } from '../command';
import { dismissSaveFailure, saveProjectToBackend } from './save-to-backend';

export const openProjectList: Command = {
  label: 'Open from database…',
  icon: Database,
  keys: ['Ctrl+O'],
  inFields: 'always',
  action: 'Opening the project list',
  run: () => overlayStore.setState({ isProjectListOpen: true }),
};

export const saveProject: Command = {
  label: 'Save',
  icon: Save,
  keys: ['Ctrl+S'],
  enabled: hasProject,
  action: 'Save',
  run: () => saveProjectToBackend().catch(showInAlert),
};

/** The keys are pressed in the middle of work. The notice of a failure is enough: an alert would be typed away unread. */
export const saveProjectByKeys: Command = {
  ...saveProject,
  inFields: 'always',
  whileCovered: true,
  run: () => saveProjectToBackend().catch(() => {}),
};

export const saveAsNew: Command = {
  label: 'Save as new',
  icon: SaveAll,
  enabled: hasProject,
  action: 'Save',
  run: () => saveProjectToBackend(true).catch(showInAlert),
};

/** Several presses that ended in one failure show it once. */
async function showInAlert(error: unknown): Promise<void> {
  if (dismissSaveFailure()) await showMessage(messageOf(error));
}
