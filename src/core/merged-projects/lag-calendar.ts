import { remembered } from '../../basics/remembered';
import { twentyFourHourCalendar, type WorkCalendar } from '../calendar/calendar';
import type { Activity, Relationship } from '../schedule/activity';
import { activityCalendar, hoursPerDay, memberCalendar, scheduleOptionsOf } from '../schedule/lookups';
import type { ScheduleOptions } from '../schedule/options';
import { activityMember, memberProject } from '../schedule/own-project';
import type { Schedule } from '../schedule/schedule';

/**
 * What stands for the calendar on which the lag of a link runs, among what stands for each that it can be. The project of
 * the successor decides, unless options were set for all that are open as one.
 */
export function ofLagCalendar<Calendar>(
  schedule: Schedule,
  { elapsedLag }: Pick<Relationship, 'elapsedLag'>,
  successorMember: string | null,
  calendars: Record<ScheduleOptions['lagCalendar'], Calendar>,
): Calendar {
  if (elapsedLag) return calendars['24h'];
  const chosen = schedule.scheduleOptions?.lagCalendar ?? usualLagCalendar(memberProject(schedule, successorMember));
  return calendars[chosen] ?? calendars.predecessor;
}

const usualLagCalendar = remembered((project: Partial<Schedule>) => scheduleOptionsOf(project).lagCalendar);

/** The calendar of an activity as far as a lag runs on it: also before work that goes on day and night, two days are working days. */
export function calendarForLags(schedule: Schedule, activity: Activity): WorkCalendar {
  return activityCalendar(schedule, activity.elapsed ? { ...activity, elapsed: false } : activity);
}

const aroundTheClock = twentyFourHourCalendar();

/** The hours that a day has in the lag of a link. */
export function lagDayHours(
  schedule: Schedule,
  link: Pick<Relationship, 'elapsedLag'>,
  predecessor: Activity,
  successor: Activity,
): number {
  const member = activityMember(schedule, successor);
  return hoursPerDay(
    ofLagCalendar(schedule, link, member, {
      predecessor: calendarForLags(schedule, predecessor),
      successor: calendarForLags(schedule, successor),
      project: memberCalendar(schedule, member),
      '24h': aroundTheClock,
    }),
  );
}
