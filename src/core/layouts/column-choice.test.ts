/*
 * Checks which columns a search still offers, by group, and that a new choice of columns keeps the
 * settings of those already there.
 */
import { expect, test } from 'vitest';
import type { ColumnDef } from '../fields/column';
import { availableColumns, chosenColumns } from './column-choice';

/**
 * The groups alternate, so the expected lists show that columns are gathered by group. Only the
 * fields used here are filled in, hence the cast.
 */
const catalogue = [
  ['code', 'Activity ID', 'General'],
  ['tf', 'Total Float', 'Durations'],
  ['name', 'Activity Name', 'General'],
  ['ff', 'Free Float', 'Durations'],
].map(([id, label, group]) => ({ id, label, group }) as ColumnDef);

// With code chosen, General still comes first, although the first column left in the catalogue is
// tf of Durations.
test.each([
  [[], '', ['General: code name', 'Durations: tf ff']],
  [['code'], '', ['General: name', 'Durations: tf ff']],
  [['tf'], 'FLOAT', ['Durations: ff']],
  [[], 'cost', []],
])('with %j chosen, the search for "%s" offers %j', (chosen, search, expected) => {
  const groups = availableColumns(catalogue, chosen, search);
  expect(groups.map(([group, columns]) => `${group}: ${columns.map(({ id }) => id).join(' ')}`)).toEqual(expected);
});

test('columns that stay keep their width and title in their new place', () => {
  const name = { id: 'name', width: 300, title: 'Work' };
  // The order follows the ids, code is dropped, and tf is new and so has no width or title.
  expect(chosenColumns(['tf', 'name'], [name, { id: 'code', width: 50 }])).toEqual([{ id: 'tf' }, name]);
});
