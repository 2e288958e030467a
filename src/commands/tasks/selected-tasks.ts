import { type ProjectStoreState, projectStore } from '../../state/project-store';
import { selectedTasksInRowOrder } from '../../state/task-selection';
import { setStatusText } from '../commit-schedule';

/** The rule of all commands that need a selected task. */
export function hasTask({ schedule, selectedActivity }: ProjectStoreState): boolean {
  return schedule !== null && selectedActivity !== null;
}

/** The selected tasks in row order. Without one, the status line asks for it. */
export function neededTasks(): string[] {
  const ids = selectedTasksInRowOrder();
  if (projectStore.getState().schedule && ids.length === 0) setStatusText('Select a task first.');
  return ids;
}
