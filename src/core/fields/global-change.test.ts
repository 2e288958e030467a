/*
 * Runs global changes and fill-down on small example projects and compares what comes back: the
 * schedule, the list of changes, and the actions or activities that were left out. A spec is built
 * from bare lists of actions and rules, and its stepped run is driven to the end in one go. Where
 * nothing may change, several tests ask for the very same schedule object, so a needless copy
 * fails them too.
 */
import { expect, test } from 'vitest';
import { resultOf } from '../../basics/steps';
import type { Activity } from '../schedule/activity';
import { at, exampleProject } from '../schedule/example-project.fixture';
import type { Schedule } from '../schedule/schedule';
import type { FilterRule } from './filters';
import {
  applyGlobalChangeInSteps,
  fillDownValues,
  type GlobalChangeAction,
  hasReadableCondition,
} from './global-change';

/**
 * Without rules the condition holds for every activity, so the first list applies to the whole
 * project and the second one stays idle.
 */
function changed(
  schedule: Schedule,
  then: GlobalChangeAction[],
  rules: FilterRule[] = [],
  otherwise: GlobalChangeAction[] = [],
) {
  const when = { id: 'w', name: '', match: 'all' as const, rules };
  return resultOf(applyGlobalChangeInSteps(schedule, { id: 'gc', name: '', when, then, else: otherwise }));
}

const first = ({ schedule }: { schedule: Schedule }): Activity => schedule.activities[0];

test('durations change by what is stored, not by what is shown', () => {
  // Ten hours are 1.25 days of eight hours. Adding 1 gives 2.25 days, which is 18 hours; a figure
  // rounded for display would lead elsewhere.
  const schedule = exampleProject({ A: { hours: 10 } });
  expect(first(changed(schedule, [{ field: 'od', op: 'add', value: '1' }])).originalDurationHours).toBe(18);
  // Division by zero gives back the current value instead of an infinite duration.
  expect(first(changed(schedule, [{ field: 'od', op: 'divide', value: '0' }])).originalDurationHours).toBe(10);
  expect(first(changed(schedule, [{ field: 'od', op: 'set', value: '' }])).originalDurationHours).toBeNull();
});

test('a number that is set is rounded to three decimals', () => {
  const schedule = exampleProject({ A: { status: 'in-progress' } });
  const set = (field: string) => first(changed(schedule, [{ field, op: 'set', value: '1.23456' }]));
  // The typed 1.23456 is rounded in the unit shown, to 1.235. For the duration that is days, so
  // 1.235 × 8 gives 9.88 hours.
  expect([set('pct').percentComplete, set('od').originalDurationHours]).toEqual([1.235, 9.88]);
});

test('only an empty value clears a date; an unreadable one is reported', () => {
  const started = { status: 'in-progress', percentComplete: 40, actualStart: at('2026-03-09 08:00') } as const;
  const schedule = exampleProject({ A: started });
  // No calendar has a month 31, so the action has no operand and is skipped for all activities,
  // instead of clearing the date as an empty value does.
  const unread = changed(schedule, [{ field: 'actualStart', op: 'set', value: '31/31/2026' }]);
  expect(unread.schedule).toBe(schedule);
  expect(unread.unreadable).toEqual(['Actual Start: 31/31/2026']);
  expect(first(changed(schedule, [{ field: 'actualStart', op: 'set', value: '' }])).status).toBe('not-started');
  // Dates move by calendar days: two days before Monday 9 March is Saturday the 7th, and the date
  // is not pushed to a working day.
  const moved = changed(schedule, [{ field: 'actualStart', op: 'subtract', value: '2' }]);
  expect(first(moved).actualStart).toBe(at('2026-03-07 08:00'));
});

// Seven days later, the new start of 9 March lies past the old finish of 3 March; seven days
// earlier, the new finish of 24 February lies before the old start of 2 March. Whichever action
// cannot go first has to wait for the other.
test.each([
  ['later', 'add', at('2026-03-09 08:00')],
  ['earlier', 'subtract', at('2026-02-23 08:00')],
] as const)('what was done moves %s by both its dates', (_, op, movedStart) => {
  const [start, finish] = [at('2026-03-02 08:00'), at('2026-03-03 17:00')];
  const done = { status: 'complete', actualStart: start, actualFinish: finish, start, finish } as const;
  for (const fields of [
    ['actualStart', 'actualFinish'],
    ['actualFinish', 'actualStart'],
  ]) {
    const moved = changed(
      exampleProject({ A: done }),
      fields.map((field) => ({ field, op, value: '7' })),
    );
    // Two entries mean that each date was moved once. If the start took the finish along and the
    // finish were then moved as well, it would end up 14 days away.
    expect(moved.changes).toHaveLength(2);
    const movedFinish = movedStart + finish - start;
    expect(first(moved)).toMatchObject({ start: movedStart, actualStart: movedStart, finish: movedFinish });
  }
});

