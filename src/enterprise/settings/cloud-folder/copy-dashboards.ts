import { messageOf } from '../../../basics/errors';
import { tellDashboardsStored } from '../../../state/dashboards-stored';
import type { StorageBackend } from '../../../storage/backend';

/** Gives a cloud folder the dashboards that it lacks, and tells how many. What the team has stays as it is. */
export async function copyDashboards(
  source: StorageBackend,
  folder: StorageBackend,
): Promise<{ copied: number; kept: number }> {
  const dashboards = await source.listDashboards();
  let copied = 0;
  for (const dashboard of dashboards) {
    try {
      // The folder's list leaves out what cannot be read at the moment, and that must not be written over.
      if (await folder.getDashboard(dashboard.id)) continue;
      await folder.saveDashboard(dashboard);
      copied++;
    } catch (cause) {
      const message = `Copied no projects, as the dashboard “${dashboard.name}” failed: ${messageOf(cause)}`;
      throw new Error(message, { cause });
    }
  }
  if (copied > 0) tellDashboardsStored();
  return { copied, kept: dashboards.length - copied };
}
