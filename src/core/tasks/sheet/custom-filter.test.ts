/*
 * Runs custom filters over a small project of three tasks and checks which tasks pass, then how
 * texts of cells are read and which typed conditions are refused. The conditions take the same
 * path as rows on a sheet: a context is built from the schedule, rows from the context, and the
 * filter sees each row by the text and value of its cells. The expected results are task codes put
 * together, so "AB" means that A and B pass and C does not.
 */
import { expect, test } from 'vitest';
import { at, exampleAssignment, exampleProject } from '../../schedule/example-project.fixture';
import type { Schedule } from '../../schedule/schedule';
import { cellValueForFilter, conditionFault, filterValueOf, matchesCustomFilter } from './custom-filter';
import type { MspFilterRow, MspFilterTest } from './records';
import { buildSheetContext } from './sheet-context';
import { sheetOptions } from './sheet-options.fixture';
import { buildSheetRows } from './sheet-rows';

const crew = { id: 'r', code: 'r', name: 'Crew', type: 'labor', unit: 'h', pricePerUnit: 1 } as const;
/**
 * With days of 8 hours, A lasts 5 days, B 12 and C 1.5, which the conditions on durations rely on.
 * The currency ends with a space, so that what is left of "AED 1,000" after it is a plain amount.
 */
const project = exampleProject(
  {
    A: { name: 'Pour slab', hours: 40, start: at('2027-03-01 08:00'), userFields: { Due: '2026-05-06', Lot: '7' } },
    B: {
      name: 'Cure',
      hours: 96,
      critical: true,
      start: at('2027-03-02 13:00'),
      userFields: { Due: '2026-06-01', Share: '7000', Light: 'Red' },
    },
    C: { name: 'Strip', hours: 12, critical: true },
  },
  ['A FS C', 'B FS C'],
  {
    resources: [crew],
    assignments: [
      exampleAssignment('A', 'r', { remainingCost: 1234.5 }),
      exampleAssignment('B', 'r', { remainingCost: 999 }),
    ],
    udfDefs: [
      { name: 'Due', type: 'date' },
      { name: 'Share', type: 'number', formula: '[Original Duration] * 1000' },
      {
        name: 'Light',
        type: 'indicator',
        indicatorRule: { field: 'Original Duration', rules: [{ op: '>', value: 9, color: 'Red' }] },
      },
    ],
    projectSettings: { currency: 'AED ' },
  },
);

/**
 * The codes are sorted, so the order of rows on the sheet does not matter. A row without a task
 * would throw here, so the sheet options must not yield one.
 */
function passing(rows: MspFilterRow[], schedule: Schedule = project): string {
  const context = buildSheetContext(schedule);
  const passes = matchesCustomFilter({ name: 'x', rows }, context);
  const shown = buildSheetRows(context, sheetOptions).filter(passes);
  return shown
    .map(({ a }) => a!.code)
    .sort()
    .join('');
}

const condition = (field: string, test: MspFilterTest, value: string, value2?: string): MspFilterRow => ({
  join: 'and',
  field,
  test,
  value,
  ...(value2 !== undefined && { value2 }),
});

// Dates are compared by the day that the cell shows: B starts at 13:00 and still equals 2/3/2027,
// while A, at 08:00 on 1 March, is not after 01/03/27. "NA" is a text, which is neither above nor
// below a time. A currency in small letters is not cut off, so "aed 1,234.50" is found by the text
// of the cell. An unknown column lets every row pass.
test.each<[field: string, test: MspFilterTest, value: string, passing: string]>([
  ['start', 'gt', '01/03/27', 'B'],
  ['start', 'eq', '2/3/2027', 'B'],
  ['start', 'gt', 'NA', ''],
  ['duration', 'ge', '5 days', 'AB'],
  ['cost', 'gt', '1000', 'A'],
  ['cost', 'ge', 'AED 1,000', 'A'],
  ['cost', 'eq', 'aed 1,234.50', 'A'],
  ['name', 'not-contains', 'P', 'B'],
  ['critical', 'ne', 'yes', 'A'],
  // Codes are no numbers.
  ['pred', 'eq', '12', ''],
  ['pred', 'eq', '2,3', 'C'],
  ['outline', 'gt', '2', 'B'],
  ['udf:Due', 'lt', '2026-05-31', 'A'],
  ['udf:Due', 'gt', '31/05/26', 'B'],
  ['udf:Due', 'contains', '/06/26', 'B'],
  ['udf:Due', 'contains', '2026-05', 'A'],
  ['udf:Share', 'gt', '5000', 'B'],
  ['udf:Light', 'eq', 'red', 'B'],
  ['udf:Gone', 'eq', '', 'ABC'],
  ['gone', 'eq', 'x', 'ABC'],
])('%s %s %s', (field, test, value, expected) => {
  expect(passing([condition(field, test, value)])).toBe(expected);
});