test('a day that is set begins or ends at working hours, and is reported as it is shown', () => {
  const set = (value: string): GlobalChangeAction => ({ field: 'expectedFinish', op: 'set', value });
  // A day without a clock time goes through the column's own choice of hour, here 17:00 as the end
  // of work. A typed time, such as 12:00 below, is kept.
  const { schedule, changes } = changed(exampleProject({ A: {} }), [set('2026-03-31')]);
  expect(first({ schedule }).expectedFinish).toBe(at('2026-03-31 17:00'));
  expect(changes).toMatchObject([{ before: '', after: '31-Mar-26' }]);
  expect(first(changed(schedule, [set('2026-04-01T12:00')])).expectedFinish).toBe(at('2026-04-01 12:00'));
});

test('what an activity cannot take is told', () => {
  const later: GlobalChangeAction = { field: 'start', op: 'add', value: '7' };
  const start = at('2026-03-09 08:00');
  // The level of effort has a start column that can be read but gives no patch. As a date, the
  // action is tried a second time after the others, yet the refusal is told once.
  const { schedule, refused } = changed(exampleProject({ A: { start }, B: { start, type: 'loe' } }), [later]);
  expect(schedule.activities.map((activity) => activity.start)).toEqual([at('2026-03-16 08:00'), start]);
  expect(refused).toEqual(['B, Start']);
});

test('a choice is replaced by another one, in whatever case it is typed; any other text is reported', () => {
  const schedule = exampleProject({ A: { pctType: 'physical' } });
  // Even append replaces the value here, because a choice cannot be lengthened. The text has to
  // match an option, or the action counts as unreadable.
  const typed = (value: string) => changed(schedule, [{ field: 'pctType', op: 'append', value }]);
  expect(first(typed('units')).pctType).toBe('units');
  expect(typed('Percentage')).toMatchObject({ schedule, unreadable: ['Percent Complete Type: Percentage'] });
});

test('user fields are calculated by their type: what is empty stays so, and what is no figure is told', () => {
  const userFields = { Quantity: '2279', Due: '2026-03-05' };
  const schedule = exampleProject({ A: { userFields }, B: { userFields: { Quantity: 'ten' } }, C: {} }, [], {
    udfDefs: [
      { name: 'Quantity', type: 'number' },
      { name: 'Due', type: 'date' },
    ],
  });
  // The comma in "1,1" is a decimal one: 2279 × 1.1 is 2506.9, rounded to six decimals to drop
  // floating-point noise. B's "ten" cannot be multiplied and is refused, while its missing date
  // stays empty without a report.
  const result = changed(schedule, [
    { field: 'user:Quantity', op: 'multiply', value: '1,1' },
    { field: 'user:Due', op: 'add', value: '30' },
  ]);
  expect(result.schedule.activities.map((activity) => activity.userFields)).toEqual([
    { Quantity: '2506.9', Due: '2026-04-04' },
    { Quantity: 'ten' },
    undefined,
  ]);
  expect(result.refused).toEqual(['B, Quantity']);
  const set = (value: string) => changed(schedule, [{ field: 'user:Quantity', op: 'set', value }]);
  // A plain number that is set keeps all its decimals; three decimals would turn 0.00025 into 0.
  expect(first(set('0.00025')).userFields).toMatchObject({ Quantity: '0.00025' });
  expect(set('ten')).toMatchObject({ schedule, unreadable: ['Quantity: ten'] });
  // The text "ten" in a number field is not spread to the next activity.
  expect(fillDownValues(schedule, ['id-B', 'id-C'], 'user:Quantity')).toEqual({ schedule, changed: 0 });
});

