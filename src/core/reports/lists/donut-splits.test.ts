/*
 * Runs the three splits over one small project and compares the slices as "id count" texts, so the
 * order of the slices and those that count zero are checked too. The second test changes only the
 * calendar of one activity.
 */
import { expect, it } from 'vitest';
import { standardCalendar, twentyFourHourCalendar } from '../../calendar/calendar';
import { exampleProject } from '../../schedule/example-project.fixture';
import type { Schedule } from '../../schedule/schedule';
import { donutSplits } from './donut-splits';

const counts = (schedule: Schedule, split: Parameters<typeof donutSplits>[1]) =>
  donutSplits(schedule, split).map(({ id, value }) => `${id} ${value}`);

/**
 * Hours sit on either side of the band limits: at eight hours a day, 7 is still zero, 8 and 80 are
 * low (1 and 10 days) and 81 is healthy. F has no float, G is complete, and H is a milestone,
 * which no split counts.
 */
const floats = {
  A: { totalFloatHours: -1, critical: true },
  B: { totalFloatHours: 7 },
  C: { totalFloatHours: 8 },
  D: { totalFloatHours: 80 },
  E: { totalFloatHours: 81, status: 'in-progress' },
  F: { totalFloatHours: null },
  G: { totalFloatHours: 0, status: 'complete', critical: true },
  H: { totalFloatHours: 0, type: 'milestone' },
} as const;

it('splits the work by status, and what is open of it by being critical and by days of float', () => {
  const project = exampleProject(floats);
  expect(counts(project, 'status')).toEqual(['complete 1', 'in-progress 1', 'not-started 5']);
  expect(counts(project, 'critical')).toEqual(['critical 1', 'other 5']);
  expect(counts(project, 'float')).toEqual(['negative 1', 'zero 1', 'low 2', 'healthy 1']);
});

// On a day of 24 hours, the 81 hours of E are 3.375 days, so E moves from healthy to low.
it('counts days by the calendar of each activity', () => {
  const calendars = [standardCalendar(), twentyFourHourCalendar()];
  const long = exampleProject({ ...floats, E: { ...floats.E, calendarId: '24x7' } }, [], { calendars });
  expect(counts(long, 'float')).toEqual(['negative 1', 'zero 1', 'low 3', 'healthy 0']);
});
