/*
 * Checks which bars the weeks of the calendar view get, and how many tasks are merely counted.
 * Every case runs through barsOf, which lays out the tasks from a Sunday on and writes two of the
 * weeks as text, one string for each.
 */
import { expect, test } from 'vitest';
import type { Activity } from '../../schedule/activity';
import { at, exampleProject } from '../../schedule/example-project.fixture';
import { calendarWeeks } from './calendar-weeks';

/** The bars of the first two weeks from Sunday 1 March 2026 on, as "A 1+5": from Monday for five days. */
function barsOf(activities: Record<string, Partial<Activity>>): string[] {
  const weeks = calendarWeeks(exampleProject(activities).activities, at('2026-03-01'));
  expect(weeks).toHaveLength(6);
  return weeks.slice(0, 2).map(({ bars, more }) => {
    const texts = bars.map(({ task, day, days }) => `${task.code} ${day}+${days}`);
    // A week without tasks becomes an empty string, which is how the cases tell that nothing
    // reaches into it.
    return [...texts, ...(more > 0 ? [`${more} more`] : [])].join(', ');
  });
}
const between = (start: string, finish: string, rest: Partial<Activity> = {}): Partial<Activity> => ({
  start: at(start),
  finish: at(finish),
  ...rest,
});

// In the crowded case, D comes before C because both start on Tuesday and D is longer. A and G are
// equal, so the one listed first keeps its bar. G and E are the 2 more of the first week; E starts
// last there, yet has a bar in the second week, since places are given out week by week.
test.each<[string, Record<string, Partial<Activity>>, string[]]>([
  ['across weeks', { A: between('2026-03-06 08:00', '2026-03-10 17:00') }, ['A 5+2', 'A 0+3']],
  ['before the first and after the last day', { A: between('2025-01-01', '2027-01-01') }, ['A 0+7', 'A 0+7']],
  ['to midnight', { A: between('2026-03-05 08:00', '2026-03-08') }, ['A 4+3', '']],
  [
    'without length, also at midnight',
    { A: between('2026-03-08', '2026-03-08'), B: between('2026-03-03 17:00', '2026-03-03 17:00') },
    ['B 2+1', 'A 0+1'],
  ],
  [
    'that are not shown',
    {
      A: between('2026-03-03', '2026-03-04', { inactive: true }),
      B: between('2026-03-03', '2026-03-04', { type: 'wbs-summary' }),
      C: { start: at('2026-03-03') },
    },
    ['', ''],
  ],
  [
    'more than there is room for',
    {
      A: between('2026-03-05', '2026-03-06'),
      B: between('2026-03-04', '2026-03-05'),
      C: between('2026-03-03', '2026-03-04'),
      D: between('2026-03-03', '2026-03-06'),
      E: between('2026-03-07', '2026-03-09'),
      F: between('2026-02-20', '2026-03-02'),
      G: between('2026-03-05', '2026-03-06'),
    },
    ['F 0+1, D 2+3, C 2+1, B 3+1, A 4+1, 2 more', 'E 0+1'],
  ],
])('tasks in the calendar: %s', (_, activities, expected) => expect(barsOf(activities)).toEqual(expected));
