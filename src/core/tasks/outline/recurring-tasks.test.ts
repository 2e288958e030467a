/*
 * Generates series from a specification and compares the start days of the tasks, then their
 * codes, their constraints and the place of their summary task. The pattern only names days; each
 * start is then moved on to working time, so two days of a pattern can end up on the same date.
 */
import { expect, it } from 'vitest';
import { at, exampleProject } from '../../schedule/example-project.fixture';
import { generateRecurringTasks, type RecurrenceSpec } from './recurring-tasks';

/**
 * 5 January 2024 is a Friday, so a daily series runs into a weekend at once.
 */
const meeting: RecurrenceSpec = {
  name: 'Meeting',
  hours: 8,
  pattern: 'daily',
  every: 1,
  start: at('2024-01-05 14:00'),
  parentWbsId: null,
};

/**
 * The project has no tasks of its own, so what is listed is the series alone.
 */
function starts(spec: Partial<RecurrenceSpec>): string {
  const { schedule } = generateRecurringTasks(exampleProject({}), { ...meeting, ...spec });
  return schedule.activities.map(({ start }) => new Date(start!).toISOString().slice(0, 10)).join(' ');
}

// In the second row the weekdays are sorted first, and Monday 1 January is dropped as it lies
// before the start. In the monthly row 31 March is a Sunday, which moves that task to 1 April,
// while the next month is still counted from March and gives 30 April. In the row after it 10
// January 2024 is before the start and 10 January 2026 after the end.
it.each<[string, Partial<RecurrenceSpec>, string]>([
  ['each day, moved on to working days', { count: 3 }, '2024-01-05 2024-01-08 2024-01-08'],
  [
    'on two days of every second week',
    { pattern: 'weekly', every: 2, weekdays: [3, 1], start: at('2024-01-03'), count: 4 },
    '2024-01-03 2024-01-15 2024-01-17 2024-01-29',
  ],
  ['on the weekday of the start', { pattern: 'weekly', end: at('2024-01-19') }, '2024-01-05 2024-01-12 2024-01-19'],
  [
    'on the last day of shorter months',
    { pattern: 'monthly', dayOfMonth: 31, start: at('2024-01-15'), count: 4 },
    '2024-01-31 2024-02-29 2024-04-01 2024-04-30',
  ],
  [
    'from the next month on',
    { pattern: 'monthly', dayOfMonth: 10, start: at('2024-01-15'), every: 12, end: at('2026-01-01') },
    '2025-01-10',
  ],
  ['never, when it ends before it starts', { end: at('2024-01-04') }, ''],
])('repeats a task %s', (_, spec, expected) => {
  expect(starts(spec)).toBe(expected);
});

it.each(['daily', 'weekly', 'monthly'] as const)(
  'ends a %s series after 500 tasks, or with the year 9999',
  (pattern) => {
    expect(starts({ pattern, count: 800 }).split(' ')).toHaveLength(500);
    // With such a step the second date would lie beyond the last day allowed, so only the first
    // remains.
    expect(starts({ pattern, every: 1e9 })).toBe('2024-01-05');
  },
);

it('puts the series under a summary task of its own, each task under a free code', () => {
  const wbs = [{ id: 'site', parentId: null, code: 'R2', name: 'Site', seq: 4 }];
  const before = exampleProject({ T3: {}, A: {} }, [], { wbs });
  // Numbering starts from the two existing tasks, so T3 is tried first, is taken, and T4 follows.
  // The code of the summary task comes from the number of summary tasks and may repeat one, as R2
  // does here.
  const { schedule, wbsId, added } = generateRecurringTasks(before, { ...meeting, hours: 0, count: 2 });
  expect(added).toBe(2);
  expect(schedule.wbs.at(-1)).toEqual({ id: wbsId, parentId: null, code: 'R2', name: 'Meeting', seq: 5 });
  // The 14:00 of the specification is lost, because a series is made of whole days and each task
  // begins when work does.
  const start = at('2024-01-05 08:00');
  expect(schedule.activities.slice(2)).toMatchObject([
    { code: 'T4', name: 'Meeting 1', wbsId, type: 'milestone', start, finish: start },
    { code: 'T5', name: 'Meeting 2', wbsId, constraint: { type: 'start-on-or-after', date: at('2024-01-08 08:00') } },
  ]);
});
