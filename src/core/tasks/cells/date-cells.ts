import { formatDayAndTime, timeWritten } from '../../../basics/dates';
import { type Time, utcDayStart } from '../../../basics/time';
import type { Activity } from '../../schedule/activity';
import { finishBy } from '../../schedule/day-edges';
import type { Schedule } from '../../schedule/schedule';
import { type ScheduleCalendarContext, scheduleCalendarContext } from '../dates/calendar-context';
import { happenedOn, plannedOn } from '../dates/task-dates';
import type { TaskEditKey } from './shown-texts';
import { isNoDate, writtenDateIn } from './typed-values';

type DateKey = 'start' | 'finish' | 'actualStart' | 'actualFinish' | 'deadline';

/** What is meant by a day that is typed into a cell without an hour. */
export const timesOnDay: Record<DateKey, (task: Activity, day: Time, context: ScheduleCalendarContext) => Time> = {
  start: (task, day, context) => plannedOn(task, 'start', day, context),
  finish: (task, day, context) => plannedOn(task, 'finish', day, context),
  actualStart: (task, day, context) => happenedOn(task, 'start', day, context),
  actualFinish: (task, day, context) => happenedOn(task, 'finish', day, context),
  deadline: (task, day, { schedule }) => finishBy(schedule, day, task),
};

export function isDateKey(key: TaskEditKey): key is DateKey {
  return Object.hasOwn(timesOnDay, key);
}

/** The time that a text typed into a cell means; null for none. */
export function timeIn(task: Activity, key: DateKey, text: string, context: ScheduleCalendarContext): Time | null {
  return isNoDate(text) ? null : timeWritten(writtenDateIn(text), (day) => timesOnDay[key](task, day, context));
}

/** What a cell shows, as it is typed to give other tasks the same: with the hour where the day alone would mean another. */
export function textForOthers(schedule: Schedule, task: Activity, key: TaskEditKey, shown: string): string {
  if (!isDateKey(key) || task[key] == null) return shown;
  const time = task[key];
  const isDay = time === timesOnDay[key](task, utcDayStart(time), scheduleCalendarContext(schedule));
  return isDay ? shown : formatDayAndTime(time);
}
