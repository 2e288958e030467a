/*
 * Tests how autosaved projects are kept in IndexedDB, offered once their page has gone, taken over
 * by another page and cleared away. An IndexedDB in memory and a mocked hasGone stand in for the
 * browser: a page is there as long as its name is in the set `open`. A test saves under page
 * names, removes names to make pages go, and then lists, loads, takes or discards what is left.
 * Databases, set and clock are put back before each test, and records of earlier builds are
 * written by hand into a database of their own.
 */
import 'fake-indexeddb/auto';
import { deleteDB, openDB } from 'idb';
import { beforeEach, expect, test, vi } from 'vitest';
import type { ProjectFile } from '../interchange/project-file';
import { hasGone } from '../platform/presence';
import { projectNamed } from './contract.fixture';
import { packProject, unpackProject } from './packed-project';
import type { StorageTies } from './session-record';
import {
  discardSession,
  forgetSession,
  loadSession,
  retieSession,
  saveSession,
  sessionsLeft,
  takeSession,
} from './sessions';

// Vitest lifts this above the imports, so the sessions module gets the mocked hasGone too.
vi.mock('../platform/presence');

/** The pages that are still there. */
const open = new Set<string>();
const me = { page: 'me', project: 1 };

beforeEach(async () => {
  // A deletion waits until connections to the database are closed, which is why the helpers here
  // close theirs.
  for (const name of ['vantrel', 'vantrel-sessions']) await deleteDB(name);
  open.clear();
  open.add(me.page);
  // A name that was never added counts as gone, so what save('a', …) writes is on offer at once
  // unless the test adds "a" first.
  vi.mocked(hasGone).mockImplementation(async (page) => !open.has(page));
  vi.useRealTimers();
});

const withSchedule = (project: ProjectFile, fields: object) => ({
  ...project,
  schedule: { ...project.schedule!, ...fields },
});
const mine = projectNamed('MINE');

async function inDatabase<Result>(
  name: string,
  work: (database: Awaited<ReturnType<typeof openDB>>) => Promise<Result>,
) {
  // Opens whatever version exists. The database must have been made before, as a new one would
  // lack the store that is counted.
  const database = await openDB(name);
  return work(database).finally(() => database.close());
}
/**
 * Counts packed bodies and packed tables together. Projects with the same tables share one entry
 * for them.
 */
const keptBytes = () => inDatabase('vantrel-sessions', (database) => database.count('packed'));

/** Autosaves in a page, each time a second later. */
async function save(
  page: string,
  code: string,
  ties: StorageTies = { isUnsaved: true },
  project = 1,
  isNeeded = false,
) {
  // Fakes the date alone, so the timers that the database may need still run. Date.now() is read
  // before the clock is set anew, so from the second save on it adds a second to the faked time,
  // which fixes the order of the sessions.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 1000 });
  const file = { ...projectNamed(code), savedAt: new Date().toISOString() };
  // The empty copies come first, so that a test can override them. The last argument tells whether
  // the page's closed projects must be kept.
  return saveSession(file, { page, project }, { copies: [], ...ties }, () => isNeeded);
}
const offered = async () => (await sessionsLeft()).map(({ projectCode }) => projectCode);
const offer = async (place = 0) => (await loadSession((await sessionsLeft())[place]))!;

test('a session is offered once its page has gone: unsaved work first, and of what is stored the newest alone', async () => {
  for (const page of ['a', 'b', 'c', 'd']) open.add(page);
  await save('a', 'PLAN');
  await save('b', 'SAMPLE', { isUnsaved: false });
  await save('c', 'OTHER PLAN');
  await save('d', 'NEWER SAMPLE', { isUnsaved: false });
  expect(await offered()).toEqual([]);
  // Page c stays, so its work is held back although it is unsaved. SAMPLE is passed over because a
  // newer stored session exists.
  for (const page of ['a', 'b', 'd']) open.delete(page);
  expect(await offered()).toEqual(['PLAN', 'NEWER SAMPLE']);
  open.delete('c');
  expect(await offered()).toEqual(['OTHER PLAN', 'PLAN', 'NEWER SAMPLE']);

  await discardSession(await offer());
  // Three entries: the bodies of PLAN and NEWER SAMPLE, and the tables that both share.
  expect([await offered(), await keptBytes()]).toEqual([['PLAN', 'NEWER SAMPLE'], 3]);
});

