import { existsSync, fstatSync, fsyncSync } from 'node:fs';
import { chmod, mkdir, rename, rm } from 'node:fs/promises';
import { join } from 'node:path';
import { PGlite, type Transaction, types } from '@electric-sql/pglite';
import { NodeFS } from '@electric-sql/pglite/nodefs';
import { minuteMs } from '../../src/basics/time';
import { logFailure, reasonOf } from '../log';
import type { Database, Sql } from './database';
import { lockFolder } from './folder-lock';

/** The database inside this process, with its files in a folder that no other server may use meanwhile. */
export async function openEmbedded(folder: string): Promise<Database> {
  const unusable = (error: unknown): never => {
    throw new Error(`Cannot use the data folder ${folder} (${reasonOf(error)}).`);
  };
  await mkdir(folder, { recursive: true, mode: 0o700 }).catch(unusable);
  const unlock = await lockFolder(folder).catch(unusable);
  if (!unlock) {
    throw new Error(`Another Vantrel Server is using ${folder}: stop it, or choose another folder with VANTREL_DATA.`);
  }
  const embedded = await openFiles(join(folder, 'database')).catch(async (error) => {
    await unlock();
    return unusable(error);
  });

  const tidying = setInterval(() => tidy(embedded).catch((error) => logFailure('Tidying failed', error)), minuteMs);
  return {
    ...sqlOf(embedded),
    transaction: (work) => embedded.transaction((transaction) => work(sqlOf(transaction))),
    close: async () => {
      clearInterval(tidying);
      await embedded.close().finally(unlock);
    },
  };
}

async function openFiles(folder: string): Promise<PGlite> {
  if (!existsSync(folder)) {
    // It gets its name when it is whole: half a database, left by a kill, would stop every later start.
    const draft = `${folder}.new`;
    await rm(draft, { recursive: true, force: true });
    await (await PGlite.create(draft)).close();
    await rename(draft, folder);
  }
  // The library lets everybody read and write its files, and the data folder may have been made by somebody else.
  await chmod(folder, 0o700);
  return PGlite.create({
    fs: new FlushingFiles(folder),
    startParams: [...PGlite.defaultStartParams, '--fsync=on', '--wal_sync_method=fsync', '--log_line_prefix='],
    onStderr: (line) => {
      const reason = line.match(/^(?:PANIC|FATAL): +(.+)/)?.[1];
      return reason ? giveUp(reason) : false;
    },
    // The library's own go byte by byte, which takes seconds for a large project.
    serializers: { [types.BYTEA]: (bytes: Uint8Array) => `\\x${Buffer.from(bytes).toString('hex')}` },
    parsers: { [types.BYTEA]: (text: string) => Buffer.from(text.slice(2), 'hex') },
  });
}

/** The library drops PostgreSQL's requests to flush a file. That does for a killed process, but not for a power cut. */
class FlushingFiles extends NodeFS {
  override async init(...given: Parameters<NodeFS['init']>) {
    const made = await super.init(...given);
    made.emscriptenOpts.preRun!.push(({ NODEFS }) => Object.assign(Object(NODEFS).stream_ops, { fsync: flush }));
    return made;
  }
}

function flush({ nfd: descriptor }: { nfd?: number }): number {
  if (descriptor === undefined) return 0;
  try {
    // Windows cannot flush a folder.
    if (process.platform !== 'win32' || fstatSync(descriptor).isFile()) fsyncSync(descriptor);
  } catch (error) {
    giveUp(reasonOf(error));
  }
  return 0;
}

/**
 * A PostgreSQL that cannot go on, as on a full disk, ends at once and recovers at its next start. The library would
 * swallow whatever is thrown and run it further: then it fails every request or never returns, and may write.
 */
function giveUp(reason: string): never {
  console.error(`The database cannot go on (${reason}). Put that right and start the server again.`);
  process.exit(1);
}

/** What a full PostgreSQL does in the background. Without it every replaced version would keep its room for ever. */
async function tidy(embedded: PGlite): Promise<void> {
  await embedded.exec('vacuum');
  await embedded.exec('checkpoint');
}

function sqlOf(connection: PGlite | Transaction): Sql {
  return {
    query: async <Row>(statement: string, values?: unknown[]) => (await connection.query<Row>(statement, values)).rows,
  };
}
