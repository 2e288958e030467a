import { useMemo, useState } from 'react';
import { keptWhile } from '../../basics/remembered';
import { sameJson } from '../../basics/unchanged';
import { usePortfolios } from '../../state/company-settings';
import { projectStore } from '../../state/project-store';
import { useStoredCopy } from '../../state/stored-copy';
import { type ProjectFigures, projectFigures } from '../../storage/stored-schedules';
import { useListedProjects } from './use-listed-projects';
import { useProjectFigures } from './use-project-figures';

/** What a window works out of a project, and the stored ids of those that this tries changes to, be it by way of another. */
interface SourcedFigures<Figures> {
  figures: Figures;
  sourceIds: readonly string[];
}

/** The figures that a window adds up or compares, made once for it. */
export function portfolioFigures<Figures>(workOut: ProjectFigures<Figures>): ProjectFigures<SourcedFigures<Figures>> {
  return projectFigures((schedule, id) => {
    const { reflectionOf: source } = schedule;
    return { figures: workOut(schedule, id), sourceIds: source ? [source.dbId, ...(source.earlierIds ?? [])] : [] };
  });
}

interface FoundProject<Figures> {
  id: string;
  figures: Figures;
  /** It only tries changes to another one, whose work would count twice. */
  isOutsideSums: boolean;
}

/** Why a listed project is in no sum. */
export const outsideSumsNote =
  'A reflection counts only in a portfolio that names it, or once its project is no longer stored.';

interface PortfolioFigures<Figures> {
  /** Each project that has been read, in the order of the place; the open one as it is at this moment. */
  projects: readonly FoundProject<Figures>[];
  /** Whether all that can be read has been read. */
  isComplete: boolean;
  /** How far the reading is, and what could not be read; it begins with "; " unless it is empty. */
  remark: string;
}

/**
 * The figures of the projects of a portfolio, or of all projects when there is no such portfolio. Where all
 * projects have none, those of the open one stand alone.
 */
export function usePortfolioFigures<Figures>(
  kind: ProjectFigures<SourcedFigures<Figures>>,
  portfolioId: string,
): PortfolioFigures<Figures> {
  const open = projectStore.useValue(({ schedule }) => schedule);
  const openId = useStoredCopy()?.id;
  const projectIds = useProjectIds(portfolioId);
  const [listing] = useListedProjects();
  const entries = useMemo(() => {
    const wanted = projectIds && new Set(projectIds);
    return listing?.entries.filter(({ id }) => !wanted || wanted.has(id));
  }, [listing, projectIds]);

  const others = useMemo(() => entries?.filter(({ id }) => id !== openId), [entries, openId]);
  const { figures, left, failed } = useProjectFigures(others, kind);

  const isComplete = !!entries && left === 0;
  const projects = useMemo(() => {
    const stored = new Set(entries?.map(({ id }) => id));
    const found = (entries ?? []).flatMap(({ id }): FoundProject<Figures>[] => {
      const known = id === openId && open ? kind(open, id) : figures.get(id);
      if (!known) return [];
      const isOutsideSums = !projectIds && known.sourceIds.some((sourceId) => stored.has(sourceId));
      return [{ id, figures: known.figures, isOutsideSums }];
    });
    const standsAlone = isComplete && found.length === 0 && !projectIds;
    if (!standsAlone || !open) return found;
    return [{ id: open.projectId, figures: kind(open, open.projectId).figures, isOutsideSums: false }];
  }, [entries, isComplete, projectIds, figures, openId, open, kind]);

  const count = entries?.length ?? 0;
  const remarks = [
    left > 0 && `reading ${count - left} of ${count}…`,
    failed > 0 && `${failed} could not be read`,
    listing?.failure,
  ];
  return {
    projects,
    isComplete,
    remark: remarks.map((remark) => (remark ? `; ${remark}` : '')).join(''),
  };
}

/** The ids in a portfolio; undefined when there is no such portfolio. They stay the same list while its name is typed. */
function useProjectIds(portfolioId: string): readonly string[] | undefined {
  const [kept] = useState(() => keptWhile<readonly string[] | undefined>(sameJson));
  return kept(usePortfolios().find(({ id }) => id === portfolioId)?.projectIds);
}
