import { useEffect, useState } from 'react';
import { messageOf } from '../../basics/errors';
import type { ProjectListEntry } from '../../interchange/team/project-list';
import { readEpsList } from '../../state/company-settings';
import { configStore } from '../../state/config-store';
import { projectStore } from '../../state/project-store';
import { useWindowEvent } from '../../state/window-events';

export interface ListedProjects {
  place: string;
  entries: readonly ProjectListEntry[];
  /** The message of what has failed, or none. */
  failure: string;
}

/** The stored projects; undefined until the place has answered. They are listed again when this page has saved some. */
export function useListedProjects(): ListedProjects | undefined {
  const backend = configStore.useValue((state) => state.backend);
  const openVersions = projectStore.useValue(({ currentProjectId, currentVersion, schedule }) =>
    JSON.stringify([currentProjectId, currentVersion, schedule?.projects?.map(({ version }) => version)]),
  );
  // When a node of the enterprise structure moves, the projects under it are saved before the list is.
  const [epsList, setEpsList] = useState(epsListText);
  useWindowEvent('vantrel:portfolios', () => setEpsList(epsListText()));
  const [listed, setListed] = useState<ListedProjects>();
  // biome-ignore lint/correctness/useExhaustiveDependencies: these tell that the list is out of date
  useEffect(() => {
    let isWanted = true;
    const { place } = backend;
    const show = (entries: ProjectListEntry[] | null, failure = '') => {
      if (!isWanted) return;
      // What was listed before is better than nothing.
      setListed((before) => ({ place, entries: entries ?? (before?.place === place ? before.entries : []), failure }));
    };
    backend.listProjects().then(show, (error) => show(null, messageOf(error)));
    return () => {
      isWanted = false;
    };
  }, [backend, openVersions, epsList]);
  return listed?.place === backend.place ? listed : undefined;
}

const epsListText = () => JSON.stringify(readEpsList());
