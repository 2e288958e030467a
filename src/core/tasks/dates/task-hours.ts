import { type Activity, hoursToDo, isMilestone } from '../../schedule/activity';

/** The working hours that a task takes. A milestone takes none, whatever its file says. */
export function taskHours(task: Activity): number {
  return isMilestone(task) ? 0 : (task.originalDurationHours ?? 0);
}

/** The working hours that are left of a task. */
export function hoursLeft(task: Activity): number {
  return task.status === 'complete' ? 0 : hoursToDo(task);
}
