/*
 * Checks the earned value figures of a one-activity project against totals that can be worked out
 * by hand.
 */
import { expect, test } from 'vitest';
import { at, exampleAssignment, exampleProject, exampleResource } from '../../schedule/example-project.fixture';
import { earnedValueFigures } from './earned-value-figures';

/**
 * The activity lasts four weeks and the data date is two weeks in. Earned is 50 % of 40, which is
 * 20, the same as planned by then, so `spi` is 1.
 */
const schedule = exampleProject(
  {
    A: {
      status: 'in-progress',
      percentComplete: 50,
      hours: 160,
      remainingDurationHours: 80,
      actualStart: at('2026-03-02'),
      start: at('2026-03-02'),
      finish: at('2026-03-30'),
    },
  },
  [],
  {
    dataDate: at('2026-03-16'),
    resources: [exampleResource('r')],
    assignments: [exampleAssignment('A', 'r', { budgetQty: 40, actualQty: 20, remainingQty: 20 })],
  },
);

test('the lines of progress stop at the data date, and the others go on', () => {
  const { series, metrics } = earnedValueFigures(schedule, 'hours');
  expect(metrics).toMatchObject({ bac: 40, ev: 20, spi: 1 });
  const values = Object.fromEntries(series.map(({ label, points }) => [label, points.map(({ v }) => v)]));
  // Past the data date the values are null, not 0.
  expect(values).toEqual({
    Planned: [0, 10, 20, 30, 40],
    Earned: [0, 10, 20, null, null],
    Actual: [0, 10, 20, null, null],
    Forecast: [0, 10, 20, 30, 40],
  });
});
