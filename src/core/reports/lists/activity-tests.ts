import { remembered } from '../../../basics/remembered';
import { dayMs, daysBetween, hourMs, minuteMs, type Time } from '../../../basics/time';
import { type Activity, hoursToDo, isMilestone, isOpenCritical, isSummaryLike } from '../../schedule/activity';
import { findLinkEnds } from '../../schedule/activity-places';
import { dayHours } from '../../schedule/lookups';
import type { Schedule } from '../../schedule/schedule';
import { ownReportDate } from '../../schedule/span';
import { rememberedFigures } from '../remembered-figures';

/** What is done, and not merely summed up or kept going: neither WBS summaries nor levels of effort. */
export const workActivities = remembered((activities: readonly Activity[]): readonly Activity[] =>
  activities.filter((activity) => !isSummaryLike(activity)),
);

/** Whether an activity has a weight in the progress of the project. */
export function isWeightedActivity(activity: Activity): boolean {
  return !isSummaryLike(activity) && !isMilestone(activity);
}

export function isOpen({ status }: Activity): boolean {
  return status !== 'complete';
}

/** Whether an open activity is to finish later than the baseline has it; an hour does not count. */
function isLate(activity: Activity): boolean {
  const { finish, baselineFinish } = activity;
  return isOpen(activity) && finish !== null && baselineFinish !== null && finish > baselineFinish + hourMs;
}

/** The date of a milestone: that of its start or of its finish. */
export function milestoneDate({ type, start, finish }: Activity): Time | null {
  return type === 'milestone' ? start : finish;
}

export function milestoneBaselineDate({ type, baselineStart, baselineFinish }: Activity): Time | null {
  return type === 'milestone' ? baselineStart : baselineFinish;
}

/**
 * Tells which activities make up a figure. The figure counts the work activities that pass, and the list behind the
 * figure shows them.
 */
type ActivityTest = (activity: Activity) => boolean;

/** How many days the figures look ahead and back when they are not told. */
export const soonDays = 14;
export const latelyDays = 7;

/** The tests, each made for a project and a number of days. */
const activityTests = {
  all: () => () => true,
  open: () => isOpen,
  complete: () => (activity) => !isOpen(activity),
  critical: () => isOpenCritical,
  late: () => isLate,
  lateOrCritical: () => (activity) => isLate(activity) || isOpenCritical(activity),
  inProgress: () => (activity) => activity.status === 'in-progress',
  startingSoon: (schedule, days = soonDays) => {
    const isSoon = within(schedule, days);
    return (activity) => activity.status === 'not-started' && isSoon(activity, activity.start);
  },
  finishingSoon: (schedule, days = soonDays) => {
    const isSoon = within(schedule, days);
    return (activity) => isOpen(activity) && isSoon(activity, activity.finish);
  },
  /** By the baseline, they finish up to the data date. */
  due: (schedule) => isDue(schedule),
  missed: (schedule) => bothOf(isDue(schedule), isOpen),
  /** By the baseline, they finish in the days up to the data date. */
  dueLately: (schedule, days = latelyDays) => isDue(schedule, days),
  missedLately: (schedule, days = latelyDays) => bothOf(isDue(schedule, days), isOpen),
  /** Their actual dates can be compared with those of the baseline. A day does not count. */
  started: () => (activity) => daysBetween(activity.baselineStart, activity.actualStart) !== null,
  startedLate: () => (activity) => (daysBetween(activity.baselineStart, activity.actualStart) ?? 0) > 1,
  finished: () => (activity) => daysBetween(activity.baselineFinish, activity.actualFinish) !== null,
  finishedLate: () => (activity) => (daysBetween(activity.baselineFinish, activity.actualFinish) ?? 0) > 1,
  missingLogic: (schedule) => {
    const missing = workWithoutLogic(schedule);
    return (activity) => isOpen(activity) && missing.has(activity.id);
  },
  hardConstraint: () => (activity) =>
    isOpen(activity) &&
    (activity.constraint?.type === 'mandatory-start' || activity.constraint?.type === 'mandatory-finish'),
  highFloat: (schedule) => (activity) =>
    isOpen(activity) && (activity.totalFloatHours ?? 0) / dayHours(schedule, activity) > longDays,
  negativeFloat: () => (activity) => isOpen(activity) && (activity.totalFloatHours ?? 0) < 0,
  /** The same with what is complete: it keeps the float that it had. */
  belowZeroFloat: () => (activity) => (activity.totalFloatHours ?? 0) < 0,
  longDuration: (schedule) => (activity) =>
    isOpen(activity) && !isMilestone(activity) && hoursToDo(activity) / dayHours(schedule, activity) > longDays,
  /** Actual dates that are still to come, or planned ones that have passed. */
  invalidDates: (schedule) => (activity) => {
    const date = ownReportDate(schedule, activity);
    const isAhead = (time: Time | null) => time !== null && time > date + minuteMs;
    const isPast = (time: Time | null) => time !== null && time < date - minuteMs;
    return (
      isAhead(activity.actualStart) ||
      isAhead(activity.actualFinish) ||
      (activity.status === 'not-started' && isPast(activity.start)) ||
      (isOpen(activity) && isPast(activity.finish))
    );
  },
} satisfies Record<string, (schedule: Schedule, days?: number) => ActivityTest>;

export type ActivityTestId = keyof typeof activityTests;

/** The work activities of a project that pass a test, in its order. */
export function activitiesPassing(schedule: Schedule, test: ActivityTestId, days?: number): readonly Activity[] {
  return passing(schedule, { test, days });
}

export function countPassing(schedule: Schedule, test: ActivityTestId, days?: number): number {
  return activitiesPassing(schedule, test, days).length;
}

const passing = rememberedFigures(
  (schedule, { test, days }: { test: ActivityTestId; days: number | undefined }): readonly Activity[] =>
    workActivities(schedule.activities).filter(activityTests[test](schedule, days)),
);

/** From so many working days on, float and durations are thought too long. */
const longDays = 44;

/** Tells whether a date of an activity lies in the days from its data date on. */
function within(schedule: Schedule, days: number): (activity: Activity, time: Time | null) => boolean {
  return (activity, time) => {
    const from = ownReportDate(schedule, activity);
    return time !== null && time >= from && time < from + days * dayMs;
  };
}

function isDue(schedule: Schedule, days = Number.POSITIVE_INFINITY): ActivityTest {
  return (activity) => {
    const { baselineFinish } = activity;
    const date = ownReportDate(schedule, activity);
    return baselineFinish !== null && baselineFinish > date - days * dayMs && baselineFinish <= date;
  };
}

function bothOf(one: ActivityTest, other: ActivityTest): ActivityTest {
  return (activity) => one(activity) && other(activity);
}

/** The work activities without a predecessor or without a successor among the others. */
const workWithoutLogic = remembered(({ activities, relationships }: Schedule): ReadonlySet<string> => {
  const { from, to } = findLinkEnds(activities, relationships);
  const hasPredecessor = new Uint8Array(activities.length);
  const hasSuccessor = new Uint8Array(activities.length);
  const isWork = Uint8Array.from(activities, (activity) => Number(!isSummaryLike(activity)));
  for (let link = 0; link < from.length; link++) {
    if (to[link] >= 0 && isWork[from[link]]) hasPredecessor[to[link]] = 1;
    if (from[link] >= 0 && isWork[to[link]]) hasSuccessor[from[link]] = 1;
  }
  const missing = activities.filter((_, place) => isWork[place] && !(hasPredecessor[place] && hasSuccessor[place]));
  return new Set(missing.map(({ id }) => id));
});
