/*
 * Checks pasting by titles and task IDs on a project of one summary task and four tasks, comparing
 * names, durations, links, the status line and undo steps. The first tests write their lines by
 * hand; the later group copies rows out of the sheet, alters the text and pastes it back. Copies
 * and pastes leave something behind that later pastes are compared with, so the order of the steps
 * within a test matters.
 */
import { beforeEach, describe, expect, test } from 'vitest';
import { runSchedule } from '../../commands/run-schedule';
import { inSheet } from '../../commands/tasks/clipboard';
import { deleteActivities } from '../../core/edits/activity-sets';
import {
  exampleAssignment,
  exampleProject,
  exampleResource,
  linkTexts,
} from '../../core/schedule/example-project.fixture';
import { indentRows } from '../../core/tasks/outline/indent-rows';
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
  // Sessions are counted on, as no two have one number.
  projectStore.setState({ ...projectStore.getInitialState(), session: state().session });
  mspUiStore.setState(mspUiStore.getInitialState());
  state().setSchedule(house());
  state().setActivitySelection(new Set(['id-A']), 'id-A');
});

const paste = (...lines: string[]) => pasteIntoSheet(lines.map((line) => line.replaceAll(' | ', '\t')).join('\r\n'));
const titles = 'ID | Duration | Task Name | Predecessors | Remark';

// The filter text matches only Dig, which must not keep the other tasks from being found. Roof
// names 3, which is Slab, as its predecessor, so C FS D gives way to B FS D. Four lines less the
// missing Helipad make 3 rows, all in one undo step.
test('lines with a task ID go to the rows that they are about, in any order, and one without a row is named', () => {
  state().setGanttFilter({ text: 'Dig' });
  paste(titles, '5 | 2d | Roof | 3 | early', '9 | 1d | Helipad | | ', '1 | 20d | Villa | | ', '3 | 4d | Raft | 2 | ');
  expect([namesAndDays(), state().schedule!.wbs[0].name]).toEqual([['Dig 5', 'Raft 4', 'Walls 5', 'Roof 2'], 'Villa']);
  expect(linkTexts(state().schedule!)).toEqual(['A FS B', 'B FS C', 'B FS D']);
  expect([state().status, state().past.length]).toEqual(['Pasted 3 rows. Not in the project: 9 Helipad.', 1]);
});

// Without Slab, Walls moves from 4 to 3 and Roof from 5 to 4. The 4 in the line of Roof meant
// Walls but is now Roof itself, so predecessors are dropped and C FS D stays.
test('rows that have moved since are found by their names, and keep their links', () => {
  state().setSchedule(deleteActivities(house(), ['id-B']));
  paste(titles, '5 | 2d | Roof | 4 | ', '4 | 3d | Walls | 3 | ', '3 | 4d | Slab | 2 | ', '2 | 1d | Dig | | ');
  expect([namesAndDays(), linkTexts(state().schedule!)]).toEqual([['Dig 1', 'Walls 3', 'Roof 2'], ['C FS D']]);
  expect(state().status).toBe(
    'Pasted 3 rows. Not in the project: 3 Slab. Predecessors are left out: tasks have got other IDs since these were copied.',
  );
});

// ID 3 belongs to Walls now, so going by the number alone would rename that to Slab. In the first
// round no other line could show the shift; in the second, two do. The line above the titles must
// be passed over.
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

const outdated = 'Predecessors are left out: tasks have got other IDs since these were copied.';
const chain = ['T1 FF+16 T3', 'T1 FS T2', 'T2 FS T3'];
/**
 * The expected links give a lag in hours, so 1FF+2d becomes FF+16. The 2w of Slab are expected as
 * 10 days.
 */
const plan = ['1 | Dig | 5d | ', '2 | Slab | 2w | 1', '3 | Walls | 15d | 1FF+2d;2'];

// Each case has its lines, the expected links and the end of the status line. In the last one,
// Walls has ID 4 but becomes row 3; that drops all links, even the one from 1 to 2, which would
// still fit.
test.each([
  ['as they stand', ['ID | Task Name | Duration | Predecessors', ...plan], chain, ''],
  [
    'under titles of other programs, with an empty line and an ID that is missing',
    ['id | Name | duration | Predecessors', plan[0], ' |  |  | ', plan[1].replace('2', ''), plan[2]],
    chain,
    '',
  ],
  [
    'that has no dates yet',
    ['ID | Start | Task Name | Duration | Predecessors', ...plan.map((line) => line.replace(' | ', ' | NA | '))],
    chain,
    '',
  ],
  [
    'without links where the tasks get other IDs',
    ['ID | Task Name | Duration | Predecessors', ...plan.with(2, '4 | Walls | 15d | 2')],
    [],
    ` ${outdated}`,
  ],
])('a plan without tasks takes the lines of a list %s', (_, lines, links, remark) => {
  // The summary task goes too, so that the first line becomes row 1, as its ID says.
  state().setSchedule({ ...house(), activities: [], relationships: [], assignments: [], wbs: [] });
  paste(...lines);
  expect(namesAndDays()).toEqual(['Dig 5', 'Slab 10', 'Walls 15']);
  expect(linkTexts(state().schedule!).sort()).toEqual(links);
  expect([state().status, state().past.length]).toEqual([`Pasted 3 rows.${remark}`, 1]);
});

