import { isCurrency } from '../schedule/typed-text';
import { type ColumnDef, columnHead, hasId, isMoney, namesHad } from './column';
import { isDurationUnit } from './sheet-values';

/** A column that a title from outside names, and the unit of the cells below it: that of "Original Duration(h)" is "h". */
export interface TitledColumn {
  column: ColumnDef;
  /** Empty where the title names none. */
  unit: string;
}

/** The columns that titles from outside name. Of columns with one title, each goes to one of these titles, in the order of both. */
export function columnsByTitles(
  titles: readonly string[],
  columns: readonly ColumnDef[],
): (TitledColumn | undefined)[] {
  const taken = new Set<ColumnDef>();
  const named = (title: string, unit = ''): TitledColumn | undefined => {
    const column = columnByTitle(
      title,
      columns.filter((one) => !taken.has(one)),
    );
    if (!column || isTitleOfP6(column, title) || (unit !== '' && !isUnitOf(column, unit))) return undefined;
    taken.add(column);
    return { column, unit };
  };
  const asWritten = titles.map((title) => named(title));
  // Brackets can also belong to the name of a field, so these go first.
  return titles.map((title, place) => {
    const [name, unit] = partsOfTitle(title);
    return asWritten[place] ?? (unit === '' ? undefined : named(name, unit));
  });
}

/** A title and what stands in brackets behind it. */
function partsOfTitle(title: string): [name: string, unit: string] {
  const [, name = title, unit = ''] = /^(.*\S)\s*\(([^()]+)\)\s*$/.exec(title) ?? [];
  return [name, unit.trim()];
}

/** The unit that a title above a column names, empty for none; null when it is no title of that column. */
export function unitUnder(title: string, column: ColumnDef): string | null {
  const titles = [column.label, column.ownTitle, column.titleInP6];
  if (titles.includes(title)) return '';
  const [name, unit] = partsOfTitle(title);
  return titles.includes(name) && isUnitOf(column, unit) ? unit : null;
}

/** Whether the cells of a column can be counted in what a title has in brackets. */
function isUnitOf(column: ColumnDef, unit: string): boolean {
  if (column.type === 'percent') return unit === '%';
  if (column.type === 'duration' || column.group === 'Units') return isDurationUnit(unit);
  return isMoney(column) && isCurrency(unit);
}

/**
 * The first column with a title: best as written, else in any case; by its label, else by its id, else by a former name or
 * that in P6.
 */
function columnByTitle(title: string, columns: readonly ColumnDef[]): ColumnDef | undefined {
  const wanted = title.trim();
  const inLowerCase = wanted.toLowerCase();
  return (
    columns.find((column) =>
      [column.label, columnHead(column), column.ownTitle].some((name) => name?.trim() === wanted),
    ) ??
    columns.find(({ id }) => id === wanted) ??
    columns.find(({ label, ownTitle }) =>
      [label, ownTitle].some((name) => name?.trim().toLowerCase() === inLowerCase),
    ) ??
    columns.find(({ id }) => id.toLowerCase() === inLowerCase) ??
    columns.find((column) => hasId(column, wanted) || namesHad(column).includes(wanted)) ??
    columns.find(({ titleInP6 }) => titleInP6?.toLowerCase() === inLowerCase)
  );
}

/** Whether a title in a table from outside is that of a column of P6 which says something else. */
export function isTitleOfP6(column: ColumnDef, title = ''): boolean {
  const [name, unit] = partsOfTitle(title.trim());
  const label = unit === '' || isUnitOf(column, unit) ? name : title;
  return column.ownTitle !== undefined && label.toLowerCase() === column.label.toLowerCase();
}

/** The title under which a column is found again: its own, unless another one has the same label. */
export function titleOf(column: ColumnDef, columns: readonly ColumnDef[]): string {
  if (column.ownTitle) return column.ownTitle;
  const found = columnByTitle(column.label, columns);
  return found && hasId(column, found.id) ? columnHead(column) : (column.ids?.[0] ?? column.id);
}
