/*
 * Runs the commands for activities against the real stores, with the system's clipboard and the
 * question dialogs mocked. Tests select activities by their codes, run commands, and then read the
 * schedule, the status line and the labels of the undo steps. The stores are shared by the whole
 * file, so the reset before each test is what keeps one from seeing the selection, undo steps or
 * clipboard of another. What the reset leaves out, such as the planner's preferences, a test has
 * to put back itself.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { standardCalendar, standardWeek } from '../../core/calendar/calendar';
import { deleteResource } from '../../core/edits/resources';
import { classicLayout } from '../../core/layouts/standard-layouts';
import type { Activity } from '../../core/schedule/activity';
import {
  at,
  exampleAssignment,
  exampleProject,
  exampleResource,
  linkTexts,
} from '../../core/schedule/example-project.fixture';
import { activitiesFormat } from '../../interchange/copied-activities';
import { writeThroughCopyEvent } from '../../platform/clipboard';
import { configStore } from '../../state/config-store';
import { p6LayoutStore } from '../../state/p6-layout-store';
import { p6UiStore } from '../../state/p6-ui-store';
import { prefsStore } from '../../state/prefs-store';
import { projectStore } from '../../state/project-store';
import { tableRows } from '../../state/table-rows';
import { askForText, askToConfirm } from '../../ui/dialogs/questions';
import { runCommand } from '../command';
import { runSchedule } from '../run-schedule';
import { addActivityAfterSelected } from './add-activity';
import { addNewActivity, deleteSelected, dissolveSelected } from './add-and-delete';
import { collapseAllWbs, collapseToLevel, focusListed } from './bands';
import { editCell, fillDown } from './cells';
import { copyActivities, cutActivities, pasteContents } from './clipboard';
import { deleteActivity } from './delete-activity';
import { moveBarLater } from './drag-bars';
import { pasteCells } from './paste-cells';
import { estimateProgress, removeProgressOfSelected } from './progress';
import { linkSelected, unlinkSelected } from './relationships';
import { selectAllVisible } from './selection';
import { applyStepTemplate, saveStepTemplate } from './step-templates';

vi.mock('../../platform/clipboard');
vi.mock('../../ui/dialogs/questions');
vi.stubGlobal('document', { hidden: true });

/**
 * The function itself, not its result: each state() reads the store anew, while a kept result
 * would go on showing what was true before the last change.
 */
const state = projectStore.getState;
const codes = () => state().schedule!.activities.map(({ code }) => code);
const hours = () => state().schedule!.activities.map((activity) => activity.originalDurationHours);
const undoLabels = () => state().past.map(({ label }) => label);

/**
 * Takes codes parted by spaces. The first one gets the focus whatever the order of the table, so
 * 'A3 A1 A2' puts it on A3, and without a field the focused column is cleared. Nothing checks that
 * the codes exist, which the case of 'gone' relies on.
 */
function select(selected: string, focusField: string | null = null): void {
  const ids = selected.split(' ').map((code) => `id-${code}`);
  state().setActivitySelection(new Set(ids), ids[0]);
  p6UiStore.getState().setFocusField(focusField);
}

/** The table shows Site: Frame with A1 and A2, then Roof with A3. */
function site() {
  const node = (id: string, parentId: string | null, seq: number) => ({ id, code: id, name: id, parentId, seq });
  return exampleProject(
    { A1: { wbsId: 'frame', hours: 16 }, A2: { wbsId: 'frame' }, A3: { wbsId: 'roof' } },
    ['A1 FS A2'],
    { wbs: [node('site', null, 0), node('frame', 'site', 1), node('roof', 'site', 2)] },
  );
}

// The project store is reset before the project is opened, which clears undo steps, filters and
// clipboard. Sorting by code fixes the order that links, copies and Fill Down go by. Questions get
// a yes unless a test queues another answer.
beforeEach(() => {
  configStore.getState().update({ mode: 'p6' });
  projectStore.setState(projectStore.getInitialState());
  p6UiStore.setState(p6UiStore.getInitialState());
  p6LayoutStore.getState().open({ ...classicLayout, sort: [{ field: 'code' }] });
  state().setSchedule(site());
  vi.mocked(askToConfirm).mockResolvedValue(true);
  vi.mocked(writeThroughCopyEvent).mockReturnValue(true);
});

