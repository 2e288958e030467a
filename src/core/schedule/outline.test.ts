/*
 * Checks the order, depth and rolled-up dates of the outline rows, how the WBS tree treats broken
 * parent links, and when the Gantt filter counts an activity as late.
 */
import { expect, test } from 'vitest';
import { at, exampleProject } from './example-project.fixture';
import { matchesGanttFilter } from './gantt-filter';
import { wbsTree } from './lookups';
import { buildOutlineRows } from './outline';
import type { WbsNode } from './schedule';

const node = (id: string, parentId: string | null, seq = 0): WbsNode => ({ id, parentId, code: id, name: '', seq });

test('the outline lists activities before child elements and rolls up their dates', () => {
  const activities = {
    x: { wbsId: 'A', start: at('2026-03-10'), finish: at('2026-03-11') },
    y: { wbsId: 'A' },
    z: {},
    deep: { wbsId: 'B', start: at('2026-03-01'), finish: at('2026-03-20') },
  };
  // B is listed before its parent A, so the depths must come from the parent links and not from
  // the order of the list.
  const schedule = exampleProject(activities, [], { wbs: [node('B', 'A'), node('A', null, 1)] });
  const texts = (collapsed?: Set<string>) =>
    buildOutlineRows(schedule, 'current', collapsed).map((row) => `${row.depth} ${row.id.replace('id-', '')}`);
  // A missing start sorts as 0, which puts y before x.
  expect(texts()).toEqual(['0 z', '0 A', '1 y', '1 x', '1 B', '2 deep']);
  expect(texts(new Set(['A']))).toEqual(['0 z', '0 A']);
  // Row 1 is A: its own x covers only 10 to 11 March, and deep, one level further down in B,
  // widens that to 1 to 20 March.
  expect(buildOutlineRows(schedule, 'current')[1]).toMatchObject({ start: at('2026-03-01'), finish: at('2026-03-20') });
});

test('elements in a loop or without their parent stand at the top', () => {
  const { topDown, parentOf } = wbsTree([node('a', 'b'), node('b', 'a'), node('c', 'gone'), node('d', 'a')]);
  expect(topDown.map(({ id }) => id)).toEqual(['a', 'b', 'c', 'd']);
  // Being in a loop costs a its own parent, but not its child.
  expect(parentOf.get('d')?.id).toBe('a');
});

test('late is what ends more than half a day after its baseline', () => {
  const baselineFinish = at('2026-03-10 17:00');
  const late = (finish: string) =>
    matchesGanttFilter(exampleProject({ A: { baselineFinish, finish: at(finish) } }).activities[0], 'late');
  // Two hours over is within the half day; 08:00 the next morning is 15 hours over.
  expect([late('2026-03-10 19:00'), late('2026-03-11 08:00')]).toEqual([false, true]);
});
