/*
 * Reads and types into the columns of small example projects and checks what comes out. Reading
 * goes from a schedule through `columnsById` to `cellText`; typing goes through the column's
 * `set`, whose patch is laid over the activity, so that the checks see the fields that result. One
 * group of cases also runs the scheduler over the changed activity. The display preferences are
 * shared by the whole module, so tests change them in place and they are put back after each one.
 */
import { afterEach, expect, test } from 'vitest';
import { withPatch } from '../edits/change-activities';
import { scheduleProject } from '../engine/schedule-project';
import type { Activity } from '../schedule/activity';
import { at, exampleAssignment, exampleProject, exampleResource } from '../schedule/example-project.fixture';
import type { Schedule } from '../schedule/schedule';
import { cellText } from './column';
import { columnContext } from './column-context';
import { columnsById, columnsFor } from './columns';
import { applyDisplayPrefs, defaultDisplayPrefs, formatDate, formatMoney } from './display';

// `applyDisplayPrefs` merges a change into the settings in force, so only a full record of
// defaults undoes everything. Without this, hours or a currency set in one test would show up in
// the texts of the next.
afterEach(() => applyDisplayPrefs(defaultDisplayPrefs));

/** What a column of a schedule's first activity shows. */
function shown(schedule: Schedule, column: string, index = 0): string {
  // The index follows the order in which the project lists its activities, so 1 is B in a project
  // of A and B.
  return cellText(columnsById(schedule).get(column)!, schedule.activities[index], columnContext(schedule));
}

/** The fields of an activity after a value was typed into a column; null when it was refused. */
function typed(fields: Partial<Activity>, column: string, value: unknown): Activity | null {
  const schedule = exampleProject({ A: fields });
  // The setter is called without a check that there is one: a read-only column makes the test
  // throw, so a null from here means that the setter itself refused the value.
  const patch = columnsById(schedule).get(column)!.set!(schedule.activities[0], value, columnContext(schedule));
  return patch && withPatch(schedule.activities[0], patch);
}

test('there are 61 columns, and more for the codes and fields of a project', () => {
  expect(columnsFor(null)).toHaveLength(61);
  // Ids have to be unique because `columnsById` puts the columns into a map, where the later of
  // two with the same id would hide the earlier.
  expect(new Set(columnsFor(null).map(({ id }) => id)).size).toBe(61);
  const schedule = exampleProject(
    { A: { codes: { zone: 'East', constructor: 'Smith' }, userFields: { Crane: '2' } } },
    [],
    {
      codeTypes: [{ name: 'Zone', values: [] }],
    },
  );
  // Names that are only defined are joined with those in use and sorted by character code, so
  // "Zone" comes before "constructor" and "zone". Codes stay ahead of user fields.
  expect(
    columnsFor(schedule)
      .slice(61)
      .map(({ id }) => id),
  ).toEqual(['code:Zone', 'code:constructor', 'code:zone', 'user:Crane']);
  // "constructor" is a name that plain objects inherit, so it shows whether texts are looked up
  // properly by key. "Zone" is defined, but the activity uses "zone"; names differ by case, so its
  // cell is empty.
  expect([shown(schedule, 'code:constructor'), shown(schedule, 'code:Zone')]).toEqual(['Smith', '']);
  const set = columnsById(schedule).get('code:zone')!.set!;
  // The patch holds the whole record of codes, not just the one typed: clearing "zone" has to
  // carry "constructor" along, or it would be lost.
  expect(set(schedule.activities[0], '', columnContext(schedule))).toEqual({ codes: { constructor: 'Smith' } });
});

test('dates, durations and money follow the preferences', () => {
  const march = at('2026-03-05 08:00');
  const dateFormats = ['dd-Mmm-yy', 'dd-Mmm-yyyy', 'dd/mm/yyyy', 'mm/dd/yyyy', 'yyyy-mm-dd', 'odd'];
  // The format has to be applied right before each call, since `formatDate` reads the settings in
  // force. An unknown format such as "odd" falls back to the form of the default.
  const dates = dateFormats.map((dateFormat) => {
    applyDisplayPrefs({ dateFormat });
    return formatDate(march);
  });
  expect(dates).toEqual(['05-Mar-26', '05-Mar-2026', '05/03/2026', '03/05/2026', '2026-03-05', '05-Mar-26']);
  applyDisplayPrefs({ showTime: true, currency: '€', currencyDecimals: 2 });
  expect([formatDate(march), formatMoney(1234.5)]).toEqual(['05-Mar-26 08:00', '€ 1,234.50']);
  // With two decimals this rounds to zero, and a rounded zero must not keep its minus sign.
  expect(formatMoney(-0.004)).toBe('€ 0.00');

  const schedule = exampleProject({ A: { hours: 12, totalFloatHours: -0.3 }, B: {} }, ['B FS+16 A']);
  // A function rather than a list, so that the cells are read afresh after each change of
  // preferences.
  const texts = () => ['od', 'tf', 'preds'].map((column) => shown(schedule, column));
  // With 8 hours to a day, 12 hours are 1.5 days and a lag of 16 is 2 days. The float of -0.3
  // hours is -0.0375 days, which rounds to a plain 0.
  expect(texts()).toEqual(['1.5', '0', 'B: FS +2d']);
  applyDisplayPrefs({ decimals: 0 });
  expect(texts()).toEqual(['2', '0', 'B: FS +2d']);
  applyDisplayPrefs({ durationUnit: 'h' });
  expect(texts()).toEqual(['12', '0', 'B: FS +16h']);
});

