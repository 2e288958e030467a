/*
 * Checks the project totals on one finished and one open task, with figures small enough to work
 * out by hand, then on a project with an inactive task and on an empty one.
 */
import { expect, test } from 'vitest';
import { at, exampleAssignment, exampleProject, exampleResource } from '../../schedule/example-project.fixture';
import { computeProjectStatistics } from './statistics';

/**
 * Ten working hours from Monday morning to Tuesday at 10:00, planned a week earlier but with the
 * same finish as the open task.
 */
const done = {
  hours: 10,
  percentComplete: 100,
  start: at('2026-03-09 08:00'),
  finish: at('2026-03-10 10:00'),
  actualStart: at('2026-03-09 08:00'),
  actualFinish: at('2026-03-10 10:00'),
  baselineStart: at('2026-03-02 08:00'),
  baselineFinish: at('2026-03-13 17:00'),
};
/**
 * Without baseline dates, so this task must add nothing to the baseline.
 */
const open = { hours: 30, start: at('2026-03-10 10:00'), finish: at('2026-03-13 17:00') };

test('tells the dates, work and costs of a project beside those of its baseline', () => {
  const work = { budgetQty: 50, actualQty: 10, remainingQty: 30, budgetCost: 500, actualCost: 100, remainingCost: 300 };
  // Sand is a material: its quantities are not hours and stay out of the work, but its costs
  // count.
  const project = exampleProject({ A: done, B: open }, [], {
    resources: [exampleResource('Mason'), exampleResource('Sand', { type: 'material' })],
    assignments: [exampleAssignment('A', 'Mason', work), exampleAssignment('B', 'Sand', work)],
  });
  // The 10 finished hours of 40 give 25 percent. Of 5 days that is 1.25 and 3.75, rounded
  // separately to 1.3 and 3.8. Costs to date and to come are 400 for each task, so 800, while the
  // baseline holds only the 500 of A.
  expect(computeProjectStatistics(project)).toEqual({
    current: { start: done.start, finish: open.finish },
    baseline: { start: done.baselineStart, finish: done.baselineFinish },
    // Not all tasks are done.
    actual: { start: done.start, finish: null },
    variance: { startDays: 5, finishDays: 0 },
    durationDays: { current: 5, baseline: 10, actual: 1.3, remaining: 3.8 },
    work: { current: 40, baseline: 50, actual: 10, remaining: 30 },
    // B was added since the baseline.
    cost: { current: 800, baseline: 500, actual: 200, remaining: 600 },
    percentComplete: 25,
    workPercentComplete: 25,
  });
});

test('leaves out inactive tasks, and has figures for an empty project', () => {
  // Were B counted, the project would stand at 25 percent and have no actual finish.
  const { percentComplete, actual } = computeProjectStatistics(
    exampleProject({ A: done, B: { ...open, inactive: true } }),
  );
  expect([percentComplete, actual.finish]).toEqual([100, done.actualFinish]);
  const empty = computeProjectStatistics(exampleProject({}));
  expect(empty).toMatchObject({ current: { start: null }, actual: { finish: null }, percentComplete: 0 });
  // No baseline gives null, which is not the same as a baseline of no length.
  expect(empty.durationDays).toEqual({ current: 0, baseline: null, actual: 0, remaining: 0 });
});
