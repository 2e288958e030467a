import { describe, expect, test } from 'vitest';
import { scheduleProject } from '../../engine/schedule-project';
import type { Activity } from '../../schedule/activity';
import {
  at,
  exampleAssignment,
  exampleCalendar,
  exampleProject,
  exampleResource,
  nightShifts,
} from '../../schedule/example-project.fixture';
import type { Schedule } from '../../schedule/schedule';
import { formatWeekdayDateOrNA } from '../texts/date-text';
import { applyTaskCellEdit } from './cell-edits';
import { textForOthers } from './date-cells';
import type { TaskEditKey } from './shown-texts';

/* The status date is Monday 9 March 2026. */

const planned: Partial<Activity> = { start: at('2026-03-09 08:00'), finish: at('2026-03-13 17:00') };
/** A task of 40 hours, begun a week before the status date, with 15 hours left. */
const underWay: Partial<Activity> = {
  status: 'in-progress',
  percentComplete: 62,
  actualStart: at('2026-03-02 08:00'),
  start: at('2026-03-02 08:00'),
  finish: at('2026-03-10 16:00'),
  remainingDurationHours: 15,
};
const done: Partial<Activity> = {
  ...underWay,
  status: 'complete',
  percentComplete: 100,
  finish: at('2026-03-06 17:00'),
  actualFinish: at('2026-03-06 17:00'),
  remainingDurationHours: 0,
};
const finishMilestone: Partial<Activity> = { ...planned, type: 'finish-milestone', originalDurationHours: 0 };

function typed(schedule: Schedule, key: TaskEditKey, text: string): Schedule {
  return applyTaskCellEdit(schedule, 'id-A', key, text);
}

/** The task after each text was typed into its cell. */
function task(special: Partial<Activity>, ...cells: [key: TaskEditKey, text: string][]): Activity {
  const project = exampleProject({ A: special });
  return cells.reduce((schedule, [key, text]) => typed(schedule, key, text), project).activities[0];
}

/** The days that the sheet shows of it after the calculation that follows. */
function calculatedDays(special: Partial<Activity>, ...cells: [key: TaskEditKey, text: string][]): string {
  const edited = exampleProject({}, [], { activities: [task(special, ...cells)] });
  const [{ start, finish }] = scheduleProject(edited).schedule.activities;
  return [start, finish].map(formatWeekdayDateOrNA).join(' to ');
}

describe('duration', () => {
  test('none makes a milestone, and a milestone that takes time is a task', () => {
    expect(task(planned, ['duration', '0'])).toMatchObject({ type: 'milestone', finish: planned.start });
    expect(task(finishMilestone, ['duration', '3d'])).toMatchObject({ type: 'task', originalDurationHours: 24 });
    // It stands at the status date, though it began before.
    const begun = task({ ...underWay, ...finishMilestone }, ['duration', '1d']);
    expect([begun.start, begun.finish]).toEqual([at('2026-03-02 08:00'), at('2026-03-02 17:00')]);
  });

  test('the hours done stay done, and the work of resources follows', () => {
    const longer = task(underWay, ['duration', '8d?']);
    const finish = at('2026-03-11 17:00');
    expect(longer).toMatchObject({ originalDurationHours: 64, remainingDurationHours: 39, finish, estimated: true });
    const project = exampleProject({ A: planned }, [], {
      resources: [exampleResource('Mason')],
      assignments: [exampleAssignment('A', 'Mason', { units: 0.5, budgetQty: 20, remainingQty: 20 })],
    });
    expect(typed(project, 'duration', '2w').assignments[0].budgetQty).toBe(40);
    const begun = { ...project, activities: exampleProject({ A: underWay }).activities };
    expect(typed(begun, 'duration', '2d').assignments[0].budgetQty).toBe(8);
  });

  test('a task of which nothing is left is done', () => {
    const shortened = task(underWay, ['duration', '3d']);
    expect(shortened).toMatchObject({ ...done, finish: at('2026-03-04 17:00'), actualFinish: at('2026-03-04 17:00') });
    expect(task(underWay, ['remDuration', '0d'])).toMatchObject({ ...done, originalDurationHours: 25 });
    expect(task(underWay, ['remDuration', '1d']).status).toBe('in-progress');
    const [ended] = typed(exampleProject({ A: underWay }, [], { noStatusDate: true }), 'remDuration', '0').activities;
    expect(ended.finish).toBe(at('2026-03-05 09:00'));
  });

  test('elapsed time goes on over the weekend, until working time is typed again', () => {
    const curing = task(planned, ['start', '13/3/26'], ['duration', '3 edays']);
    expect(curing).toMatchObject({ elapsed: true, originalDurationHours: 72, finish: at('2026-03-16 08:00') });
    expect(task(curing, ['duration', '3 edays'], ['remDuration', '2d']).remainingDurationHours).toBe(48);
    expect(task(curing, ['duration', '3d'])).toMatchObject({ elapsed: false, finish: at('2026-03-17 17:00') });
  });

  test('an estimate that repeats a rounded duration leaves it as it is', () => {
    const uneven = { ...planned, originalDurationHours: 26.666667 };
    expect(task(uneven, ['duration', '3.33 days?'])).toEqual({ ...task(uneven), estimated: true });
  });
});