// The operator has to suit the type of the column, not the look of the value: Lot has no defined
// type and counts as text, so its "7" is not added to. The sign is put before the value in the
// report to show what did not fit.
test.each([
  ['name', 'multiply', 'Activity Name: × 2'],
  ['user:Lot', 'add', 'Lot: + 2'],
  ['pctType', 'divide', 'Percent Complete Type: ÷ 2'],
  ['expectedFinish', 'multiply', 'Expected Finish: × 2'],
  ['od', 'append', 'Original Duration: append 2'],
] as const)('%s cannot take "%s", and keeps what it has', (field, op, unreadable) => {
  const schedule = exampleProject({ A: { userFields: { Lot: '7' }, expectedFinish: at('2026-03-31 17:00') } });
  expect(changed(schedule, [{ field, op, value: '2' }])).toMatchObject({ schedule, unreadable: [unreadable] });
});

test('only what changes is listed: no value that stays as it was, and no duration for a milestone', () => {
  const schedule = exampleProject({ A: {}, B: { type: 'milestone', hours: 0 } });
  const { changes } = changed(schedule, [
    { field: 'name', op: 'append', value: '' },
    { field: 'od', op: 'add', value: '1' },
  ]);
  expect(changes).toMatchObject([{ code: 'A', field: 'od' }]);
});

test('an activity that becomes a milestone takes no time', () => {
  // The choice is typed by its label and stored by its key, and the duration drops to zero in the
  // same patch.
  const milestone = changed(exampleProject({ A: {} }), [{ field: 'type', op: 'set', value: 'Finish Milestone' }]);
  expect(first(milestone)).toMatchObject({ type: 'finish-milestone', originalDurationHours: 0 });
});

test('the condition decides between two lists of changes, and each value is listed', () => {
  const schedule = exampleProject({ A: {}, B: { hours: 80 } });
  // A takes 5 days, which is not more than 5, so it gets the second list; B takes 10 days and gets
  // the first. A cannot become "B" while B has that ID, so the next action still finds "A" and
  // makes it "XA".
  const { changes } = changed(
    schedule,
    [{ field: 'name', op: 'append', value: ' (long)' }],
    [{ field: 'od', op: 'gt', value: '5' }],
    [
      { field: 'code', op: 'set', value: 'B' },
      { field: 'code', op: 'prepend', value: 'X' },
    ],
  );
  expect(changes).toEqual([
    { activityId: 'id-A', code: 'A', field: 'code', label: 'Activity ID', before: 'A', after: 'XA' },
    {
      activityId: 'id-B',
      code: 'B',
      field: 'name',
      label: 'Activity Name',
      before: 'Activity B',
      after: 'Activity B (long)',
    },
  ]);
});

test.each([
  ['a number with a unit', { field: 'tf', op: 'lt', value: '5d' }, false],
  ['no value', { field: 'name', op: 'contains', value: '' }, false],
  ['a column that the project lacks', { field: 'code:Zone', op: 'notEmpty' }, false],
  ['a number', { field: 'tf', op: 'lt', value: '5' }, true],
  ['an operator without a value', { field: 'critical', op: 'isTrue' }, true],
] as const)('a condition with %s', (_, rule, isReadable) => {
  // The first rule can be read and any match would do, so a false result shows that one unreadable
  // rule is enough to spoil the condition.
  const when = { id: 'w', name: '', match: 'any' as const, rules: [{ field: 'preds', op: 'empty' as const }, rule] };
  // biome-ignore lint/suspicious/noThenProperty: a list of changes is never awaited
  expect(hasReadableCondition(exampleProject({}), { id: 'gc', name: '', when, then: [] })).toBe(isReadable);
});

test('filling down copies the exact value, but never an Activity ID', () => {
  const schedule = exampleProject({ A: { hours: 10.4 }, B: {}, C: {} });
  const ids = ['id-A', 'id-B'];
  const filled = fillDownValues(schedule, ids, 'od');
  // The count is 1 because the first activity is the source, not a target.
  expect([filled.changed, filled.schedule.activities[1].originalDurationHours]).toEqual([1, 10.4]);
  expect(fillDownValues(schedule, ids, 'code')).toEqual({ schedule, changed: 0 });
  expect(fillDownValues(schedule, ids, 'critical').schedule).toBe(schedule);
  // Equal values, and dates empty in both activities, must leave the schedule object itself in
  // place.
  const alike = exampleProject({ A: { codes: { Zone: 'E' } }, B: { codes: { Zone: 'E' } } });
  for (const column of ['code:Zone', 'expectedFinish']) {
    expect(fillDownValues(alike, ids, column).schedule).toBe(alike);
  }
});
