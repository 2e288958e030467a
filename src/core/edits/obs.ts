import { makeId } from '../../basics/ids';
import { subtreeIds } from '../../basics/tree';
import { sameItems, withFields, withList } from '../../basics/unchanged';
import { obsTree, organisationOf } from '../schedule/obs';
import type { ObsNode, Schedule } from '../schedule/schedule';

/** A new element of the organisation below another one, or with null at the top. */
export function newObs(parentId: string | null, name = 'New OBS'): ObsNode {
  return { id: makeId('obs'), parentId, name };
}

/**
 * The schedule with an element below another one, or with null at the top. It stays as it is when there is no such
 * place: an element cannot lie below itself.
 */
export function moveObs(schedule: Schedule, id: string, parentId: string | null): Schedule {
  const { obs = [] } = schedule;
  const tree = organisationOf(obs);
  const isPlace = parentId === null || (tree.byId.has(parentId) && !subtreeIds(tree, id).has(parentId));
  if (!tree.byId.has(id) || !isPlace) return schedule;
  // The others are written as they are shown: a loop that came from a file would otherwise swallow the element.
  const placed = obs.map((node) =>
    withFields(node, { parentId: node.id === id ? parentId : (tree.parentOf.get(node.id)?.id ?? null) }),
  );
  return sameItems(obs, placed) === obs ? schedule : { ...schedule, obs: placed };
}

/** Where an element goes when it is moved out by one level; undefined when it is at the top. */
export function outdentedObs(obs: readonly ObsNode[], id: string): { parentId: string | null } | undefined {
  const { parentOf } = organisationOf(obs);
  const parent = parentOf.get(id);
  return parent ? { parentId: parentOf.get(parent.id)?.id ?? null } : undefined;
}

/** Where an element goes when it is moved in: below the nearest one above it in the list that is as deep as itself. */
export function indentedObs(obs: readonly ObsNode[], id: string): { parentId: string } | undefined {
  const rows = obsTree({ obs });
  const place = rows.findIndex(({ node }) => node.id === id);
  const above = rows.slice(0, Math.max(place, 0)).findLast(({ depth }) => depth === rows[place].depth);
  return above && { parentId: above.node.id };
}

/**
 * The schedule without an element. What is below it moves up to its parent; what it was responsible for goes to another
 * element, or with null to nobody.
 */
export function mergeObs(schedule: Schedule, id: string, targetId: string | null): Schedule {
  const { obs = [], wbs, obsId } = schedule;
  const { byId, parentOf } = organisationOf(obs);
  if (!byId.has(id)) return schedule;
  const parentId = parentOf.get(id)?.id ?? null;
  const left = obs
    .filter((node) => node.id !== id)
    .map((node) => (node.parentId === id ? { ...node, parentId } : node));
  const handedOver = wbs.map((element) => (element.obsId === id ? { ...element, obsId: targetId } : element));
  return withList({ ...schedule, obs: left, ...(obsId === id && { obsId: targetId }) }, 'wbs', handedOver);
}

/** Makes an element responsible for the project as a whole; with null, nobody is. */
export function setProjectObs(schedule: Schedule, obsId: string | null): Schedule {
  return withFields(schedule, { obsId });
}