describe('Add', () => {
  // Collapsing closes site, frame and roof. A2 still counts as the one to add after, though no row
  // shows it. Revealing A12 then opens site and frame, one after the other, and leaves roof
  // closed.
  test('opens the bands above the new activity, and no others, for its name to be typed', async () => {
    select('A2');
    await runCommand(collapseAllWbs);
    await runCommand(addNewActivity);
    expect(state().status).toBe('Added A12 after A2. Press F9 to schedule it.');
    expect([...state().collapsedWbs]).toEqual(['roof']);
    expect(p6UiStore.getState().editing).toEqual({ id: state().selectedActivity, field: 'name' });
  });

  test('leaves it to the wizard, when the planner wants to be asked', async () => {
    prefsStore.getState().set({ useActivityWizard: true });
    await runCommand(addNewActivity);
    prefsStore.getState().set({ useActivityWizard: false });
    expect([p6UiStore.getState().dialog, codes().length]).toEqual(['activityWizard', 3]);
  });

  // The new code A13 does not contain the text A3, so the filter hides it. Level 2 closes frame
  // and roof, and both must stay closed, since opening them would bring no row for it.
  test('starts no editing in a row that is filtered out', async () => {
    state().setGanttFilter({ text: 'A3' });
    await runCommand(collapseToLevel(2));
    await runCommand(addNewActivity);
    expect(state().status).toMatch(/^Added A13\. .* hides it\.$/);
    expect([...state().collapsedWbs]).toEqual(['frame', 'roof']);
    expect(p6UiStore.getState().editing).toBeNull();
  });
});

// The first run has nothing to follow and makes no link. It selects A13, which the second run then
// follows, so there are two steps for activities and one for the link.
test('a new activity after the selected one is selected, and its link is an undo step of its own', async () => {
  await runCommand(addActivityAfterSelected);
  expect(state().status).toBe('Added A13. Press F9 to schedule it.');
  await runCommand(addActivityAfterSelected);
  expect(state().status).toBe('Added A23 after A13. Press F9 to schedule it.');
  expect(linkTexts(state().schedule!)).toEqual(['A1 FS A2', 'A13 FS A23']);
  expect(state().schedule!.activities.at(-1)).toMatchObject({
    id: state().selectedActivity,
    name: 'New activity',
    start: state().schedule!.dataDate,
  });
  expect(undoLabels()).toEqual(['Add activity', 'Add activity', 'Add relationship']);
});

test('the steps of an activity become a template for all selected ones', async () => {
  // The name of the first answer is blank, so nothing is saved; the second loses the blanks around
  // it.
  vi.mocked(askForText).mockResolvedValueOnce(' ').mockResolvedValueOnce(' Wall ');
  const [first] = state().schedule!.activities;
  const steps = [{ id: 's', name: 'Pour', weight: 1, pct: 50 }];
  await saveStepTemplate({ ...first, steps });
  expect(undoLabels()).toEqual([]);
  await saveStepTemplate({ ...first, steps });
  select('A1 A2');
  applyStepTemplate('Wall', 'id-A1');
  expect(state().status).toBe('Added the Wall steps to 2 activities.');
  select('A3');
  applyStepTemplate('Wall', 'id-A3');
  expect(state().status).toBe('Added the Wall steps to 1 activity.');
  expect(undoLabels()).toEqual(['Save step template', 'Step template Wall', 'Step template Wall']);
});

test('Collapse All closes the bands of a column as well', async () => {
  p6LayoutStore.getState().set({ groupBy: 'status' });
  await runCommand(collapseAllWbs);
  expect(tableRows().rows.map(({ kind }) => kind)).toEqual(['band']);
});

