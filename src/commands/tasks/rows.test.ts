/*
 * Runs the commands that insert, paste, delete, link and indent rows of the task sheet, and checks
 * what the stores hold afterwards. The small site project is opened before a test begins; the test
 * then selects rows, runs commands and reads the outline, links, status text and undo labels anew.
 * Selected tasks lie in the project store and selected summary tasks in the UI store, so select
 * sets both sides in one call. Questions to the user go to a mock that answers yes unless a test
 * queues a no.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { emptyProject } from '../../core/edits/new-project';
import { mergeProjects } from '../../core/merged-projects/merge';
import { splitProjects } from '../../core/merged-projects/split';
import type { Activity } from '../../core/schedule/activity';
import {
  at,
  exampleAssignment,
  exampleProject,
  exampleResource,
  linkTexts,
} from '../../core/schedule/example-project.fixture';
import { findActivity } from '../../core/schedule/lookups';
import type { Schedule } from '../../core/schedule/schedule';
import { currentOutlineRows } from '../../core/tasks/outline/outline-rows';
import { mspUiStore } from '../../state/msp-ui-store';
import { projectStore } from '../../state/project-store';
import { selectTaskRows } from '../../state/task-selection';
import { sheetRows } from '../../state/task-sheet';
import { askToConfirm } from '../../ui/dialogs/questions';
import { runCommand } from '../command';
import { runSchedule } from '../run-schedule';
import { copyTasks, cutTasks, pasteTasks } from './clipboard';
import { deleteSelectedRows, insertMilestone, insertTask, newTaskFromBlankRow } from './insert-and-delete';
import { linkSelection, unlinkSelection } from './link-tasks';
import { indentSelection, insertSummaryForSelection, outdentSelection } from './outline';

// Vitest hoists these two calls above the imports, so the commands imported further up already get
// the replaced modules.
vi.mock('../../platform/clipboard');
vi.mock('../../ui/dialogs/questions');

/**
 * This is the getter itself and not a snapshot: state() has to be called again after a command,
 * because an object taken earlier would still show the old values.
 */
const state = projectStore.getState;
const schedule = () => state().schedule!;
/**
 * Relies on new tasks being appended to the array. Their place on the sheet is another matter and
 * has to be read from the outline rows.
 */
const newest = () => schedule().activities.at(-1)!;
const undoLabels = () => state().past.map(({ label }) => label);
/**
 * Task ids lose their "id-" and summary ids have none, so the plain site reads T9, site, T3, roof,
 * T4, T5, yard. A level lists its tasks before its summary tasks. Tasks made by a command keep
 * whatever id they were given.
 */
const outline = (project = schedule()) => currentOutlineRows(project).map(({ id }) => id.replace(/^id-/, ''));

/** Selects tasks by their codes, and summary tasks by theirs in small letters. */
function select(...codes: string[]): void {
  // One capital is enough to make a code a task: "yard" equals its small-letter form and is a
  // summary task, "T4" does not and becomes "id-T4". Called without codes, select passes two empty
  // sets, which clears the selection.
  const isSummary = (code: string) => code === code.toLowerCase();
  const tasks = codes.filter((code) => !isSummary(code)).map((code) => `id-${code}`);
  selectTaskRows(new Set(tasks), new Set(codes.filter(isSummary)));
}

/** Site holds T3 and the roof with T4 and T5; yard is empty, and T9 stands outside. */
function site(rest: Partial<Schedule> = {}): Schedule {
  // One word serves as id, code and name, which is why summary ids can be compared with codes
  // throughout. The seq only orders siblings, so site and roof can both have 1.
  const node = (id: string, parentId: string | null, seq: number) => ({ id, code: id, name: id, parentId, seq });
  return exampleProject(
    {
      T3: { wbsId: 'site', start: at('2026-03-16 08:00') },
      T4: { wbsId: 'roof', start: at('2026-03-18 08:00') },
      T5: { wbsId: 'roof', start: at('2026-03-19 08:00') },
      T9: {},
    },
    ['T3 FS T4', 'T4 FS T5', 'T4 FS T9'],
    { wbs: [node('site', null, 1), node('roof', 'site', 1), node('yard', null, 2)], ...rest },
  );
}

