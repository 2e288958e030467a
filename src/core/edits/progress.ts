import { clamp, roundTo } from '../../basics/numbers';
import { dayMs, isSameDay, minuteMs, type Time, utcDayStart } from '../../basics/time';
import { CalendarError } from '../calendar/work-clock';
import { addWorkHours, previousWorkEnd, workHoursBetween } from '../calendar/work-time';
import { finishFrom, plannedFinish, startBefore } from '../engine/planned-dates';
import {
  type Activity,
  type ActivityPatch,
  type ActivityStatus,
  hoursDone,
  hoursToDo,
  isMilestone,
  isSummaryLike,
} from '../schedule/activity';
import { isEstimated } from '../schedule/along-duration';
import { endsWork, finishOn, startOn } from '../schedule/day-edges';
import { activityCalendar, findActivity, followsMsProject } from '../schedule/lookups';
import { ownDataDate, ownProject, waitsForDataDate } from '../schedule/own-project';
import { leftAfter } from '../schedule/percent-complete';
import { hoursLeftAt, hoursWorked, restEnd, restOf } from '../schedule/rest';
import type { Schedule } from '../schedule/schedule';
import { ownReportDate } from '../schedule/span';
import { earlierPlanOf, isToldSince, plannedActivity } from './earlier-plan';
import { percentTypeChange } from './steps';

/** What planners tell of an activity. */
export type Fact =
  /** What it is by now; when that came about, the plan tells. */
  | { status: ActivityStatus }
  /** When it really began; without a time, it has not. */
  | { begunAt: Time | null }
  /** When it was really done; without a time, some of it is left to do. */
  | { doneAt: Time | null }
  /** How much of it is done; with all of it, it is complete. */
  | { percent: number }
  | { hoursLeft: number | null }
  /** When what is left of it will be done. */
  | { endsAt: Time }
  /** All has gone as it was to by the dates of a plan, which may be another state of the project. */
  | { asPlannedUntil: Time; plan: Schedule };

/** What a fact makes of an activity: its new fields, or a sentence for the planner why it cannot be so. */
export function recorded(schedule: Schedule, activity: Activity, fact: Fact): ActivityPatch | string {
  try {
    return outcome(schedule, activity, fact);
  } catch (error) {
    // A duration that was mistyped by years, or a calendar without work.
    if (error instanceof CalendarError) return error.message;
    throw error;
  }
}

function outcome(schedule: Schedule, activity: Activity, fact: Fact): ActivityPatch | string {
  if ('status' in fact) return withStatus(schedule, activity, fact.status);
  if ('begunAt' in fact) return fact.begunAt === null ? notBegun(activity) : begun(schedule, activity, fact.begunAt);
  if ('doneAt' in fact)
    return fact.doneAt === null ? notDone(schedule, activity) : done(schedule, activity, fact.doneAt);
  if ('percent' in fact) return partlyDone(schedule, activity, fact.percent);
  if ('hoursLeft' in fact) return withHoursLeft(schedule, activity, fact.hoursLeft);
  if ('endsAt' in fact) return ending(schedule, activity, fact.endsAt);
  return asPlannedUntil(activity, fact.asPlannedUntil, fact.plan);
}

export const finishFirst = 'The finish must be after the start.';

function withStatus(schedule: Schedule, activity: Activity, status: ActivityStatus): ActivityPatch {
  if (status === 'not-started') return notBegun(activity);
  if (status === 'complete') return complete(schedule, activity);
  return activity.status === 'complete' ? notDone(schedule, activity) : underWay(schedule, activity, {});
}

/** An activity of which nothing has been done yet. */
export function notBegun({ originalDurationHours }: Activity): ActivityPatch {
  return {
    status: 'not-started',
    actualStart: null,
    actualFinish: null,
    percentComplete: 0,
    remainingDurationHours: originalDurationHours,
  };
}

function begun(schedule: Schedule, activity: Activity, time: Time): ActivityPatch {
  const { status, actualStart, actualFinish } = activity;
  if (isMilestone(activity)) return happened(time, time);
  if (status !== 'complete' || actualFinish === null) {
    const since = { status: 'in-progress', actualStart: time, start: time } as const;
    return { ...since, finish: finishFrom(schedule, { ...activity, ...since }) };
  }
  if (time <= actualFinish) return happened(time, actualFinish);
  // Planners mostly see and give only days, and then the hours may stand the wrong way round.
  if (isSameDay(time, actualFinish)) {
    const usual = startOn(schedule, time, activity);
    return happened(usual < actualFinish ? usual : utcDayStart(time), actualFinish);
  }
  // It took as long as it did.
  const calendar = activityCalendar(schedule, activity);
  const hours = workHoursBetween(calendar, actualStart ?? actualFinish, actualFinish);
  return happened(time, addWorkHours(calendar, time, hours));
}