describe('a command that asks first', () => {
  test.each([deleteSelected, deleteActivity, dissolveSelected, removeProgressOfSelected])(
    '$label changes nothing after a no, nor in a project that was opened meanwhile',
    async (command) => {
      // Gives A1 some progress, or the command that removes progress would have nothing to change
      // and would pass without being tried.
      editCell('id-A1', 'pct', 50);
      select('A1');
      const edited = state().schedule!;
      vi.mocked(askToConfirm).mockResolvedValueOnce(false);
      await runCommand(command);
      expect(state().schedule).toBe(edited);

      // Not awaited, so the command is still asking when the next line opens a project. That one
      // has the same content, so comparing contents could not tell them apart: the command has to
      // notice the opening itself.
      const asking = runCommand(command);
      state().setSchedule(edited);
      const opened = state().schedule;
      await asking;
      expect(state().schedule).toBe(opened);
    },
  );

  // The run puts A2 behind the two days of A1, on 11 March. That start must outlive the deletion;
  // a command that committed the schedule it had asked about would lose it. The selection has
  // moved to A3 by then, yet it is A1 that goes.
  test('acts on what it asked about, and keeps a scheduling run that came between', async () => {
    select('A1');
    const asking = runCommand(deleteSelected);
    runSchedule();
    select('A3');
    await asking;
    expect([state().status, ...codes()]).toEqual(['Deleted A1.', 'A2', 'A3']);
    expect(state().schedule!.activities[0].start).toBe(at('2026-03-11 08:00'));
  });
});

describe('what the table does not show', () => {
  const hiding: [string, () => void][] = [
    ['the find box', () => state().setGanttFilter({ text: 'A3' })],
    ['the Filter list', () => state().setGanttFilter({ kind: 'complete' })],
    ['a filter of the layout', () => p6LayoutStore.getState().set({ filters: ['critical'] })],
    ['a closed band', () => state().setCollapsedWbs(new Set(['frame']))],
  ];
  const changing = [cutActivities, deleteSelected, dissolveSelected, moveBarLater, removeProgressOfSelected];

  // The focused name cell rules out that Fill Down stops for want of a column. Clearing the status
  // before each command shows that the refusal is its own and not left from the one before, and
  // the label beside it tells which command failed.
  test.each(hiding)('is left alone by all commands when %s hides it', async (_, hide) => {
    const project = state().schedule;
    select('A1 A2', 'name');
    hide();
    for (const command of [...changing, linkSelected('SS'), unlinkSelected, fillDown, estimateProgress]) {
      state().setStatus('');
      await runCommand(command);
      expect([command.label, state().status]).toEqual([command.label, expect.stringMatching(/^Nothing was done: /)]);
    }
    expect(state().schedule).toBe(project);
    expect(state().clipboard).toBeNull();
  });

  test('stays, while the rest of the selection goes', async () => {
    select('A1 A3');
    state().setCollapsedWbs(new Set(['frame']));
    await runCommand(deleteSelected);
    expect([state().status, ...codes()]).toEqual(['Deleted A3.', 'A1', 'A2']);
  });

  // Without a selection the estimate takes in the whole project, so the question has to mention
  // the two activities that the search hides.
  test('is progressed without a selection only after a question', async () => {
    state().setGanttFilter({ text: 'A3' });
    vi.mocked(askToConfirm).mockResolvedValueOnce(false);
    await runCommand(estimateProgress);
    expect(vi.mocked(askToConfirm).mock.lastCall![0]).toMatch(/all 3 activities, with 2 that are not shown\?$/);
    expect(undoLabels()).toEqual([]);
  });

  // In the first case A1 is filtered out and the focus goes to the first one listed, A3. In the
  // second, A matches all three codes and the focus stays. In the third, site is closed, so
  // nothing is listed at first; focusListed opens the band and starts again. In the fourth, A2
  // does match and only its band has to be opened.
  test.each([
    ['A1', 'A3', [], 'A3'],
    ['A3', 'A', [], 'A3'],
    ['A1', 'A3', ['site'], 'A3'],
    ['A2', 'A2', ['frame'], 'A2'],
  ])('with %s selected, the way from a search for %s leads to what it found', (selected, text, closed, found) => {
    select(selected);
    state().setCollapsedWbs(new Set(closed));
    state().setGanttFilter({ text });
    focusListed();
    expect([state().selectedActivity, tableRows().rowOf(`id-${found}`)]).toEqual([`id-${found}`, expect.any(Number)]);
  });
});

