import type { DBSchema } from 'idb';
import { listOf } from '../basics/shapes';
import { compareText } from '../basics/texts';
import type { Dashboard } from '../core/reports/dashboard/dashboard';
import { readDashboard } from '../core/reports/dashboard/read-dashboard';
import { type ReportSchedule, withNextRun } from '../core/reports/report-schedule';
import { aVersion, type ProjectListEntry, summaryOf } from '../interchange/team/project-list';
import { noCaps, type StorageBackend, VersionConflictError, withoutHost } from './backend';
import { askToKeepStorage, browserDatabase } from './browser-database';
import { type PackedProject, packProject, unpackProject } from './packed-project';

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
  const inDatabase = browserDatabase<Stores>(databaseName, ['projects', 'dashboards', 'schedules', 'settings']);

  return {
    kind: 'browser',
    place: `browser:${databaseName}`,
    label,
    caps: noCaps,
    user: null,

    listProjects: async () => {
      const records = await inDatabase((database) => database.getAll('projects'));
      return records.map(({ summary }) => summary).sort((a, b) => compareText(a.code, b.code));
    },
    getProject: async (id, onProgress) => {
      const record = await inDatabase((database) => database.get('projects', id));
      if (!record) return null;
      const project = await unpackProject(await outOfBlobs(record.project), onProgress);
      return { project, version: record.summary.version };
    },
    getSchedule: async (id) => {
      const record = await inDatabase((database) => database.get('projects', id));
      if (!record) return null;
      const { body, tables } = record.project;
      const packed = await outOfBlobs({ body, tables: tables?.isOfToday ? null : tables });
      return (await unpackProject(packed)).schedule;
    },
    saveProject: async (id, project, expected, onProgress) => {
      askToKeepStorage();
      const packed = inBlobs(await packProject(project, onProgress));
      return inDatabase(async (database) => {
        // Test and write are one transaction, so of two tabs only one can win.
        const writing = database.transaction(['projects', 'settings'], 'readwrite', { durability: 'strict' });
        const store = writing.objectStore('projects');
        const stored = (await store.get(id))?.summary.version;
        if (stored !== undefined && expected !== undefined && stored !== expected) {
          throw new VersionConflictError('This project was saved in another tab. Reload it before saving.', stored);
        }
        const last = stored ?? aVersion(await writing.objectStore('settings').get(deletedKey(id))) ?? 0;
        const version = last + 1;
        const summary = { id, ...summaryOf(project), version, updatedAt: new Date().toISOString(), updatedBy: null };
        await Promise.all([store.put({ project: packed, summary }, id), writing.done]);
        return version;
      });
    },
    deleteProject: (id) =>
      inDatabase(async (database) => {
        const writing = database.transaction(['projects', 'settings'], 'readwrite');
        const store = writing.objectStore('projects');
        const stored = await store.get(id);
        if (stored) await writing.objectStore('settings').put(stored.summary.version, deletedKey(id));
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
        for (const schedule of await database.getAll('schedules')) {
          if (schedule.dashboardId === id) await database.delete('schedules', schedule.id);
        }
        await database.delete('dashboards', id);
      }),

    listSchedules: () => inDatabase((database) => database.getAll('schedules')),
    saveSchedule: async (schedule) => {
      const stored = withNextRun(schedule, Date.now());
      await inDatabase((database) => database.put('schedules', stored, stored.id));
      return stored;
    },
    deleteSchedule: (id) => inDatabase((database) => database.delete('schedules', id)),

    ...withoutHost(requiresDesktopOrServer),
  };
}

/** Where the last version of a deleted project is kept: if it is saved again, it counts on from there. */
function deletedKey(id: string): string {
  return `deleted ${id}`;
}

function inBlobs({ body, tables }: PackedProject): PackedProject<Blob> {
  return { body: new Blob([body]), tables: tables && { ...tables, bytes: new Blob([tables.bytes]) } };
}

/** All at once and before the slow unpacking, during which another tab may replace the record and its blobs. */
async function outOfBlobs({ body, tables }: PackedProject<Blob>): Promise<PackedProject> {
  const [bodyBytes, tableBytes] = await Promise.all([body.arrayBuffer(), tables?.bytes.arrayBuffer()]);
  return { body: bodyBytes, tables: tables && { ...tables, bytes: tableBytes! } };
}

async function requiresDesktopOrServer(): Promise<never> {
  throw new Error(
    "This needs the Vantrel desktop app or a Vantrel Server (browsers can't reach P6 or a mail server directly).",
  );
}
