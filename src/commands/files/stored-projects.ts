/*
 * Commands for projects in the database: two open the project list at one of its tabs by setting
 * projectListTab in the overlay store, three save the open project through saveProjectToBackend.
 * The two menu saves go through saveOrAlert, which shows a failure in a message, while the save by
 * keys drops the rejection.
 */
import { Database, DatabaseZap, Save, SaveAll } from 'lucide-react';
import { messageOf } from '../../basics/errors';
import { overlayStore } from '../../state/overlay-store';
import { showMessage } from '../../ui/dialogs/questions';
import { type Command, hasProject } from '../command';
import { saveProjectToBackend } from './save-to-backend';

export const openProjectList: Command = {
  label: 'Open from database…',
  icon: Database,
  keys: ['Ctrl+O'],
  inFields: 'always',
  action: 'Opening the project list',
  run: () => overlayStore.setState({ projectListTab: 'database' }),
};

export const importP6: Command = {
  label: 'Import from P6…',
  icon: DatabaseZap,
  action: 'Opening the P6 import',
  run: () => overlayStore.setState({ projectListTab: 'p6' }),
};

export const saveProject: Command = {
  label: 'Save',
  icon: Save,
  keys: ['Ctrl+S'],
  takesTyping: true,
  enabled: hasProject,
  action: 'Save',
  run: () => saveOrAlert(false),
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
  takesTyping: true,
  enabled: hasProject,
  action: 'Save',
  run: () => saveOrAlert(true),
};

/** Several presses may end in one failure. */
let lastTold: unknown;

async function saveOrAlert(asNew: boolean): Promise<void> {
  try {
    await saveProjectToBackend(asNew);
  } catch (error) {
    // Errors are compared as objects, not by their text: one that several calls share is told
    // once, a new one with the same words is shown again. It is remembered before the await, so a
    // second press finds it while the message is open.
    if (error === lastTold) return;
    lastTold = error;
    await showMessage(messageOf(error));
  }
}
