import type { ProjectMember } from '../core/schedule/schedule';
import type { StorageBackend } from '../storage/backend';
import { configStore } from './config-store';
import { type ProjectStoreState, projectStore } from './project-store';

/** The stored project that the open one came from, or was last saved as. */
export interface StoredCopy {
  id: string;
  version: number;
}

type Tie = Pick<ProjectStoreState, 'currentProjectId' | 'currentVersion' | 'currentPlace'>;

/** The stored copy of the open project in a place. The same id and version may be other work in another place. */
export function storedCopy(
  { currentProjectId: id, currentVersion: version, currentPlace }: Tie,
  { place }: Pick<StorageBackend, 'place'>,
): StoredCopy | null {
  return id !== null && version !== null && currentPlace === place ? { id, version } : null;
}

/** The stored copy of one of several projects that are open as one, by the same rule. */
export function memberCopy(
  { dbId, version, place }: ProjectMember,
  { place: inPlace }: Pick<StorageBackend, 'place'>,
): StoredCopy | null {
  return storedCopy(
    { currentProjectId: dbId, currentVersion: version, currentPlace: place ?? null },
    { place: inPlace },
  );
}

/** The stored copy in the place that is in use. */
export function useStoredCopy(): StoredCopy | null {
  const tie = {
    currentProjectId: projectStore.useValue((state) => state.currentProjectId),
    currentVersion: projectStore.useValue((state) => state.currentVersion),
    currentPlace: projectStore.useValue((state) => state.currentPlace),
  };
  return storedCopy(
    tie,
    configStore.useValue((state) => state.backend),
  );
}
