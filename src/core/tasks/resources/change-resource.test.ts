/*
 * Checks which costs follow when the price of a resource changes. One helper sets up a mason at 20
 * an hour, raises his first price level to 25.5 and returns the three costs of his work. The table
 * varies the assignment and the mason to show when a cost follows the rate and when it holds.
 */
import { expect, it } from 'vitest';
import { withPriceLevel } from '../../cost/rates';
import { at, exampleAssignment, exampleProject, exampleResource } from '../../schedule/example-project.fixture';
import type { Assignment, Resource } from '../../schedule/resources';
import { changeResource } from './change-resource';

/** What 40 hours of a mason, 10 of them worked, cost after his rate was changed: budget, spent, to come. */
function costsAfter(assigned: Partial<Assignment>, mason: Partial<Resource> = {}): number[] {
  const start = at('2026-03-09 08:00');
  const work = { budgetQty: 40, actualQty: 10, remainingQty: 30 };
  // Fields of a case come last, so they override the rate and quantities given here.
  const schedule = exampleProject({ A: { start } }, [], {
    resources: [exampleResource('mason', { pricePerUnit: 20, ...mason }), exampleResource('crane')],
    assignments: [exampleAssignment('A', 'mason', { ...work, ...assigned }), exampleAssignment('A', 'crane', work)],
  });
  const changed = changeResource(schedule, 'mason', (resource) => withPriceLevel(resource, 0, 25.5));
  // Work of another resource must stay the same object, not become an equal copy.
  expect(changed.assignments[1]).toBe(schedule.assignments[1]);
  const { budgetCost, actualCost, remainingCost } = changed.assignments[0];
  return [budgetCost, actualCost, remainingCost];
}

/**
 * These are exactly 40, 10 and 30 hours at 20, which marks them as worked out from the rate.
 */
const priced = { budgetCost: 800, actualCost: 200, remainingCost: 600 };
/**
 * In force well before the task starts in March.
 */
const dated = { from: at('2026-01-01'), pricePerUnit: 20 };

// The 30 hours to come cost 765 at 25.5, and all 40 cost 1020. A remaining cost of 500 is not 30
// times 20, so it counts as a lump sum. In the dated case the plain rate is 18 while 20 is in
// force, so changing the plain one has no effect; where both are 20, the dated rate changes too.
it.each<[string, Partial<Assignment>, Partial<Resource>, number[]]>([
  ['work at the old rate follows, and what was spent and budgeted stays', priced, {}, [800, 200, 765]],
  ['work of somebody who had no rate yet gets its costs', {}, { pricePerUnit: 0 }, [1020, 0, 765]],
  ['a lump sum stays', { ...priced, remainingCost: 500 }, {}, [800, 200, 500]],
  ['a price of its own holds', { ...priced, rateSource: 'override', priceOverride: 20 }, {}, [800, 200, 600]],
  ['another price level holds', { ...priced, rateType: 2 }, { prices: [20, 20, 0, 0, 0] }, [800, 200, 600]],
  ['a dated rate that is in force holds', priced, { pricePerUnit: 18, rates: [dated] }, [800, 200, 600]],
  ['a dated rate that repeats the old one follows', priced, { rates: [dated] }, [800, 200, 765]],
])('%s', (_name, assigned, mason, costs) => {
  expect(costsAfter(assigned, mason)).toEqual(costs);
});

it('counts what somebody costs by being used at all, at his units', () => {
  // 20 hours of work in a task of 40 hours put him at half units.
  const work = exampleAssignment('A', 'mason', {
    budgetQty: 20,
    remainingQty: 20,
    budgetCost: 400,
    remainingCost: 400,
  });
  const resources = [exampleResource('mason', { pricePerUnit: 20 })];
  const schedule = exampleProject({ A: { hours: 40 } }, [], { resources, assignments: [work] });
  const changed = changeResource(schedule, 'mason', (resource) => ({ ...resource, costPerUse: 500 }));
  // Half of the 500 per use is 250, on top of the 400 for his hours.
  expect(changed.assignments).toMatchObject([{ budgetCost: 650, remainingCost: 650 }]);
});