test('a page replaces what it has autosaved, but for closed projects that may be nowhere else', async () => {
  await save('a', 'FIRST');
  // Ties without isUnsaved count as unsaved work, and the final true keeps FIRST beside it.
  await save('a', 'SECOND', {}, 2, true);
  expect(await offered()).toEqual(['SECOND', 'FIRST']);
  await save('a', 'THIRD', {}, 3);
  expect(await offered()).toEqual(['THIRD']);
  // Project 2 went with the save before, so forgetting it must leave THIRD alone.
  await forgetSession({ page: 'a', project: 2 });
  expect(await offered()).toEqual(['THIRD']);
  await forgetSession({ page: 'a', project: 3 });
  expect([await offered(), await keptBytes()]).toEqual([[], 0]);
});

test('of more than ten with unsaved work the oldest goes, but none whose page is there', async () => {
  open.add('page 1');
  for (let place = 1; place <= 12; place++) await save(`page ${place}`, `P${place}`);
  open.clear();
  // Twelve less two. P1 is the oldest, but its page was there during the saves, so P2 and P3 went
  // in its place.
  expect(await offered()).toEqual(['P12', 'P11', 'P10', 'P9', 'P8', 'P7', 'P6', 'P5', 'P4', 'P1']);
});

test('a session belongs to the first page that takes it, and stays in the database meanwhile', async () => {
  await save('a', 'PLAN');
  // Loaded twice before either is taken, as two pages would do that offer the same session at
  // once.
  const [one, other] = [await offer(), await offer()];
  expect(await takeSession(one, me)).toBe(true);
  expect(await takeSession(other, { page: 'other', project: 1 })).toBe(false);
  // The loaded copy is out of date by now, and discarding through it must not remove what the
  // first page owns.
  await discardSession(other);
  expect(await offered()).toEqual([]);
  open.delete(me.page);
  expect(await offer()).toMatchObject({ ...one, ...me });

  // The browser has brought its page back.
  const left = await offer();
  open.add(me.page);
  // The session was loaded while its page was gone, so whether it still is has to be asked again
  // at the moment of taking.
  expect(await takeSession(left, { page: 'other', project: 1 })).toBe(false);
  await discardSession(left);
  open.delete(me.page);
  expect(await offered()).toEqual(['PLAN']);
});

test('the ties to a stored project follow it without another packing, unless the record has made room', async () => {
  const copies = [{ place: 'office', id: 'a', version: 3, savedAt: '' }];
  const id = await save('a', 'PLAN', { copies });
  const stored = { copies: [{ ...copies[0], version: 4 }], isUnsaved: false };
  expect(await retieSession(id, stored)).toBe(true);
  expect(await offer()).toMatchObject({ id, ...stored });
  // PLAN counts as stored since it was retied, so this newer stored session takes its room and the
  // next retie finds no record.
  await save('b', 'SAMPLE', { isUnsaved: false });
  expect(await retieSession(id, stored)).toBe(false);
  expect(await offered()).toEqual(['SAMPLE']);
});

test('XER tables are written once, also across a restart, and stay as long as a record names them', async () => {
  const put = vi.spyOn(IDBObjectStore.prototype, 'put');
  const bytesWritten = async (project: ProjectFile, page = me.page) => {
    put.mockClear();
    await saveSession(project, { page, project: 1 }, { isUnsaved: true }, () => false);
    // Counts the byte arrays and leaves out the records that are put beside them.
    return put.mock.calls.filter(([value]) => value instanceof ArrayBuffer).length;
  };
  const restored = async (page = me.page) => {
    const session = (await sessionsLeft()).find((left) => left.page === page)!;
    return unpackProject((await loadSession(session))!.packed);
  };
  // One put for the body and one for the tables; the edit after it writes a new body alone.
  expect(await bytesWritten(mine)).toBe(2);
  expect(await bytesWritten(withSchedule(mine, { projectName: 'Edited' }))).toBe(1);
  open.clear();
  // The project has been unpacked from the database, yet its tables must be recognised as those
  // already there.
  expect(await bytesWritten(await restored(), 'next')).toBe(1);
  expect(await keptBytes()).toBe(3);
  expect(await bytesWritten(withSchedule(mine, { sourceXer: null }), 'next')).toBe(1);
  expect((await restored()).schedule!.sourceXer).toEqual(mine.schedule!.sourceXer);
  // Still two bodies and one set of tables: the next page has dropped its tables, but the first
  // record names them.
  expect(await keptBytes()).toBe(3);
  await forgetSession(me);
  // The first record takes its body and the tables with it, which leaves the body of the next
  // page.
  expect(await keptBytes()).toBe(1);
});

