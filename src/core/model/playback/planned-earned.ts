import { sum } from '../../../basics/numbers';
import { remembered } from '../../../basics/remembered';
import type { Time } from '../../../basics/time';
import type { Activity } from '../../schedule/activity';
import type { Schedule } from '../../schedule/schedule';
import type { DateSource } from '../../schedule/span';
import { activityPhaseAt, endOfWork } from './phases';
import { runningTotal } from './running-total';
import { activeActivitiesAt } from './under-way';

/**
 * The shares of all work that are planned and earned at a time, where an activity weighs as much as it is long. Planned
 * is what the baseline dates say. Earned is, before the data date, what the current dates say; on it, the reported
 * progress; after it, the larger of the two for each activity. It may be asked at every frame: it looks only at the
 * activities under way.
 */
export function plannedEarnedAt(schedule: Schedule, time: Time): { planned: number; earned: number } {
  const all = weightOfAll(schedule.activities);
  if (all === 0) return { planned: 0, earned: 0 };
  return { planned: plannedWork(schedule, time) / all, earned: earnedWork(schedule, time) / all };
}

function earnedWork(schedule: Schedule, time: Time): number {
  const { activities, dataDate } = schedule;
  if (dataDate === null || time < dataDate) return scheduledWork(schedule, time);
  return reportedWork(activities) + (time > dataDate ? workBeyondReport(schedule, time) : 0);
}

const plannedWork = workByDates('baseline');
const scheduledWork = workByDates('current');
const workBeyondReport = workByDates('current', reportedShare);

const weightOfAll = remembered((activities: readonly Activity[]) => sum(activities.map(weightOf)));
const reportedWork = remembered((activities: readonly Activity[]) =>
  sum(activities.map((activity) => weightOf(activity) * reportedShare(activity))),
);

/** Tells how much work is done by the dates at a time, beyond a share of each activity that is counted already. */
function workByDates(source: DateSource, countedShare: (activity: Activity) => number = () => 0) {
  const workOf = (activity: Activity, share: number) =>
    weightOf(activity) * Math.max(0, share - countedShare(activity));
  const finishedWork = remembered((activities: readonly Activity[]) =>
    runningTotal(
      activities,
      (activity) => endOfWork(activity, source),
      (activity) => workOf(activity, 1),
    ),
  );
  return (schedule: Schedule, time: Time): number => {
    const underWay = activeActivitiesAt(schedule, time, source);
    const begun = underWay.map((activity) => workOf(activity, activityPhaseAt(activity, time, source).progress));
    return finishedWork(schedule.activities)(time) + sum(begun);
  };
}

function reportedShare({ percentComplete }: Activity): number {
  return percentComplete / 100;
}

function weightOf({ type, originalDurationHours }: Activity): number {
  return type === 'wbs-summary' ? 0 : Math.max(1, originalDurationHours ?? 8);
}
