import { expect, test } from 'vitest';
import { exampleProject } from '../schedule/example-project.fixture';
import { assignBaseline, createBaseline, deleteBaseline, refreshBaseline } from './baselines';

test('a baseline keeps the actual dates, and has none for activities that were added since', () => {
  const actual = { status: 'complete', actualStart: 1, actualFinish: 2, start: 3, finish: 4 } as const;
  const { schedule, baseline } = createBaseline(
    exampleProject({ A: actual, constructor: { start: 5, finish: 6 } }),
    'Plan',
  );
  const grown = { ...schedule, activities: [...schedule.activities, ...exampleProject({ N: {} }).activities] };
  const assigned = assignBaseline(grown, baseline.id);
  expect(assigned.baselineInfo).toMatchObject({ name: 'Plan', matched: 2, missing: 1 });
  expect(assigned.activities.map((a) => [a.baselineStart, a.baselineFinish])).toEqual([
    [1, 2],
    [5, 6],
    [null, null],
  ]);
  expect(refreshBaseline(grown, baseline.id).baselines![0]).toMatchObject({ name: 'Plan', dates: { N: [null, null] } });
  expect(deleteBaseline(grown, baseline.id).baselines).toEqual([]);
  expect(assignBaseline(grown, 'gone')).toBe(grown);
});
