import { expect, test } from 'vitest';
import { formulaCompletions, formulaFault } from './formula-fields';

test.each([
  ['[total float] * 2', null],
  ['max([Start], [Schedule % Complete])', null],
  ['[Activity Name]', 'Unknown field [Activity Name] at position 1'],
  ['max(1, 2', 'Missing ) at position 9'],
])('what is wrong with "%s": %s', (formula, fault) => expect(formulaFault(formula)).toBe(fault));

test('columns are suggested where a formula can go on with one', () => {
  expect(formulaCompletions('max(1, [total f')).toEqual(['max(1, [Total Float]']);
  expect(formulaCompletions('2 * ')).toContain('2 * [Budgeted Total Cost]');
  expect([formulaCompletions('2'), formulaCompletions('[Total Float]')]).toEqual([[], []]);
});
