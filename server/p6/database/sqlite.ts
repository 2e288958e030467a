/*
 * Reads a SQLite database file whole into memory and answers statements from that copy with
 * sql.js. Before the copy is used, the file is checked for its kind, size and header, and
 * afterwards for signs that it was being changed meanwhile. Problems with the file become failures
 * that tell the user what to do. What is written to the file later does not show until it is
 * opened again.
 */
import { open, stat } from 'node:fs/promises';
import type { P6Connection } from '../../../src/interchange/team/connections';
import { codeOf } from '../../log';
import { P6Failure } from '../failure';
import type { P6Database } from './p6-database';

/** Opens the file of a standalone P6 Professional. It is only read, and nothing is written beside it. */
export async function openSqlite({ file = '' }: P6Connection): Promise<P6Database> {
  const bytes = await readWhole(file);
  const { default: load } = await import('sql.js');
  const { Database } = await load();
  const database = new Database(bytes);
  return {
    select: async (statement, values) => {
      const prepared = database.prepare(statement);
      try {
        // sql.js looks values up by their name with the mark, so { project: "7" } is bound as {
        // ":project": "7" }.
        prepared.bind(Object.fromEntries(Object.entries(values).map(([name, value]) => [`:${name}`, value])));
        const rows: unknown[][] = [];
        while (prepared.step()) rows.push(prepared.get());
        return { columns: prepared.getColumnNames(), rows };
      } finally {
        // A prepared statement holds memory of the WebAssembly module, which garbage collection
        // does not free, so it is given back after an error too.
        prepared.free();
      }
    },
    isMissingTable: (error) => /no such table/.test(String(error)),
    dateText: (column) => `substr(${column}, 1, 16)`,
    close: () => database.close(),
  };
}

/**
 * The 16 bytes with which a SQLite 3 file begins; the escape at the end is a single zero byte.
 */
const magic = 'SQLite format 3\0';

/** The bytes of the file, unless P6 is just changing it. */
async function readWhole(file: string): Promise<Uint8Array> {
  if (!file) throw new P6Failure('The connection names no database file.', 'Enter the path of PPMDBSQLite.db.');
  try {
    const before = await stat(file);
    if (before.isDirectory()) throw new P6Failure(`"${file}" is a folder. Give the path of the file in it.`);
    // Reading a pipe would never end.
    if (!before.isFile()) throw new P6Failure(`"${file}" is no file.`);
    // The limit is 2,147,483,648 bytes, and a file of just that size is refused as well.
    if (before.size >= 2 ** 31) {
      throw new P6Failure(`"${file}" is larger than 2 GB. Export the project from P6 as an XER file instead.`);
    }
    const bytes = await readIfSqlite(file);
    // Looked for after the reading, so that a journal which appeared during it and is still there
    // counts too.
    for (const companion of ['-journal', '-wal']) if (await isPending(file + companion)) throw inUse(file);
    const after = await stat(file);
    // A write that began and ended during the reading may leave no journal, but it shows in the
    // time or the size.
    if (after.mtimeMs !== before.mtimeMs || after.size !== before.size) throw inUse(file);
    // The mark of a write-ahead log, which is empty and of no use to a copy in memory.
    bytes.fill(1, 18, 20);
    return bytes;
  } catch (error) {
    const code = codeOf(error);
    if (!code) throw error;
    // ENOTDIR means that a part of the path which should be a folder is a file.
    const isMissing = code === 'ENOENT' || code === 'ENOTDIR';
    throw new P6Failure(
      isMissing ? `There is no file "${file}".` : `"${file}" cannot be read.`,
      isMissing
        ? 'The path is that on the computer that runs the Vantrel Server, not on your own.'
        : 'The account that runs the Vantrel Server needs the right to read the file.',
    );
  }
}

async function readIfSqlite(path: string): Promise<Buffer> {
  const file = await open(path);
  try {
    const start = Buffer.alloc(magic.length);
    await file.read(start, 0, start.length, 0);
    // Latin-1 turns each byte into one character, so this compares byte by byte. A file shorter
    // than the mark leaves zeros in the buffer and does not match.
    if (start.toString('latin1') !== magic) {
      throw new P6Failure(`"${path}" is not the database of a P6 Professional.`, 'It is usually PPMDBSQLite.db.');
    }
    // The read above named its position and so did not move that of the file: this still starts at
    // the first byte.
    return await file.readFile();
  } finally {
    await file.close();
  }
}

/** Whether a journal or log holds changes. A spent one is gone, empty, or begins with a zero. */
async function isPending(path: string): Promise<boolean> {
  try {
    const file = await open(path);
    try {
      const { buffer, bytesRead } = await file.read(Buffer.alloc(1), 0, 1, 0);
      return bytesRead > 0 && buffer[0] !== 0;
    } finally {
      await file.close();
    }
  } catch (error) {
    // Only a companion that does not exist counts as settled. One that cannot be opened stops the
    // import, since it might hold changes.
    if (codeOf(error) === 'ENOENT') return false;
    throw error;
  }
}

function inUse(file: string): P6Failure {
  return new P6Failure(
    `P6 has not yet written all changes into "${file}". Close P6 and try again.`,
    'Beside the file lies a journal (-journal or -wal) that belongs to it, or the file was just being written.',
  );
}
