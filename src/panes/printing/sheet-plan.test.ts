/*
 * Checks the arithmetic that divides a table, and maybe a chart beside it, among pages, without
 * drawing anything. The cases share one room and one content and replace just what they are about.
 */
import { expect, test } from 'vitest';
import { planSheets, sharedWidths, withRoomForTexts } from './sheet-plan';

const room = { width: 1000, height: 500 };
/**
 * The helpers called here stand further down, which works because function declarations are
 * hoisted.
 */
const content = {
  rows: rows('-----'),
  isHeading,
  rowHeight: 20,
  headHeight: 40,
  columns: columns(300, 200),
  hasChart: true,
};

/** A letter is a heading, deeper in the alphabet and in the tree; a dash is an activity. */
function rows(list: string): { depth: number }[] {
  // "a" has the code 97 and so depth 0, "b" depth 1; a dash, 45, becomes negative.
  return Array.from(list, (row) => ({ depth: row.charCodeAt(0) - 97 }));
}

function isHeading({ depth }: { depth: number }): boolean {
  return depth >= 0;
}

function columns(...widths: number[]): { width: number }[] {
  return widths.map((width) => ({ width }));
}

test.each([
  ['few columns', columns(300, 200), true, 1, [2]],
  ['columns that take their usual share', columns(300, 400), true, 0.786, [2]],
  ['columns that would be small beside a usual chart', columns(300, 700), true, 0.7, [2]],
  ['columns that leave the least room for a chart', columns(300, 300, 300, 300), true, 0.625, [4]],
  ['columns that could not be read on one page', columns(100, 300, 300, 300, 300, 300), true, 0.7, [4, 4]],
  ['a column wider than the paper', columns(100, 2400), true, 0.3, [2]],
  ['a table alone', columns(300, 700, 250), false, 0.8, [3]],
  ['a chart alone', [], true, 1, [0]],
])('%s', (_, shown, hasChart, scale, columnsByPage) => {
  // With a chart, 700 pixels of columns get 550 / 700 = 0.786, and 1200 get 750 / 1200 = 0.625. At
  // 1600 they exceed 750 / 0.5 = 1500, so the last four are split, two to a page, after the
  // repeated first two.
  const plan = planSheets(room, { ...content, columns: shown, hasChart });
  expect(plan.scale).toBeCloseTo(scale, 3);
  expect(plan.pages.map((page) => page.columns.length)).toEqual(columnsByPage);
  // Together they are exactly as wide as the page, and no column is cut.
  expect((plan.tableWidth + plan.chartWidth) * plan.scale).toBeCloseTo(room.width);
  for (const page of plan.pages) {
    const needed = page.columns.reduce((sum, { width }) => sum + width, 0);
    expect(needed).toBeLessThanOrEqual(plan.tableWidth + 0.001);
  }
});

test('columns grow with their texts: twofold at most, and only names at the cost of the print', () => {
  const shown = ['code', 'name', 'preds'].map((id, place) => ({ id, width: [80, 200, 200][place] }));
  const widthsWith = (...needed: number[]) =>
    withRoomForTexts(shown, (_, place) => needed[place], { room, hasChart: true }).map(({ width }) =>
      Math.round(width),
    );
  expect(widthsWith(0, 220, 240)).toEqual([80, 220, 240]);
  // The name stops at twice its 200. The table is then 690 wide, beyond the usual 550, so the last
  // column gets nothing.
  expect(widthsWith(90, 999, 240)).toEqual([90, 400, 200]);
  expect(widthsWith(0, 200, 999)).toEqual([80, 200, 270]);
});

test.each([
  ['no rows', '', [0]],
  ['whole rows only', '---------', [4, 8, 9]],
  ['headings go with their rows', 'a--ab----', [3, 7, 9]],
  ['a heading after another of its level stays', 'aaaaaaaa', [4, 8]],
  ['a page is not left half empty for headings', 'abcdef--', [4, 8]],
])('%s', (_, list, ends) => {
  // Less the head of 40, 99 pixels remain: four rows of 20.
  const plan = planSheets({ width: 1000, height: 139 }, { ...content, rows: rows(list) });
  expect(plan.pages.map(({ end }) => end)).toEqual(ends);
  expect(plan.pages.map(({ first }) => first)).toEqual([0, ...ends.slice(0, -1)]);
});

test('rows of their own heights fill a page as far as it goes, and one that is higher than a page has its own', () => {
  const rowHeight = [20, 50, 30, 20, 300, 20];
  // Here 100 pixels remain, which 20 + 50 + 30 fill exactly.
  const plan = planSheets({ width: 1000, height: 140 }, { ...content, rows: rows('------'), rowHeight });
  expect(plan.pages.map(({ end }) => end)).toEqual([3, 4, 5, 6]);
});

test.each([
  ['room for all', [80, 400, 90], 800, [80, 400, 90]],
  ['long texts leave short ones their room', [80, 900, 90, 700], 616, [80, 300, 90, 300]],
  ['no column becomes too narrow to be read', [80, 900, 700], 240, [80, 150, 150]],
  ['columns that take several pages have the room of all', [100, 900, 100, 100], 160, [100, 300, 100, 100]],
])('widths of columns: %s', (_, needed, width, widths) => {
  // For 616, the room is 616 / 0.8 = 770; less 80 and 90, the two long columns share 600.
  expect(sharedWidths(needed, width)).toEqual(widths);
});
