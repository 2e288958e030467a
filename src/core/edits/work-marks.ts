import { type Time, wallClockNow } from '../../basics/time';
import { sameJson, withList, withSettings } from '../../basics/unchanged';
import { pricesOf } from '../cost/rates';
import type { Activity } from '../schedule/activity';
import { findActivity, findAssignment } from '../schedule/lookups';
import { ownDataDate } from '../schedule/own-project';
import type { Assignment } from '../schedule/resources';
import type { Schedule } from '../schedule/schedule';
import { doneSpan } from '../schedule/work-spans';

/**
 * An edited project in which each assignment remembers how much had been done of it, and until when, before something about it
 * changed: who works, how much is left, or at what price. What is recorded later then leaves the weeks before alone. A run that
 * changes work is such an edit too.
 */
export function withWorkMarks(before: Schedule, after: Schedule): Schedule {
  const havePrices = before.resources === after.resources && before.roles === after.roles;
  if (before.assignments === after.assignments && havePrices) return after;
  const assignments = after.assignments.map((one, place) => {
    const beside = before.assignments[place];
    if (one === beside && havePrices) return one;
    const was = beside?.id === one.id ? beside : findAssignment(before.assignments, one.id);
    const isOther = !sameJson(was?.doneBefore, one.doneBefore) || (was && hasOtherPrice(before, was, after, one));
    const workMarks = isOther ? markedNow(before, was, one) : was?.workMarks;
    return workMarks === one.workMarks ? one : withSettings(one, { workMarks });
  });
  return withList(after, 'assignments', assignments);
}

/** Whether the work on an assignment is charged otherwise. A dated price that comes into force was known before. */
function hasOtherPrice(before: Schedule, was: Assignment, after: Schedule, now: Assignment): boolean {
  const [old, next] = [pricesOf(before, was), pricesOf(after, now)];
  if (old?.holder === next?.holder && old?.level === next?.level) return false;
  const [told, tells] = [old, next].map(
    (one) => one && [one.level, one.holder.pricePerUnit, one.holder.prices, one.holder.rates],
  );
  return !sameJson(told, tells);
}

/** The marks of an assignment with one for what has been done of it so far. Of those for the same date, the first holds. */
function markedNow(before: Schedule, was: Assignment | undefined, { activityId }: Assignment): Assignment['workMarks'] {
  const activity = findActivity(before.activities, activityId);
  const { actualQty: qty = 0, actualCost: cost = 0, workMarks = [] } = was ?? {};
  const date = activity && doneUntil(before, activity);
  if (date == null) return undefined;
  const marks = workMarks.filter((mark) => mark.date <= date);
  return marks.at(-1)?.date === date ? marks : [...marks, { date, qty, cost }];
}

/** Until when all was done that is recorded of an activity; null before it has begun. */
function doneUntil(schedule: Schedule, activity: Activity): Time | null {
  return doneSpan(schedule, activity, ownDataDate(schedule, activity) ?? wallClockNow())?.to ?? null;
}
