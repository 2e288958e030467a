import { useEffect, useEffectEvent, useMemo, useState } from 'react';
import { messageOf } from '../../basics/errors';
import { remembered } from '../../basics/remembered';
import type { Schedule } from '../../core/schedule/schedule';
import type { ProjectListEntry } from '../../interchange/team/project-list';
import { usePortfolios } from '../../state/company-settings';
import { configStore } from '../../state/config-store';
import { projectStore } from '../../state/project-store';
import { useStoredCopy } from '../../state/stored-copy';
import { type FiguresRead, type ProjectFigures, readFigures } from '../../storage/stored-schedules';

export interface PortfolioFigures<Figures> {
  /** Of each project that has been read, in the order of the place; the open one as it is at this moment. */
  projects: readonly { id: string; figures: Figures }[];
  /** Whether all that can be read has been read. */
  isComplete: boolean;
  /** How far the reading is, and what could not be read; it begins with "; " unless it is empty. */
  remark: string;
}

/** The list of a place, with what has been read of its projects. */
interface Listed<Figures> extends FiguresRead<Figures> {
  place: string;
  entries: readonly ProjectListEntry[];
  failure: string;
}

/**
 * The figures of the projects of a portfolio, or of all projects when there is no such portfolio. Where there are none at
 * all, those of the open project stand alone.
 */
export function usePortfolioFigures<Figures>(
  kind: ProjectFigures<Figures>,
  portfolioId: string,
): PortfolioFigures<Figures> {
  const backend = configStore.useValue((state) => state.backend);
  const copy = useStoredCopy();
  const open = projectStore.useValue(({ schedule }) => schedule);
  const portfolio = usePortfolios().find(({ id }) => id === portfolioId);
  const projectIds = portfolio?.projectIds;
  const [listed, setListed] = useState<Listed<Figures>>();
  const openId = copy?.id;
  const wanted = JSON.stringify([backend.place, portfolio?.id, projectIds, copy]);

  const load = useEffectEvent((isLatest: () => boolean) => {
    const wantedIds = projectIds && new Set(projectIds);
    void (async () => {
      const { place } = backend;
      let failure = '';
      const all = await backend.listProjects().catch((error) => {
        failure = messageOf(error);
        return [];
      });
      const entries = wantedIds ? all.filter(({ id }) => wantedIds.has(id)) : all;
      const others = entries.filter(({ id }) => id !== openId);
      const show = (read: FiguresRead<Figures>) => setListed({ ...read, place, entries, failure });
      if (isLatest()) await readFigures(backend, others, kind, { isLatest, show });
    })();
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: these are what makes the figures out of date
  useEffect(() => {
    let isLatest = true;
    load(() => isLatest);
    return () => {
      isLatest = false;
    };
  }, [kind, backend, wanted]);

  // Worked out once for each state of the open project.
  const ofOpen = useMemo(
    () => remembered((schedule: Schedule) => kind.of(schedule, openId ?? schedule.projectId)),
    [kind, openId],
  );
  return useMemo(() => {
    const isListed = listed?.place === backend.place;
    const { entries = [], figures, left = 1, failed = 0, failure = '' } = isListed ? listed : {};
    const projects: { id: string; figures: Figures }[] = entries.flatMap(({ id }) => {
      const found = id === openId && open ? ofOpen(open) : figures?.get(id);
      return found == null ? [] : [{ id, figures: found }];
    });
    if (isListed && entries.length === 0 && !projectIds && open) {
      projects.push({ id: open.projectId, figures: ofOpen(open) });
    }
    const remarks = [
      left > 0 && entries.length > 0 && `reading ${entries.length - left} of ${entries.length}…`,
      failed > 0 && `${failed} could not be read`,
      failure,
    ];
    return {
      projects,
      isComplete: left === 0,
      remark: remarks.map((remark) => (remark ? `; ${remark}` : '')).join(''),
    };
  }, [listed, backend, openId, open, ofOpen, projectIds]);
}