beforeEach(() => {
  projectStore.setState(projectStore.getInitialState());
  // These settings decide which rows are shown and in what order, and the commands go by them.
  // They live outside the project store, so the reset above does not reach them.
  mspUiStore.setState({ view: 'gantt', filter: 'all', group: 'none', sort: { by: 'id', desc: false } });
  state().setSchedule(site());
  // The reset also forgets earlier calls, which lets a test compare the whole list of questions
  // asked, and drops answers that were queued but never used.
  vi.mocked(askToConfirm).mockReset().mockResolvedValue(true);
});

// Both layouts hide T4 and T5 but keep T9 in sight: it lies outside the closed site, and it is
// what the search looks for.
test.each([
  ['a closed summary task', () => state().setCollapsedWbs(new Set(['site']))],
  ['a search', () => state().setGanttFilter({ text: 'T9' })],
])('what was selected in another layout, and is hidden here by %s, is left alone', async (_, hide) => {
  const project = schedule();
  select('T4', 'T5');
  hide();
  // All six run on one and the same selection without a reset between them, which works only
  // because none of them may change anything. The clipboard must stay empty too, so a cut may not
  // copy hidden rows either.
  const changing = [cutTasks, deleteSelectedRows, indentSelection, outdentSelection, linkSelection, unlinkSelection];
  for (const command of changing) await runCommand(command);
  expect([schedule(), state().clipboard]).toEqual([project, null]);
  // With one hidden and one visible task selected, only the visible T9 may go.
  select('T4', 'T9');
  await runCommand(deleteSelectedRows);
  expect(outline()).toEqual(['site', 'T3', 'roof', 'T4', 'T5', 'yard']);
});

describe('Insert', () => {
  // The last column is the index in the outline after the insert. The new row takes the index of
  // the selected one: T3 stood at 2, roof at 3 and yard at 6, while 7 comes after the last row.
  // The new task gets the parent of the selected row, so above roof it belongs to site and not to
  // roof.
  test.each([
    [['T3'], 'site', '2026-03-16 08:00', 2],
    [['roof'], 'site', '2026-03-09 08:00', 3],
    [['yard'], null, '2026-03-09 08:00', 6],
    [[], null, '2026-03-09 08:00', 7],
  ])('puts a task of one day above what is selected: %s', async (selected, wbsId, start, place) => {
    select(...selected);
    await runCommand(insertTask);
    // Only the first "08" is replaced, which is the hour as long as no date in the table contains
    // 08. From 08:00 to 17:00 counts as 8 working hours.
    const finish = at(start.replace('08', '17'));
    const fields = { code: 'T6', name: '<New Task>', wbsId, start: at(start), finish, originalDurationHours: 8 };
    expect(newest()).toMatchObject({ ...fields, estimated: true });
    expect(currentOutlineRows(schedule()).findIndex(({ id }) => id === newest().id)).toBe(place);
    expect([...state().selectedActivities]).toEqual([newest().id]);
    // The summary task that was selected has to be let go, or the next command would act on it
    // together with the new task.
    expect(mspUiStore.getState().selWbs.size).toBe(0);
    expect(state().status).toBe('Inserted <New Task>. Type over it, or double-click for Task Information.');
  });

  test('a milestone takes no time', async () => {
    state().setSchedule(site({ newTaskMode: 'manual' }));
    await runCommand(insertMilestone);
    const { start, finish, type, originalDurationHours, estimated, taskMode } = newest();
    expect([type, originalDurationHours, estimated, taskMode]).toEqual(['milestone', 0, false, 'manual']);
    expect(finish).toBe(start);
  });

  test('a new task beside a project that is open with others belongs to that project', async () => {
    state().setSchedule(mergeProjects([site(), site()].map((one) => ({ schedule: one }))));
    // In the merged schedule, ids of the second project start with "p2~", and this one is its
    // heading row. Both projects hold four tasks, so 4 and 5 below show which of them took the new
    // one.
    selectTaskRows(new Set(), new Set(['p2~__root']));
    await runCommand(insertTask);
    expect(splitProjects(schedule()).map((one) => one.schedule.activities.length)).toEqual([4, 5]);
  });
});

