/*
 * Checks how the actuals of a date are stored as a period and corrected afterwards. The tests
 * share one project and one date, and each begins by storing a period from them. Every later step
 * takes the schedule that an earlier one returned. The last test follows corrected sums to the
 * cost side, where they are split over the assignments again.
 */
import { expect, test } from 'vitest';
import { doneByPeriod } from '../cost/stored-actuals';
import { at, exampleProject } from '../schedule/example-project.fixture';
import type { Assignment, Resource } from '../schedule/resources';
import { editPeriodActuals, storePeriodPerformance } from './periods';

const resource = (id: string, type: Resource['type']): Resource => ({
  id,
  type,
  code: '',
  name: '',
  unit: '',
  pricePerUnit: 0,
});
const work = (id: string, resourceId: string, actualQty: number, actualCost: number): Assignment => ({
  id,
  activityId: 'id-A',
  resourceId,
  budgetQty: 8,
  actualQty,
  remainingQty: 0,
  budgetCost: 0,
  actualCost,
  remainingCost: 0,
});
/**
 * Material counts in the cost but not in the units: 80 + 500 gives 580, while the units are the
 * crew's 8 alone.
 */
const project = exampleProject({ A: { percentComplete: 40 }, constructor: {} }, [], {
  resources: [resource('crew', 'labor'), resource('steel', 'material')],
  assignments: [work('1', 'crew', 8, 80), work('2', 'steel', 5, 500)],
});
const date = at('2026-03-09 08:00');

test('a period keeps the cost of all work and the units of labour, once for each date', () => {
  const first = storePeriodPerformance(project, date);
  expect(first.period).toMatchObject({
    name: '2026-03-09',
    actuals: { 'id-A': { pct: 40, actualCost: 580, actualUnits: 8 }, 'id-constructor': { pct: 0 } },
  });
  const later = storePeriodPerformance(first.schedule, at('2026-03-16 08:00'));
  const financialPeriods = [
    { id: 'feb', name: 'Feb-26', start: at('2026-02-01'), finish: date },
    { id: 'mar', name: 'Mar-26', start: date, finish: at('2026-04-01') },
  ];
  // A second period for the same date replaces the first and goes to the end of the list. The date
  // is both the finish of Feb-26 and the start of Mar-26, and the period that ends there gives the
  // name.
  const again = storePeriodPerformance({ ...later.schedule, financialPeriods }, date);
  expect(again.schedule.periods!.map(({ name }) => name)).toEqual(['2026-03-16', 'Feb-26']);
});

test('what a period says of an activity is corrected without touching the rest', () => {
  const { schedule, period } = storePeriodPerformance(project, date);
  const edited = editPeriodActuals(schedule, period.id, 'id-A', { actualCost: 90 });
  expect(edited.periods![0].actuals['id-A']).toMatchObject({ pct: 40, actualCost: 90, actualUnits: 8 });
  expect(edited.periods![0].actuals['id-constructor']).toBe(period.actuals['id-constructor']);
  // Typing the same value again must return the very same schedule, so this compares identity, not
  // content.
  expect(editPeriodActuals(edited, period.id, 'id-A', { actualCost: 90 })).toBe(edited);
});

test('each keeps its part of a corrected period, whatever is recorded later', () => {
  const { schedule, period } = storePeriodPerformance(project, date);
  // The cost passes through 0 on its way to 290. Shares can still be worked out, because the first
  // correction keeps the stored sums in asStored and the next ones carry them along.
  const typed = [{ actualCost: 0 }, { actualCost: 290 }, { actualUnits: 4 }];
  const corrected = typed.reduce((before, change) => editPeriodActuals(before, period.id, 'id-A', change), schedule);
  const later = { ...corrected, assignments: [work('1', 'crew', 20, 200), work('2', 'steel', 5, 500)] };
  const inPeriod = later.assignments.map((one) => {
    const now = { units: one.actualQty, cost: one.actualCost };
    return doneByPeriod(later, later.activities[0], one, now, at('2026-04-01'))[0];
  });
  // 290 is half of the stored 580, so 80 becomes 40 and 500 becomes 250. 4 of 8 labour units halve
  // the crew's 8, while steel keeps its 5. The crew's later 20 units change nothing here.
  expect(inPeriod).toEqual([
    { date, units: 4, cost: 40 },
    { date, units: 5, cost: 250 },
  ]);
});
