import { type Time, wallClockNow } from '../../basics/time';
import { haveSame, sameJson, withList, withSettings } from '../../basics/unchanged';
import { workHoursBetween } from '../calendar/work-time';
import { marksSoFar, workMarksOf } from '../cost/over-time';
import { pricesOf } from '../cost/rates';
import { type Activity, hoursDone } from '../schedule/activity';
import { hasGoneAlong } from '../schedule/along-duration';
import { activityCalendar, findActivity, findAssignment } from '../schedule/lookups';
import { ownDataDate, ownProject } from '../schedule/own-project';
import { type Assignment, hasLeft, type WorkMark } from '../schedule/resources';
import type { Schedule } from '../schedule/schedule';
import { doneSpan } from '../schedule/work-spans';
import { dateBefore } from './earlier-plan';

type Marks = readonly WorkMark[];

/**
 * An edited project in which each assignment remembers how much had been done of it, and until when, before something about it
 * changed: who works, how much is left, or at what price. What is recorded later then leaves the weeks before alone. Hours that
 * people enter follow no duration, so of those each data date leaves a mark. A run that changes work is such an edit too, and so is
 * the next issue of a file, which tells what was done by its own date. What is typed key by key began with another project than
 * the one before the last key.
 */
export function withWorkMarks(
  begun: Schedule,
  after: Schedule,
  { before = begun, isIssue = false }: { before?: Schedule; isIssue?: boolean } = {},
): Schedule {
  const havePrices =
    haveSame(priceFields, begun.resources, after.resources) &&
    haveSame(priceFields, begun.roles ?? [], after.roles ?? []);
  const haveDate = begun.dataDate === after.dataDate && begun.projects === after.projects;
  if (begun.assignments === after.assignments && havePrices && haveDate) return after;
  const assignments = after.assignments.map((one, place) => {
    const beside = begun.assignments[place];
    if (one === beside && havePrices && (haveDate || one.actualQty === 0)) return one;
    const was = beside?.id === one.id ? beside : findAssignment(begun.assignments, one.id);
    // What the edit itself says of its marks holds, as where the whole project is moved.
    const known = before === begun ? was : findAssignment(before.assignments, one.id);
    if (!sameJson(one.workMarks, known?.workMarks)) return one;
    const workMarks = marksAfter(begun, after, was, one, isIssue);
    return workMarks === one.workMarks ? one : withSettings(one, { workMarks });
  });
  return withList(after, 'assignments', assignments);
}

const priceFields = ['pricePerUnit', 'prices', 'rates'] as const;

/** The marks of an assignment after an edit, with one more where something about it has changed. */
function marksAfter(
  before: Schedule,
  after: Schedule,
  was: Assignment | undefined,
  now: Assignment,
  isIssue: boolean,
): Marks | undefined {
  const [activity, later] = [before, after].map(({ activities }) => findActivity(activities, now.activityId));
  if (!activity || activity.status === 'not-started' || later?.status === 'not-started') return undefined;
  const [today, next] = [before, after].map((schedule) => ownDataDate(schedule, activity) ?? wallClockNow());
  if (!was || hasLeft(was) !== hasLeft(now) || hasOtherPrice(before, was, after, now)) {
    return markedBy(before, activity, was, today);
  }
  // Hours that people enter follow no duration, so a data date that moves on over them leaves a mark.
  const marks = marksSoFar(was);
  const isEntered = marks?.at(-1)?.qty !== was.actualQty && !hasGoneAlong(activity, was);
  if (next > today && isEntered && later?.actualStart === activity.actualStart) {
    const isFirst = !isIssue && [before, after].some((schedule) => wasRecordedFirst(schedule, activity, was, today));
    return markedBy(before, activity, was, isFirst ? next : today);
  }
  // As long as the data date stays, less may have been typed by mistake.
  if (sameJson(was.doneBefore, now.doneBefore)) return next > today ? marks : was.workMarks;
  const earlier = isIssue ? null : dateBefore(before, activity);
  const isFirst = earlier === null || wasRecordedFirst(before, activity, was, earlier);
  return markedBy(before, activity, was, isFirst ? today : earlier);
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
 * The marks of an assignment with one for what has been done of it as of a date. Of those for the same date, the first holds: what
 * is told after it may have been done later.
 */
function markedBy(schedule: Schedule, activity: Activity, was: Assignment | undefined, date: Time): Marks {
  const span = doneSpan(schedule, activity, date);
  if (!span) return [];
  const { actualQty: qty = 0, actualCost: cost = 0 } = was ?? {};
  // Work that goes on may be ahead of the data date, but not of an earlier one.
  const until = date < (ownDataDate(schedule, activity) ?? date) ? Math.min(date, span.to) : span.to;
  const marks = (was ? workMarksOf(schedule, activity, was, span) : []).filter((mark) => mark.date <= until);
  return marks.at(-1)?.date === until ? marks : [...marks, { date: until, qty, cost }];
}

/**
 * Some record first what was done by the next data date, and set that then. Others set it first: before they record anything, all
 * was done by the date before. Whoever has done far more than there was time for by then has recorded first.
 */
function wasRecordedFirst(schedule: Schedule, activity: Activity, work: Assignment, date: Time): boolean {
  const { actualStart, originalDurationHours } = activity;
  const { earlierPlan, periods = [] } = ownProject(schedule, activity);
  const { actualQty, budgetQty } = work;
  if (actualStart === null || actualStart >= date || earlierPlan?.isClosed) return true;
  if (periods.some((period) => period.date > date)) return true;
  if (marksSoFar(work)?.some((mark) => mark.date >= date && mark.qty !== actualQty)) return true;
  const hours = workHoursBetween(activityCalendar(schedule, activity), actualStart, date);
  const done = budgetQty ? (actualQty / budgetQty) * (originalDurationHours ?? 0) : hoursDone(activity);
  return done > 1.5 * hours;
}
