/*
 * Checks that copied activities survive being written to clipboard text and read back, and that
 * the reader copes with text of other origin. One test makes the full round trip; the others alter
 * the copied set by hand before it is read. The last one goes on to paste, since only there does
 * it show which resource an assignment ends up with.
 */
import { expect, test } from 'vitest';
import { resultOf } from '../basics/steps';
import { copyActivitySet, pasteActivitySet } from '../core/edits/activity-sets';
import { exampleAssignment, exampleProject, exampleResource } from '../core/schedule/example-project.fixture';
import type { Schedule } from '../core/schedule/schedule';
import { copyRows } from '../core/tasks/outline/copied-rows';
import { readCopiedActivities, writeCopiedActivities } from './copied-activities';
import { projectOfEveryField } from './every-field.fixture';

test('activities go through the clipboard with all that they hold', () => {
  const project = projectOfEveryField();
  const ids = project.activities.map(({ id }) => id);
  const outline = { wbs: [{ id: '5', parentId: null, code: 'CIV', name: 'Civil', seq: 0 }], rows: [] };
  project.registers = { expenses: [{ id: '1', activityId: ids[0], values: { 'Budgeted Cost': '5' } }] };
  const copied = { ...copyActivitySet(project, ids), outline, from: 'here', isCut: true };
  expect(resultOf(readCopiedActivities(writeCopiedActivities(copied)))).toEqual(copied);
});

test('what a stranger adds about records that are not among them is left out', () => {
  const project = exampleProject({ A: {}, B: {}, C: {} }, ['A FS B', 'B FS C']);
  const copied = copyRows(project, { tasks: new Set(['id-A']), summaries: new Set() });
  const { relationships } = project;
  const { outline } = copied;
  // The added rows name an activity that was not copied and a WBS entry that does not exist. Both
  // must go, while the rows of the copied outline stay.
  const rows = [...outline!.rows, { kind: 'activity', id: 'id-C' }, { kind: 'wbs', id: 'none' }];
  const read = resultOf(
    readCopiedActivities(JSON.stringify({ ...copied, relationships, outline: { ...outline, rows } })),
  );
  // Of the two relationships A FS B stays, because its one end A is copied. B FS C touches nothing
  // that was copied and is dropped.
  expect(read).toEqual({ ...copied, relationships: [relationships[0]] });
});

test('what an earlier build has copied finds its crew by name, and brings no more of it than that', () => {
  const crew = exampleResource('1', { name: 'Crew', pricePerUnit: 10 });
  const work = exampleAssignment('A', '1', { budgetQty: 8, budgetCost: 80 });
  const project = exampleProject({ A: {} }, [], { resources: [crew], assignments: [work] });
  // Taking these fields out by name leaves `copied` without them, so the text carries the crew
  // only as an id, a code and a name.
  const { resources, roles, shifts, curves, costAccounts, expenses, hasInitials, ...copied } = copyActivitySet(
    project,
    ['id-A'],
  );
  const names = { resources: [{ id: '1', code: '1', name: 'Crew' }], roles: [], curves: [], costAccounts: [] };
  const text = JSON.stringify({ ...copied, namings: { ...copied.namings, ...names } });
  const pastedInto = (into: Schedule) => pasteActivitySet(into, resultOf(readCopiedActivities(text))).schedule;
  // The same crew under another id: the assignment must move from '1' to '7', and no second crew
  // may appear.
  const own = { ...crew, id: '7' };
  expect(pastedInto(exampleProject({}, [], { resources: [own] }))).toMatchObject({
    resources: [own],
    assignments: [{ resourceId: '7' }],
  });
  const { resources: brought, assignments } = pastedInto(exampleProject({}));
  // Nothing matches in an empty project, so the crew is made from its name, with a price of 0
  // instead of 10. The assignment still keeps its own cost of 80.
  expect(brought).toMatchObject([{ ...crew, id: assignments[0].resourceId, pricePerUnit: 0 }]);
  expect(assignments[0].budgetCost).toBe(80);
});
