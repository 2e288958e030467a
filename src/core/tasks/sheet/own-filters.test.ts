/*
 * Checks how the list of custom filters and the name of the applied one change together when a
 * filter is saved, renamed or deleted. Short texts stand for both sides, such as "A B* / A": the
 * names in order, a star for each condition, then the applied filter.
 */
import { expect, test } from 'vitest';
import { newTaskFilter, type OwnFilters, withFilter, withoutFilter } from './own-filters';
import type { MspFilterRow } from './records';

const row: MspFilterRow = { join: 'and', field: 'name', test: 'eq', value: 'Dig' };
/**
 * Names are split at spaces, so none may contain one. These filters have no conditions, hence a
 * star shows which one was saved.
 */
const filters = (names: string, applied: string | null = null): OwnFilters => ({
  customFilters: names.split(' ').map((name) => ({ name, rows: [] })),
  customFilter: applied,
});
const summary = ({ customFilters, customFilter }: OwnFilters) =>
  `${customFilters.map(({ name, rows }) => name + '*'.repeat(rows.length)).join(' ')} / ${customFilter}`;

// The saved filter moves to the end. A blank name becomes "Filter", which then replaces the
// existing filter of that name.
test.each([
  ['a new one comes last', 'A B', 'A', null, 'C', 'A B C* / A'],
  ['one without a name gets one', 'A Filter', null, null, ' ', 'A Filter* / null'],
  ['a renamed one stays applied', 'A B', 'A', 'A', ' C ', 'B C* / C'],
  ['another one that is applied stays so', 'A B', 'B', 'A', 'C', 'B C* / B'],
  ['a namesake is overwritten', 'A B C', 'A', 'A', 'B', 'C B* / B'],
])('%s', (_, names, applied, formerName, name, expected) => {
  expect(summary(withFilter(filters(names, applied), formerName, { name, rows: [row] }))).toBe(expected);
});

test('a deleted filter is not applied any more, and conditions without a field are left out', () => {
  expect(summary(withoutFilter(filters('A B', 'A'), 'A'))).toBe('B / null');
  expect(summary(withoutFilter(filters('A B', 'B'), 'A'))).toBe('B / B');
  expect(summary(withFilter(filters('A'), null, { name: 'B', rows: [{ ...row, field: '' }] }))).toBe('A B / null');
});

test('the proposed name counts the filters, and is never taken', () => {
  expect(newTaskFilter(filters('A B C')).name).toBe('Filter 4');
  // Counting starts at 2 for one existing filter, but that name is taken.
  expect(newTaskFilter({ customFilters: [{ name: 'Filter 2', rows: [] }], customFilter: null }).name).toBe('Filter 3');
});
