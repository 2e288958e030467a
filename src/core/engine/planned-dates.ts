import type { Time } from '../../basics/time';
import { workBetween } from '../calendar/work-clock';
import { type Activity, isMilestone, isSummaryLike } from '../schedule/activity';
import { countedActivities } from '../schedule/counted';
import { remainingStart, restOf, scheduledWork, workEnd, workStart } from '../schedule/rest';
import type { Schedule } from '../schedule/schedule';

/**
 * When scheduling will have a task finished, as long as nothing else puts it off: what remains of it, with its pauses, is done
 * from its start on, and once it is under way from where that has been put. What is complete keeps its finish.
 */
export function plannedFinish(schedule: Schedule, task: Activity): Time | null {
  const start = task.actualStart ?? task.start;
  if (start === null || task.status === 'complete') return task.finish;
  return restOf(schedule, { ...task, start }).to;
}

/** When a task that got another start is done: as planned so far, unless that leaves it no time. */
export function finishFrom(schedule: Schedule, task: Activity): Time | null {
  const { start, finish } = task;
  const isLater = start !== null && finish !== null && finish > start;
  return isLater && !isMilestone(task) ? finish : plannedFinish(schedule, task);
}

/** When work that was done at a time began, as far as its duration tells. */
export function startBefore(schedule: Schedule, activity: Activity, finish: Time): Time {
  const remainingDurationHours = activity.originalDurationHours;
  const whole: Activity = { ...activity, status: 'not-started', remainingDurationHours };
  const work = scheduledWork(schedule, whole, finish);
  return work.clock.hasWork ? workStart(work, finish) : finish;
}

/**
 * Whether some work has other dates than its duration needs, as what is new or was edited since the last scheduling run;
 * without ids, in the whole project.
 */
export function hasUnscheduledWork(schedule: Schedule, activityIds?: Iterable<string>): boolean {
  const ids = activityIds && new Set(activityIds);
  return countedActivities(schedule.activities).some((activity) => {
    const { id, status, taskMode } = activity;
    if ((ids && !ids.has(id)) || status === 'complete' || isMilestone(activity) || isSummaryLike(activity))
      return false;
    return !(taskMode === 'manual' && status === 'not-started') && !lastsAsPlanned(schedule, activity);
  });
}

/** Whether some work still waits for the dates that a scheduling run gives it. */
export function hasUndatedWork({ activities }: Schedule): boolean {
  return countedActivities(activities).some(
    (activity) => activity.start === null && activity.taskMode !== 'manual' && !isSummaryLike(activity),
  );
}

function lastsAsPlanned(schedule: Schedule, activity: Activity): boolean {
  const { status, finish } = activity;
  const start = activity.actualStart ?? activity.start;
  if (start === null || finish === null) return false;
  const from = remainingStart(schedule, activity, start);
  const work = scheduledWork(schedule, activity, from);
  const needed = workEnd(work, from);
  // What is left of work under way may have to wait for others.
  if (needed <= finish && status === 'in-progress') return true;
  return workBetween(work.clock, Math.min(needed, finish), Math.max(needed, finish)) === 0;
}
