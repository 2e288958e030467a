/*
 * Takes layouts through their file and into a set of filters that are there already. The helpers
 * build layouts that refer to filters in two places, the list and the bars, because a filter with
 * a new id must be followed in both.
 */
import { expect, test } from 'vitest';
import type { ActivityFilter } from '../core/fields/filters';
import { type CustomBar, defaultGroupOptions, type P6Layout } from '../core/layouts/layout';
import { classicLayout } from '../core/layouts/standard-layouts';
import { besideOwnFilters, layoutFileName, readLayoutFile, writeLayoutFile } from './layout-file';

/**
 * All filters made here share one name and one rule, so they differ by id alone unless a test
 * changes them.
 */
const filter = (id: string): ActivityFilter => ({
  id,
  name: 'Near critical',
  match: 'all',
  rules: [{ field: 'tf', op: 'lt', value: '5', unit: 'd' }],
});
const bar = (filter: string, color = '#aa0000'): CustomBar => ({
  id: 'b',
  name: 'Late',
  show: true,
  timescale: 'late',
  filter,
  color,
  row: 'top',
});
const layoutWith = (filters: string[], custom: CustomBar[]): P6Layout => ({
  ...classicLayout,
  name: 'Site',
  columns: [{ id: 'code' }, { id: 'code:Area', width: 90, title: 'Zone' }],
  groupOptions: { ...defaultGroupOptions, thenBy: ['status'] },
  filters,
  bars: { ...classicLayout.bars, custom },
});

test('a file gives back the layout and the filters that were written', () => {
  // The built-in `critical` is applied without being in the file, and `unused` is in the file
  // without being applied. Both must survive.
  const file = { layout: layoutWith(['own', 'critical'], [bar('own')]), filters: [filter('own'), filter('unused')] };
  const text = writeLayoutFile(file);
  expect(text).toMatch(/^{\n {2}"vantrelLayout": 1,\n {2}"layout"/);
  expect(readLayoutFile(text)).toEqual({ ...file, unreadableFilters: 0 });
});

test('a filter with a built-in id gets a free one, and the layout goes on applying it', () => {
  const layout = layoutWith(['critical', 'late'], [bar('critical')]);
  // The obvious new id, `imported-critical`, is taken by the second filter of the same file, so
  // the first must get a longer one.
  const file = writeLayoutFile({ layout, filters: [filter('critical'), filter('imported-critical')] });
  const read = besideOwnFilters(readLayoutFile(file), []);
  const [{ id }, other] = read.filters;
  expect([id, other.id]).toEqual([expect.stringMatching(/^imported-critical./), 'imported-critical']);
  expect(read.layout).toEqual(layoutWith([id, 'late'], [bar(id)]));
});

test('a filter that has changed here or there stays beside the other one, however often the file is taken in', () => {
  const changed = { ...filter('crew'), match: 'any' as const };
  const file = { layout: layoutWith(['crew', 'same'], [bar('crew')]), filters: [filter('crew'), filter('same')] };
  const own = [changed, filter('same')];
  const first = besideOwnFilters(file, own);
  const [{ id }] = first.filters;
  expect(first).toEqual({
    layout: layoutWith([id, 'same'], [bar(id)]),
    filters: [{ ...filter('crew'), id, name: expect.not.stringMatching(/^Near critical$/) }],
  });
  // At the second import the renamed filter is found under the id it gets again, so nothing is
  // added and the layout still points to it.
  expect(besideOwnFilters(file, [...own, ...first.filters])).toEqual({ ...first, filters: [] });

  // Without its rule the imported filter does something else, so its id counts as taken and the
  // file's filter needs a third one.
  const editedSince = { ...first.filters[0], rules: changed.rules.slice(1) };
  const [another] = besideOwnFilters(file, [...own, editedSince]).filters;
  expect([another.rules, [id, 'crew'].includes(another.id)]).toEqual([filter('crew').rules, false]);
});

test('what would break a screen is left out', () => {
  const layout = {
    name: ' ',
    columns: [{ id: 'name' }, 7, { id: 'name', width: 99 }],
    zoom: 'x',
    bars: { custom: [bar('', 'url(//x)')] },
  };
  // One unreadable rule costs the whole filter. With the one that has no rules, two of three are
  // counted as unreadable.
  const halfReadable = { ...filter('y'), rules: [...filter('y').rules, { field: 'tf', op: 'between' }] };
  expect(readLayoutFile(JSON.stringify({ layout, filters: [{ id: 'x' }, halfReadable, filter('own')] }))).toEqual({
    layout: { ...classicLayout, columns: [{ id: 'name' }], bars: { ...classicLayout.bars, custom: [] } },
    filters: [filter('own')],
    unreadableFilters: 2,
  });
});

// The last text has columns with a length, but a string is not a list.
test.each(['null', '[]', '{"layout":{}}', '{"layout":{"columns":"code"}}'])('%s is no layout file', (text) => {
  expect(() => readLayoutFile(text)).toThrow('not a Vantrel layout file');
});

// Taking out the slash leaves the blanks on both sides of it. Of the Arabic name blanks alone
// remain, so the fallback is used.
test.each([
  ['Look-ahead / 2 weeks', 'Look-ahead  2 weeks.plf.json'],
  ['خطة العمل', 'layout.plf.json'],
])('the layout "%s" is written as "%s"', (name, expected) => {
  expect(layoutFileName({ ...classicLayout, name })).toBe(expected);
});
