/*
 * Checks on real folders that a lock has one holder at most and can be taken again after its
 * release.
 */
import { mkdtemp, readdir, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, it, onTestFinished } from 'vitest';
import { lockFolder } from './folder-lock';

it('never gives a folder to two that ask at once, however long its path, and leaves nothing behind', async () => {
  // These 150 characters alone exceed what the path of a socket can hold.
  const folder = await mkdtemp(join(tmpdir(), 'long name '.repeat(15)));
  onTestFinished(() => rm(folder, { recursive: true }));

  const holders = (await Promise.all([1, 2, 3, 4].map(() => lockFolder(folder)))).filter((unlock) => unlock !== null);
  // There may be no holder at all, since those that see each other listening all give up.
  expect(holders.length).toBeLessThan(2);
  await holders[0]?.();

  const unlock = await lockFolder(folder);
  expect(await lockFolder(folder)).toBeNull();
  await unlock!();
  expect(await readdir(folder)).toEqual([]);
});
