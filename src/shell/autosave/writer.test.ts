/*
 * Runs the autosave writer against the real project store, with the session storage mocked and the
 * clock faked. Each test edits the store and moves the clock, then compares `written`, the names
 * in the order in which their writes ended, or the last ties handed to retieSession. The tests
 * share one store, so the project and its copies are set again before each, and the writer is
 * stopped after it.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { replaceProject } from '../../commands/files/replace-project';
import { exampleProject } from '../../core/schedule/example-project.fixture';
import { autosaveStore } from '../../state/autosave-store';
import { keepFailedSave } from '../../state/failed-saves';
import { projectStore } from '../../state/project-store';
import { markAsKept } from '../../state/unsaved-work';
import { forgetSession, retieSession, saveSession } from '../../storage/sessions';
import { delayMs } from '../../ui/timing';
import { startAutosave } from './writer';

vi.mock('../../storage/sessions');

const { setSchedule, updateActivity, setPlaying, setTime, setStatus, selectActivity, setCopies } =
  projectStore.getState();
const rename = (name: string) => updateActivity('id-A', { name });
const wait = vi.advanceTimersByTimeAsync;
const onWritten = vi.fn();
let written: string[];
let writeMs: number[];
let stop: () => void;

beforeEach(() => {
  vi.useFakeTimers();
  onWritten.mockClear();
  written = [];
  writeMs = [];
  // Reports progress after the delay and before it records anything, so a write that is called off
  // during the delay throws there and leaves nothing in `written`.
  vi.mocked(saveSession).mockImplementation(async ({ schedule }, _owner, { copies = [] }, _isNeeded, onProgress) => {
    await delayMs(writeMs.shift() ?? 0);
    onProgress?.(0.5);
    written.push(schedule!.activities[0].name + copies.map(({ version }) => ` of version ${version}`).join());
    return `record ${written.length}`;
  });
  vi.mocked(retieSession).mockReset().mockResolvedValue(true);
  vi.mocked(forgetSession).mockReset().mockResolvedValue();
  // Both are set before the writer starts, so it sees no change in them. Its own first timer
  // writes 'opened' two seconds later.
  setCopies([]);
  setSchedule(exampleProject({ A: { name: 'opened' } }));
  stop = startAutosave(onWritten);
});
afterEach(() => stop());

test('it writes two seconds after the last edit, ten after the first, and not for what is no part of the project', async () => {
  // Edits fall at 0, 1.9 and so on up to 17.1 s. The sixth, at 9.5 s, is too close to the limit of
  // 10 s to move the timer of the fifth, which fires at 9.6 s and reads the sixth. The tenth sets
  // a timer for 19.1 s, just after the loop ends at 19 s.
  for (let edit = 1; edit <= 10; edit++) {
    rename(`edit ${edit}`);
    await wait(1900);
  }
  expect(written).toEqual(['edit 6']);
  await wait(200);
  expect(written).toEqual(['edit 6', 'edit 10']);

  setTime(5);
  setStatus('Something');
  selectActivity('id-A');
  await wait(5000);
  rename('closed at once');
  setSchedule(null);
  await wait(5000);
  expect(written).toEqual(['edit 6', 'edit 10']);
  expect(onWritten).toHaveBeenCalledTimes(2);
});

test('a slow write is not overtaken, and is followed by one of the newest state', async () => {
  // The first write lasts from 2 to 12 s. The edits at 3 and 6 s each queue another behind it. The
  // first of these reads the project when its turn comes, so it writes 'third', and the last finds
  // nothing new.
  writeMs = [10_000];
  for (const name of ['second', 'third']) {
    await wait(3000);
    rename(name);
  }
  await wait(20_000);
  expect(written).toEqual(['opened', 'third']);
});

test('playback calls a write off, which is made up for when the date stands still, or no edit can wait any longer', async () => {
  const play = async (seconds: number) => {
    for (let frame = 0; frame < seconds * 10; frame++) {
      setTime(frame);
      await wait(100);
    }
  };
  // This write starts at 2 s and would end at 3 s, but playback begins at 2.5 s and calls it off.
  writeMs = [1000];
  await wait(2500);
  setPlaying(true);
  await play(5);
  expect(written).toEqual([]);
  // Still `playing`, as in a hidden tab.
  await wait(2500);
  expect(written).toEqual(['opened']);

  rename('edited');
  // Frames move the timer on until the limit, 10 s after the edit, is less than 2 s away. Then it
  // fires, and as that write is urgent, the frames during its second cannot call it off.
  writeMs = [1000];
  await play(12);
  expect(written).toEqual(['opened', 'edited']);
});

const copy = (version: number) => ({ place: 'office', id: 'a', version, savedAt: '' });
const retied = () => vi.mocked(retieSession).mock.lastCall;

test('a save alters only the ties of a record, and not those of work that is older than what was saved', async () => {
  const save = (version: number) => setCopies([copy(version)]);
  await wait(3000);
  save(1);
  await wait(1);
  expect(retied()).toEqual(['record 1', { copies: [copy(1)], places: ['office'], isUnsaved: true, isModelKept: true }]);

  rename('saved at once');
  save(2);
  await wait(1000);
  expect(retied()?.[1].copies).toEqual([copy(1)]);
  // The write lasts from 2 to 3 s after the rename and takes its ties at the start. Version 3
  // comes at 2.5 s, so it reaches record 2 only through the look at the ties that follows the
  // write.
  writeMs = [1000];
  await wait(1500);
  save(3);
  await wait(1000);
  expect(written).toEqual(['opened', 'saved at once of version 2']);
  expect(retied()).toMatchObject(['record 2', { copies: [copy(3)] }]);

  // After the failure, record 2 still has its old count of changes, so it is not tied to version
  // 4, which holds a newer edit.
  vi.mocked(saveSession).mockRejectedValueOnce(new Error('No room'));
  rename('saved, but not autosaved');
  await wait(3000);
  save(4);
  await wait(1000);
  expect(retied()?.[1].copies).toEqual([copy(3)]);
});

test('a record that has made room for another one is written again when its project needs it', async () => {
  await wait(3000);
  // False means that the record is gone. The writer then drops its id and writes in full after the
  // quiet time, though nothing was edited.
  vi.mocked(retieSession).mockResolvedValueOnce(false);
  setCopies([copy(1)]);
  await wait(3000);
  expect(written).toEqual(['opened', 'opened of version 1']);
});

// `before` runs ahead of the start of the save, `meanwhile` between its start and its arrival. A
// record that is behind the project goes if it counts no more changes than there were at the
// start, and stays as unsaved if it counts more.
test.each<[string, Record<'before' | 'meanwhile', () => unknown>, found: 'forgotten' | 'kept' | 'as unsaved']>([
  ['it is older than what was saved', { before: () => {}, meanwhile: () => {} }, 'forgotten'],
  [
    'it was being written when that was edited',
    {
      before: async () => {
        writeMs = [1000];
        await wait(2500);
        rename('edited meanwhile');
      },
      meanwhile: () => {},
    },
    'forgotten',
  ],
  [
    'it was written on the way, and another project is open by now',
    {
      before: () => {},
      meanwhile: async () => {
        await wait(3000);
        replaceProject(exampleProject({ A: { name: 'another' } }));
      },
    },
    'forgotten',
  ],
  ['it has been written since', { before: () => {}, meanwhile: () => wait(3000) }, 'kept'],
  [
    'it holds work done since, and some is not written yet',
    {
      before: () => {},
      meanwhile: async () => {
        rename('since');
        await wait(3000);
        rename('just now');
      },
    },
    'as unsaved',
  ],
])('the record when a save has arrived: %s', async (_, { before, meanwhile }, found) => {
  await wait(3000);
  rename('edited');
  await before();
  const project = projectStore.getState();
  const follow = autosaveStore.getState().followSave(project.session);
  await meanwhile();
  setCopies([copy(1)]);
  markAsKept(project);
  // In the second row a write is still under way and `follow` queues behind it, so the clock must
  // move while it is awaited.
  await Promise.all([follow(), wait(1000)]);
  expect(forgetSession).toHaveBeenCalledTimes(found === 'forgotten' ? 1 : 0);
  if (found === 'forgotten') return;
  expect(retied()).toMatchObject([
    `record ${written.length}`,
    { copies: [copy(1)], isUnsaved: found === 'as unsaved' },
  ]);
});

test('of a project from a server that the browser is signed out of, only unsaved work is kept', async () => {
  const isStored = () => {
    setCopies([{ ...copy(1), place: 'server:https://office.example' }]);
    markAsKept(projectStore.getState());
  };
  isStored();
  await wait(5000);
  expect(written).toEqual([]);
  rename('edited');
  await wait(5000);
  expect(written).toEqual(['edited of version 1']);
  vi.mocked(forgetSession).mockClear();
  isStored();
  // Queues a second look at the ties. The first has dropped the record by then, so it is forgotten
  // once and not twice.
  setCopies([...projectStore.getState().copies]);
  await wait(5000);
  expect(forgetSession).toHaveBeenCalledOnce();
});

test('edits that were refused by their place are written also when another project is opened at once', async () => {
  await wait(3000);
  rename('refused');
  const project = projectStore.getState();
  // The failure must be known before the project is replaced, as the writer looks for it at the
  // very moment the session changes.
  keepFailedSave({ session: project.session, parts: project, error: new Error('No connection') });
  replaceProject(exampleProject({ A: { name: 'another' } }));
  await wait(5000);
  expect(written).toEqual(['opened', 'refused', 'another']);

  rename('given up');
  replaceProject(exampleProject({ A: { name: 'third' } }));
  await wait(5000);
  expect(written.slice(3)).toEqual(['third']);
});

test('a write that fails is not told of, and does not end the writing', async () => {
  vi.mocked(saveSession).mockRejectedValueOnce(new Error('No room'));
  await wait(5000);
  expect(onWritten).not.toHaveBeenCalled();
  rename('again');
  await wait(5000);
  expect(written).toEqual(['again']);
});
