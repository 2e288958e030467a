/*
 * Runs filters over small example schedules and compares the codes of the activities that pass.
 * The tables pair expected codes with one rule each, covering texts, dates, durations and user
 * fields whose stored text may not fit their type. A rule that cannot be read lets activities
 * pass, so such rows expect all codes; the last table checks that isReadableRule tells these rules
 * apart. The shown duration unit is shared state, which the test that changes it sets back.
 */
import { expect, test } from 'vitest';
import { at, exampleProject } from '../schedule/example-project.fixture';
import type { Schedule } from '../schedule/schedule';
import { columnContext } from './column-context';
import { columnsById } from './columns';
import { applyDisplayPrefs, defaultDisplayPrefs } from './display';
import { type ActivityFilter, builtInFilters, type FilterRule, isReadableRule, matchesFilter } from './filters';

/**
 * Gives the codes in schedule order, joined by blanks. The defaults stand before the spread, so a
 * filter given whole keeps its own match, while bare rules must all hold.
 */
function passing(schedule: Schedule, filter: Pick<ActivityFilter, 'rules'> & Partial<ActivityFilter>): string {
  const whole: ActivityFilter = { id: '', name: '', match: 'all', ...filter };
  const isPassing = (activity: Schedule['activities'][number]) =>
    matchesFilter(whole, activity, columnsById(schedule), columnContext(schedule));
  return schedule.activities
    .filter(isPassing)
    .map(({ code }) => code)
    .join(' ');
}

const builtIn = (id: string) => builtInFilters.find((filter) => filter.id === id)!;

test('the lookahead counts in days from the data date', () => {
  const activities = {
    now: { start: at('2026-03-09 08:00'), finish: at('2026-03-10 17:00') },
    last: { start: at('2026-03-23 17:00'), finish: at('2026-03-30 17:00') },
    after: { start: at('2026-03-24 08:00'), finish: at('2026-03-30 17:00') },
    done: { status: 'complete', start: at('2026-03-09 08:00'), finish: at('2026-03-10 17:00') },
  } as const;
  // DD+14 falls on 23 March. Both sides are cut to the start of their day, so "last", starting at
  // 17:00 that day, still passes, and "after" on the 24th does not.
  expect(passing(exampleProject(activities), builtIn('lookahead2'))).toBe('now last');
  // Without a data date, DD+14 and DD cannot be read and those two rules hold for all. "done"
  // stays out because the rule on its status needs no date.
  expect(passing(exampleProject(activities, [], { dataDate: null }), builtIn('lookahead2'))).toBe('now last after');
});

test('filters compare what the columns show', () => {
  // B's float of -0.3 hours is negative, yet does not pass "less than 0": the rule sees the figure
  // of the column, not the stored hours. A's -0.8 hours does pass.
  const schedule = exampleProject({ A: { totalFloatHours: -0.8 }, B: { totalFloatHours: -0.3 }, C: {} }, ['A FS B']);
  expect(passing(schedule, builtIn('negFloat'))).toBe('A');
  expect(passing(schedule, builtIn('noPred'))).toBe('A C');
});

test.each<[string, FilterRule]>([
  ['A', { field: 'name', op: 'contains', value: 'CONCRETE' }],
  ['B', { field: 'name', op: 'notContains', value: 'concrete' }],
  ['A', { field: 'od', op: 'gt', value: '1,000' }],
  ['B', { field: 'start', op: 'ne', value: '31-Mar-26' }],
  ['A', { field: 'start', op: 'eq', value: '2026-03-31' }],
  ['B', { field: 'od', op: 'lt', value: '7,5' }],
  // What cannot be compared hides nothing.
  ['A B', { field: 'od', op: 'lt', value: '7.5.1' }],
  ['A B', { field: 'start', op: 'lt', value: '31/03/2026' }],
  ['A B', { field: 'user:gone', op: 'eq', value: 'x' }],
])('%s pass %j', (codes, rule) => {
  // A's 8008 hours are 1001 days of 8 hours, just above "1,000". Its start at 13:00 still equals
  // the typed 2026-03-31, as the time of day is dropped from both.
  const schedule = exampleProject({
    A: { name: 'Pour concrete', hours: 8008, start: at('2026-03-31 13:00') },
    B: { name: 'Paint' },
  });
  expect(passing(schedule, { rules: [rule] })).toBe(codes);
});

