/*
 * Checks that the units of an assignment, its work and its costs stay in step when a planner types
 * units or another duration. Each test builds a small project, sends it through the edits of the
 * cell, the dialog or the form, and compares the assignments that come out. Edits return a new
 * schedule, so the result of one is the input of the next, and an edit that changes nothing has to
 * hand back the same object.
 */
import { expect, it } from 'vitest';
import type { Activity } from '../../schedule/activity';
import { exampleAssignment, exampleProject, exampleResource } from '../../schedule/example-project.fixture';
import type { Assignment } from '../../schedule/resources';
import type { Schedule } from '../../schedule/schedule';
import { applyTaskCellEdit } from '../cells/cell-edits';
import { applyTaskForm } from '../information/apply-task-form';
import { newResourceRow } from '../information/resource-rows';
import { taskFormOf } from '../information/task-form';
import { buildSheetContext } from '../sheet/sheet-context';
import { assignToTask, typedUnits } from './assign-resource';

const noWork = { budgetQty: 0, remainingQty: 0 };
const resources = [exampleResource('Mason'), exampleResource('Sand', { type: 'material', unit: 't' })];

/** On a task of 40 hours. */
it.each<[what: string, resource: string, Partial<Assignment>, shown: string, units: string, Partial<Activity>?]>([
  ['a crew from P6', 'Mason', { budgetQty: 240 }, 'Mason[600%]', '600%'],
  ['a whole working day but for a rounding', 'Mason', { budgetQty: 39.9 }, 'Mason', '100%'],
  ['an hour now and then', 'Mason', { budgetQty: 0.1 }, 'Mason[0%]', '0%'],
  ['units that overtime does not change', 'Mason', { budgetQty: 60, units: 0.5 }, 'Mason[50%]', '50%'],
  ['a mere cost', 'Mason', { budgetCost: 900 }, 'Mason', '100%'],
  ['a quantity', 'Sand', { budgetQty: 47 }, 'Sand[47 t]', '47 t'],
  // Builds that took the number for a share stored both.
  ['a quantity that has a share', 'Sand', { budgetQty: 0.8, units: 0.8 }, 'Sand[0.8 t]', '0.8 t'],
  ['work on a milestone', 'Mason', { budgetQty: 16 }, 'Mason', '100%', { type: 'milestone' }],
])(
  'cell and form show the same units of %s, which typed back change nothing',
  (...[, resource, work, shown, units, task]) => {
    // The share is work over hours: 240 / 40 gives 600%, and 39.9 / 40 is 99.75%, which is shown
    // as a full 100%. A mere cost and work on a milestone have no such quotient and fall back to
    // the stored units, or to 1.
    const project = exampleProject({ A: { ...task } }, [], {
      resources,
      assignments: [exampleAssignment('A', resource, work)],
    });
    expect(buildSheetContext(project).resNames('id-A')).toBe(shown);
    expect(taskFormOf(project, project.activities[0]).resources).toMatchObject([{ units }]);
    // Compares by identity, so the rounded text must not be written back: "Mason[0%]" would
    // otherwise wipe out the 0.1 hours.
    expect(applyTaskCellEdit(project, 'id-A', 'res', shown)).toBe(project);
  },
);

const inForm = (units: string) => (project: Schedule) => {
  const form = taskFormOf(project, project.activities[0]);
  // The default row serves the first entry, when the task has no resources yet. On the second, the
  // existing row is kept and gets other units.
  const [row = { ...newResourceRow(), resourceId: 'Sand' }] = form.resources;
  return applyTaskForm(project, 'id-A', form, { ...form, resources: [{ ...row, units }] });
};

