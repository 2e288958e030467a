import { remembered } from '../../basics/remembered';
import { twentyFourHourCalendar } from '../calendar/calendar';
import type { Activity, Relationship } from '../schedule/activity';
import { activityCalendar, hoursPerDay, ownProject, scheduleOptionsOf } from '../schedule/lookups';
import type { ScheduleOptions } from '../schedule/options';
import type { Schedule } from '../schedule/schedule';
import { activityMember, memberCalendar } from './members';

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
  const chosen = schedule.scheduleOptions?.lagCalendar ?? usualLagCalendar(ownProject(schedule, successorMember));
  return calendars[chosen] ?? calendars.predecessor;
}

const usualLagCalendar = remembered((project: Partial<Schedule>) => scheduleOptionsOf(project).lagCalendar);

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
      predecessor: activityCalendar(schedule, predecessor),
      successor: activityCalendar(schedule, successor),
      project: memberCalendar(schedule, member),
      '24h': aroundTheClock,
    }),
  );
}
