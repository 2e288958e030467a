import { DiamondPlus, ListPlus, Trash2 } from 'lucide-react';
import type { RowRef } from '../../core/tasks/outline/outline-rows';
import { type Command, hasProject } from '../command';

export const insertTask: Command = {
  label: 'Insert Task',
  icon: ListPlus,
  keys: ['Ins'],
  enabled: hasProject,
  action: 'Insert task',
  run: () => {},
};

export const insertMilestone: Command = {
  label: 'Insert Milestone',
  icon: DiamondPlus,
  enabled: hasProject,
  action: 'Insert milestone',
  run: () => {},
};

/** Deletes the selected tasks and summary tasks. */
export const deleteSelectedRows: Command = {
  label: 'Delete Task',
  icon: Trash2,
  keys: ['Del'],
  enabled: hasProject,
  action: 'Delete task',
  run: () => {},
};

/** Adds a task whose name was typed below the last row of the sheet; null when there is no row. Gives its id. */
export function newTaskFromBlankRow(_text: string, _lastRow: RowRef | null): string | null {
  return null;
}
