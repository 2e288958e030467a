/*
 * Tests checking, listing and importing from P6 databases, both from files and from servers that
 * never answer. One SQLite file is written from the example tables before the tests, and the cases
 * copy it, damage it or put companion files beside it. The schedule read from the database must
 * equal the one read from the same tables as XER, which ties the two ways of import together.
 * Failures are compared as the sentences that users get to see.
 */
import { once } from 'node:events';
import { copyFile, mkdir, mkdtemp, readFile, rm, writeFile } from 'node:fs/promises';
import { type AddressInfo, createServer, type Server, type Socket } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { gunzipSync } from 'node:zlib';
import { afterAll, beforeAll, describe, expect, it } from 'vitest';
import type { P6Connection } from '../../../src/interchange/team/connections';
import { exampleTables, xerText } from '../../../src/interchange/xer/example-file.fixture';
import { readXerSchedule } from '../../../src/interchange/xer/read-schedule';
import { parseXerTables } from '../../../src/interchange/xer/tables';
import { patience } from '../reach';
import { p6Check, p6Import, p6Projects } from '../works';
import { writeDatabase, writeP6Database } from './p6-database.fixture';

// As a file has it that P6 writes of the bridge, which names all that it uses.
const tables = parseXerTables(
  xerText({
    ...exampleTables,
    PROJWBS: exampleTables.PROJWBS.map((row) => (row.wbs_id === '101' ? { ...row, obs_id: '6' } : row)),
    TASKRSRC: [
      ...exampleTables.TASKRSRC,
      { taskrsrc_id: '44', task_id: '1001', proj_id: '1', rsrc_id: '21' },
      { taskrsrc_id: '45', task_id: '1001', proj_id: '1', rsrc_id: '22' },
    ],
    // A database keeps no zeros at the end.
    PROJCOST: exampleTables.PROJCOST.map((row) => ({ ...row, target_cost: '1250.5' })),
    SCHEDOPTIONS: [{ schedoptions_id: '3', proj_id: '1', sched_retained_logic: 'N', sched_progress_override: 'Y' }],
  }),
);

let folder: string;
let file: string;
// The cases work on copies in the same folder and leave this file unchanged, so that their order
// does not matter.
beforeAll(async () => {
  folder = await mkdtemp(join(tmpdir(), 'vantrel-test-'));
  file = join(folder, 'PPMDBSQLite.db');
  await writeP6Database(file, tables);
});
afterAll(() => rm(folder, { recursive: true }));

const inFile = (path: string): P6Connection => ({ id: 'p6-1', name: 'Laptop', kind: 'p6-sqlite', file: path });

