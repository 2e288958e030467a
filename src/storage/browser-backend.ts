/*
 * Stores projects, dashboards and report schedules in an IndexedDB of this browser, and refuses
 * what needs a host. The database is opened for one piece of work at a time, so tabs meet only in
 * what is stored. A project is packed before its transaction begins and unpacked after its record
 * has been read, since a transaction ends by itself while something else is awaited. Saving counts
 * on from the version in the stored summary, or from the one that the `settings` store remembers
 * of a deleted project.
 */
import type { DBSchema } from 'idb';
import { isRecord, listOf } from '../basics/shapes';
import { compareText } from '../basics/texts';
import type { Dashboard } from '../core/reports/dashboard/dashboard';
import { readDashboard } from '../core/reports/dashboard/read-dashboard';
import { type ReportSchedule, withNextRun } from '../core/reports/report-schedule';
import { aProjectListEntry, aVersion, type ProjectListEntry, summaryOf } from '../interchange/team/project-list';
import { isOfToday } from '../interchange/xer/catch-up';
import { noCaps, type StorageBackend, VersionConflictError, withoutHost } from './backend';
import { askToKeepStorage, browserDatabase } from './browser-database';
import { damaged, type PackedProject, packProject, unpackProject } from './packed-project';

/** The database hands out a blob without reading it, so listing and testing a version cost nothing. */
interface StoredProjectRecord {
  project: PackedProject<Blob>;
  summary: ProjectListEntry;
}

interface Stores extends DBSchema {
  projects: { key: string; value: StoredProjectRecord };
  dashboards: { key: string; value: Dashboard };
  schedules: { key: string; value: ReportSchedule };
  settings: { key: string; value: unknown };
}

/** Keeps everything in a database of this browser. */
export function browserBackend(databaseName = 'vantrel-local', label = 'This browser'): StorageBackend {
  // The stores are made only when the database is new, as it is opened with version 1 each time. A
  // name added here would be missing from databases that exist already.
  const inDatabase = browserDatabase<Stores>(databaseName, ['projects', 'dashboards', 'schedules', 'settings']);

  return {
    kind: 'browser',
    place: `browser:${databaseName}`,
    label,
    caps: noCaps,
    user: null,

    listProjects: async () => {
      const [ids, records] = await inDatabase((database) => {
        const { store } = database.transaction('projects');
        // Both reads give the order of the keys and share one transaction, so the id and the
        // record at the same place belong together.
        return Promise.all([store.getAllKeys(), store.getAll()]);
      });
      return ids.map((id, place) => listEntryOf(id, records[place])).sort((a, b) => compareText(a.code, b.code));
    },
    getProject: async (id, onProgress) => {
      const record = await inDatabase((database) => database.get('projects', id));
      if (record === undefined) return null;
      const project = await unpackProject(await outOfBlobs(record, 'all'), onProgress);
      return { project, version: listEntryOf(id, record).version };
    },
    getSchedule: async (id) => {
      const record = await inDatabase((database) => database.get('projects', id));
      if (record === undefined) return null;
      return (await unpackProject(await outOfBlobs(record, 'schedule'))).schedule;
    },
    saveProject: async (id, project, expected, onProgress) => {
      askToKeepStorage();
      const packed = inBlobs(await packProject(project, onProgress));
      return inDatabase(async (database) => {
        // Test and write are one transaction, so of two tabs only one can win.
        const writing = database.transaction(['projects', 'settings'], 'readwrite', { durability: 'strict' });
        const store = writing.objectStore('projects');
        const stored = versionOf(id, await store.get(id));
        // With version 4 stored, an expected 3 is refused and the error tells 4, while an expected
        // 4 or none goes through. When nothing is stored, the expected version is ignored. Nothing
        // has been written before the throw.
        if (stored !== undefined && expected !== undefined && stored !== expected) {
          throw new VersionConflictError('This project was saved in another tab. Reload it before saving.', stored);
        }
        // A new project gets version 1. One that was deleted at version 3 comes back as 4, so a
        // number that stood for the old content does not return with other content.
        const last = stored ?? aVersion(await writing.objectStore('settings').get(deletedKey(id))) ?? 0;
        const version = last + 1;
        const summary = { id, ...summaryOf(project), version, updatedAt: new Date().toISOString(), updatedBy: null };
        // `done` resolves after the commit, so no version is told for a save that did not last.
        // Awaiting it together with the put also leaves no rejection unhandled when the put fails.
        await Promise.all([store.put({ project: packed, summary }, id), writing.done]);
        return version;
      });
    },
    deleteProject: (id) =>
      inDatabase(async (database) => {
        const writing = database.transaction(['projects', 'settings'], 'readwrite');
        const store = writing.objectStore('projects');
        const stored = versionOf(id, await store.get(id));
        // This shares a transaction with the deletion, so neither happens without the other. Where
        // no project is stored, an earlier mark stays as it is.
        if (stored !== undefined) await writing.objectStore('settings').put(stored, deletedKey(id));
        await Promise.all([store.delete(id), writing.done]);
      }),

    listDashboards: async () => {
      const dashboards = listOf(readDashboard)(await inDatabase((database) => database.getAll('dashboards')));
      return dashboards!.sort((a, b) => compareText(a.name, b.name));
    },
    getDashboard: async (id) => readDashboard(await inDatabase((database) => database.get('dashboards', id))) ?? null,
    saveDashboard: async (dashboard) => {
      const stamped = { ...dashboard, updatedAt: new Date().toISOString() };
      await inDatabase((database) => database.put('dashboards', stamped, dashboard.id));
    },
    deleteDashboard: (id) =>
      inDatabase(async (database) => {
        const writing = database.transaction(['schedules', 'dashboards'], 'readwrite');
        for await (const schedule of writing.objectStore('schedules')) {
          // One that is damaged does not stop this.
          if (schedule.value?.dashboardId === id) await schedule.delete();
        }
        await Promise.all([writing.objectStore('dashboards').delete(id), writing.done]);
      }),

    listSchedules: async () => (await inDatabase((database) => database.getAll('schedules'))).filter(isRecord),
    saveSchedule: async (schedule) => {
      const stored = withNextRun(schedule, Date.now());
      await inDatabase((database) => database.put('schedules', stored, stored.id));
      return stored;
    },
    deleteSchedule: (id) => inDatabase((database) => database.delete('schedules', id)),

    ...withoutHost(requiresDesktopOrServer),
  };
}

