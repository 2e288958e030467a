import { useEffect, useEffectEvent, useMemo, useState } from 'react';
import type { Schedule } from '../../core/schedule/schedule';
import { configStore } from '../../state/config-store';
import { projectStore } from '../../state/project-store';
import { useStoredCopy } from '../../state/stored-copy';
import { noSchedules, readSchedules } from './stored-schedules';

export interface Schedules {
  /** The schedule of a project, null standing for the open one. Null when there is none, undefined while it is read. */
  scheduleOf: (projectId: string | null) => Schedule | null | undefined;
  /** The ids of all stored projects, once each has been read; null when they are not asked for. */
  all: readonly string[] | null;
}

/**
 * The schedules of some projects: the open one as it is at this moment, others as they were last saved. What comes back
 * stays the same until one of these schedules is another.
 */
export function useSchedules(projectIds: readonly (string | null)[], withAll = false): Schedules {
  const backend = configStore.useValue((state) => state.backend);
  const copy = useStoredCopy();
  const openId = copy?.id ?? null;
  const showsOpen = withAll || projectIds.includes(null) || projectIds.includes(openId);
  const open = projectStore.useValue(({ schedule }) => (showsOpen ? schedule : null));
  const [found, setFound] = useState({ place: backend.place, schedules: noSchedules });
  // The ids of one place mean nothing in another.
  const { byId, all } = found.place === backend.place ? found.schedules : noSchedules;

  const wanted = JSON.stringify(projectIds.filter((id) => id !== null && id !== openId));
  const read = useEffectEvent((isLatest: () => boolean) => {
    const ids: string[] = JSON.parse(wanted);
    if (ids.length === 0 && !withAll) return;
    const show = (schedules: typeof noSchedules) => setFound({ place: backend.place, schedules });
    void readSchedules(backend, { ids, withAll, openId }, { byId, all }, { isLatest, show });
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: these are what makes other schedules wanted, or others be stored
  useEffect(() => {
    let isLatest = true;
    read(() => isLatest);
    return () => {
      isLatest = false;
    };
  }, [backend, wanted, withAll, openId, copy?.version]);

  const scheduleOf = useMemo(
    () => (id: string | null) => (id === null || id === openId ? open : byId.get(id)),
    [openId, open, byId],
  );
  return { scheduleOf, all: withAll ? all : null };
}
