import { createHash, randomBytes } from 'node:crypto';
import { once } from 'node:events';
import { mkdtemp, readdir, realpath, rm, symlink } from 'node:fs/promises';
import { connect, createServer } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { codeOf } from '../log';

type Unlock = () => Promise<void>;

/**
 * Takes a folder for this process; null when another has it. The lock is a socket that is listened on, as that ends
 * with its process however it dies. A file with a process id would not do: after a restart the id is somebody else's.
 */
export async function lockFolder(folder: string): Promise<Unlock | null> {
  const path = await realpath(folder);
  return process.platform === 'win32' ? lockByPipe(path) : lockBySocket(path);
}

async function lockByPipe(folder: string): Promise<Unlock | null> {
  const name = createHash('sha256').update(folder.toLowerCase()).digest('hex');
  return listenAt(`\\\\.\\pipe\\vantrel-${name}`).catch((error) => {
    if (codeOf(error) === 'EADDRINUSE') return null;
    throw error;
  });
}

/** Each listens under a name of its own before it looks for others, so two that start at once never both go on. */
async function lockBySocket(folder: string): Promise<Unlock | null> {
  // The path of a socket has about a hundred characters at most, so it leads through a link.
  const shortcuts = await mkdtemp(join(tmpdir(), 'vantrel-'));
  try {
    const shortcut = join(shortcuts, 'data');
    await symlink(folder, shortcut);
    const mine = `lock-${randomBytes(6).toString('hex')}`;
    const stopListening = await listenAt(join(shortcut, mine));
    const unlock = () => stopListening().then(() => rm(join(folder, mine), { force: true }));

    for (const name of await readdir(folder)) {
      if (name === mine || !/^lock-[0-9a-f]{12}$/.test(name)) continue;
      if (await isListenedOn(join(shortcut, name))) return await unlock().then(() => null);
      await rm(join(folder, name), { force: true });
    }
    return unlock;
  } finally {
    await rm(shortcuts, { recursive: true });
  }
}

async function listenAt(path: string): Promise<Unlock> {
  const listener = createServer((caller) => caller.destroy()).unref();
  await once(listener.listen(path), 'listening');
  return async () => {
    await once(listener.close(), 'close');
  };
}

async function isListenedOn(path: string): Promise<boolean> {
  const socket = connect(path);
  try {
    await once(socket, 'connect');
    return true;
  } catch (error) {
    return !['ECONNREFUSED', 'ENOENT'].includes(codeOf(error) ?? '');
  } finally {
    socket.destroy();
  }
}
