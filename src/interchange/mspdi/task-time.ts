import { sum } from '../../basics/numbers';
import type { Time } from '../../basics/time';
import { workHoursBetween } from '../../core/calendar/work-time';
import { type Activity, isMilestone, isSummaryLike } from '../../core/schedule/activity';
import { activityCalendar, followsMsProject } from '../../core/schedule/lookups';
import { ownProject } from '../../core/schedule/own-project';
import { pausesAhead } from '../../core/schedule/rest';
import type { Schedule } from '../../core/schedule/schedule';
import { hoursLeft, taskHours } from '../../core/tasks/dates/task-hours';
import { interruptionOf } from './place-tasks';

/** What a task takes, and when it is interrupted. Microsoft Project works out its finish from these and its start. */
interface TaskTime {
  hours: number;
  left: number;
  stop: Time | null | undefined;
  resume: Time | null | undefined;
}

export function taskTimeOf(schedule: Schedule, activity: Activity): TaskTime {
  const { status, start, finish, suspendDate: stop, resumeDate: resume } = activity;
  const hours = taskHours(activity);
  const left = isMilestone(activity) ? 0 : hoursLeft(activity);
  const told = { hours, left, stop, resume };
  // P6 schedules what remains also of work that has not begun, and Microsoft Project the whole duration.
  if (status === 'not-started' && !isSummaryLike(activity)) return { ...told, hours: left };
  if (isMilestone(activity) || start === null || finish === null) return told;
  const isFromP6 = !followsMsProject(ownProject(schedule, activity));
  const found = isFromP6 ? null : interruptionOf(schedule, activity);
  if (found) return { ...told, stop: Math.max(stop ?? 0, found.stop), resume: Math.max(resume ?? 0, found.resume) };
  const worked = hoursWorkedOn(schedule, activity, start, finish);
  if (status === 'not-started') return { ...told, hours: worked, left: worked };
  // P6 keeps the original duration, however long the work takes. Here, longer work has had pauses of which nothing is known.
  return { ...told, hours: Math.max(left, isFromP6 ? worked : Math.min(hours, worked)) };
}

/** The working hours between the dates of an activity, but for those in which it is suspended or pauses. */
function hoursWorkedOn(schedule: Schedule, activity: Activity, start: Time, finish: Time): number {
  const { suspendDate, resumeDate } = activity;
  const between = (from: Time, to: Time) =>
    Math.max(0, workHoursBetween(activityCalendar(schedule, activity), from, to));
  const isSuspended = suspendDate != null && resumeDate != null;
  const suspended = isSuspended ? between(Math.max(start, suspendDate), Math.min(resumeDate, finish)) : 0;
  return Math.max(0, between(start, finish) - suspended - sum(pausesAhead(activity).map(({ gap }) => gap)));
}
