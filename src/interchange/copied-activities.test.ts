import { expect, test } from 'vitest';
import { resultOf } from '../basics/steps';
import { copyActivitySet } from '../core/edits/activity-sets';
import { exampleProject } from '../core/schedule/example-project.fixture';
import { copyRows } from '../core/tasks/outline/copied-rows';
import { readCopiedActivities, writeCopiedActivities } from './copied-activities';
import { projectOfEveryField } from './every-field.fixture';

test('activities go through the clipboard with all that they hold', () => {
  const project = projectOfEveryField();
  const ids = project.activities.map(({ id }) => id);
  const outline = { wbs: [{ id: '5', parentId: null, code: 'CIV', name: 'Civil', seq: 0 }], rows: [] };
  const copied = { ...copyActivitySet(project, ids), outline, from: 'here', isCut: true };
  expect(resultOf(readCopiedActivities(writeCopiedActivities(copied)))).toEqual(copied);
});

test('what a stranger adds about records that are not among them is left out', () => {
  const project = exampleProject({ A: {}, B: {}, C: {} }, ['A FS B', 'B FS C']);
  const copied = copyRows(project, { tasks: new Set(['id-A']), summaries: new Set() });
  const { relationships } = project;
  const { outline } = copied;
  const rows = [...outline!.rows, { kind: 'activity', id: 'id-C' }, { kind: 'wbs', id: 'none' }];
  const read = resultOf(
    readCopiedActivities(JSON.stringify({ ...copied, relationships, outline: { ...outline, rows } })),
  );
  expect(read).toEqual({ ...copied, relationships: [relationships[0]] });
});
