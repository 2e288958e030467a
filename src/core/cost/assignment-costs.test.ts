/*
 * Checks what happens to the quantities and costs of an assignment when its units, its price or a
 * top-down estimate change. A case builds a small project around the labour resource crew, with
 * assignments made by work(), then runs an edit and compares the result, often as a whole, so that
 * amounts meant to stay are checked along with those that move. The line between work not begun
 * and work under way runs through it: before, budget and remaining both follow a new price; after,
 * only what remains does. Where toBe compares schedules or assignments, the very same object must
 * come back, which shows that nothing was changed.
 */
import { expect, test } from 'vitest';
import { sum } from '../../basics/numbers';
import type { Activity } from '../schedule/activity';
import { at, exampleProject } from '../schedule/example-project.fixture';
import type { Assignment, Resource } from '../schedule/resources';
import type { Schedule } from '../schedule/schedule';
import {
  plannedAssignment,
  withPriceOverride,
  withQuantity,
  withQuantityGiven,
  withRateSource,
  withRateType,
} from './assignment-costs';
import { recalculateAssignmentCosts } from './costs-by-date';
import { setAssignmentBuckets } from './period-plan';
import { topDownEstimate } from './top-down';

const crew = { id: 'r', code: '', name: '', type: 'labor', unit: 'h', pricePerUnit: 10 } as const;
/**
 * The zeros come before the special fields in work(), so a test names just the amounts it cares
 * about and the rest count as nothing.
 */
const nothing = { budgetQty: 0, actualQty: 0, remainingQty: 0, budgetCost: 0, actualCost: 0, remainingCost: 0 };

/**
 * The defaults tie in with the rest of the tests: id-A is the id that exampleProject gives to the
 * activity with code A, and r is the id of crew. A test that needs more than one assignment of its
 * own on an activity has to give another id.
 */
function work(special: Partial<Assignment>): Assignment {
  return { id: 'w', activityId: 'id-A', resourceId: 'r', ...nothing, ...special };
}

test('work is priced anew at the rates of its dates', () => {
  // The new rate begins on the second of the two working days. The 8 units are spread over both,
  // so 4 cost 10 and 4 cost 20, which makes 120; a single price for all of them would give 80 or
  // 160.
  const rates = [{ from: at('2026-03-10'), pricePerUnit: 20 }];
  const activity = { hours: 16, start: at('2026-03-09 08:00'), finish: at('2026-03-10 17:00') };
  const schedule = exampleProject({ A: activity }, [], {
    resources: [{ ...crew, rates }],
    assignments: [work({ budgetQty: 8, remainingQty: 8 })],
  });
  const { schedule: priced, changed } = recalculateAssignmentCosts(schedule);
  expect([changed, priced.assignments[0]]).toMatchObject([1, { budgetCost: 120, remainingCost: 120, actualCost: 0 }]);
  // A second run must find nothing to do, or the count of changed assignments would mislead
  // whoever calls it again.
  expect(recalculateAssignmentCosts(priced)).toEqual({ schedule: priced, changed: 0 });
});

test('a lump sum keeps its costs', () => {
  const lump = { budgetCost: 5000, remainingCost: 5000 };
  const free = { ...crew, id: 'free', pricePerUnit: 0 };
  // There are two ways to be a lump sum: a cost without units, though the resource has a price,
  // and a cost with a unit whose resource has no price. Multiplying units by price would turn both
  // into 0.
  const assignments = [work(lump), work({ ...lump, id: 'x', resourceId: 'free', budgetQty: 1, remainingQty: 1 })];
  const schedule = exampleProject({ A: {} }, [], { resources: [crew, free], assignments });
  expect(recalculateAssignmentCosts(schedule).schedule).toBe(schedule);
});

