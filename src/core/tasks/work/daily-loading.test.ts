import { expect, it } from 'vitest';
import { standardCalendar } from '../../calendar/calendar';
import { type Activity, makeActivity } from '../../schedule/activity';
import { at, exampleAssignment, exampleProject, exampleResource } from '../../schedule/example-project.fixture';
import type { Schedule } from '../../schedule/schedule';
import { assignmentDailyLoading, dailyWorkingHours } from './daily-loading';
import { overallocatedDays } from './overallocations';

const dated = (start: string, finish: string): Partial<Activity> => ({ start: at(start), finish: at(finish) });

it.each([
  ['from Friday noon to Monday', dated('2026-03-13 13:00', '2026-03-16 10:00'), ['03-13 4', '03-16 2']],
  ['of a moment', dated('2026-03-13 17:00', '2026-03-13 17:00'), ['03-13 0']],
  ['over a free weekend', dated('2026-03-14 08:00', '2026-03-15 17:00'), ['03-14 0']],
  ['without dates', {}, []],
])('lists the working hours by day %s', (_, dates, expected) => {
  const { days, hours } = dailyWorkingHours(makeActivity({ code: 'A', name: '', ...dates }), standardCalendar());
  expect(days.map((day, place) => `${new Date(day).toISOString().slice(5, 10)} ${hours[place]}`)).toEqual(expected);
});

it('stops at ten years of working days when a year was mistyped', () => {
  const task = makeActivity({ code: 'A', name: '', ...dated('2026-03-13', '2926-03-13') });
  expect(dailyWorkingHours(task, standardCalendar()).days).toHaveLength(3700);
});

/** Two tasks on Monday and Tuesday, a milestone on Monday and an inactive task, all with the same people. */
function busy(milestoneHours: number, maxUnitsPerHour?: number): Schedule {
  const twoDays = dated('2026-03-09 08:00', '2026-03-10 17:00');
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
        exampleAssignment('A', 'crew', { budgetQty: 90, actualQty: 4, remainingQty: 6 }),
        exampleAssignment('B', 'crew', { budgetQty: 6 }),
        exampleAssignment('M', 'crew', { budgetQty: milestoneHours }),
        exampleAssignment('X', 'crew', { budgetQty: 900 }),
        exampleAssignment('A', 'sand', { budgetQty: 900 }),
      ],
    },
  );
}

it('spreads what was and will be done over the days of the task, or else what was planned', () => {
  const schedule = busy(3);
  const told = schedule.assignments.map((assignment) => {
    const { quantity, shares } = assignmentDailyLoading(schedule, assignment);
    return `${assignment.id}: ${shares.map((share) => quantity * share)}`;
  });
  expect(told).toEqual(['A crew: 5,5', 'B crew: 3,3', 'M crew: 3', 'X crew: ', 'A sand: 450,450']);
});

it.each([
  [0.005, undefined, undefined],
  [0.02, undefined, [at('2026-03-09')]],
  [0.02, 2, undefined],
  [0, 0.5, [at('2026-03-09'), at('2026-03-10')]],
])('finds the days with more than a day of work: %s hours more, %s at a time', (more, maxUnits, days) => {
  expect(overallocatedDays(busy(more, maxUnits)).get('crew')).toEqual(days);
  expect(overallocatedDays(busy(more, maxUnits)).has('sand')).toBe(false);
});
