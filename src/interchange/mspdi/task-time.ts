import { sum } from '../../basics/numbers';
import type { Time } from '../../basics/time';
import { workHoursBetween } from '../../core/calendar/work-time';
import { type Activity, isMilestone, isSummaryLike } from '../../core/schedule/activity';
import { activityCalendar, followsMsProject, ownProject } from '../../core/schedule/lookups';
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
  const left = isMilestone(activity) ? 0 : hoursLeft(activity);
  const told = { hours: taskHours(activity), left, stop, resume };
  if (isMilestone(activity) || start === null || finish === null) return told;
  if (followsMsProject(ownProject(schedule, activity.projectId))) {
    const found = interruptionOf(schedule, activity);
    return found ? { ...told, stop: stop ?? found.stop, resume: Math.max(resume ?? 0, found.resume) } : told;
  }
  const isPlanned = status === 'not-started' && !isSummaryLike(activity);
  if (isPlanned) return told;
  // The original duration of P6 does not say how long the work really takes.
  const calendar = activityCalendar(schedule, activity);
  const between = (from: Time, to: Time) => Math.max(0, workHoursBetween(calendar, from, to));
  const suspended = stop != null && resume != null ? between(Math.max(start, stop), Math.min(resume, finish)) : 0;
  const paused = sum(pausesAhead(activity).map(({ gap }) => gap));
  const hours = Math.max(0, between(start, finish) - suspended - paused);
  return status === 'not-started' ? { ...told, hours, left: hours } : { ...told, hours: Math.max(hours, left) };
}
