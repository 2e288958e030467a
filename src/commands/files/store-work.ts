import { aNumberFrom, recordOf } from '../../basics/shapes';
import { anEpsPath } from '../../core/company/eps-path';
import type { Schedule } from '../../core/schedule/schedule';
import type { ProjectFile } from '../../interchange/project-file';
import type { StoredCopy } from '../../state/stored-copy';
import { type OnProgress, type StorageBackend, type StoredProject, VersionConflictError } from '../../storage/backend';
import { amendStored, storeVersion } from './pending-saves';

/** What is changed of a project without opening it: how it is filed, and how much it counts against others. */
export type Filing = Pick<Schedule, 'eps' | 'strategicPriority'>;

const aFiling = recordOf<Filing>({ eps: anEpsPath, strategicPriority: aNumberFrom(0, 10_000) }, []);

/**
 * Stores what somebody has worked on as the next version of a project. Where others have only filed that anew meanwhile,
 * it goes on from there and stays filed so.
 */
export async function storeWork(
  backend: StorageBackend,
  copy: StoredCopy | { id: string },
  file: ProjectFile,
  onProgress?: OnProgress,
): Promise<StoredCopy> {
  try {
    return await storeVersion(backend, copy, file, onProgress);
  } catch (error) {
    if (!(error instanceof VersionConflictError && 'version' in copy)) throw error;
    const stored = await backend.getProject(copy.id).catch(() => null);
    const filed = stored && followFiling(backend, copy, stored);
    if (!filed) throw error;
    return storeWork(backend, filed.copy, withFiling(file, filed.filing), onProgress);
  }
}

/**
 * Lets all that descends from a version follow to the stored one, when that is newer and differs only in how the project
 * is filed; null otherwise.
 */
export function followFiling(
  backend: StorageBackend,
  copy: StoredCopy,
  stored: StoredProject,
): { copy: StoredCopy; filing: Filing } | null {
  const { version, project } = stored;
  if (copy.version >= version || copy.version < firstWithSameWork(stored)) return null;
  const filing = aFiling(project.schedule) ?? {};
  amendStored(backend, copy, filing, version);
  return { copy: { id: copy.id, version }, filing };
}

/** The first version from which on a stored project has only been filed anew. */
export function firstWithSameWork({ version, project: { filedAnew } }: StoredProject): number {
  // An older state that was put back by other means names another version than it has now.
  return filedAnew?.to === version ? filedAnew.from : version;
}

function withFiling(file: ProjectFile, filing: Filing): ProjectFile {
  return { ...file, schedule: file.schedule && { ...file.schedule, ...filing } };
}
