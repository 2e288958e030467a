/*
 * Checks how the work of assignments is spread over days and which days then ask too much of a
 * resource. The first tests load a single assignment and print its days, the later ones add up
 * several tasks of one resource and pass the same project on to the search for overallocated days.
 * Days and shares are parallel lists, so a share belongs to the day at the same place.
 */
import { expect, it } from 'vitest';
import type { Activity } from '../../schedule/activity';
import { at, exampleAssignment, exampleProject, exampleResource } from '../../schedule/example-project.fixture';
import type { Schedule } from '../../schedule/schedule';
import { dailyLoadingOf, resourceDailyLoading } from './daily-loading';
import { overallocatedDays } from './overallocations';

const dated = (start: string, finish: string): Partial<Activity> => ({ start: at(start), finish: at(finish) });

/** What twelve hours of work on a task come to by day: "03-13 8". */
function told(task: Partial<Activity>): string[] {
  // The budget of 99 differs from the 12 hours left on purpose: it must not show up in the shares.
  const work = exampleAssignment('A', 'crew', { budgetQty: 99, remainingQty: 12 });
  const { days, shares } = dailyLoadingOf(exampleProject({ A: task }, [], { assignments: [work] }), [work]);
  return days.map((day, place) => `${new Date(day).toISOString().slice(5, 10)} ${shares[place]}`);
}

// Work follows the working hours within the dates: 4 on Friday afternoon and 2 on Monday morning
// split 12 hours into 8 and 4. Where the dates hold no working time, everything falls on the day
// of the start, so that no work is lost.
it.each([
  ['from Friday noon to Monday', dated('2026-03-13 13:00', '2026-03-16 10:00'), ['03-13 8', '03-16 4']],
  ['of a moment', dated('2026-03-13 17:00', '2026-03-13 17:00'), ['03-13 12']],
  ['over a free weekend', dated('2026-03-14 08:00', '2026-03-15 17:00'), ['03-14 12']],
  ['without dates', {}, []],
  ['of inactive tasks', { ...dated('2026-03-13 08:00', '2026-03-13 17:00'), inactive: true }, []],
])('lists the work by day %s', (_, task, expected) => {
  expect(told(task)).toEqual(expected);
});

it('stops after some years when one was mistyped', () => {
  // The finish lies 900 years after the start. Without a limit, the list would grow with the
  // mistyped year.
  expect(told(dated('2026-03-13', '2926-03-13'))).toHaveLength(3714);
});

it('keeps what was done before the status date apart from what is left', () => {
  const start = at('2026-06-01 08:00');
  const begun = { status: 'in-progress', start, actualStart: start } as const;
  const project = exampleProject(
    {
      Frame: { ...begun, hours: 80, remainingDurationHours: 40, finish: at('2026-06-19 17:00') },
      Meetings: { ...begun, hours: 160, remainingDurationHours: 120, finish: at('2026-07-03 17:00') },
    },
    [],
    {
      dataDate: at('2026-06-15 08:00'),
      resources: [exampleResource('Carpenter')],
      assignments: [
        exampleAssignment('Frame', 'Carpenter', { actualQty: 40, remainingQty: 40 }),
        exampleAssignment('Meetings', 'Carpenter', { actualQty: 10, remainingQty: 30 }),
      ],
    },
  );
  const { shares } = resourceDailyLoading(project, 'Carpenter');
  // Ten working days before the status date carry 40 / 10 + 10 / 10 = 5 hours. The next five carry
  // 40 / 5 + 30 / 15 = 10, and the last ten just the 2 of the meetings.
  const [done, both, meetings] = [5, 10, 2].map((hours, place) => Array<number>([10, 5, 10][place]).fill(hours));
  expect(shares.map((hours) => Math.round(hours * 100) / 100)).toEqual([...done, ...both, ...meetings]);
  expect(overallocatedDays(project).get('Carpenter')).toEqual([15, 16, 17, 18, 19].map((day) => at(`2026-06-${day}`)));
});

/** Two tasks on Monday and Tuesday, a milestone on Monday and an inactive task, all with the same people. */
function busy(milestoneHours: number, maxUnitsPerHour?: number): Schedule {
  // A and B bring 10 + 6 hours over two days, exactly 8 a day, so the milestone's hours decide
  // whether Monday is too full. The 900 hours of the inactive task must not count.
  const twoDays = { hours: 16, ...dated('2026-03-09 08:00', '2026-03-10 17:00') };
  const limit = maxUnitsPerHour === undefined ? {} : { maxUnitsPerHour };
  return exampleProject(
    {
      A: twoDays,
      B: twoDays,
      M: { type: 'milestone', ...dated('2026-03-09 08:00', '2026-03-09 08:00') },
      X: { ...twoDays, inactive: true },
    },
    [],
    {
      resources: [exampleResource('crew', limit), exampleResource('sand', { type: 'material' })],
      assignments: [
        exampleAssignment('A', 'crew', { remainingQty: 10 }),
        exampleAssignment('B', 'crew', { remainingQty: 6 }),
        exampleAssignment('M', 'crew', { remainingQty: milestoneHours }),
        exampleAssignment('X', 'crew', { remainingQty: 900 }),
        exampleAssignment('A', 'sand', { remainingQty: 900 }),
      ],
    },
  );
}

it.each([
  [0.005, undefined, undefined],
  [0.02, undefined, [at('2026-03-09')]],
  [0.02, 2, undefined],
  [0, 0.5, [at('2026-03-09'), at('2026-03-10')]],
])('finds the days with more than a day of work: %s hours more, %s at a time', (more, maxUnits, days) => {
  // A day is too full above 8 hours times the units at a time: 8.005 is still let through, 8.02 is
  // not, and at 2 units the limit is 16. Half a unit allows 4, so both days exceed it. Undefined
  // means that the crew has no entry at all.
  expect(overallocatedDays(busy(more, maxUnits)).get('crew')).toEqual(days);
  expect(overallocatedDays(busy(more, maxUnits)).has('sand')).toBe(false);
});
