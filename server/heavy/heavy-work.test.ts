/*
 * Runs `heavyWork` with real threads, whose program is a data URL instead of the worker file, to
 * show that P6 works and others are held back separately.
 */
import { expect, it } from 'vitest';
import type { P6Connection } from '../../src/interchange/team/connections';
import { heavyWork } from './heavy-work';

it('lets a P6 that hangs hold up no save, and tells whoever comes when all wait for it', async () => {
  // Its threads wait for P6 until a save has been read.
  const opened = new Int32Array(new SharedArrayBuffer(4));
  const program = `
    import { parentPort, workerData } from 'node:worker_threads';
    const [opened] = workerData.values;
    if (workerData.name === 'p6Projects') Atomics.wait(opened, 0, 0);
    parentPort.postMessage({ result: [] });`;
  const work = heavyWork(new URL(`data:text/javascript,${encodeURIComponent(program)}`));
  const listed = () => work('p6Projects', opened as unknown as P6Connection);

  // These take all 8 places for P6, so the ninth call is refused at once instead of queueing.
  const waiting = Array.from({ length: 8 }, listed);
  await expect(listed()).rejects.toMatchObject({ status: 503, message: expect.stringContaining('Try again') });
  await work('readUpload', opened as unknown as Uint8Array);
  // Stored before the wake-up: a thread that comes to its wait later finds 1 instead of 0 and goes
  // on.
  Atomics.store(opened, 0, 1);
  Atomics.notify(opened, 0);
  await Promise.all(waiting);
  await listed();
});
