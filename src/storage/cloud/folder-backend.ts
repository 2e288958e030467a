/*
 * Assembles the storage backend for a shared cloud folder. One opened `Folder` serves the project,
 * settings and dashboard operations alike. Dashboards are handled here, each in a JSON file named
 * after its id, and that name decides the id when the file is read back. What needs a host is
 * rejected with an explanation.
 */
import { isRecord } from '../../basics/shapes';
import { compareText } from '../../basics/texts';
import type { Dashboard } from '../../core/reports/dashboard/dashboard';
import { readDashboard } from '../../core/reports/dashboard/read-dashboard';
import type { SignedInUser } from '../../interchange/team/accounts';
import { noCaps, type SharedSettings, type StorageBackend, withoutHost } from '../backend';
import { toJsonBlob } from '../large-json';
import type { CloudClient, CloudFolderEntry } from './cloud-client';
import { dashboardFiles } from './file-names';
import { type Folder, jsonIn, openFolder } from './folder';
import { folderProjects } from './folder-projects';
import { folderSettings } from './folder-settings';

/** Keeps projects, dashboards and the shared settings in a Google Drive or OneDrive folder that a team shares. */
export function cloudFolderBackend(
  client: CloudClient,
  { id: folderId, name }: CloudFolderEntry,
  user: SignedInUser | null,
): StorageBackend & SharedSettings {
  const folder = openFolder(client, folderId);
  return {
    kind: 'browser',
    // Google calls the top of everybody's own drive "root".
    place: `${client.provider}:${folderId}${folderId === 'root' ? `:${user?.email}` : ''}`,
    label: `${client.label}: ${name}`,
    caps: { ...noCaps, multiUser: true },
    user,

    ...folderProjects(folder, user?.name || user?.email || null),

    listDashboards: () => listDashboards(folder),
    getDashboard: async (id) => {
      const file = await folder.find(dashboardFiles.nameOf(id));
      if (!file) return null;
      const dashboard = await dashboardIn(await folder.read(file), id);
      // A missing file gives null, but one that is there and cannot be understood is an error, so
      // that the two are not confused.
      if (!dashboard) throw new Error(`${file.name} in the cloud folder is damaged.`);
      return dashboard;
    },
    saveDashboard: async (dashboard) => {
      // The time of saving replaces the one in the dashboard. Unlike a project, a dashboard is
      // saved without telling which version it started from.
      const json = await toJsonBlob({ ...dashboard, updatedAt: new Date().toISOString() });
      await folder.write(dashboardFiles.nameOf(dashboard.id), json);
    },
    deleteDashboard: async (id) => {
      await folder.remove(dashboardFiles.nameOf(id));
    },

    // There can be no schedules here, so listing them gives an empty list instead of an error.
    listSchedules: async () => [],
    saveSchedule: needsHost,
    deleteSchedule: needsHost,
    ...withoutHost(needsHost),

    ...folderSettings(folder),
  };
}

/** Leaves out a file that is damaged or cannot be fetched. When none can be fetched, the fault is not the files'. */
async function listDashboards(folder: Folder): Promise<Dashboard[]> {
  const dashboards: Dashboard[] = [];
  const failures: unknown[] = [];
  for (const file of await folder.list()) {
    const id = dashboardFiles.idOf(file.name);
    // The folder holds other files too: "dashboard-a1.json" gives "a1", while "a1.vantrel.json"
    // gives null.
    if (id === null) continue;
    try {
      const dashboard = await dashboardIn(await folder.read(file), id);
      // A damaged dashboard is skipped without counting as a failure, so a folder with nothing but
      // damaged ones gives an empty list.
      if (dashboard) dashboards.push(dashboard);
    } catch (error) {
      failures.push(error);
    }
  }
  // If one of three files can be read, the list has one entry; if all three fail, the first error
  // is thrown.
  if (dashboards.length === 0 && failures.length > 0) throw failures[0];
  return dashboards.sort((a, b) => compareText(a.name, b.name));
}

async function dashboardIn(content: Blob, id: string): Promise<Dashboard | null> {
  const json = await jsonIn(content);
  // The id comes after the spread so that it overrides the one in the file.
  return (isRecord(json) && readDashboard({ ...json, id })) || null;
}

/**
 * Being async, it rejects instead of throwing at the call, and `never` lets it stand in for
 * operations with different results.
 */
async function needsHost(): Promise<never> {
  throw new Error(
    'Email, report schedules and P6 connections need the Vantrel Server or the desktop app; the cloud folder stores projects and dashboards.',
  );
}
