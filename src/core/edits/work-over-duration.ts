import { withList } from '../../basics/unchanged';
import { repriced, withWork } from '../cost/assignment-costs';
import { type Activity, isMilestone, isSummaryLike } from '../schedule/activity';
import { byId } from '../schedule/lookups';
import type { Assignment } from '../schedule/resources';
import type { Schedule } from '../schedule/schedule';
import { isWork, withOwnUnits, workOver } from '../schedule/work-units';

/**
 * An edited project in which the work on an activity that has not begun follows its new duration, where its type keeps the
 * units per time. The same work in other time is done by more or fewer people, whose use may cost something. What the edit itself
 * says of that work holds. What is typed key by key is one edit, and began with another project than the one before the last key.
 */
export function withWorkOverDuration(before: Schedule, after: Schedule, begun = before): Schedule {
  if (before.activities === after.activities) return after;
  const isUsePaid = after.resources.some(({ costPerUse }) => costPerUse);
  const lasting = new Map<string, (assignment: Assignment) => Assignment>();
  for (const [place, now] of after.activities.entries()) {
    const beside = before.activities[place];
    if (now === beside || !isOpen(now) || !(isUsePaid || keepsUnitsPerTime(now))) continue;
    const was = beside?.id === now.id ? beside : byId(before.activities).get(now.id);
    if (!was || was.originalDurationHours === now.originalDurationHours || !isOpen(was)) continue;
    const first = byId(begun.activities).get(now.id) ?? was;
    if (!keepsUnitsPerTime(was) || !keepsUnitsPerTime(now)) lasting.set(now.id, (one) => repriced(begun, after, one));
    else lasting.set(now.id, (one) => withWorkOver(after, one, hoursOf(first), hoursOf(now)));
  }
  if (lasting.size === 0) return after;
  const earlier = byId(before.assignments);
  const firsts = byId(begun.assignments);
  const assignments = after.assignments.map((one) => {
    const change = lasting.get(one.activityId);
    if (!change || earlier.get(one.id) !== one || !isWork(after, one)) return one;
    return change(firsts.get(one.id) ?? one);
  });
  return withList(after, 'assignments', assignments);
}

const hoursOf = ({ originalDurationHours }: Activity) => originalDurationHours ?? 0;

function isOpen(activity: Activity): boolean {
  return activity.status === 'not-started' && !isMilestone(activity) && !isSummaryLike(activity);
}

function keepsUnitsPerTime({ durationType }: Activity): boolean {
  return durationType?.endsWith('-time') ?? false;
}

function withWorkOver(schedule: Schedule, assignment: Assignment, previousHours: number, hours: number): Assignment {
  const work = workOver(assignment, previousHours, hours);
  if (Math.abs(work - assignment.budgetQty) < 0.01) return assignment;
  // Without any time, no work tells any more how many there were.
  return withWork(schedule, hours > 0 ? assignment : withOwnUnits(assignment, previousHours), work);
}
