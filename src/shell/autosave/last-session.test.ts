/*
 * Plays through a page that ends and starts again: work is autosaved to a fake IndexedDB, another
 * project takes its place, and the saved session is restored. The store for projects is one in
 * memory that counts versions, so the tests can see whether a later save lands on the right
 * project, makes a new one, or is refused because someone else saved first.
 */
import 'fake-indexeddb/auto';
import { expect, test, vi } from 'vitest';
import { enterMemoryPlace } from '../../commands/database/memory-place.fixture';
import { openProjectsTogether } from '../../commands/database/open-together';
import { replaceProject } from '../../commands/files/replace-project';
import { saveProjectToBackend } from '../../commands/files/save-to-backend';
import { exampleProject } from '../../core/schedule/example-project.fixture';
import { projectStore } from '../../state/project-store';
import { unsavedWork } from '../../state/unsaved-work';
import type { Autosave } from '../../storage/session-record';
import { discardSession, loadSession, sessionsLeft } from '../../storage/sessions';
import { restoreSession } from './last-session';
import { startAutosave } from './writer';

vi.mock('../../ui/dialogs/questions');
vi.stubGlobal('document', { hidden: true });
// The autosave lets some seconds pass.
const startTimer = globalThis.setTimeout;
// Every wait becomes 0 ms. The real timer was kept above, as calling setTimeout by name in here
// would call this stub again.
vi.stubGlobal('setTimeout', (due: () => void) => startTimer(due, 0));

const project = projectStore.getState;
const example = (projectCode: string) => exampleProject({ A: { name: 'Dig' } }, [], { projectCode });
/**
 * Takes the last activity, which belongs to b when a and b are open together.
 */
const rename = (name: string) => project().updateActivity(project().schedule!.activities.at(-1)!.id, { name });

/** Lets the autosave write what is open, and the page start anew. */
async function restart(): Promise<Autosave> {
  // Read before the project is replaced, as it is the key by which the record is found among the
  // sessions left.
  const { session } = project();
  await new Promise<void>((resolve) => {
    const stop = startAutosave(() => resolve(stop()));
  });
  replaceProject(example('OTHER'));
  const left = await sessionsLeft();
  return (await loadSession(left.find((one) => one.project === session)!))!;
}
const restartAndRestore = async () => restoreSession(await restart());

// b comes last in both cases, so the same expectations hold whether it is opened alone or beside
// a.
test.each([[['b']], [['a', 'b']]])(
  'stored projects come back as those that they are, and are saved over no newer version: %j',
  async (ids) => {
    // It stays with the model, also beside other projects.
    project().setGroups([{ id: 'core', name: 'Core', color: '#808080', elementIds: [] }]);
    replaceProject(example('OTHER'));
    const place = enterMemoryPlace({ a: example('A'), b: example('B') });
    await openProjectsTogether(ids);
    await restartAndRestore();
    expect(unsavedWork(project())).toEqual([]);

    rename('Pour');
    await restartAndRestore();
    expect(unsavedWork(project())).toEqual([{ kind: 'schedule' }]);
    await saveProjectToBackend();
    expect([place.ids(), place.version('b')]).toEqual([['a', 'b'], 2]);
    expect(place.schedule('b').activities[0].name).toBe('Pour');

    rename('Strike');
    await restartAndRestore();
    place.save('b', example('BY ANN'));
    await expect(saveProjectToBackend()).rejects.toThrow('Ann was first.');
    expect([place.schedule('b').projectCode, project().schedule!.activities.at(-1)!.name]).toEqual([
      'BY ANN',
      'Strike',
    ]);
  },
);

test('what was on its way to its place when the page ended is no work of others', async () => {
  replaceProject(example('OTHER'));
  const place = enterMemoryPlace({ a: example('A') });
  await openProjectsTogether(['a']);
  rename('Pour');
  // Stores the edit directly, without the open project learning of it, as if the page had ended
  // before the answer came. That is version 2, so the save after restoring must make version 3
  // instead of being refused.
  place.save('a', project().schedule!);
  await restartAndRestore();
  rename('Strike');
  await saveProjectToBackend();
  expect([place.version('a'), place.schedule('a').activities[0].name]).toEqual([3, 'Strike']);
});

test('of a session that lacks its copies, nobody can tell where it is stored', async () => {
  replaceProject(example('OTHER'));
  const place = enterMemoryPlace({ a: example('A') });
  await openProjectsTogether(['a']);
  // Takes the copies out of the record. The project then counts as unsaved, and saving adds a
  // second one beside a.
  const { copies: _, ...session } = await restart();
  await restoreSession(session);
  expect(project().status).toBe('Restored as a new project.');
  expect(unsavedWork(project())).not.toEqual([]);
  await saveProjectToBackend();
  expect(place.ids()).toHaveLength(2);
});

test('a session that has been answered in another window is not opened here too', async () => {
  replaceProject(example('MINE'));
  rename('Pour');
  const session = await restart();
  // The record is gone from storage, though the test still holds it in hand. Restoring must notice
  // this and leave the open project alone.
  await discardSession(session);
  await restoreSession(session);
  expect(project().status).toBe('This session is open in another window, or has been discarded there.');
  expect(project().schedule!.projectCode).toBe('OTHER');
});