function done(schedule: Schedule, activity: Activity, time: Time): ActivityPatch | string {
  if (isMilestone(activity)) return happened(time, time);
  const start = startOfDone(schedule, activity, time);
  if (start <= time) return happened(start, time);
  if (!isSameDay(start, time)) return finishFirst;
  const usual = finishOn(schedule, time, activity);
  // Of a night shift, the last minute still shows that day.
  return happened(start, usual > start ? usual : utcDayStart(time) + dayMs - minuteMs);
}

function notDone(schedule: Schedule, activity: Activity): ActivityPatch {
  if (activity.status !== 'complete') return { actualFinish: null };
  if (activity.actualStart === null || isMilestone(activity)) return notBegun(activity);
  // Steps that were entered while it was complete tell of it only now.
  const told = percentTypeChange({ ...activity, status: 'in-progress' }, activity.pctType ?? 'duration');
  return partlyDone(schedule, activity, Math.min(99, told.percentComplete ?? activity.percentComplete));
}

/** Of the type Duration, what is left follows the percentage; the other types measure something else, and leave it alone. */
function partlyDone(schedule: Schedule, activity: Activity, percentComplete: number): ActivityPatch {
  const { status, pctType = 'duration', originalDurationHours: hours } = activity;
  if (percentComplete === 100) return complete(schedule, activity);
  if (percentComplete === 0 && status === 'not-started') return { percentComplete };
  const isLeft = hours !== null && (pctType === 'duration' || status === 'complete');
  return underWay(schedule, activity, {
    percentComplete,
    ...(isLeft && { remainingDurationHours: leftAfter(hours, percentComplete) }),
  });
}

/** Work under way that goes by its duration is done with nothing left. */
function withHoursLeft(schedule: Schedule, activity: Activity, remainingDurationHours: number | null): ActivityPatch {
  const { status, pctType = 'duration', originalDurationHours } = activity;
  if (status !== 'in-progress') return { remainingDurationHours };
  const isDone = remainingDurationHours === 0 && pctType === 'duration' && Boolean(originalDurationHours);
  return isDone
    ? complete(schedule, activity)
    : underWay(schedule, activity, lengthWith(schedule, activity, remainingDurationHours));
}

/**
 * How long an activity takes with some hours left. By the rules of Microsoft Project, that is always what has been done and
 * what is left; by those of P6, the duration of work under way stays what was planned.
 */
function lengthWith(schedule: Schedule, activity: Activity, left: number | null) {
  const isWhole = activity.status === 'not-started' || followsMsProject(ownProject(schedule, activity));
  const whole = left !== null && isWhole && { originalDurationHours: hoursDone(activity) + left };
  return { remainingDurationHours: left, ...whole };
}

function ending(schedule: Schedule, activity: Activity, time: Time): ActivityPatch | string {
  const start = activity.actualStart ?? activity.start;
  if (start === null || time < start) return finishFirst;
  const { from } = restOf(schedule, { ...activity, start });
  const left = roundTo(hoursWorked(schedule, activity, from, time), 2);
  const length = lengthWith(schedule, activity, left);
  return { ...length, finish: restEnd(schedule, { ...activity, ...length }, from) };
}

/** Says nothing new of an activity that was to begin later, or is complete. */
function asPlannedUntil(activity: Activity, time: Time, plan: Schedule): ActivityPatch {
  const planned = findActivity(plan.activities, activity.id) ?? activity;
  const { type, start, finish, suspendDate, resumeDate } = planned;
  // A milestone is reached with the end of the work that leads to it.
  const isReached = type === 'finish-milestone' && start === time && endsWork(plan, planned, time);
  if (activity.status === 'complete' || start === null || finish === null || (start >= time && !isReached)) return {};
  // Nobody knows when suspended work goes on that has no date for it.
  const isHalted = planned.status === 'in-progress' && suspendDate != null && resumeDate == null;
  const until = isHalted ? Math.min(time, suspendDate) : time;
  const { to } = restOf(plan, { ...planned, start });
  const actualStart = activity.actualStart ?? start;
  if (to <= until) return happened(actualStart, to);
  // How long a level of effort takes, only a run tells.
  const known = isSummaryLike(activity) ? planned : activity;
  const { originalDurationHours } = known;
  const left = Math.min(hoursLeftAt(plan, { ...planned, start }, until), hoursToDo(known));
  return {
    status: 'in-progress',
    actualStart,
    start: actualStart,
    finish: to,
    originalDurationHours,
    remainingDurationHours: left,
    ...elapsedPercent({ ...activity, originalDurationHours }, left),
  };
}