test.each<[what: string, special: Partial<Activity>, cells: [TaskEditKey, string][], days: string]>([
  ['a start on a free day', planned, [['start', 'Sat 14/03/26']], 'Mon 16/03/26 to Fri 20/03/26'],
  ['a finish on a free day', planned, [['finish', '21/3/26']], 'Mon 09/03/26 to Fri 20/03/26'],
  [
    'a finish with pauses before it',
    { ...planned, splits: [{ at: 8, gap: 16 }] },
    [['finish', '20/3/26']],
    'Mon 09/03/26 to Fri 20/03/26',
  ],
  ['a finish of a task under way', underWay, [['finish', '13/3/26']], 'Mon 02/03/26 to Fri 13/03/26'],
  [
    'a finish that a constraint held',
    { ...planned, constraint: { type: 'finish-on', date: planned.finish! } },
    [['finish', '18/3/26']],
    'Mon 09/03/26 to Wed 18/03/26',
  ],
  ['a finish of what is done', done, [['finish', '5/3/26']], 'Mon 02/03/26 to Thu 05/03/26'],
  ['a start after the finish of what is done', done, [['start', '10/3/26']], 'Tue 10/03/26 to Mon 16/03/26'],
  ['an actual start after it', done, [['actualStart', '10/3/26']], 'Tue 10/03/26 to Mon 16/03/26'],
  ['a duration of what is done', done, [['duration', '3d']], 'Mon 02/03/26 to Wed 04/03/26'],
  ['a start of a finish milestone', finishMilestone, [['start', '18/3/26']], 'Wed 18/03/26 to Wed 18/03/26'],
  [
    'a finish of a start milestone',
    { ...finishMilestone, type: 'milestone' },
    [['finish', '18/3/26']],
    'Wed 18/03/26 to Wed 18/03/26',
  ],
  [
    'an hour of a milestone at which work ends',
    { ...finishMilestone, type: 'milestone' },
    [['start', '18/3/26 17:00']],
    'Wed 18/03/26 to Wed 18/03/26',
  ],
  [
    'progress on work that is planned for later',
    planned,
    [
      ['start', '23/3/26'],
      ['pct', '50%'],
    ],
    'Mon 23/03/26 to Wed 25/03/26',
  ],
  [
    'an actual finish before the start to which the status date has moved it',
    planned,
    [['actualFinish', '6/3/26']],
    'Mon 02/03/26 to Fri 06/03/26',
  ],
  [
    'both actual dates on one day',
    planned,
    [
      ['actualStart', '9/3/26'],
      ['actualFinish', '9/3/26'],
    ],
    'Mon 09/03/26 to Mon 09/03/26',
  ],
])('%s holds after the calculation', (_, special, cells, days) => {
  expect(calculatedDays(special, ...cells)).toBe(days);
});

test.each<[type: Activity['type'], hours: string[], finish: string]>([
  ['milestone', nightShifts, '2026-03-13 20:00'],
  ['finish-milestone', nightShifts, '2026-03-14 04:00'],
  ['milestone', Array(5).fill('0-24'), '2026-03-13 00:00'],
  ['finish-milestone', Array(5).fill('0-24'), '2026-03-13 23:59'],
])('a %s on the Saturday after work of %s stands with the work before it', (type, hours, finish) => {
  const project = exampleProject({ A: { ...finishMilestone, type } }, [], { calendars: [exampleCalendar(hours)] });
  expect(typed(project, 'finish', '14/3/26').activities[0].finish).toBe(at(finish));
});

