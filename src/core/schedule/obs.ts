import { groupedBy } from '../../basics/grouping';
import { remembered } from '../../basics/remembered';
import { compareText } from '../../basics/texts';
import { makeTree, treePaths, treeRows } from '../../basics/tree';
import { byId, wbsTree } from './lookups';
import type { ObsNode, Schedule, WbsNode } from './schedule';

/** The organisation as a tree, each level by name. */
export const organisationOf = remembered((obs: readonly ObsNode[]) =>
  makeTree(obs, (a, b) => compareText(a.name, b.name)),
);

export interface ObsTreeRow {
  node: ObsNode;
  depth: number;
}

/** The organisation as an indented list, each level by name. */
export function obsTree({ obs = [] }: { obs?: readonly ObsNode[] }): ObsTreeRow[] {
  return treeRows(organisationOf(obs));
}

/** The names from the top of the organisation down to a node, joined by " / ". */
export function obsPath({ obs }: Pick<Schedule, 'obs'>, id: string | null | undefined): string {
  return (obs && id && obsPaths(obs).get(id)) || '';
}

const obsPaths = remembered((obs: readonly ObsNode[]) => treePaths(organisationOf(obs), ({ name }) => name, ' / '));

export function obsName({ obs }: Schedule, id: string | null): string {
  return (obs && id && byId(obs).get(id)?.name) || '';
}

const none: readonly WbsNode[] = [];

const wbsByObs = remembered((wbs: readonly WbsNode[]) =>
  groupedBy(
    treeRows(wbsTree(wbs)).map(({ node }) => node),
    ({ obsId }) => obsId,
  ),
);

/** The WBS elements that name an organisation node themselves, in the order of the WBS. */
export function wbsOfObs(wbs: readonly WbsNode[], id: string): readonly WbsNode[] {
  return wbsByObs(wbs).get(id) ?? none;
}

/** For each WBS node the organisation node that it or the nearest node above it names. */
const obsOfWbs = remembered((wbs: readonly WbsNode[]): ReadonlyMap<string, string | null> => {
  const { topDown, parentOf } = wbsTree(wbs);
  const found = new Map<string, string | null>();
  for (const { id, obsId } of topDown) found.set(id, obsId || (found.get(parentOf.get(id)?.id ?? '') ?? null));
  return found;
});

/** The organisation node that answers for a WBS node; null when nobody does. */
export function responsibleObs({ wbs, obsId }: Schedule, wbsId: string | null): string | null {
  return (wbsId !== null && obsOfWbs(wbs).get(wbsId)) || obsId || null;
}
