import { clamp, roundTo } from '../../basics/numbers';
import { dayMs, isSameDay, later, minuteMs, type Time, utcDayStart } from '../../basics/time';
import { withList } from '../../basics/unchanged';
import { workHoursBetween } from '../calendar/work-time';
import { withoutBuckets } from '../cost/assignment-costs';
import { finishFrom, plannedFinish, startBefore } from '../engine/planned-dates';
import type { ActivityPatch } from '../schedule/activity';
import { type Activity, type ActivityStatus, isMilestone, isSummaryLike } from '../schedule/activity';
import { ownDataDate } from '../schedule/data-dates';
import { finishOn, startOn } from '../schedule/day-edges';
import { activityCalendar, byId } from '../schedule/lookups';
import { leftAfter } from '../schedule/percent-complete';
import type { Assignment } from '../schedule/resources';
import type { Schedule } from '../schedule/schedule';
import { mapActivities, withPatch } from './change-activities';
import { withDataDate } from './data-date';

/** What changes with an activity's status: its actual dates, percent complete and what remains. */
export function statusChange(activity: Activity, status: ActivityStatus, dataDate: Time | null): Partial<Activity> {
  const actualStart = activity.actualStart ?? activity.start ?? dataDate;
  switch (status) {
    case 'not-started':
      return {
        status,
        actualStart: null,
        actualFinish: null,
        percentComplete: 0,
        remainingDurationHours: activity.originalDurationHours,
      };
    case 'in-progress':
      return { status, actualStart, actualFinish: null, ...reopened(activity) };
    case 'complete':
      return {
        status,
        actualStart,
        actualFinish: later(actualStart, activity.actualFinish ?? activity.finish ?? dataDate),
        percentComplete: 100,
        remainingDurationHours: 0,
      };
  }
}

/**
 * What a percentage that is given for an activity changes; with all of it, that is complete. Of the type Duration, what is
 * left follows; the other types measure something else, and leave it alone.
 */
export function percentChange(activity: Activity, percentComplete: number, dataDate: Time | null): Partial<Activity> {
  const { status, pctType = 'duration', originalDurationHours: hours } = activity;
  if (percentComplete === 100) return statusChange(activity, 'complete', dataDate);
  if (percentComplete === 0 && status === 'not-started') return { percentComplete };
  const isLeft = hours !== null && (pctType === 'duration' || status === 'complete');
  return {
    ...statusChange(activity, 'in-progress', dataDate),
    percentComplete,
    ...(isLeft && { remainingDurationHours: leftAfter(hours, percentComplete) }),
  };
}

/** What changes with the hours that are left of an activity. Work under way that goes by its duration is done with none. */
export function remainingChange(activity: Activity, hours: number | null, dataDate: Time | null): Partial<Activity> {
  const { status, pctType = 'duration', originalDurationHours } = activity;
  const isDone = hours === 0 && status === 'in-progress' && pctType === 'duration' && Boolean(originalDurationHours);
  return isDone ? statusChange(activity, 'complete', dataDate) : { remainingDurationHours: hours };
}

/**
 * What changes with the time at which an activity really began; without one, it has not begun. Null when it had been done
 * before that.
 */
export function actualStartChange(schedule: Schedule, activity: Activity, time: Time | null): ActivityPatch | null {
  const { status, actualFinish } = activity;
  if (time === null) {
    return status === 'not-started' ? { actualStart: null } : statusChange(activity, 'not-started', null);
  }
  if (isMilestone(activity)) return happened(activity, time, time);
  if (status === 'complete' && actualFinish !== null) {
    if (time <= actualFinish) return happened(activity, time, actualFinish);
    // Planners mostly see and give only days, and then the hours may stand the wrong way round.
    if (!isSameDay(time, actualFinish)) return null;
    const usual = startOn(schedule, time, activity);
    return happened(activity, usual < actualFinish ? usual : utcDayStart(time), actualFinish);
  }
  const begun = { status: 'in-progress', actualStart: time, start: time } as const;
  return { ...begun, finish: finishFrom(schedule, { ...activity, ...begun }) };
}

