/*
 * Checks that baselines can be taken, put in force, refreshed and deleted without losing what was
 * agreed. Stored baselines keep dates by activity code, and assigning one copies its dates onto
 * the activities.
 */
import { expect, test } from 'vitest';
import { exampleProject } from '../schedule/example-project.fixture';
import { deleteActivities } from './activity-sets';
import { assignBaseline, createBaseline, deleteBaseline, refreshBaseline, setBaseline } from './baselines';

test('a baseline keeps the actual dates, and has none for activities that were added since', () => {
  // Planned and actual dates differ, so the expected 1 and 2 can only be the actual ones.
  const actual = { status: 'complete', actualStart: 1, actualFinish: 2, start: 3, finish: 4 } as const;
  // The code "constructor" is also a property that plain objects inherit, which a careless lookup
  // by code would find.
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

test('one that says more than those that are stored, if only of work that is gone, is stored before another takes its place', () => {
  // This baseline is in force but not stored yet.
  const agreed = setBaseline(exampleProject({ A: { start: 1, finish: 2 }, B: { start: 3, finish: 4 } }), null);
  const { schedule, baseline } = createBaseline(deleteActivities(agreed, ['id-B']), 'Rev 1');
  const assigned = assignBaseline(schedule, baseline.id);
  expect(assigned.baselines!.map(({ name, dates }) => [name, Object.keys(dates)])).toEqual([
    ['Rev 1', ['A']],
    ['Baseline', ['A', 'B']],
  ]);
  // Reversed, since Rev 1 is already in force: each step then really switches, and adds no copy
  // because what it replaces is stored.
  const toAndFro = assigned.baselines!.toReversed().reduce((project, { id }) => assignBaseline(project, id), assigned);
  expect(toAndFro.baselines).toHaveLength(2);
});
