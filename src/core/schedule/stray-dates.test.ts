/*
 * Checks that a date decades away from the others drops out of what the baseline tells and is
 * listed by its label. The projects have dates in March 2026, with one of 1900 or 4637 put among
 * them. The helper writes each date found as its activity's code, or a dash, and its label.
 */
import { expect, test } from 'vitest';
import { at, exampleProject } from './example-project.fixture';
import type { Schedule } from './schedule';
import { baselineEnds, scheduleSpan } from './span';
import { strayDates, withSoundBaseline } from './stray-dates';

const week = { start: at('2026-03-09'), finish: at('2026-03-13') };
const planned = { baselineStart: at('2026-03-02'), baselineFinish: at('2026-03-06') };
const mistyped = at('4637-11-24');
const named = (schedule: Schedule) => strayDates(schedule).map((one) => `${one.activity?.code ?? '-'} ${one.label}`);

test('a mistyped baseline date is unknown to what is told of the plan, and is named', () => {
  const sound = exampleProject({ A: { ...week, ...planned }, B: { ...week, ...planned } });
  expect(withSoundBaseline(sound.activities)).toBe(sound.activities);
  expect(named(sound)).toEqual([]);

  const spoilt = exampleProject({
    A: { ...week, ...planned },
    B: { ...week, ...planned, baselineFinish: mistyped },
    C: { ...week, ...planned, baselineStart: at('1900-01-01') },
  });
  expect(baselineEnds(spoilt.activities)).toEqual({ start: planned.baselineStart, finish: planned.baselineFinish });
  expect(scheduleSpan(spoilt, 'baseline')).toEqual({ start: planned.baselineStart, finish: week.finish });
  expect(withSoundBaseline(spoilt.activities)[0]).toBe(spoilt.activities[0]);
  expect(named(spoilt)).toEqual(['B baseline finish', 'C baseline start']);
});

test('where a mistyped constraint has taken the schedule away, it is named and not the baseline', () => {
  const away = { start: mistyped, finish: mistyped };
  const constraint = { type: 'start-on', date: mistyped } as const;
  // Start and finish are not among the entered dates, so only the constraint is named although
  // both activities lie in 4637.
  const schedule = exampleProject({ A: { ...away, ...planned, constraint }, B: { ...away, ...planned } });
  expect(named(schedule)).toEqual(['A primary constraint']);
  expect(baselineEnds(schedule.activities).finish).toBe(planned.baselineFinish);
  expect(named({ ...schedule, activities: exampleProject({ A: week }).activities, dataDate: mistyped })).toEqual([
    '- data date',
  ]);
});