/**
 * What changes with the time at which an activity was really done; without one, some of it is left to do. Null when it
 * began only after that.
 */
export function actualFinishChange(schedule: Schedule, activity: Activity, time: Time | null): ActivityPatch | null {
  const { status, actualStart } = activity;
  if (time === null) {
    if (status !== 'complete') return { actualFinish: null };
    return statusChange(activity, actualStart === null || isMilestone(activity) ? 'not-started' : 'in-progress', null);
  }
  if (isMilestone(activity)) return happened(activity, time, time);
  const start = startOfDone(schedule, activity, time);
  if (start <= time) return happened(activity, start, time);
  if (!isSameDay(start, time)) return null;
  const usual = finishOn(schedule, time, activity);
  // Of a night shift, the last minute still shows that day.
  return happened(activity, start, usual > start ? usual : utcDayStart(time) + dayMs - minuteMs);
}

/** What follows when an activity that counted as complete is found to be only partly done. */
function reopened({ status, percentComplete, originalDurationHours: hours }: Activity): Partial<Activity> {
  if (status !== 'complete') return {};
  const done = Math.min(99, percentComplete);
  return { percentComplete: done, remainingDurationHours: hours === null ? null : leftAfter(hours, done) };
}

/** When an activity began that was done at a time: as recorded, else as planned, else as its duration tells. */
function startOfDone(schedule: Schedule, activity: Activity, finish: Time): Time {
  const { actualStart, start, projectId } = activity;
  if (actualStart === null) return start !== null && start < finish ? start : startBefore(schedule, activity, finish);
  // A start ahead of the data date was never recorded: a percentage has made it of the plan.
  const dataDate = ownDataDate(schedule, projectId);
  const isFromPlan = dataDate !== null && actualStart >= dataDate;
  return actualStart > finish && isFromPlan ? startBefore(schedule, activity, finish) : actualStart;
}

function happened(activity: Activity, start: Time, finish: Time): ActivityPatch {
  return { ...statusChange(activity, 'complete', null), actualStart: start, start, actualFinish: finish, finish };
}

/** What takes all progress from an activity, down to its steps. */
export function withoutProgress(activity: Activity): ActivityPatch {
  const { physicalPercent, steps } = activity;
  return {
    ...statusChange(activity, 'not-started', null),
    suspendDate: undefined,
    resumeDate: undefined,
    ...(physicalPercent !== undefined && { physicalPercent: 0 }),
    ...(steps?.some(({ pct }) => pct !== 0) && { steps: steps.map((step) => ({ ...step, pct: 0 })) }),
  };
}

/**
 * An assignment on which nothing has been done yet; the very same one when that is how it is. A plan by period of what
 * remained does not hold for more.
 */
export function withoutActuals(assignment: Assignment): Assignment {
  const { doneBefore, ...planned } = assignment;
  const { budgetQty, budgetCost, actualQty, actualCost, remainingQty, remainingCost } = planned;
  const isFresh = actualQty === 0 && actualCost === 0 && remainingQty === budgetQty && remainingCost === budgetCost;
  if (isFresh && !doneBefore) return assignment;
  const fresh = { ...planned, actualQty: 0, actualCost: 0, remainingQty: budgetQty, remainingCost: budgetCost };
  return remainingQty === budgetQty ? fresh : withoutBuckets(fresh);
}

/** Takes the progress from activities and the actuals from their assignments. */
export function removeProgress(
  schedule: Schedule,
  activityIds: Iterable<string>,
): { schedule: Schedule; changed: number } {
  const ids = new Set(activityIds);
  let changed = 0;
  const reset = mapActivities(schedule, (activity) => {
    const hasProgress = activity.status !== 'not-started' || activity.percentComplete !== 0;
    if (!ids.has(activity.id) || !hasProgress) return activity;
    changed++;
    return withPatch(activity, withoutProgress(activity));
  });
  const assignments = schedule.assignments.map((assignment) =>
    ids.has(assignment.activityId) ? withoutActuals(assignment) : assignment,
  );
  return { schedule: withList(reset, 'assignments', assignments), changed };
}