describe('a P6 database in a file', () => {
  it('lists its projects, but no EPS node, baseline or deleted one', async () => {
    // The fixture also writes a row with project_flag N, a baseline of the first project and a
    // deleted project. All three must be missing here.
    expect(await p6Projects(inFile(file))).toEqual([
      { objectId: '1', code: 'BRIDGE', name: 'River bridge', dataDate: '2026-03-09T08:00:00.000Z' },
      { objectId: '2', code: 'ROAD', name: 'Access road', dataDate: '2026-04-01T08:00:00.000Z' },
    ]);
  });

  it('gives the schedule that an XER file of the project gives', async () => {
    const { code, packed } = await p6Import(inFile(file), '1');
    // `sourceXer` is set apart because the database gives other source tables than the file. The
    // rest must be equal except for the format and the source that the import adds.
    const { sourceXer, ...schedule } = JSON.parse(gunzipSync(packed).toString());
    const { sourceXer: _, ...expected } = readXerSchedule(tables, { projectId: '1' });
    const p6Source = { connectionId: 'p6-1', kind: 'p6-sqlite' };
    expect(schedule).toEqual({ ...expected, sourceFormat: 'p6-db', p6Source });
    // With the far end of the link that leads into it.
    expect([code, sourceXer.TASK.length]).toEqual(['BRIDGE', 4]);
    // The fixture does write a project 900001, but with project_flag N, so it cannot be imported
    // by its id either.
    await expect(p6Import(inFile(file), '900001')).rejects.toThrow('no longer in P6');
  });

  it('is read although its write-ahead log or journal is still there, if that is spent', async () => {
    const copy = join(folder, 'closed.db');
    const bytes = await readFile(file);
    // Sets bytes 18 and 19, as the end of `fill` is exclusive. In the header of an SQLite file, a
    // 2 in both marks a database that uses a write-ahead log.
    await writeFile(copy, bytes.fill(2, 18, 20));
    // An empty log and a journal of nothing but zeros hold no changes that are still to be
    // written, so neither may block the reading.
    await writeFile(`${copy}-wal`, '');
    await writeFile(`${copy}-journal`, Buffer.alloc(512));
    expect(await p6Check(inFile(copy))).toMatchObject({ ok: true, summary: 'The connection works.' });
  });

  // Each case prepares a path and names the sentence expected for it. The damaged file keeps its
  // first 100 bytes, the SQLite header, so that it still passes for a database and fails later,
  // when its content is read.
  it.each<[string, RegExp, prepare: (path: string) => Promise<unknown>]>([
    ['nothing', /^There is no file "\S+"\.$/, async () => {}],
    ['a folder', /^"\S+" is a folder\. /, (path) => mkdir(path)],
    ["another program's file", /^"\S+" is not the database of a P6/, (path) => writeFile(path, 'PK')],
    ['an empty file', /^"\S+" is not the database of a P6/, (path) => writeFile(path, '')],
    [
      'a damaged file',
      /^The P6 database cannot be read/,
      async (path) => writeFile(path, (await readFile(file)).fill(7, 100)),
    ],
    [
      "another program's database",
      /^This database lacks tables of P6/,
      (path) => writeDatabase(path, { NOTES: [{ id: '1' }] }),
    ],
    ['changes in a journal', /^P6 has not yet written all .* Close P6/, (path) => inUse(path, '-journal')],
    ['changes in a write-ahead log', /^P6 has not yet written all .* Close P6/, (path) => inUse(path, '-wal')],
  ])('tells in a sentence of %s', async (name, sentence, prepare) => {
    // The sentences are matched with `\S+` for the path, so the name must not bring in spaces: "a
    // damaged file" becomes "a-damaged-file".
    const path = join(folder, name.replace(/\W/g, '-'));
    await prepare(path);
    const { ok, steps } = await p6Check(inFile(path));
    const failed = steps.find(({ status }) => status === 'fail');
    expect([ok, failed?.detail]).toEqual([false, expect.stringMatching(sentence)]);
    // An import has to fail with the same sentence as the check, so that both tell the user the
    // same.
    await expect(p6Import(inFile(path), '1')).rejects.toThrow(failed?.detail);
  });

  // Puts a companion file with content beside a sound copy, as if changes were still waiting in
  // it.
  async function inUse(path: string, companion: string) {
    await copyFile(file, path);
    await writeFile(path + companion, 'changes');
  }
});

describe.each(['p6-sqlserver', 'p6-oracle'] as const)('a %s that takes connections and says nothing', (kind) => {
  let server: Server;
  const sockets = new Set<Socket>();
  beforeAll(async () => {
    // The empty error handler is needed because a socket error without a listener would end the
    // test run. Port 0 lets the system choose a free port.
    server = createServer((socket) => sockets.add(socket.on('error', () => {}))).listen(0, '127.0.0.1');
    await once(server, 'listening');
  });
  afterAll(() => {
    // `close` waits for open connections, so the sockets have to be destroyed as well.
    for (const socket of sockets) socket.destroy();
    server.close();
  });

  it('is given up, and its password is told to nobody', async () => {
    // `patience` is a shared object that the code under test reads, so this shortens the wait for
    // the sign-in to 300 ms.
    patience.signInMs = 300;
    const { port } = server.address() as AddressInfo;
    const check = await p6Check({
      id: 'p6-2',
      name: 'Office',
      kind,
      host: '127.0.0.1',
      port,
      service: 'PMDB',
      user: 'reader',
      password: 'the secret',
    });
    // The server accepts the connection, so the first step passes. The sign-in runs out of time,
    // and the step after it is not tried.
    expect(check.steps.map(({ status }) => status)).toEqual(['ok', 'fail', 'skip']);
    expect(check.summary).toBe('Database: 127.0.0.1 does not answer in time.');
    // Searches the whole result as text, so that the password would be found in any step, detail
    // or hint.
    expect(JSON.stringify(check)).not.toContain('the secret');
  });
});
