/*
 * Checks which tasks get a bar in the team plan, in what order and in which of two lanes. Small
 * projects are built from day numbers in March, and the bars are compared as short texts of code
 * and lane.
 */
import { expect, test } from 'vitest';
import type { Activity } from '../../schedule/activity';
import { at, exampleAssignment, exampleProject, exampleResource } from '../../schedule/example-project.fixture';
import { barsOfWorker, type TeamBar, unassignedBars, workers } from './team-plan';

/** A task from one day of March to another. */
const days = (start: number, finish: number, special: Partial<Activity> = {}) => ({
  start: at(`2026-03-${start} 08:00`),
  finish: at(`2026-03-${finish} 17:00`),
  ...special,
});

const placesOf = (bars: readonly TeamBar[]) => bars.map(({ task, lane }) => `${task.code} in ${lane}`);

test('the tasks of people and machines lie in two lanes, by start; those of nobody are listed while they are open', () => {
  const project = exampleProject(
    {
      Late: days(23, 25),
      Long: days(10, 20),
      Over: days(12, 13),
      Under: days(11, 18),
      Next: days(19, 20),
      Done: days(26, 27, { status: 'complete' }),
      Poured: days(10, 11),
      Handover: days(27, 27, { type: 'finish-milestone' }),
      Signed: days(10, 12, { status: 'complete' }),
      Undated: {},
      Second: days(16, 17),
      First: days(12, 13),
    },
    [],
    {
      resources: [exampleResource('Mason'), exampleResource('Concrete', { type: 'material' })],
      assignments: [
        ...['Late', 'Long', 'Over', 'Under', 'Next', 'Done', 'Gone'].map((code) => exampleAssignment(code, 'Mason')),
        exampleAssignment('Poured', 'Concrete'),
      ],
    },
  );
  expect(workers(project.resources).map(({ id }) => id)).toEqual(['Mason']);
  // Long holds lane 0 until the 20th, so Under, Over and Next go to lane 1, even where they
  // overlap there. Late starts after that and is back in lane 0. Gone has no task and gives no
  // bar.
  expect(placesOf(barsOfWorker(project, 'Mason'))).toEqual([
    'Long in 0',
    'Under in 1',
    'Over in 1',
    'Next in 1',
    'Late in 0',
    'Done in 0',
  ]);
  // Poured is missing because an assignment of a material counts too.
  expect(placesOf(unassignedBars(project))).toEqual(['First in 0', 'Second in 0']);
});

test('of very many tasks that nobody works on, the first 300 are listed', () => {
  const tasks = Array.from({ length: 310 }, (_, place) => [`T${place}`, { start: -place, finish: 0 }]);
  const bars = unassignedBars(exampleProject(Object.fromEntries(tasks)));
  // The tasks start in reverse order, so the cut must follow the sorting: T309 is earliest, and
  // place 299 holds T10.
  expect([bars.length, bars[0].task.code, bars[299].task.code]).toEqual([300, 'T309', 'T10']);
});
