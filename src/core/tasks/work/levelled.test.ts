/*
 * Checks that levelling, capacity planning and the list of overallocations agree on who has too
 * much to do. One project overloads four resources, each in its own way; it is scheduled, judged
 * by all three, levelled, and judged again.
 */
import { expect, test } from 'vitest';
import { standardCalendar } from '../../calendar/calendar';
import { capacityOfProjects, isOverCapacity, projectDemand } from '../../company/capacity';
import { levelResources } from '../../engine/leveling';
import { summarizeOverloads } from '../../engine/overloads';
import { scheduleProject } from '../../engine/schedule-project';
import {
  at,
  exampleAssignment,
  exampleCalendar,
  exampleProject,
  exampleResource,
} from '../../schedule/example-project.fixture';
import type { Assignment } from '../../schedule/resources';
import type { Schedule } from '../../schedule/schedule';
import { overallocatedDays } from './overallocations';

const tenHours = { ...exampleCalendar(Array(4).fill('7-17'), 'ten'), hoursPerDay: 10 };

/**
 * One of the two fitters is gone from July on, so walls that are pushed back out of June meet a
 * lower limit.
 */
const oneFromJuly = [{ from: at('2026-07-01'), pricePerUnit: 0, maxUnitsPerHour: 1 }];

/** Each has more to do in June than there is. */
const resources = [
  exampleResource('Fitters', { maxUnitsPerHour: 2, rates: oneFromJuly }),
  exampleResource('Mason', { maxUnitsPerHour: 1 }),
  exampleResource('Painters', { maxUnitsPerHour: 2 }),
  exampleResource('Rigger', { maxUnitsPerHour: 1, calendarId: 'ten' }),
];
/**
 * The special fields come last and can add to or replace the amounts, as the curve does for the
 * painters.
 */
const work = (code: string, resourceId: string, remainingQty: number, special: Partial<Assignment> = {}) =>
  exampleAssignment(code, resourceId, { budgetQty: remainingQty, remainingQty, ...special });

const rigging = { hours: 80, calendarId: 'ten' };
const wall = { hours: 80 };
/**
 * The riggers' tasks last 8 days of 10 hours, the walls 10 days of 8. Outside asks for 200 / 160 =
 * 1.25 painters, so together with Inside it exceeds the two there are.
 */
const project = exampleProject(
  {
    R1: rigging,
    R2: rigging,
    R3: rigging,
    ...{ W1: wall, W2: wall, W3: wall, W4: wall, W5: wall, W6: wall },
    Inside: { hours: 160 },
    Outside: { hours: 160 },
    // After two days, the concrete sets for three.
    Cast: { hours: 80, splits: [{ at: 16, gap: 24 }] },
    Stairs: { hours: 24 },
    Plaster: { hours: 80 },
  },
  [],
  {
    dataDate: at('2026-06-01'),
    calendars: [standardCalendar(), tenHours],
    resources,
    assignments: [
      ...['R1', 'R2', 'R3'].map((code) => work(code, 'Rigger', 80)),
      ...['W1', 'W2', 'W3', 'W4', 'W5', 'W6'].map((code) => work(code, 'Fitters', 80)),
      work('Inside', 'Painters', 160, { curveId: 'std-bell' }),
      work('Outside', 'Painters', 200),
      work('Cast', 'Mason', 80),
      work('Stairs', 'Mason', 24),
      work('Plaster', 'Mason', 80),
    ],
  },
);

/** Who has too much to do, as each window tells it. */
function tooMuch(schedule: Schedule) {
  const { months, rows } = capacityOfProjects([projectDemand(schedule)], 'resource');
  // The first and last lists hold ids and the second holds labels, so comparing all three with the
  // same ids relies on the sample resources having labels equal to their ids.
  return {
    levelling: summarizeOverloads(schedule).flatMap(({ resourceId, days }) => (days > 0 ? resourceId : [])),
    capacityPlanning: rows
      .filter((row) => months.some((_, month) => isOverCapacity(row, month)))
      .map(({ label }) => label),
    overallocations: [...overallocatedDays(schedule).keys()],
  };
}

test('once a project is levelled without a warning, no window says that anybody has too much to do', () => {
  const before = scheduleProject(project).schedule;
  const all = resources.map(({ id }) => id);
  // Without an overload at the outset, the empty lists after levelling would prove nothing.
  expect(tooMuch(before)).toEqual({ levelling: all, capacityPlanning: all, overallocations: all });
  const { schedule, warnings } = levelResources(before);
  expect(warnings).toEqual([]);
  expect(tooMuch(schedule)).toEqual({ levelling: [], capacityPlanning: [], overallocations: [] });
  // Cast works on 1 and 2 June and pauses from the 3rd to the 5th, which is just the 24 hours that
  // the stairs need. Levelling that ignored the split would put them elsewhere.
  const { start, finish } = schedule.activities.find(({ code }) => code === 'Stairs')!;
  expect([start, finish], 'the mason builds the stairs in the pause').toEqual([
    at('2026-06-03 08:00'),
    at('2026-06-05 17:00'),
  ]);
});