test('a finish within a pause ends the work before it', () => {
  const paused = { ...planned, splits: [{ at: 8, gap: 16 }] };
  expect(task(paused, ['finish', '10/3/26'])).toMatchObject({ originalDurationHours: 8, remainingDurationHours: 8 });
});

test('a typed start is held by a constraint, unless the task is scheduled by hand', () => {
  const date = at('2026-03-16 08:00');
  expect(task(planned, ['start', '16/3/26']).constraint).toEqual({ type: 'start-on-or-after', date });
  expect(task({ ...planned, taskMode: 'manual' }, ['start', '16/3/26'])).toMatchObject({
    start: date,
    constraint: null,
  });
});

test('what is open again has its length again', () => {
  expect(task(done, ['actualFinish', ''])).toMatchObject({ percentComplete: 99, remainingDurationHours: 0.4 });
  const fresh = { status: 'not-started', percentComplete: 0, actualStart: null, actualFinish: null };
  expect(task(done, ['actualStart', 'NA'])).toMatchObject({ ...fresh, remainingDurationHours: 40 });
  expect(task(underWay, ['pct', '%'])).toMatchObject({ ...fresh, remainingDurationHours: 40 });
});

test('without a status date, a start that was typed stays when the finish is mistyped', () => {
  const begun = typed(exampleProject({ A: planned }, [], { noStatusDate: true }), 'actualStart', '10/3/26');
  expect(() => typed(begun, 'actualFinish', '6/3/26')).toThrow('The finish must be after the start.');
});

test('without a status date, a day of work ends in the evening however much of it is done', () => {
  const day = {
    originalDurationHours: 8,
    remainingDurationHours: 8,
    start: planned.start!,
    finish: at('2026-03-09 17:00'),
  };
  for (const percent of ['3', '19', '33', '66', '99']) {
    const begun = typed(exampleProject({ A: day }, [], { noStatusDate: true }), 'pct', percent);
    expect(scheduleProject(begun).schedule.activities[0].finish, percent).toBe(day.finish);
  }
});

test.each<[what: string, special: Partial<Activity>, finishes: string[], days: number]>([
  ['a corrected finish of suspended work', { ...done, actualFinish: at('2026-04-03 17:00') }, ['6/4/26'], 6],
  [
    'work that was recorded ahead of the status date',
    { ...underWay, actualStart: at('2026-03-09 08:00') },
    ['10/3/26'],
    2,
  ],
  ['work on free days', { ...planned, status: 'in-progress', actualStart: at('2026-03-07 08:00') }, ['8/3/26'], 5],
  ['work that was done late, and then was not', planned, ['27/3/26', '11/3/26'], 3],
])('an actual finish tells how long a task took: %s', (_, special, finishes, days) => {
  const cells = finishes.map((text): [TaskEditKey, string] => ['actualFinish', text]);
  expect(task(special, ...cells).originalDurationHours).toBe(days * 8);
});

test('hours that people entered stay, however often the actual finish is corrected', () => {
  const entered = [
    { budgetQty: 40, actualQty: 33, remainingQty: 7 },
    { budgetQty: 30, actualQty: 30, units: 1 },
  ];
  const project = exampleProject({ A: underWay }, [], {
    resources: [exampleResource('Mason'), exampleResource('Roofer')],
    assignments: entered.map((amounts, place) => exampleAssignment('A', ['Mason', 'Roofer'][place], amounts)),
  });
  const corrected = typed(typed(project, 'actualFinish', '20/3/26'), 'actualFinish', '4/3/26');
  expect(corrected.activities[0].originalDurationHours).toBe(24);
  expect(corrected.assignments.map(({ actualQty }) => actualQty)).toEqual([33, 30]);
  expect(typed(project, 'remDuration', '0').assignments[0]).toMatchObject({ actualQty: 33, remainingQty: 0 });
});