test.each<[string, FilterRule]>([
  ['ten', { field: 'user:Quantity', op: 'eq', value: '10.0' }],
  ['much', { field: 'user:Quantity', op: 'gt', value: '10' }],
  ['ten much', { field: 'user:Quantity', op: 'ge', value: '9' }],
  ['word', { field: 'user:Quantity', op: 'eq', value: 'Some' }],
  ['ten word none', { field: 'user:Quantity', op: 'ne', value: '1200' }],
  ['none', { field: 'user:Quantity', op: 'empty' }],
  ['ten much word none', { field: 'user:Quantity', op: 'lt', value: '1O' }],
  ['much', { field: 'user:Price', op: 'ge', value: '€ 2k' }],
  ['ten', { field: 'user:Due', op: 'eq', value: '05-Mar-26' }],
  ['much', { field: 'user:Due', op: 'gt', value: 'DD' }],
  // Rules from when such fields held texts.
  ['much', { field: 'user:Quantity', op: 'contains', value: '1,2' }],
  ['ten', { field: 'user:Due', op: 'startsWith', value: '2026-03' }],
])('%s pass %j', (codes, rule) => {
  // The stored texts are uneven on purpose: "1,200" and "$2,000" must be read as figures, "some"
  // is no figure, and "none" has no fields at all. So "10" passes "ge 9", which it would fail as
  // text, and "some" passes "ne 1200" but no comparison of size. "1O" ends in a letter: it has a
  // digit, so it is not taken for a word either, and the rule hides nothing.
  const schedule = exampleProject(
    {
      ten: { userFields: { Quantity: '10', Due: '2026-03-05', Price: '1999.5' } },
      much: { userFields: { Quantity: '1,200', Due: '2026-04-05', Price: '$2,000' } },
      word: { userFields: { Quantity: 'some' } },
      none: {},
    },
    [],
    {
      dataDate: at('2026-03-09'),
      udfDefs: [
        { name: 'Quantity', type: 'number' },
        { name: 'Due', type: 'date' },
        { name: 'Price', type: 'cost' },
      ],
    },
  );
  expect(passing(schedule, { rules: [rule] })).toBe(codes);
});

test('a duration is compared in the unit of its rule, whatever is shown', () => {
  // At 8 hours a day, A has 10 days of float and B 60. Up to 50 days lets A pass; up to 50 hours
  // lets neither pass, since 80 and 480 are both above it.
  const schedule = exampleProject({ A: { totalFloatHours: 80 }, B: { totalFloatHours: 480 } });
  const rule: FilterRule = { field: 'tf', op: 'le', value: '50' };
  for (const durationUnit of ['d', 'h'] as const) {
    applyDisplayPrefs({ durationUnit });
    expect(passing(schedule, { rules: [{ ...rule, unit: 'd' }] })).toBe('A');
    expect(passing(schedule, { rules: [{ ...rule, unit: 'h' }] })).toBe('');
  }
  // The display settings are shared by the whole module, so tests further down would otherwise
  // count in hours.
  applyDisplayPrefs(defaultDisplayPrefs);
});

// With match "any", asking whether some rule holds would give false for an empty list;
// matchesFilter therefore answers before it looks at the rules.
test('a filter without rules lets everything pass, also when one rule would be enough', () => {
  expect(passing(exampleProject({ A: {} }), { rules: [], match: 'any' })).toBe('A');
});

// An operator that takes no value is readable even with an empty one, as for critical. One that
// takes a value needs it filled in and fit for its column: "50 %" loses its sign and reads as 50,
// while "5d" is no figure.
test.each<[boolean, FilterRule, dataDate?: number | null]>([
  [true, { field: 'tf', op: 'lt', value: '0' }],
  [false, { field: 'tf', op: 'lt', value: '5d' }],
  [true, { field: 'pct', op: 'ge', value: '50 %' }],
  [false, { field: 'name', op: 'contains', value: '' }],
  [false, { field: 'status', op: 'eq' }],
  [true, { field: 'preds', op: 'empty' }],
  [true, { field: 'critical', op: 'isFalse', value: '' }],
  [true, { field: 'start', op: 'le', value: 'DD+14' }],
  [false, { field: 'start', op: 'le', value: 'DD+14' }, null],
  [false, { field: 'start', op: 'le', value: '31/03/2026' }],
  [false, { field: 'user:gone', op: 'notEmpty' }],
])('readable is %s of %j', (isReadable, rule, dataDate = at('2026-03-09')) => {
  // The default date replaces undefined alone, so the row that gives null really tests DD+14
  // without a data date.
  expect(isReadableRule(rule, columnsById(exampleProject({})).get(rule.field), dataDate)).toBe(isReadable);
});
