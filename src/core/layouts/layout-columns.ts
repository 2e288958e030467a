import { type ColumnDef, columnHead, hasId } from '../fields/column';
import type { SortKey } from './activity-order';
import { type LayoutColumn, narrowestColumn } from './layout';

/** A column as a layout shows it. */
export interface ShownColumn extends ColumnDef {
  title: string;
  /** What the layout says; columns without it are as wide as their texts need. */
  ownWidth: number | undefined;
}

/**
 * The columns of a layout that a project has, with the layout's titles and the widths that they usually have. A layout may
 * know one by several names, of which other projects need the others: it is shown once, by its name of today if it can.
 */
export function shownColumns(columns: readonly LayoutColumn[], known: ReadonlyMap<string, ColumnDef>): ShownColumn[] {
  const shown = new Set(columns.map(({ id }) => id));
  return columns.flatMap(({ id, width, title }) => {
    const column = known.get(id);
    if (!column) return [];
    const idToday = column.ids?.[0] ?? id;
    if (id !== idToday && shown.has(idToday)) return [];
    shown.add(idToday);
    const figures = column.type === 'percent' && ({ align: 'right' } as const);
    return {
      ...figures,
      ...column,
      ownWidth: width,
      title: title || columnHead(column),
    };
  });
}

export function totalWidth(columns: readonly { width: number }[]): number {
  return columns.reduce((sum, { width }) => sum + width, 0);
}

/** The sort by one column alone, the other way round when it was the first key already. */
export function sortedBy([first]: readonly SortKey[], column: ColumnDef): SortKey[] {
  return [{ field: column.id, desc: first !== undefined && hasId(column, first.field) && !first.desc }];
}

/** The sort with a column as a further key; one that is a key already is turned round in its place. */
export function alsoSortedBy(sort: readonly SortKey[], column: ColumnDef): SortKey[] {
  const isOwn = ({ field }: SortKey) => hasId(column, field);
  if (!sort.some(isOwn)) return [...sort, { field: column.id, desc: false }];
  return sort.map((key) => (isOwn(key) ? { ...key, desc: !key.desc } : key));
}

/** The columns with one of them moved to stand before another, or last. */
export function withColumnMoved(columns: LayoutColumn[], id: string, before: string | null): LayoutColumn[] {
  if (id === before) return columns;
  const others = columns.filter((column) => column.id !== id);
  const place = others.findIndex((column) => column.id === before);
  return others.toSpliced(place < 0 ? others.length : place, 0, ...columns.filter((column) => column.id === id));
}

export function withColumnWidth(columns: readonly LayoutColumn[], id: string, width: number): LayoutColumn[] {
  const held = Math.max(narrowestColumn, Math.round(width));
  return columns.map((column) => (column.id === id ? { ...column, width: held } : column));
}

/** An empty title, or the column's own, takes the custom title away. */
export function withColumnTitle(columns: readonly LayoutColumn[], renamed: ColumnDef, typed: string): LayoutColumn[] {
  const title = typed.trim();
  return columns.map((column) => {
    if (column.id !== renamed.id) return column;
    const { title: _old, ...untitled } = column;
    return title === '' || title === columnHead(renamed) ? untitled : { ...untitled, title };
  });
}
