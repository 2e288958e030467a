import { roundTo } from '../../../basics/numbers';
import { withQuantity } from '../../cost/assignment-costs';
import { fromNowOn, hoursOpen, joining } from '../../edits/assigning';
import type { Activity } from '../../schedule/activity';
import { byId, findActivity } from '../../schedule/lookups';
import type { Assignment, Resource } from '../../schedule/resources';
import type { Schedule } from '../../schedule/schedule';
import { taskHours } from '../dates/task-hours';
import { isMaterial, textOfUnits, wholeUnits } from '../texts/resource-names';
import { assignmentQuantity } from './daily-loading';

/** Whether the quantity of an assignment is work, as that of people and machines is, and not of a material. */
export function isWork({ resources }: Pick<Schedule, 'resources'>, { resourceId }: Assignment): boolean {
  const resource = byId(resources).get(resourceId);
  return resource !== undefined && !isMaterial(resource);
}

/** An assignment with another quantity in all, and what that costs. What has been done of it stays. */
export function withWork(schedule: Schedule, assignment: Assignment, budgetQty: number): Assignment {
  const budgeted = withQuantity(schedule, assignment, 'budget', budgetQty);
  return withQuantity(schedule, budgeted, 'remaining', Math.max(0, budgetQty - assignment.actualQty));
}

/** What an assignment still has to do of its work: all of it, as long as its task has not begun. */
export function workLeft({ status }: Activity, { budgetQty, remainingQty }: Assignment): number {
  return status === 'not-started' ? budgetQty : remainingQty;
}

/** An assignment that has another amount of work left to do. */
export function withWorkLeft(schedule: Schedule, task: Activity, assignment: Assignment, hours: number): Assignment {
  const done = task.status === 'not-started' ? 0 : assignment.actualQty;
  return withWork(schedule, assignment, roundTo(done + hours, 2));
}

/**
 * An assignment at other units from now on. Where the duration of its task is fixed, it has more or less left to do. Those of
 * a material are its quantity in all, whatever the duration.
 */
export function withUnits(
  schedule: Schedule,
  task: Activity,
  assignment: Assignment,
  units: number,
  isFixedDuration: boolean,
): Assignment {
  if (isMaterial(resourceOf(schedule, assignment)))
    return fromNowOn(task, ofQuantity(schedule, task, assignment, units));
  const changed = atUnits(assignment, units);
  if (task.status === 'complete') return changed;
  const work = isFixedDuration ? withWorkLeft(schedule, task, changed, units * hoursOpen(task)) : changed;
  return fromNowOn(task, work);
}

/** No more can have been used than there is; of complete work, all has been. */
function ofQuantity(schedule: Schedule, { status }: Activity, assignment: Assignment, quantity: number): Assignment {
  const { units: _, ...material } = assignment;
  const used = status === 'complete' ? quantity : Math.min(material.actualQty, quantity);
  const isAsBooked = used === material.actualQty;
  return withWork(schedule, isAsBooked ? material : withQuantity(schedule, material, 'actual', used), quantity);
}

/** A resource that comes to a task at some units. */
export function joiningAt(schedule: Schedule, task: Activity, resource: Resource, units: number): Assignment {
  if (!isMaterial(resource)) return joining(schedule, task, { resource }, units);
  return withUnits(schedule, task, joining(schedule, task, { resource }), units, true);
}

/**
 * The units of an assignment as planners see and type them: the quantity of a material, else the share of the working time. A
 * mere cost is none, so it has only units that were typed.
 */
export function shownUnits(schedule: Schedule, assignment: Assignment): number {
  const { activityId, budgetQty, units = 1 } = assignment;
  if (isMaterial(resourceOf(schedule, assignment))) return assignmentQuantity(assignment) || budgetQty;
  const task = findActivity(schedule.activities, activityId);
  return task && budgetQty > 0 ? unitsOver(assignment, taskHours(task)) : units;
}

/** The same as a text: "50%", "80 m3". */
export function unitsText(schedule: Schedule, assignment: Assignment): string {
  return textOfUnits(resourceOf(schedule, assignment), shownUnits(schedule, assignment));
}

function resourceOf({ resources }: Schedule, { resourceId }: Assignment): Resource | undefined {
  return byId(resources).get(resourceId);
}

/**
 * The share of each working hour that an assignment takes of a duration. Units are rounded, so where the work agrees with
 * them it says more exactly how much that is. Where there are no units, the work alone tells.
 */
export function unitsOver({ units, budgetQty, doneBefore }: Assignment, hours: number | null | undefined): number {
  const since = (hours ?? 0) - (doneBefore?.hours ?? 0);
  const worked = since > 0 ? (budgetQty - (doneBefore?.qty ?? 0)) / since : undefined;
  if (worked === undefined) return units ?? 1;
  return units === undefined || wholeUnits(units) === wholeUnits(worked) ? worked : units;
}

/** An assignment at other units. The pace that its source gave it would have the task take as long as before. */
export function atUnits(assignment: Assignment, units: number): Assignment {
  const hasPace = assignment.remainingPerHour !== undefined;
  return { ...assignment, units, ...(hasPace && { pacedDurationHours: 0 }) };
}

/** An assignment that keeps its share of each working hour when its work and the duration no longer tell it. */
export function withOwnUnits(assignment: Assignment, hours: number): Assignment {
  const isTold = assignment.units !== undefined || assignment.budgetQty === 0;
  return isTold ? assignment : { ...assignment, units: unitsOver(assignment, hours) };
}

/** An assignment that takes the share of each working hour at which what is left of its work fills the rest of its task. */
export function withUnitsFromWork(task: Activity, assignment: Assignment): Assignment {
  const hours = hoursOpen(task);
  const work = workLeft(task, assignment);
  if (hours <= 0 || work === 0) return assignment;
  const units = roundTo(work / hours, 3);
  return units === (assignment.units ?? 1) ? assignment : fromNowOn(task, atUnits(assignment, units));
}
