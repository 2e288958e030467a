/*
 * Tests the EPS commands against projects held in memory, from the editor's state down to what is
 * stored. Each test files its projects with openOver, runs commands as the dialog would, and
 * compares the message, the stored paths or versions and the nodes shown. The cases cover moves
 * that stop halfway, refused commands, unreadable projects, the open project, commands started
 * together, and copying. The editor's store is shared by the tests, so each opens it anew over its
 * own projects.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { enterMemoryPlace } from '../../commands/database/memory-place.fixture';
import { openProjectsTogether } from '../../commands/database/open-together';
import { openProjectFromBackend } from '../../commands/files/open-from-backend';
import { saveProjectToBackend } from '../../commands/files/save-to-backend';
import { exampleProject } from '../../core/schedule/example-project.fixture';
import { readEpsList } from '../../state/company-settings';
import { configStore } from '../../state/config-store';
import { p6UiStore } from '../../state/p6-ui-store';
import { projectStore } from '../../state/project-store';
import { askBeforeLoss } from '../../ui/dialogs/questions';
import {
  addEps,
  deleteEps,
  epsEditor,
  moveEpsLeft,
  moveEpsRight,
  openEpsEditor,
  pasteEps,
  renameEps,
  selectEps,
  selectedEntry,
  takeEps,
} from './eps-editor';

// The mocked questions answer undefined, which counts as a refusal. A test that wants a yes must
// say so for that one call.
vi.mock('../../ui/dialogs/questions');
vi.stubGlobal('document', { hidden: true });
vi.stubGlobal('window', { dispatchEvent: () => true });

/**
 * These are the getState functions themselves, so each call reads the present state and not one
 * kept from before a command.
 */
const project = projectStore.getState;
const editor = epsEditor.getState;
const example = (projectCode: string, ...eps: string[]) => exampleProject({ X: {} }, [], { projectCode, eps });
/**
 * Looks the node up afresh by its key, the IDs of its path joined with "/", as in M/N/D. An entry
 * fetched before a command may be out of date after it.
 */
const entry = (key: string) => editor().tree!.entries.find((one) => one.key === key)!;
const select = (key: string) => selectEps(entry(key));
const rename = (key: string, id: string, name = '') => renameEps(entry(key), id, name);
/** The nodes with their projects, and the selected one marked. */
const shown = () =>
  editor()
    .tree!.entries.map(({ key, projects }) => `${key}${key === selectedEntry(editor())?.key ? '*' : ''} ${projects}`)
    .join(', ');

let place: ReturnType<typeof enterMemoryPlace>;

/** Opens the dialog over projects that are filed like this. */
async function openOver(filed: Record<string, string[]>, list: string[][] = []): Promise<void> {
  // The list holds paths of nodes that are kept apart from the projects, so a node can exist with
  // none filed in it. A new map for each call keeps one test's nodes out of the next.
  const stored = new Map([['vantrel.eps.v1', JSON.stringify(list)]]);
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: (key: string, text: string) => stored.set(key, text),
  });
  // The project code is the stored ID in capitals, which is why messages speak of B where the test
  // says b.
  place = enterMemoryPlace(
    Object.fromEntries(Object.entries(filed).map(([id, eps]) => [id, example(id.toUpperCase(), ...eps)])),
  );
  await openEpsEditor();
}

/** The next save of B is late: something happens before it. */
function beforeSavingB(happen: () => void): void {
  let isToCome = true;
  const saveProject: typeof place.backend.saveProject = async (id, ...rest) => {
    if (id === 'b' && isToCome) {
      // Cleared before happen runs, because happen may throw and the next attempt must go through.
      isToCome = false;
      happen();
    }
    // Reached after happen returns. If Ann has saved meanwhile, the backend itself refuses this
    // save.
    return place.backend.saveProject(id, ...rest);
  };
  configStore.setState({ backend: { ...place.backend, saveProject } });
}

const paths = () => place.ids().map((id) => place.schedule(id).eps?.join(' > '));
/**
 * A project starts at version 1 and rises with each save, so "1,1" proves that neither of two was
 * written.
 */
const versions = () => place.ids().map(place.version).join();

beforeEach(() => p6UiStore.setState({ dialog: 'eps' }));

