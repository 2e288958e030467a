import { makeId } from '../../../basics/ids';
import { dayMs, monthStart, monthStartPlus, type Time, utcDayStart } from '../../../basics/time';
import { withMovedRows } from '../../edits/row-places';
import { makeActivity } from '../../schedule/activity';
import { ActivityIds } from '../../schedule/activity-ids';
import { startOn } from '../../schedule/day-edges';
import { wbsMember } from '../../schedule/own-project';
import type { Schedule, WbsNode } from '../../schedule/schedule';
import { scheduleCalendarContext } from '../dates/calendar-context';

/** A series of tasks that come again and again, as meetings and inspections do. */
export interface RecurrenceSpec {
  /** Of the summary task; its tasks add their number. */
  name: string;
  /** The length of each task; without any they are milestones. */
  hours: number;
  pattern: 'daily' | 'weekly' | 'monthly';
  /** The number of days, weeks or months from one to the next. */
  every: number;
  /** Of a weekly series, 0 being Sunday; without any, that of its start. */
  weekdays?: readonly number[];
  /** Of a monthly series, 1 to 31; absent is that of its start. */
  dayOfMonth?: number;
  start: Time;
  /** At most 500, as without a number. */
  count?: number;
  /** No task begins on a later day. */
  end?: Time;
  /** The summary task that the series goes under; null is the top level. */
  parentWbsId: string | null;
}

const mostTasks = 500;
/** Dates beyond this year have more digits than files and date boxes take. */
const lastDay = Date.UTC(9999, 11, 31);

/** Adds a summary task with a task for each date of a series. It is there even when no date was found. */
export function generateRecurringTasks(
  schedule: Schedule,
  spec: RecurrenceSpec,
): { schedule: Schedule; wbsId: string; added: number } {
  const { name, hours, parentWbsId } = spec;
  const summary: WbsNode = {
    id: makeId('wbs'),
    parentId: parentWbsId,
    code: `R${schedule.wbs.length + 1}`,
    name,
    seq: 0,
  };
  const { snap, finishFor } = scheduleCalendarContext(schedule);
  const onDefaultCalendar = { calendarId: null, wbsId: parentWbsId };
  const projectId = wbsMember(schedule, parentWbsId);
  const codes = new ActivityIds(schedule.activities);
  let number = schedule.activities.length;
  const tasks = recurrenceDays(spec).map((day, place) => {
    const code = codes.count('T', 0, number + 1, 1);
    number = code.number;
    const start = snap(onDefaultCalendar, startOn(schedule, day, onDefaultCalendar));
    return makeActivity({
      id: makeId('t'),
      code: code.id,
      name: `${name} ${place + 1}`,
      wbsId: summary.id,
      type: hours === 0 ? 'milestone' : 'task',
      start,
      finish: finishFor(onDefaultCalendar, start, hours),
      originalDurationHours: hours,
      remainingDurationHours: hours,
      constraint: { type: 'start-on-or-after', date: start },
      ...(projectId !== null && { projectId }),
    });
  });
  const added = { wbs: [...schedule.wbs, summary], activities: [...schedule.activities, ...tasks] };
  const move = { rows: [{ kind: 'wbs' as const, id: summary.id }], parentId: parentWbsId };
  return { schedule: withMovedRows({ ...schedule, ...added }, [move]), wbsId: summary.id, added: tasks.length };
}

/** The days of a series, each at 00:00. */
function recurrenceDays(spec: RecurrenceSpec): Time[] {
  const first = utcDayStart(spec.start);
  const last = Math.min(spec.end ?? lastDay, lastDay);
  const most = Math.min(spec.count ?? mostTasks, mostTasks);
  const days: Time[] = [];
  for (const day of patternDays(spec, first, last)) {
    if (days.length >= most) break;
    if (day >= first && day <= last) days.push(day);
  }
  return days;
}

/** The days that a pattern names, in order, from about a first day to about a last one. */
function* patternDays({ pattern, every, weekdays, dayOfMonth }: RecurrenceSpec, first: Time, last: Time) {
  const step = Math.max(1, Math.round(every));
  const firstDay = new Date(first);
  if (pattern === 'daily') {
    for (let day = first; day <= last; day += step * dayMs) yield day;
  } else if (pattern === 'weekly') {
    const chosen = weekdays?.length ? weekdays.toSorted((a, b) => a - b) : [firstDay.getUTCDay()];
    for (let sunday = first - firstDay.getUTCDay() * dayMs; sunday <= last; sunday += 7 * step * dayMs) {
      for (const weekday of chosen) yield sunday + weekday * dayMs;
    }
  } else {
    const wanted = dayOfMonth ?? firstDay.getUTCDate();
    for (let month = monthStart(first); month <= last; month = monthStartPlus(month, step)) {
      yield Math.min(month + (wanted - 1) * dayMs, monthStartPlus(month, 1) - dayMs);
    }
  }
}