export interface ProgressResult {
  schedule: Schedule;
  started: number;
  finished: number;
  progressed: number;
}

/**
 * Records that everything went as planned up to a date, which becomes the data date. The plan is the project itself, unless
 * another state of it has the dates to go by.
 */
export function progressToDate(
  schedule: Schedule,
  date: Time,
  activityIds?: Iterable<string>,
  plan: Schedule = schedule,
): ProgressResult {
  const result = progressAsPlanned(schedule, plan, () => date, activityIds);
  return { ...result, schedule: withDataDate(result.schedule, date) };
}

/** The same up to the project's own data date; without one, nothing changes. */
export function progressToDataDate(
  schedule: Schedule,
  activityIds?: Iterable<string>,
  plan: Schedule = schedule,
): ProgressResult {
  return progressAsPlanned(schedule, plan, ({ projectId }) => ownDataDate(schedule, projectId), activityIds);
}

function progressAsPlanned(
  schedule: Schedule,
  plan: Schedule,
  dateOf: (activity: Activity) => Time | null,
  activityIds?: Iterable<string>,
): ProgressResult {
  const ids = activityIds && new Set(activityIds);
  const planned = byId(plan.activities);
  const result: ProgressResult = { schedule, started: 0, finished: 0, progressed: 0 };
  result.schedule = mapActivities(schedule, (activity) => {
    const { status } = activity;
    const { start, finish } = plannedDates(plan, planned.get(activity.id) ?? activity);
    const date = dateOf(activity);
    const isListed = !ids || ids.has(activity.id);
    if (!isListed || activity.inactive || status === 'complete' || isSummaryLike(activity)) return activity;
    if (date === null || start === null || finish === null || start >= date) return activity;
    if (status === 'not-started') result.started++;
    const actualStart = activity.actualStart ?? start;
    if (finish <= date) {
      result.finished++;
      const done = statusChange(activity, 'complete', date);
      return withPatch(activity, { ...done, actualStart, start: actualStart, actualFinish: finish, finish });
    }
    result.progressed++;
    const hours = workHoursBetween(activityCalendar(schedule, activity), Math.max(date, start), finish);
    const remaining = workWithin(activity, hours);
    return withPatch(activity, {
      status: 'in-progress',
      actualStart,
      start: actualStart,
      finish,
      remainingDurationHours: remaining,
      percentComplete: Math.max(activity.percentComplete, elapsedPercent(activity, remaining)),
    });
  });
  return result;
}

/** When an activity is worked on: what has not begun may have another duration since its dates were planned. */
function plannedDates(plan: Schedule, activity: Activity): Pick<Activity, 'start' | 'finish'> {
  const { type, status, taskMode, start, finish } = activity;
  const isByDuration = type === 'task' && status === 'not-started' && taskMode !== 'manual';
  return { start, finish: isByDuration ? plannedFinish(plan, activity) : finish };
}

/** The work that is done in the last hours of an activity, which may have pauses. */
function workWithin({ splits = [], originalDurationHours }: Activity, hours: number): number {
  return splits
    .toSorted((a, b) => b.at - a.at)
    .reduce((rest, { at, gap }) => {
      const behind = (originalDurationHours ?? 0) - at;
      return gap > 0 && rest > behind ? Math.max(behind, rest - gap) : rest;
    }, hours);
}

/** Work that goes on is never quite done. */
function elapsedPercent({ originalDurationHours }: Activity, remaining: number): number {
  const original = originalDurationHours ?? remaining;
  return original <= 0 ? 0 : roundTo(clamp((1 - remaining / original) * 100, 0, 99), 1);
}
