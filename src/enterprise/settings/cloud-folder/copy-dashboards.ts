import { messageOf } from '../../../basics/errors';
import { tellDashboardsStored } from '../../../state/dashboards-stored';
import type { StorageBackend } from '../../../storage/backend';

interface CopiedDashboards {
  copied: number;
  /** How many the folder had already, which stay as the team has them. */
  kept: number;
  /** A sentence for each that could not be copied. */
  failures: string[];
}

/** Gives a cloud folder the dashboards that it lacks. */
export async function copyDashboards(source: StorageBackend, folder: StorageBackend): Promise<CopiedDashboards> {
  const dashboards = await source.listDashboards();
  const failures: string[] = [];
  let copied = 0;
  for (const dashboard of dashboards) {
    try {
      // The folder's list leaves out what cannot be read at the moment, and that must not be written over.
      if (await folder.getDashboard(dashboard.id)) continue;
      await folder.saveDashboard(dashboard);
      copied++;
    } catch (error) {
      failures.push(`The dashboard “${dashboard.name}” was not copied: ${messageOf(error)}`);
    }
  }
  if (copied > 0) tellDashboardsStored();
  return { copied, kept: dashboards.length - copied - failures.length, failures };
}
