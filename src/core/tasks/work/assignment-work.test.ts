import { expect, it } from 'vitest';
import type { Activity } from '../../schedule/activity';
import { exampleAssignment, exampleProject, exampleResource } from '../../schedule/example-project.fixture';
import type { Assignment } from '../../schedule/resources';
import { applyTaskCellEdit } from '../cells/cell-edits';
import { taskFormOf } from '../information/task-form';
import { buildSheetContext } from '../sheet/sheet-context';

const resources = [exampleResource('Mason'), exampleResource('Sand', { type: 'material' })];

/** On a task of 40 hours. */
it.each<[what: string, resource: string, Partial<Assignment>, shown: string, units: string, Partial<Activity>?]>([
  ['a crew from P6', 'Mason', { budgetQty: 240 }, 'Mason[600%]', '600%'],
  ['a whole working day but for a rounding', 'Mason', { budgetQty: 39.9 }, 'Mason', '100%'],
  ['an hour now and then', 'Mason', { budgetQty: 0.1 }, 'Mason[0%]', '0%'],
  ['units that overtime does not change', 'Mason', { budgetQty: 60, units: 0.5 }, 'Mason[50%]', '50%'],
  ['a mere cost', 'Mason', { budgetCost: 900 }, 'Mason', '100%'],
  ['a quantity', 'Sand', { budgetQty: 47 }, 'Sand', '100%'],
  ['work on a milestone', 'Mason', { budgetQty: 16 }, 'Mason', '100%', { type: 'milestone' }],
])(
  'cell and form show the same units of %s, which typed back change nothing',
  (...[, resource, work, shown, units, task]) => {
    const project = exampleProject({ A: { ...task } }, [], {
      resources,
      assignments: [exampleAssignment('A', resource, work)],
    });
    expect(buildSheetContext(project).resNames('id-A')).toBe(shown);
    expect(taskFormOf(project, project.activities[0]).resources).toMatchObject([{ units }]);
    expect(applyTaskCellEdit(project, 'id-A', 'res', shown)).toBe(project);
  },
);

it('a crew is as large as before once its milestone is a task again', () => {
  const assignments = [exampleAssignment('A', 'Mason', { budgetQty: 240, remainingQty: 240 })];
  const project = exampleProject({ A: {} }, [], { resources, assignments });
  const milestone = applyTaskCellEdit(project, 'id-A', 'duration', '0');
  expect(milestone.assignments).toMatchObject([{ budgetQty: 0 }]);
  const again = applyTaskCellEdit(milestone, 'id-A', 'duration', '10d');
  expect(again.assignments).toMatchObject([{ budgetQty: 480, remainingQty: 480 }]);
});
