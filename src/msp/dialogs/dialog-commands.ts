import { Info, Settings2, StickyNote } from 'lucide-react';
import { type Command, hasProject } from '../../commands/command';
import { hasTask } from '../../commands/tasks/selected-tasks';
import { type MspDialogKey, mspUiStore } from '../../state/msp-ui-store';

export const openTaskInformation = opening('taskInfo', {
  label: 'Information…',
  icon: Info,
  keys: ['Shift+F2'],
  enabled: hasTask,
});

export const openTaskNotes = opening('taskInfo', { label: 'Notes…', icon: StickyNote, enabled: hasTask }, 'notes');

/** The resources of the selected task. */
export const openTaskResources = opening(
  'taskInfo',
  { label: 'Resources…', icon: Info, enabled: hasProject },
  'resources',
);

export const openProjectOptions = opening('options', { label: 'Project Options…', icon: Settings2 });

/** The command that opens a dialog of this layout, on a given tab. */
function opening(dialog: MspDialogKey, face: Omit<Command, 'action' | 'run'>, tab?: string): Command {
  return { ...face, action: 'Opening the dialog', run: () => mspUiStore.getState().open(dialog, tab) };
}
