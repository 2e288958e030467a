/*
 * Two commands that open the same dialog, 'taskInfo', through the store of the interface, the
 * second one passing 'notes' along; both are enabled by hasTask and share one action name.
 */
import { Info, StickyNote } from 'lucide-react';
import type { Command } from '../commands/command';
import { hasTask } from '../commands/tasks/selected-tasks';
import { mspUiStore } from '../state/msp-ui-store';

/** Shows all that is known of the selected task. */
export const openTaskInformation: Command = {
  label: 'Information…',
  icon: Info,
  keys: ['Shift+F2'],
  enabled: hasTask,
  action: 'Task Information',
  run: () => mspUiStore.getState().open('taskInfo'),
};

export const openTaskNotes: Command = {
  label: 'Notes…',
  icon: StickyNote,
  enabled: hasTask,
  action: 'Task Information',
  run: () => mspUiStore.getState().open('taskInfo', 'notes'),
};
