import { expect, test } from 'vitest';
import { exampleProject } from '../../schedule/example-project.fixture';
import type { MspColumn } from '../sheet/records';
import { type PastedRow, withPastedRows } from './pasted-rows';

const column = (key: 'name' | 'duration' | 'pred') => ({ key, label: key, edit: key }) as MspColumn;
const columns = [column('name'), null, column('duration'), column('pred')];
const project = exampleProject({ A: {}, B: {} });
const paste = (...rows: PastedRow[]) => withPastedRows(project, rows, columns, { lastRow: null, now: 0 });

test('cells of a spreadsheet change tasks and add new ones, which they may link before they are there', () => {
  const { activities, relationships } = paste(
    { texts: ['Award', 'ignored', '2d', '3'], into: { kind: 'activity', id: project.activities[0].id } },
    { texts: ['', '', '', ''], into: 'a new task' },
    { texts: ['Permits', '', '3d', ''], into: 'a new task' },
  );
  expect(activities.map(({ name, originalDurationHours }) => [name, originalDurationHours])).toEqual([
    ['Award', 16],
    ['Activity B', project.activities[1].originalDurationHours],
    ['Permits', 24],
  ]);
  expect(relationships).toMatchObject([{ predecessorId: activities[2].id, successorId: activities[0].id }]);
});

test('a text that cannot be taken is named with its row', () => {
  expect(() => paste({ texts: ['A', '', '2x'], into: 'a new task' })).toThrow(
    'Nothing is pasted. Row 1, duration: "2x" is not a duration.',
  );
});
