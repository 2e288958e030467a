/*
 * Checks the columns of the network diagram, their order inside, and when a layout is kept. The
 * cases compare columns as strings of task codes; the later tests look at the size of a very long
 * chain and at the identity of the layout object.
 */
import { expect, test } from 'vitest';
import { at, exampleProject } from '../../schedule/example-project.fixture';
import type { Schedule } from '../../schedule/schedule';
import { lastingNetworkDiagram, layoutNetworkDiagram } from './network-diagram';

const columnsOf = (schedule: Schedule) =>
  layoutNetworkDiagram(schedule).columns.map((column) => column.map(({ id }) => id.slice(3)).join(' '));
const monday = { start: at('2026-03-09') };
const tuesday = { start: at('2026-03-10') };

// In the first case, C follows both A in column 0 and B in column 1, so it stands in column 2; the
// kind of link makes no difference. The unknown X leaves D in column 0. In the loop, B counts C as
// 0 and gets column 1, which puts C into 2 and D into 3.
test.each<[string, Schedule, string[]]>([
  [
    'after all predecessors, by start and then as the project lists them',
    exampleProject({ D: tuesday, A: monday, B: {}, C: tuesday, E: tuesday }, ['A FS B', 'B SS C', 'A FS C', 'X FS D']),
    ['A D E', 'B', 'C'],
  ],
  [
    'without summary and inactive tasks',
    exampleProject({ A: { type: 'wbs-summary' }, B: { inactive: true }, C: {}, D: {} }, ['A FS C', 'B FS C', 'C FS D']),
    ['C', 'D'],
  ],
  // C is asked for first, then its predecessor B, whose own predecessor C has no column yet.
  [
    'a loop',
    exampleProject({ A: {}, B: tuesday, C: monday, D: {} }, ['B FS C', 'C FS B', 'C FS D']),
    ['A', 'B', 'C', 'D'],
  ],
  ['nothing', exampleProject({}), []],
])('a network diagram: %s', (_, schedule, expected) => expect(columnsOf(schedule)).toEqual(expected));

test('a chain of any length is laid out', () => {
  const codes = Array.from({ length: 20_000 }, (_, place) => `A${place}`);
  // The links run against the order of the list: A1 leads to A0, A2 to A1. The first task looked
  // at thus has the whole chain before it, which would be too deep for nested calls.
  const links = codes.slice(1).map((code, place) => `${code} FS A${place}`);
  const { cols, boxes } = layoutNetworkDiagram(
    exampleProject(Object.fromEntries(codes.map((code) => [code, {}])), links),
  );
  expect([cols, boxes.get('id-A0')?.col]).toEqual([20_000, 19_999]);
});

test('a task that is made inactive leaves the diagram, and a new name keeps the very same one', () => {
  // The function remembers its last layout, so all calls here have to go through this one.
  const layoutOf = lastingNetworkDiagram();
  const schedule = exampleProject({ A: {}, B: {} }, ['A FS B']);
  const [first, ...rest] = schedule.activities;
  const withFirst = (change: object): Schedule => ({ ...schedule, activities: [{ ...first, ...change }, ...rest] });
  const layout = layoutOf(schedule);
  expect(layoutOf(withFirst({ name: 'New' }))).toBe(layout);
  expect(layoutOf(withFirst({ inactive: true })).boxes.size).toBe(1);
});
