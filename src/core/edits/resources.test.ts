/*
 * Checks how resources are created, changed and deleted, and what deleting one does to assignments
 * and leveling options. Recorded work is the main concern: a resource with actuals is not simply
 * dropped, and the project's earned value figures must come out alike however the remaining work
 * is handed on. The last tests cover units, limits and codes, where an emptied value has to vanish
 * rather than stay behind empty.
 */
import { expect, test } from 'vitest';
import { projectEvMetrics } from '../cost/earned-value';
import { at, exampleAssignment, exampleProject, exampleResource } from '../schedule/example-project.fixture';
import type { Assignment, Resource } from '../schedule/resources';
import type { Schedule } from '../schedule/schedule';
import { assignResource, withAssignments } from './assigning';
import { reassignResource } from './assignments';
import { withMaxUnits } from './dated-rates';
import { deleteResource, newResource, withResourceCode, withResourceType } from './resources';

/**
 * Id, code and name are the same text, so a test can refer to a resource by any of them.
 */
const resource = (code: string): Resource => ({
  id: code,
  code,
  name: code,
  type: 'labor',
  unit: 'h',
  pricePerUnit: 1,
});

test('a new resource takes the first code that is free', () => {
  const codeAfter = (...codes: string[]) =>
    newResource(exampleProject({}, [], { resources: codes.map(resource) })).code;
  // CRANE alone leads to R2 although R1 is free, and R1 with R3 leads to R4: gaps below are not
  // filled.
  expect([codeAfter(), codeAfter('CRANE'), codeAfter('R2', 'R3'), codeAfter('R1', 'R3')]).toEqual([
    'R1',
    'R2',
    'R4',
    'R4',
  ]);
});

test('a deleted resource leaves nothing behind that refers to it', () => {
  const resources = [resource('R1'), resource('R2')];
  // Only resourceId matters here, so the rest is left out by a cast. The empty one names no
  // resource and has to survive the deletion.
  const assignments = ['R1', 'R2', 'R1', ''].map((resourceId) => ({ resourceId }) as Assignment);
  const levelingOptions = { levelWithinFloat: true, resourceIds: ['R1', 'R2'] };
  const schedule = exampleProject({}, [], { resources, assignments, levelingOptions });
  // Comparing with the whole schedule also shows that nothing else was touched.
  expect(deleteResource(schedule, 'R1')).toEqual({
    ...schedule,
    resources: [resources[1]],
    assignments: [assignments[1], assignments[3]],
    levelingOptions: { levelWithinFloat: true, resourceIds: ['R2'] },
  });
  expect(deleteResource(schedule, 'R9')).toBe(schedule);
});

test('a resource that has recorded something leaves its work, and goes with what it has recorded once deleted again', () => {
  const recorded = { budgetQty: 40, actualQty: 30, remainingQty: 10, budgetCost: 400, actualCost: 300 };
  const schedule = exampleProject({ A: { status: 'in-progress' }, B: {} }, [], {
    resources: [resource('R1'), resource('R2')],
    assignments: [
      exampleAssignment('A', 'R1', { ...recorded, remainingCost: 100 }),
      exampleAssignment('B', 'R1', { budgetQty: 40, remainingQty: 40 }),
      exampleAssignment('A', 'R2', recorded),
    ],
    levelingOptions: { levelWithinFloat: true, resourceIds: ['R1'] },
  });
  // The first deletion keeps R1 in the list, because 30 hours are recorded on A. What remained
  // there drops to 0, and the assignment on B, with nothing recorded, disappears.
  const left = deleteResource(schedule, 'R1');
  const { resources, assignments, levelingOptions } = schedule;
  expect(left).toMatchObject({ resources, levelingOptions });
  expect(left.assignments).toMatchObject([{ ...assignments[0], remainingQty: 0, remainingCost: 0 }, assignments[2]]);
  const gone = { resources: [resources[1]], assignments: [assignments[2]], levelingOptions: { resourceIds: [] } };
  // Now only recorded work is left, so the second deletion removes the resource, that work and its
  // place in the leveling options.
  expect(deleteResource(left, 'R1')).toMatchObject(gone);
});

