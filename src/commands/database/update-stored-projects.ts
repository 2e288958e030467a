import { messageOf } from '../../basics/errors';
import type { Schedule, StoredCopy } from '../../core/schedule/schedule';
import { configStore } from '../../state/config-store';
import { copyRead } from '../../state/stored-copy';
import type { StorageBackend } from '../../storage/backend';
import { amendStored, inTurnAt, storeVersion } from '../files/pending-saves';
import { type Filing, firstWithSameWork } from '../files/store-work';

interface Update {
  /** The new values for a project; null when it stays as it is. */
  change: (schedule: Schedule, copy: StoredCopy) => Filing | null | Promise<Filing | null>;
  onProgress?: (share: number) => void;
  /** The place in use, unless the work has begun in another. */
  backend?: StorageBackend;
}

/**
 * Changes stored projects one after the other, and tells the codes of those that it has saved. Nobody's newer version is
 * overwritten. A project that is open takes the change too, which undo leaves alone. When one fails, the message says
 * which were changed before it; doing the same again goes on with the others.
 */
export async function updateStoredProjects(
  ids: readonly string[],
  { change, onProgress, backend = configStore.getState().backend }: Update,
): Promise<string[]> {
  const changed: string[] = [];
  for (const [place, id] of ids.entries()) {
    onProgress?.(place / ids.length);
    try {
      const code = await inTurnAt(backend, () => updateOne(backend, id, change));
      if (code !== null) changed.push(code);
    } catch (error) {
      const others = changed.length > 0 ? ` Changed before it: ${changed.join(', ')}.` : '';
      throw new Error(messageOf(error) + others, { cause: error });
    }
  }
  return changed;
}

async function updateOne(backend: StorageBackend, id: string, change: Update['change']): Promise<string | null> {
  const stored = await backend.getProject(id);
  const schedule = stored?.project.schedule;
  if (!schedule) return null;
  const copy = copyRead(backend, id, stored);
  const filing = await change(schedule, copy);
  if (!filing) return null;
  const code = schedule.projectCode;
  const filed = { ...schedule, ...filing };
  // Whoever is at work on the version before need not be refused.
  const filedAnew = { from: firstWithSameWork(stored), to: stored.version + 1 };
  // With the time of its work, which tells it from that of another version with the same number.
  const file = { ...stored.project, schedule: filed, filedAnew };
  try {
    amendStored(copy, filing, await storeVersion(backend, copy, file));
  } catch (error) {
    throw new Error(`${code}: ${messageOf(error)}`, { cause: error });
  }
  return code;
}
