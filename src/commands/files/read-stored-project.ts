import { asOneProject } from '../../core/edits/one-project';
import type { Schedule, StoredCopy } from '../../core/schedule/schedule';
import { copiesRead } from '../../state/stored-copy';
import type { OnProgress, StorageBackend, StoredProject } from '../../storage/backend';
import { savesEnded } from './pending-saves';
import { checkedSchedule } from './project-file';

/** A stored project, and its schedule as it can be opened. */
export interface ReadProject extends StoredProject {
  copy: StoredCopy;
  /** With those in other places. */
  copies: StoredCopy[];
  schedule: Schedule;
  /** Whether it has been stored anew or deleted from here since. */
  isOutdated: () => boolean;
}

/** Reads a stored project, for more than to look at it; null when there is none, or none with a schedule. */
export async function readStoredProject(
  backend: StorageBackend,
  id: string,
  onProgress?: OnProgress,
): Promise<ReadProject | null> {
  // Or the version that is being replaced by the user's own save would be read.
  const isOutdated = await savesEnded(backend, id);
  try {
    const stored = await backend.getProject(id, onProgress);
    if (!stored?.project.schedule) return null;
    // What names other stored projects as its members would be saved into them.
    const copies = copiesRead(backend, id, stored);
    return {
      ...stored,
      copy: copies[0],
      copies,
      isOutdated,
      schedule: asOneProject(await checkedSchedule(stored.project)),
    };
  } catch (error) {
    throw error instanceof SyntaxError ? new Error('The stored project is damaged.', { cause: error }) : error;
  }
}
