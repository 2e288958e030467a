import { parseDateText } from '../../basics/dates';
import { roundTo } from '../../basics/numbers';
import type { Steps } from '../../basics/steps';
import { dayMs } from '../../basics/time';
import type { SheetValue } from '../../core/fields/sheet-values';
import { TextCollector, type Workbook, type WorkbookSheet } from './read-workbook';
import { type Attributes, readPartInSteps } from './workbook-parts';

/** Excel has no more. Without an end, a file that was made to do harm would fill the memory. */
const lastRow = 1_048_576;
const lastColumn = 16_384;

/** The cells of a sheet from its first column on, for each row that holds any; absent where there is nothing. */
export function* readSheetInSteps(workbook: Workbook, { path }: WorkbookSheet): Steps<SheetValue[][]> {
  const rows = new Map<number, SheetValue[]>();
  const merged: string[] = [];
  const text = new TextCollector();
  let row = 0;
  let column = 0;
  let cell: Attributes = {};
  let isFormula = false;
  yield* readPartInSteps(workbook.parts, path, {
    open(name, attributes) {
      if (name === 'row') {
        row = Number(attributes.r ?? row + 1);
        column = 0;
      } else if (name === 'c') {
        cell = attributes;
        column = cell.r ? columnOf(cell.r) : column + 1;
        if (row > lastRow || column > lastColumn) throw new Error('No sheet is so large.');
        isFormula = false;
      } else if (name === 'f') {
        isFormula = true;
      } else if (name === 'mergeCell' && attributes.ref) {
        merged.push(attributes.ref);
      }
      text.open(name);
    },
    text: (more) => text.add(more),
    close(name) {
      text.close(name);
      if (name !== 'c') return;
      const value = cellValue(workbook, cell, text.take(), isFormula);
      if (value === null) return;
      const cells = rows.get(row) ?? [];
      cells[column - 1] = value;
      rows.set(row, cells);
    },
  });
  for (const area of merged) {
    spread(rows, area);
    yield 1;
  }
  return [...rows.values()];
}

/** The number, from 1, of the column in a reference such as "AB12". */
function columnOf(reference: string): number {
  let column = 0;
  for (const letter of reference.toUpperCase()) {
    const place = letter.charCodeAt(0) - 64;
    if (place < 1 || place > 26) break;
    column = column * 26 + place;
  }
  return column;
}

function cellValue(
  workbook: Workbook,
  { t: type, s: style }: Attributes,
  text: string | null,
  isFormula: boolean,
): SheetValue {
  // Programs that write formulas without working them out leave that to Excel.
  if (!text && type !== 'str') return isFormula ? '#NOT CALCULATED!' : null;
  if (text === null) return null;
  switch (type) {
    case 's':
      return workbook.texts[Number(text)] ?? null;
    case 'str':
    case 'inlineStr':
    case 'e':
      return text;
    case 'b':
      return text === '1';
    case 'd': {
      const time = parseDateText(text);
      return time === null ? text : new Date(time);
    }
  }
  const number = Number(text);
  const numberStyle = workbook.numberStyles[Number(style)];
  // Of a single percent and of all, only the style tells which is meant.
  if (numberStyle === 'percent') return `${roundTo(number * 100, 10)}%`;
  if (numberStyle === 'date') return dateOf(number, workbook);
  return numberStyle ? `${number}${numberStyle}` : number;
}

const lastDay = 2_958_465;

/** Days are counted from the end of 1899, or else from the beginning of 1904. */
function dateOf(days: number, { countsFrom1904 }: Workbook): Date | number {
  if (!(days >= 0 && days <= lastDay)) return days;
  return new Date(Math.round((days - 25_569 + (countsFrom1904 ? 1462 : 0)) * dayMs));
}

/** What stands in a merged area such as "A2:A5" counts for each of its rows. */
function spread(rows: ReadonlyMap<number, SheetValue[]>, area: string): void {
  const [first, last = first] = area.split(':');
  const rowOf = (reference: string) => Number(reference.replace(/\D/g, ''));
  const place = columnOf(first) - 1;
  const value = rows.get(rowOf(first))?.[place];
  for (let row = rowOf(first) + 1; row <= Math.min(rowOf(last), lastRow); row++) {
    const cells = rows.get(row);
    if (cells) cells[place] = value;
  }
}
