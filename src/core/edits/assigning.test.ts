/*
 * Checks how resources, roles and activity codes are put on activities, and how much work and cost
 * that gives. Each test builds a small project, in which activity A has the id `id-A`, passes it
 * through one or more edits and reads the resulting assignments or codes back. An edit returns a
 * schedule and leaves its input as it was, so a test can start again from an earlier one. Two
 * tests go on to shorten the remaining duration and let `withSettledProgress` compare the
 * schedules before and after, which shows what the new units are measured against.
 */
import { expect, test } from 'vitest';
import { topDownEstimate } from '../cost/top-down';
import { exampleAssignment, exampleProject, exampleResource } from '../schedule/example-project.fixture';
import type { Resource, Role } from '../schedule/resources';
import { assignActivityCode, assignResource, assignRole } from './assigning';
import { patchActivity } from './change-activities';
import { codeType, codeTypeTexts } from './code-types.fixture';
import { withSettledProgress } from './settled-progress';

test('a resource is assigned once to each activity, at the price of its start', () => {
  const crew: Resource = { id: 'crew', code: 'CREW', name: '', type: 'labor', unit: 'h', pricePerUnit: 10 };
  // The spread brings along the price of 10, but the rate that applies from 0 goes before it, so
  // one unit costs 99.
  const steel: Resource = { ...crew, id: 'steel', type: 'material', rates: [{ from: 0, pricePerUnit: 99 }] };
  // B has no duration and so no hours to work: labor gets 0 units there, while material still gets
  // its 1.
  const schedule = exampleProject({ A: { hours: 40 }, B: { originalDurationHours: null } }, [], {
    resources: [crew, steel],
  });
  // No activity has the last id; it is passed over and not counted as added.
  const ids = ['id-A', 'id-B', 'gone'];
  const first = assignResource(schedule, ids.slice(0, 1), crew);
  // Steel goes to A and B first. The crew is on A already, so the last call adds it to B alone.
  const second = assignResource(assignResource(first.schedule, ids, steel).schedule, ids, crew);
  expect([first.added, second.added]).toEqual([1, 1]);
  const figures = second.schedule.assignments.map((one) => [one.activityId, one.budgetQty, one.remainingCost]);
  expect(figures).toEqual([
    ['id-A', 40, 400],
    ['id-A', 1, 99],
    ['id-B', 1, 99],
    ['id-B', 0, 0],
  ]);
  // With nobody to add, the very same object comes back, which `toBe` checks by identity.
  expect(assignResource(second.schedule, ids, crew).schedule).toBe(second.schedule);
});

test('a role is planned for the whole duration, except where it is waiting already', () => {
  const fitter: Role = { id: 'fitter', code: 'FITTER', name: '', pricePerUnit: 50 };
  const schedule = exampleProject({ A: { hours: 40 }, B: {}, M: { originalDurationHours: null } }, [], {
    roles: [fitter],
  });
  const first = assignRole(schedule, ['id-A', 'id-M'], fitter);
  expect(first.added).toBe(2);
  expect(first.schedule.assignments).toMatchObject([
    { activityId: 'id-A', resourceId: '', roleId: 'fitter', budgetQty: 40, remainingQty: 40, budgetCost: 2000 },
    { activityId: 'id-M', budgetQty: 0, remainingCost: 0 },
  ]);
  // Once somebody has the role it no longer waits, as that takes an empty `resourceId`; so the
  // same role can be planned on A a second time.
  const staffed = first.schedule.assignments.map((one) => ({ ...one, resourceId: 'ann' }));
  expect(assignRole({ ...first.schedule, assignments: staffed }, ['id-A'], fitter).added).toBe(1);
  expect(assignRole(first.schedule, ['id-A'], fitter)).toEqual({ schedule: first.schedule, added: 0 });
});

