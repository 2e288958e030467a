import { expect, test } from 'vitest';
import { at, exampleProject } from '../../schedule/example-project.fixture';
import type { MspColumn } from '../sheet/records';
import { type PastedRow, withPastedRows } from './pasted-rows';

const column = (key: 'name' | 'duration' | 'pred' | 'pct' | 'start' | 'actualStart' | 'actualFinish') =>
  ({ key, label: key, edit: key }) as MspColumn;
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

test.each([
  [
    'a percentage is one of',
    'pct',
    '50%',
    { percentComplete: 50, originalDurationHours: 80, remainingDurationHours: 40 },
  ],
  ['an actual finish holds, whatever is', 'actualFinish', '13/3/26', { status: 'complete', originalDurationHours: 40 }],
] as const)('%s the duration that stands behind it', (_, key, text, result) => {
  const row: PastedRow = { texts: [text, 'Award', '9/3/26', '10d'], into: 'a new task' };
  const named = [column(key), column('name'), column('start'), column('duration')];
  const { activities } = withPastedRows(project, [row], named, { lastRow: null, now: 0 });
  expect(activities[2]).toMatchObject(result);
});

test('pasted dates are read in the order of day and month that some of them tell', () => {
  const rows = project.activities.map(({ id }, place): PastedRow => {
    return { texts: [['4/6/26', '4/14/26'][place]], into: { kind: 'activity', id } };
  });
  const start: MspColumn = { ...column('start'), holds: 'dates' };
  const { activities } = withPastedRows(project, rows, [start], { lastRow: null, now: 0 });
  expect(activities.map((task) => task.start)).toEqual([at('2026-04-06 08:00'), at('2026-04-14 08:00')]);
});

test('a text that cannot be taken is named with its row', () => {
  expect(() => paste({ texts: ['A', '', '2x'], into: 'a new task' })).toThrow(
    'Nothing is pasted. Row 1, duration: "2x" is not a duration.',
  );
  const dates = [column('actualStart'), column('actualFinish')];
  const row: PastedRow = { texts: ['1/5/26', '14/4/26'], into: { kind: 'activity', id: project.activities[0].id } };
  expect(() => withPastedRows(project, [row], dates, { lastRow: null, now: 0 })).toThrow(
    'Nothing is pasted. Row 1, actualFinish: The finish must be after the start.',
  );
});
