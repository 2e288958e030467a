import { textOf } from '../../basics/keyed-texts';
import { inBatches, type Steps, stages } from '../../basics/steps';
import type { XerRow, XerTables } from '../../core/schedule/schedule';
import { decodeWindows1252, encodeWindows1252 } from '../windows-1252';
import { numberFieldsOf, setDecimalMark } from './decimal-marks';
import { formatXerDate, rowsOf } from './rows';
import { doubledQuotes, headerTable } from './tables';

/** The text of an XER file made today, handed on part by part. Tables without rows are left out. */
export function* writeXerText(tables: XerTables, onPart: (text: string) => void): Steps {
  const filled = Object.entries(tables).filter(([name, rows]) => rows.length > 0 && name !== headerTable);
  const writing = stages(filled.map(([, rows]) => rows.length * Object.keys(rows[0]).length));
  const [header] = rowsOf(tables, headerTable);
  const hasCommas = header?.decimal_mark === ',';
  onPart(xerHeader(formatXerDate(Date.now()), 'Vantrel', header?.currency));
  for (const [index, [name, rows]] of filled.entries()) {
    yield* writing[index](writeTable(name, rows, hasCommas, onPart));
  }
  onPart('%E\r\n');
}

function* writeTable(name: string, rows: readonly XerRow[], hasCommas: boolean, onPart: (text: string) => void): Steps {
  const [gathering, writing] = stages([1, 5]);
  const fields: string[] = [];
  yield* gathering(inBatches(rows, (batch) => addFields(fields, batch)));
  onPart(headLines(name, fields));
  const numberFields = numberFieldsOf(fields);
  const withCommas = (row: XerRow) => {
    const copy = { ...row };
    setDecimalMark(copy, numberFields, ',');
    return copy;
  };
  yield* writing(inBatches(rows, (batch) => onPart(rowLines(fields, hasCommas ? batch.map(withCommas) : batch))));
}

/** The first line of a file. */
export function xerHeader(date: string, author: string, currency = 'USD'): string {
  const origin = ['admin', author, 'dbxDatabaseNoName', 'Project Management'];
  return `${['ERMHDR', '21.12', date.slice(0, 10), 'Project', ...origin, currency].join('\t')}\r\n`;
}

/** A table whose fields include all that its rows have. */
export function xerTable(name: string, fields: readonly string[], rows: readonly XerRow[]): string {
  return headLines(name, fields) + rowLines(fields, rows);
}

function headLines(name: string, fields: readonly string[]): string {
  return `${cleanLine(['%T', name])}\r\n${cleanLine(['%F', ...fields])}\r\n`;
}

/** Texts are strung together one by one, as the engine joins lists of them several times slower. */
function rowLines(fields: readonly string[], rows: readonly XerRow[]): string {
  // One look at a whole line is many times faster than one at each of its values.
  const soundLine = new RegExp(`^%R(?:\\t[^\\0-\\x1f]*){${fields.length}}$`);
  let lines = '';
  for (const row of rows) {
    let line = '%R';
    let place = 0;
    for (const field in row) {
      for (; place < fields.length && fields[place] !== field; place++) line += '\t';
      line += `\t${row[field]}`;
      place++;
    }
    for (; place < fields.length; place++) line += '\t';
    // A row whose fields stand in another order has got too many tabs.
    if (!soundLine.test(line)) line = cleanLine(['%R', ...fields.map((field) => textOf(row, field))]);
    lines += `${line}\r\n`;
  }
  return doubledQuotes(lines);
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
