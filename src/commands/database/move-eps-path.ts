import { messageOf } from '../../basics/errors';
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
import type { Schedule } from '../../core/schedule/schedule';
import { writeEpsList } from '../../state/company-settings';
import { configStore } from '../../state/config-store';
import { loadEpsTree } from './load-eps-tree';
import { beginMove, endMove, isUnfinished } from './unfinished-eps-moves';
import { updateStoredProjects } from './update-stored-projects';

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
  const { place } = configStore.getState().backend;
  const move = { place, from, to };
  const { entries, projects } = await loadEpsTree();
  const key = epsPathKey(to);
  if (key !== epsPathKey(from)) {
    if (epsPathStartsWith(to, from)) throw new Error('An EPS node cannot move under itself.');
    if (entries.some((entry) => entry.key === key) && !isUnfinished(move)) {
      throw new Error(`EPS ID ${epsIds(to).at(-1)} is already used here.`);
    }
    beginMove(move);
  }
  const newPath = (path: EpsPath) => {
    const moved = epsPathStartsWith(path, from) ? movedEpsPath(path, from, to) : null;
    return sameJson(moved, path) ? null : moved;
  };
  const change = (schedule: Schedule) => {
    const eps = newPath(epsPathOf(schedule));
    return eps && { eps };
  };
  const idsOf = (filed: typeof projects) => filed.map(({ id }) => id);

  const toMove = projects.filter(({ path }) => path && newPath(path));
  const moved = await updateStoredProjects(idsOf(toMove), { change, onProgress });
  try {
    await writeEpsList((list) => movedEpsList(list, from, to));
  } catch (error) {
    const others = moved.length > 0 ? ` Changed before it: ${moved.join(', ')}.` : '';
    throw new Error(`The list of EPS nodes was not saved: ${messageOf(error)}${others}`, { cause: error });
  }
  // One that can never be read must not hold up the rest.
  const unread = projects.filter(({ path }) => !path);
  await updateStoredProjects(idsOf(unread), { change });
  endMove(move);
}
