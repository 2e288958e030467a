/*
 * Checks how an autosaved project is written, offered, retied and discarded, against an IndexedDB
 * held in memory. The tests save and load through the functions under test, then open the same
 * database directly to count keys or spoil single fields. Two projects with different XER tables
 * play the parts of two tabs that share one record. Reading back needs a save first, since the
 * database is deleted before each test.
 */
import 'fake-indexeddb/auto';
import { deleteDB, openDB } from 'idb';
import { beforeEach, expect, test, vi } from 'vitest';
import type { ProjectFile } from '../interchange/project-file';
import { clearAutosave, loadAutosave, retieAutosave, saveAutosave } from './autosave-record';
import { projectNamed } from './contract.fixture';
import { unpackProject } from './packed-project';

beforeEach(() => deleteDB('vantrel'));

const withSchedule = (project: ProjectFile, fields: object) => ({
  ...project,
  schedule: { ...project.schedule!, ...fields },
});
const mine = projectNamed('MINE');
const theirs = withSchedule(projectNamed('THEIRS'), { sourceXer: { TASK: [{ task_code: 'theirs' }] } });
const restored = async () => unpackProject((await loadAutosave())!.packed);

/**
 * Opening without a version takes the database as it stands, so a save must have made its store by
 * then. A connection left open would hold up the deletion before the next test.
 */
async function inStore<Result>(work: (database: Awaited<ReturnType<typeof openDB>>) => Promise<Result>) {
  const database = await openDB('vantrel');
  return work(database).finally(() => database.close());
}

test('XER tables are written once, also across a restart, and again when another tab has replaced them', async () => {
  const put = vi.spyOn(IDBObjectStore.prototype, 'put');
  const keysWritten = async (project: ProjectFile) => {
    put.mockClear();
    await saveAutosave(project, {});
    expect(await restored()).toEqual(project);
    return put.mock.calls.length;
  };
  // Puts are counted, deletions are not. The first save puts tables and record, 2; the next finds
  // the id of its tables among the keys and puts the record alone, 1. Saving `theirs` deletes the
  // tables of `mine`, so going back to `mine` costs 2 again.
  expect(await keysWritten(mine)).toBe(2);
  expect(await keysWritten(withSchedule(mine, { projectName: 'Edited' }))).toBe(1);
  expect(await keysWritten(await restored())).toBe(1);
  expect(await keysWritten(theirs)).toBe(2);
  expect(await keysWritten(mine)).toBe(2);
  expect(await inStore((database) => database.count('autosave'))).toBe(2);

  expect(await keysWritten(withSchedule(mine, { sourceXer: null }))).toBe(1);
  expect(await inStore((database) => database.count('autosave'))).toBe(1);
});

test('an offer outlives its record, and discarding it spares what was autosaved since', async () => {
  await saveAutosave(mine, {});
  const offer = (await loadAutosave())!;
  await saveAutosave(theirs, {});
  expect(await unpackProject(offer.packed)).toEqual(mine);

  await clearAutosave(offer);
  expect(await restored()).toEqual(theirs);
  await clearAutosave((await loadAutosave())!);
  expect(await inStore((database) => database.count('autosave'))).toBe(0);
});

test('the ties to a stored project follow it without another packing, but never reach the record of another tab', async () => {
  const copy = { id: 'a', version: 3, place: 'office' };
  const id = await saveAutosave(mine, { copy, isUnsaved: true });
  expect(await loadAutosave()).toMatchObject({ copy, isUnsaved: true });
  const saved = { copy: { ...copy, version: 4 }, isUnsaved: false };
  await retieAutosave(id, saved);
  expect(await loadAutosave()).toMatchObject({ id, ...saved });
  expect(await restored()).toEqual(mine);

  // This save makes a record with a new id, so the retie below finds no match and puts nothing.
  await saveAutosave(theirs, {});
  await retieAutosave(id, saved);
  expect((await loadAutosave())!.copy).toBeUndefined();
  expect(await restored()).toEqual(theirs);
});

// The first three faults fail the check of the record itself. The last one passes it, but no bytes
// stand under `gone`.
test.each([{ format: 'other' }, { version: 3 }, { body: 'text' }, { tablesId: 'gone' }])(
  'a record with %j is not offered',
  async (fault) => {
    await saveAutosave(mine, {});
    await inStore(async (database) =>
      database.put('autosave', { ...(await database.get('autosave', 'current')), ...fault }, 'current'),
    );
    expect(await loadAutosave()).toBeNull();
  },
);

test('damaged bytes end in one sentence', async () => {
  await saveAutosave(mine, {});
  const { body, tables } = (await loadAutosave())!.packed;
  // `map` fills a new array, so `body` is still whole for the cut below. `~byte` turns over all
  // eight bits: 5 becomes 250.
  const flipped = new Uint8Array(body).map((byte, at) => (at === 500 ? ~byte : byte)).buffer;
  for (const damaged of [flipped, body.slice(0, 1000), new ArrayBuffer(0)]) {
    await expect(unpackProject({ body: damaged, tables })).rejects.toThrow('The copy in this browser is damaged.');
  }
});