test('tables that are read anew are kept beside what was sent last', async () => {
  const sentXer = { PROJECT: [{ proj_id: '1' }] };
  for (const clndr_id of ['1', '2']) {
    // sentXer is the same object in both rounds while sourceXer differs, so bytes remembered by
    // sentXer alone would bring calendar 1 back in round two.
    const project = withSchedule(mine, { sourceXer: { CALENDAR: [{ clndr_id }] }, sentXer });
    expect(await unpackProject(await packProject(project))).toEqual(project);
  }
});

test('a write for which there is no room costs nothing that is there', async () => {
  await save('a', 'PLAN');
  const refuse = () =>
    vi.spyOn(IDBObjectStore.prototype, 'put').mockImplementationOnce(() => {
      // Fails one put; those after it work as usual.
      throw new DOMException('', 'QuotaExceededError');
    });
  refuse();
  await expect(save('a', 'NEXT')).rejects.toThrow('no room left');
  const left = await offer();
  refuse();
  expect(await takeSession(left, me)).toBe(true);
  // Still on offer although the page that took it is there, so the record has kept its old owner
  // and its project.
  expect(await unpackProject((await offer()).packed)).toMatchObject({ schedule: { projectCode: 'PLAN' } });
});

/** Puts a record where earlier builds had theirs. */
async function saveEarlier(fields: object) {
  const { body, tables } = await packProject(mine);
  const { format, version, savedAt, modelFileName } = mine;
  // Has no page or project, which a present session requires. The fields of the test are spread in
  // last and can replace each of these.
  const heading = { id: 'autosave-1', format, version, savedAt, modelFileName, projectCode: 'MINE', linkCount: 0 };
  const database = await openDB('vantrel', 1, { upgrade: (created) => void created.createObjectStore('autosave') });
  // Record and tables share one store, the record under a fixed key and the tables under their id,
  // so one autosave counts as two entries.
  await database.put('autosave', { ...heading, body, tablesId: tables!.id, ...fields }, 'current');
  await database.put('autosave', tables!.bytes, tables!.id);
  database.close();
}
const earlierCount = () => inDatabase('vantrel', (database) => database.count('autosave'));

test.each([
  [{}, undefined],
  [{ copy: null }, []],
  [{ copy: { place: 'office', id: 'a', version: 3 } }, [{ place: 'office', id: 'a', version: 3 }]],
])('the record of an earlier build is a session that has been left: with %j', async (fields, copies) => {
  await saveEarlier(fields);
  const left = await offer();
  // No copy at all stays undefined, as nobody can tell whether it was stored; null becomes an
  // empty list and one copy a list of one.
  expect(left.copies).toEqual(copies);
  expect(await unpackProject(left.packed)).toEqual(mine);
  expect(await takeSession(left, me)).toBe(true);
  // Taking moves the session out of the old database, and it is not on offer because its new page
  // is there.
  expect([await earlierCount(), await offered()]).toEqual([0, []]);
  expect(await takeSession(left, { page: 'other', project: 1 })).toBe(false);
  open.clear();
  expect(await unpackProject((await offer()).packed)).toEqual(mine);
});

test('what a tab of an earlier build has written since stays there', async () => {
  await saveEarlier({});
  const left = await offer();
  // Overwrites the record under the same key with another id, so the discard that follows must
  // compare ids and not trust the key.
  await saveEarlier({ id: 'autosave-2' });
  await discardSession(left);
  expect(await earlierCount()).toBe(2);
  await discardSession(await offer());
  expect(await earlierCount()).toBe(0);
});

// Each row spoils one field of a record that is otherwise good; under "gone" there are no tables.
test.each([{ format: 'other' }, { version: 3 }, { body: 'text' }, { tablesId: 'gone' }])(
  'a record with %j is not offered',
  async (fault) => {
    await saveEarlier(fault);
    expect(await offered()).toEqual([]);
  },
);

test('damaged bytes end in one sentence', async () => {
  await save('a', 'PLAN');
  const { body, tables } = (await offer()).packed;
  // Inverts a single byte: 15 becomes 240, as a Uint8Array keeps the low eight bits. The body must
  // be longer than 1000 bytes, or neither this nor the cut would change it.
  const flipped = new Uint8Array(body).map((byte, at) => (at === 500 ? ~byte : byte)).buffer;
  for (const damaged of [flipped, body.slice(0, 1000), new ArrayBuffer(0)]) {
    await expect(unpackProject({ body: damaged, tables })).rejects.toThrow('The copy in this browser is damaged.');
  }
});
