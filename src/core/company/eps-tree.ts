import { entryOf } from '../../basics/grouping';
import { compareNatural, compareText } from '../../basics/texts';

/** A stored project with its place in the enterprise structure. */
export interface EpsProject {
  id: string;
  code: string;
  name: string;
  /** The path from the top; each text is an EPS ID, with a name after "|" where it is not the same. */
  eps?: readonly string[];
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

/** The two parts of a text such as "CIV | Civil works"; a missing name is the id. */
export function parseIdName(text: string): { id: string; name: string } {
  const [id, ...name] = text.split('|');
  return { id: id.trim(), name: name.join('|').trim() || id.trim() };
}

interface EpsNode {
  id: string;
  name: string;
  children: Map<string, EpsNode>;
  projects: EpsProject[];
}

/** The stored projects under their nodes of the enterprise structure, as an indented list. */
export function epsTree(projects: readonly EpsProject[]): EpsTreeRow[] {
  const top = makeNode('');
  for (const project of projects) {
    let node = top;
    for (const segment of project.eps ?? []) {
      if (segment.trim() === '') continue;
      node = entryOf(node.children, parseIdName(segment).id.toLowerCase(), () => makeNode(segment));
    }
    node.projects.push(project);
  }
  return rowsBelow(top, '', 0);
}

function makeNode(text: string): EpsNode {
  return { ...parseIdName(text), children: new Map(), projects: [] };
}

function rowsBelow({ children, projects }: EpsNode, parentKey: string, depth: number): EpsTreeRow[] {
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
