/*
 * Runs the resource profile and the totals on one small project whose single activity lasts two
 * weeks. The helpers below build its resources and assignments, and the tests that need other
 * resources spread the shared schedule into a new object, leaving the original as it is.
 */
import { expect, test } from 'vitest';
import { at, exampleAssignment, exampleProject, exampleResource } from '../../schedule/example-project.fixture';
import { chartPalette, overflowSeriesColor } from '../chart-colors';
import { resourceProfile, resourceTotals } from './resource-profile';

const resources = Array.from({ length: 9 }, (_, place) =>
  exampleResource(`r${place}`, { type: place === 0 ? 'material' : 'labor' }),
);

/**
 * Remaining work is twice the budget, so a result shows which of the two was charted.
 */
const work = (resourceId: string, budgetQty: number) =>
  exampleAssignment('A', resourceId, { budgetQty, remainingQty: 2 * budgetQty, budgetCost: 10 * budgetQty });

const schedule = exampleProject({ A: { start: at('2026-03-02'), finish: at('2026-03-16') } }, [], {
  dataDate: at('2026-03-02'),
  resources,
  // The last one is that of a role that nobody fills yet.
  assignments: [work('r0', 5), work('r1', 10), work('r8', 20), work('r1', 1), work('', 99)],
});

test('all labour and equipment, or a single resource, by week', () => {
  const weeks = (options: Parameters<typeof resourceProfile>[1]) =>
    resourceProfile(schedule, options).bars.map(({ values }) => Object.fromEntries(values));
  // By week r1 has 2 × (10 + 1) / 2 = 11 and r8 has 2 × 20 / 2 = 20. Material r0 and the
  // assignment without a resource stay out.
  expect(weeks({})).toEqual([
    { r1: 11, r8: 20 },
    { r1: 11, r8: 20 },
  ]);
  // The baseline spreads the budget instead: 5 over two weeks.
  expect(weeks({ resourceId: 'r0', baseline: true })).toEqual([{ r0: 2.5 }, { r0: 2.5 }]);
});

test('the eight resources with the most work keep a colour each, whichever are shown; others are grey', () => {
  const least = exampleResource('least');
  const busy = {
    ...schedule,
    resources: [least, ...resources],
    assignments: [work('least', 1), ...resources.map(({ id }) => work(id, 2))],
  };
  const colors = (resourceId?: string) =>
    resourceProfile(busy, { resourceId }).series.map(({ id, color }) => [id, color]);
  // Though listed first, the one with the least work comes last and grey.
  expect(colors()).toEqual([
    ...chartPalette.map((color, place) => [`r${place + 1}`, color]),
    ['least', overflowSeriesColor],
  ]);
  expect(colors('r2')).toEqual([['r2', chartPalette[1]]]);
});

test('resources are told apart by their names when they share a code', () => {
  const crew = (id: string, name: string) => exampleResource(id, { code: 'J', name });
  const shared = { ...schedule, resources: [crew('r1', 'John'), crew('r8', 'Jane')] };
  // A code is ambiguous only among the resources shown, so one alone keeps it.
  const labels = (resourceId?: string) => resourceProfile(shared, { resourceId }).series.map(({ label }) => label);
  expect([labels(), labels('r1')]).toEqual([['John', 'Jane'], ['J']]);
});

test('every resource is listed with the sums of its assignments', () => {
  const totals = resourceTotals(schedule);
  expect(totals.map(({ budgetQty }) => budgetQty)).toEqual([5, 11, 0, 0, 0, 0, 0, 0, 20]);
  expect(totals[1]).toMatchObject({ remainingQty: 22, budgetCost: 110 });
});
