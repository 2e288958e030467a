import { useEffect, useState } from 'react';
import { messageOf } from '../../basics/errors';
import type { ProjectListEntry } from '../../interchange/team/project-list';
import { configStore } from '../../state/config-store';
import { useStoredCopy } from '../../state/stored-copy';

export interface ListedProjects {
  place: string;
  entries: readonly ProjectListEntry[];
  /** The message of what has failed, or none. */
  failure: string;
}

/** The stored projects; undefined until the place has answered. They are listed again once the open one has been saved. */
export function useListedProjects(): ListedProjects | undefined {
  const backend = configStore.useValue((state) => state.backend);
  const copy = useStoredCopy();
  const saved = `${copy?.id} ${copy?.version}`;
  const [listed, setListed] = useState<ListedProjects>();
  // biome-ignore lint/correctness/useExhaustiveDependencies: a save makes the list out of date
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
  }, [backend, saved]);
  return listed?.place === backend.place ? listed : undefined;
}
