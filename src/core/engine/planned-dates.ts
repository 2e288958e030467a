import type { Time } from '../../basics/time';
import type { WorkCalendar } from '../calendar/calendar';
import { workAfter, workBefore, workBetween, workClock } from '../calendar/work-clock';
import { inWholeMinutes } from '../calendar/work-time';
import { type Activity, isMilestone, isSummaryLike } from '../schedule/activity';
import { countedActivities } from '../schedule/counted';
import { activityCalendar } from '../schedule/lookups';
import { remainingStart } from '../schedule/remaining-start';
import type { Schedule } from '../schedule/schedule';
import { engineDuration } from './network';

/**
 * When scheduling will have a task finished, as long as nothing puts it off: what remains of it, with its pauses, is done
 * from its start on, and once it is under way not before the status date or what is done. What is complete keeps its finish.
 */
export function plannedFinish(schedule: Schedule, task: Activity): Time | null {
  const start = task.actualStart ?? task.start;
  if (start === null || task.status === 'complete') return task.finish;
  const from = remainingStart(schedule, { ...task, start });
  const calendar = activityCalendar(schedule, task);
  return workAfter(workClock(calendar), from, workIn(task, calendar, from));
}

/** When a task that has not begun is done if it starts at another time: it takes as long as planned so far. */
export function finishWhenStarted(schedule: Schedule, task: Activity, start: Time): Time {
  const calendar = activityCalendar(schedule, task);
  return workAfter(workClock(calendar), start, workIn(task, calendar, start));
}

/** When a task that got another start is done: as planned so far, unless that leaves it no time. */
export function finishFrom(schedule: Schedule, task: Activity): Time | null {
  const { start, finish } = task;
  const isLater = start !== null && finish !== null && finish > start;
  return isLater && !isMilestone(task) ? finish : plannedFinish(schedule, task);
}

/** When work that was done at a time began, as far as its duration tells. */
export function startBefore(schedule: Schedule, activity: Activity, finish: Time): Time {
  const calendar = activityCalendar(schedule, activity);
  const clock = workClock(calendar);
  const whole: Activity = {
    ...activity,
    status: 'not-started',
    remainingDurationHours: activity.originalDurationHours,
  };
  return clock.hasWork ? workBefore(clock, finish, workIn(whole, calendar, finish)) : finish;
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
  const from = remainingStart(schedule, { ...activity, start });
  const calendar = activityCalendar(schedule, activity);
  const [given, needed] = [workBetween(workClock(calendar), from, finish), workIn(activity, calendar, from)];
  // What is left of work under way may have to wait for others.
  return status === 'in-progress' ? given >= needed : given === needed;
}

/**
 * The hours of work that fit into some hours with the pauses of a task. As in scheduling, those pauses count that lie
 * between what is done and the end of the work.
 */
export function withoutPauses({ splits = [] }: Activity, done: number, hours: number): number {
  let end = done + hours;
  for (const { at, gap } of splits.toSorted((a, b) => a.at - b.at)) {
    if (gap > 0 && at > done && at < end) end = Math.max(at, end - gap);
  }
  return end - done;
}

function workIn(activity: Activity, calendar: WorkCalendar, from: Time): Time {
  return inWholeMinutes(engineDuration(activity, calendar, from));
}
