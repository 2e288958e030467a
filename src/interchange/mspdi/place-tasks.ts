import { hourMs, minuteMs, type Time } from '../../basics/time';
import { workHoursBetween } from '../../core/calendar/work-time';
import { type Activity, hoursDone, isMilestone } from '../../core/schedule/activity';
import { endsWork } from '../../core/schedule/day-edges';
import { activityCalendar } from '../../core/schedule/lookups';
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

/** Keeps the interruptions of a schedule that was just read which put off what is left of a task. */
export function interrupt(schedule: Schedule, interruptions: readonly Interruption[]): void {
  for (const interruption of interruptions) {
    if (!putsOffWork(schedule, interruption)) continue;
    const { activity, stop, resume } = interruption;
    activity.suspendDate = stop;
    activity.resumeDate = resume;
  }
}

/** Whether a task goes on later than right after what has been done of it. The file tells its dates of every task. */
function putsOffWork(schedule: Schedule, { activity, resume }: Interruption): boolean {
  const begin = activity.actualStart ?? activity.start;
  if (begin === null) return false;
  const passed = workHoursBetween(activityCalendar(schedule, activity), begin, resume);
  return (passed - hoursDone(activity)) * hourMs >= minuteMs;
}