test('the resources of an activity are those at work on it, without who has left', () => {
  // Ann has 8 actual units but is marked as taken off, so work already done is not enough to keep
  // her in the list.
  const schedule = exampleProject({ A: {} }, [], {
    resources: ['Ann', 'Ben'].map((id) => exampleResource(id)),
    assignments: [exampleAssignment('A', 'Ann', { actualQty: 8, takenOff: true }), exampleAssignment('A', 'Ben')],
  });
  expect(shown(schedule, 'resources')).toBe('Ben');
});

test('a day of elapsed time has 24 hours, shown and typed', () => {
  const curing = { elapsed: true, originalDurationHours: 72, totalFloatHours: 36 };
  const schedule = exampleProject({ A: curing });
  // The hours are divided by 24 instead of the 8 of a working day: 72 / 24 = 3 and 36 / 24 = 1.5.
  // Typing multiplies by the same 24, so 2 days are stored as 48 hours.
  expect(['od', 'tf'].map((column) => shown(schedule, column))).toEqual(['3', '1.5']);
  expect(typed(curing, 'od', '2')).toMatchObject({ originalDurationHours: 48 });
});

test('progress typed into one column keeps the others true', () => {
  const dates = { start: at('2026-03-09 08:00'), finish: at('2026-03-13 17:00') };
  const complete: Partial<Activity> = {
    ...dates,
    status: 'complete',
    percentComplete: 100,
    actualStart: dates.start,
    actualFinish: dates.finish,
    remainingDurationHours: 0,
  };
  const half: Partial<Activity> = {
    status: 'in-progress',
    percentComplete: 50,
    actualStart: dates.start,
    actualFinish: null,
  };
  const open = { status: 'not-started', percentComplete: 0, actualStart: null, actualFinish: null };

  expect(typed(dates, 'pct', 100)).toMatchObject({ ...complete, start: dates.start });
  // The activity lasts 40 working hours, so half done leaves 20. With a physical percentage, as in
  // the next check, progress says nothing about the time left and all 40 remain.
  expect(typed(dates, 'pct', 50)).toMatchObject({ ...half, remainingDurationHours: 20 });
  expect(typed({ ...dates, pctType: 'physical' }, 'pct', 50)).toMatchObject({ ...half, remainingDurationHours: 40 });
  expect(typed({ pctType: 'physical' }, 'physicalPct', 50)).toMatchObject({ physicalPercent: 50, percentComplete: 0 });
  // No remaining duration completes an activity, but not one whose percentage is counted by units:
  // there the next check expects it to stay in progress at 50.
  expect(typed({ ...dates, ...half }, 'rd', 0)).toMatchObject({ ...complete, remainingDurationHours: 0 });
  expect(typed({ ...half, pctType: 'units' }, 'rd', 0)).toMatchObject({ ...half, remainingDurationHours: 0 });
  expect(typed(complete, 'pct', 50)).toMatchObject({ ...half, remainingDurationHours: 20 });
  // Going back to 0 percent takes away the actual finish but not the start, so the activity stays
  // in progress. Only clearing the actual start, as below, makes it not started again with its
  // full 40 hours.
  expect(typed(complete, 'pct', 0)).toMatchObject({ status: 'in-progress', percentComplete: 0, actualFinish: null });
  expect(typed(complete, 'actualStart', null)).toMatchObject({ ...open, remainingDurationHours: 40 });
  expect(typed({ ...dates, ...half }, 'pct', 0)).toMatchObject({ status: 'in-progress' });
  expect(typed(dates, 'actualFinish', dates.finish)).toMatchObject(complete);
  // A complete activity takes no remaining duration, and one that has not started takes no typed
  // finish, not even the one it has.
  expect(typed(complete, 'rd', 1)).toBeNull();
  expect(typed(dates, 'finish', dates.finish)).toBeNull();
  for (const value of [Number.NaN, Number.POSITIVE_INFINITY, 'soon']) {
    expect([typed(dates, 'pct', value), typed(dates, 'od', value), typed(dates, 'start', value)]).toEqual([
      null,
      null,
      null,
    ]);
  }
});

