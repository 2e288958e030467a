import { sameJson } from '../../basics/unchanged';
import {
  type EpsPath,
  epsIds,
  epsPathKey,
  epsPathOf,
  epsPathStartsWith,
  movedEpsList,
  movedEpsPath,
} from '../../core/company/eps-path';
import { readStored, writeStored } from '../../platform/local-storage';
import { writeEpsList } from '../../state/company-settings';
import { configStore } from '../../state/config-store';
import { loadEpsTree } from './load-eps-tree';
import { updateStoredProjects } from './update-stored-projects';

/**
 * The last move that has begun and not ended. When one stops halfway, or its page is closed, two nodes are left that were
 * one: these two may be joined, by the same move or the way back.
 */
const unfinishedKey = 'vantrel.epsmove.v1';

/**
 * Moves or renames a node of the enterprise structure with all that is filed there: another path takes the place of its
 * own in every stored project and in the list. It never joins two nodes. When it stops halfway, the message says which
 * projects have moved, and doing the same again moves the others.
 */
export async function moveEpsPath(
  from: EpsPath,
  to: EpsPath,
  onProgress: (share: number) => void = () => {},
): Promise<void> {
  const { backend } = configStore.getState();
  const { entries, projects } = await loadEpsTree();
  const [oldKey, newKey] = [from, to].map(epsPathKey);
  if (newKey !== oldKey) {
    if (epsPathStartsWith(to, from)) throw new Error('An EPS node cannot move under itself.');
    const move = [backend.place, ...[oldKey, newKey].sort()];
    if (entries.some(({ key }) => key === newKey) && !sameJson(readStored(unfinishedKey, null), move)) {
      throw new Error(`EPS ID ${epsIds(to).at(-1)} is already used here.`);
    }
    writeStored(unfinishedKey, move);
  }

  const newPath = (path: EpsPath) => movedEpsPath(path, from, to);
  const filedThere = projects.filter(({ path }) => path && !sameJson(path, newPath(path)));
  await updateStoredProjects(
    filedThere.map(({ id }) => id),
    { change: (schedule) => ({ eps: newPath(epsPathOf(schedule)) }), onProgress, backend },
  );
  await writeEpsList((list) => movedEpsList(list, from, to), backend);
  // What could not be read has stayed, and may follow later.
  if (newKey !== oldKey && projects.every(({ path }) => path)) writeStored(unfinishedKey, null);
}
