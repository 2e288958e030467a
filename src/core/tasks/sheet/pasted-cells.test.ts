/*
 * Pastes lines of cells into a small project and checks the tasks, links and refusals that result.
 * The first test mixes existing rows with new ones, the second brings task IDs from elsewhere.
 */
import { expect, test } from 'vitest';
import { exampleProject, linkTexts } from '../../schedule/example-project.fixture';
import { columnByKey } from './columns';
import { withPastedCells } from './pasted-cells';

test('cells from a spreadsheet are typed into the rows of the sheet, and below them into new tasks', () => {
  const wbs = [{ id: 'S', parentId: null, code: 'S', name: 'Site', seq: 0 }];
  const project = exampleProject({ A: { wbsId: 'S' } }, [], { wbs });
  // The summary task takes its name but not "9d", and the empty cell leaves Dig its 40 hours. The
  // line without a name makes no task and uses up no id, so Cure becomes "new-2".
  const cells = [
    ['Works', '9d', ''],
    ['Dig', '', ''],
    ['Pour', '2 days', '2'],
    ['', '3d', ''],
    ['Cure', 'soon', '3FS+1d'],
  ];
  let ids = 0;
  const pasted = withPastedCells(project, cells, {
    columns: ['name', 'duration', 'pred'].map((key) => columnByKey(key)!),
    rows: [{ kind: 'wbs', id: 'S' }, { kind: 'activity', id: 'id-A' }, 'new', 'new', 'new'],
    lastRow: { kind: 'activity', id: 'id-A' },
    makeId: () => `new-${++ids}`,
    now: 0,
  });
  expect(pasted.schedule.wbs[0].name).toBe('Works');
  expect(pasted.schedule.activities).toMatchObject([
    { name: 'Dig', originalDurationHours: 40 },
    { name: 'Pour', originalDurationHours: 16, wbsId: 'S' },
    { name: 'Cure', originalDurationHours: 8, wbsId: 'S' },
  ]);
  expect(linkTexts(pasted.schedule)).toEqual(['A FS T2', 'T2 FS+8 T3']);
  expect(pasted.taskIds).toEqual(['id-A', 'new-1', 'new-2']);
  expect(pasted.refusals).toEqual(['"soon" is not a duration. Use e.g. 5d, 2w or 16h.']);
});

// Old IDs 3 and 4 become 1 and 2, so "3SS+1d" is read as "1SS+1d". Predecessors 1 and 2 were not
// copied and are dropped.
test('lines from another project keep the links among them', () => {
  const lines = [
    ['3', 'Dig', '2'],
    ['4', 'Pour', '3SS+1d,1'],
  ];
  let ids = 0;
  const { schedule } = withPastedCells(exampleProject({}), lines, {
    columns: ['id', 'name', 'pred'].map((key) => columnByKey(key)!),
    rows: ['new', 'new'],
    lastRow: null,
    makeId: () => `new-${++ids}`,
    now: 0,
  });
  expect(linkTexts(schedule)).toEqual(['T1 SS+8 T2']);
});