/**
 * Monday morning to Friday evening, five working days. The milestone below stands at 17:00 because
 * a finish milestone belongs to the end of a working day.
 */
const week = { start: at('2026-03-09 08:00'), finish: at('2026-03-13 17:00') };
const friday = { start: at('2026-03-13 17:00'), finish: at('2026-03-13 17:00') };

// Typed on Saturday the 14th, the start moves on to Monday the 16th. Typed on Tuesday the 10th,
// five working days run over the weekend to Monday the 16th. Milestones keep start and finish at
// the same time, and missing durations or dates still give a five-day activity.
test.each<[Partial<Activity>, typed: string, start: string, finish: string]>([
  [week, '2026-03-16 08:00', '2026-03-16 08:00', '2026-03-20 17:00'],
  [week, '2026-03-14 08:00', '2026-03-16 08:00', '2026-03-20 17:00'],
  [week, '2026-03-10 08:00', '2026-03-10 08:00', '2026-03-16 17:00'],
  [
    { ...week, originalDurationHours: null, remainingDurationHours: null },
    '2026-03-16 08:00',
    '2026-03-16 08:00',
    '2026-03-20 17:00',
  ],
  [
    { type: 'milestone', start: week.start, finish: week.start },
    '2026-03-17 08:00',
    '2026-03-17 08:00',
    '2026-03-17 08:00',
  ],
  [{ type: 'finish-milestone', ...friday }, '2026-03-17 17:00', '2026-03-17 17:00', '2026-03-17 17:00'],
  [{ start: null, finish: null }, '2026-03-16 08:00', '2026-03-16 08:00', '2026-03-20 17:00'],
])('of %j, a start typed as %s is %s, takes the finish along, and lasts', (fields, value, start, finish) => {
  const changed = typed(fields, 'start', at(value))!;
  const dates = { start: at(start), finish: at(finish) };
  // The constraint carries the start as moved to working time, not as typed.
  expect(changed).toMatchObject({ ...dates, constraint: { type: 'start-on-or-after', date: dates.start } });
  // The data date lies a week or more before the typed starts. Without its constraint the activity
  // could be scheduled from there, so getting the same dates back proves that the typed start
  // survives a calculation.
  const schedule = exampleProject({ A: changed }, [], { dataDate: at('2026-03-02 08:00') });
  expect(scheduleProject(schedule).schedule.activities[0]).toMatchObject(dates);
});

test('a start that stays constrains nothing, and none is taken by what gets its dates from others', () => {
  expect(typed(week, 'start', week.start)).toMatchObject({ constraint: null });
  expect([typed(week, 'start', null), typed({ type: 'loe', ...week }, 'start', friday.start)]).toEqual([null, null]);
});

test('planned dates can be corrected, but not those of an assigned baseline', () => {
  // The given fields are spread last, so the third case replaces the source format "xer". Both an
  // assigned baseline and the other format make the setter refuse.
  const set = (rest: Partial<Schedule>) => {
    const schedule = exampleProject({ A: {} }, [], { sourceFormat: 'xer', ...rest });
    const column = columnsById(schedule).get('blFinish')!;
    return column.set!(schedule.activities[0], at('2026-03-13'), columnContext(schedule));
  };
  const baselineInfo = { name: 'Contract', dataDate: null, assignedAt: '', matched: 1, missing: 0 };
  expect([{}, { baselineInfo }, { sourceFormat: 'mspdi' } as const].map(set)).toEqual([
    { baselineFinish: at('2026-03-13') },
    null,
    null,
  ]);
});

test('a choice is typed as its label, and the usual one leaves no trace', () => {
  expect(typed({}, 'type', 'Finish Milestone')?.type).toBe('finish-milestone');
  expect(typed({}, 'type', 'constructor')).toBeNull();
  // This looks for the property itself, so a key left behind with an undefined value would fail
  // too.
  expect(typed({ levelingPriority: 1 }, 'levelPriority', 'Normal')).not.toHaveProperty('levelingPriority');
});

test('a constraint holds an activity where it is, until it gets a date of its own', () => {
  const finishOn = (constraint: Activity['constraint']) =>
    typed({ start: 5, finish: 9, constraint }, 'constraint', 'Finish On')?.constraint;
  // Without a constraint, or with one whose date is just the activity's start of 5, the new one
  // takes the finish of 9. A date that differs from the start is kept as a day, and moves from
  // 08:00 to 17:00 because it now holds a finish.
  expect(finishOn(null)).toEqual({ type: 'finish-on', date: 9 });
  expect(finishOn({ type: 'start-on', date: 5 })).toEqual({ type: 'finish-on', date: 9 });
  const day = { type: 'start-on', date: at('2026-03-13 08:00') } as const;
  expect(finishOn(day)).toEqual({ type: 'finish-on', date: at('2026-03-13 17:00') });
});

