/*
 * Drives the queue with fake timers and with saves that stay pending until a test ends them, so
 * each overlap of typing, saving and failing can be set up exactly. Begun saves, successes and
 * failures all go into `heard`, whose order is what the tests compare.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import type { Dashboard } from '../../core/reports/dashboard/dashboard';
import { createSaveQueue, type SaveQueue } from './save-queue';

let queue: SaveQueue;
/** How the saves that have begun are ended, in their order. */
let ends: ((error?: Error) => void)[];
let heard: string[];

const board = (id: string, name: string): Dashboard => ({ id, name, projectId: null, widgets: [], updatedAt: '' });
const put = (id: string, name: string) => queue.put(board(id, name));
const pass = vi.advanceTimersByTimeAsync;

/**
 * Passing 0 ms lets the queue's promise callbacks run, so that the outcome is in `heard` when this
 * returns.
 */
async function end(save: number, error?: Error): Promise<void> {
  ends[save](error);
  await pass(0);
}

beforeEach(() => {
  vi.useFakeTimers();
  [ends, heard] = [[], []];
  queue = createSaveQueue({
    save: ({ id, name }) => {
      heard.push(`${id} ${name}`);
      return new Promise((resolve, reject) => {
        ends.push((error) => (error ? reject(error) : resolve()));
      });
    },
    onSaved: ({ id, name }) => heard.push(`${id} ${name} saved`),
    onFailure: ({ id, name }, error) => heard.push(`${id} ${name}: ${(error as Error).message}`),
  });
});

// Each change restarts only its own dashboard's timer: 'a' changes at 0 and 300 and is saved at
// 650, 'b' changes at 300 and 600 and is saved at 950.
it('saves each dashboard 350 ms after its own last change', async () => {
  put('a', '1');
  await pass(300);
  put('a', '2');
  put('b', '1');
  await pass(300);
  put('b', '2');
  expect(heard).toEqual([]);
  await pass(50);
  expect(heard).toEqual(['a 2']);
  await pass(300);
  expect(heard).toEqual(['a 2', 'b 2']);
});

// '2' and '3' come due while '1' is under way. The next turn sends the latest, '3', and clears
// `isDue`, so the turn after it sends nothing. '1' is not reported as saved, since the dashboard
// had changed by then.
it('never has two saves of one dashboard under way, and ends with the latest', async () => {
  for (const name of ['1', '2', '3']) {
    put('a', name);
    await pass(350);
  }
  expect(heard).toEqual(['a 1']);
  await end(0);
  expect(heard).toEqual(['a 1', 'a 3']);
  expect([...queue.unsaved().keys()]).toEqual(['a']);
  await end(1);
  await pass(1000);
  expect([heard, queue.unsaved().size]).toEqual([['a 1', 'a 3', 'a 3 saved'], 0]);
});

// The queue compares dashboards by identity, so the very same object has to be put back. When its
// save ends, the entry is forgotten along with the turn waiting for '2'; '3' then starts a new
// entry.
it('is done with a change that was taken back before it was saved', async () => {
  const first = board('a', '1');
  queue.put(first);
  await pass(350);
  put('a', '2');
  await pass(350);
  queue.put(first);
  await end(0);
  put('a', '3');
  await pass(350);
  expect(heard).toEqual(['a 1', 'a 1 saved', 'a 3']);
});

// After a failure no timer runs, so 'a' waits for its next change or a flush. The flush also takes
// 'b' before its 350 ms are over and clears its timer, so the last 1000 ms bring no second save.
it('keeps what could not be saved, and tries it again when all is to be saved', async () => {
  put('a', '1');
  await pass(350);
  await end(0, new Error('offline'));
  expect([...queue.unsaved().keys()]).toEqual(['a']);
  put('b', '1');
  const all = queue.flush();
  await end(1);
  await end(2);
  await all;
  await pass(1000);
  expect(heard).toEqual(['a 1', 'a 1: offline', 'a 1', 'b 1', 'a 1 saved', 'b 1 saved']);
  expect(queue.unsaved().size).toBe(0);
});

it('sends nothing of a dropped dashboard after the save that is under way', async () => {
  put('a', '1');
  await pass(350);
  put('a', '2');
  const onDropped = vi.fn();
  // Not awaited, because it ends only after the save under way, which the test ends further down.
  // That save's failure is not heard, as the entry is no longer held.
  void queue.drop('a').then(onDropped);
  await pass(1000);
  expect(onDropped).not.toHaveBeenCalled();
  await end(0, new Error('gone'));
  expect(onDropped).toHaveBeenCalled();
  expect(heard).toEqual(['a 1']);
});
