import { useEffect, useEffectEvent, useMemo, useState } from 'react';
import { type PortfolioRow, portfolioRow } from '../../core/reports/metrics/portfolio-row';
import type { Schedule } from '../../core/schedule/schedule';
import { configStore } from '../../state/config-store';
import { projectStore } from '../../state/project-store';
import { useStoredCopy } from '../../state/stored-copy';
import { nothingRead, readProjects, type StoredProjects } from './stored-projects';

interface Schedules {
  /** The schedule of a project, null standing for the open one. Null when there is none, undefined while it is read. */
  scheduleOf: (projectId: string | null) => Schedule | null | undefined;
  /** A line for every stored project, once each has been read; null when they are not asked for. */
  portfolio: readonly PortfolioRow[] | null;
}

/** So that the reports open again without reading once more what they showed when they were closed. */
let shownLast = { place: '', projects: nothingRead };

/**
 * The schedules of some projects: the open one as it is at this moment, others as they were last saved. What comes back
 * stays the same until one of these schedules is another.
 */
export function useSchedules(projectIds: readonly (string | null)[], withPortfolio = false): Schedules {
  const backend = configStore.useValue((state) => state.backend);
  const copy = useStoredCopy();
  const openId = copy?.id ?? null;
  const showsOpen = withPortfolio || projectIds.includes(null) || projectIds.includes(openId);
  const open = projectStore.useValue(({ schedule }) => (showsOpen ? schedule : null));
  const [found, setFound] = useState(shownLast);
  // The ids of one place mean nothing in another.
  const projects = found.place === backend.place ? found.projects : nothingRead;
  const { schedules, rows } = projects;

  const ids = [...new Set(projectIds)].filter((id) => id !== null).filter((id) => id !== openId);
  const read = useEffectEvent((isLatest: () => boolean) => {
    if (ids.length === 0 && !withPortfolio) return;
    const show = (projects: StoredProjects) => {
      shownLast = { place: backend.place, projects };
      setFound(shownLast);
    };
    void readProjects(backend, { ids, withRows: withPortfolio, openId }, projects, { isLatest, show });
  });
  // Cards that change places want the same projects as before.
  const wanted = JSON.stringify(ids.toSorted());
  // biome-ignore lint/correctness/useExhaustiveDependencies: these are what makes other projects wanted, or others be stored
  useEffect(() => {
    let isLatest = true;
    read(() => isLatest);
    return () => {
      isLatest = false;
    };
  }, [backend, wanted, withPortfolio, openId, copy?.version]);

  const scheduleOf = useMemo(
    () => (id: string | null) => (id === null || id === openId ? open : schedules.get(id)),
    [openId, open, schedules],
  );
  const portfolio = useMemo(() => {
    if (!withPortfolio || !rows) return null;
    return [...rows].flatMap(([id, row]) => (id === openId && open ? portfolioRow(id, open) : (row ?? [])));
  }, [withPortfolio, rows, openId, open]);
  return { scheduleOf, portfolio };
}
