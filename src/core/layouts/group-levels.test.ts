/*
 * Covers how grouping levels are edited, which columns they offer, and how the bands of each depth
 * get their label and style. The cases build a `Grouping` from a short string of ids and pass it
 * through the functions under test. Their results are compared as plain lists or joined labels,
 * with columns taken from one small example project.
 */
import { expect, test } from 'vitest';
import { columnsFor } from '../fields/columns';
import { exampleProject } from '../schedule/example-project.fixture';
import { pastelBandStyles } from './band-styles';
import {
  bandLevels,
  groupableColumns,
  groupingOf,
  levelRows,
  restyled,
  wbsDepth,
  withLevel,
  withOptions,
} from './group-levels';
import { classicLayout } from './standard-layouts';

const columns = columnsFor(exampleProject({ A: { codes: { Phase: 'Shell' } } }));

/**
 * The first word becomes `groupBy` and the others `thenBy`; a `wbsToLevel` of 0 sets no limit.
 */
function grouping(levels: string, wbsToLevel = 0) {
  const [groupBy, ...thenBy] = levels.split(' ');
  return withOptions(groupingOf({ ...classicLayout, groupBy }), { thenBy, wbsToLevel });
}

// Places count from `groupBy`, so place 2 is the second entry of `thenBy`: clearing it in "wbs a b
// c d" keeps only a. With five levels filled, no empty row follows.
test.each([
  ['wbs', 1, 'status', ['wbs', 'status', '']],
  ['wbs a b', 0, 'none', ['none', 'a', 'b', '']],
  ['wbs a b', 1, 'x', ['wbs', 'x', 'b', '']],
  ['wbs a b c', 4, 'd', ['wbs', 'a', 'b', 'c', 'd']],
  ['wbs a b c d', 2, '', ['wbs', 'a', '']],
])('in "%s", row %i set to "%s" gives %j', (levels, place, id, rows) => {
  expect(levelRows(withLevel(grouping(levels), place, id))).toEqual(rows);
});

// Start is a date and is offered only because it is the current choice; Finish, also a date, is
// not.
test('levels offer what has few values, and whatever they group by now', () => {
  const offered = new Map(groupableColumns(columns, 'start'));
  const labels = ['status', 'critical', 'code:Phase', 'start', 'finish', 'od', 'wbs', 'floatPath'].map(
    (id) => offered.get(id) ?? '-',
  );
  expect(labels).toEqual(['Activity Status', 'Critical', 'Activity Code: Phase', 'Start', '-', '-', '-', 'Float Path']);
});

// In the last case a and b are each other's parent and d names one that does not exist, yet a
// finite depth is expected.
test.each([
  [1, {}],
  [3, { a: null, b: 'a', c: 'b', d: null }],
  [2, { a: 'b', b: 'a', c: 'b', d: 'gone' }],
])('a WBS is %i deep with the parents %j', (depth, parents: Record<string, string | null>) => {
  const wbs = Object.entries(parents).map(([id, parentId]) => ({ id, parentId, code: id, name: id, seq: 0 }));
  expect(wbsDepth(wbs)).toBe(depth);
});

// The count follows the full WBS depth even when `wbsToLevel` cuts the labels: 3 deep plus one
// further level gives four styles, of which two keep a plain "Level" name.
test.each([
  ['wbs', 1, 0, 'WBS level 1, Level 2, Level 3'],
  ['wbs status code:Phase', 3, 0, 'WBS level 1, WBS level 2, WBS level 3, Activity Status, Phase'],
  ['wbs status', 3, 1, 'WBS level 1, Activity Status, Level 3, Level 4'],
  ['wbs status', 2, 5, 'WBS level 1, WBS level 2, Activity Status'],
  ['status user:gone', 6, 0, 'Activity Status, user:gone, Level 3'],
  ['none status', 6, 0, 'Activity Status, Level 2, Level 3'],
])('"%s" with a WBS %i deep to level %i has the styles %s', (levels, depth, toLevel, labels) => {
  const shown = bandLevels(grouping(levels, toLevel), depth, columns);
  expect(shown.map(({ label }) => label).join(', ')).toBe(labels);
});

test('a deep WBS has fifteen styles, of which the last one repeats', () => {
  const levels = bandLevels(grouping('wbs'), 40, columns);
  expect(levels).toHaveLength(15);
  expect(levels[14].style).toEqual(pastelBandStyles[5]);
});

// Six pastel styles are the least that comes back, even for 3 levels shown. With 8, depths 6 and 7
// are copies of the sixth, so a change at depth 5 leaves them alone.
test.each([
  [3, 1, [12, 18, 12, 12, 12, 12]],
  [8, 5, [12, 12, 12, 12, 12, 18, 12, 12]],
])('of %i levels shown, only the one at depth %i takes a new size', (shown, depth, sizes) => {
  expect(restyled(null, shown, depth, { size: 18 }).map(({ size }) => size)).toEqual(sizes);
});
