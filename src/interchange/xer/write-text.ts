import { textOf } from '../../basics/keyed-texts';
import { inBatches, type Steps, stages } from '../../basics/steps';
import type { XerRow, XerTables } from '../../core/schedule/schedule';
import { rowsOf } from '../../core/schedule/xer-source';
import { cleanText } from '../../core/schedule/xer-text';
import { numberFieldsOf, setDecimalMark } from './decimal-marks';
import { formatXerDate } from './rows';
import { doubledQuotes, headerTable } from './tables';

/**
 * The text of an XER file made today, handed on part by part. Tables without rows are left out. The result has the rows in
 * which something may read otherwise once the file is read.
 */
export function* writeXerText(tables: XerTables, onPart: (text: string) => void): Steps<ReadonlySet<XerRow>> {
  const filled = Object.entries(tables).filter(([name, rows]) => rows.length > 0 && name !== headerTable);
  const writing = stages(filled.map(([, rows]) => rows.length * Object.keys(rows[0]).length));
  const [header] = rowsOf(tables, headerTable);
  const hasCommas = header?.decimal_mark === ',';
  const special = new Set<XerRow>();
  onPart(xerHeader(formatXerDate(Date.now()), 'Vantrel', header?.currency));
  for (const [index, [name, rows]] of filled.entries()) {
    const [gathering, writingRows] = stages([1, 5]);
    const fields: string[] = [];
    yield* writing[index](gathering(inBatches(rows, (batch) => addFields(fields, batch))));
    onPart(headLines(name, fields));
    const line = lineWriter(fields, hasCommas, special);
    yield* writing[index](writingRows(inBatches(rows, (batch) => onPart(linesOf(batch, line)))));
  }
  onPart('%E\r\n');
  return special;
}

/** The first line of a file. */
export function xerHeader(date: string, author: string, currency = 'USD'): string {
  const origin = ['admin', author, 'dbxDatabaseNoName', 'Project Management'];
  return `${['ERMHDR', '21.12', date.slice(0, 10), 'Project', ...origin, currency].join('\t')}\r\n`;
}

/** A table whose fields include all that its rows have. */
export function xerTable(name: string, fields: readonly string[], rows: readonly XerRow[]): string {
  return headLines(name, fields) + linesOf(rows, lineWriter(fields));
}

function headLines(name: string, fields: readonly string[]): string {
  return `${cleanLine(['%T', name])}\r\n${cleanLine(['%F', ...fields])}\r\n`;
}

function linesOf(rows: readonly XerRow[], lineOf: (row: XerRow) => string): string {
  let lines = '';
  for (const row of rows) lines += `${lineOf(row)}\r\n`;
  return doubledQuotes(lines);
}

/** Writes the rows of a table, and adds those to a set that have more than plain letters. */
function lineWriter(fields: readonly string[], hasCommas = false, special?: Set<XerRow>): (row: XerRow) => string {
  // One look at a whole line is many times faster than one at each of its values.
  const [plainLine, soundLine] = [' -~', '^\\0-\\x1f'].map(
    (letters) => new RegExp(`^%R(?:\\t[${letters}]*){${fields.length}}$`),
  );
  const numberFields = numberFieldsOf(fields);
  return (row) => {
    const written = hasCommas ? { ...row } : row;
    if (hasCommas) setDecimalMark(written, numberFields, ',');
    // The engine strings texts together several times faster than it joins a list of them.
    let line = '%R';
    let place = 0;
    for (const field in written) {
      for (; place < fields.length && fields[place] !== field; place++) line += '\t';
      line += `\t${written[field]}`;
      place++;
    }
    for (; place < fields.length; place++) line += '\t';
    if (plainLine.test(line)) return line;
    special?.add(row);
    // A row whose fields stand in another order has got too many tabs.
    return soundLine.test(line) ? line : cleanLine(['%R', ...fields.map((field) => textOf(written, field))]);
  };
}

function cleanLine(cells: readonly string[]): string {
  return cells.map(cleanText).join('\t');
}

/** Adds the fields that some rows have besides, in the order in which they first appear. */
function addFields(fields: string[], rows: readonly XerRow[]): void {
  for (const row of rows) {
    let usualPlace = 0;
    for (const field in row) if (fields[usualPlace++] !== field && !fields.includes(field)) fields.push(field);
  }
}
