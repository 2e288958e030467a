import { beforeEach, expect, test } from 'vitest';
import { inSheet } from '../../commands/tasks/clipboard';
import { deleteActivities } from '../../core/edits/activity-sets';
import { exampleProject, linkTexts } from '../../core/schedule/example-project.fixture';
import { mspUiStore } from '../../state/msp-ui-store';
import { projectStore } from '../../state/project-store';
import { pasteIntoSheet } from './paste-rows';

const state = projectStore.getState;
const namesAndDays = () =>
  state().schedule!.activities.map(({ name, originalDurationHours }) => `${name} ${originalDurationHours! / 8}`);

/** The rows: 1 House, 2 Dig, 3 Slab, 4 Walls, 5 Roof. */
function house() {
  const wbs = [{ id: 'house', parentId: null, code: 'H', name: 'House', seq: 0 }];
  const task = (name: string) => ({ name, wbsId: 'house', hours: 40 });
  const tasks = { A: task('Dig'), B: task('Slab'), C: task('Walls'), D: task('Roof') };
  return exampleProject(tasks, ['A FS B', 'B FS C', 'C FS D'], { wbs });
}

beforeEach(() => {
  projectStore.setState(projectStore.getInitialState());
  mspUiStore.setState(mspUiStore.getInitialState());
  state().setSchedule(house());
  state().setActivitySelection(new Set(['id-A']), 'id-A');
});

const paste = (...lines: string[]) => pasteIntoSheet(lines.map((line) => line.replaceAll(' | ', '\t')).join('\r\n'));
const titles = 'ID | Duration | Task Name | Predecessors | Remark';

test('lines with a task ID go to the rows that they are about, in any order, and one without a row is named', () => {
  state().setGanttFilter({ text: 'Dig' });
  paste(titles, '5 | 2d | Roof | 3 | early', '9 | 1d | Helipad | | ', '1 | 20d | Villa | | ', '3 | 4d | Raft | 2 | ');
  expect([namesAndDays(), state().schedule!.wbs[0].name]).toEqual([['Dig 5', 'Raft 4', 'Walls 5', 'Roof 2'], 'Villa']);
  expect(linkTexts(state().schedule!)).toEqual(['A FS B', 'B FS C', 'B FS D']);
  expect([state().status, state().past.length]).toEqual(['Pasted 3 rows. Not in the project: 9 Helipad.', 1]);
});

test('rows that have moved since are found by their names, and keep their links', () => {
  state().setSchedule(deleteActivities(house(), ['id-B']));
  paste(titles, '5 | 2d | Roof | 4 | ', '4 | 3d | Walls | 3 | ', '3 | 4d | Slab | 2 | ', '2 | 1d | Dig | | ');
  expect([namesAndDays(), linkTexts(state().schedule!)]).toEqual([['Dig 1', 'Walls 3', 'Roof 2'], ['C FS D']]);
  expect(state().status).toBe(
    'Pasted 3 rows. Not in the project: 3 Slab. Predecessors are left out: tasks have got other IDs since these were copied.',
  );
});

test('a line about a task that is gone changes none that has its ID now', () => {
  state().setSchedule(deleteActivities(house(), ['id-B']));
  for (const lines of [
    ['3 | 4d | Slab | 2 | '],
    ['2 | 1d | Dig | | ', '3 | 4d | Slab | 2 | ', '5 | 2d | Roof | 4 | '],
  ]) {
    paste('Copied on Monday | | | | ', titles, ...lines);
    expect(state().status).toContain('Not in the project: 3 Slab.');
    expect(state().schedule!.activities.map(({ name }) => name)).toEqual(['Dig', 'Walls', 'Roof']);
  }
});

test('lines that were copied here are about the rows that had their IDs then, and only edited cells change', () => {
  const [dig, slab, ...others] = house().activities;
  state().setSchedule({ ...house(), activities: [dig, { ...slab, name: 'Dig' }, ...others] });
  state().setActivitySelection(new Set(['id-A', 'id-B', 'id-C', 'id-D']), 'id-A');
  const copied = inSheet.text();
  expect(copied.split('\r\n')).toHaveLength(5);
  state().commit(deleteActivities(state().schedule!, ['id-A']), 'Delete task');
  state().updateActivity('id-C', { originalDurationHours: 8, remainingDurationHours: 8 });
  // Each task gets the name of the next one.
  paste('ID | Duration | Task Name', '2 | 9d | Dig', '3 | 4d | Walls', '4 | 5 days | Roof', '5 | 5 days | Gable');
  expect(namesAndDays()).toEqual(['Walls 4', 'Roof 1', 'Gable 5']);
  expect(state().status).toBe('Pasted 3 rows. Not in the project: 2 Dig.');
  paste(titles, '4 |  |  | 3 | ');
  expect(linkTexts(state().schedule!)).toEqual(['B FS C', 'C FS D']);
  paste(titles, '5 |  |  | 3 | ');
  expect(linkTexts(state().schedule!)).toEqual(['B FS C', 'C FS D']);
  expect(state().status).toContain('Predecessors are left out: tasks have got other IDs');
});

test('rows of an earlier copy come back to their tasks, and a line that was added there is named', () => {
  const select = (...ids: string[]) => state().setActivitySelection(new Set(ids), ids[0]);
  select('id-A', 'id-B');
  const copied = inSheet.text();
  state().commit(deleteActivities(state().schedule!, ['id-A']), 'Delete task');
  select('id-B', 'id-C');
  inSheet.text();
  const after = state().schedule;
  pasteIntoSheet(copied);
  expect(state().schedule).toEqual(after);
  pasteIntoSheet(`${copied.replace('Slab', 'Raft')}\r\n\t\t\tBrand new`);
  expect(namesAndDays()).toEqual(['Raft 5', 'Walls 5', 'Roof 5']);
  expect(state().status).toContain('Not in the project: 2 Dig');
});
