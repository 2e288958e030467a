import { remembered } from '../../../basics/remembered';
import type { Time } from '../../../basics/time';
import { type Activity, isActiveTask } from '../../schedule/activity';
import type { Schedule } from '../../schedule/schedule';
import { activityDates } from '../../schedule/span';
import { withSoundBaseline } from '../../schedule/stray-dates';
import { progressBetween } from './phases';

/**
 * The shares of all work that are planned and earned at a time, where an activity weighs as much as it is long. Planned
 * is what the baseline dates say. Earned is, before the data date, what the current dates say; on it, the reported
 * progress; after it, the larger of the two for each activity.
 */
export function plannedEarnedAt(
  { activities, dataDate }: Pick<Schedule, 'activities' | 'dataDate'>,
  time: Time,
): { planned: number; earned: number } {
  const isReported = dataDate !== null && time >= dataDate;
  let [all, planned, earned] = [0, 0, 0];
  for (const { weight, reported, start, finish, baselineStart, baselineFinish } of workOf(activities)) {
    const scheduled = time === dataDate ? 0 : progressBetween(start, finish, time);
    all += weight;
    planned += weight * progressBetween(baselineStart, baselineFinish, time);
    earned += weight * (isReported ? Math.max(reported, scheduled) : scheduled);
  }
  return all === 0 ? { planned, earned } : { planned: planned / all, earned: earned / all };
}

/** What counts of each activity, and no more: the player has 50,000 of them gone through at every frame. */
const workOf = remembered((activities: readonly Activity[]) =>
  withSoundBaseline(activities)
    .filter(isActiveTask)
    .map((activity) => {
      const baseline = activityDates(activity, 'baseline');
      return {
        weight: Math.max(1, activity.originalDurationHours ?? 8),
        reported: activity.percentComplete / 100,
        // Work without dates never begins.
        start: activity.start ?? Infinity,
        finish: activity.finish ?? Infinity,
        baselineStart: baseline.start ?? Infinity,
        baselineFinish: baseline.finish ?? Infinity,
      };
    }),
);
