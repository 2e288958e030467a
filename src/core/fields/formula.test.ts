/*
 * Compiles formulas against two made-up fields and checks results, error messages and indicator
 * colours. The schedule merely supplies an activity and a context to call with, as the fields
 * ignore both. A missing value or a division by zero must come out as null, not as an error.
 */
import { expect, test } from 'vitest';
import { exampleProject } from '../schedule/example-project.fixture';
import { columnContext } from './column-context';
import { compileFormula, type FieldLookup, indicatorOf } from './formula';

const schedule = exampleProject({ A: {} });
const fields: Record<string, number | null> = { cost: 200, blank: null };
/**
 * Object.hasOwn keeps inherited names out; a plain lookup would find "constructor" on the object
 * and take it for a field.
 */
const lookup: FieldLookup = (label) => (Object.hasOwn(fields, label) ? () => fields[label] : null);
const evaluate = (formula: string) => compileFormula(formula, lookup)(schedule.activities[0], columnContext(schedule));

// Halves round upwards: 2.5 gives 3 and -2.5 gives -2, together 1. Operators of one rank go from
// left to right, so −6 ÷ 2 × 5 − 1 is -3 × 5 − 1, or -16.
test.each([
  ['[cost] * 1.1', 220.00000000000003],
  ['-2 * 3', -6],
  ['2 - -3', 5],
  ['−6 ÷ 2 × 5 − 1', -16],
  ['10 - 2 - 3 * 2', 2],
  ['(1 + 2) * .5', 1.5],
  ['round([ cost ] / 3, 1)', 66.7],
  ['round(2.5) + round(-2.5)', 1],
  ['MAX(1, 2) + min(3, 4) + abs(-5)', 10],
  ['[cost] / 0', null],
  ['[blank] + 1', null],
  ['max([blank], 1)', null],
])('%s', (formula, value) => expect(evaluate(formula)).toBe(value));

// Positions count from 1, and a mistake at the end lies one past the last character: "(1 + 2" has
// six, so the bracket is missing at 7.
test.each([
  ['', 'Empty formula'],
  ['(1 + 2', 'Missing ) at position 7'],
  ['1 +', 'Formula ends early at position 4'],
  ['1 2', 'Unexpected "2" at position 3'],
  ['1.', 'Unexpected "." at position 2'],
  ['foo(1)', 'Unexpected "f" at position 1'],
  ['max 1', 'Expected ( after max at position 5'],
  ['1 + [cost', 'Missing ] at position 5'],
  ['[Nope] + 1', 'Unknown field [Nope] at position 1'],
  ['[constructor]', 'Unknown field [constructor] at position 1'],
])('%s fails: %s', (formula, message) => expect(() => evaluate(formula)).toThrow(new Error(message)));

test('an indicator takes the colour of the first rule that holds', () => {
  const rules = [
    { op: '<', value: 0, color: 'Red' },
    { op: '<', value: 40, color: 'Yellow' },
  ] as const;
  const colorOf = (float: number | null) =>
    indicatorOf({ field: 'Total Float', rules: [...rules], otherwise: 'Green' }, () => () => float)(
      schedule.activities[0],
      columnContext(schedule),
    );
  // -8 is below both limits and takes the earlier colour. 40 is not below 40 and falls to the
  // otherwise colour, while null gets none.
  expect([-8, 0, 40, null].map(colorOf)).toEqual(['Red', 'Yellow', 'Green', '']);
});
