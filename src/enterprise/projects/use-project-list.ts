import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { counted } from '../../basics/texts';
import { readEpsList } from '../../state/company-settings';
import { configStore } from '../../state/config-store';
import { projectStore } from '../../state/project-store';
import { useWindowEvent } from '../../state/window-events';
import { readFigures } from '../../storage/stored-schedules';
import { delayMs } from '../../ui/timing';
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
  const { onAim, endOfAiming } = useAiming();
  const listing = useAction();

  const reload = () =>
    void listing.run(async ({ say, isLatest }) => {
      const begunAt = performance.now();
      const entries = await backend.listProjects();
      if (!isLatest()) return;
      const { failed } = await readFigures(backend, entries, projectExtras, {
        isLatest,
        show: (read) => {
          setRows((before) => listRows(entries, read, before));
          say(read.left > 0 ? `Reading ${entries.length - read.left} of ${entries.length} projects…` : '');
        },
      });
      // What comes at once is what the user has asked for and waits for.
      if (performance.now() - begunAt > aimingMs) await endOfAiming();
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
  return { rows, epsList, listing, reload, onAim };
}

/** For how long after a movement over the rows the user may be about to press on one. */
const aimingMs = 1000;

/** Lets what would move rows away from under the pointer wait until it rests. */
function useAiming() {
  const aimedAt = useRef(Number.NEGATIVE_INFINITY);
  const onAim = () => {
    aimedAt.current = performance.now();
  };
  const endOfAiming = async () => {
    const left = () => aimedAt.current + aimingMs - performance.now();
    while (left() > 0) await delayMs(left());
  };
  return { onAim, endOfAiming };
}
