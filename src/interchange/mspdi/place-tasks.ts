import { hourMs, minuteMs, type Time } from '../../basics/time';
import type { WorkCalendar } from '../../core/calendar/calendar';
import { whereCalendarReaches } from '../../core/calendar/work-clock';
import { addWorkHours, nextWorkTime, workHoursBetween } from '../../core/calendar/work-time';
import { type Activity, hoursDone, isMilestone } from '../../core/schedule/activity';
import { endsWork } from '../../core/schedule/day-edges';
import { activityCalendar } from '../../core/schedule/lookups';
import { restOf } from '../../core/schedule/rest';
import type { Schedule } from '../../core/schedule/schedule';

/** Where the file says that the work on a task under way has stopped, and when it goes on. */
export interface Interruption {
  activity: Activity;
  stop: Time;
  resume: Time;
}

/**
 * The schedule with its milestones as the times say at which they stand: one that is reached with the work before it would
 * else go to the next morning.
 */
export function withPlacedMilestones(schedule: Schedule): Schedule {
  const activities = schedule.activities.map(
    (activity): Activity =>
      isMilestone(activity) && activity.start !== null && endsWork(schedule, activity, activity.start)
        ? { ...activity, type: 'finish-milestone' }
        : activity,
  );
  return { ...schedule, activities };
}

/**
 * Keeps the interruptions of a schedule that was just read which put off what is left of a task. To the status date, each run
 * puts it off anyway.
 */
export function interrupt(schedule: Schedule, interruptions: readonly Interruption[]): void {
  const statusDate = schedule.noStatusDate ? null : schedule.dataDate;
  for (const interruption of interruptions) {
    const { activity, stop, resume } = interruption;
    const calendar = activityCalendar(schedule, activity);
    const waitsForNothingElse = statusDate !== null && isSameWorkTime(calendar, statusDate, resume);
    if (waitsForNothingElse || !putsOffWork(schedule, interruption)) continue;
    // All that is recorded was done before it goes on.
    const done = whereCalendarReaches(() => endOfWorkDone(calendar, activity), stop);
    activity.suspendDate = Math.max(stop, done);
    activity.resumeDate = resume;
  }
}

/** When the work on a task under way stops and goes on, if it does not go on right after what has been done. */
export function interruptionOf(schedule: Schedule, activity: Activity): Interruption | null {
  const { status, start } = activity;
  if (status !== 'in-progress' || start === null) return null;
  const calendar = activityCalendar(schedule, activity);
  const find = (): Interruption => ({
    activity,
    stop: endOfWorkDone(calendar, activity),
    resume: nextWorkTime(calendar, restOf(schedule, { ...activity, start }).from),
  });
  const interruption = whereCalendarReaches<Interruption | null>(find, null);
  return interruption && putsOffWork(schedule, interruption) ? interruption : null;
}

function endOfWorkDone(calendar: WorkCalendar, activity: Activity): Time {
  return addWorkHours(calendar, activity.actualStart ?? activity.start!, hoursDone(activity));
}

function isSameWorkTime(calendar: WorkCalendar, one: Time, other: Time): boolean {
  return Math.abs(workHoursBetween(calendar, one, other)) * hourMs < minuteMs;
}

/** Whether a task goes on later than right after what has been done of it. The file tells its dates of every task. */
function putsOffWork(schedule: Schedule, { activity, resume }: Interruption): boolean {
  const begin = activity.actualStart ?? activity.start;
  if (begin === null) return false;
  const passed = workHoursBetween(activityCalendar(schedule, activity), begin, resume);
  return (passed - hoursDone(activity)) * hourMs >= minuteMs;
}
