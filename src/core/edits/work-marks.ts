import { wallClockNow } from '../../basics/time';
import { haveSame, sameJson, withList, withSettings } from '../../basics/unchanged';
import { workHoursBetween } from '../calendar/work-time';
import { workMarksOf } from '../cost/over-time';
import { pricesOf } from '../cost/rates';
import { type Activity, hoursDone } from '../schedule/activity';
import { hasGoneAlong } from '../schedule/along-duration';
import { activityCalendar, findActivity, findAssignment } from '../schedule/lookups';
import { ownDataDate, ownProject } from '../schedule/own-project';
import type { Assignment, WorkMark } from '../schedule/resources';
import type { Schedule } from '../schedule/schedule';
import { doneSpan, type WorkSpan } from '../schedule/work-spans';
import { dateBefore } from './earlier-plan';

/**
 * An edited project in which each assignment remembers how much had been done of it, and until when, before something about it
 * changed: who works, how much is left, or at what price. What is recorded later then leaves the weeks before alone. Hours that
 * people enter follow no duration, so of those each data date leaves a mark. A run that changes work is such an edit too.
 */
export function withWorkMarks(before: Schedule, after: Schedule): Schedule {
  const havePrices =
    haveSame(['pricePerUnit', 'prices', 'rates'], before.resources, after.resources) &&
    haveSame(['pricePerUnit', 'prices', 'rates'], before.roles ?? [], after.roles ?? []);
  const haveDate = before.dataDate === after.dataDate && before.projects === after.projects;
  if (before.assignments === after.assignments && havePrices && haveDate) return after;
  const assignments = after.assignments.map((one, place) => {
    const beside = before.assignments[place];
    if (one === beside && havePrices && (haveDate || one.actualQty === 0)) return one;
    const was = beside?.id === one.id ? beside : findAssignment(before.assignments, one.id);
    const activity = findActivity(before.activities, one.activityId);
    if (!activity || activity.status === 'not-started') return one;
    const isEntered = was !== undefined && !haveDate && !hasGoneAlong(activity, was);
    const isOther =
      !sameJson(was?.doneBefore, one.doneBefore) ||
      (was && hasOtherPrice(before, was, after, one)) ||
      (isEntered && was.workMarks?.at(-1)?.qty !== was.actualQty);
    const marks = isOther ? markedNow(before, after, activity, was) : was?.workMarks;
    const isOpen = findActivity(after.activities, one.activityId)?.status !== 'not-started';
    const workMarks = isOpen && marks ? corrected(marks, one) : undefined;
    return workMarks === one.workMarks ? one : withSettings(one, { workMarks });
  });
  return withList(after, 'assignments', assignments);
}

/** The marks of an assignment once less was done of it than had been recorded: the last weeks lose it. */
function corrected(marks: readonly WorkMark[], { actualQty: qty, actualCost: cost }: Assignment): readonly WorkMark[] {
  return marks.some((mark) => mark.qty > qty)
    ? marks.map((mark) => (mark.qty > qty ? { ...mark, qty, cost } : mark))
    : marks;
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

/**
 * The marks of an assignment with one for what has been done of it so far. Of those for the same date, the first holds: what is
 * told after it may have been done later.
 */
function markedNow(before: Schedule, after: Schedule, activity: Activity, was?: Assignment): readonly WorkMark[] {
  const [today, next] = [before, after].map((schedule) => ownDataDate(schedule, activity));
  const isMovingOn = today !== null && next !== null && next > today;
  const [earlier, later] = isMovingOn ? [today, next] : [dateBefore(before, activity), today ?? wallClockNow()];
  const span = doneSpan(before, activity, later);
  if (!span) return [];
  const { actualQty: qty = 0, actualCost: cost = 0 } = was ?? {};
  const marks = was ? workMarksOf(before, activity, was, span) : [];
  // Some record first and set the data date then, others the other way round: then, all was done by the date before.
  const isRecordedFirst =
    earlier === null ||
    earlier <= span.from ||
    ownProject(isMovingOn ? after : before, activity).earlierPlan?.isClosed ||
    marks.some((mark) => mark.date >= earlier) ||
    hasDoneMore(before, activity, was, { from: span.from, to: earlier });
  const date = isRecordedFirst ? span.to : Math.min(earlier, span.to);
  const known = marks.filter((mark) => mark.date <= date);
  return known.at(-1)?.date === date ? known : [...known, { date, qty, cost }];
}

/** Whether far more is recorded of work under way than there was time for. */
function hasDoneMore(schedule: Schedule, activity: Activity, work: Assignment | undefined, { from, to }: WorkSpan) {
  const hours = workHoursBetween(activityCalendar(schedule, activity), from, to);
  const { originalDurationHours } = activity;
  const done = work?.budgetQty ? (work.actualQty / work.budgetQty) * (originalDurationHours ?? 0) : hoursDone(activity);
  return done > 1.5 * hours;
}
