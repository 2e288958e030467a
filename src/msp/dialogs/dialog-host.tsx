import type { ComponentType } from 'react';
import { type MspDialogKey, mspUiStore } from '../../state/msp-ui-store';
import { projectStore } from '../../state/project-store';
import { MspProjectOptionsDialog } from './project-options-dialog';
import { MspTaskInformationDialog } from './task-information/task-information-dialog';

const dialogs: Record<MspDialogKey, ComponentType> = {
  taskInfo: MspTaskInformationDialog,
  options: MspProjectOptionsDialog,
};

/** Draws the one open dialog. All but the options need an open project. */
export function MspDialogHost() {
  const key = mspUiStore.useValue(({ dialog }) => dialog);
  const opened = projectStore.useValue((state) => state.opened);
  const hasProject = projectStore.useValue(({ schedule }) => schedule !== null);
  const OpenDialog = key && dialogs[key];
  // A project may arrive under a dialog, which then starts afresh: it holds the values of the one before.
  return OpenDialog && (hasProject || key === 'options') ? <OpenDialog key={`${key} ${opened}`} /> : null;
}