test('formula and indicator fields are worked out, and a formula with a mistake stays a text', () => {
  const schedule = exampleProject({ A: { hours: 16, userFields: { Broken: 'typed' } } }, [], {
    udfDefs: [
      { name: 'Double', type: 'number', formula: '[original duration] * 2' },
      { name: 'Broken', type: 'number', formula: '[x' },
      {
        name: 'Long',
        type: 'indicator',
        indicatorRule: { field: 'Double', rules: [{ op: '>', value: 1, color: 'Red' }] },
      },
      {
        name: 'Length',
        type: 'indicator',
        indicatorRule: { field: 'Original Duration', rules: [{ op: '>', value: 1, color: 'Red' }] },
      },
    ],
  });
  const values = () => ['Double', 'Broken', 'Long', 'Length'].map((name) => shown(schedule, `user:${name}`));
  // 16 hours are 2 days, doubled to 4. Formulas count in days even when hours are shown, so the
  // second check expects 4 again and not 32. "[x" does not compile, which leaves the typed text in
  // place.
  expect(values()).toEqual(['4', 'typed', '🔴', '🔴']);
  applyDisplayPrefs({ durationUnit: 'h' });
  expect(values()).toEqual(['4', 'typed', '🔴', '🔴']);
});

test('a formula counts dates in whole days, and builds on others in any order, but not on itself', () => {
  const dates = { finish: at('2026-04-24 16:00'), baselineFinish: at('2026-04-17 17:00') };
  const formula = (name: string, text: string) => ({ name, type: 'number', formula: text }) as const;
  const schedule = exampleProject({ A: { ...dates, userFields: { Promised: '2026-04-24' } } }, [], {
    udfDefs: [
      formula('Weeks', '[Late] / 7'),
      formula('Late', '[Finish] - [BL Project Finish]'),
      { name: 'Promised', type: 'date' },
      formula('Kept', '[finish] - [Promised]'),
      formula('Egg', '[Hen] + 1'),
      formula('Hen', '[Egg] + 1'),
    ],
  });
  const values = ['Weeks', 'Late', 'Kept', 'Egg', 'Hen'].map((name) => shown(schedule, `user:${name}`));
  // "Late" is 7 although the times are an hour short of seven days, because both count as whole
  // days. "Weeks" is defined before "Late" and still finds it, as columns are looked up when
  // evaluated. "Egg" and "Hen" need each other, so both stay empty.
  expect(values).toEqual(['1', '7', '0', '', '']);
});

// The third entry is what the cell shows, the fourth what `get` returns: a cost is rounded only
// for show, a date loses its hour, and text that cannot be read as a figure comes back unchanged.
// A blank gives null.
test.each([
  ['number', '2279.125', '2,279.125', 2279.125],
  ['number', '1,200', '1,200', 1200],
  ['number', 'ten', 'ten', 'ten'],
  ['cost', '€ 1,200.5', '1,201', 1200.5],
  ['date', '5 March 2026 14:00', '05-Mar-26', at('2026-03-05')],
  ['date', '05/03/2026', '05/03/2026', '05/03/2026'],
  ['date', ' ', '', null],
  ['text', '007', '007', '007'],
] as const)('a %s field that keeps "%s" shows "%s"', (type, kept, text, value) => {
  // The definition is what gives the field its type; a field that is merely in use counts as text.
  const schedule = exampleProject({ A: { userFields: { F: kept } } }, [], { udfDefs: [{ name: 'F', type }] });
  const [activity] = schedule.activities;
  expect(shown(schedule, 'user:F')).toBe(text);
  expect(columnsById(schedule).get('user:F')!.get(activity, columnContext(schedule))).toBe(value);
});

test('costs are those of assignments and expenses; an activity without any has none', () => {
  const work = { id: 'w', activityId: 'id-A', resourceId: 'r', budgetQty: 8, actualQty: 0, remainingQty: 8 };
  const schedule = exampleProject({ A: {}, B: {} }, [], {
    assignments: [{ ...work, budgetCost: 100, actualCost: 10, remainingCost: 90 }],
    registers: { expenses: [{ id: 'e', activityId: 'id-A', values: { 'Budgeted Cost': '$1,200.50' } }] },
  });
  // The budget adds the assignment's 100 to the expense's 1,200.50, read from its text, and
  // 1,300.50 is shown rounded up. At completion only the assignment counts with 10 + 90, as the
  // expense names no actual or remaining cost.
  expect([shown(schedule, 'budgetCost'), shown(schedule, 'atCompletionCost')]).toEqual(['1,301', '100']);
  expect([shown(schedule, 'budgetCost', 1), shown(schedule, 'budgetUnits')]).toEqual(['', '0']);
});
