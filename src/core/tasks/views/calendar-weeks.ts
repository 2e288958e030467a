import { clamp } from '../../../basics/numbers';
import { dayMs, type Time } from '../../../basics/time';
import { type Activity, isActiveTask } from '../../schedule/activity';

/** A week of the calendar view with the tasks that have a bar in it. */
export interface CalendarWeek {
  start: Time;
  bars: CalendarBar[];
  /** How many tasks of the week have none. */
  more: number;
}

export interface CalendarBar {
  task: DatedTask;
  /** Its first day in the week, counted from 0. */
  day: number;
  days: number;
}

type DatedTask = Activity & { start: Time; finish: Time };

const weekCount = 6;
const mostBars = 5;
const weekMs = 7 * dayMs;

/** The six weeks from a day on. The tasks that start first have bars; of those that start together, the longest. */
export function calendarWeeks(activities: readonly Activity[], firstDay: Time): CalendarWeek[] {
  const weeks = Array.from({ length: weekCount }, () => ({ tasks: [] as DatedTask[], count: 0 }));
  for (const task of activities) {
    if (!isInCalendar(task)) continue;
    const { from, end } = stretchIn(task, firstDay, weekMs);
    for (let place = Math.max(0, from); place < Math.min(weekCount, end); place++) {
      weeks[place].count++;
      addToFirst(weeks[place].tasks, task);
    }
  }
  return weeks.map(({ tasks, count }, place) => {
    const start = firstDay + place * weekMs;
    return { start, bars: tasks.map((task) => barOf(task, start)), more: count - tasks.length };
  });
}

/** Whether the calendar view shows a task at all. */
export function isInCalendar(task: Activity): task is DatedTask {
  return isActiveTask(task) && task.start !== null && task.finish !== null;
}

/**
 * The first of the days or weeks that a task touches, and the one after its last. A finish at midnight does not touch the
 * day that begins then, but what takes no time stands on the day of its start.
 */
function stretchIn({ start, finish }: DatedTask, origin: Time, unit: number): { from: number; end: number } {
  const from = Math.floor((start - origin) / unit);
  return { from, end: Math.max(from + 1, Math.ceil((finish - origin) / unit)) };
}

function barOf(task: DatedTask, weekStart: Time): CalendarBar {
  const { from, end } = stretchIn(task, weekStart, dayMs);
  const day = Math.max(0, from);
  return { task, day, days: clamp(end, day + 1, 7) - day };
}

/** Puts a task into its place among the first ones of a week, as far as it is one of them. */
function addToFirst(tasks: DatedTask[], task: DatedTask): void {
  let place = tasks.length;
  while (place > 0 && isBefore(task, tasks[place - 1])) place--;
  if (place === mostBars) return;
  tasks.splice(place, 0, task);
  if (tasks.length > mostBars) tasks.pop();
}

function isBefore(a: DatedTask, b: DatedTask): boolean {
  return a.start < b.start || (a.start === b.start && a.finish > b.finish);
}
