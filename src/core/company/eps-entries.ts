import { entryOf } from '../../basics/grouping';
import { compareNatural } from '../../basics/texts';
import { makeTree, treeRows } from '../../basics/tree';
import { type EpsNode, type EpsPath, epsPathKey, epsPathStartsWith, movedEpsPath, parseIdName } from './eps-path';

/** A node of the enterprise structure. */
export interface EpsEntry {
  key: string;
  path: EpsPath;
  /** 0 at the top. */
  depth: number;
  /** The EPS ID. */
  id: string;
  name: string;
  /** How many projects are filed at or below it. */
  projects: number;
}

/**
 * The nodes through which the paths of projects and those of the list lead, each followed by what is below it. Its name
 * is the first one met. Letter case counts here.
 */
export function epsEntries(projects: readonly EpsPath[], list: readonly EpsPath[]): EpsEntry[] {
  const entries = new Map<string, EpsEntry>();
  const take = (whole: EpsPath, count: number) => {
    for (const [depth, text] of whole.entries()) {
      const path = whole.slice(0, depth + 1);
      const key = epsPathKey(path);
      entryOf(entries, key, () => ({ key, path, depth, ...parseIdName(text), projects: 0 })).projects += count;
    }
  };
  for (const path of projects) take(path, 1);
  for (const path of list) take(path, 0);
  const nodes = [...entries.values()].map((entry) => ({
    id: entry.key,
    parentId: entry.depth === 0 ? null : epsPathKey(entry.path.slice(0, -1)),
    entry,
  }));
  // Numbers by value: EPS2 comes before EPS10.
  const tree = makeTree(nodes, (a, b) => compareNatural(a.entry.id, b.entry.id));
  return treeRows(tree).map(({ node }) => node.entry);
}

/** The node that stands before another one under the same parent. */
export function previousSibling(entries: readonly EpsEntry[], entry: EpsEntry): EpsEntry | undefined {
  const nearest = entries.slice(0, entries.indexOf(entry)).findLast(({ depth }) => depth <= entry.depth);
  return nearest?.depth === entry.depth ? nearest : undefined;
}

/** The paths of a copy of a node, and of all below it, under another node. */
export function copiedEpsPaths(entries: readonly EpsEntry[], copied: EpsEntry, target: EpsPath): EpsNode[][] {
  const to = [...target, `${copied.id}-1 | ${copied.name}`];
  const nodes = entries.filter(({ path }) => epsPathStartsWith(path, copied.path));
  return nodes.map(({ path }) => movedEpsPath(path, copied.path, to));
}
