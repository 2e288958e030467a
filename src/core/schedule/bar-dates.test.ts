/*
 * Checks how the dates of activities become what a chart draws: its range, the split of a bar, the
 * baseline bar, the float and the progress line. Most cases start from one activity that runs from
 * 2 to 12 March 2026 and change some of its fields, so expected days can be worked out from these
 * two.
 */
import { expect, test } from 'vitest';
import type { Activity } from './activity';
import { baselineBar, chartRange, type DatedActivity, floatEnd, progressPoint, splitPoint } from './bar-dates';
import { at, exampleProject } from './example-project.fixture';
import { isInUpdatePeriod } from './update-period';

const march = (day: number) => at(`2026-03-${String(day).padStart(2, '0')}`);
const activity = (fields: Partial<Activity>) =>
  exampleProject({ A: { start: march(2), finish: march(12), ...fields } }).activities[0] as DatedActivity;

test('the range of a chart holds all bars, their baselines as long as these are drawn, and the data date', () => {
  const rangeOf = (A: Partial<Activity>, dataDate: number | null, isBaselineDrawn?: boolean) =>
    chartRange(exampleProject({ A }, [], { dataDate }), isBaselineDrawn);
  const bar = { start: march(5), finish: march(9) };
  expect(rangeOf({ ...bar, baselineStart: march(2) }, march(20))).toEqual({ start: march(2), finish: march(20) });
  expect(rangeOf({ ...bar, baselineFinish: march(11) }, march(1))).toEqual({ start: march(1), finish: march(11) });
  expect(rangeOf({ ...bar, baselineStart: march(2), baselineFinish: march(11) }, null, false)).toEqual(bar);
  // Dates centuries away from the bar, for a baseline as for a data date, leave the range as it
  // is.
  expect(rangeOf({ ...bar, baselineFinish: at('4637-11-24') }, at('2926-03-09'))).toEqual(bar);
  expect(rangeOf({ start: march(5) }, null)).toEqual({ start: march(5), finish: march(5) });
  // A finish alone gives no range, since neither a start nor a data date says where the chart
  // begins.
  expect(rangeOf({ finish: march(5) }, null)).toBeNull();
});

// Work in progress is split on the data date, held within the bar: day 1 becomes 2, and day 20
// becomes 12. Without a data date it is split at its start.
test.each([
  ['not-started', 9, 2],
  ['in-progress', 9, 9],
  ['in-progress', 1, 2],
  ['in-progress', 20, 12],
  ['in-progress', null, 2],
  ['complete', 9, 12],
] as const)('a bar from the 2nd to the 12th that is %s on day %s is split on day %d', (status, dataDate, split) => {
  expect(splitPoint(activity({ status }), dataDate && march(dataDate))).toBe(march(split));
});

// A milestone shrinks to one date when its baseline is shorter than a day, so nine hours collapse
// and two days and nine hours stay. Other work collapses below one minute.
test.each<[Partial<Activity>, string, string, string | null]>([
  [{}, '09 08:00', '11 17:00', null],
  [{ type: 'milestone' }, '09 08:00', '09 08:00', '09 08:00'],
  [{ type: 'milestone' }, '09 08:00', '09 17:00', '09 08:00'],
  [{ type: 'finish-milestone' }, '09 08:00', '09 17:00', '09 17:00'],
  // It was planned as work.
  [{ type: 'milestone' }, '09 08:00', '11 17:00', null],
  [{}, '09 08:00', '09 08:00', '09 08:00'],
])('the baseline of %j from March %s to %s is a milestone on %s', (fields, start, finish, date) => {
  const [baselineStart, baselineFinish] = [start, finish].map((time) => at(`2026-03-${time}`));
  const bar = baselineBar(activity({ ...fields, baselineStart, baselineFinish }));
  const time = date === null ? null : at(`2026-03-${date}`);
  expect(bar).toEqual({ start: time ?? baselineStart, finish: time ?? baselineFinish });
});

// A late finish goes before the float in hours. Without one, 40 hours at 8 a day are 5 working
// days, or 7 calendar days, which lead from the 12th to the 19th. An end before the finish gives
// null.
test.each<[Partial<Activity>, number | null]>([
  [{ lateFinish: march(14), totalFloatHours: 80 }, march(14)],
  [{ totalFloatHours: 40 }, march(19)],
  [{ lateFinish: march(10) }, null],
  [{ lateFinish: march(14), status: 'complete' }, null],
  [{}, null],
])('the float of %j', (fields, end) => {
  expect(floatEnd(activity(fields), 8)).toBe(end);
});

// 30 percent of the ten days from the 2nd reaches the 5th, and 140 percent counts as 100. Work
// that has not started pulls the line back to its start, unless that lies after the data date.
test.each<[Partial<Activity>, number]>([
  [{ status: 'in-progress', actualStart: march(2), percentComplete: 30 }, 5],
  [{ status: 'in-progress', actualStart: march(2), percentComplete: 140 }, 12],
  [{ status: 'complete' }, 9],
  [{}, 2],
  [{ start: march(10) }, 9],
])('on the 9th the progress line passes %j on day %d', (fields, day) => {
  expect(progressPoint(activity(fields), march(9))).toBe(march(day));
});

test('the update period lasts from the data date to the end of its month', () => {
  const isIn = (start: number, finish: number) => isInUpdatePeriod({ dataDate: march(9) }, activity({ start, finish }));
  const april = at('2026-04-01');
  // Work that finishes right on the data date is outside the period.
  expect([isIn(march(2), march(9)), isIn(march(2), march(10))]).toEqual([false, true]);
  // Work that starts on the last day of March is inside, and work that starts as April begins is
  // not.
  expect([isIn(march(31), april), isIn(april, at('2026-04-03'))]).toEqual([true, false]);
});
