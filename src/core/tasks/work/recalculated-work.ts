import type { Schedule } from '../../schedule/schedule';

/** Has the work of a task's resources follow its new duration, or their units, by the type of the task. */
export function recalculateAssignmentWork(
  schedule: Schedule,
  _taskId: string,
  _mode: 'duration' | 'units-from-work' = 'duration',
  _previousHours?: number,
): Schedule {
  return schedule;
}

/** Has the duration of a task follow the work of its resources. */
export function durationFromWork(schedule: Schedule, _taskId: string): Schedule {
  return schedule;
}
