import { roundTo } from '../../../basics/numbers';
import { chargedAnew, costOfUse, withWork } from '../../cost/assignment-costs';
import { fromNowOn, hoursOpen } from '../../edits/assigning';
import type { Activity } from '../../schedule/activity';
import { byId, findActivity } from '../../schedule/lookups';
import type { Assignment } from '../../schedule/resources';
import type { Schedule } from '../../schedule/schedule';
import { unitsOver, wholeUnits } from '../../schedule/work-units';
import { taskHours } from '../dates/task-hours';

/** What an assignment still has to do of its work: all of it, as long as its task has not begun. */
export function workLeft({ status }: Activity, { budgetQty, remainingQty }: Assignment): number {
  return status === 'not-started' ? budgetQty : remainingQty;
}

/** An assignment that has another amount of work left to do. */
export function withWorkLeft(schedule: Schedule, task: Activity, assignment: Assignment, hours: number): Assignment {
  const done = task.status === 'not-started' ? 0 : assignment.actualQty;
  return withWork(schedule, assignment, roundTo(done + hours, 2));
}

/** An assignment at other units from now on. Where the duration of its task is fixed, it has more or less left to do. */
export function withUnits(
  schedule: Schedule,
  task: Activity,
  assignment: Assignment,
  units: number,
  isFixedDuration: boolean,
): Assignment {
  const changed = atUnits(schedule, assignment, units);
  if (task.status === 'complete') return changed;
  const work = isFixedDuration ? withWorkLeft(schedule, task, changed, units * hoursOpen(task)) : changed;
  return fromNowOn(task, work);
}

/**
 * The units of an assignment as planners see and type them. A quantity of a material and a mere cost are no share of the
 * working time, so they have only units that were typed.
 */
export function shownUnits({ activities, resources }: Schedule, assignment: Assignment): number {
  const { activityId, resourceId, budgetQty, units = 1 } = assignment;
  const task = findActivity(activities, activityId);
  const isShare = budgetQty > 0 && byId(resources).get(resourceId)?.type !== 'material';
  return task && isShare ? unitsOver(assignment, taskHours(task)) : units;
}

/** The same as a text: "50%". */
export function unitsText(schedule: Schedule, assignment: Assignment): string {
  return `${wholeUnits(shownUnits(schedule, assignment))}%`;
}

/** An assignment at other units. The pace that its source gave it would have the task take as long as before. */
export function atUnits(schedule: Schedule, assignment: Assignment, units: number): Assignment {
  const hasPace = assignment.remainingPerHour !== undefined;
  const changed = { ...assignment, units, ...(hasPace && { pacedDurationHours: 0 }) };
  // Each of those who work may cost something by itself.
  return costOfUse(schedule, assignment) === 0 ? changed : chargedAnew(schedule, assignment, changed);
}

/** An assignment that takes the share of each working hour at which what is left of its work fills the rest of its task. */
export function withUnitsFromWork(schedule: Schedule, task: Activity, assignment: Assignment): Assignment {
  const hours = hoursOpen(task);
  const work = workLeft(task, assignment);
  if (hours <= 0 || work === 0) return assignment;
  const units = roundTo(work / hours, 3);
  return units === (assignment.units ?? 1) ? assignment : fromNowOn(task, atUnits(schedule, assignment, units));
}
