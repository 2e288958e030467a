import { expect, test } from 'vitest';
import { exampleProject } from '../schedule/example-project.fixture';
import { assignBaseline, createBaseline, deleteBaseline, refreshBaseline } from './baselines';
import { editPeriodActuals, storePeriodPerformance } from './periods';

test('a baseline keeps the actual dates and finds its activities by Activity ID', () => {
  const actual = { status: 'complete', actualStart: 1, actualFinish: 2, start: 3, finish: 4 } as const;
  const { schedule, baseline } = createBaseline(
    exampleProject({ A: actual, constructor: { start: 5, finish: 6 } }),
    'Plan',
  );
  const grown = { ...schedule, activities: [...schedule.activities, ...exampleProject({ N: {} }).activities] };
  const assigned = assignBaseline(grown, baseline.id);
  expect([assigned.matched, assigned.missing]).toEqual([2, 1]);
  expect(assigned.schedule.activities.map((a) => [a.baselineStart, a.baselineFinish])).toEqual([
    [1, 2],
    [5, 6],
    [null, null],
  ]);
  expect(refreshBaseline(grown, baseline.id).baselines![0]).toMatchObject({ name: 'Plan', dates: { N: [null, null] } });
  expect(deleteBaseline(grown, baseline.id).baselines).toEqual([]);
  expect(assignBaseline(grown, 'gone').schedule).toBe(grown);
});

test('the performance of a period is stored once for each data date', () => {
  const work = {
    id: 'w',
    activityId: 'id-A',
    resourceId: 'r',
    budgetQty: 8,
    remainingQty: 0,
    budgetCost: 0,
    remainingCost: 0,
  };
  const crew = { id: 'r', code: '', name: '', type: 'labor', unit: 'h', pricePerUnit: 0 } as const;
  const assignments = [{ ...work, actualQty: 8, actualCost: 80 }];
  const schedule = exampleProject({ A: { percentComplete: 40 } }, [], { resources: [crew], assignments });
  const stored = storePeriodPerformance(storePeriodPerformance(schedule));
  expect(stored.periods).toMatchObject([
    { name: '2026-03-09', actuals: { 'id-A': { pct: 40, actualCost: 80, actualUnits: 8 } } },
  ]);
  const edited = editPeriodActuals(stored, stored.periods![0].id, 'id-A', { actualCost: 90 });
  expect(edited.periods![0].actuals['id-A']).toEqual({ pct: 40, actualCost: 90, actualUnits: 8 });
});