describe('Paste', () => {
  test.each([
    [['T9'], 'T4 T5 T9 site T3 roof yard'],
    [['T3'], 'T9 site T4 T5 T3 roof yard'],
    // What ends above the selection keeps tasks of its level.
    [['yard'], 'T9 site T3 roof T4 T5 yard'],
    [[], 'T9 site T3 roof yard T4 T5'],
  ])('puts what was cut above the selection, or else below all rows: %s', async (selected, rows) => {
    select('T4', 'T5');
    await runCommand(cutTasks);
    select(...selected);
    await runCommand(pasteTasks);
    // Tasks are told apart by name here, so the comparison does not depend on the ids they have
    // after pasting.
    const codes = () =>
      currentOutlineRows(schedule())
        .map((row) => (row.kind === 'wbs' ? row.id : row.activity.name.replace('Activity ', '')))
        .join(' ');
    expect(codes()).toBe(rows);
    const pasted = state().selectedActivities;
    state().undo();
    // Undo brings back the tasks that were selected before the paste. Codes of summary tasks are
    // filtered out because their selection is kept in the other store.
    expect([...state().selectedActivities]).toEqual(
      selected.filter((code) => code.startsWith('T')).map((code) => `id-${code}`),
    );
    state().redo();
    expect(state().selectedActivities).toEqual(pasted);
    expect(codes()).toBe(rows);
  });
});

test('summary tasks are copied and cut with all that is under them, links included', async () => {
  select('site');
  await runCommand(copyTasks);
  select('yard');
  await runCommand(pasteTasks);
  expect(state().status).toBe('Pasted 5 tasks.');
  // The dots give the depth, so a row that lands under the wrong parent fails the test even when
  // the order is right.
  const names = () =>
    currentOutlineRows(schedule())
      .map(
        (row) => '.'.repeat(row.depth) + (row.kind === 'wbs' ? row.label.split(' ')[1] : row.activity.name.slice(-2)),
      )
      .join(' ');
  const copied = 'site .T3 .roof ..T4 ..T5';
  expect(names()).toBe(`T9 ${copied} ${copied} yard`);
  // The site has three links. T3 to T4 and T4 to T5 lie inside what was copied and are doubled; T4
  // to T9 leads out of it and is not.
  expect(schedule().relationships).toHaveLength(3 + 2);
  // The copy is selected, and what is cut goes without a question.
  await runCommand(cutTasks);
  expect(names()).toBe(`T9 ${copied} yard`);
  select();
  await runCommand(pasteTasks);
  expect(names()).toBe(`T9 ${copied} yard ${copied}`);
  // Five summary tasks are left with four different codes, so exactly one code occurs twice.
  expect(new Set(schedule().wbs.map(({ code }) => code)).size).toBe(schedule().wbs.length - 1);
});

test('tasks typed one after another stay in that order', async () => {
  state().setSchedule(emptyProject(at('2026-03-09')));
  const type = (name: string) => {
    // The schedule is calculated after each typed name, which must neither reorder the rows nor
    // add an undo step of its own.
    newTaskFromBlankRow(name);
    runSchedule();
  };
  // Twelve names reach two digits, so sorting by text, which puts "Task 10" before "Task 2", would
  // be noticed.
  const names = Array.from({ length: 12 }, (_, place) => `Task ${place + 1}`);
  // The blanks around the name have to be trimmed, as the expected names have none.
  for (const name of names) type(` ${name} `);
  const typed = () => currentOutlineRows(schedule()).map(({ id }) => findActivity(schedule().activities, id)?.name);
  expect(typed()).toEqual(names);
  expect(newTaskFromBlankRow('  ')).toBeNull();

  // Once tasks have gone, their numbers are free again.
  selectTaskRows(
    new Set(
      schedule()
        .activities.slice(0, 7)
        .map(({ id }) => id),
    ),
    new Set(),
  );
  await runCommand(deleteSelectedRows);
  type('Last');
  // Five of the twelve are left, and the new task still goes behind Task 12, whatever number it
  // gets.
  expect(typed()).toEqual([...names.slice(7), 'Last']);
  expect(undoLabels().slice(-2)).toEqual(['Delete task', 'New task']);
});

