import { groupedBy } from '../../basics/grouping';
import type { ColumnDef } from '../fields/column';
import type { LayoutColumn } from './layout';

/** The columns that can still be chosen and whose label holds a text, by group, all in the order of the catalogue. */
export function availableColumns(
  catalogue: readonly ColumnDef[],
  chosen: readonly string[],
  search: string,
): [group: string, columns: ColumnDef[]][] {
  const taken = new Set(chosen);
  const wanted = search.toLowerCase();
  const isOffered = ({ id, label }: ColumnDef) => !taken.has(id) && label.toLowerCase().includes(wanted);
  // Grouped first, so that a group keeps its place when its first column is chosen.
  return [...groupedBy(catalogue, ({ group }) => group)].flatMap(([group, columns]) => {
    const offered = columns.filter(isOffered);
    return offered.length > 0 ? [[group, offered]] : [];
  });
}

/** The columns of a layout for some ids; those that it already has keep their width and title. */
export function chosenColumns(ids: readonly string[], present: readonly LayoutColumn[]): LayoutColumn[] {
  const byId = new Map(present.map((column) => [column.id, column]));
  return ids.map((id) => byId.get(id) ?? { id });
}