test('links follow the order that the table has now, not that of the clicks', async () => {
  select('A1');
  await runCommand(linkSelected());
  expect(state().status).toBe('Select two or more activities to link (Ctrl+click).');

  // Clicked as A3, A1, A2 but linked from the top down: A1 to A2 is there already and A2 to A3 is
  // the new one. The second run finds both and adds no undo step, which is why the labels at the
  // end show only three.
  select('A3 A1 A2');
  await runCommand(linkSelected());
  expect(state().status).toBe('Linked 3 activities FS in table order (1 new).');
  await runCommand(linkSelected());
  expect(state().status).toBe('They are already linked.');
  await runCommand(unlinkSelected);
  expect(state().status).toBe('Removed 2 relationships.');

  // Sorting downwards turns the order around within a band, not that of the bands: frame gives A2,
  // A1 and roof follows with A3. The selection is still that of the clicks above.
  p6LayoutStore.getState().set({ sort: [{ field: 'code', desc: true }] });
  await runCommand(linkSelected('SS'));
  expect(linkTexts(state().schedule!)).toEqual(['A2 SS A1', 'A1 SS A3']);
  expect(undoLabels()).toEqual(['Link activities', 'Unlink activities', 'Link activities']);
});

// By 12 March A1 has had its two days, while A2, which started on the 11th, and A3 are under way.
// The undo takes the first estimate back, so that the one for A3 starts from the same project.
test('progress is estimated for the selection, or for all without one', async () => {
  runSchedule();
  state().setSchedule({ ...state().schedule!, dataDate: at('2026-03-12 08:00') });
  await runCommand(estimateProgress);
  expect(state().status).toBe('Estimated progress to the data date: 3 started, 1 finished, 2 in progress.');
  state().undo();
  select('A3');
  await runCommand(estimateProgress);
  expect(state().status).toBe('Estimated progress to the data date: 1 started, 0 finished, 1 in progress.');
});

