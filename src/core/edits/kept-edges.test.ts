/*
 * Changes the working hours or the calendar of a small project and checks which times move along
 * with the edges of the day. A time at an edge follows it, while one in the middle of a day, or
 * one that has already happened, keeps its hour. Where hours are typed in several steps, the
 * project from before the first step goes in as the third argument.
 */
import { expect, test } from 'vitest';
import { mergeProjects } from '../merged-projects/merge';
import { splitProjects } from '../merged-projects/split';
import { at, exampleCalendar, exampleProject } from '../schedule/example-project.fixture';
import type { Schedule } from '../schedule/schedule';
import { patchActivity } from './change-activities';
import { withKeptEdges } from './kept-edges';

/* The data date is Monday 9 March 2026, 08:00. */

const thursday = (clock: string) => at(`2026-03-12 ${clock}`);
const project = exampleProject(
  {
    A: { deadline: thursday('17:00'), constraint: { type: 'start-on', date: thursday('08:00') } },
    B: { deadline: thursday('12:00'), status: 'in-progress', actualStart: thursday('08:00') },
    C: { taskMode: 'manual', start: thursday('08:00'), finish: thursday('17:00') },
    // Without a run, work ends where it begins.
    D: { start: thursday('08:00'), finish: thursday('08:00') },
  },
  [],
  { mustFinishBy: thursday('17:00') },
);

/** The project with other hours from Monday to Friday. */
function working(schedule: Schedule, hours: string): Schedule {
  return { ...schedule, calendars: [exampleCalendar(Array(5).fill(hours))] };
}

/**
 * B stays as it was: noon is no end of its day, and its actual start has happened. D has no
 * length, so its finish follows its start; judged as a day's end, 08:00 would stay behind at
 * 08:00.
 */
const early = {
  A: { deadline: thursday('16:00'), constraint: { type: 'start-on', date: thursday('07:00') } },
  B: { deadline: thursday('12:00'), actualStart: thursday('08:00') },
  C: { start: thursday('07:00'), finish: thursday('16:00') },
  D: { start: thursday('07:00'), finish: thursday('07:00') },
};

test('with other hours, what stood at the edge of a day stays there, and a typed hour too', () => {
  const moved = { dataDate: at('2026-03-09 07:00'), mustFinishBy: thursday('16:00') };
  expect(withKeptEdges(project, working(project, '7-12, 13-16'))).toMatchObject({
    ...moved,
    activities: Object.values(early),
  });
  // On the way to "7-12, 13-16", the day ends at noon.
  const halfTyped = withKeptEdges(project, working(project, '7-12'));
  // Halfway, B's deadline at noon is also the end of the day. Measured against that state it would
  // go on to 16:00; measured against `project`, whose day ends at 17:00, it stays.
  const typed = withKeptEdges(halfTyped, working(halfTyped, '7-12, 13-16'), project);
  expect(typed).toMatchObject({ ...moved, activities: Object.values(early) });
  expect(withKeptEdges(typed, working(typed, '8-12, 13-17'), project)).toEqual(project);
});

test('the same goes for an activity that gets another calendar', () => {
  const [site] = project.calendars;
  const two = { ...project, calendars: [site, { ...working(project, '7-12, 13-16').calendars[0], id: 'early' }] };
  // The list of calendars stays the same here, so it is the changed activity that leads to a new
  // look at the project's own days.
  const after = withKeptEdges(two, patchActivity(two, 'id-A', { calendarId: 'early' }));
  expect(after.activities[0]).toMatchObject(early.A);
  // Somebody begins at 07:00 now, but others still end at 17:00.
  expect(after).toMatchObject({ dataDate: at('2026-03-09 07:00'), mustFinishBy: thursday('17:00') });
});

test('each of the projects that are open together has its data date where its day begins', () => {
  const both = mergeProjects([{ schedule: project }, { schedule: project }]);
  const after = withKeptEdges(both, working(both, '7-12, 13-16'));
  expect(after.activities[0]).toMatchObject(early.A);
  expect(splitProjects(after).map(({ schedule }) => schedule.dataDate)).toEqual(Array(2).fill(at('2026-03-09 07:00')));
});

test('a status date that is the end of its day stays that, also in the plan before it', () => {
  const earlierPlan = { dataDate: at('2026-03-11 17:00'), complete: 0, underWay: {} };
  const done = { ...project, dataDate: thursday('17:00'), earlierPlan };
  const halfTyped = withKeptEdges(done, working(done, '7-12'));
  const typed = withKeptEdges(halfTyped, working(halfTyped, '7-12, 13-18'), done);
  // 17:00 is not where the day begins, so the status date is recognised by the other edge. Both
  // dates pass through noon and still reach 18:00, as they are compared with `done`.
  expect([typed.dataDate, typed.earlierPlan?.dataDate]).toEqual([thursday('18:00'), at('2026-03-11 18:00')]);
});

test('a data date that has moved on between two keys is not moved back', () => {
  const early = withKeptEdges(project, working(project, '7-12, 13-16'));
  const moved = { ...early, dataDate: thursday('07:00') };
  // `project` still has its data date on Monday. As that is another day, the edges are taken from
  // `moved` instead, where Thursday 07:00 begins the day and becomes 06:00; otherwise the date
  // would fall back to Monday.
  expect(withKeptEdges(moved, working(moved, '6-12, 13-15'), project).dataDate).toBe(thursday('06:00'));
});
