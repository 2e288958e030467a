import type { Time } from '../../../basics/time';
import type { Activity, ActivityPatch } from '../../schedule/activity';
import type { Schedule } from '../../schedule/schedule';
import type { ScheduleCalendarContext } from '../calendar-context';
import type { TaskEditKey } from '../sheet/records';

/** What a text typed into a cell of a task makes of the project. Throws a sentence when it cannot be taken. */
export function applyTaskCellEdit(
  schedule: Schedule,
  _taskId: string,
  _key: TaskEditKey,
  _text: string,
  _context: ScheduleCalendarContext,
): Schedule {
  return schedule;
}

/** What a day given as the start or the finish makes of it, by the rules of the same cells. */
export function applyTaskDate(
  schedule: Schedule,
  _taskId: string,
  _key: 'start' | 'finish',
  _day: Time,
  _context: ScheduleCalendarContext,
): Schedule {
  return schedule;
}

/** The part of that rule that concerns the task alone, for many tasks at once. */
export function startedOnDay(_task: Activity, _day: Time, _context: ScheduleCalendarContext): ActivityPatch {
  return {};
}

/** What a percent complete from 0 to 100 changes in a task. */
export function completedBy(_task: Activity, _percent: number): ActivityPatch {
  return {};
}
