import { roundTo } from '../../../basics/numbers';
import { patchActivity } from '../../edits/change-activities';
import { type Activity, isMilestone } from '../../schedule/activity';
import { assignmentsOf } from '../../schedule/activity-records';
import { findActivity } from '../../schedule/lookups';
import type { Assignment } from '../../schedule/resources';
import type { Schedule } from '../../schedule/schedule';
import { changeWork, isWork, unitsOver, withWork } from './assignment-work';
import { hoursDone } from './hours-done';
import { plannedFinish } from './planned-finish';
import { taskTypeOf } from './task-type';

/**
 * Has the work of a task's resources follow its new duration, or their units, by the type of the task. The duration that
 * it had before tells the units of assignments that come without.
 */
export function recalculateAssignmentWork(
  schedule: Schedule,
  taskId: string,
  mode: 'duration' | 'units-from-work' = 'duration',
  previousHours?: number,
): Schedule {
  const task = findActivity(schedule.activities, taskId);
  if (!task || task.status === 'complete') return schedule;
  const hours = isMilestone(task) ? 0 : (task.originalDurationHours ?? 0);
  const unitsFollow = mode === 'units-from-work' || taskTypeOf(task) === 'fixed-work';
  return changeWork(schedule, taskId, (assignment) => {
    if (unitsFollow) return withUnitsFromWork(assignment, hours);
    const work = roundTo(unitsOver(assignment, previousHours) * hours, 2);
    return Math.abs(work - assignment.budgetQty) < 0.01 ? assignment : withWork(schedule, assignment, work);
  });
}

function withUnitsFromWork(assignment: Assignment, hours: number): Assignment {
  if (hours <= 0) return assignment;
  const units = roundTo(assignment.budgetQty / hours, 3);
  return units === (assignment.units ?? 1) ? assignment : { ...assignment, units };
}

/** Has the duration of a task follow the work of its resources: it lasts as long as its longest assignment. */
export function durationFromWork(schedule: Schedule, taskId: string): Schedule {
  const task = findActivity(schedule.activities, taskId);
  if (!task || isMilestone(task) || task.status === 'complete') return schedule;
  const hours = longestWork(schedule, task);
  if (hours <= 0 || Math.abs(hours - (task.originalDurationHours ?? 0)) < 0.01) return schedule;
  const duration = { originalDurationHours: hours, remainingDurationHours: Math.max(0, hours - hoursDone(task)) };
  return patchActivity(schedule, taskId, { ...duration, finish: plannedFinish(schedule, { ...task, ...duration }) });
}

/** The hours for which the longest assignment keeps a task busy; 0 without any work. */
export function longestWork(schedule: Schedule, task: Activity): number {
  let longest = 0;
  for (const assignment of assignmentsOf(schedule, task.id)) {
    if (!isWork(schedule, assignment)) continue;
    const units = unitsOver(assignment, task.originalDurationHours);
    if (units > 0) longest = Math.max(longest, assignment.budgetQty / units);
  }
  return roundTo(longest, 2);
}