test('a task typed below the last row goes behind the others of its summary task, unless that is closed', async () => {
  // The empty yard is the last row and has to go first, so that T5 under roof becomes the last
  // one.
  select('yard');
  await runCommand(deleteSelectedRows);
  newTaskFromBlankRow('Ridge');
  expect(outline()).toEqual(['T9', 'site', 'T3', 'roof', 'T4', 'T5', newest().id]);
  state().setCollapsedWbs(new Set(['roof']));
  newTaskFromBlankRow('Gutter');
  // With roof closed, the last visible row is roof itself, so the new task becomes its sibling
  // under site rather than a hidden child.
  expect(newest().wbsId).toBe('site');
});

describe('Delete', () => {
  // A question comes only when tasks would go that are not selected themselves, and it counts just
  // those. In the second case T3 and T5 are selected, which leaves T4 as "the 1 task". Null stands
  // for no question.
  test.each([
    [['site'], 'Delete this summary task and the 3 tasks under it?', ['T9', 'yard']],
    [['site', 'roof', 'T3', 'T5'], 'Delete 2 summary tasks and the 1 task under them?', ['T9', 'yard']],
    [['yard', 'T9'], null, ['site', 'T3', 'roof', 'T4', 'T5']],
    [['roof', 'T4', 'T5'], null, ['T9', 'site', 'T3', 'yard']],
  ])('%s', async (selected, question, left) => {
    select(...selected);
    // Where a question is expected, the first answer is no. All seven rows must then still be
    // there, and the second run gets the default yes. The single undo label at the end shows that
    // the refused run left no step.
    vi.mocked(askToConfirm).mockResolvedValueOnce(question === null);
    await runCommand(deleteSelectedRows);
    expect(vi.mocked(askToConfirm).mock.calls).toEqual(question ? [[question]] : []);
    if (question) {
      expect(outline()).toHaveLength(7);
      await runCommand(deleteSelectedRows);
    }
    expect(outline()).toEqual(left);
    expect([undoLabels(), state().selectedActivity, mspUiStore.getState().selWbs.size]).toEqual([
      ['Delete task'],
      null,
      0,
    ]);
  });

  test('takes no summary task along that was selected before', async () => {
    select('site');
    await runCommand(insertTask);
    await runCommand(deleteSelectedRows);
    expect(outline()).toHaveLength(7);
  });
});

