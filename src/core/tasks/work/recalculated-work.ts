import { roundTo } from '../../../basics/numbers';
import { withList } from '../../../basics/unchanged';
import { patchActivity } from '../../edits/change-activities';
import { plannedFinish } from '../../engine/planned-dates';
import { type Activity, hoursDone, hoursToDo, isMilestone } from '../../schedule/activity';
import { findActivity } from '../../schedule/lookups';
import type { Assignment } from '../../schedule/resources';
import type { Schedule } from '../../schedule/schedule';
import { taskHours } from '../dates/task-hours';
import { isWork, unitsOver, withOwnUnits, withUnitsFromWork, withWork } from './assignment-work';
import { taskTypeOf } from './task-type';

/**
 * Has the work of a task's resources follow its new duration, or their units where the work is fixed. The duration that it
 * had before tells the units of assignments that come without.
 */
export function recalculateAssignmentWork(schedule: Schedule, taskId: string, previousHours: number): Schedule {
  const task = findActivity(schedule.activities, taskId);
  if (!task || task.status === 'complete') return schedule;
  const hours = taskHours(task);
  const assignments = schedule.assignments.map((assignment) => {
    if (assignment.activityId !== taskId || !isWork(schedule, assignment)) return assignment;
    if (taskTypeOf(task) === 'fixed-work') return withUnitsFromWork(assignment, hours);
    // Without any time, no work tells any more how many there were.
    const lasting = hours > 0 ? assignment : withOwnUnits(assignment, previousHours);
    const work = roundTo(unitsOver(lasting, previousHours) * hours, 2);
    return Math.abs(work - assignment.budgetQty) < 0.01 ? assignment : withWork(schedule, lasting, work);
  });
  return withList(schedule, 'assignments', assignments);
}

/** Has the duration of a task follow the work of its assignments: it lasts as long as the longest. */
export function durationFromWork(schedule: Schedule, task: Activity, assignments: readonly Assignment[]): Schedule {
  if (isMilestone(task) || task.status === 'complete') return schedule;
  const hours = longestWork(schedule, task, assignments);
  const before = task.originalDurationHours ?? 0;
  if (hours <= 0 || Math.abs(hours - before) < 0.01) return schedule;
  // Whoever joins a task or leaves it, what is done of its work stays done.
  const left = hoursDone(task) === 0 ? hours : roundTo((hours * hoursToDo(task)) / before, 2);
  const duration = { originalDurationHours: hours, remainingDurationHours: left };
  const patch = { ...duration, finish: plannedFinish(schedule, { ...task, ...duration }) };
  const keepsUnits = (one: Assignment) => one.activityId === task.id && isWork(schedule, one);
  const paced = schedule.assignments.map((one) => (keepsUnits(one) ? withOwnUnits(one, before) : one));
  return patchActivity(withList(schedule, 'assignments', paced), task.id, patch);
}

/** The hours for which the longest of its assignments keeps a task busy; 0 without any work. */
export function longestWork(schedule: Schedule, task: Activity, assignments: readonly Assignment[]): number {
  let longest = 0;
  for (const assignment of assignments) {
    const units = isWork(schedule, assignment) ? unitsOver(assignment, task.originalDurationHours) : 0;
    if (units > 0) longest = Math.max(longest, assignment.budgetQty / units);
  }
  return roundTo(longest, 2);
}
