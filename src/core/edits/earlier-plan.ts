import type { Time } from '../../basics/time';
import { wantsNoRun } from '../engine/run-inputs';
import { type Activity, hoursDone, hoursToDo, isScheduledByHand, isSummaryLike } from '../schedule/activity';
import { countedActivities } from '../schedule/counted';
import { type DatedProjects, ownDataDate, waitsForDataDate } from '../schedule/data-dates';
import { byId } from '../schedule/lookups';
import type { Schedule } from '../schedule/schedule';
import { earliestStart } from '../schedule/span';
import { withDataDate } from './data-date';
import { withProjectEdges } from './kept-edges';

/**
 * A project as it was before its data date moved on. A run puts all that has not begun off to the new one, so what went as
 * planned until then is told by the plan before.
 */
export interface EarlierPlan {
  schedule: Schedule;
  /** It had been edited since its last scheduling run. */
  isDue: boolean;
}

/**
 * The earlier plan after a change of the project. As long as no progress is recorded, it outlasts a corrected data date. When
 * the project gets another start, its plan moves along.
 */
export function earlierPlanAfter(
  earlier: EarlierPlan | null,
  before: Schedule,
  after: Schedule,
  isDue: boolean,
): EarlierPlan | null {
  if (haveSameDataDates(before, after)) return earlier;
  const isCorrected = earlier !== null && !hasProgressSince(earlier.schedule, before);
  const plan = isCorrected ? earlier : { schedule: before, isDue };
  const hasMovedOn = (after.dataDate ?? 0) > (plan.schedule.dataDate ?? 0) || plan.schedule.noStatusDate;
  return hasMovedOn && before.plannedStart === after.plannedStart ? plan : null;
}

/** That of a project which is opened: null, unless its data date had moved on since its last scheduling run. */
export function earlierPlanOf(schedule: Schedule): EarlierPlan | null {
  const isLeftBehind = (activity: Activity) => {
    const { status, start, projectId, constraint } = activity;
    const isFreeToMove = !isScheduledByHand(activity) && !constraint?.type.startsWith('mandatory-');
    if (status !== 'not-started' || start === null || !isFreeToMove) return false;
    return waitsForDataDate(schedule, projectId) && start < (ownDataDate(schedule, projectId) ?? start);
  };
  const dataDate = earliestStart(countedActivities(schedule.activities).filter(isLeftBehind));
  return dataDate === null ? null : { schedule: withDataDate(schedule, dataDate), isDue: false };
}

/**
 * The project with the dates that it would have by its earlier plan, as it has been edited since; `scheduled` makes a
 * scheduling run. What was said since then to be left of work under way is left from the new data date on.
 */
export function withEarlierPlan(
  schedule: Schedule,
  earlier: EarlierPlan,
  scheduled: (schedule: Schedule) => Schedule,
): Schedule {
  const then = earlier.schedule;
  const withDatesOfThen = Object.fromEntries([
    ...Object.entries(schedule).filter(([field]) => !dateFields.has(field)),
    ...Object.entries(then).filter(([field]) => dateFields.has(field)),
  ]) as unknown as Schedule;
  // The site may have got other hours since.
  const datedBack = withProjectEdges(then, withDatesOfThen);
  if (!earlier.isDue && wantsNoRun(then, datedBack)) return then;
  const before = byId(then.activities);
  const activities = schedule.activities.map((activity) => {
    const date = isToldAnew(before.get(activity.id), activity) ? ownDataDate(schedule, activity.projectId) : null;
    return date === null
      ? activity
      : { ...activity, suspendDate: date, resumeDate: latestOf(date, activity.resumeDate) };
  });
  return scheduled({ ...datedBack, activities });
}

const dateFields: ReadonlySet<string> = new Set<keyof DatedProjects>([
  'dataDate',
  'noStatusDate',
  'idleStatusDate',
  'projects',
]);

function latestOf(date: Time, other: Time | null | undefined): Time {
  return Math.max(date, other ?? date);
}

/** Whether what is left of work under way was given since. That of a task which got another duration was not. */
function isToldAnew(before: Activity | undefined, now: Activity): boolean {
  if (now.status !== 'in-progress') return false;
  const left = before?.status === 'in-progress' ? hoursToDo(before) : (now.originalDurationHours ?? 0);
  return hoursToDo(now) !== left && hoursDone(now) !== (before ? hoursDone(before) : 0);
}

function hasProgressSince(before: Schedule, after: Schedule): boolean {
  const earlier = byId(before.activities);
  return after.activities.some((now) => {
    const was = earlier.get(now.id);
    // Each run says anew how far a level of effort is.
    if (was === undefined || was === now || isSummaryLike(now)) return false;
    return progressFields.some((field) => was[field] !== now[field]);
  });
}

const progressFields = ['status', 'actualStart', 'actualFinish', 'percentComplete'] as const;

function haveSameDataDates(one: Schedule, other: Schedule): boolean {
  const isSame = (a: Partial<Schedule>, b: Partial<Schedule> = {}) =>
    a.dataDate === b.dataDate && Boolean(a.noStatusDate) === Boolean(b.noStatusDate);
  return (
    isSame(one, other) && (one.projects ?? []).every(({ rest }, place) => isSame(rest, other.projects?.[place]?.rest))
  );
}
