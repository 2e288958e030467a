import { compareNatural } from '../../basics/texts';
import { makeTree, treeRows } from '../../basics/tree';
import { type EpsNode, type EpsPath, epsPathKey, epsPathStartsWith } from './eps-path';
import { parseIdName } from './eps-tree';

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
  const nodes = new Map<string, { id: string; parentId: string | null; entry: EpsEntry }>();
  const take = (path: EpsPath, count: number) => {
    let parentId: string | null = null;
    for (const [depth, text] of path.entries()) {
      const { id, name } = parseIdName(text);
      const key: string = parentId === null ? id : `${parentId}/${id}`;
      const entry = nodes.get(key)?.entry ?? { key, path: path.slice(0, depth + 1), depth, id, name, projects: 0 };
      entry.projects += count;
      nodes.set(key, { id: key, parentId, entry });
      parentId = key;
    }
  };
  for (const path of projects) take(path, 1);
  for (const path of list) take(path, 0);
  // Numbers by value: EPS2 comes before EPS10.
  const tree = makeTree([...nodes.values()], (a, b) => compareNatural(a.entry.id, b.entry.id));
  return treeRows(tree).map(({ node }) => node.entry);
}

/** The node that stands before another one under the same parent. */
export function previousSibling(entries: readonly EpsEntry[], { key, depth }: EpsEntry): EpsEntry | undefined {
  const before = entries.slice(
    0,
    entries.findIndex((entry) => entry.key === key),
  );
  const nearest = before.findLast((entry) => entry.depth <= depth);
  return nearest?.depth === depth ? nearest : undefined;
}

/** The paths of a copy of a node, and of all below it, under another node. */
export function copiedEpsPaths(entries: readonly EpsEntry[], from: EpsPath, target: EpsPath): EpsNode[][] {
  const copied = entries.find(({ key }) => key === epsPathKey(from));
  if (!copied) return [];
  const top = `${copied.id}-1 | ${copied.name}`;
  return entries
    .filter(({ path }) => epsPathStartsWith(path, from))
    .map(({ path }) => [...target, top, ...path.slice(from.length)]);
}