describe('rows that were copied to a spreadsheet', () => {
  const select = (...ids: string[]) => state().setActivitySelection(new Set(ids), ids[0]);
  /** The copied text with other cells: for each line, by its place, what stands there instead of what. */
  const edited = (copied: string, ...edits: [line: number, was: string, now: string][]) => {
    const lines = copied.split('\r\n');
    for (const [place, was, now] of edits) lines[place] = lines[place].replace(`\t${was}`, `\t${now}`);
    return lines.join('\r\n');
  };
  let copied: string;
  beforeEach(() => {
    runSchedule();
    select('id-A', 'id-B', 'id-C', 'id-D');
    copied = inSheet.text();
  });

  test('give their tasks other names and durations, and leave alone what has changed here since', () => {
    state().commit(deleteActivities(state().schedule!, ['id-A']), 'Delete task');
    state().updateActivity('id-C', { originalDurationHours: 8, remainingDurationHours: 8 });
    select('id-B', 'id-C');
    // This newer copy has Walls with 1 day. The older text must still be compared with its own
    // copy, or its 5 days would pass for an edit.
    inSheet.text();
    const before = state().schedule;
    pasteIntoSheet(copied);
    expect(state().schedule).toBe(before);
    // Each task gets the name of the next one.
    const names: [number, string, string][] = [
      [2, 'Slab', 'Walls'],
      [3, 'Walls', 'Roof'],
      [4, 'Roof', 'Gable'],
    ];
    // In the line of Walls only the name differs from the copy, so the 1 day that was set here
    // survives, as Roof 1.
    pasteIntoSheet(edited(copied, ...names, [2, '5 days', '4 days']));
    expect(namesAndDays()).toEqual(['Walls 4', 'Roof 1', 'Gable 5']);
    expect(state().status).toBe('Pasted 3 rows. Not in the project: 2 Dig.');
    // Now the list pasted last is what counts: 5 days for Slab differs from the 4 there and is
    // taken, while 5 days for Walls is no change, so its 1 day stays.
    pasteIntoSheet(copied);
    expect(namesAndDays()).toEqual(['Slab 5', 'Walls 1', 'Roof 5']);
  });

  test('keep their tasks where lines were inserted or duplicated there', () => {
    const lines = edited(copied, [4, '5 days', '2 days']).split('\r\n');
    const helipad = lines[2].replace('Slab', 'Helipad');
    // The titles begin with letters and stay; Helipad gets 3, Slab 4, Walls 5 and Roof 6. The
    // other text keeps the old numbers, so Helipad shares 3 with Slab, and Dig is there twice.
    const numbered = lines.toSpliced(2, 0, helipad).map((line, place) => line.replace(/^\d+/, String(place + 1)));
    // Grouped, the sheet lists some tasks more than once.
    for (const text of [numbered, lines.toSpliced(2, 0, helipad, lines[1])]) {
      state().setSchedule(house());
      runSchedule();
      select('id-A', 'id-B', 'id-C', 'id-D');
      inSheet.text();
      pasteIntoSheet(text.join('\r\n'));
      expect(namesAndDays()).toEqual(['Dig 5', 'Slab 5', 'Walls 5', 'Roof 2']);
      expect(state().status).toContain('Not in the project: 3 Helipad');
    }
  });

  test('are about one task where groups list it twice, also under another name', () => {
    const crews = ['a', 'b'].map((id) => exampleResource(id, { name: `Crew ${id}` }));
    const assignments = [exampleAssignment('A', 'a'), exampleAssignment('B', 'a'), exampleAssignment('A', 'b')];
    state().setSchedule({ ...house(), resources: crews, assignments });
    mspUiStore.getState().set({ group: 'resource' });
    select('id-A', 'id-B');
    const lines = inSheet.text().split('\r\n');
    expect(lines.map((line) => line.split('\t')[3])).toEqual(['Task Name', 'Dig', 'Slab', 'Dig']);
    // Only the second line of Dig gets the new name. The first still has the copied one, which is
    // no change and must not undo the other.
    pasteIntoSheet(lines.with(3, lines[3].replace('Dig', 'Excavate')).join('\r\n'));
    expect(namesAndDays()).toEqual(['Excavate 5', 'Slab 5', 'Walls 5', 'Roof 5']);
  });

  test('come with others of the project, which are no new tasks, though only a few have been copied since it was opened', () => {
    state().setSchedule(deleteActivities(house(), ['id-D']));
    runSchedule();
    select('id-A');
    inSheet.text();
    // The newest copy holds just Dig. Slab and Walls are known from the first copy, so their lines
    // must not become new tasks if compared with the wrong one.
    pasteIntoSheet(edited(copied, [3, '5 days', '2 days']).split('\r\n').slice(0, 4).join('\r\n'));
    expect(namesAndDays()).toEqual(['Dig 5', 'Slab 5', 'Walls 2']);
  });

  test('bring along the tasks of lines below them, once, and again after an undo', () => {
    // The new ones have the names of others, one has the ID of its original, and one none.
    const lines = edited(copied, [2, '5 days', '3 days']).split('\r\n');
    const gable = lines[4].replace(/^5/, '6').replace('Roof', 'Gable').replace('\t4', '\t5');
    const text = [...lines, gable, lines[1], lines[1].replace(/^2/, '')].join('\r\n');
    const names = ['Dig 5', 'Slab 3', 'Walls 5', 'Roof 5', 'Gable 5', 'Dig 5', 'Dig 5'];
    pasteIntoSheet(text);
    expect(namesAndDays()).toEqual(names);
    state().undo();
    expect(namesAndDays()).toEqual(['Dig 5', 'Slab 5', 'Walls 5', 'Roof 5']);
    // After the undo, the first round has to add the three tasks again; the second must find them
    // and add none.
    for (const _ of ['first', 'second']) {
      pasteIntoSheet(text);
      expect(namesAndDays()).toEqual(names);
    }
  });

  test.each([
    ['nor does the copy', ['id-A', 'id-B']],
    ['though the copy does', ['id-A', 'id-B', 'id-C', 'id-D']],
  ])('change no row that has the ID of new work below them, where the list lacks that, %s', (_, ids) => {
    select(...ids);
    const [titles, ...rows] = inSheet.text().split('\r\n');
    // The second one has the mode and the duration of the row with its ID.
    const typed = ['4\t\t\tGable\t4 days', '5\t\tAuto Scheduled\tRidge\t5 days\t\t\t2'];
    // The list ends with Slab, so the new work is numbered 4 and 5, IDs that Walls and Roof have
    // here. Those two must stay as they are. The new tasks come after them with other IDs, so
    // Ridge loses its predecessor 2.
    pasteIntoSheet([titles, ...rows.slice(0, 2), ...typed].join('\r\n'));
    expect(namesAndDays()).toEqual(['Dig 5', 'Slab 5', 'Walls 5', 'Roof 5', 'Gable 4', 'Ridge 5']);
    expect(state().status).toBe(`Pasted 4 rows. ${outdated}`);
  });

  test('know a task that has become a summary task', () => {
    // Slab moves below Dig, which thereby turns into a summary task. All 4 lines must still find
    // their rows.
    const { schedule } = indentRows(state().schedule!, [{ kind: 'activity', id: 'id-B' }]);
    state().commit(schedule, 'Indent');
    pasteIntoSheet(copied);
    expect(state().status).toBe('Pasted 4 rows.');
  });

  test('know the new tasks under other names from then on, there and here', () => {
    const list = (name: string) => `${copied}\r\n6\t\t\t${name}\t4 days\t\t\t5`;
    const linked = ['A FS B', 'B FS C', 'C FS D', 'D FS T5'];
    // The first round adds the task; the second has the same line under another name and must
    // rename it.
    for (const name of ['Gable', 'Gable end']) {
      pasteIntoSheet(list(name));
      expect(namesAndDays().slice(3)).toEqual(['Roof 5', `${name} 4`]);
      expect([linkTexts(state().schedule!), state().status]).toEqual([linked, 'Pasted 5 rows.']);
    }
    state().updateActivity(state().schedule!.activities[4].id, { name: 'Gable wall' });
    pasteIntoSheet(list('Gable end'));
    expect(namesAndDays().slice(3)).toEqual(['Roof 5', 'Gable wall 4']);
    // Whoever takes that back and goes on with other work can paste the list anew.
    for (const _ of ['renamed here', 'renamed there', 'added']) state().undo();
    // Dig is unchanged in the list and must not overwrite this name, while Gable, taken away by
    // the undo, is added again.
    state().updateActivity('id-A', { name: 'Excavate' });
    pasteIntoSheet(list('Gable'));
    expect(namesAndDays()).toEqual(['Excavate 5', 'Slab 5', 'Walls 5', 'Roof 5', 'Gable 4']);
  });
});