/** How far an activity is by its duration. Units say it themselves, and what was measured stays. */
function elapsedPercent(activity: Activity, left: number): ActivityPatch {
  const { pctType = 'duration', percentComplete, originalDurationHours: hours } = activity;
  if (!hours || (pctType !== 'duration' && !isEstimated(activity))) return {};
  // Work that goes on is never quite done.
  return { percentComplete: Math.max(percentComplete, roundTo(clamp((1 - left / hours) * 100, 0, 99), 2)) };
}

/** An activity with some of it done. What is left goes on where it was to do so. */
function underWay(schedule: Schedule, activity: Activity, change: ActivityPatch): ActivityPatch {
  const hours = (activity.originalDurationHours ?? 0) * ((change.percentComplete ?? 0) / 100);
  const actualStart = activity.actualStart ?? plannedTimes(schedule, activity, hours).start;
  const begunThen = { ...change, status: 'in-progress', actualStart, start: actualStart, actualFinish: null } as const;
  if (isMilestone(activity) || isSummaryLike(activity)) return begunThen;
  return { ...begunThen, finish: plannedFinish(schedule, { ...activity, ...begunThen } as Activity) };
}

/** An activity that is done, at the times that are recorded, or else at those that were planned. */
function complete(schedule: Schedule, activity: Activity): ActivityPatch {
  const planned = plannedTimes(schedule, activity, activity.originalDurationHours ?? 0);
  const start = activity.actualStart ?? planned.start;
  return happened(start, Math.max(start, activity.actualFinish ?? planned.finish));
}

function happened(start: Time, finish: Time): ActivityPatch {
  const dates = { actualStart: start, start, actualFinish: finish, finish };
  return { status: 'complete', percentComplete: 100, remainingDurationHours: 0, ...dates };
}

/**
 * When an activity of which some hours are done was to be worked on. Once the data date has moved on, work that is recorded
 * before the next run was done before it, and by the rules of P6 so was what has been told since to be partly done.
 */
function plannedTimes(schedule: Schedule, activity: Activity, hours: number): { start: Time; finish: Time } {
  const today = ownReportDate(schedule, activity);
  const planned = plannedActivity(schedule, activity);
  const start = planned.start ?? today;
  const finish = Math.max(start, planned.finish ?? today);
  const plan = earlierPlanOf(schedule, activity);
  const dataDate = ownDataDate(schedule, activity);
  // By the rules of Microsoft Project, what is partly done may be done in advance.
  const mayBeAhead = followsMsProject(ownProject(schedule, activity)) || !isToldSince(schedule, activity);
  const isFree = !plan || (plan.isPutOff && mayBeAhead);
  if (isFree || dataDate === null || finish <= dataDate) return { start, finish };
  // What began after the data date was not done before it.
  if (activity.actualStart !== null && activity.actualStart >= dataDate) return { start, finish };
  const last = previousWorkEnd(activityCalendar(schedule, activity), dataDate);
  if (start < last) return { start, finish: last };
  const asLong = startBefore(schedule, { ...activity, originalDurationHours: hours }, last);
  return { start: isMilestone(activity) ? last : Math.min(asLong, startOn(schedule, last, activity)), finish: last };
}

/** When an activity began that was done at a time: as recorded, else as planned, else as its duration tells. */
function startOfDone(schedule: Schedule, activity: Activity, finish: Time): Time {
  const { actualStart } = activity;
  if (actualStart === null) {
    const { start } = plannedActivity(schedule, activity);
    return start !== null && start < finish ? start : startBefore(schedule, activity, finish);
  }
  if (actualStart <= finish || isSameDay(actualStart, finish)) return actualStart;
  // A start ahead of the data date was never recorded: a percentage has made it of the plan.
  const dataDate = ownDataDate(schedule, activity);
  const isFromPlan = dataDate !== null && actualStart >= dataDate && waitsForDataDate(schedule, activity);
  return isFromPlan ? startBefore(schedule, activity, finish) : actualStart;
}
