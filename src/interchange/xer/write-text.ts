import type { XerRow, XerTables } from '../../core/schedule/schedule';
import { formatXerDate, rowsOf } from './rows';
import { headerTable } from './tables';

/** The text of an XER file made today. Tables without rows are left out. */
export function writeXerText(tables: XerTables): string {
  const lines = [xerHeader(formatXerDate(Date.now()), 'Vantrel', rowsOf(tables, headerTable)[0]?.currency)];
  for (const [name, rows] of Object.entries(tables)) {
    if (rows.length > 0 && name !== headerTable) addXerTable(lines, name, fieldsOf(rows), rows);
  }
  lines.push('%E', '');
  return lines.join('\r\n');
}

/** The first line of a file. */
export function xerHeader(date: string, author: string, currency = 'USD'): string {
  const origin = ['admin', author, 'dbxDatabaseNoName', 'Project Management'];
  return ['ERMHDR', '21.12', date.slice(0, 10), 'Project', ...origin, currency].join('\t');
}

/** Adds the lines of a table whose fields include all that its rows have. */
export function addXerTable(lines: string[], name: string, fields: readonly string[], rows: readonly XerRow[]): void {
  lines.push(cleanLine(['%T', name]), cleanLine(['%F', ...fields]));
  const places = new Map(fields.map((field, place) => [field, place]));
  // One look at a whole line is many times faster than one at each of its values.
  const soundLine = new RegExp(`^%R(?:\\t[^\\0-\\x1f]*){${fields.length}}$`);
  const cells = ['%R', ...fields];
  for (const row of rows) {
    cells.fill('', 1);
    let usualPlace = 0;
    for (const field in row) {
      const place = fields[usualPlace] === field ? usualPlace : places.get(field)!;
      cells[place + 1] = row[field];
      usualPlace++;
    }
    const line = cells.join('\t');
    lines.push(soundLine.test(line) ? line : cleanLine(cells));
  }
}

/** Control characters become blanks. DEL stays: it is how P6 itself writes the line breaks within a value. */
function cleanLine(cells: readonly string[]): string {
  return cells.map((cell) => cell.replace(/[^ -\uffff]+/g, ' ')).join('\t');
}

/** The fields of all rows, in the order in which they first appear. */
function fieldsOf(rows: readonly XerRow[]): string[] {
  const fields: string[] = [];
  for (const row of rows) {
    let usualPlace = 0;
    for (const field in row) if (fields[usualPlace++] !== field && !fields.includes(field)) fields.push(field);
  }
  return fields;
}
