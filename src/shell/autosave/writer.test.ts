import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { exampleProject } from '../../core/schedule/example-project.fixture';
import { projectStore } from '../../state/project-store';
import { retieAutosave, saveAutosave } from '../../storage/autosave-record';
import { delayMs } from '../../ui/timing';
import { startAutosave } from './writer';

vi.mock('../../storage/autosave-record');

const { setSchedule, updateActivity, setPlaying, setTime, setStatus, selectActivity, setCurrentProject } =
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
  vi.mocked(saveAutosave).mockImplementation(async ({ schedule }, { copy }, onProgress) => {
    await delayMs(writeMs.shift() ?? 0);
    onProgress?.(0.5);
    written.push(schedule!.activities[0].name + (copy ? ` of version ${copy.version}` : ''));
    return `record ${written.length}`;
  });
  vi.mocked(retieAutosave).mockResolvedValue();
  setCurrentProject(null, null, null);
  setSchedule(exampleProject({ A: { name: 'opened' } }));
  stop = startAutosave(onWritten);
});
afterEach(() => stop());

test('it writes two seconds after the last edit, and not for what is no part of the project', async () => {
  for (let edit = 1; edit <= 10; edit++) {
    rename(`edit ${edit}`);
    await wait(1900);
  }
  expect(written).toEqual([]);
  await wait(200);
  expect(written).toEqual(['edit 10']);

  setTime(5);
  setStatus('Something');
  selectActivity('id-A');
  await wait(5000);
  rename('closed at once');
  setSchedule(null);
  await wait(5000);
  expect(written).toEqual(['edit 10']);
  expect(onWritten).toHaveBeenCalledOnce();
});

test('a slow write is not overtaken, and is followed by one of the newest state', async () => {
  writeMs = [10_000];
  for (const name of ['second', 'third']) {
    await wait(3000);
    rename(name);
  }
  await wait(20_000);
  expect(written).toEqual(['opened', 'third']);
});

test('playback calls a write off, which is made up for when the date stands still', async () => {
  writeMs = [1000];
  await wait(2500);
  setPlaying(true);
  for (let frame = 0; frame < 100; frame++) {
    setTime(frame);
    await wait(100);
  }
  expect(written).toEqual([]);
  // Still `playing`, as in a hidden tab.
  await wait(2500);
  expect(written).toEqual(['opened']);
});

test('a save alters only the ties of a record, and not those of work that is older than what was saved', async () => {
  const save = (version: number) => setCurrentProject('a', version, 'office');
  const retied = () => vi.mocked(retieAutosave).mock.lastCall;
  await wait(3000);
  save(1);
  await wait(1);
  expect(retied()).toEqual(['record 1', { copy: { id: 'a', version: 1, place: 'office' }, isUnsaved: true }]);

  rename('saved at once');
  save(2);
  await wait(1000);
  expect(retied()?.[1].copy?.version).toBe(1);
  writeMs = [1000];
  await wait(1500);
  save(3);
  await wait(1000);
  expect(written).toEqual(['opened', 'saved at once of version 2']);
  expect(retied()).toMatchObject(['record 2', { copy: { version: 3 } }]);

  vi.mocked(saveAutosave).mockRejectedValueOnce(new Error('No room'));
  rename('saved, but not autosaved');
  await wait(3000);
  save(4);
  await wait(1000);
  expect(retied()?.[1].copy?.version).toBe(3);
});

test('a write that fails is not told of, and does not end the writing', async () => {
  vi.mocked(saveAutosave).mockRejectedValueOnce(new Error('No room'));
  await wait(5000);
  expect(onWritten).not.toHaveBeenCalled();
  rename('again');
  await wait(5000);
  expect(written).toEqual(['again']);
});