describe('cells', () => {
  // An activity may be given the code it already has, while that of another or a blank one is
  // refused. Two values are accepted at the end, yet there is one undo step, and its label has the
  // code from before the change.
  test('a typed value is taken as one undo step, or refused with the reason', () => {
    expect([editCell('id-A1', 'code', 'A2'), state().status]).toEqual([false, 'Activity ID A2 is already used.']);
    expect([editCell('id-A1', 'code', ' '), state().status]).toEqual([
      false,
      'Activity ID cannot be set that way for A1.',
    ]);
    expect([editCell('id-A1', 'code', 'A1'), editCell('id-A1', 'code', 'B1')]).toEqual([true, true]);
    expect(undoLabels()).toEqual(['Edit Activity ID of A1']);
  });

  const isHeld = ({ start, constraint }: Activity) => constraint?.date === start;

  // Filling down gives A2 the first of April too, but A1 takes until the second, so one of the two
  // moved activities will start later than asked. The undo takes back the filling and leaves A1
  // where it was typed. After the run A1 and A3 stand on the dates of their constraints, and A2,
  // which has none, simply follows A1.
  test('starts that are typed, pasted or filled down outlast scheduling, and are told as moved', async () => {
    runSchedule();
    const moveA1 = 'A1 moved to 01-Apr-26 with a Start On or After constraint.';
    expect(editCell('id-A1', 'start', at('2026-04-01 08:00'))).toBe(true);
    expect(state().status).toBe(`${moveA1} Press F9 to reschedule.`);
    select('A1 A2 A3', 'start');
    await runCommand(fillDown);
    expect(state().status).toBe(
      'Filled Start down to 2 activities. 2 activities moved, each with a Start On or After constraint. The data date or predecessors put 1 of them later. Press F9 to reschedule.',
    );
    state().undo();
    select('A3', 'start');
    await pasteCells('2026-05-01');
    expect(state().status).toContain('A3 moved to 01-May-26 with');
    runSchedule();
    expect(state().schedule!.activities.map(isHeld)).toEqual([true, false, true]);
    expect(state().schedule!.activities[0]).toMatchObject({
      start: at('2026-04-01 08:00'),
      finish: at('2026-04-02 17:00'),
    });
  });

  test.each<[Partial<Activity>, string, string]>([
    [{ type: 'loe' }, 'start', 'A1 takes its dates from other activities; change those instead.'],
    [{ calendarId: 'idle' }, 'start', 'A1 was not changed: its calendar "Idle" has no working time.'],
    [{}, 'finish', 'The finish of A1 follows from its start and duration; change those instead.'],
  ])('of %j, a typed %s is refused with the reason', (fields, column, reason) => {
    // A week without days leaves the calendar no working time, so a start could not be placed in
    // it.
    const idle = { ...standardCalendar('idle', 'Idle'), week: [] };
    state().setSchedule(exampleProject({ A1: fields }, [], { calendars: [standardCalendar(), idle] }));
    expect([editCell('id-A1', column, at('2026-04-01 08:00')), state().status]).toEqual([false, reason]);
  });

  test.each([
    ['od', 'Filled Original Duration down to 2 activities.', [16, 16, 16]],
    ['code', 'Activity ID A1 is already used.', [16, 40, 40]],
    ['tf', 'Total Float cannot be edited.', [16, 40, 40]],
    [null, 'Click a cell in the column to fill down first.', [16, 40, 40]],
  ])('Fill Down in %s', async (column, status, expected) => {
    // The click is on A3, but once all are selected the top row A1 is the source: its 16 hours
    // reach the others, and the refused code is A1 as well.
    select('A3', column);
    await runCommand(selectAllVisible);
    await runCommand(fillDown);
    expect([state().status, hours(), codes()]).toEqual([status, expected, ['A1', 'A2', 'A3']]);
  });

  test.each([
    ['A2', 'od', '1\n2\n3\n', [16, 8, 16], 'Pasted 2 cells into 2 activities. Press F9 to reschedule.'],
    [
      'A1',
      'od',
      '1\nlong',
      [8, 40, 40],
      'Pasted 1 cell into 1 activity. Press F9 to reschedule. Not taken: A2, Original Duration: long.',
    ],
    [
      'A1',
      'start',
      '2026-04-01\t\t3',
      [16, 40, 40],
      'Pasted 1 cell into 1 activity. A1 moved to 01-Apr-26 with a Start On or After constraint. Press F9 to reschedule (read-only skipped: Total Float).',
    ],
    ['A1', 'tf', '3', [16, 40, 40], 'Nothing pasted: Total Float cannot be edited.'],
    ['A1', null, 'A3', [16, 40, 40], 'Nothing pasted. Not taken: A1, Activity ID: A3 is already used.'],
    ['gone', 'od', '3', [16, 40, 40], 'Click the cell where the pasted block should start.'],
  ])('pasting at %s, %s: %j', async (code, column, text, expected, status) => {
    select(code, column);
    await pasteCells(text);
    expect([state().status, hours()]).toEqual([status, expected]);
  });

  const names = () => state().schedule!.activities.map(({ name }) => name);

  // The titles decide where a value goes, not the order of the columns. A3 gets 3 days, 24 hours,
  // and A1 gets 4 days, 32 hours, although the search shows neither; A2 was clicked and stays as
  // it is. X9 is reported and not added. Two names and two durations make the 4 cells, in one undo
  // step.
  test('lines with an Activity ID go to that activity, whatever was clicked and whatever is shown', async () => {
    select('A2', 'name');
    state().setGanttFilter({ text: 'A2' });
    const lines = [
      'Remark\tOriginal Duration\tActivity ID\tActivity Name',
      'late\t3\tA3\tSlates',
      '\t1\tX9\tNew',
      '\t4\tA1\tDig',
    ];
    await pasteCells(`${lines.join('\r\n')}\r\n`);
    expect([names(), hours()]).toEqual([
      ['Dig', 'Activity A2', 'Slates'],
      [32, 40, 24],
    ]);
    expect(state().status).toBe(
      'Pasted 4 cells into 2 activities. Press F9 to reschedule. Not in the project: X9. No column of activities: Remark.',
    );
    expect([codes(), undoLabels()]).toEqual([['A1', 'A2', 'A3'], ['Paste 4 cells']]);
  });

  // The text is long enough for the paste to be still under way when the name is edited.
  // Overwriting that edit would lose it, so the paste gives up. The same text is taken afterwards,
  // which shows that only the change in between had stopped it.
  test('a long paste that the planner has overtaken changes nothing', async () => {
    const lines = Array.from({ length: 1001 }, () => 'A1\tDig');
    const text = ['Activity ID\tActivity Name', ...lines].join('\n');
    const pasting = pasteCells(text);
    editCell('id-A1', 'name', 'Trench');
    await pasting;
    expect([names()[0], state().status]).toEqual([
      'Trench',
      'Nothing was pasted: the project has been changed meanwhile.',
    ]);
    await pasteCells(text);
    expect(names()[0]).toBe('Dig');
  });
});

