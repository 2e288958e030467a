import { roundTo } from '../../../basics/numbers';
import { withQuantity, withWork } from '../../cost/assignment-costs';
import { besideUse, costOfUse, costOfUseIn, withUse } from '../../cost/cost-of-use';
import { hoursOpen, joining } from '../../edits/assigning';
import type { Activity } from '../../schedule/activity';
import { fromNowOn } from '../../schedule/along-duration';
import { byId, findActivity } from '../../schedule/lookups';
import type { Assignment, Resource } from '../../schedule/resources';
import type { Schedule } from '../../schedule/schedule';
import { unitsOver } from '../../schedule/work-units';
import { taskHours } from '../dates/task-hours';
import { isMaterial, textOfUnits } from '../texts/resource-names';
import { assignmentQuantity } from './daily-loading';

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
  const more = atUnits(assignment, units);
  // Each of those who work may cost something by being used, also once that is spent.
  const changed = withUse(more, costOfUse(schedule, more) - costOfUseIn(schedule, assignment));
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

/** An assignment at other units. The pace that its source gave it would have the task take as long as before. */
function atUnits(assignment: Assignment, units: number): Assignment {
  const hasPace = assignment.remainingPerHour !== undefined;
  return { ...assignment, units, ...(hasPace && { pacedDurationHours: 0 }) };
}

/** An assignment that takes the share of each working hour at which what is left of its work fills the rest of its task. */
export function withUnitsFromWork(schedule: Schedule, task: Activity, assignment: Assignment): Assignment {
  const hours = hoursOpen(task);
  const work = workLeft(task, assignment);
  if (hours <= 0 || work === 0) return assignment;
  const units = roundTo(work / hours, 3);
  return units === (assignment.units ?? 1)
    ? assignment
    : fromNowOn(
        task,
        besideUse(schedule, assignment, (one) => atUnits(one, units)),
      );
}