// The last column is the cost of 48 units: 48 × 10 is 480, level 3 takes the third price and gives
// 48 × 30, the role gives 48 × 20. A price of its own wins over the level, so 48 × 50 is 2400
// although rateType is 3. Without a price, the 4000 stays.
test.each<[string, Partial<Assignment>, number]>([
  ['its resource', {}, 480],
  ['a price level', { rateType: 3 }, 1440],
  ['its role', { resourceId: '', roleId: 'welder' }, 960],
  ['its role, whoever does it', { roleId: 'welder', rateSource: 'role' }, 960],
  ['a price of its own', { rateSource: 'override', priceOverride: 50, rateType: 3 }, 2400],
  ['nobody, as a lump sum', { resourceId: 'gone' }, 4000],
  ['somebody without a price, as a lump sum', { resourceId: 'free' }, 4000],
])('another quantity is charged by %s', (_by, special, cost) => {
  const schedule = exampleProject({ A: {} }, [], {
    resources: [
      { ...crew, prices: [10, 20, 30] },
      { ...crew, id: 'free', pricePerUnit: 0 },
    ],
    roles: [{ id: 'welder', code: '', name: '', pricePerUnit: 20 }],
  });
  // The old cost is 100 per unit, which fits none of the prices, so scaling it to 4800 would be
  // noticed. The odd 7 shows that changing the budget leaves the remaining cost alone.
  const assignment = work({ budgetQty: 40, budgetCost: 4000, remainingCost: 7, ...special });
  expect(withQuantity(schedule, assignment, 'budget', 48)).toEqual({ ...assignment, budgetQty: 48, budgetCost: cost });
});

const joined = { hours: 8, qty: 0, cost: 0 };
// The number is what remains after the budget goes from 40 to 80. It follows the budget when the
// activity has not begun, or when somebody joined work under way and has recorded nothing yet;
// otherwise the 40 stays. Negative hours in doneBefore still count as having joined, and so does a
// mark without any quantity.
test.each<[string, Activity['status'], number, Partial<Assignment>]>([
  ['work that has not begun', 'not-started', 80, {}],
  ['work under way', 'in-progress', 40, {}],
  ['somebody who came midway', 'in-progress', 80, { doneBefore: joined }],
  ['somebody who came when it took longer than it was to', 'in-progress', 80, { doneBefore: { ...joined, hours: -8 } }],
  ['somebody who came before anything was done', 'in-progress', 80, { workMarks: [{ date: 0, qty: 0, cost: 0 }] }],
  ['the same, once he has recorded something', 'in-progress', 40, { doneBefore: joined, actualQty: 8, actualCost: 80 }],
  ['the same, once all is done', 'complete', 40, { doneBefore: joined }],
])('of %s (%s), %d units remain once its budget is 80', (_who, status, remainingQty, special) => {
  const schedule = exampleProject({ A: { status } }, [], { resources: [crew] });
  const planned = work({ budgetQty: 40, remainingQty: 40, budgetCost: 400, remainingCost: 400, ...special });
  const given = withQuantityGiven(schedule, planned, 'budget', 80);
  expect(given).toEqual({ ...planned, budgetQty: 80, budgetCost: 800, remainingQty, remainingCost: 10 * remainingQty });
  const other = { ...planned, remainingQty: 50 };
  // Giving the budget the value it already has must return early. Going on would set the remaining
  // quantity of this activity to 40 when its status is not-started, and lose the 50.
  expect(withQuantityGiven(schedule, other, 'budget', 40)).toBe(other);
});

test('the plan by period goes with the remaining quantity that it made', () => {
  const schedule = exampleProject({ A: {} }, [], { resources: [crew] });
  // The two periods add up to the 50 units that remain, so the plan fits the assignment until that
  // quantity changes.
  const buckets = [30, 20].map((qty, place) => ({ start: place, finish: place + 1, qty }));
  const planned = work({ remainingQty: 50, buckets });
  // With 80 units left, a plan for 50 would contradict the assignment, so the buckets go. A change
  // of the actual quantity does not touch what is planned ahead, and the same array stays.
  expect(withQuantity(schedule, planned, 'remaining', 80)).toEqual(work({ remainingQty: 80, remainingCost: 800 }));
  expect(withQuantity(schedule, planned, 'actual', 80).buckets).toBe(buckets);
});