describe('the clipboard', () => {
  /** What was copied last, as any window finds it on the system's clipboard. */
  const held = () => {
    const [contents] = vi.mocked(writeThroughCopyEvent).mock.lastCall!;
    return { text: contents['text/plain'], activities: contents[activitiesFormat] };
  };
  // There is nothing to await here. The tests look at the project right afterwards, and so rely on
  // a short paste being done when pasteContents returns.
  const pasteHeld = () => pasteContents(held().activities, held().text);

  test('activities are pasted as such wherever they were copied; a text alone is cells', async () => {
    pasteContents('', '');
    expect(state().status).toBe('Nothing to paste. Copy activities first (Ctrl+C).');
    select('A2 A1');
    await runCommand(copyActivities);
    expect(held().text).toMatch(/^Activity ID\tActivity Name\t.*\r\nA1\tActivity A1\t2\t.*\r\nA2\t/);

    // Another window knows of nothing that was copied.
    state().setClipboard(null);
    select('A3', 'name');
    pasteHeld();
    expect(state().schedule!.activities.map(({ wbsId }) => wbsId)).toEqual(['frame', 'frame', 'roof', 'roof', 'roof']);
    pasteContents('', 'Slates');
    // What is left is well formed but holds no activity, so it must give the hint and no undo
    // step, unlike the damaged contents of the next test.
    const emptySummaryTask = { activities: [], relationships: [], assignments: [] };
    pasteContents(JSON.stringify({ ...JSON.parse(held().activities), ...emptySummaryTask }), '');
    expect(state().status).toMatch(/^Nothing to paste\./);
    expect(undoLabels()).toEqual(['Paste 2 activities', 'Paste 1 cell']);
  });

  test('damaged activities are refused, whoever wrote them', async () => {
    select('A1');
    await runCommand(copyActivities);
    const { activities, text } = held();
    const project = state().schedule;
    // In turn: no JSON, no object, an object without its lists, and a status that does not exist.
    // The text beside them is good, but must not be pasted as cells instead.
    for (const damaged of ['{', 'null', '{}', activities.replace('"not-started"', '"done"')]) {
      state().setStatus('');
      pasteContents(damaged, text);
      expect(state().status).toBe('Paste failed: what was copied is damaged. Copy it again.');
    }
    expect(state().schedule).toBe(project);
  });

  // The title tells the two apart. Under the plain title of P6 the 50% is left out and only the
  // name changes; under this program's own title it is taken, and the name returns because that
  // text still has the old one.
  test('rows that were copied here bring their progress back, and those of P6 leave it alone', async () => {
    select('A1');
    await runCommand(copyActivities);
    const { text } = held();
    const edited = text.replace('\t0%\t', '\t50%\t');
    const progress = () => state().schedule!.activities[0].percentComplete;
    pasteContents('', edited.replace('% Complete (progress)', '% Complete').replace('Activity A1', 'Dig'));
    expect([state().schedule!.activities[0].name, progress()]).toEqual(['Dig', 0]);
    expect(state().status).toMatch(/Schedule % Complete is left out: in P6, it is what should be done by now\.$/);
    pasteContents('', edited);
    expect([state().schedule!.activities[0].name, progress()]).toEqual(['Activity A1', 50]);
  });

  // The first paste is the move: the same id, the 40 percent and the link to A2 come back. The
  // second makes a copy with an id of its own, no progress and no link, though it keeps the step.
  // In another project even the first paste is a copy.
  test('what is cut can be moved with its progress and all that leads to it; further pastes are copies', async () => {
    const steps = [{ id: 's', name: 'Form', weight: 1, pct: 0 }];
    state().updateActivity('id-A1', { status: 'in-progress', percentComplete: 40, steps });
    const pasteUnder = (code: string) => {
      select(code);
      pasteHeld();
      return state().schedule!.activities.at(-1)!;
    };
    select('A1');
    await runCommand(cutActivities);
    const moved = pasteUnder('A3');
    expect(moved).toMatchObject({ id: 'id-A1', wbsId: 'roof', percentComplete: 40, steps });
    expect(linkTexts(state().schedule!)).toEqual([`${moved.code} FS A2`]);
    const copy = pasteUnder('A2');
    expect([copy.id === moved.id, copy.percentComplete, copy.steps?.length]).toEqual([false, 0, 1]);
    expect(linkTexts(state().schedule!)).toHaveLength(1);

    // The same id is another activity's in another project.
    state().setSchedule(exampleProject({ A3: {} }));
    expect(pasteUnder('A3').id).not.toBe(moved.id);
  });

  test('copies go by their crew as it is now; work that comes back keeps its expenses, and its crew', async () => {
    const crew = exampleResource('1', { name: 'Crew', pricePerUnit: 10 });
    const values = { 'Budgeted Cost': '500', 'Actual Cost': '200', 'Remaining Cost': '300' };
    const project = exampleProject({ A1: {}, A2: {} }, [], {
      resources: [crew],
      assignments: [exampleAssignment('A1', '1', { budgetQty: 8, remainingQty: 8 })],
      registers: { expenses: [{ id: 'e', activityId: 'id-A1', values }] },
    });
    state().setSchedule(project);
    select('A1');
    await runCommand(copyActivities);
    const renamed = { ...crew, code: 'G', name: 'Gang' };
    state().commit({ ...project, resources: [renamed] }, 'Edit resource');
    pasteHeld();
    const { resources, assignments, registers } = state().schedule!;
    expect([resources, assignments.map(({ resourceId }) => resourceId)]).toEqual([[renamed], ['1', '1']]);
    // The original still has 300 to spend, 500 less the 200 spent. The copy has spent nothing, so
    // the whole 500 remains.
    expect(registers!.expenses!.map((expense) => expense.values['Remaining Cost'])).toEqual(['300', '500']);

    state().setSchedule(project);
    select('A1');
    await runCommand(cutActivities);
    state().commit(deleteResource(state().schedule!, '1'), 'Delete resource');
    pasteHeld();
    expect(state().schedule!.registers).toEqual(project.registers);
    // The crew may come back under another id, so the expected one is read from the assignment;
    // what matters is that the two agree. One undo must then remove both, or an assignment without
    // its resource would be left.
    const [{ resourceId }] = state().schedule!.assignments;
    expect(state().schedule!.resources).toEqual([{ ...crew, id: resourceId }]);
    state().undo();
    expect(state().schedule).toMatchObject({ resources: [], assignments: [] });
  });

  test('copies keep to their calendar when its hours change, and take it along into another project', async () => {
    const night = { ...standardCalendar('n', 'Night'), week: standardWeek().with(1, [[20, 24]]) };
    const project = exampleProject({ A1: { calendarId: 'n' } }, [], { calendars: [standardCalendar(), night] });
    state().setSchedule(project);
    select('A1');
    await runCommand(copyActivities);
    // The array method with() makes a new week, so the hours in night stay from 20 to 24. The copy
    // in the same project shares the edited calendar, still the second of two. The other project
    // lacks it and gets the hours of the time of copying, which the comparison with night.week
    // shows. The calendar came with the paste, so one undo removes it too.
    const later = { ...night, week: night.week.with(1, [[21, 24]]) };
    state().commit({ ...project, calendars: [standardCalendar(), later] }, 'Edit calendar');
    pasteHeld();
    expect(state().schedule!.calendars).toHaveLength(2);
    expect(state().schedule!.activities[1].calendarId).toBe('n');

    state().setSchedule(exampleProject({}));
    pasteHeld();
    expect(state().schedule!.calendars).toMatchObject([{ id: 'std' }, { name: 'Night', week: night.week }]);
    state().undo();
    expect(state().schedule!.calendars).toHaveLength(1);
  });
});
