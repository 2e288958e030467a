import { datesOfTable } from '../../basics/dates';
import type { TitledColumn } from './sheet-titles';
import type { SheetValue } from './sheet-values';

/**
 * What makes the cells of a table readable by themselves. Its titles may name their units, it may come from a country that
 * writes "7,5", and what 04/05/2026 means is told by its other dates.
 */
export function plainWriting(
  rows: readonly (readonly SheetValue[])[],
  columns: readonly (TitledColumn | undefined)[],
  hasDecimalCommas = false,
): (cell: SheetValue, place: number) => SheetValue {
  const plainDate = datesOfTable(datesIn(rows, columns));
  const plainNumber = (text: string) =>
    hasDecimalCommas && (text.includes(',') || pointedThousands.test(text))
      ? text.replaceAll('.', '').replace(',', '.')
      : text;
  return (cell, place) => {
    const { column, unit = '' } = columns[place] ?? {};
    switch (column?.type) {
      case 'date':
        return typeof cell === 'string' ? plainDate(cell) : cell;
      case 'duration':
      case 'number':
      case 'percent':
        return withUnit(typeof cell === 'string' ? plainNumber(cell) : cell, unit);
      default:
        return cell;
    }
  };
}

/** Where commas are decimal points, "12.500" is no twelve and a half. */
const pointedThousands = /^\s*[+-]?\d{1,3}(?:\.\d{3})+\s*$/;

/** A cell in the unit of its column, unless it names one itself. */
function withUnit(cell: SheetValue, unit: string): SheetValue {
  return unit !== '' && /\d\s*$/.test(String(cell)) ? `${cell}${unit}` : cell;
}

function* datesIn(
  rows: readonly (readonly SheetValue[])[],
  columns: readonly (TitledColumn | undefined)[],
): Iterable<string> {
  const places = columns.flatMap((named, place) => (named?.column.type === 'date' ? place : []));
  for (const row of rows) {
    for (const place of places) {
      const cell = row[place];
      if (typeof cell === 'string') yield cell;
    }
  }
}
