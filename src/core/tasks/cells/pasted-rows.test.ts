import { expect, test } from 'vitest';
import { exampleProject } from '../../schedule/example-project.fixture';
import type { MspColumn } from '../sheet/records';
import { type PastedRow, withPastedRows } from './pasted-rows';

const column = (key: 'name' | 'duration' | 'pred' | 'pct') => ({ key, label: key, edit: key }) as MspColumn;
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

test('a percentage is one of the duration that stands behind it', () => {
  const row: PastedRow = { texts: ['50%', 'Award', '10d'], into: 'a new task' };
  const named = [column('pct'), column('name'), column('duration')];
  const { activities } = withPastedRows(project, [row], named, { lastRow: null, now: 0 });
  expect(activities[2]).toMatchObject({ percentComplete: 50, remainingDurationHours: 40 });
});

test('a text that cannot be taken is named with its row', () => {
  expect(() => paste({ texts: ['A', '', '2x'], into: 'a new task' })).toThrow(
    'Nothing is pasted. Row 1, duration: "2x" is not a duration.',
  );
});
