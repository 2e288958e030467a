/*
 * Stands in for a storage backend in tests, with one map from project id to file text and version
 * behind it. The backend methods and the direct helpers of the returned place share that map, so a
 * test can store something behind the back of the code it runs and look at what that code has
 * stored. Entering a place also makes it the backend in the config store.
 */
import type { Schedule } from '../../core/schedule/schedule';
import { makeProjectFile, type ProjectFile, type ProjectParts, projectFileOf } from '../../interchange/project-file';
import { summaryOf } from '../../interchange/team/project-list';
import { configStore } from '../../state/config-store';
import { type StorageBackend, VersionConflictError } from '../../storage/backend';
import { browserBackend } from '../../storage/browser-backend';

let placesMade = 0;

/** Chooses a new storage place in memory, with these schedules stored in version 1 under their names. */
export function enterMemoryPlace(schedules: Record<string, Schedule> = {}) {
  // Projects are kept as JSON text and parsed at each read, so a later change to an object that
  // was saved or read does not reach what is stored.
  const stored = new Map<string, { text: string; version: number }>();
  const read = (text: string) => projectFileOf(JSON.parse(text));
  const write = (id: string, project: ProjectFile) => {
    const version = (stored.get(id)?.version ?? 0) + 1;
    stored.set(id, { text: JSON.stringify(project), version });
    return version;
  };
  // The spread has to come first, or its methods would replace those written here.
  const backend: StorageBackend = {
    ...browserBackend(`memory ${++placesMade}`, 'Site office'),
    listProjects: async () =>
      [...stored].map(([id, { text, version }]) => {
        return { id, ...summaryOf(read(text)), version, updatedAt: '2026-03-09T08:00:00.000Z', updatedBy: null };
      }),
    getProject: async (id) => {
      const project = stored.get(id);
      return project ? { project: read(project.text), version: project.version } : null;
    },
    getSchedule: async (id) => {
      const project = stored.get(id);
      return project ? read(project.text).schedule : null;
    },
    saveProject: async (id, project, expected) => {
      const present = stored.get(id)?.version;
      // A conflict needs both versions: with 2 stored and 1 expected it throws and reports 2.
      // Without an expected version, or once the project is deleted, the save goes through.
      if (present !== undefined && expected !== undefined && present !== expected) {
        throw new VersionConflictError('Ann was first.', present);
      }
      return write(id, project);
    },
    deleteProject: async (id) => void stored.delete(id),
  };
  const place = {
    backend,
    ids: () => [...stored.keys()],
    version: (id: string) => stored.get(id)?.version,
    project: (id: string) => read(stored.get(id)!.text),
    schedule: (id: string) => read(stored.get(id)!.text).schedule!,
    /** What a colleague does, or this window did before. */
    save: (id: string, schedule: Schedule, parts: Partial<ProjectParts> = {}) =>
      write(id, makeProjectFile({ ...projectFileOf({ format: 'vantrel-project' }), schedule, ...parts })),
  };
  for (const [id, schedule] of Object.entries(schedules)) place.save(id, schedule);
  // Code that took its backend from the store before this call keeps the earlier one.
  configStore.setState({ backend });
  return place;
}
