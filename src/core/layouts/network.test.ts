/*
 * Checks three things with small example projects: how links and starts put activities into
 * columns, when a lasting layout function hands back the same object, and how far a trace follows
 * links. Expected columns are written as strings of codes, so one comparison covers both the
 * column and the order within it.
 */
import { expect, test } from 'vitest';
import { at, exampleProject } from '../schedule/example-project.fixture';
import type { Schedule } from '../schedule/schedule';
import { lastingNetwork, layoutNetwork, type NetworkLayout } from './network';
import { traceSet } from './trace-logic';

/** The Activity IDs by column. */
const columnsOf = ({ columns }: NetworkLayout) =>
  columns.map((column) => column.map(({ id }) => id.slice(3)).join(' '));
const ids = (...codes: string[]) => new Set(codes.map((code) => `id-${code}`));
/**
 * None has a start, so within a column the codes alone decide the order.
 */
const unlinked = { A: {}, B: {}, C: {}, D: {} };

// In the loop case B waits for A and C, and only A is ever settled: B gets column 1 from A, while
// C and D keep column 0. In the partial case B is not shown, so both its links drop out and A and
// C share a column.
test.each<[string, Schedule, string[], Set<string>?]>([
  ['after the longest chain', exampleProject(unlinked, ['A FS B', 'B SS C', 'A FS C', 'A FS B']), ['A D', 'B', 'C']],
  ['a part of the project', exampleProject(unlinked, ['A FS B', 'B FS C']), ['A C'], ids('C', 'A')],
  [
    'by start, then by the number in the ID; without a start first',
    exampleProject({ A11: { start: at('2026-03-09') }, A3: { start: at('2026-03-10') }, A10: {}, A2: {} }),
    ['A2 A10 A11 A3'],
  ],
  ['on a loop and behind it', exampleProject(unlinked, ['A FS B', 'B FS C', 'C FS B', 'C FS D']), ['A C D', 'B']],
  ['linked to itself or to what is gone', exampleProject({ A: {}, B: {} }, ['A FS A', 'X FS B', 'A FS Y']), ['A B']],
  ['nothing', exampleProject({}), []],
])('a network: %s', (_, schedule, expected, only) => {
  const layout = layoutNetwork(schedule, only);
  expect(columnsOf(layout)).toEqual(expected);
  // `toBe` demands the same object, not an equal one, in the map and in the columns.
  for (const box of layout.boxes.values()) expect(layout.columns[box.col][box.row]).toBe(box);
});

test('the layout is the very same until a box moves', () => {
  const layoutOf = lastingNetwork();
  const schedule = exampleProject(unlinked, ['A FS B', 'B FS C']);
  const layout = layoutOf(schedule, null);
  const withFirst = (change: object): Schedule => ({
    ...schedule,
    activities: schedule.activities.map((activity, place) => (place === 0 ? { ...activity, ...change } : activity)),
  });
  // The new link makes the layout run again, but C already stood in column 2, so the old object is
  // returned.
  const linked = exampleProject(unlinked, ['A FS B', 'B FS C', 'A FS C']);
  for (const edited of [withFirst({ name: 'New' }), linked]) expect(layoutOf(edited, null)).toBe(layout);
  // D has no start and counts as 0, so it now comes before A with 5.
  expect(columnsOf(layoutOf(withFirst({ start: 5 }), null))).toEqual(['D A', 'B', 'C']);
});

test('logic is traced by levels on both sides', () => {
  const links = ['A FS B', 'B FS C', 'C FS D', 'D FS E', 'X FS C', 'X FS Y'];
  const schedule = exampleProject({}, links);
  const traced = (...levels: [number, number]) => traceSet(schedule, 'id-C', ...levels);
  expect(traced(0, 0)).toEqual(ids('C'));
  expect(traced(1, 1)).toEqual(ids('C', 'B', 'X', 'D'));
  // Y follows from X, which was reached backward and is not followed forward.
  expect(traced(9, 9)).toEqual(ids('C', 'B', 'X', 'A', 'D', 'E'));
});
