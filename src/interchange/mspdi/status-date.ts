import { hourMs, minuteMs, type Time } from '../../basics/time';
import { workHoursBetween } from '../../core/calendar/work-time';
import { type Activity, hoursToDo } from '../../core/schedule/activity';
import { activityCalendar } from '../../core/schedule/lookups';
import type { Schedule } from '../../core/schedule/schedule';

/** Whether work that scheduling can move still stands before the data date, so that nothing has ever put it off to there. */
export function isWorkLeftBehind(schedule: Schedule): boolean {
  const { activities, dataDate } = schedule;
  return dataDate !== null && activities.some((activity) => isLeftBehind(schedule, activity, dataDate));
}

function isLeftBehind(schedule: Schedule, activity: Activity, dataDate: Time): boolean {
  const { status, start, finish, taskMode, inactive } = activity;
  if (status === 'complete' || inactive || start === null || finish === null) return false;
  if (status === 'not-started') return taskMode !== 'manual' && start < dataDate;
  const room = workHoursBetween(activityCalendar(schedule, activity), dataDate, finish);
  return (hoursToDo(activity) - room) * hourMs >= minuteMs;
}