/** What is known of a stored project. Whatever its record has lost, it is listed, and can be deleted. */
function listEntryOf(id: string, record: StoredProjectRecord): ProjectListEntry {
  // Spreading a missing or null summary adds nothing, and `id` comes last, so the key of the
  // record wins over what the summary says.
  return aProjectListEntry({ ...record?.summary, id })!;
}

/**
 * Undefined stands for no record at all. A damaged record still has a version, so it takes part in
 * the conflict test and leaves a mark when deleted.
 */
function versionOf(id: string, record: StoredProjectRecord | undefined): number | undefined {
  return record === undefined ? undefined : listEntryOf(id, record).version;
}

/** Where the last version of a deleted project is kept: if it is saved again, it counts on from there. */
function deletedKey(id: string): string {
  return `deleted ${id}`;
}

function inBlobs({ body, tables }: PackedProject): PackedProject<Blob> {
  return { body: new Blob([body]), tables: tables && { ...tables, bytes: new Blob([tables.bytes]) } };
}

/**
 * All at once and before the slow unpacking, during which another tab may replace the record and its blobs. The schedule
 * alone needs its tables only if an earlier build has read them.
 */
async function outOfBlobs(record: StoredProjectRecord, wanted: 'all' | 'schedule'): Promise<PackedProject> {
  // A lost `project` or `body` throws in here, so it is reported as damage, just like a blob that
  // cannot be read.
  try {
    const { body, tables: stored } = record.project;
    const tables = wanted === 'schedule' && isOfToday(stored?.header ?? {}) ? null : stored;
    // Tables that are absent or not wanted are null here and are not read, so `tableBytes` is
    // there whenever `tables` is.
    const [bodyBytes, tableBytes] = await Promise.all([body.arrayBuffer(), tables?.bytes.arrayBuffer()]);
    return { body: bodyBytes, tables: tables && { ...tables, bytes: tableBytes! } };
  } catch (cause) {
    return damaged(cause);
  }
}

/**
 * Being async, this gives a rejected promise instead of throwing at the call, as callers of the
 * host operations expect from their types.
 */
async function requiresDesktopOrServer(): Promise<never> {
  throw new Error(
    "This needs the Vantrel desktop app or a Vantrel Server (browsers can't reach P6 or a mail server directly).",
  );
}