describe('Under a filter or a search, a summary task is the heading of what passes', () => {
  const complete = { status: 'complete', percentComplete: 100 } as const;
  const withComplete = (...codes: string[]) => {
    const { activities } = schedule();
    const change = (task: Activity) =>
      codes.some((code) => task.id === `id-${code}`) ? { ...task, ...complete } : task;
    state().setSchedule(site({ activities: activities.map(change) }));
  };
  const selectAll = () => {
    // Takes the rows as the sheet shows them, so tasks under a closed summary task are not
    // selected themselves, although they may pass the filter.
    const ids = (kind: string) => new Set(sheetRows().flatMap((row) => (row.kind === kind ? row.id! : [])));
    selectTaskRows(ids('task'), ids('wbs'));
  };

  // A summary task goes only if nothing under it is hidden by the filter. With T4 and T5 complete,
  // roof goes and site stays for T3. With roof closed, T4 and T5 pass but are not selected, hence
  // the question about 2 tasks. With site closed and T4 incomplete, only T3 and T5 go, and both
  // headings stay.
  test.each([
    [['T4', 'T9'], [], null, ['site', 'T3', 'roof', 'T5', 'yard']],
    [['T4', 'T5'], [], null, ['T9', 'site', 'T3', 'yard']],
    [['T3', 'T4', 'T5'], ['roof'], 'Delete 2 summary tasks and the 2 tasks under them?', ['T9', 'yard']],
    [
      ['T3', 'T5'],
      ['site'],
      'Delete 2 tasks under this summary task? What the filter or the search hides stays.',
      ['T9', 'site', 'roof', 'T4', 'yard'],
    ],
  ])('of all, with %s complete and %s closed', async (done, closed, question, left) => {
    withComplete(...done);
    const before = schedule();
    mspUiStore.setState({ filter: 'completed' });
    state().setCollapsedWbs(new Set(closed));
    selectAll();
    await runCommand(deleteSelectedRows);
    expect(vi.mocked(askToConfirm).mock.calls).toEqual(question ? [[question]] : []);
    expect(outline()).toEqual(left);

    // Cutting starts from the same project and the same closed rows as deleting did, and so must
    // leave the same outline.
    state().setSchedule(before);
    state().setCollapsedWbs(new Set(closed));
    selectAll();
    await runCommand(cutTasks);
    expect(outline()).toEqual(left);
    // What was copied is what has gone.
    mspUiStore.setState({ filter: 'all' });
    await runCommand(pasteTasks);
    // Four tasks again means that the cut took no hidden task along: a copy of one that stayed
    // would make five. They also come back under their old ids.
    expect(outline().filter((id) => id.startsWith('T'))).toHaveLength(4);
    expect(schedule().activities.every(({ id }) => before.activities.some((task) => task.id === id))).toBe(true);
  });

  test('which is nothing where a search finds none; an empty one is just itself', async () => {
    state().setGanttFilter({ text: 'T9' });
    selectAll();
    await runCommand(deleteSelectedRows);
    expect(outline()).toEqual(['site', 'T3', 'roof', 'T4', 'T5', 'yard']);
    state().undo();
    select('site');
    await runCommand(deleteSelectedRows);
    // The search still hides all that is under site, so there is nothing to delete, and deleting
    // the heading alone would take hidden tasks with it. The empty yard hides nothing and can go.
    expect([outline().length, state().status]).toEqual([7, expect.stringMatching(/^Nothing was done: /)]);
    select('yard');
    await runCommand(deleteSelectedRows);
    expect(outline()).toEqual(['T9', 'site', 'T3', 'roof', 'T4', 'T5']);
  });

  test('also where that is one of several open projects, which stays when it is empty', async () => {
    state().setSchedule(mergeProjects([site(), site()].map((one) => ({ schedule: one }))));
    // The names of all tasks contain "Activity", so this search hides none of them and the second
    // project is emptied.
    state().setGanttFilter({ text: 'Activity' });
    select('p2~__root');
    await runCommand(deleteSelectedRows);
    expect(splitProjects(schedule()).map((one) => one.schedule.activities.length)).toEqual([4, 0]);
  });

  test('but the filter for summary tasks shows no tasks, so each stands for all of its own', async () => {
    mspUiStore.setState({ filter: 'summary' });
    select('roof');
    await runCommand(deleteSelectedRows);
    expect(outline()).toEqual(['T9', 'site', 'T3', 'yard']);
  });
});

test('links follow the rows, not the clicks, and are made once', async () => {
  select('T3');
  await runCommand(linkSelection);
  expect(state().status).toBe('Select two or more tasks to link (Ctrl+click or Shift+click).');
  select('T5', 'T9', 'T3');
  await runCommand(linkSelection);
  // The sheet shows T9, T3, T5 in this order, whatever the order of selecting. The first three
  // links are those the project came with.
  expect(linkTexts(schedule()).slice(3)).toEqual(['T9 FS T3', 'T3 FS T5']);
  await runCommand(linkSelection);
  expect([state().status, undoLabels()]).toEqual(['0 links added.', ['Link tasks']]);
});

test('a sorted sheet is linked as it is shown, also where a task has a row for each of its resources', async () => {
  // The order of entry is the reverse of the order of dates, so a link made by entry instead of by
  // the sorted sheet would point the other way.
  const starts = { PAINT: '2026-01-25', WALLS: '2026-01-18', DIG: '2026-01-11' };
  const tasks = Object.entries(starts).map(([code, start], seq) => [code, { seq, start: at(start) }]);
  const resources = [exampleResource('Crane'), exampleResource('Crew')];
  const assignments = ['DIG', 'WALLS'].flatMap((code) => resources.map(({ id }) => exampleAssignment(code, id)));
  state().setSchedule(exampleProject(Object.fromEntries(tasks), [], { resources, assignments }));
  select('PAINT', 'WALLS', 'DIG');
  mspUiStore.setState({ sort: { by: 'start', desc: false } });
  await runCommand(linkSelection);
  expect(linkTexts(schedule())).toEqual(['DIG FS WALLS', 'WALLS FS PAINT']);
  // DIG and WALLS now have a row under both resources. Taken row by row, that would also link
  // WALLS back to DIG; instead, nothing is added to the two links that exist.
  mspUiStore.setState({ group: 'resource' });
  await runCommand(linkSelection);
  expect(state().status).toBe('0 links added.');
});

