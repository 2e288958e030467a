/*
 * Checks the texts in a network box for a milestone, a task with dates and a crew, and a task
 * without a duration.
 */
import { expect, test } from 'vitest';
import { at, exampleAssignment, exampleProject, exampleResource } from '../../schedule/example-project.fixture';
import { networkBoxTexts } from './network-box-texts';

test('a box tells the row, the dates, the length and the resources of its task', () => {
  const schedule = exampleProject(
    {
      A: { type: 'milestone', originalDurationHours: null, wbsId: 'W' },
      B: { hours: 12, start: at('2026-03-09 08:00'), finish: at('2026-03-10 12:00'), wbsId: 'W' },
      C: { originalDurationHours: null, wbsId: 'W' },
    },
    [],
    {
      wbs: [{ id: 'W', parentId: null, code: 'W', name: 'Works', seq: 1 }],
      resources: [exampleResource('R1', { name: 'Crane' }), exampleResource('R2', { name: 'Mason' })],
      roles: [{ id: 'welder', code: 'WLD', name: 'Welder', pricePerUnit: 0 }],
      assignments: [
        exampleAssignment('B', 'R2', { units: 0.5 }),
        exampleAssignment('B', 'R1'),
        exampleAssignment('B', '', { roleId: 'welder' }),
      ],
    },
  );
  // Joining the values relies on the order of the keys that networkBoxTexts returns. Row 1 is the
  // summary task W, so the numbers begin at 2, and B comes last as the one with dates. Its 12
  // hours are 1.5 days of 8 hours, and its crew follows the assignments, not the resource list.
  const texts = schedule.activities.map((task) => Object.values(networkBoxTexts(schedule, task)).join(' | '));
  // The outline begins with what has no date.
  expect(texts).toEqual([
    'NA | NA | 2 | 0 days | ',
    'Mon 09/03/26 | Tue 10/03/26 | 4 | 1.5 days | Mason, Crane, Welder',
    'NA | NA | 3 |  | ',
  ]);
});
