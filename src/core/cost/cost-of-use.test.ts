/*
 * Follows the charge for using a resource as edits move it between the budget, actual and
 * remaining cost of an assignment. The first test chains edits on one assignment while its
 * activity stays as it was. The second makes one edit per row, and in all rows but the first the
 * activity has already begun.
 */
import { expect, test } from 'vitest';
import type { Activity } from '../schedule/activity';
import { exampleAssignment, exampleProject, exampleResource } from '../schedule/example-project.fixture';
import type { Assignment } from '../schedule/resources';
import { chargedAnew, plannedAssignment, withQuantity, withWork } from './assignment-costs';
import { recalculateAssignmentCosts } from './costs-by-date';

test('the use of a resource costs its price for each of those who work, and once for a material', () => {
  const costPerUse = 500;
  const resources = [
    exampleResource('mason', { pricePerUnit: 50, costPerUse }),
    exampleResource('sand', { type: 'material', pricePerUnit: 3, costPerUse }),
    exampleResource('crane', { costPerUse }),
  ];
  const schedule = exampleProject({ A: { hours: 80 } }, [], { resources });
  const plan = (place: number, quantity: number) =>
    plannedAssignment(schedule, schedule.activities[0], { resource: resources[place] }, quantity);
  // Half the hours count as half a worker: 40 × 50 + 500 / 2 = 2250. Sand takes the charge whole,
  // 200 × 3 + 500, and the crane, without a price, costs its 500 alone.
  const costs = [plan(0, 80), plan(0, 40), plan(1, 200), plan(2, 80)].map(({ budgetCost }) => budgetCost);
  expect(costs).toEqual([4500, 2250, 1100, 500]);
  // It is spent once, with the first of the work.
  const planned = plan(0, 80);
  const recorded = withQuantity(schedule, planned, 'actual', 8);
  expect(recorded).toMatchObject({ actualCost: 900, remainingCost: 4000 });
  // With nothing recorded and the activity not started, the 500 goes back to the remaining cost.
  expect(withQuantity(schedule, recorded, 'actual', 0)).toEqual(planned);
  const begun = withQuantity(schedule, recorded, 'remaining', 72);
  expect(begun).toMatchObject({ actualCost: 900, remainingCost: 3600, budgetCost: 4500 });
  // An assignment counts as changed unless the very same object comes back, so the charge must not
  // be priced along with the units.
  const recalculated = recalculateAssignmentCosts({ ...schedule, assignments: [begun, plan(2, 80)] });
  expect(recalculated.changed).toBe(0);
});

const started = { status: 'in-progress', remainingDurationHours: 80 } as const;
/**
 * A cost without any hours done is enough for the charge to count as spent.
 */
const spent = { actualCost: 500, remainingCost: 4000 };

/** On an activity of 80 hours: the budget, what was paid, and what is left to pay. */
test.each<
  [string, Partial<Activity>, Partial<Assignment>, (...edited: Parameters<typeof withWork>) => Assignment, number[]]
>([
  ['less work is planned', {}, {}, withWork, [2250, 0, 2250]],
  ['less is planned of what has begun', started, spent, withWork, [2500, 500, 2000]],
  [
    'a hand is lent by somebody else',
    started,
    {},
    (project, one) => chargedAnew(project, one, { resourceId: 'ben' }),
    [4500, 0, 3300],
  ],
  [
    'nobody has worked after all',
    started,
    { ...spent, actualQty: 8, actualCost: 900 },
    (project, one) => withQuantity(project, one, 'actual', 0),
    [4500, 500, 4000],
  ],
])('once %s, what was spent and the budget of work under way stay', (_, activity, amounts, edit, costs) => {
  const mason = exampleResource('mason', { pricePerUnit: 50, costPerUse: 500 });
  const ben = exampleResource('ben', { pricePerUnit: 40, costPerUse: 100 });
  const work = { budgetQty: 80, remainingQty: 80, budgetCost: 4500, remainingCost: 4500, ...amounts };
  const project = exampleProject({ A: { hours: 80, ...activity } }, [], { resources: [mason, ben] });
  // Only withWork takes the 40 hours: 40 × 50 + 250 before the start, but 40 × 50 + 500 once the
  // charge is paid. Ben leaves 80 × 40 + 100 to pay.
  const { budgetCost, actualCost, remainingCost } = edit(project, exampleAssignment('A', 'mason', work), 40);
  expect([budgetCost, actualCost, remainingCost]).toEqual(costs);
});
