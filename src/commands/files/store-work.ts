import { recordOf } from '../../basics/shapes';
import type { Steps } from '../../basics/steps';
import { sameContentInSteps } from '../../basics/unchanged';
import type { Schedule, StoredCopy } from '../../core/schedule/schedule';
import type { ProjectFile } from '../../interchange/project-file';
import { filing } from '../../interchange/stored-schedule-fields';
import { copyRead, isSameVersion } from '../../state/stored-copy';
import { type OnSaving, type StorageBackend, type StoredProject, VersionConflictError } from '../../storage/backend';
import { runInSteps } from '../../ui/timing';
import { amendStored, storeVersion } from './pending-saves';

/**
 * What is changed of a project without opening it: how it is filed, how much it counts against others, and what of a reflection
 * has been merged.
 */
export type Filing = Pick<Schedule, 'eps' | 'strategicPriority' | 'reflectionOf'>;

const { eps, strategicPriority, reflectionOf } = filing;
const aFiling = recordOf<Filing>({ eps, strategicPriority, reflectionOf }, []);

/** What was on its way to a stored project, by place and id, and may have arrived without an answer. */
const unanswered = new Map<string, ProjectFile>();

/** Tells what may have been on its way to a stored project when its page ended. */
export function expectArrived({ place, id }: StoredCopy, file: ProjectFile): void {
  unanswered.set(`${place} ${id}`, file);
}

/**
 * Stores what somebody has worked on as the next version of a project. Where others have only filed that anew meanwhile,
 * it goes on from there and stays filed so. It also goes on from an own save whose answer was lost.
 */
export async function storeWork(
  backend: StorageBackend,
  copy: StoredCopy | { id: string },
  file: ProjectFile,
  onProgress?: OnSaving,
): Promise<StoredCopy> {
  const key = `${backend.place} ${copy.id}`;
  try {
    const next = await storeVersion(backend, copy, file, onProgress);
    unanswered.delete(key);
    return next;
  } catch (error) {
    if (!(error instanceof VersionConflictError)) {
      unanswered.set(key, file);
      throw error;
    }
    if (!('version' in copy)) throw error;
    const stored = await backend.getProject(copy.id).catch(() => null);
    if (!stored) throw error;
    for (const own of [file, unanswered.get(key)]) {
      if (!own || !(await runInSteps(haveSameWork(own, stored.project)))) continue;
      unanswered.delete(key);
      return storeWork(backend, copyRead(backend, copy.id, stored), file, onProgress);
    }
    const filed = followFiling(copy, stored);
    if (!filed) throw error;
    return storeWork(backend, filed.copy, withFiling(file, filed.filing), onProgress);
  }
}

function haveSameWork(...files: [ProjectFile, ProjectFile]): Steps<boolean> {
  const [one, other] = files.map((file) => ({ ...file, savedAt: null, filedAnew: null, copies: null }));
  return sameContentInSteps(one, other);
}

/**
 * Lets all that descends from a version follow to the stored one, when that is newer and differs only in how the project
 * is filed; null otherwise.
 */
export function followFiling(copy: StoredCopy, stored: StoredProject): { copy: StoredCopy; filing: Filing } | null {
  const { version } = stored;
  if (copy.version >= version || copy.version < firstWithSameWork(stored)) return null;
  const next = copyRead(copy, copy.id, stored);
  // What is filed keeps the time of its work.
  if (!isSameVersion({ ...copy, version }, next)) return null;
  const filing = aFiling(stored.project.schedule) ?? {};
  amendStored(copy, filing, next);
  return { copy: next, filing };
}

/** The first version from which on a stored project has only been filed anew. */
export function firstWithSameWork({ version, project: { filedAnew } }: StoredProject): number {
  // An older state that was put back by other means names another version than it has now.
  return filedAnew?.to === version ? filedAnew.from : version;
}

function withFiling(file: ProjectFile, filing: Filing): ProjectFile {
  return { ...file, schedule: file.schedule && { ...file.schedule, ...filing } };
}