// A single task loses all its links, here the three of T4. Of several tasks only the links between
// them go, so T4 to T9 stays.
test.each([
  [['T4'], 3, [], 'Unlink task'],
  [['T4', 'T5', 'T3'], 2, ['T4 FS T9'], 'Unlink tasks'],
])('Unlink with %s selected', async (selected, removed, left, label) => {
  select(...selected);
  await runCommand(unlinkSelection);
  expect([state().status, linkTexts(schedule()), undoLabels()]).toEqual([`${removed} links removed.`, left, [label]]);
});

describe('Indent', () => {
  // T5 would go under T4, the row above it at its level. All three links of the project touch T4,
  // which is why none is left afterwards.
  const question =
    'Indenting turns "Activity T4" into a summary task. Its 3 links and assignments will be removed. Continue?';

  test('asks before links go, and then indents in the project as it is', async () => {
    select('T5');
    vi.mocked(askToConfirm).mockResolvedValueOnce(false);
    await runCommand(indentSelection);
    expect([vi.mocked(askToConfirm).mock.lastCall, undoLabels()]).toEqual([[question], []]);

    // Not awaited yet, so the rename is committed while the command is still under way. Had the
    // command gone on with the project it read before asking, the new name would be lost.
    const asking = runCommand(indentSelection);
    state().commit({ ...schedule(), projectName: 'Renamed' }, 'Rename');
    await asking;
    expect(schedule()).toMatchObject({ projectName: 'Renamed', relationships: [] });
    expect(undoLabels()).toEqual(['Rename', 'Indent']);
  });

  test('is refused where the planner does not see what would take the rows in', async () => {
    const project = schedule();
    select('T5');
    state().setGanttFilter({ text: 'T5' });
    await runCommand(indentSelection);
    expect(state().status).toBe(
      'Nothing was indented: the filter or the search hides the row that they would go under.',
    );
    state().setGanttFilter({ text: '' });
    const asBefore = { view: 'gantt', group: 'none' } as const;
    for (const shown of [{ view: 'calendar' }, { group: 'status' }, { sort: { by: 'start', desc: true } }] as const) {
      // An empty status makes sure that the message comes from this round and not from the one
      // before.
      state().setStatus('');
      mspUiStore.setState({ ...asBefore, ...shown });
      await runCommand(indentSelection);
      expect(state().status).toMatch(/^To indent, /);
    }
    expect([schedule(), vi.mocked(askToConfirm).mock.calls]).toEqual([project, []]);
  });

  test('says what could not move', async () => {
    select('T3');
    await runCommand(indentSelection);
    expect(state().status).toBe('Nothing to indent under: the task is already the first at its level.');
    // The yard can go under site, but T4 is the first in roof and has nothing above it at its
    // level, so one of two moves.
    select('yard', 'T4');
    await runCommand(indentSelection);
    expect(state().status).toMatch(/^Indented 1 of 2 rows\. /);
  });

  test('takes no summary task along that was selected before a task was inserted', async () => {
    select('yard');
    await runCommand(insertTask);
    await runCommand(indentSelection);
    expect(schedule().wbs.find(({ id }) => id === 'yard')?.parentId).toBeNull();
    expect(newest().wbsId).not.toBeNull();
  });
});

test('Outdent and Insert Summary keep the selection; the new summary task joins it', async () => {
  select('yard');
  await runCommand(outdentSelection);
  expect(state().status).toBe('The task is already at the top outline level.');
  select('T4');
  await runCommand(outdentSelection);
  await runCommand(insertSummaryForSelection);
  const summary = schedule().wbs.at(-1)!;
  // T4 has just been moved out of roof into site, so its new summary task is placed there too. It
  // is the fourth one beside site, roof and yard.
  expect(summary).toMatchObject({ code: 'S4', name: '<New Summary Task>', parentId: 'site' });
  expect([[...state().selectedActivities], [...mspUiStore.getState().selWbs]]).toEqual([['id-T4'], [summary.id]]);
  select();
  await runCommand(insertSummaryForSelection);
  expect(state().status).toBe('Select the tasks to put under the new summary task.');
  expect(undoLabels()).toEqual(['Outdent', 'Insert summary task']);
});
