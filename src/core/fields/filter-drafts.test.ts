/*
 * Checks how filter rules are started, offered operators, tidied and put into words. Columns are
 * looked up without a project, so a field such as user:gone has none and gets the operators of a
 * text. What finishing a draft keeps is read back through describeFilter.
 */
import { expect, test } from 'vitest';
import { columnsFor } from './columns';
import { describeFilter, finishedFilter, newFilter, operatorsOf, ruleOn } from './filter-drafts';
import { builtInFilters, type FilterRule } from './filters';

const column = (field: string) => columnsFor(null).find(({ id }) => id === field);

test.each([
  ['tf', 'eq ne lt le gt ge empty notEmpty'],
  ['pct', 'eq ne lt le gt ge'],
  ['status', 'eq ne contains empty notEmpty'],
  ['critical', 'isTrue isFalse'],
  ['user:gone', 'eq ne contains notContains startsWith empty notEmpty'],
])('a rule on %s starts with the first of %s', (field, operators) => {
  const rule = ruleOn(field, column(field));
  expect(operatorsOf(rule, column(field)).join(' ')).toBe(operators);
  // toMatchObject leaves room for the unit that ruleOn adds to a column with inUnit.
  expect(rule).toMatchObject({ field, op: operators.split(' ')[0], value: '' });
});

test('a rule on a column that the project lacks still shows its own operator', () => {
  expect(operatorsOf({ field: 'user:Weight', op: 'gt', value: '3' }, undefined)).toContain('gt');
});

test('a filter is kept when it has a name and a rule, without values that no longer count', () => {
  const rules: FilterRule[] = [
    { field: 'name', op: 'contains', value: 'slab' },
    { field: 'notes', op: 'empty', value: 'typed before' },
  ];
  // newFilter brings a rule along, so the blank name alone, trimmed to nothing, makes this draft
  // unfinished.
  expect(finishedFilter({ ...newFilter(), name: '  ' })).toBeNull();
  expect(finishedFilter({ ...newFilter(), name: 'Slabs', rules: [] })).toBeNull();
  const kept = finishedFilter({ ...newFilter(), name: 'Slabs', rules })!;
  // Had the value stayed, the text would end in "notes is empty typed before".
  expect(describeFilter(kept)).toBe('name contains slab and notes is empty');
});

test('rules of which one is enough are joined by "or"', () => {
  const milestones = builtInFilters.find(({ id }) => id === 'milestones')!;
  expect(describeFilter(milestones)).toBe('type equals Start Milestone or type equals Finish Milestone');
});
