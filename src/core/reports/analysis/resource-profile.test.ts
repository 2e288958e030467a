import { expect, test } from 'vitest';
import { at, exampleProject } from '../../schedule/example-project.fixture';
import type { Assignment, Resource } from '../../schedule/resources';
import { chartPalette, overflowSeriesColor } from '../chart-colors';
import { resourceProfile, resourceTotals } from './resource-profile';

const resources = Array.from({ length: 9 }, (_, place): Resource => {
  const type = place === 0 ? 'material' : 'labor';
  return { id: `r${place}`, code: `R${place}`, name: '', type, unit: 'h', pricePerUnit: 1 };
});

const work = (id: string, resourceId: string, budgetQty: number): Assignment => ({
  id,
  activityId: 'id-A',
  resourceId,
  budgetQty,
  actualQty: 0,
  remainingQty: 2 * budgetQty,
  budgetCost: 10 * budgetQty,
  actualCost: 0,
  remainingCost: 0,
});

const schedule = exampleProject({ A: { start: at('2026-03-02'), finish: at('2026-03-16') } }, [], {
  dataDate: at('2026-03-02'),
  resources,
  // The last one is that of a role that nobody fills yet.
  assignments: [work('1', 'r0', 5), work('2', 'r1', 10), work('3', 'r8', 20), work('4', 'r1', 1), work('5', '', 99)],
});

test('all labour and equipment, or a single resource, by week', () => {
  const weeks = (id: string | null, baseline: boolean) =>
    resourceProfile(schedule, id, baseline).bars.map(({ values }) => Object.fromEntries(values));
  expect(weeks(null, false)).toEqual([
    { r1: 11, r8: 20 },
    { r1: 11, r8: 20 },
  ]);
  expect(weeks('r0', true)).toEqual([{ r0: 2.5 }, { r0: 2.5 }]);
});

test('the eight resources with the most work keep a colour each, whichever are shown; others are grey', () => {
  const least: Resource = { ...resources[1], id: 'least' };
  const busy = {
    ...schedule,
    resources: [least, ...resources],
    assignments: [work('least', 'least', 1), ...resources.map(({ id }) => work(id, id, 2))],
  };
  const colors = (id: string | null) => resourceProfile(busy, id, false).series.map(({ id, color }) => [id, color]);
  expect(colors(null)).toEqual([
    ...chartPalette.map((color, place) => [`r${place + 1}`, color]),
    ['least', overflowSeriesColor],
  ]);
  expect(colors('r2')).toEqual([['r2', chartPalette[1]]]);
});

test('resources are told apart by their names when they share a code', () => {
  const crew = (id: string, name: string): Resource => ({ ...resources[1], id, code: 'J', name });
  const shared = { ...schedule, resources: [crew('r1', 'John'), crew('r8', 'Jane')] };
  const labels = (id: string | null) => resourceProfile(shared, id, false).series.map(({ label }) => label);
  expect([labels(null), labels('r1')]).toEqual([['John', 'Jane'], ['J']]);
});

test('every resource is listed with the sums of its assignments', () => {
  const totals = resourceTotals(schedule);
  expect(totals.map(({ budgetQty }) => budgetQty)).toEqual([5, 11, 0, 0, 0, 0, 0, 0, 20]);
  expect(totals[1]).toMatchObject({ remainingQty: 22, budgetCost: 110 });
});
