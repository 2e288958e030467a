import { inBatches, type Steps, stages } from '../../basics/steps';
import type { XerRow, XerTables } from '../../core/schedule/schedule';
import { rowsOf } from '../../core/schedule/xer-source';
import { decodeWindows1252, encodeWindows1252 } from '../windows-1252';
import { numberFieldsOf, setDecimalMark } from './decimal-marks';
import { formatXerDate } from './rows';
import { doubledQuotes, headerTable } from './tables';

/** The text of an XER file made today, handed on part by part. Tables without rows are left out. */
export function* writeXerText(tables: XerTables, onPart: (text: string) => void): Steps {
  const writeLines = (lines: string[]) => onPart(`${lines.join('\r\n')}\r\n`);
  const filled = Object.entries(tables).filter(([name, rows]) => rows.length > 0 && name !== headerTable);
  const writing = stages(filled.map(([, rows]) => rows.length * Object.keys(rows[0]).length));
  const [header] = rowsOf(tables, headerTable);
  const hasCommas = header?.decimal_mark === ',';
  writeLines([xerHeader(formatXerDate(Date.now()), 'Vantrel', header?.currency)]);
  for (const [index, [name, rows]] of filled.entries()) {
    yield* writing[index](writeTable(name, rows, hasCommas, writeLines));
  }
  writeLines(['%E']);
}

function* writeTable(
  name: string,
  rows: readonly XerRow[],
  hasCommas: boolean,
  writeLines: (lines: string[]) => void,
): Steps {
  const [gathering, writing] = stages([1, 5]);
  const fields: string[] = [];
  yield* gathering(inBatches(rows, (batch) => addFields(fields, batch)));
  writeLines(headLines(name, fields));
  const numberFields = numberFieldsOf(fields);
  const withCommas = (row: XerRow) => {
    const copy = { ...row };
    setDecimalMark(copy, numberFields, ',');
    return copy;
  };
  yield* writing(inBatches(rows, (batch) => writeLines(rowLines(fields, hasCommas ? batch.map(withCommas) : batch))));
}

/** The first line of a file. */
export function xerHeader(date: string, author: string, currency = 'USD'): string {
  const origin = ['admin', author, 'dbxDatabaseNoName', 'Project Management'];
  return ['ERMHDR', '21.12', date.slice(0, 10), 'Project', ...origin, currency].join('\t');
}

/** Adds the lines of a table whose fields include all that its rows have. */
export function addXerTable(lines: string[], name: string, fields: readonly string[], rows: readonly XerRow[]): void {
  for (const line of [...headLines(name, fields), ...rowLines(fields, rows)]) lines.push(line);
}

function headLines(name: string, fields: readonly string[]): string[] {
  return [cleanLine(['%T', name]), cleanLine(['%F', ...fields])];
}

function rowLines(fields: readonly string[], rows: readonly XerRow[]): string[] {
  const places = new Map(fields.map((field, place) => [field, place]));
  // One look at a whole line is many times faster than one at each of its values.
  const soundLine = new RegExp(`^%R(?:\\t[^\\0-\\x1f]*){${fields.length}}$`);
  const cells = ['%R', ...fields];
  return rows.map((row) => {
    cells.fill('', 1);
    let usualPlace = 0;
    for (const field in row) {
      const place = fields[usualPlace] === field ? usualPlace : places.get(field)!;
      cells[place + 1] = row[field];
      usualPlace++;
    }
    const line = cells.join('\t');
    return doubledQuotes(soundLine.test(line) ? line : cleanLine(cells));
  });
}

function cleanLine(cells: readonly string[]): string {
  return cells.map(cleanText).join('\t');
}

/** Control characters become blanks. DEL stays: it is how P6 itself writes the line breaks within a value. */
const cleanText = (text: string) => text.replace(/[^ -\uffff]+/g, ' ');

/** A text as the file of it is read. */
export function textInFile(text: string): string {
  return isPlain.test(text) ? text : decodeWindows1252(encodeWindows1252(cleanText(text)).bytes);
}

const isPlain = /^[ -~]*$/;

/** Adds the fields that some rows have besides, in the order in which they first appear. */
function addFields(fields: string[], rows: readonly XerRow[]): void {
  for (const row of rows) {
    let usualPlace = 0;
    for (const field in row) if (fields[usualPlace++] !== field && !fields.includes(field)) fields.push(field);
  }
}