test('another rate source or type prices work that has not begun anew, from the start of the activity', () => {
  // The activity starts in April, between the two dated rates. That makes 20 the price of level 1
  // and 25 that of level 2; the 99 from May and the undated 10 would each show that the wrong date
  // was used.
  const welders: Resource = {
    ...crew,
    rates: [
      { from: at('2026-03-01'), pricePerUnit: 20, prices: [20, 25] },
      { from: at('2026-05-01'), pricePerUnit: 99 },
    ],
  };
  const roles = [{ id: 'welder', code: '', name: '', pricePerUnit: 30 }];
  const schedule = exampleProject({ A: { start: at('2026-04-06') } }, [], { resources: [welders], roles });
  const units = { budgetQty: 3, remainingQty: 3, roleId: 'welder' };
  const priced = (price: number) => ({
    ...work(units),
    budgetCost: 3 * price,
    remainingCost: 3 * price,
  });
  const assignment = priced(20);

  const byLevel = withRateType(schedule, assignment, 2);
  expect(byLevel).toEqual({ ...priced(25), rateType: 2 });
  // Level 1 is stored as no rateType at all, so going back to it gives an assignment equal to the
  // first one.
  expect(withRateType(schedule, byLevel, 1)).toEqual(assignment);
  expect(withRateSource(schedule, assignment, 'role')).toEqual({ ...priced(30), rateSource: 'role' });
  // A price of its own begins where the other one was.
  const own = withRateSource(schedule, byLevel, 'override');
  expect(own).toEqual({ ...byLevel, rateSource: 'override', priceOverride: 25 });
  expect(withPriceOverride(schedule, own, 40)).toEqual({ ...own, ...priced(40), priceOverride: 40 });
  // The price of its own is kept when the resource is charged again, but no longer counts: level 2
  // is still set, so the costs are 3 × 25 as before.
  expect(withRateSource(schedule, own, 'resource')).toEqual({ ...byLevel, priceOverride: 25 });
});

test('once work has begun, another price holds for what is left: what was paid stays, and the budget', () => {
  const crews = { ...crew, pricePerUnit: 50, prices: [50, 75] };
  const started = { hours: 704, status: 'in-progress', remainingDurationHours: 528 } as const;
  const units = { budgetQty: 704, actualQty: 176, remainingQty: 528 };
  // Everything so far was worked out at 50: 704, 176 and 528 units cost 35,200, 8,800 and 26,400.
  // At 75, only the remaining 528 may change, to 39,600.
  const begun = work({ ...units, budgetCost: 35_200, actualCost: 8800, remainingCost: 26_400, roleId: 'welder' });
  const schedule = exampleProject({ A: started }, [], { resources: [crews], assignments: [begun] });
  const costs = { budgetCost: 35_200, actualCost: 8800, remainingCost: 39_600 };
  expect(withRateType(schedule, begun, 2)).toMatchObject(costs);
  expect(withPriceOverride(schedule, { ...begun, rateSource: 'override' }, 75)).toMatchObject(costs);

  // Nor does it when a figure is put right afterwards.
  const dearer = withRateType(schedule, begun, 2);
  // Eight hours more than were recorded cost the price of what is left: 8,800 + 8 × 75 is 9,400.
  // The budget instead keeps its own old price, so 710 units cost 710 × 50.
  expect(withQuantity(schedule, dearer, 'actual', 184)).toMatchObject({ ...costs, actualCost: 9400 });
  expect(withQuantity(schedule, dearer, 'budget', 710)).toMatchObject({ ...costs, budgetCost: 35_500 });
  const planned = setAssignmentBuckets({ ...schedule, assignments: [dearer] }, 'w', [
    { start: 0, finish: 1, qty: 528 },
  ]);
  expect(planned.assignments).toMatchObject([costs]);
  // Here the price of the resource itself changes, once directly and once by a dated rate. The
  // recalculation starts from the assignment as it was at 50 and must come to the same costs as
  // the edits above.
  for (const price of [{ pricePerUnit: 75 }, { rates: [{ from: at('2026-01-01'), pricePerUnit: 75 }] }]) {
    const resources = [{ ...crews, ...price }];
    expect(recalculateAssignmentCosts({ ...schedule, resources }).schedule.assignments).toMatchObject([costs]);
  }
});

// The expected costs are those of the hours alone. The first 40 cost 50 each, the next 40 cost 60
// each, and what is left costs 80 each. So 60 hours cost 4400 − 20 × 60, 30 hours cost 2000 − 10 ×
// 50, and 90 hours cost 4400 + 10 × 80.
test.each([
  [60, 3200],
  [30, 1500],
  [90, 5200],
])('once the price of work has changed, %d hours of it have cost %d', (hours, cost) => {
  const done = { actualQty: 80, actualCost: 4400, remainingQty: 20, remainingCost: 1600 };
  const crews = { ...crew, pricePerUnit: 80, costPerUse: 500 };
  const started = exampleProject({ A: { status: 'in-progress' } }, [], { resources: [crews] });
  // The 500 per use is contained in the actual cost, the budget and the mark. It has to be taken
  // out before a price per hour is worked out, and added again once at the end.
  const marked = {
    ...done,
    actualCost: 4900,
    budgetQty: 40,
    budgetCost: 2500,
    workMarks: [{ date: 0, qty: 40, cost: 2500 }],
  };
  expect(withQuantity(started, work(marked), 'actual', hours).actualCost).toBe(cost + 500);
});

