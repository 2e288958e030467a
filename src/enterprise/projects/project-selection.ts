import type { ProjectTreeRow } from '../../core/company/project-tree';
import { afterPress, type RowPress, type RowSelection } from '../../ui/rows/row-selection';

export const nothingSelected: RowSelection = { ids: new Set(), focus: null, anchor: null };

/** The stored ids of the selected projects, in the order in which they were picked. */
export function selectedProjects(tree: readonly ProjectTreeRow[], { ids }: RowSelection): string[] {
  const projects = new Set(tree.map(({ projectId }) => projectId));
  return [...ids].filter((id) => projects.has(id));
}

/** The selection after a press on a row: an EPS node is selected alone, projects also together. */
export function afterRowPress(
  before: RowSelection,
  tree: readonly ProjectTreeRow[],
  { rowId, projectId }: ProjectTreeRow,
  press: Pick<RowPress, 'range' | 'add'>,
): RowSelection {
  if (projectId === undefined) return { ids: new Set([rowId]), focus: rowId, anchor: null };
  const ids = selectedProjects(tree, before);
  // A range begins at the project that was picked last and still is selected.
  const anchor = ids.find((id) => id === before.anchor) ?? ids.at(-1) ?? null;
  const places = new Map(tree.map((row, place) => [row.rowId, place]));
  const rows = {
    count: tree.length,
    idAt: (place: number) => tree[place].projectId,
    placeOf: (id: string) => places.get(id),
  };
  const after = afterPress({ ids: new Set(ids), focus: null, anchor }, rows, projectId, { ...press, menu: false });
  return { ...after, focus: projectId };
}
