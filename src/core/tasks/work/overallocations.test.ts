/*
 * Checks how the search for the next overloaded day picks a day, a resource and a task. One
 * schedule, built once, serves all cases, and only the time to search from changes. Each result is
 * flattened to a short text of resource, day of the month and task, so a case can state all three
 * at once.
 */
import { expect, it } from 'vitest';
import { standardCalendar } from '../../calendar/calendar';
import {
  at,
  exampleAssignment,
  exampleCalendar,
  exampleProject,
  exampleResource,
} from '../../schedule/example-project.fixture';
import { overallocationAfter } from './overallocations';

const day = (date: number) => ({ start: at(`2026-03-${date} 08:00`), finish: at(`2026-03-${date} 17:00`) });
/** The crane has too much to do on Tuesday and Thursday, the mason on Tuesday. The painter only works on a Saturday. */
const project = exampleProject(
  {
    A: day(10),
    B: day(12),
    C: { start: at('2026-03-10'), finish: at('2026-03-12') },
    D: { ...day(14), calendarId: 'daily' },
  },
  [],
  {
    calendars: [standardCalendar(), exampleCalendar(Array<string>(7).fill('8-12, 13-17'), 'daily')],
    resources: [exampleResource('mason'), exampleResource('crane'), exampleResource('painter')],
    assignments: [
      exampleAssignment('D', 'painter', { remainingQty: 8 }),
      exampleAssignment('C', 'crane', { remainingQty: 1 }),
      exampleAssignment('B', 'crane', { remainingQty: 20 }),
      exampleAssignment('A', 'mason', { remainingQty: 20 }),
      exampleAssignment('A', 'crane', { remainingQty: 20 }),
    ],
  },
);

// The search starts a full day after the given time. From 9 March 00:00 it starts at 10 March
// 00:00, so the 10th still counts; from 08:00 it starts at 10 March 08:00, past the beginning of
// that day, and the 12th is next. On the 10th crane and mason tie, and the crane wins because its
// assignment to C comes before the mason's. C is also named before A for that reason, though it
// asks for only one hour.
it.each([
  ['of all days, of two resources that which is assigned first', null, 'crane 10 id-C'],
  ['a whole day later', '2026-03-09 00:00', 'crane 10 id-C'],
  ['less than a day later', '2026-03-09 08:00', 'crane 12 id-B'],
  ['later than all', '2026-03-12 00:00', undefined],
])('finds the next overallocation %s', (_, after, expected) => {
  // No find is null, not undefined, which is why the expected value is turned into null below.
  const next = overallocationAfter(project, after === null ? null : at(after));
  expect(next && `${next.resourceId} ${new Date(next.day).getUTCDate()} ${next.taskId}`).toBe(expected ?? null);
});
