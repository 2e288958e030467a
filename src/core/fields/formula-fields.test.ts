/*
 * Checks the messages for faulty user field formulas and the suggestions for half-typed ones. The
 * project holds Quantity, once called Volume, and Double, whose formula needs a field Crew that
 * the first test adds. That makes circles possible through other formulas and through former
 * names.
 */
import { expect, test } from 'vitest';
import { exampleProject } from '../schedule/example-project.fixture';
import type { UdfDefinition } from '../schedule/schedule';
import { formulaCompletions, formulaFault } from './formula-fields';

const project = exampleProject({ A: { userFields: { Lot: '12' } } }, [], {
  udfDefs: [
    { name: 'Quantity', type: 'number', formerNames: ['Volume'] },
    { name: 'Double', type: 'number', formula: '[Quantity] + [Crew]' },
  ],
});

test.each([
  ['[total float] * 2', null],
  ['max([Start], [Schedule % Complete])', null],
  ['[Quantity] / [lot]', null],
  ['[volume]', null],
  ['[Quantities]', 'Unknown field [Quantities] at position 1'],
  ['max(1, 2', 'Missing ) at position 9'],
  ['1 + [crew]', '[Crew] would need its own result'],
  ['[Double]', '[Crew] would need its own result'],
  ['[Gang]', '[Crew] would need its own result'],
])('what is wrong with "%s" as the formula of Crew: %s', (formula, fault) => {
  // Crew joins the project before the check, so [Double] leads back to it through "[Quantity] +
  // [Crew]", and [Gang] does so as its former name.
  const crew: UdfDefinition = { name: 'Crew', formerNames: ['Gang'], type: 'number', formula };
  expect(formulaFault(crew, { ...project, udfDefs: [...project.udfDefs!, crew] })).toBe(fault);
});

test('columns are suggested where a formula can go on with one', () => {
  const suggested = (typed: string) => formulaCompletions(typed, project);
  expect(suggested('max(1, [total f')).toEqual(['max(1, [Total Float]']);
  expect(suggested('2 * ')).toEqual(expect.arrayContaining(['2 * [Budgeted Total Cost]', '2 * [Quantity]']));
  // After a finished number or a closed bracket an operator has to come first, so nothing is
  // suggested.
  expect([suggested('2'), suggested('[Total Float]')]).toEqual([[], []]);
});
