/*
 * Checks when `pastedBlock` takes the first pasted row for titles and when it keeps it as data.
 */
import { expect, test } from 'vitest';
import { pastedBlock } from './cell-edits';

const columns = ['Activity ID', 'Activity Name', 'Start'].map((label) => ({ label }));

// In the first case the empty title is skipped, and "Notes" does not count because it lies beyond
// the three known columns.
test.each([
  ['titles above several columns', 'Activity ID\t\tStart\tNotes\r\nA\tDig\t\t\r\n', 0, ['A']],
  ['the title of the column that it lands in', 'Activity Name\nDig', 1, ['Dig']],
  ['a name that is the title of another column', 'Start\nDig\nFinish', 1, ['Start', 'Dig', 'Finish']],
  ['an empty first cell', '\n40\n80', 2, ['', '40', '80']],
  ['a title beside a value', 'A\tStart\nB\tDig', 0, ['A', 'B']],
  ['a single row', 'Activity Name\r\n', 1, ['Activity Name']],
])('only a row of titles is dropped from what is pasted: %s', (_, text, firstColumn, firstCells) => {
  expect(pastedBlock(text, columns, firstColumn).rows.map(([first]) => first)).toEqual(firstCells);
});