test('the rest of work under way costs the price of the data date, whoever comes to do it', () => {
  const rates = [{ from: at('2026-05-01'), pricePerUnit: 12 }];
  const started = { start: at('2026-04-06'), status: 'in-progress', hours: 40, remainingDurationHours: 20 } as const;
  const resources = [{ ...crew, rates }];
  const schedule = exampleProject({ A: started }, [], { resources, dataDate: at('2026-05-04') });
  const [activity] = schedule.activities;
  // The budget of a newcomer takes over the cost of what remains, so both use the 12 in force at
  // the data date. At the start of the activity the price was still 10, which would give 200.
  const joined = plannedAssignment(schedule, activity, { resource: resources[0] }, 20);
  expect(joined).toMatchObject({ budgetCost: 240, remainingCost: 240 });
  expect(withQuantity(schedule, joined, 'remaining', 10).remainingCost).toBe(120);
});

test('a lump sum outlasts another price', () => {
  const lump = work({ resourceId: '', roleId: 'welder', budgetCost: 50_000, remainingCost: 50_000 });
  const schedule = exampleProject({ A: {} }, [], { resources: [crew], assignments: [lump] });
  expect(withRateType(schedule, lump, 3)).toEqual({ ...lump, rateType: 3 });
  expect(withPriceOverride(schedule, lump, 7)).toEqual({ ...lump, priceOverride: 7 });
  // This one has a resource with a price, but still no units. Pricing it would make 0 × 10 out of
  // the 50,000, so the missing units alone must be enough to keep it.
  const saved = { ...lump, resourceId: crew.id, remainingCost: 0 };
  expect(withRateSource(schedule, saved, 'override')).toMatchObject({ budgetCost: 50_000, remainingCost: 0 });
});

test('units are shared out by weight, and within an element by what remains', () => {
  const node = (id: string, parentId: string | null) => ({ id, parentId, code: id, name: '', seq: 0 });
  // Weights of 1 and 3 split 400 units into 100 and 300. Within y, the 300 go by remaining hours,
  // also to B in the element below: 10 of 40 hours give C 75, and 30 give B 225. The milestone and
  // the activity without hours get no assignment, and the weight of an unknown element does no
  // harm.
  const schedule: Schedule = exampleProject(
    {
      A: { wbsId: 'x' },
      B: { wbsId: 'y1', hours: 30 },
      C: { wbsId: 'y', hours: 10 },
      M: { wbsId: 'y', type: 'milestone' },
      Z: { wbsId: 'y', hours: 0 },
    },
    [],
    {
      wbs: [node('x', null), node('y', null), node('y1', 'y')],
      resources: [crew],
      assignments: [work({ actualQty: 5 })],
    },
  );
  const {
    schedule: estimated,
    activities,
    byWbs,
  } = topDownEstimate(schedule, {
    resourceId: 'r',
    weights: { x: 1, y: 3, gone: 0 },
    totalUnits: 400,
  });
  expect([activities, byWbs]).toEqual([4, { x: 100, y: 300 }]);
  const units = estimated.assignments.map(({ activityId, remainingQty, budgetQty, budgetCost }) => [
    activityId,
    remainingQty,
    budgetQty,
    budgetCost,
  ]);
  // A has 5 units done already, which come on top of the 100 estimated: its budget is 105, at a
  // cost of 1050.
  expect(units).toEqual([
    ['id-A', 100, 105, 1050],
    ['id-C', 75, 75, 750],
    ['id-B', 225, 225, 2250],
  ]);
  expect(topDownEstimate(schedule, { resourceId: 'gone', weights: { x: 1 }, totalUnits: 1 }).schedule).toBe(schedule);
});

