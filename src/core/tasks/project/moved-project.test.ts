/*
 * Checks that shifting a project carries its dates along by one offset. The builder below makes
 * the same project at any number of days from 1 March, so a moved project can be compared whole
 * with one built at the target.
 */
import { expect, test } from 'vitest';
import { at, exampleAssignment, exampleProject } from '../../schedule/example-project.fixture';
import type { Schedule } from '../../schedule/schedule';
import { movedProject } from './moved-project';

/** A project whose dates all lie some days after 1 March 2026, but for those that a move leaves alone. */
function project(days: number, deadlineDays = days): Schedule {
  // The offset is added here, so day(2) in project(7) is 10 March at 08:00.
  const day = (number: number) => at('2026-03-01 08:00') + (number + days) * 86_400_000;
  const constraint = (date: number) => ({ type: 'start-on-or-after', date }) as const;
  const buckets = [{ start: day(3), finish: day(4), qty: 8 }];
  const recorded = {
    complete: 1,
    underWay: {},
    ahead: { 'id-A': day(2) },
    uncounted: { 'id-B': { start: day(1), done: 8 } },
  };
  // The baseline start is a fixed date and the deadline has an offset of its own; both would
  // otherwise follow days and hide a wrong move.
  return exampleProject(
    {
      A: { start: day(0), finish: day(2), actualStart: day(0), actualFinish: day(2), baselineStart: at('2026-03-01') },
      B: {
        start: day(1),
        finish: day(9),
        constraint: constraint(day(1)),
        secondaryConstraint: constraint(day(2)),
        expectedFinish: day(9),
        suspendDate: day(3),
        resumeDate: day(4),
        deadline: day(9) + (deadlineDays - days) * 86_400_000,
      },
      C: {},
    },
    ['A FS B'],
    {
      dataDate: day(2),
      plannedStart: day(0),
      earlierPlan: { dataDate: day(1), ...recorded },
      assignments: [exampleAssignment('B', 'r', { buckets })],
    },
  );
}

test('a project moves with all its dates, and with its deadlines if that is wanted', () => {
  // The first task of project(0) starts on 1 March at 08:00, so this is a shift of exactly seven
  // days.
  const start = at('2026-03-08 08:00');
  expect(movedProject(project(0), start, true)).toEqual(project(7));
  // Everything is seven days later except the deadline, which stays at 10 March.
  expect(movedProject(project(0), start, false)).toEqual(project(7, 0));
  // Without a dated task there is nothing to measure from, and project(7) already starts then.
  // Both must come back as the same object, not as an equal copy.
  for (const unmoved of [exampleProject({ A: {} }), project(7)])
    expect(movedProject(unmoved, start, true)).toBe(unmoved);
});

test('the end that a project must keep moves as a deadline, and always when it is planned back from there', () => {
  const mustFinishBy = at('2026-04-01');
  // The first task starts on 1 March at 08:00, so each call shifts by one day.
  const moved = (scheduleFrom: 'start' | 'finish', moveDeadlines: boolean) =>
    movedProject({ ...project(0), mustFinishBy, scheduleFrom }, at('2026-03-02 08:00'), moveDeadlines).mustFinishBy;
  expect([moved('start', false), moved('start', true), moved('finish', false)]).toEqual([
    mustFinishBy,
    at('2026-04-02'),
    at('2026-04-02'),
  ]);
});
