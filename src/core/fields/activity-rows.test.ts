/*
 * Builds one small project and compares the rows made from it, flattened to text, with expected
 * lists. Each row becomes a string indented two spaces per depth: bands as a label in brackets
 * with their count, activities as their ID. One comparison thus covers order, nesting and counts.
 */
import { expect, test } from 'vitest';
import { at, exampleProject } from '../schedule/example-project.fixture';
import type { Schedule, WbsNode } from '../schedule/schedule';
import { type ActivityRowOptions, groupActivityRows } from './activity-rows';

const node = (id: string, parentId: string | null = null): WbsNode => ({
  id,
  parentId,
  code: id,
  name: `N${id}`,
  seq: 0,
});

function listed(schedule: Schedule, options: Partial<ActivityRowOptions>): string[] {
  const { rows } = groupActivityRows(schedule, { groupBy: 'none', sort: [], ...options });
  return rows.map((row) => {
    const indent = '  '.repeat(row.depth);
    if (row.kind === 'band') return `${indent}[${row.label}] ${row.count}`;
    return `${indent}${row.activity.code}${row.dim ? ' (dim)' : ''}`;
  });
}

const schedule = exampleProject(
  {
    A10: { wbsId: 'x', totalFloatHours: 8, start: at('2026-03-10') },
    A2: { wbsId: 'x1', totalFloatHours: 8, codes: { Zone: 'Z10' } },
    A3: { totalFloatHours: -8, codes: { Zone: 'Z9' } },
    A4: { wbsId: 'x' },
  },
  [],
  { wbs: [node('x'), node('x1', 'x'), node('y')] },
);

test('activities are sorted by columns, empty values last in both directions', () => {
  // A column that does not exist is skipped, so A2 and A10, both at 8 hours, fall back to natural
  // order of their IDs.
  expect(listed(schedule, { sort: [{ field: 'tf' }, { field: 'code:gone' }] })).toEqual(['A3', 'A2', 'A10', 'A4']);
  expect(listed(schedule, { sort: [{ field: 'tf', desc: true }] })).toEqual(['A2', 'A10', 'A3', 'A4']);
});

test('the WBS gives the bands, down to a level', () => {
  // The 3 of x counts A4 and A10 of its own and A2 from x1 below it.
  const whole = ['A3', '[x Nx] 3', '  A4', '  A10', '  [x1 Nx1] 1', '    A2', '[y Ny] 0'];
  expect(listed(schedule, { groupBy: 'wbs' })).toEqual(whole);
  // At level 1, x1 loses its band and A2 moves up among the activities of x, in sorted order.
  expect(listed(schedule, { groupBy: 'wbs', wbsToLevel: 1, hideEmpty: true })).toEqual([
    'A3',
    '[x Nx] 3',
    '  A2',
    '  A4',
    '  A10',
  ]);
  expect(listed(schedule, { groupBy: 'wbs', collapsed: new Set(['x']) })).toEqual(['A3', '[x Nx] 3', '[y Ny] 0']);
});

test('columns give bands within bands', () => {
  const options = { groupBy: 'code:Zone', thenBy: ['status'], grandTotal: true, summariesOnly: true };
  expect(listed(schedule, options)).toEqual([
    '[Grand Total] 4',
    '[Z9] 1',
    '  [Not Started] 1',
    '[Z10] 1',
    '  [Not Started] 1',
    '[(none)] 2',
    '  [Not Started] 2',
  ]);
  // The path names the status band inside Z9 alone, so the one inside Z10 stays open.
  const collapsed = new Set(['g:code:Zone:Z9/g:status:Not Started']);
  expect(listed(schedule, { ...options, collapsed, summariesOnly: false }).slice(1, 4)).toEqual([
    '[Z9] 1',
    '  [Not Started] 1',
    '[Z10] 1',
  ]);
});

test('what does not match is left out with its bands, or only dimmed', () => {
  // Band y goes although hideEmpty is not set, because searching hides empty WBS bands.
  expect(listed(schedule, { groupBy: 'wbs', findText: ' a2 ' })).toEqual(['[x Nx] 1', '  [x1 Nx1] 1', '    A2']);
  expect(listed(schedule, { filterMode: 'highlight', findText: 'a2' })).toEqual([
    'A2',
    'A3 (dim)',
    'A4 (dim)',
    'A10 (dim)',
  ]);
});