test('what is planned, earned and spent stays when a resource is deleted, comes back or is replaced', () => {
  const [start, finish] = [at('2026-06-01 08:00'), at('2026-09-30 17:00')];
  const begun = { status: 'in-progress', percentComplete: 25, hours: 704, remainingDurationHours: 528 } as const;
  // At 50 per hour, 704 hours cost 35,200 and the 176 done cost 8800, which leaves 528 hours for
  // 26,400. That matches the 25 percent of the activity.
  const work = { budgetQty: 704, actualQty: 176, remainingQty: 528, budgetCost: 35_200, actualCost: 8800 };
  const schedule = exampleProject({ Site: { ...begun, start, actualStart: start, finish } }, [], {
    dataDate: at('2026-07-01 08:00'),
    resources: ['fitter', 'painter'].map((id) => exampleResource(id, { pricePerUnit: 50 })),
    assignments: [exampleAssignment('Site', 'fitter', { ...work, remainingCost: 26_400 })],
  });
  const figures = (project: Schedule) => {
    const { bac, pv, ev, ac } = projectEvMetrics(project);
    return [bac, pv, ev, ac].map(Math.round);
  };
  const left = deleteResource(schedule, 'fitter');
  // The fitter comes back in the first project, and the painter takes over in the second.
  const joined = schedule.resources.map((one) => assignResource(left, ['id-Site'], one).schedule);
  // Half of the 528 hours that remain: two of these add 26,400 to the 8800 already spent, which
  // makes 35,200 again.
  const half = { budgetQty: 264, remainingQty: 264, budgetCost: 13_200, remainingCost: 13_200 };
  const two = ['painter', 'mason'].map((id) => exampleAssignment('Site', id, half));
  const [, painter] = schedule.resources;
  // Four ways to hand the work on: add the painter before the fitter is deleted, put two others on
  // what is left, or reassign after or without a deletion.
  const replaced = [
    deleteResource(assignResource(schedule, ['id-Site'], painter).schedule, 'fitter'),
    withAssignments(left, two),
    reassignResource(joined[1], joined[1].assignments[1].id, 'fitter'),
    reassignResource(schedule, schedule.assignments[0].id, 'painter'),
  ];
  // Every route must give the same planned total, planned value, earned value and actual cost.
  // June has 22 of the 88 working days, a quarter of 35,200, so the planned value is 8800 as well.
  for (const project of [schedule, left, ...joined, ...replaced]) {
    expect(figures(project)).toEqual([35_200, 8800, 8800, 8800]);
  }
});

test('a material has a unit of its own, people and machines have hours', () => {
  const labor = withMaxUnits(resource('R1'), 4);
  const material = withResourceType(labor, 'material');
  // Turning into a material also drops the limit of 4 units that was set before.
  expect(material).toEqual({ ...resource('R1'), type: 'material', unit: 'unit' });
  // The unit is reset only when the type changes: a material that stays one keeps m3, and as
  // equipment it gets hours.
  expect(withResourceType({ ...material, unit: 'm3' }, 'material').unit).toBe('m3');
  expect(withResourceType({ ...material, unit: 'm3' }, 'equipment').unit).toBe('h');
});

test('an emptied limit or code is removed', () => {
  const plain = resource('R1');
  // Every plain object inherits something called 'constructor', so this code name shows up a
  // lookup that mistakes an inherited property for a stored code.
  const special = withResourceCode(withMaxUnits(plain, 2.5), 'constructor', 'Site');
  expect(special).toEqual({ ...plain, maxUnitsPerHour: 2.5, codes: { constructor: 'Site' } });
  expect(withMaxUnits(withResourceCode(special, 'constructor', ''), null)).toEqual({ ...plain, codes: {} });
  // Removing what was never there gives back the same resource.
  expect(withMaxUnits(withResourceCode(plain, 'constructor', ''), null)).toBe(plain);
  // A negative limit is raised to 0, which is a limit of its own; only null removes it.
  expect(withMaxUnits(plain, -1).maxUnitsPerHour).toBe(0);
});
