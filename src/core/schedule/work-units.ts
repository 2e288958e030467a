import { roundTo } from '../../basics/numbers';
import { assignmentsOf } from './activity-records';
import { assigneeType } from './lookups';
import type { Assignment } from './resources';
import type { Schedule } from './schedule';

/*
 * The work of an assignment is its units, which are its share of each working hour, times the duration of its activity.
 */

/** Whether the quantity of an assignment is work, as that of people and machines is, and not of a material. */
export function isWork({ resources }: Pick<Schedule, 'resources'>, assignment: Assignment): boolean {
  const type = assigneeType(resources, assignment);
  return type !== undefined && type !== 'material';
}

/** The assignments of an activity whose quantity is work. */
export function workOn(schedule: Schedule, activityId: string): Assignment[] {
  return assignmentsOf(schedule, activityId).filter((one) => isWork(schedule, one));
}

/** Units as a whole percent, which is what planners see and type. */
export function wholeUnits(units: number): number {
  return Math.round(units * 100);
}

/**
 * The share of each working hour that an assignment takes of a duration. Units are rounded, so where the work agrees with
 * them it says more exactly how much that is.
 */
export function unitsOver(assignment: Assignment, hours: number | null | undefined): number {
  const { units } = assignment;
  const share = shareOfWork(assignment, hours);
  return units === undefined || wholeUnits(units) === wholeUnits(share) ? share : units;
}

/** An assignment that keeps its share of each working hour when its work and the duration no longer tell it. */
export function withOwnUnits(assignment: Assignment, hours: number): Assignment {
  const isTold = assignment.units !== undefined || assignment.budgetQty === 0;
  return isTold ? assignment : { ...assignment, units: unitsOver(assignment, hours) };
}

/**
 * The work of an assignment once its activity takes other hours than before. It may be for a part of these only, or by another
 * calendar, so it keeps its share of them, whatever its units.
 */
export function workOver(assignment: Assignment, previousHours: number, hours: number): number {
  return workAt(assignment, shareOfWork(assignment, previousHours), hours);
}

/** The work of an assignment that takes a share of each hour of a duration. */
export function workAt({ doneBefore }: Assignment, share: number, hours: number): number {
  const { hours: since, qty } = doneBefore ?? { hours: 0, qty: 0 };
  return roundTo(qty + share * Math.max(0, hours - since), 6);
}

/** What the work of an assignment is of a duration. Units tell it only where there is no work, or no time for it. */
export function shareOfWork({ units, budgetQty, doneBefore }: Assignment, hours: number | null | undefined): number {
  const since = (hours ?? 0) - (doneBefore?.hours ?? 0);
  const work = budgetQty - (doneBefore?.qty ?? 0);
  return since > 0 && (work !== 0 || units === undefined) ? work / since : (units ?? 1);
}
