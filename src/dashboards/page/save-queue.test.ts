/*
 * Tests the save queue with a clock and a storage that are both worked by hand. Timers set by the
 * queue land in a map and run when pass moves the time on, and each save stays open until the test
 * ends it, with or without an error. The tests then compare which saves have begun, what was
 * reported and what is still unsaved.
 */
import { beforeEach, expect, it } from 'vitest';
import type { Dashboard } from '../../core/reports/dashboard';
import { createSaveQueue, type SaveQueue } from './save-queue';

/**
 * A save that has begun. Calling end settles it, as a failure if an error is given, and waits
 * until the queue has reacted.
 */
interface Save {
  text: string;
  end: (error?: Error) => Promise<void>;
}

let queue: SaveQueue;
let saves: Save[];
let heard: string[];
let timers: Map<object, [at: number, run: () => void]>;
let now: number;

const textOf = ({ id, name }: Dashboard) => `${id} ${name}`;
const put = (id: string, name: string) => queue.put({ id, name, projectId: null, widgets: [], updatedAt: '' });
const begun = () => saves.map(({ text }) => text);

/** Lets all that is waiting for an answer go on. */
const settle = () => new Promise((resolve) => setTimeout(resolve));

/**
 * Moves the clock and runs what is due by then. A timer leaves the map before it runs, as a real
 * one fires once.
 */
function pass(ms: number): void {
  now += ms;
  for (const [key, [at, run]] of timers) {
    if (at > now) continue;
    timers.delete(key);
    run();
  }
}

beforeEach(() => {
  [saves, heard, timers, now] = [[], [], new Map(), 0];
  queue = createSaveQueue({
    save: (dashboard) =>
      new Promise((resolve, reject) => {
        const end = (error?: Error) => {
          if (error) reject(error);
          else resolve();
          // The queue goes on in microtasks after its promise settles. Waiting for a timer of the
          // real clock lets them all run before the test looks.
          return settle() as Promise<void>;
        };
        saves.push({ text: textOf(dashboard), end });
      }),
    onSaved: (dashboard) => heard.push(`${textOf(dashboard)} saved`),
    onFailure: (dashboard, error) => heard.push(`${textOf(dashboard)}: ${(error as Error).message}`),
    later: (ms, run) => {
      // A fresh object for each timer, so two with the same delay stay apart and each can be
      // cancelled alone.
      const key = {};
      timers.set(key, [now + ms, run]);
      return () => timers.delete(key);
    },
  });
});

it('saves each dashboard 350 ms after its own last change', () => {
  put('a', '1');
  pass(300);
  put('a', '2');
  put('b', '1');
  pass(300);
  put('b', '2');
  // The clock stands at 600. The second change of a, made at 300, moved its save from 350 to 650,
  // and the change of b at 600 moved that one to 950. The next two steps reach exactly those
  // times.
  expect(begun()).toEqual([]);
  pass(50);
  expect(begun()).toEqual(['a 2']);
  pass(300);
  expect(begun()).toEqual(['a 2', 'b 2']);
});

it('never has two saves of one dashboard under way, and ends with the latest', async () => {
  put('a', '1');
  pass(350);
  put('a', '2');
  pass(350);
  put('a', '3');
  pass(350);
  // Changes 2 and 3 became due while the first save was open, so they only marked the entry as
  // due. When it ends, the queue takes the latest, which is 3, and 2 is never sent.
  expect(begun()).toEqual(['a 1']);
  await saves[0].end();
  expect(begun()).toEqual(['a 1', 'a 3']);
  expect([...queue.unsaved().keys()]).toEqual(['a']);
  await saves[1].end();
  expect([begun().length, heard, queue.unsaved().size]).toEqual([2, ['a 3 saved'], 0]);
});

it('keeps what could not be saved, and tries it again when all is to be saved', async () => {
  put('a', '1');
  pass(350);
  await saves[0].end(new Error('offline'));
  expect([heard, [...queue.unsaved().keys()]]).toEqual([['a 1: offline'], ['a']]);
  put('b', '1');
  const all = queue.flush();
  // The flush begins both saves at once: a, which failed and had no timer left, and b, whose pause
  // had not passed.
  expect(begun()).toEqual(['a 1', 'a 1', 'b 1']);
  await Promise.all([saves[1].end(), saves[2].end(), all]);
  // Would bring up a second save of b if the flush had left its timer running.
  pass(1000);
  expect([begun().length, queue.unsaved().size]).toEqual([3, 0]);
});

it('sends nothing of a dropped dashboard after the save that is under way', async () => {
  put('a', '1');
  pass(350);
  put('a', '2');
  let isDone = false;
  const dropping = queue.drop('a').then(() => {
    isDone = true;
  });
  // Gives the drop every chance to finish too early, before the open save has ended.
  await settle();
  expect(isDone).toBe(false);
  await saves[0].end(new Error('gone'));
  await dropping;
  pass(1000);
  // The failure is not reported either, as the entry was gone when it arrived.
  expect([begun(), heard]).toEqual([['a 1'], []]);
});
