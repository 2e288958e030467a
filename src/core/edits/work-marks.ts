import { type Time, wallClockNow } from '../../basics/time';
import { haveSame, sameJson, withList, withSettings } from '../../basics/unchanged';
import { workHoursBetween } from '../calendar/work-time';
import { marksSoFar, workMarksOf } from '../cost/over-time';
import { pricesOf } from '../cost/rates';
import { type Activity, isSummaryLike } from '../schedule/activity';
import { hasGoneAlong } from '../schedule/along-duration';
import { activityCalendar, findActivity, placeOfAssignment, stateFinder } from '../schedule/lookups';
import { ownDataDate, ownProject } from '../schedule/own-project';
import { type Assignment, hasLeft, type WorkMark } from '../schedule/resources';
import type { Schedule } from '../schedule/schedule';
import { doneSpan } from '../schedule/work-spans';
import { isWork, unitsOver } from '../schedule/work-units';

/*
 * How much had been done of an assignment by a date. What is recorded later leaves the weeks before that alone.
 */

type Marks = readonly WorkMark[];
const none: Marks = [];

/**
 * An edited project in which each assignment remembers how much had been done of it: by each data date that moves on over work
 * under way, and when somebody comes or leaves or gets another price.
 */
export function withWorkMarks(before: Schedule, after: Schedule): Schedule {
  const havePrices =
    haveSame(priceFields, before.resources, after.resources) &&
    haveSame(priceFields, before.roles ?? [], after.roles ?? []);
  const haveDate = before.dataDate === after.dataDate && before.projects === after.projects;
  if (before.assignments === after.assignments && havePrices && haveDate) return after;
  const stateBefore = stateFinder(before.assignments, placeOfAssignment);
  const assignments = after.assignments.map((one) => {
    const was = stateBefore(one);
    if (one === was && havePrices && (haveDate || one.actualQty === 0)) return one;
    return withMarks(one, marksAfter(before, after, was, one));
  });
  return withList(after, 'assignments', assignments);
}

/** A project from a file or an earlier build, which has no marks: what it holds was done by its data date. */
export function withMarksOfFile(schedule: Schedule): Schedule {
  const begun = schedule.activities.filter(({ status }) => status === 'in-progress');
  if (begun.length === 0) return schedule;
  const underWay = new Map(begun.map((activity) => [activity.id, activity]));
  const assignments: Assignment[] = [];
  for (const one of schedule.assignments) {
    if (one.workMarks) return schedule;
    const activity = one.actualQty === 0 ? undefined : underWay.get(one.activityId);
    const date = activity && ownDataDate(schedule, activity);
    const isKnown = !activity || date == null || activity.actualStart! >= date;
    assignments.push(isKnown ? one : withMarks(one, marked(schedule, activity, one, date)));
  }
  return withList(schedule, 'assignments', assignments);
}

const priceFields = ['pricePerUnit', 'prices', 'rates'] as const;

function withMarks(assignment: Assignment, workMarks: Marks): Assignment {
  if (sameJson(workMarks, assignment.workMarks ?? none)) return assignment;
  return workMarks.length > 0 ? { ...assignment, workMarks } : withSettings(assignment, { workMarks: undefined });
}

/** The marks of an assignment after an edit. */
function marksAfter(before: Schedule, after: Schedule, was: Assignment | undefined, now: Assignment): Marks {
  const [activity, later] = [before, after].map(({ activities }) => findActivity(activities, now.activityId));
  if (later?.status === 'not-started') return [];
  const known = now.workMarks ?? none;
  if (!activity || !later) return known;
  const hasOtherStart = activity.actualStart !== null && activity.actualStart !== later.actualStart;
  // What goes along with a level of effort has then been done at other times.
  if (hasOtherStart && isSummaryLike(later) && was && hasGoneAlong(activity, was)) return [];
  const [today, next] = [before, after].map((schedule) => ownDataDate(schedule, activity) ?? wallClockNow());
  if (next <= today || hasOtherStart) {
    return isHandedOn(before, after, was, now) ? marked(before, activity, was, today, known) : known;
  }
  // What is recorded together with a new data date was done between the two.
  const isTold = now.actualQty !== (was?.actualQty ?? 0);
  const marks = was ? markedOver({ before, after }, later, { ...was, workMarks: known }, today, next, isTold) : known;
  const earlier = marks.filter(({ date }) => date < next);
  return isTold && later.status === 'in-progress' ? marked(after, later, now, next, earlier) : marks;
}