// Read from left to right, the first filter would be (pour or long) and critical, and only B would
// pass. A passes by its name alone. The bounds of "within" belong to it: A has exactly 5 days.
test('"and" binds tighter than "or", and within has two bounds', () => {
  const long = condition('duration', 'gt', '10 days');
  const pour = condition('name', 'contains', 'pour');
  expect(passing([pour, { ...long, join: 'or' }, condition('critical', 'eq', 'Yes')])).toBe('AB');
  expect(passing([condition('duration', 'within', '1', '5')])).toBe('AC');
  expect(passing([])).toBe('ABC');
});

// No field is called Plot at first, so the condition falls back to Lot, where A holds 7. Once Plot
// is defined it is tested itself, and no task has a value there.
test('a condition on a renamed custom field holds where the field still has its former name', () => {
  const onLot = { ...condition('udf:Plot', 'eq', '7'), formerField: 'udf:Lot' };
  expect(passing([onLot])).toBe('A');
  expect(passing([onLot], { ...project, udfDefs: [{ name: 'Plot', type: 'text' }] })).toBe('');
});

test('the texts of cells are read as what they stand for', () => {
  const texts = [
    'Mon 06/05/24',
    '5 days',
    '16 hrs',
    '45%',
    '$1,234.50',
    '-0.71 days',
    '0.5 days?',
    '12,5 days',
    'NA',
    '3SS+2 days',
  ];
  // Units are dropped, not converted: "16 hrs" is 16, not 2 days. A text that has letters before
  // its figures, such as "3SS+2 days", stays a text in small letters.
  const values = [at('2024-05-06'), 5, 16, 45, 1234.5, -0.71, 0.5, 12.5, 'na', '3ss+2 days'];
  expect(texts.map(cellValueForFilter)).toEqual(values);
  // Typed days need no weekday, unlike those in cells. They have to be tried as dates first, or
  // "6/5/24" would lose its slashes and pass for a number.
  expect(['2024-05-06', '6/5/24', '06/05/2024'].map(filterValueOf)).toEqual(Array(3).fill(at('2024-05-06')));
});

// Null means that the condition can be used. "NA" is accepted for a date with "eq", since a cell
// may have none. A date is refused for a cost, although its digits alone would make a number.
// Tests for contained texts, columns of texts and unknown columns take any value.
test.each<[field: string, test: MspFilterTest, values: string[], fault: string | null]>([
  ['start', 'gt', ['01/03/27'], null],
  ['start', 'gt', ['31/04/27'], 'Start: "31/04/27" is not a date. Type it as dd/mm/yy.'],
  ['start', 'within', ['01/03/27'], 'Start needs a value to be compared with.'],
  ['deadline', 'eq', ['NA'], null],
  ['udf:Due', 'lt', ['soon'], 'Due: "soon" is not a date. Type it as dd/mm/yy.'],
  ['duration', 'within', ['5', '10 days'], null],
  ['duration', 'gt', ['2w'], 'Duration: "2w" is not a number. Type it as e.g. 1,200 or 10 days.'],
  ['cost', 'ge', ['AED 1,000'], null],
  ['cost', 'ge', ['01/03/27'], 'Total Cost: "01/03/27" is not a number. Type it as e.g. 1,200 or 10 days.'],
  ['start', 'contains', ['/27'], null],
  ['name', 'gt', [''], null],
  ['gone', 'gt', [''], null],
])('a condition is told to be in vain: %s %s %s', (field, test, [value, value2], fault) => {
  expect(conditionFault(condition(field, test, value, value2), project)).toBe(fault);
});
