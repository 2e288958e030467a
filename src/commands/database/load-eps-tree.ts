import { type EpsEntry, epsEntries } from '../../core/company/eps-entries';
import { type EpsPath, epsPathOf } from '../../core/company/eps-path';
import { readEpsList } from '../../state/company-settings';
import { configStore } from '../../state/config-store';
import { type FiguresRead, quickFigures, readFigures } from '../../storage/stored-schedules';

export interface EpsTree {
  entries: readonly EpsEntry[];
  /** Where each stored project is filed; undefined as long as that is not known. */
  projects: readonly { id: string; path: EpsPath | undefined }[];
  /** How many projects are still to be read, and how many could not be. */
  left: number;
  failed: number;
}

/** Where a project is filed. */
const storedPath = quickFigures(epsPathOf);

/**
 * The enterprise structure with how many stored projects are filed at each node. Only projects that have been saved
 * since the last time are read; meanwhile, the structure is shown as far as it is known.
 */
export async function loadEpsTree(show?: (tree: EpsTree) => void): Promise<EpsTree> {
  const { backend } = configStore.getState();
  const listed = await backend.listProjects();
  const treeOf = ({ figures, left, failed }: FiguresRead<EpsPath>): EpsTree => {
    const projects = listed.map(({ id }) => {
      const path = figures.get(id);
      return { id, path: path === null ? [] : path };
    });
    return {
      entries: epsEntries(
        projects.map(({ path = [] }) => path),
        readEpsList(backend),
      ),
      projects,
      left,
      failed,
    };
  };
  const isLatest = () => true;
  return treeOf(await readFigures(backend, listed, storedPath, { isLatest, show: (read) => show?.(treeOf(read)) }));
}