test.each([
  ['12/3/26', 3680],
  ['17/3/26', 5840],
])('the use of a resource is paid for once when its work was done on %s', (finish, cost) => {
  const work = { budgetQty: 40, remainingQty: 40, budgetCost: 4400, remainingCost: 4400 };
  const project = exampleProject({ A: planned }, [], {
    resources: [exampleResource('Crane', { pricePerUnit: 90, costPerUse: 800 })],
    assignments: [exampleAssignment('A', 'Crane', work)],
  });
  const done = { budgetCost: cost, actualCost: cost, remainingCost: 0 };
  expect(typed(project, 'actualFinish', finish).assignments).toMatchObject([done]);
});

test('what has happened takes whole days, free ones too', () => {
  const saturday = task(planned, ['actualStart', '28/2/26'], ['actualFinish', '3/3/26']);
  expect([saturday.start, saturday.finish]).toEqual([at('2026-02-28 08:00'), at('2026-03-03 17:00')]);
});

test('a deadline lasts until the end of its day, or until a typed hour', () => {
  const noon = task(planned, ['deadline', '13/3/26 12:00']);
  expect(noon.deadline).toBe(at('2026-03-13 12:00'));
  const evening = task(noon, ['deadline', '20/3/26']);
  expect(evening.deadline).toBe(at('2026-03-20 17:00'));
  const filled = [noon, evening].map((one) => textForOthers(exampleProject({}), one, 'deadline', 'the day'));
  expect(filled).toEqual(['13-Mar-26 12:00', 'the day']);
  expect(task(noon, ['deadline', ' ']).deadline).toBeNull();
});

test.each<[sentence: string, special: Partial<Activity>, key: TaskEditKey, text: string]>([
  ['"2x" is not a duration. Use e.g. 5d, 2w or 16h.', planned, 'duration', '2x'],
  ['"" is not a date. Type it as dd/mm/yy.', planned, 'start', ''],
  ['Give the task a start first.', {}, 'finish', '13/3/26'],
  ['The finish must be after the start.', planned, 'finish', '6/3/26'],
  [
    'What is left of the task is done after the status date, Mon 09/03/26. If it has finished, type its Act. Finish.',
    underWay,
    'finish',
    '6/3/26',
  ],
  ['The finish must be after the start.', underWay, 'actualFinish', '1/3/26'],
  ['Nothing is left to do on a complete task. Lower its % Complete first.', done, 'remDuration', '2d'],
  ['% Complete is a number from 0 to 100.', planned, 'pct', '101'],
  ['Priority is a whole number from 0 to 1000.', planned, 'priority', '1001'],
])('refuses: %s', (sentence, special, key, text) => {
  expect(() => task(special, [key, text])).toThrow(new Error(sentence));
});

test('a level of effort has dates and a duration of its own only where it spans no others', () => {
  const project = (...links: string[]) => exampleProject({ A: { ...planned, type: 'loe' }, B: {}, C: {} }, links);
  expect(typed(project(), 'start', '16/3/26').activities[0].start).toBe(at('2026-03-16 08:00'));
  expect(typed(project('B SS A'), 'duration', '2d').activities[0].originalDurationHours).toBe(16);
  expect(() => typed(project('B SS A'), 'start', '16/3/26')).toThrow('This task takes its dates from other tasks.');
  const spanning = project('B SS A', 'A FF C');
  const summary = exampleProject({ A: { ...planned, type: 'wbs-summary' } });
  for (const [key, text] of [
    ['start', '16/3/26'],
    ['duration', '30d'],
    ['duration', '0'],
    ['remDuration', '2d'],
  ] as const) {
    for (const one of [spanning, project('B SS A', 'B FF A'), summary]) {
      expect(() => typed(one, key, text)).toThrow('This task takes its dates from other tasks.');
    }
  }
});

test('the other cells take what is typed', () => {
  const edited = task(planned, ['name', '  '], ['priority', '12.6'], ['mode', 'Manual'], ['pct', '33.3']);
  expect(edited).toMatchObject({ name: 'Activity A', priority: 13, taskMode: 'manual', percentComplete: 33.3 });
  expect(task({ notes: 'one\n\ntwo' }, ['notes', 'one\n\ntoo']).notes).toBe('one\n\ntoo');
  expect(task({ notes: 'NA' }, ['notes', ''])).not.toHaveProperty('notes');
});
