import { roundTo } from '../../../basics/numbers';
import { withList } from '../../../basics/unchanged';
import { costOfWorkDone, withWork } from '../../cost/assignment-costs';
import { besideUse } from '../../cost/cost-of-use';
import { patchActivity } from '../../edits/change-activities';
import { withWorkOver } from '../../edits/work-over-duration';
import { plannedFinish } from '../../engine/planned-dates';
import { type Activity, hoursDone, isMilestone } from '../../schedule/activity';
import { goesAlong, unitsOf } from '../../schedule/along-duration';
import { findActivity } from '../../schedule/lookups';
import { type Assignment, hasLeft } from '../../schedule/resources';
import type { Schedule } from '../../schedule/schedule';
import { isWork, unitsOver, withOwnUnits, workAt } from '../../schedule/work-units';
import { taskHours } from '../dates/task-hours';
import { withUnitsFromWork, workLeft } from './assignment-work';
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
    if (assignment.activityId !== taskId || !isWork(schedule, assignment) || hasLeft(assignment)) return assignment;
    if (taskTypeOf(task) === 'fixed-work') {
      return withUnitsFromWork(schedule, task, withOwnUnits(assignment, previousHours));
    }
    return withWorkOver(schedule, assignment, previousHours, hours);
  });
  return withList(schedule, 'assignments', assignments);
}

/** The same once the task is complete: all of that work is done. What people entered for it stays. */
export function recalculateWorkDone(schedule: Schedule, task: Activity): Schedule {
  const asOpen = patchActivity(schedule, task.id, { status: 'in-progress' });
  const recalculated = recalculateAssignmentWork(asOpen, task.id, taskHours(task)).assignments;
  const hasNoRest = taskHours(findActivity(schedule.activities, task.id)!) <= hoursDone(task);
  const assignments = schedule.assignments.map((was, place) => {
    const now = recalculated[place];
    if (now === was) return was;
    if (!isEntered(task, was)) return allDone(asOpen, now);
    // With its units, hours that do not go with them can still be told the next time.
    const entered = withOwnUnits(was, taskHours(task));
    const isCut = hasNoRest && was.remainingQty > 0;
    return isCut ? { ...withWork(schedule, entered, was.actualQty), remainingCost: 0 } : entered;
  });
  return withList(schedule, 'assignments', assignments);
}

function isEntered(task: Activity, assignment: Assignment): boolean {
  const { actualQty, budgetQty } = assignment;
  if (task.status === 'complete') {
    const hours = taskHours(task);
    return [budgetQty, workAt(assignment, unitsOver(assignment, hours), hours)].some(
      (work) => Math.abs(actualQty - work) > 0.01,
    );
  }
  return !goesAlong(task, unitsOf(assignment));
}

/** Of less work than was recorded, what the last of it had cost is not to be paid any more. */
function allDone(schedule: Schedule, assignment: Assignment): Assignment {
  return besideUse(schedule, assignment, (units) => {
    const { budgetQty, actualQty, actualCost, remainingCost } = units;
    const cost = budgetQty < actualQty ? costOfWorkDone(units, budgetQty) : actualCost + remainingCost;
    return { ...units, actualQty: budgetQty, remainingQty: 0, actualCost: roundTo(cost, 2), remainingCost: 0 };
  });
}

/**
 * Has the duration of a task follow the work of its assignments: beside what is done of it, it lasts as long as the longest
 * of what they have left.
 */
export function durationFromWork(schedule: Schedule, task: Activity, assignments: readonly Assignment[]): Schedule {
  if (isMilestone(task) || task.status === 'complete') return schedule;
  const hours = longestWork(schedule, task, assignments);
  const before = task.originalDurationHours ?? 0;
  if (hours <= 0 || Math.abs(hours - before) < 0.01) return schedule;
  const left = roundTo(hours - hoursDone(task), 2);
  const duration = { originalDurationHours: hours, remainingDurationHours: left };
  const patch = { ...duration, finish: plannedFinish(schedule, { ...task, ...duration }) };
  const keepsUnits = (one: Assignment) => one.activityId === task.id && isWork(schedule, one);
  const paced = schedule.assignments.map((one) => (keepsUnits(one) ? withOwnUnits(one, before) : one));
  return patchActivity(withList(schedule, 'assignments', paced), task.id, patch);
}

/** The hours for which the longest of its assignments keeps a task busy; 0 when none has anything left to do. */
export function longestWork(schedule: Schedule, task: Activity, assignments: readonly Assignment[]): number {
  let longest = 0;
  for (const assignment of assignments) {
    const units = isWork(schedule, assignment) ? unitsOver(assignment, task.originalDurationHours) : 0;
    if (units > 0) longest = Math.max(longest, workLeft(task, assignment) / units);
  }
  return longest > 0 ? roundTo(hoursDone(task) + longest, 2) : 0;
}
