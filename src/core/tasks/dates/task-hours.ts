import { type Activity, hoursToDo } from '../../schedule/activity';

/** The working hours that have been done on a task. As in scheduling, a started task that says no more has all to do. */
export function hoursDone(task: Activity): number {
  if (task.status === 'not-started') return 0;
  return Math.max(0, (task.originalDurationHours ?? 0) - hoursToDo(task));
}
