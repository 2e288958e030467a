import { entryOf } from '../../basics/grouping';
import { compareNatural, compareText } from '../../basics/texts';
import { type EpsPath, parseIdName } from './eps-path';

/** A stored project with its place in the enterprise structure. */
export interface EpsProject {
  id: string;
  code: string;
  name: string;
  eps?: EpsPath | undefined;
}

export interface EpsTreeRow {
  key: string;
  /** The EPS ID, or the Project ID. */
  id: string;
  name: string;
  depth: number;
  kind: 'eps' | 'project';
  /** The stored id, in project rows. */
  projectId?: string;
  /** The stored ids of every project at or below the row. */
  projectIds: string[];
}

interface Branch {
  id: string;
  name: string;
  children: Map<string, Branch>;
  projects: EpsProject[];
}

/** The stored projects under their nodes of the enterprise structure, as an indented list. */
export function epsTree(projects: readonly EpsProject[]): EpsTreeRow[] {
  const top = makeBranch('');
  for (const project of projects) {
    let branch = top;
    for (const segment of project.eps ?? []) {
      if (segment.trim() === '') continue;
      branch = entryOf(branch.children, parseIdName(segment).id.toLowerCase(), () => makeBranch(segment));
    }
    branch.projects.push(project);
  }
  return rowsBelow(top, '', 0);
}

function makeBranch(text: string): Branch {
  return { ...parseIdName(text), children: new Map(), projects: [] };
}

function rowsBelow({ children, projects }: Branch, parentKey: string, depth: number): EpsTreeRow[] {
  const rows: EpsTreeRow[] = [];
  for (const child of [...children.values()].sort((a, b) => compareText(a.id, b.id))) {
    const key = parentKey === '' ? child.id : `${parentKey}/${child.id}`;
    const below = rowsBelow(child, key, depth + 1);
    const projectIds = below.flatMap(({ projectId }) => projectId ?? []);
    rows.push({ key, id: child.id, name: child.name, depth, kind: 'eps', projectIds }, ...below);
  }
  for (const { id: projectId, code: id, name } of [...projects].sort((a, b) => compareNatural(a.code, b.code))) {
    rows.push({
      key: `${parentKey}#${projectId}`,
      id,
      name,
      depth,
      kind: 'project',
      projectId,
      projectIds: [projectId],
    });
  }
  return rows;
}
