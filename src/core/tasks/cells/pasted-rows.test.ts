import { expect, test } from 'vitest';
import { at, exampleProject, linkTexts } from '../../schedule/example-project.fixture';
import { columnByKey } from '../sheet/columns';
import type { MspColumn } from '../sheet/records';
import { type PastedRow, withPastedRows } from './pasted-rows';
import { shownTexts } from './shown-texts';

/**
 * The label is the key itself, so a refusal names the column by it, as in "Row 1, duration".
 */
const column = (key: 'name' | 'duration' | 'pred' | 'pct' | 'start' | 'finish' | 'actualStart' | 'actualFinish') =>
  ({ key, label: key, edit: key }) as MspColumn;
/**
 * The null stands for a spreadsheet column that has no place in the sheet; its text, "ignored"
 * below, is dropped.
 */
const columns = [column('name'), null, column('duration'), column('pred')];
const project = exampleProject({ A: {}, B: {} });
const paste = (...rows: PastedRow[]) => withPastedRows(project, rows, columns, { lastRow: null, now: 0 });

// The second row has no name and makes no task, so Permits becomes row 3 after A and B. Names are
// added before links are read, which is why the 3 typed in the first row finds it.
test('cells of a spreadsheet change tasks and add new ones, which they may link before they are there', () => {
  const { activities, relationships } = paste(
    { texts: ['Award', 'ignored', '2d', '3'], into: { kind: 'activity', id: project.activities[0].id } },
    { texts: ['', '', '', ''], into: 'a new task' },
    { texts: ['Permits', '', '3d', ''], into: 'a new task' },
  );
  // A day has 8 hours here: 2d gives 16 and 3d gives 24. Activity B, which no row goes into, keeps
  // its duration.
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
  ['a finish holds, whatever is', 'finish', '13/3/26', { originalDurationHours: 40 }],
  ['an actual finish holds, whatever is', 'actualFinish', '13/3/26', { status: 'complete', originalDurationHours: 40 }],
] as const)('%s the duration that stands behind it', (_, key, text, result) => {
  // The tested cell stands before the start and duration that it depends on, yet is applied after
  // them. 10d is 80 hours, of which 50% leaves 40. From Monday 9 March to Friday 13 March are 5
  // days, so a finish replaces the 80 hours with 40.
  const row: PastedRow = { texts: [text, 'Award', '9/3/26', '10d'], into: 'a new task' };
  const named = [column(key), column('name'), column('start'), column('duration')];
  const { activities } = withPastedRows(project, [row], named, { lastRow: null, now: 0 });
  expect(activities[2]).toMatchObject(result);
});

// Each case changes one cell and leaves the others as exported. With the start moved to 18 May,
// the old finish of 29 May must count as a repeat; applied as an edit, it would cut the 15 days to
// 10.
test.each([
  ['duration', '20 days', ['20 days', 'Mon 11/05/26', 'Fri 05/06/26']],
  ['start', 'Mon 18/05/26', ['15 days', 'Mon 18/05/26', 'Fri 05/06/26']],
  ['finish', '2026-06-05', ['20 days', 'Mon 11/05/26', 'Fri 05/06/26']],
  ['actualFinish', 'Thu 28/05/26', ['14 days', 'Mon 11/05/26', 'Thu 28/05/26']],
])('a row comes back from a spreadsheet with another %s, and its other cells do not undo that', (key, text, after) => {
  const dates = { start: at('2026-05-11 08:00'), finish: at('2026-05-29 17:00') };
  const before = exampleProject({ A: { hours: 120, ...dates }, B: {} });
  // The texts below follow this order, and `with` swaps in the changed one at the place of its
  // key.
  const keys = ['duration', 'start', 'finish', 'actualStart', 'actualFinish'];
  // One date has been written anew by the spreadsheet.
  const texts = ['15 days', 'Mon 11/05/26', '29.05.2026', 'NA', 'NA'].with(keys.indexOf(key), text);
  const shown = keys.map((one) => columnByKey(one)!);
  const row: PastedRow = { texts, into: { kind: 'activity', id: 'id-A' } };
  const { activities } = withPastedRows(before, [row], shown, { lastRow: null, now: 0 });
  const { duration, start, finish } = shownTexts;
  expect([duration, start, finish].map((textOf) => textOf(activities[0], 8))).toEqual(after);
});

// Moving A to 30 March puts it below B and C. Were the numbers read after that, the 1 typed for B
// would mean B itself and be refused, so they are looked up in the project as it was before the
// dates.
test('links are to the rows that had these numbers before the dates beside them moved any', () => {
  const starts = ['2026-03-09', '2026-03-16', '2026-03-23'].map((day) => ({ start: at(`${day} 08:00`) }));
  const before = exampleProject({ A: starts[0], B: starts[1], C: starts[2] }, ['B FS C']);
  const rows = [
    ['Mon 30/03/26', ''],
    ['Mon 16/03/26', '1'],
    ['Mon 23/03/26', '2'],
  ].map((texts, place): PastedRow => ({ texts, into: { kind: 'activity', id: before.activities[place].id } }));
  const changed = withPastedRows(before, rows, [column('start'), column('pred')], { lastRow: null, now: 0 });
  expect(linkTexts(changed)).toEqual(['B FS C', 'A FS B']);
});

// There is no month 14, so the second text shows that the month comes first. The first, which
// could be read either way, is then 6 April and not 4 June.
test('pasted dates are read in the order of day and month that some of them tell', () => {
  const rows = project.activities.map(({ id }, place): PastedRow => {
    return { texts: [['4/6/26', '4/14/26'][place]], into: { kind: 'activity', id } };
  });
  const start: MspColumn = { ...column('start'), holds: 'dates' };
  const { activities } = withPastedRows(project, rows, [start], { lastRow: null, now: 0 });
  expect(activities.map((task) => task.start)).toEqual([at('2026-04-06 08:00'), at('2026-04-14 08:00')]);
});

test('a text that cannot be taken is named with its row', () => {
  // The row has no text for the last column, which counts as an empty cell and changes nothing.
  expect(() => paste({ texts: ['A', '', '2x'], into: 'a new task' })).toThrow(
    'Nothing is pasted. Row 1, duration: "2x" is not a duration.',
  );
  const dates = [column('actualStart'), column('actualFinish')];
  // Both dates are new and the finish lies before the start. As the start was told in the same
  // row, the finish may not replace it, and the row is refused.
  const row: PastedRow = { texts: ['1/5/26', '14/4/26'], into: { kind: 'activity', id: project.activities[0].id } };
  expect(() => withPastedRows(project, [row], dates, { lastRow: null, now: 0 })).toThrow(
    'Nothing is pasted. Row 1, actualFinish: The finish must be after the start.',
  );
});

// The actual start only repeats 14 April, so it is no change and does not count as told. The new
// finish may therefore take the start along to 13 April; had the start counted, its move would be
// refused.
test('a milestone was reached on the day that is given for its actual finish, beside the start that it had', () => {
  const day = at('2026-04-14 17:00');
  const reached = { actualStart: day, actualFinish: day, status: 'complete' } as const;
  const before = exampleProject({ A: { type: 'finish-milestone', hours: 0, ...reached } });
  const row: PastedRow = { texts: ['Tue 14/04/26', 'Mon 13/04/26'], into: { kind: 'activity', id: 'id-A' } };
  const dates = [column('actualStart'), column('actualFinish')];
  const { activities } = withPastedRows(before, [row], dates, { lastRow: null, now: 0 });
  expect(activities[0]).toMatchObject({ actualStart: at('2026-04-13 17:00'), actualFinish: at('2026-04-13 17:00') });
});
