/*
 * Checks how days are cut into financial periods, which existing periods give way to new ones, and
 * which period performance counts for. The tests build periods on an empty project through
 * `divided`, and most compare them as text from `described`. A period's finish is the moment after
 * its last day, so `described` goes back one millisecond to show that day.
 */
import { expect, test } from 'vitest';
import { formatDay } from '../../basics/dates';
import { type FinancialPeriodKind, periodsWithPerformance } from '../cost/financial-periods';
import { at, exampleProject } from '../schedule/example-project.fixture';
import type { Schedule } from '../schedule/schedule';
import { addNextMonth, divideIntoPeriods } from './financial-periods';

const empty = exampleProject({});
const divided = (schedule: Schedule, first: string, last: string, kind: FinancialPeriodKind = 'month') =>
  divideIntoPeriods(schedule, at(first), at(last), kind);
/** "Jan-25 15-Jan-25 31-Jan-25" */
const described = ({ financialPeriods = [] }: Schedule) =>
  financialPeriods.map(({ name, start, finish }) => `${name} ${formatDay(start)} ${formatDay(finish - 1)}`);

test.each<[first: string, last: string, kind: FinancialPeriodKind, periods: string[]]>([
  ['2025-01-15', '2025-02-28', 'month', ['Jan-25 15-Jan-25 31-Jan-25', 'Feb-25 01-Feb-25 28-Feb-25']],
  // The last day counts, and brings its whole month.
  ['2025-01-15', '2025-02-01', 'month', ['Jan-25 15-Jan-25 31-Jan-25', 'Feb-25 01-Feb-25 28-Feb-25']],
  ['2025-01-01', '2025-01-12', 'week', ['W/E 05-Jan-25 01-Jan-25 05-Jan-25', 'W/E 12-Jan-25 06-Jan-25 12-Jan-25']],
  ['2025-02-01', '2025-02-02', 'quarter', ['Q1-2025 01-Feb-25 31-Mar-25']],
])('from %s to %s by %s', (first, last, kind, periods) => {
  expect(described(divided(empty, first, last, kind))).toEqual(periods);
});

test('new periods take the place of those that they overlap, not of those that they touch', () => {
  const months = divided(empty, '2025-01-01', '2025-04-30');
  // The quarter starts on 10 February, yet February goes as a whole, which leaves 1 to 9 February
  // in no period. April stays because it starts exactly where the quarter finishes. New periods
  // are appended, not sorted in.
  expect(described(divided(months, '2025-02-10', '2025-03-31', 'quarter'))).toEqual([
    'Jan-25 01-Jan-25 31-Jan-25',
    'Apr-25 01-Apr-25 30-Apr-25',
    'Q1-2025 10-Feb-25 31-Mar-25',
  ]);
});

test('the next month follows the latest period, and the first one begins on the given day', () => {
  const first = addNextMonth(empty, at('2025-05-15 08:00')).schedule;
  expect(described(first)).toEqual(['May-25 15-May-25 31-May-25']);
  const earlier = divided(first, '2025-01-01', '2025-01-31');
  // January now stands behind May in the list, so taking the last entry unsorted would give
  // February. The given day of 0 plays no part once there is a period.
  expect(described(addNextMonth(earlier, 0).schedule).at(-1)).toBe('Jun-25 01-Jun-25 30-Jun-25');
});

test('performance belongs to the period that its date lies in, or closes', () => {
  const { financialPeriods: months = [] } = divided(empty, '2025-01-01', '2025-04-30');
  const stored = ['2025-03-31 17:00', '2025-02-01'].map((date, place) => ({
    id: `${place}`,
    name: '',
    date: at(date),
    actuals: {},
  }));
  const names = months.filter(({ id }) => periodsWithPerformance(months, stored).has(id)).map(({ name }) => name);
  // Midnight on 1 February is the very moment at which January finishes, so it closes January and
  // leaves February without performance.
  expect(names).toEqual(['Jan-25', 'Mar-25']);
});
