import type { StoredCopy } from '../core/schedule/schedule';
import type { ProjectFile } from '../interchange/project-file';
import type { StorageBackend, StoredProject } from '../storage/backend';
import { configStore } from './config-store';
import { projectStore } from './project-store';

type Place = Pick<StorageBackend, 'place'>;

/** What has been stored: the open project, or one of several that are open as one. */
interface Stored {
  copies: readonly StoredCopy[];
}

/** The version in a place that work goes on from; null when nothing of it is stored there. */
export function storedCopy({ copies }: Stored, { place }: Place): StoredCopy | null {
  return copies.find((copy) => copy.place === place) ?? null;
}

/** The copies with another one for its place. Those in other places stay, so that a later save there finds its project. */
export function withCopy(copies: readonly StoredCopy[], copy: StoredCopy): StoredCopy[] {
  return [copy, ...copies.filter(({ place }) => place !== copy.place)];
}

/** The version that has been read of a stored project. */
export function copyRead({ place }: Place, id: string, { version, project }: StoredProject): StoredCopy {
  return { place, id, version, savedAt: project.savedAt };
}

/** The same with those in other places that it is known to go on from. */
export function copiesRead(place: Place, id: string, stored: StoredProject): StoredCopy[] {
  return withCopy(stored.project.copies ?? [], copyRead(place, id, stored));
}

/** What a place keeps of the copies elsewhere. Others who use the place need not hear of them. */
export function copiesToKeep(
  copies: readonly StoredCopy[],
  { place, caps }: StorageBackend,
): Pick<ProjectFile, 'copies'> {
  const others = copies.filter((copy) => copy.place !== place);
  return caps.multiUser || others.length === 0 ? {} : { copies: others };
}

/** Whether two copies of a project in one place are the same version, as far as is known. */
export function isSameVersion(one: StoredCopy, other: StoredCopy): boolean {
  return one.version === other.version && (!one.savedAt || !other.savedAt || one.savedAt === other.savedAt);
}

/** The stored copy of the open project in the place that is in use; null as long as nobody knows of a version there. */
export function useStoredCopy(): StoredCopy | null {
  const copies = projectStore.useValue((state) => state.copies);
  const backend = configStore.useValue((state) => state.backend);
  const copy = storedCopy({ copies }, backend);
  return copy?.version ? copy : null;
}
