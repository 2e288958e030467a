import { changedAt } from '../../basics/lists';
import { roundTo } from '../../basics/numbers';
import type { Time } from '../../basics/time';
import { CalendarError } from '../calendar/work-clock';
import { patchActivity } from '../edits/change-activities';
import { type Activity, type ActivitySplit, isMilestone } from '../schedule/activity';
import { findActivity } from '../schedule/lookups';
import type { Schedule } from '../schedule/schedule';
import type { ScheduleCalendarContext } from './calendar-context';
import { hoursDone } from './work/hours-done';
import { plannedFinish } from './work/planned-finish';

/**
 * Interrupts a task after some hours of its work for others; the very same schedule when it cannot be split there, which
 * is less than half an hour from its ends or from what is done. Close to another pause, that one becomes longer.
 */
export function insertTaskSplit(schedule: Schedule, taskId: string, hours: number, gap: number): Schedule {
  const task = findActivity(schedule.activities, taskId);
  if (!task || isMilestone(task)) return schedule;
  const at = roundTo(hours, 2);
  const total = task.originalDurationHours ?? 0;
  const done = hoursDone(task);
  if (at <= Math.max(0.5, done) || at >= total - 0.5) return schedule;
  const splits = task.splits ?? [];
  // A pause that is over, or that a shorter duration has left behind, would not put anything off.
  const near = splits.findIndex((split) => split.at > done && split.at < total && Math.abs(split.at - at) < 1);
  if (near >= 0) return withSplits(schedule, task, changedAt(splits, near, { gap: splits[near].gap + gap }));
  const inOrder = [...splits, { at, gap }].sort((a, b) => a.at - b.at);
  return withSplits(schedule, task, inOrder);
}

/** Lets a task be done without its pauses. */
export function removeSplits(schedule: Schedule, taskId: string): Schedule {
  const task = findActivity(schedule.activities, taskId);
  return task?.splits?.length ? withSplits(schedule, task, []) : schedule;
}

function withSplits(schedule: Schedule, task: Activity, splits: ActivitySplit[]): Schedule {
  const finish = plannedFinish(schedule, { ...task, splits });
  return patchActivity(schedule, task.id, { splits: splits.length > 0 ? splits : undefined, finish });
}

/** The stretches of time in which a task is worked on. */
export function splitSegments(
  task: Activity,
  finishFor: ScheduleCalendarContext['finishFor'],
): [start: Time, finish: Time][] {
  const { start, finish, originalDurationHours, splits = [] } = task;
  if (start === null || finish === null) return [];
  const segments: [Time, Time][] = [];
  let from = start;
  let worked = 0;
  try {
    for (const { at, gap } of splits) {
      // As scheduling does, passes over a pause beyond a duration that was shortened since.
      if (at <= worked || at >= (originalDurationHours ?? 0)) continue;
      const end = finishFor(task, from, at - worked);
      segments.push([from, end]);
      worked = at;
      from = finishFor(task, end, gap);
    }
  } catch (error) {
    // Without working time nothing tells where the pauses lie, and a chart has to be drawn all the same.
    if (error instanceof CalendarError) return [[start, finish]];
    throw error;
  }
  return [...segments, [from, Math.max(from, finish)]];
}
