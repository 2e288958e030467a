import { messageOf } from '../../../basics/errors';
import { entryOf } from '../../../basics/grouping';
import { tellDashboardsStored } from '../../../state/dashboards-stored';
import type { StorageBackend } from '../../../storage/backend';

interface CopiedDashboards {
  copied: number;
  /** How many the folder had already, which stay as the team has them. */
  kept: number;
  /** The names of those that could not be copied, by the reason. */
  failures: ReadonlyMap<string, readonly string[]>;
}

/** Gives a cloud folder the dashboards that it lacks. */
export async function copyDashboards(source: StorageBackend, folder: StorageBackend): Promise<CopiedDashboards> {
  const failures = new Map<string, string[]>();
  let [copied, kept] = [0, 0];
  for (const dashboard of await source.listDashboards()) {
    try {
      // The folder's list leaves out what cannot be read at the moment, and that must not be written over.
      if (await folder.getDashboard(dashboard.id)) kept++;
      else {
        await folder.saveDashboard(dashboard);
        copied++;
      }
    } catch (error) {
      entryOf(failures, messageOf(error), () => []).push(`“${dashboard.name}”`);
    }
  }
  if (copied > 0) tellDashboardsStored();
  return { copied, kept, failures };
}
