/*
 * Runs the shared storage contract on the browser's database, then damages stored records to see
 * what can still be used. Each of these tests saves through the backend, replaces a record
 * directly in the database, and goes on with the same backend. That needs no restart, because the
 * backend opens the database anew for each piece of work and keeps no records in memory.
 */
import 'fake-indexeddb/auto';
import { openDB } from 'idb';
import { expect, test } from 'vitest';
import { makeId } from '../basics/ids';
import { newReportSchedule } from '../core/reports/report-schedule';
import { browserBackend } from './browser-backend';
import { dashboardNamed, describeContract, projectNamed } from './contract.fixture';

describeContract('the database of the browser', async () => {
  const name = makeId('test');
  return [browserBackend(name), browserBackend(name)];
});

/** Replaces a record of a database by what is left of it. */
async function damage(name: string, store: string, key: string, change: (record: object) => unknown): Promise<void> {
  const database = await openDB(name);
  await database.put(store, change(await database.get(store, key)), key);
  database.close();
}

const unreadable = 'The copy in this browser is damaged.';

// The third column tells what is left. A lost code or version falls back to `PROJECT` and 1,
// although `p` has been saved twice, and `fails` is set where the content is gone. Null and a text
// still count as stored: only `undefined` means that there is no project.
test.each<[string, (record: object) => unknown, { code?: string; version?: number; fails?: string }]>([
  ['no summary', (record) => ({ ...record, summary: null }), {}],
  ['half a summary', (record) => ({ ...record, summary: { code: 'OLD', version: 2 } }), { code: 'OLD', version: 2 }],
  ['no project', ({ summary }: { summary?: unknown }) => ({ summary }), { code: 'P', version: 2, fails: unreadable }],
  ['a project without content', (record) => ({ ...record, project: {} }), { code: 'P', version: 2, fails: unreadable }],
  ['nothing', () => null, { fails: unreadable }],
  ['a text', () => 'lost', { fails: unreadable }],
])('of a project whose record has %s, what is left can be used, and all others are listed', async (_, change, left) => {
  const { code = 'PROJECT', version = 1, fails } = left;
  const name = makeId('test');
  const backend = browserBackend(name);
  await backend.saveProject('other', projectNamed('A'));
  for (const _save of [1, 2]) await backend.saveProject('p', projectNamed('P'));
  await damage(name, 'projects', 'p', change);

  expect(await backend.listProjects()).toMatchObject([
    { id: 'other', code: 'A' },
    { id: 'p', code, version },
  ]);
  if (fails) {
    await expect(backend.getProject('p')).rejects.toThrow(fails);
    await expect(backend.getSchedule!('p')).rejects.toThrow(fails);
  } else {
    expect(await backend.getProject('p')).toEqual({ project: projectNamed('P'), version });
  }
  // The version that is listed must also pass as the expected one: 1 leads to 2, and 2 to 3. This
  // save makes the record whole again, so it is damaged once more before the deletion.
  expect(await backend.saveProject('p', projectNamed('P'), version)).toBe(version + 1);
  await damage(name, 'projects', 'p', change);
  await backend.deleteProject('p');
  expect(await backend.listProjects()).toMatchObject([{ id: 'other' }]);
});

test('a damaged report schedule is passed over, also when its dashboard is deleted', async () => {
  const name = makeId('test');
  const backend = browserBackend(name);
  await backend.saveDashboard(dashboardNamed('d'));
  for (const id of ['a', 'b']) await backend.saveSchedule({ ...newReportSchedule('d'), id });
  await damage(name, 'schedules', 'a', () => null);
  expect(await backend.listSchedules()).toMatchObject([{ id: 'b' }]);
  await backend.deleteDashboard('d');
  // The record of `a` is null and names no dashboard, so the deletion leaves it in the store. The
  // list is empty because it passes over such a record.
  expect([await backend.listDashboards(), await backend.listSchedules()]).toEqual([[], []]);
});
