/*
 * Follows one resource that two projects share from merging to a single project, then through
 * leveling, progress and a recalculation of costs. The second project's assignment is the one
 * watched: whatever prices its record had, its cost must survive each step.
 */
import { expect, test } from 'vitest';
import { withWork } from '../cost/assignment-costs';
import { recalculateAssignmentCosts } from '../cost/costs-by-date';
import { levelResources } from '../engine/leveling';
import { scheduleProject } from '../engine/schedule-project';
import { mergeProjects } from '../merged-projects/merge';
import { at, exampleAssignment, exampleProject, exampleResource } from '../schedule/example-project.fixture';
import type { Resource } from '../schedule/resources';
import { withDataDate } from './data-date';
import { asOneProject } from './one-project';
import { progressToDataDate } from './progress-as-planned';
import { withSettledProgress } from './settled-progress';

function plan(prices: Partial<Resource>, cost: number) {
  const resources = [exampleResource('ann', { maxUnitsPerHour: 1, ...prices })];
  const amounts = { budgetQty: 40, remainingQty: 40, budgetCost: cost, remainingCost: cost };
  return exampleProject({ A1000: {} }, [], { resources, assignments: [exampleAssignment('A1000', 'ann', amounts)] });
}

/**
 * Of the 40 hours, 16 fall before the rise and 24 after it: 16 × 40 + 24 × 60 = 2080. A single
 * price for that mixture is 2080 / 40 = 52, so 80 hours cost 4160.
 */
const rising = { pricePerUnit: 40, rates: [{ from: at('2026-03-11'), pricePerUnit: 60 }] };

test.each<[what: string, prices: Partial<Resource>, cost: number, costOfTwice: number]>([
  ['the same price', { pricePerUnit: 10 }, 400, 800],
  ['another price', { pricePerUnit: 40 }, 1600, 3200],
  ['no price, for a sum', {}, 700, 700],
  ['a price that rises', rising, 2080, 4160],
])(
  'whoever works in several projects is one resource once they are one, also at %s',
  (_, prices, cost, costOfTwice) => {
    const plans = [plan({ pricePerUnit: 10 }, 400), plan(prices, cost)];
    const one = asOneProject(mergeProjects(plans.map((schedule) => ({ schedule }))));
    expect(one.resources).toHaveLength(1);
    const { schedule: levelled } = levelResources(scheduleProject(one).schedule);
    const [first, second] = levelled.activities;
    // At one unit per hour, the single record cannot serve both activities at once, so the second
    // has to wait for the first.
    expect(second.start).toBeGreaterThan(first.finish!);

    const worked = withSettledProgress(
      levelled,
      progressToDataDate(withDataDate(levelled, at('2026-03-18 08:00'))).schedule,
    );
    // Progress moves cost from remaining to actual, so it is their sum that must stay the same.
    // The recalculation would bring out a price that was lost in the joining.
    for (const state of [one, worked, recalculateAssignmentCosts(scheduleProject(worked).schedule).schedule]) {
      const { actualCost, remainingCost, budgetCost } = state.assignments[1];
      expect([actualCost + remainingCost, budgetCost]).toEqual([cost, cost]);
    }
    expect(worked.assignments[1].actualCost).toBeGreaterThan(0);
    // Doubling the work shows which price the assignment carries; a sum without a price stays 700.
    expect(withWork(one, one.assignments[1], 80).budgetCost).toBe(costOfTwice);
  },
);
