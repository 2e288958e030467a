import { useEffect, useEffectEvent, useState } from 'react';
import { counted } from '../../basics/texts';
import { readEpsList } from '../../state/company-settings';
import { configStore } from '../../state/config-store';
import { projectStore } from '../../state/project-store';
import { useWindowEvent } from '../../state/window-events';
import { readFigures } from '../../storage/stored-schedules';
import { useAction } from '../../ui/use-action';
import { filedRows, listRows, type ProjectListRow, projectExtras } from './project-extras';

/** In which a name that is being typed for a portfolio comes to rest. */
const restMs = 300;

/**
 * The stored projects and the company's list of EPS paths. Both are read again when something else has changed them; the
 * message of the listing says how far the reading is. Rows move all at once when it ends.
 */
export function useProjectList() {
  const backend = configStore.useValue((state) => state.backend);
  const openVersions = projectStore.useValue(({ currentProjectId, currentVersion, schedule }) =>
    JSON.stringify([currentProjectId, currentVersion, schedule?.projects?.map(({ dbId, version }) => [dbId, version])]),
  );
  const [rows, setRows] = useState<readonly ProjectListRow[]>();
  const [epsList, setEpsList] = useState(readEpsList);
  const [settingsSeen, setSettingsSeen] = useState(0);
  const listing = useAction();

  const reload = () =>
    void listing.run(async ({ say, isLatest }) => {
      const entries = await backend.listProjects();
      if (!isLatest()) return;
      const { failed } = await readFigures(backend, entries, projectExtras, {
        isLatest,
        show: (read) => {
          setRows((before) => listRows(entries, read, before));
          say(read.left > 0 ? `Reading ${entries.length - read.left} of ${entries.length} projects…` : '');
        },
      });
      if (isLatest()) setRows((before) => before && filedRows(before));
      return failed > 0 ? `${counted(failed, 'project')} could not be read.` : '';
    });
  const onChange = useEffectEvent(reload);
  // biome-ignore lint/correctness/useExhaustiveDependencies: these are what makes the list out of date
  useEffect(() => onChange(), [backend, openVersions]);
  useEffect(() => {
    if (settingsSeen === 0) return;
    const timer = setTimeout(onChange, restMs);
    return () => clearTimeout(timer);
  }, [settingsSeen]);
  useWindowEvent('vantrel:portfolios', () => {
    setEpsList(readEpsList());
    setSettingsSeen((count) => count + 1);
  });
  return { rows, epsList, listing, reload };
}
