import { useEffect, useState } from 'react';
import { messageOf } from '../../basics/errors';
import type { ProjectListEntry } from '../../interchange/team/project-list';
import { configStore } from '../../state/config-store';
import { projectStore } from '../../state/project-store';
import { useWindowEvent } from '../../state/window-events';

export interface ListedProjects {
  place: string;
  entries: readonly ProjectListEntry[];
  /** The message of what has failed, or none. */
  failure: string;
}

/**
 * The stored projects; undefined until the place has answered. They are listed again when this page has saved some or
 * moved a node of the enterprise structure, and whenever it is asked for.
 */
export function useListedProjects(): [listed: ListedProjects | undefined, reload: () => void] {
  const backend = configStore.useValue((state) => state.backend);
  const openVersions = projectStore.useValue((project) =>
    JSON.stringify([project, ...(project.schedule?.projects ?? [])].map(({ copies }) => copies)),
  );
  const [asked, setAsked] = useState(0);
  const reload = () => setAsked((times) => times + 1);
  // When a node moves, the projects under it are saved before the structure is. Other settings change as they are typed.
  useWindowEvent('vantrel:portfolios', (setting) => setting === 'vantrel.eps.v1' && reload());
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
  }, [backend, openVersions, asked]);
  return [listed?.place === backend.place ? listed : undefined, reload];
}
