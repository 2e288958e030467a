/*
 * Checks how `drawnColumns` shares out the width, with needed widths given by place instead of
 * measured texts.
 */
import { expect, test } from 'vitest';
import { columnsById } from '../../core/fields/columns';
import { exampleProject } from '../../core/schedule/example-project.fixture';
import { drawnColumns } from './table-look';

const known = columnsById(exampleProject({ A: {} }));

/** The widths of an ID, a name, a duration and a date, which usually have 96, 230, 64 and 84 pixels. */
function widths(needed: number[], room = 0, ownWidthOfDuration?: number): number[] {
  const columns = [
    { id: 'code' },
    { id: 'name' },
    { id: 'od', ...(ownWidthOfDuration && { width: ownWidthOfDuration }) },
    { id: 'start' },
  ];
  const neededWidth = (_column: unknown, place: number) => needed[place];
  return drawnColumns(columns, known, { scale: 1, neededWidth, room }).map(({ width }) => width);
}

test('IDs, dates and figures have the room that they need within limits, and names what the window leaves them', () => {
  expect(widths([50, 50, 50, 50])).toEqual([96, 230, 64, 84]);
  expect(widths([200, 400, 70, 140])).toEqual([200, 230, 70, 140]);
  // The limits are three times the usual width for the ID and twice for the others: 288, 128 and
  // 168.
  expect(widths([900, 900, 900, 900])).toEqual([288, 230, 128, 168]);
  // The usual widths add up to 474, so 100 of the 574 pixels are left for the name.
  expect(widths([96, 400, 64, 84], 574)).toEqual([96, 330, 64, 84]);
  expect(widths([96, 300, 64, 84], 2000)).toEqual([96, 300, 64, 84]);
});

test('the width of one column that the layout gives moves no other', () => {
  // The spare room is counted with 90 for the duration, not 30: 600 − 500 leaves the name 100
  // more.
  expect(widths([96, 400, 90, 84], 600, 30)).toEqual([96, 330, 30, 84]);
  expect(widths([96, 400, 90, 84], 600, 200)).toEqual([96, 330, 200, 84]);
});
