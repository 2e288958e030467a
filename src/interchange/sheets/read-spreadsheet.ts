import { type Steps, stages } from '../../basics/steps';
import { onOneLine } from '../../basics/texts';
import { activityColumnCatalogue } from '../../core/fields/catalogue';
import { columnHead } from '../../core/fields/column';
import { isTitleOfP6 } from '../../core/fields/sheet-titles';
import type { SheetValue } from '../../core/fields/sheet-values';
import { titlesInHours } from '../csv';
import { readSheetInSteps } from './read-sheet';
import { readTextTableInSteps } from './read-text-table';
import { notWorkbook, readWorkbookInSteps, type WorkbookSheet } from './read-workbook';
import { ownCreator } from './workbook-frame';

/** The rows of a spreadsheet under the titles of its columns. */
export interface SpreadsheetTable {
  header: string[];
  /** As the file holds them; null where there is nothing under a title. */
  rows: SheetValue[][];
  /** Its texts write 7.5 as "7,5". */
  hasDecimalCommas: boolean;
}

/** Reads a workbook, or a text in columns. Throws a sentence for the planner when the file holds no table. */
export function* readSpreadsheetInSteps(name: string, bytes: Uint8Array): Steps<SpreadsheetTable> {
  if (bytes.length === 0) throw new Error('The file is empty.');
  const start = String.fromCharCode(...bytes.subarray(0, 4));
  if (start === 'PK\x03\x04') return { ...(yield* readWorkbookTable(bytes)), hasDecimalCommas: false };
  if (start === '\xd0\xcf\x11\xe0') throw new Error(oldFormat(bytes));
  if (!/\.(csv|txt)$/i.test(name)) throw new Error(notWorkbook);
  const { rows, hasDecimalCommas } = yield* readTextTableInSteps(bytes);
  return { ...underTitles(rows), hasDecimalCommas };
}

/** A workbook with a password is kept in the form of the workbooks before 2007. */
function oldFormat(bytes: Uint8Array): string {
  return new TextDecoder('utf-16le').decode(bytes).includes('EncryptedPackage')
    ? 'It is protected by a password. Save it without one in Excel.'
    : 'It is a workbook of an old Excel (.xls). Save it as an Excel workbook (.xlsx).';
}

type Table = Pick<SpreadsheetTable, 'header' | 'rows'>;

/** The first sheet with Activity IDs, where those that are named after activities come first. */
function* readWorkbookTable(bytes: Uint8Array): Steps<Table> {
  const [opening, reading] = stages([1, 3]);
  const workbook = yield* opening(readWorkbookInSteps(bytes));
  const isNamed = ({ name }: WorkbookSheet) => /task|activit/i.test(name);
  const [named, others] = [workbook.sheets.filter(isNamed), workbook.sheets.filter((sheet) => !isNamed(sheet))];
  const isOurs = workbook.creator.trim() === ownCreator;
  let first: Table | null = null;
  for (const sheet of [...named, ...others]) {
    const rows = yield* reading(readSheetInSteps(workbook, sheet));
    if (rows.some(hasIdTitle)) return underTitles(rows, isOurs);
    if (rows.length > 0) first ??= underTitles(rows, isOurs);
  }
  if (!first) throw new Error('The workbook is empty.');
  return first;
}

function hasIdTitle(row: readonly SheetValue[] = []): boolean {
  return row.some((cell) => typeof cell === 'string' && /^\s*(activity\s+id|task_code|code)\s*$/i.test(cell));
}

/** What only we call a column. */
const ownTitles = new Set([
  'code',
  ...titlesInHours,
  ...activityColumnCatalogue.flatMap((column) => (column.reading ? columnHead(column) : [])),
]);

/** In a table of ours, a label that P6 has for something else is not meant so. */
function withOwnTitle(title: string): string {
  return activityColumnCatalogue.find((column) => isTitleOfP6(column, title))?.ownTitle ?? title;
}

/** The table under the row that names the Activity IDs, else under the first one. */
function underTitles(rows: readonly SheetValue[][], isOurs = false): Table {
  let place = Math.max(rows.findIndex(hasIdTitle), 0);
  // P6 writes the names of its fields above the titles, and a title can be merged over two rows.
  while (hasIdTitle(rows[place + 1])) place++;
  // A row can have gaps, which `map` would leave, and long titles are often broken by hand.
  const header = Array.from(rows[place] ?? [], (title) => {
    const text = onOneLine(String(title ?? '')).trim();
    return text.toLowerCase() === 'task_code' ? 'Activity ID' : text;
  });
  const body = rows.slice(place + 1);
  for (const row of body) {
    header.forEach((title, column) => {
      if (title !== '') row[column] ??= null;
    });
  }
  const isOwnTable = isOurs || header.some((title) => ownTitles.has(title));
  return { header: isOwnTable ? header.map(withOwnTitle) : header, rows: body };
}
