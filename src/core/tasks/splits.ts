import type { Time } from '../../basics/time';
import type { Activity } from '../schedule/activity';
import type { Schedule } from '../schedule/schedule';
import type { ScheduleCalendarContext } from './calendar-context';

/** Interrupts a task after some hours of its work; the very same schedule when it cannot be split there. */
export function insertTaskSplit(schedule: Schedule, _taskId: string, _at: number, _gap: number): Schedule {
  return schedule;
}

export function removeSplits(schedule: Schedule, _taskId: string): Schedule {
  return schedule;
}

/** The stretches of time in which a task is worked on. */
export function splitSegments(
  { start, finish }: Activity,
  _finishFor: ScheduleCalendarContext['finishFor'],
): [start: Time, finish: Time][] {
  return start === null || finish === null ? [] : [[start, finish]];
}
