/*
 * Checks how pauses are put into a task, taken out and drawn, on an example of 40 hours planned
 * from the 9th at 08:00. The helper schedules the project first, so that the task has the start
 * and finish that its stretches are drawn from. New finishes are compared with those of another
 * scheduling run.
 */
import { expect, it } from 'vitest';
import { standardCalendar } from '../../calendar/calendar';
import { scheduleProject } from '../../engine/schedule-project';
import type { Activity } from '../../schedule/activity';
import { at, exampleProject } from '../../schedule/example-project.fixture';
import type { Schedule } from '../../schedule/schedule';
import { scheduleCalendarContext } from './calendar-context';
import { insertTaskSplit, removeSplits, splitAtTime, splitSegments } from './splits';

/** A project with one task of 40 hours, as scheduling leaves it. */
function scheduled(special: Partial<Activity> = {}): Schedule {
  return scheduleProject(exampleProject({ A: special })).schedule;
}

function segments(schedule: Schedule): string[] {
  const { finishFor } = scheduleCalendarContext(schedule);
  const text = (time: number) => new Date(time).toISOString().slice(8, 16).replace('T', ' ');
  return splitSegments(schedule.activities[0], finishFor).map(([start, finish]) => `${text(start)} to ${text(finish)}`);
}

/**
 * With 24 of 40 hours left, 16 count as done, so a split has to come after hour 16.
 */
const underWay: Partial<Activity> = {
  status: 'in-progress',
  actualStart: at('2026-03-05 08:00'),
  remainingDurationHours: 24,
};

// Positions are hours of work. 16.5 is within an hour of the pause at 16, which grows to 8 + 8 =
// 16. The pause at 15.8 is over, so it stays as it is, though 16.6 is as close.
it.each([
  ['inside the work', {}, 16, [{ at: 16, gap: 8 }]],
  ['too close to the start', {}, 0.5, undefined],
  ['too close to the end', {}, 39.5, undefined],
  ['beside another pause, which becomes longer', { splits: [{ at: 16, gap: 8 }] }, 16.5, [{ at: 16, gap: 16 }]],
  [
    'before another pause',
    { splits: [{ at: 16, gap: 8 }] },
    8,
    [
      { at: 8, gap: 8 },
      { at: 16, gap: 8 },
    ],
  ],
  ['within the work that is done', underWay, 12, undefined],
  ['in the work that is left', underWay, 24, [{ at: 24, gap: 8 }]],
  [
    'beside a pause that is over',
    { ...underWay, splits: [{ at: 15.8, gap: 8 }] },
    16.6,
    [
      { at: 15.8, gap: 8 },
      { at: 16.6, gap: 8 },
    ],
  ],
  ['in a milestone', { type: 'milestone' as const }, 16, undefined],
])('splits a task %s', (_, special, hours, splits) => {
  const before = scheduled(special);
  const split = insertTaskSplit(before, 'id-A', hours, 8);
  // A refused split must hand back the same object, not an equal copy.
  if (!splits) return expect(split).toBe(before);
  expect(split.activities[0].splits).toEqual(splits);
  // The finish is the one that scheduling finds.
  expect(scheduleProject(split).schedule.activities[0].finish).toBe(split.activities[0].finish);
  expect(split.activities[0].finish).toBeGreaterThan(before.activities[0].finish!);
});

it('splits a task for a day of its own calendar', () => {
  const gapOf = (special: Partial<Activity>) => {
    const schedule = scheduled(special);
    return splitAtTime(schedule, 'id-A', schedule.activities[0].start! + 86_400_000).activities[0].splits![0].gap;
  };
  expect([gapOf({}), gapOf({ elapsed: true, originalDurationHours: 72 })]).toEqual([8, 24]);
  // Also where a day counts as fewer hours than are worked.
  const short = { ...scheduled(), calendars: [{ ...standardCalendar(), hoursPerDay: 7.5 }] };
  // The pause takes the 8 hours really worked on a day, not the 7.5 stored for it.
  expect(splitAtTime(short, 'id-A', at('2026-03-11 08:00')).activities[0].splits).toEqual([{ at: 16, gap: 8 }]);
});

it('draws the stretches of a split task, and one again without its pauses', () => {
  const split = insertTaskSplit(scheduled(), 'id-A', 16, 8);
  // The first 16 hours fill the 9th and 10th, the pause takes the 11th, and the other 24 end on
  // the 16th after a weekend. The second stretch begins when the pause ends, at 17:00, not with
  // the next shift.
  expect(segments(split)).toEqual(['09 08:00 to 10 17:00', '11 17:00 to 16 17:00']);
  const whole = removeSplits(split, 'id-A');
  expect(segments(whole)).toEqual(['09 08:00 to 13 17:00']);
  expect(whole.activities[0]).not.toHaveProperty('splits');
  expect(removeSplits(whole, 'id-A')).toBe(whole);
});

it('passes over a pause beyond a duration that was shortened since, as scheduling does', () => {
  const splits = [{ at: 16, gap: 8 }];
  const short = scheduled({ hours: 8, splits } as Partial<Activity>);
  expect(segments(short)).toEqual(['09 08:00 to 09 17:00']);
});

it('draws the pauses of work that is late where they will be', () => {
  // The 24 hours left and the pause of 8 are counted back from the finish: 32 hours from the 12th
  // at 17:00 reach the morning of the 9th. That is hour 16, so the pause at hour 24 begins after
  // that day's work.
  const late = { ...underWay, actualStart: at('2026-03-04 08:00'), splits: [{ at: 24, gap: 8 }] };
  expect(segments(scheduled(late))).toEqual(['04 08:00 to 09 17:00', '10 17:00 to 12 17:00']);
});

const until = (finish: string) => ({ start: at('2026-03-09 08:00'), finish: at(finish) });

// Work under way is counted from its end: 16 hours lie between the click on the 10th and the
// finish, and 40 - 16 = 24. The last click is ten minutes in, less than the half hour that a split
// needs.
it.each([
  ['2026-03-11 08:00', {}, [{ at: 16, gap: 8 }]],
  [
    '2026-03-13 08:00',
    { splits: [{ at: 16, gap: 8 }] },
    [
      { at: 16, gap: 8 },
      { at: 24, gap: 8 },
    ],
  ],
  ['2026-03-10 08:00', { ...underWay, actualStart: at('2026-03-02 08:00') }, [{ at: 24, gap: 8 }]],
  // Planned by hand to take longer than its work.
  ['2026-03-10 17:00', { taskMode: 'manual' as const, ...until('2026-03-20 17:00') }, [{ at: 16, gap: 8 }]],
  ['2026-03-09 08:10', {}, undefined],
])('splits a task for a day where its bar was clicked: %s', (time, special, splits) => {
  expect(splitAtTime(scheduled(special), 'id-A', at(time)).activities[0].splits).toEqual(splits);
});
