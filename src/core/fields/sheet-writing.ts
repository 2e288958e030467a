import { fullYear } from '../../basics/dates';
import type { ColumnDef } from './column';
import type { SheetValue } from './sheet-values';

type Row = readonly SheetValue[];
type Columns = readonly (ColumnDef | undefined)[];

const numberDate = /^\s*(\d{1,2})([/.-])(\d{1,2})\2(\d{4}|\d{2})((?: \d{1,2}:\d\d(?::\d\d)?)?)\s*$/;

/**
 * What makes the texts of a table readable that were written in another country: numbers such as "7,5", and dates with
 * the month first. What 04/05/2026 means is told by the other dates of the table, some of which allow only one reading.
 */
export function plainWriting(rows: readonly Row[], columns: Columns, hasDecimalCommas: boolean): (row: Row) => Row {
  const isMonthFirst = hasMonthFirst(rows, columns);
  const plainDate = (_: string, first: string, _sign: string, second: string, year: string, clock: string) => {
    const [month, day] = isMonthFirst ? [first, second] : [second, first];
    return `${fullYear(year)}-${month}-${day}${clock}`;
  };
  const plainCell = (cell: SheetValue, place: number) => {
    if (typeof cell !== 'string') return cell;
    switch (columns[place]?.type) {
      case 'date':
        return isMonthFirst === null ? cell : cell.replace(numberDate, plainDate);
      case 'duration':
      case 'number':
      case 'percent':
        return hasDecimalCommas && (cell.includes(',') || pointedThousands.test(cell))
          ? cell.replaceAll('.', '').replace(',', '.')
          : cell;
      default:
        return cell;
    }
  };
  return hasDecimalCommas || isMonthFirst !== null ? (row) => row.map(plainCell) : (row) => row;
}

/** Where commas are decimal points, "12.500" is no twelve and a half. */
const pointedThousands = /^\s*[+-]?\d{1,3}(?:\.\d{3})+\s*$/;

/** Null when no date tells it. */
function hasMonthFirst(rows: readonly Row[], columns: Columns): boolean | null {
  const places = columns.flatMap((column, place) => (column?.type === 'date' ? place : []));
  for (const row of rows) {
    for (const place of places) {
      const cell = row[place];
      const date = typeof cell === 'string' ? numberDate.exec(cell) : null;
      // No country writes the month first and points behind it.
      if (date && (date[2] === '.' || Number(date[1]) > 12)) return false;
      if (date && Number(date[3]) > 12) return true;
    }
  }
  return null;
}