it.each<[place: string, type: (units: string) => (project: Schedule) => Schedule]>([
  ['cell', (units) => (project) => applyTaskCellEdit(project, 'id-A', 'res', `Sand[${units}]`)],
  ['dialog', (units) => (project) => assignToTask(project, 'id-A', 'Sand', typedUnits(units, project.resources[0]))],
  ['form', inForm],
])('the quantity that is typed into the %s is paid for, however long the task takes', (_, type) => {
  const sand = exampleResource('Sand', { type: 'material', unit: 't', pricePerUnit: 120 });
  // 80 t at 120 each make 9600.
  const ordered = type('80 t')(exampleProject({ A: {} }, [], { resources: [sand] }));
  expect(ordered.assignments).toMatchObject([{ budgetQty: 80, budgetCost: 9600, remainingCost: 9600 }]);
  // The comma is a decimal one: 82.5 t at 120 make 9900, and ten days instead of the former
  // duration must leave both figures alone.
  const longer = applyTaskCellEdit(type('82,5')(ordered), 'id-A', 'duration', '10d');
  expect(longer.assignments).toMatchObject([{ budgetQty: 82.5, budgetCost: 9900, remainingCost: 9900 }]);
});

it('a crew is as large as before once its milestone is a task again', () => {
  const assignments = [exampleAssignment('A', 'Mason', { budgetQty: 240, remainingQty: 240 })];
  const project = exampleProject({ A: {} }, [], { resources, assignments });
  // With no hours left, the crew of six (240 / 40) can no longer be worked out from the work, so
  // it has to survive in the units. Ten days of 80 hours then give 6 * 80 = 480.
  const milestone = applyTaskCellEdit(project, 'id-A', 'duration', '0');
  expect(milestone.assignments).toMatchObject([{ budgetQty: 0 }]);
  const again = applyTaskCellEdit(milestone, 'id-A', 'duration', '10d');
  expect(again.assignments).toMatchObject([{ budgetQty: 480, remainingQty: 480 }]);
});

it.each<[what: string, task: Partial<Activity>, amounts: Partial<Assignment>, typed: string, costs: number[]]>([
  ['work that is to come', {}, {}, 'Mason[200%]', [0, 3000]],
  [
    'work under way',
    { status: 'in-progress', remainingDurationHours: 20 },
    { actualQty: 20, remainingQty: 20, actualCost: 1500, remainingCost: 1000 },
    'Mason[200%]',
    [2000, 1000],
  ],
  [
    'work at a milestone',
    { type: 'milestone' },
    { ...noWork, budgetCost: 500, remainingCost: 500 },
    'Mason[300%]',
    [0, 1500],
  ],
])('each of those at %s costs something by being used', (_, task, amounts, typed, costs) => {
  // Amounts come last so that a case can override the defaults, whose 2500 is 40 hours at 50 plus
  // one use at 500.
  const work = { budgetQty: 40, remainingQty: 40, remainingCost: 2500, units: 1, ...amounts };
  const project = exampleProject({ A: task }, [], {
    resources: [exampleResource('Mason', { pricePerUnit: 50, costPerUse: 500 })],
    assignments: [exampleAssignment('A', 'Mason', work)],
  });
  // A second mason adds one more use of 500, while the hours cost the same: 2000 + 2 * 500 = 3000.
  // Under way, the use is already spent, so the actual cost rises from 1500 to 2000 and the
  // remaining cost stays.
  const more = applyTaskCellEdit(project, 'id-A', 'res', typed);
  expect(more.assignments.flatMap(({ actualCost, remainingCost }) => [actualCost, remainingCost])).toEqual(costs);
  const asBefore = applyTaskCellEdit(more, 'id-A', 'res', 'Mason').assignments;
  expect(asBefore).toMatchObject([{ actualCost: work.actualCost ?? 0, remainingCost: work.remainingCost }]);
});

it('complete work that is shortened still costs the whole use of its resource', () => {
  const work = { budgetQty: 40, actualQty: 40, budgetCost: 2500, actualCost: 2500, units: 1 };
  const project = exampleProject({ A: { status: 'complete', actualStart: 0 } }, [], {
    resources: [exampleResource('Mason', { pricePerUnit: 50, costPerUse: 500 })],
    assignments: [exampleAssignment('A', 'Mason', work)],
  });
  // Two days are 16 hours, so 16 * 50 + 500 = 1300. Scaling the whole 2500 by 16 / 40 would give
  // 1000 and lose part of the use.
  const shorter = applyTaskCellEdit(project, 'id-A', 'duration', '2d');
  expect(shorter.assignments).toMatchObject([{ actualQty: 16, actualCost: 1300 }]);
});