describe('a move that stops at the second of three projects', () => {
  const noLine = () => {
    throw new Error('No line.');
  };
  const annSaves = () => place.save('b', { ...place.schedule('b'), projectName: 'by Ann' });
  const cutAndPaste = () => {
    // On the second call the cut node is still on the clipboard, so the paste alone is repeated.
    if (!editor().clipboard) {
      select('N');
      takeEps(true);
      select('M');
    }
    return pasteEps();
  };
  const indent = () => {
    select('N');
    return moveEpsRight();
  };
  // Each row gives the command, the cause of the stop, the paths after the second attempt and the
  // nodes shown. A node counts the projects below it too: with a and b in M/N and c in M/N/D, M
  // and M/N show 3 and M/N/D shows 1.
  test.each([
    ['Move right', 'storage fails', indent, noLine, ['M > N', 'M > N', 'M > N > D'], 'M 3, M/N* 3, M/N/D 1'],
    ['Paste', 'Ann saves', cutAndPaste, annSaves, ['M > N', 'M > N', 'M > N > D'], 'M 3, M/N* 3, M/N/D 1'],
    ['a new ID', 'Ann saves', () => rename('N', 'n'), annSaves, ['n', 'n', 'n > D'], 'M 0, n* 3, n/D 1'],
    [
      'a new name',
      'storage fails',
      () => rename('N', 'N', 'New'),
      noLine,
      ['N | New', 'N | New', 'N | New > D'],
      'M 0, N* 3, N/D 1',
    ],
  ])('%s, %s: the same again moves the others', async (_, _cause, move, happen, moved, end) => {
    // The list puts M before N, which gives N a sibling to move under.
    await openOver({ a: ['N'], b: ['N'], c: ['N', 'D'] }, [['M'], ['N']]);
    select('N');
    beforeSavingB(happen);
    await move();
    expect(editor().message).toMatch(/^B: (No line|Ann was first)\. Changed before it: A\.$/);
    // A has moved, B stopped the command, and C was not reached.
    expect(paths()).toEqual([moved[0], 'N', 'N > D']);
    await move();
    expect([editor().message, paths(), shown()]).toEqual(['', moved, end]);
    // Ann's project name must survive the second attempt, so that attempt has to build on what she
    // saved.
    expect(place.schedule('b').projectName).toBe(happen === annSaves ? 'by Ann' : example('B').projectName);
  });
});

test('two nodes never become one, and a refused command changes nothing', async () => {
  // Gives EPS1 with EPS1 and EPS2 below it, X below that EPS2, and another EPS2 at the top. The
  // same ID may thus occur under different parents, but not twice under one.
  await openOver({ a: ['EPS1', 'EPS1'], b: ['EPS2'] }, [['EPS1', 'EPS2', 'X']]);
  const nodes = shown();
  const used = 'EPS ID EPS1 is already used here.';
  const underItself = 'An EPS node cannot move under itself.';
  const paste = (from: string, to: string) => () => {
    select(from);
    takeEps(true);
    select(to);
    return pasteEps();
  };
  // The cases run one after another on the same tree, so a command that changed something would
  // also fail those after it. An empty message marks a command that asks for what is already so,
  // such as pasting a node under its own parent. In the Promise.all case, the refused rename must
  // also keep the waiting Add from making a node.
  for (const [key, command, message] of [
    ['EPS1/EPS1', moveEpsLeft, used],
    ['EPS2', moveEpsRight, 'EPS ID EPS2 is already used here.'],
    ['EPS2', () => rename('EPS2', ' EPS1 ', 'Other'), used],
    ['EPS2', () => rename('EPS2', ' '), 'The EPS ID cannot be empty.'],
    ['EPS2', () => rename('EPS2', 'A|B'), 'An EPS ID cannot contain "|".'],
    ['EPS2', () => Promise.all([rename('EPS2', ''), addEps()]), 'The EPS ID cannot be empty.'],
    ['EPS1', paste('EPS1', 'EPS1/EPS2/X'), underItself],
    ['EPS1', paste('EPS1', 'EPS1'), underItself],
    ['EPS1/EPS1', paste('EPS1/EPS1', 'EPS1'), ''],
    ['EPS2', () => rename('EPS2', 'EPS2', 'EPS2'), ''],
    ['EPS1', deleteEps, 'EPS1 holds 1 project. Move it to another EPS first (Projects window › Move to).'],
  ] as const) {
    select(key);
    await command();
    // The star is taken out because the selection differs from case to case.
    expect([editor().message, versions(), shown().replace('*', '')]).toEqual([message, '1,1', nodes]);
  }
});

test('a finished move does not join its node with a later one of the same ID', async () => {
  await openOver({ a: ['EPS1'] });
  await rename('EPS1', 'BUILD');
  await addEps();
  await rename('EPS1', 'BUILD');
  // The first rename is complete, so the second is a clash and not its continuation. The new node
  // keeps its ID EPS1 and its 0 projects.
  expect([editor().message, shown()]).toEqual(['EPS ID BUILD is already used here.', 'BUILD 1, EPS1* 0']);
});