test('who joins activities midway works on what is left of them', () => {
  const mason: Resource = { id: 'mason', code: 'MASON', name: '', type: 'labor', unit: 'h', pricePerUnit: 50 };
  const underWay = { status: 'in-progress', remainingDurationHours: 36 } as const;
  const complete = { status: 'complete', remainingDurationHours: 0 } as const;
  const fitter: Role = { id: 'fitter', code: 'FITTER', name: '', pricePerUnit: 10 };
  const schedule = exampleProject({ Steel: { hours: 120, ...underWay }, Walls: { hours: 80, ...complete } }, [], {
    resources: [mason, { ...mason, id: 'bolts', type: 'material' }],
    roles: [fitter],
  });
  const ids = ['id-Steel', 'id-Walls'];
  const joined = [
    assignResource(schedule, ids, mason),
    assignRole(schedule, ids, fitter),
    assignResource(schedule, ids, schedule.resources[1]),
  ].map((assigned) => assigned.schedule.assignments.map((one) => [one.budgetQty, one.remainingQty, one.budgetCost]));
  // Steel has 36 of its 120 hours left, which makes 36 × 50 = 1800 for the mason and 36 × 10 = 360
  // for the role. Material does not depend on hours, so only the check for complete activities in
  // `joining` keeps the bolts on Walls at 0 instead of 1.
  expect(joined).toEqual([
    [
      [36, 36, 1800],
      [0, 0, 0],
    ],
    [
      [36, 36, 360],
      [0, 0, 0],
    ],
    [
      [1, 1, 50],
      [0, 0, 0],
    ],
  ]);
});

test('who joins work that takes longer than it was to has done half once half of what was left is done', () => {
  const late = { status: 'in-progress', hours: 40, remainingDurationHours: 60 } as const;
  const mason = exampleResource('mason');
  // He joins with 60 units, from the remaining duration and not from the 40 hours planned.
  const { schedule } = assignResource(exampleProject({ A: late }, [], { resources: [mason] }), ['id-A'], mason);
  const further = patchActivity(schedule, 'id-A', { remainingDurationHours: 30 });
  // From 60 hours left to 30 is half of his work, so 30 of his 60 units are done.
  expect(withSettledProgress(schedule, further).assignments).toMatchObject([{ actualQty: 30, remainingQty: 30 }]);
});

test('an estimate of work under way is for what is left of it, also for who was there before', () => {
  const begun = { status: 'in-progress', hours: 80, remainingDurationHours: 40, wbsId: 'w' } as const;
  const schedule = exampleProject({ A: begun }, [], {
    resources: [exampleResource('mason')],
    wbs: [{ id: 'w', parentId: null, code: 'w', name: '', seq: 0 }],
    assignments: [exampleAssignment('A', 'mason', { budgetQty: 80, actualQty: 40, remainingQty: 40 })],
  });
  // As the only weighted node, w gets all 100 units, and they are for the remaining work: the 40
  // already done stay on top of them.
  const estimated = topDownEstimate(schedule, { resourceId: 'mason', weights: { w: 1 }, totalUnits: 100 }).schedule;
  const further = patchActivity(estimated, 'id-A', { remainingDurationHours: 20 });
  // Half of the remaining 40 hours is done, and with it 50 of the 100 units: 40 + 50 = 90.
  expect(withSettledProgress(estimated, further).assignments).toMatchObject([{ actualQty: 90, remainingQty: 50 }]);
});

test('a code is given to activities, and a shared type comes with it', () => {
  const schedule = exampleProject({ A: { codes: { Area: 'A1' } }, B: {} });
  const offered = ['Area@global: A1 A2', 'Crew: C1'].map(codeType);
  const ids = ['id-A', 'id-B'];
  const coded = assignActivityCode(schedule, ids, 'Area', 'A2', offered);
  expect(coded.activities.map(({ codes }) => codes)).toEqual([{ Area: 'A2' }, { Area: 'A2' }]);
  expect(codeTypeTexts(coded.codeTypes!)).toEqual(['Area@global: A1 A2']);
  expect(assignActivityCode(coded, ids, 'Area', 'A2', offered)).toBe(coded);
  // Crew is not shared, so its type stays behind, although the activities do get the value. C2 is
  // not among the values offered either, which is not checked.
  expect(assignActivityCode(schedule, ids, 'Crew', 'C2', offered)).not.toHaveProperty('codeTypes');
  // An empty value takes the entry out of `codes` instead of storing an empty text.
  expect(assignActivityCode(coded, ids, 'Area', '', offered).activities.map(({ codes }) => codes)).toEqual([{}, {}]);
});
