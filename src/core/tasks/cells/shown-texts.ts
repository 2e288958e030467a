import type { Activity } from '../../schedule/activity';
import { hoursLeft, taskHours } from '../dates/task-hours';
import { formatWeekdayDateOrNA } from '../texts/date-text';
import { formatDurationText } from '../texts/duration-text';

/** The cells that can be typed into, by their rules. */
export type TaskEditKey =
  | 'name'
  | 'duration'
  | 'start'
  | 'finish'
  | 'pred'
  | 'res'
  | 'pct'
  | 'mode'
  | 'actualStart'
  | 'actualFinish'
  | 'remDuration'
  | 'deadline'
  | 'priority'
  | 'notes';

/** The cells that show a field of the task itself. */
export type TaskFieldKey = Exclude<TaskEditKey, 'pred' | 'res'>;

/** What a task is said to be, by who decides its dates. */
export const taskModeNames = { manual: 'Manually Scheduled', auto: 'Auto Scheduled' } as const;

/** What stands in a cell of a task, given the hours of a day. Typed back, it changes nothing. */
export const shownTexts: Record<TaskFieldKey, (task: Activity, hpd: number) => string> = {
  name: ({ name }) => name,
  duration: (task, hpd) => formatDurationText(taskHours(task), hpd, task),
  start: ({ start }) => formatWeekdayDateOrNA(start),
  finish: ({ finish }) => formatWeekdayDateOrNA(finish),
  pct: ({ percentComplete }) => `${Math.round(percentComplete)}%`,
  mode: ({ taskMode = 'auto' }) => taskModeNames[taskMode],
  actualStart: ({ actualStart }) => formatWeekdayDateOrNA(actualStart),
  actualFinish: ({ actualFinish }) => formatWeekdayDateOrNA(actualFinish),
  remDuration: (task, hpd) => formatDurationText(hoursLeft(task), hpd, { elapsed: task.elapsed }),
  deadline: ({ deadline }) => formatWeekdayDateOrNA(deadline),
  priority: ({ priority = 500 }) => String(priority),
  notes: ({ notes }) => (notes ?? '').replace(/\s+/g, ' '),
};