test('a second estimate renews the first, and nothing is lost by rounding', () => {
  const wbs = [{ id: 'x', parentId: null, code: 'x', name: '', seq: 0 }];
  const welder = { id: 'welder', code: '', name: '', pricePerUnit: 20 };
  const activities = Object.fromEntries(['A', 'B', 'C'].map((code) => [code, { wbsId: 'x' }]));
  const buckets = [{ start: 0, finish: 1, qty: 5 }];
  // Somebody is already assigned in this role. An estimate for the role renews only the assignment
  // that still has nobody, so this one must come through as the same object.
  const staffed = work({ id: 'staffed', roleId: 'welder' });
  const schedule = exampleProject(activities, [], {
    wbs,
    resources: [crew],
    roles: [welder],
    assignments: [staffed, work({ resourceId: '', roleId: 'welder', buckets })],
  });
  const estimate = (project: Schedule, totalUnits: number) =>
    topDownEstimate(project, { roleId: 'welder', weights: { x: 1 }, totalUnits }).schedule;

  const first = estimate(schedule, 60);
  // The estimate reuses the open assignment on A and adds one each for B and C. The second
  // estimate must find these three again instead of adding more.
  expect(first.assignments).toHaveLength(4);
  const { assignments } = estimate(first, 100);
  expect(assignments[0]).toBe(staffed);
  expect(assignments[1]).not.toHaveProperty('buckets');
  // Three thirds rounded to 33.33 would make 99.99, so one activity takes 33.34 and the sum stays
  // 100. The costs follow the rounded units: 33.34 × 20 is 666.8.
  expect(
    assignments
      .slice(1)
      .map(({ activityId, remainingQty, remainingCost }) => [activityId, remainingQty, remainingCost]),
  ).toEqual([
    ['id-A', 33.33, 666.6],
    ['id-B', 33.34, 666.8],
    ['id-C', 33.33, 666.6],
  ]);
});

test('an activity without remaining work never pays for what another one gained by rounding', () => {
  const codes = [...'ABCDEFGHIJKLMNOP'];
  // Every other activity has no hours left, so eight of them share one unit, 0.125 each. In
  // hundredths that cannot be exact: eight times 0.13 is 1.04. The surplus must be evened out
  // among those eight, or the others would fall below zero.
  const activities = codes.map((code, place) => [code, { wbsId: 'x', remainingDurationHours: place % 2 ? 0 : 8 }]);
  const schedule = exampleProject(Object.fromEntries(activities), [], {
    wbs: [{ id: 'x', parentId: null, code: 'x', name: '', seq: 0 }],
    resources: [crew],
    assignments: codes.map((code) => work({ id: code, activityId: `id-${code}` })),
  });
  const { assignments } = topDownEstimate(schedule, { resourceId: 'r', weights: { x: 1 }, totalUnits: 1 }).schedule;
  const units = assignments.map(({ remainingQty }) => remainingQty);
  expect(units.filter((_, place) => place % 2 === 1)).toEqual(Array(8).fill(0));
  expect(sum(units)).toBeCloseTo(1, 10);
});

test('an estimate costs the price that an assignment was given, and the one in force everywhere else', () => {
  // This dated rate replaces the plain 10 of crew at both levels, so a cost of 100 would mean that
  // the rate in force was ignored.
  const since = { from: at('2020-01-01'), pricePerUnit: 99, prices: [99, 30] };
  const assignments = [
    work({ activityId: 'id-A', rateSource: 'override', priceOverride: 50 }),
    work({ activityId: 'id-B', rateSource: 'role', roleId: 'welder' }),
    work({ activityId: 'id-C', rateType: 2 }),
    work({ activityId: 'id-D' }),
  ];
  const activities = Object.fromEntries(['A', 'B', 'C', 'D', 'E'].map((code) => [code, { wbsId: 'x' }]));
  const schedule = exampleProject(activities, [], {
    wbs: [{ id: 'x', parentId: null, code: 'x', name: '', seq: 0 }],
    resources: [{ ...crew, rates: [since] }],
    roles: [{ id: 'welder', code: '', name: '', pricePerUnit: 20 }],
    assignments,
  });
  const estimate = topDownEstimate(schedule, { resourceId: 'r', weights: { x: 1 }, totalUnits: 50 });
  // Each of the five activities gets 10 units. A pays its own 50, B the 20 of the role, C the 30
  // of level 2. D has no special price and E gets a new assignment, so both pay 99.
  expect(estimate.schedule.assignments.map(({ remainingCost }) => remainingCost)).toEqual([500, 200, 300, 990, 990]);
});
