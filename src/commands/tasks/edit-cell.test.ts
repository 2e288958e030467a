/*
 * Checks what edits in the task sheet leave behind: their result, the undo steps and the status
 * line. Each test starts from a store that is reset and given two tasks with the same dates under
 * one summary task.
 */
import { beforeEach, expect, test } from 'vitest';
import { at, exampleProject, linkTexts } from '../../core/schedule/example-project.fixture';
import { projectStore } from '../../state/project-store';
import { editTaskCell, editTaskDate, editTaskField, renameSummaryTask } from './edit-cell';

const state = projectStore.getState;
const undoLabels = () => state().past.map(({ label }) => label);

beforeEach(() => {
  const planned = { start: at('2026-03-09 08:00'), finish: at('2026-03-13 17:00') };
  const wbs = [{ id: 'S', parentId: null, code: 'S', name: 'Summary', seq: 1 }];
  // The reset empties the undo list, which the tests compare as a whole; setSchedule adds no step
  // to it.
  projectStore.setState(projectStore.getInitialState());
  state().setSchedule(exampleProject({ A: planned, B: planned }, [], { wbs }));
});

test('each edit of a cell is one undo step, and what changes nothing is none', () => {
  expect(editTaskCell('id-B', 'pred', '1')).toBeNull();
  // Monday 9 to Friday 13 March is five days already, so this is accepted but leaves no undo step.
  expect(editTaskCell('id-B', 'duration', '5 days')).toBeNull();
  expect(editTaskDate('id-B', 'finish', at('2026-03-16'))).toBeNull();
  expect(editTaskField('id-B', 'Zone', 'North')).toBeNull();
  renameSummaryTask('S', ' Roof ');
  // A blank name is passed over, and the name before it stays, trimmed to "Roof".
  renameSummaryTask('S', ' ');
  expect(undoLabels()).toEqual(['Edit pred', 'Edit finish', 'Rename summary task']);
  expect(linkTexts(state().schedule!)).toEqual(['A FS B']);
  expect(state().schedule!.wbs[0].name).toBe('Roof');
});

test('a refusal is given back and stands in the status line until something is taken', () => {
  // With no working hours in the week, three days cannot be turned into a duration.
  const calendar = { ...state().schedule!.calendars[0], id: 'none', name: 'Idle', week: [[], [], [], [], [], [], []] };
  state().setSchedule({ ...state().schedule!, calendars: [calendar], defaultCalendarId: 'none' });
  for (const [key, text, sentence] of [
    ['pred', '9', 'There is no task 9.'],
    ['duration', '3d', 'Calendar "Idle" has no working time'],
  ] as const) {
    expect(editTaskCell('id-B', key, text)).toBe(sentence);
    expect(state().status).toBe(sentence);
  }
  expect(undoLabels()).toEqual([]);
  expect(editTaskCell('id-B', 'name', 'Walls')).toBeNull();
  expect(state().status).toBe('');
});
