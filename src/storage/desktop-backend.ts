/*
 * Turns each storage operation into a call to the desktop host by name. All calls go through
 * `invoke`, which also converts the host's failures. Projects, dashboards and P6 rows are passed
 * through readers before the application gets them, while the forwarded operations return the
 * host's answer as it is. A failed project save takes one more step, reading the list to find out
 * whether a conflict was the cause.
 */
import { messageOf } from '../basics/errors';
import { listOf } from '../basics/shapes';
import { readDashboard } from '../core/reports/dashboard/read-dashboard';
import { projectFileOf } from '../interchange/project-file';
import { aP6Connection, aP6ProjectRow } from '../interchange/team/connections';
import { aProjectListEntry, type ProjectListEntry } from '../interchange/team/project-list';
import { desktopBridge, hostFailure } from '../platform/desktop';
import { type StorageBackend, type StoredProject, VersionConflictError } from './backend';

/** Hands every operation to the desktop host, under its own name. */
export function desktopBackend(): StorageBackend {
  return {
    kind: 'desktop',
    place: 'desktop',
    label: 'This computer (local database)',
    caps: { email: true, p6: true, pdf: true, alwaysOn: false, multiUser: false },
    user: null,

    listProjects,
    getProject: async (id) => {
      const stored = await invoke<StoredProject | null>('getProject', id);
      return stored ? { project: projectFileOf(stored.project), version: stored.version } : null;
    },
    saveProject: async (id, project, expected) => {
      try {
        return await invoke('saveProject', id, project, expected);
      } catch (error) {
        // Only the message of a failure crosses the bridge, so what is stored tells whether it is a conflict.
        const stored = (await listProjects()).find((entry) => entry.id === id)?.version;
        // With 2 expected and 3 stored it is a conflict, and the error carries 3. If nothing was
        // expected, nothing is stored or both agree, the failure had another cause and is passed
        // on unchanged.
        if (expected === undefined || stored === undefined || stored === expected) throw error;
        throw new VersionConflictError(messageOf(error), stored);
      }
    },
    deleteProject: forwarded('deleteProject'),
    // An answer that cannot be read as a list counts as an empty one.
    listDashboards: async () => listOf(readDashboard)(await invoke('listDashboards')) ?? [],
    getDashboard: async (id) => readDashboard(await invoke('getDashboard', id)) ?? null,
    saveDashboard: forwarded('saveDashboard'),
    deleteDashboard: forwarded('deleteDashboard'),
    listSchedules: forwarded('listSchedules'),
    saveSchedule: forwarded('saveSchedule'),
    deleteSchedule: forwarded('deleteSchedule'),
    runScheduleNow: forwarded('runScheduleNow'),
    listRuns: forwarded('listRuns'),
    getSmtp: forwarded('getSmtp'),
    setSmtp: forwarded('setSmtp'),
    testSmtp: forwarded('testSmtp'),
    getP6: async () => listOf(aP6Connection)(await invoke('getP6')) ?? [],
    setP6: forwarded('setP6'),
    p6Test: forwarded('p6Test'),
    p6Projects: async (id) => listOf(aP6ProjectRow)(await invoke('p6Projects', id)) ?? [],
    p6Import: forwarded('p6Import'),
    // Hands over these two values and no more, where `forwarded` would send on whatever else a
    // caller adds.
    p6Push: (id, schedule) => invoke('p6Push', id, schedule),
  };
}

async function listProjects(): Promise<ProjectListEntry[]> {
  return listOf(aProjectListEntry)(await invoke('listProjects')) ?? [];
}

/**
 * `Answer` follows from the member it is assigned to; nothing checks it at run time.
 */
function forwarded<Answer>(operation: keyof StorageBackend): (...values: unknown[]) => Promise<Answer> {
  return (...values) => invoke(operation, ...values);
}

async function invoke<Answer>(operation: keyof StorageBackend, ...values: unknown[]): Promise<Answer> {
  try {
    // The await must stay inside the try, or a rejection would get past `hostFailure`. Without a
    // bridge the call throws here and takes the same way.
    return (await desktopBridge()!.invoke!(operation, ...values)) as Answer;
  } catch (error) {
    throw hostFailure(error);
  }
}