/** Whether somebody comes to some work or leaves it, or what is recorded has another price than what comes. */
function isHandedOn(before: Schedule, after: Schedule, was: Assignment | undefined, now: Assignment): boolean {
  if (!was || hasLeft(was) !== hasLeft(now)) return true;
  const [old, next] = [pricesOf(before, was), pricesOf(after, now)];
  const isSame = old?.holder === next?.holder && old?.level === next?.level;
  if (isSame || was.workMarks?.at(-1)?.qty === was.actualQty) return false;
  // A dated price that comes into force was known before.
  const [told, tells] = [old, next].map(
    (one) => one && [one.level, one.holder.pricePerUnit, one.holder.prices, one.holder.rates],
  );
  return !sameJson(told, tells);
}

/**
 * The marks of an assignment over which a data date moves on. Some record first what was done by the next date, and set that then.
 * Others set it first, and record what was done by it.
 */
function markedOver(
  { before, after }: { before: Schedule; after: Schedule },
  later: Activity,
  was: Assignment,
  today: Time,
  next: Time,
  isTold: boolean,
): Marks {
  const { actualQty: qty, workMarks = [] } = was;
  const activity = findActivity(before.activities, was.activityId)!;
  if (activity.status !== 'in-progress' || qty === 0 || hasLeft(was)) return workMarks;
  // What was taken back since is missing in the last weeks.
  const known = marksSoFar(was) ?? [];
  // What goes along with a level of effort, the last run has found out.
  const isFound = isTold || (isSummaryLike(activity) && hasGoneAlong(activity, was));
  if (!isFound && isAhead(before, activity, was, known.at(-1), today, next))
    return marked(after, later, was, next, known);
  // So it may be with this work where it was so with other.
  const isClosed = !isFound && ownProject(after, activity).earlierPlan?.isClosed;
  const earlier = known.filter(({ date }) => date < today);
  return isClosed ? marked(before, activity, was, next, known) : marked(before, activity, was, today, earlier);
}

/**
 * Whether work was recorded for the time from one data date to the next before that was set. Where nothing had been marked before,
 * only far more work than there was time for tells it.
 */
function isAhead(
  schedule: Schedule,
  activity: Activity,
  work: Assignment,
  last: WorkMark | undefined,
  today: Time,
  next: Time,
): boolean {
  const { actualQty, budgetQty } = work;
  const { actualStart, originalDurationHours } = activity;
  const perHour = Math.max(budgetQty / (originalDurationHours || 1), unitsOver(work, originalDurationHours));
  const within = (from: Time, to: Time) => perHour * workHoursBetween(activityCalendar(schedule, activity), from, to);
  if (!last) return actualStart! >= today || (isWork(schedule, work) && actualQty > 2 * within(actualStart!, today));
  // A little more work is a correction. How much of a material is used up, no pace tells.
  const least = isWork(schedule, work) ? within(today, next) / 4 : 0;
  return last.date >= today && actualQty - last.qty > least;
}

/** Some marks with one for what has been done of an assignment as of a date. Of those for the same date, the first holds. */
function marked(
  schedule: Schedule,
  activity: Activity,
  work: Assignment | undefined,
  date: Time,
  marks: Marks = [],
): Marks {
  const span = doneSpan(schedule, activity, date);
  if (!span) return marks;
  const { actualQty: qty = 0, actualCost: cost = 0 } = work ?? {};
  const known = (marks.length === 0 && work ? workMarksOf(schedule, activity, work, span) : marks).filter(
    (mark) => mark.date <= span.to,
  );
  return known.at(-1)?.date === span.to ? known : [...known, { date: span.to, qty, cost }];
}
