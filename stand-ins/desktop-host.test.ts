/*
 * Runs the storage contract through the desktop bridge, with an in-memory IndexedDB behind the
 * host, and checks which part of a host's error reaches the user.
 */
import 'fake-indexeddb/auto';
import { expect, it, vi } from 'vitest';
import { makeId } from '../src/basics/ids';
import { describeContract, projectNamed } from '../src/storage/contract.fixture';
import { desktopBackend } from '../src/storage/desktop-backend';
import { desktopHost } from './desktop-host';

describeContract(
  'the database of the desktop host',
  async () => {
    // Each call makes a database with a new name, so tests share no data, while the two backends
    // share one host.
    vi.stubGlobal('vantrelDesktop', desktopHost(makeId('test')));
    return [desktopBackend(), desktopBackend()];
  },
  { noScheduleAlone: true },
);

// The wrapper goes, with or without its inner "Error: "; a message without the wrapper stays
// whole.
it.each([
  ["Error invoking remote method 'saveProject': Error: The disk is full.", 'The disk is full.'],
  ["Error invoking remote method 'saveProject': The disk is full.", 'The disk is full.'],
  ['Error: The host has gone.', 'Error: The host has gone.'],
])('passes on the sentence of the host in: %s', async (thrown, shown) => {
  vi.stubGlobal('vantrelDesktop', { invoke: () => Promise.reject(new Error(thrown)) });
  await expect(desktopBackend().saveProject('p', projectNamed('P'))).rejects.toHaveProperty('message', shown);
});
