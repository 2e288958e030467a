import { sum } from '../../basics/numbers';
import { type EpsNode, type EpsPath, epsNodeText, epsPathKey } from './eps-path';
import { type EpsProject, type EpsTreeRow, epsTree } from './eps-tree';

export interface ProjectTreeRow extends Omit<EpsTreeRow, 'kind'> {
  /** The one row "apart" stands over the projects of which it is not known where they are filed. */
  kind: EpsTreeRow['kind'] | 'apart';
  /** Tells it from all other rows: the stored id in project rows. */
  rowId: string;
  /** The way to the node, or to the one that holds the project. */
  path: EpsPath;
  /** Those of all projects at or below the row. */
  activities: number;
}

type Project = EpsProject & { activities: number };

/**
 * Stored projects under their nodes, with the nodes of the company's own list, which may hold none. Those without a path
 * stand apart at the end, where they move no other row when it becomes known.
 */
export function projectTree(projects: readonly Project[], epsList: readonly EpsPath[]): ProjectTreeRow[] {
  const apart = projects.filter(({ eps }) => !eps);
  const filed = filedRows(
    projects.filter(({ eps }) => eps),
    epsList,
  );
  if (apart.length === 0) return filed;
  const heading = { rowId: 'apart', key: '', id: '', name: '', depth: 0, projectIds: [], path: [], activities: 0 };
  const below = filedRows(apart, []).map((row) => ({ ...row, depth: 1 }));
  return [...filed, { ...heading, kind: 'apart' }, ...below];
}

function filedRows(projects: readonly Project[], epsList: readonly EpsPath[]): ProjectTreeRow[] {
  const activities = new Map(projects.map((project) => [project.id, project.activities]));
  const listed = epsList.map((eps, place) => ({ id: `__eps${place}`, code: '', name: '', eps }));
  const path: EpsNode[] = [];
  const rows: ProjectTreeRow[] = [];
  for (const row of epsTree([...projects, ...listed])) {
    const { kind, key, id, name, depth, projectId } = row;
    const projectIds = row.projectIds.filter((one) => activities.has(one));
    if (kind === 'project' && projectIds.length === 0) continue;
    path.length = depth;
    if (kind === 'eps') path.push(epsNodeText(id, name));
    rows.push({
      ...row,
      projectIds,
      // An EPS ID may hold a slash, so that two nodes of different levels have one key.
      rowId: projectId ?? `eps ${depth} ${key}`,
      path: [...path],
      activities: sum(projectIds.map((one) => activities.get(one)!)),
    });
  }
  return rows;
}

/** Whether a node stands at the end of a path already, in whatever case its ID is written. */
export function hasEpsNode(tree: readonly ProjectTreeRow[], path: EpsPath): boolean {
  const key = epsPathKey(path).toLowerCase();
  return tree.some(
    (row) => row.kind === 'eps' && row.path.length === path.length && epsPathKey(row.path).toLowerCase() === key,
  );
}

/** The rows that do not lie inside a collapsed node. */
export function openRows(tree: readonly ProjectTreeRow[], collapsed: ReadonlySet<string>): ProjectTreeRow[] {
  let hiddenBelow = Number.POSITIVE_INFINITY;
  return tree.filter(({ rowId, depth }) => {
    if (depth > hiddenBelow) return false;
    hiddenBelow = collapsed.has(rowId) ? depth : Number.POSITIVE_INFINITY;
    return true;
  });
}
