/*
 * Gives a component the figures that are known within the same render, then replaces them by what
 * readFigures shows.
 */
import { useEffect, useMemo, useState } from 'react';
import type { ProjectListEntry } from '../../interchange/team/project-list';
import { configStore } from '../../state/config-store';
import { type FiguresRead, knownFigures, type ProjectFigures, readFigures } from '../../storage/stored-schedules';

/**
 * One shared array: a new one at each render would make the memo and the effect run again each
 * time.
 */
const none: readonly ProjectListEntry[] = [];

/** The figures of listed projects: what is known at once, and more while the others are read. */
export function useProjectFigures<Figures>(
  projects: readonly ProjectListEntry[] = none,
  kind: ProjectFigures<Figures>,
): FiguresRead<Figures> {
  const backend = configStore.useValue((state) => state.backend);
  const known = useMemo(() => knownFigures(backend, projects, kind), [backend, projects, kind]);
  const [later, setLater] = useState({ known, read: known });
  useEffect(() => {
    // Cleared when the inputs change or the component goes, so that a slow read can tell it is
    // outdated.
    let isWanted = true;
    const show = (read: FiguresRead<Figures>) => setLater({ known, read });
    void readFigures(backend, projects, kind, { isLatest: () => isWanted, show });
    return () => {
      isWanted = false;
    };
  }, [backend, projects, kind, known]);
  // A read counts only for the known figures it began with; after a change of projects the older
  // one no longer matches.
  return later.known === known ? later.read : known;
}
