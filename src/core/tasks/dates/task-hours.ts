import { type Activity, hoursToDo, isMilestone } from '../../schedule/activity';

/** The working hours that a task takes. A milestone takes none, whatever its file says. */
export function taskHours(task: Activity): number {
  return isMilestone(task) ? 0 : (task.originalDurationHours ?? 0);
}

/** The working hours that have been done on a task. As in scheduling, a started task that says no more has all to do. */
export function hoursDone(task: Activity): number {
  if (task.status === 'not-started') return 0;
  return Math.max(0, (task.originalDurationHours ?? 0) - hoursToDo(task));
}

/** The working hours that are left of a task. */
export function hoursLeft(task: Activity): number {
  return task.status === 'complete' ? 0 : hoursToDo(task);
}
