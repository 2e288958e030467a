import { changedAt } from '../../../basics/lists';
import { roundTo, sum } from '../../../basics/numbers';
import type { Time } from '../../../basics/time';
import { withAverageHours } from '../../calendar/shifts';
import { patchActivity } from '../../edits/change-activities';
import { plannedFinish } from '../../engine/planned-dates';
import { type Activity, type ActivitySplit, hoursDone, isMilestone, isSummaryLike } from '../../schedule/activity';
import { activityCalendar, findActivity } from '../../schedule/lookups';
import type { Schedule } from '../../schedule/schedule';
import { type ScheduleCalendarContext, scheduleCalendarContext } from './calendar-context';

/**
 * Interrupts a task after some hours of its work for others; the very same schedule when it cannot be split there, which
 * is less than half an hour from its ends or from what is done. Close to another pause, that one becomes longer.
 */
export function insertTaskSplit(schedule: Schedule, taskId: string, hours: number, gap: number): Schedule {
  const task = findActivity(schedule.activities, taskId);
  if (!task || isMilestone(task) || isSummaryLike(task)) return schedule;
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

/** Interrupts a task for a day at a time within its bar; the very same schedule when it cannot be split there. */
export function splitAtTime(schedule: Schedule, taskId: string, time: Time): Schedule {
  const task = findActivity(schedule.activities, taskId);
  if (!task) return schedule;
  const { finishFor, hoursBetween } = scheduleCalendarContext(schedule);
  const isUnderWay = task.status === 'in-progress';
  const hours = splitSegments(task, finishFor).map(([start, finish]) =>
    isUnderWay ? hoursBetween(task, Math.max(start, time), finish) : hoursBetween(task, start, Math.min(time, finish)),
  );
  const clicked = sum(hours.map((part) => Math.max(0, part)));
  // A day of the file may be shorter, and the rest would go on in the last half an hour of the next one.
  const day = withAverageHours(activityCalendar(schedule, task)).hoursPerDay;
  // Work that is late began earlier than its hours tell, but what is left of it ends with the bar.
  return insertTaskSplit(schedule, taskId, isUnderWay ? (task.originalDurationHours ?? 0) - clicked : clicked, day);
}

/** The stretches of time in which a task is worked on. Fails as working time does. */
export function splitSegments(
  task: Activity,
  finishFor: ScheduleCalendarContext['finishFor'],
): [start: Time, finish: Time][] {
  const { start, finish, status, splits = [] } = task;
  if (start === null || finish === null) return [];
  const total = task.originalDurationHours ?? 0;
  const done = hoursDone(task);
  // As scheduling does, passes over pauses beyond a duration that was shortened since.
  const pauses = splits.filter(({ at, gap }) => at > 0 && at < total && gap > 0);
  const ahead = pauses.filter(({ at }) => at > done);
  const segments: [Time, Time][] = [];
  let from = start;
  let clock = start;
  let worked = 0;
  for (const pause of pauses) {
    if (status === 'in-progress' && pause === ahead[0]) {
      // Work that is under way need not be where it was planned, but what is left of it ends with the task.
      const left = total - done + sum(ahead.map(({ gap }) => gap));
      clock = Math.max(from, finishFor(task, finish, -left));
      worked = done;
    }
    const end = finishFor(task, clock, pause.at - worked);
    const next = finishFor(task, end, pause.gap);
    if (next >= finish) break;
    segments.push([from, end]);
    from = next;
    clock = next;
    worked = pause.at;
  }
  return [...segments, [from, Math.max(from, finish)]];
}