test('a project that cannot be read holds up no other, is told of, and may follow later', async () => {
  await openOver({ a: ['N'], b: ['N'], c: ['N'] });
  let isOutOfReach = true;
  const getSchedule = async (id: string) => {
    if (id === 'b' && isOutOfReach) throw new Error('No line.');
    return place.schedule(id);
  };
  configStore.setState({ backend: { ...place.backend, place: 'damaged', getSchedule } });
  await openEpsEditor();
  await rename('N', 'M');
  // The project b keeps its old path and is missing from the count, so M shows 2 and not 3.
  expect([paths(), shown(), editor().message]).toEqual([['M', 'N', 'M'], 'M 2', '1 project could not be read.']);
  isOutOfReach = false;
  await openEpsEditor();
  // M exists already, yet the rename is not refused: it finishes the earlier one, and b joins the
  // other two.
  await rename('N', 'M');
  expect([paths(), shown()]).toEqual([['M', 'M', 'M'], 'M 3']);
});

describe('the open project', () => {
  const describeX = (name: string) => project().updateActivity(project().schedule!.activities[0].id, { name });

  // Each case passes one argument, the list of projects to open. In the first, b is renamed in
  // storage while a alone is open.
  test.each([[['a']], [['a', 'b']]])('goes with its node, also after Undo and Save: %s', async (ids) => {
    await openOver({ a: ['N'], b: ['N'] });
    await openProjectsTogether(ids);
    describeX('Dig');
    describeX('Pour');
    await rename('N', 'N', 'New');
    // Saving after Undo and again after Redo must not bring back the old node name, while the
    // activity ends with the later of its two names.
    project().undo();
    await saveProjectToBackend();
    project().redo();
    await saveProjectToBackend();
    expect(paths()).toEqual(['N | New', 'N | New']);
    expect(place.schedule('a').activities[0].name).toBe('Pour');
  });

  test('does not overwrite what was saved between its opening and the move', async () => {
    await openOver({ a: ['N'] });
    await openProjectFromBackend('a');
    place.save('a', { ...place.schedule('a'), projectName: 'by Ann' });
    // The move is applied on top of Ann's save, but must not make the open copy count as up to
    // date. Its own save is still refused.
    await rename('N', 'M');
    describeX('Dig');
    await expect(saveProjectToBackend()).rejects.toThrow('Ann was first.');
    expect(place.schedule('a')).toMatchObject({ projectName: 'by Ann', eps: ['M'] });
  });
});

test('commands wait for each other: Enter and leaving the field rename once, and Add goes under the renamed node', async () => {
  await openOver({ a: ['N'] });
  select('N');
  // Four commands start without waiting. The second rename finds nothing left to do, so version 2
  // stands for a single save, and Add puts its node under M before the last command moves it out
  // to the top.
  await Promise.all([rename('N', 'M'), rename('N', 'M'), addEps(), moveEpsLeft()]);
  expect([shown(), versions(), editor().message]).toEqual(['EPS1* 0, M 1', '2', '']);
});

test('a copy brings the nodes without their projects, and one that is copied again falls on the first', async () => {
  await openOver({ a: ['A | Alpha', 'B'] });
  select('A');
  takeEps(false);
  // Opening the editor again must not empty the clipboard.
  await openEpsEditor();
  await pasteEps();
  // The second paste makes no A-2: the copy made by the first already stands there.
  await pasteEps();
  expect(shown()).toBe('A 1, A/B 1, A-1 0, A-1/B 0');
  expect(entry('A-1').name).toBe('Alpha');
  select('A-1');
  // The question goes unanswered, so nothing is deleted. It counts A-1/B as the 1 node below.
  await deleteEps();
  expect([shown(), vi.mocked(askBeforeLoss).mock.lastCall]).toEqual([
    'A 1, A/B 1, A-1* 0, A-1/B 0',
    ['Delete A-1 and the 1 node below it?'],
  ]);
  vi.mocked(askBeforeLoss).mockResolvedValueOnce(true);
  await deleteEps();
  // The list is empty again because A and A/B exist through the project filed there, not through
  // the list.
  expect([shown(), readEpsList()]).toEqual(['A 1, A/B 1', []]);
  await pasteEps();
  expect(shown()).toBe('A 1, A/B 1, A-1 0, A-1/B 0');
});
