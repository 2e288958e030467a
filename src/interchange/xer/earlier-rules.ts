import { workAlike } from '../../core/calendar/calendar';
import { readP6CalendarData } from '../../core/calendar/p6-calendar';
import { byId } from '../../core/schedule/lookups';
import type { Schedule } from '../../core/schedule/schedule';
import { rowsOf, xerSourceOf } from '../../core/schedule/xer-source';
import { settledCalendar } from '../update/settled-calendar';
import { ownCalendar, readCalendars } from './calendars';

/**
 * A schedule that an earlier build has read, with the calendars and the options that P6 goes by. That build passed over what a
 * calendar has from its base, and took an option for Retained Logic where the file also says Progress Override. What was edited
 * since stays.
 */
export function withRulesOfToday(schedule: Schedule): Schedule {
  const { projectId, scheduleOptions } = schedule;
  const tables = xerSourceOf(schedule);
  if (!tables) return schedule;
  const rows = new Map(rowsOf(tables, 'CALENDAR').map((row) => [row.clndr_id, row]));
  const read = byId(readCalendars(tables, projectId));
  const calendars = schedule.calendars.map((stored) => {
    const row = rows.get(stored.id);
    const now = read.get(stored.id);
    if (!now || !row?.base_clndr_id) return stored;
    const { week } = readP6CalendarData('', '', row.clndr_data ?? '');
    const before = { ...ownCalendar(row), week };
    return workAlike(before, now) ? stored : settledCalendar(before, stored, now);
  });
  const options = rowsOf(tables, 'SCHEDOPTIONS').find((row) => row.proj_id === projectId);
  const saysBoth = options?.sched_retained_logic === 'Y' && options.sched_progress_override === 'Y';
  return {
    ...schedule,
    calendars,
    ...(saysBoth &&
      scheduleOptions?.outOfSequence === 'retained-logic' && {
        scheduleOptions: { ...scheduleOptions, outOfSequence: 'progress-override' },
      }),
  };
}
