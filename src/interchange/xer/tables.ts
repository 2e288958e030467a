import { eachInSteps, resultOf, type Steps, stages } from '../../basics/steps';
import { decodeWindows1252 } from '../../basics/windows-1252';
import type { XerRow, XerTables } from '../../core/schedule/schedule';
import { numberFieldsOf, setDecimalMark } from './decimal-marks';
import { rowReader, sharedTexts } from './read-rows';

/** Bytes that are read in one step: some thousandths of a second. */
const stepLength = 200_000;

/** The text of an XER file: UTF-8 where the bytes say so, else Windows-1252. */
export function decodeXerBytes(bytes: Uint8Array): string {
  return resultOf(decodeXerBytesInSteps(bytes, bytes.length)).join('');
}

/** The same in short steps, as parts of whole lines: merely joining them would hold up the page. */
export function* decodeXerBytesInSteps(bytes: Uint8Array, partLength = stepLength): Steps<string[]> {
  const hasMark = bytes[0] === 0xef && bytes[1] === 0xbb && bytes[2] === 0xbf;
  const utf8 = new TextDecoder('utf-8', { fatal: !hasMark });
  const [firstTry, secondTry] = stages([1, 2]);
  try {
    return yield* firstTry(decodeLines(bytes, partLength, (lines) => utf8.decode(lines)));
  } catch {
    return yield* secondTry(decodeLines(bytes, partLength, decodeWindows1252));
  }
}

function* decodeLines(bytes: Uint8Array, partLength: number, decode: (lines: Uint8Array) => string): Steps<string[]> {
  const lineFeed = 10;
  const parts: string[] = [];
  for (let from = 0; from < bytes.length; ) {
    const end = bytes.indexOf(lineFeed, from + partLength) + 1 || bytes.length;
    parts.push(decode(bytes.subarray(from, end)));
    from = end;
    yield end / bytes.length;
  }
  return parts;
}

/**
 * What is kept of a file beside its tables stands among them under this name, as one row: the `currency` of its first
 * line, as `decimal_mark` the comma if its numbers have one, `quotes`, which tells that the tables hold quotation marks as
 * they were typed, `limits`, which tells that the limits of all resources were read, `names`, which tells that of code
 * types with one name the one in use has it, `runs`, which tells that all was read that scheduling goes by or works out,
 * `links`, which tells that the links from other projects were read, `rules`, which tells that calendars and options were
 * read as P6 goes by them, and `import`, by which a Vantrel Server knows what it has read out of P6 EPPM.
 */
export const headerTable = 'ERMHDR';

/** That row, for tables that are made now. */
export function headerRow(currency?: string): XerRow {
  const marks = { quotes: 'typed', limits: 'read', names: 'used', runs: 'read', links: 'read', rules: 'read' };
  return { ...(currency !== undefined && { currency }), ...marks };
}

/** Tables that were stored when they still held quotation marks as a file has them, doubled, with the marks as typed. */
export function* withTypedQuotes(tables: XerTables): Steps<XerTables> {
  const { [headerTable]: [header] = [], ...others } = tables;
  const typed = new Map([[headerTable, [{ ...headerRow(), ...header }]]]);
  const names = Object.keys(others);
  const typing = stages(names.map((name) => others[name].length));
  for (const [index, name] of names.entries()) {
    const rows: XerRow[] = [];
    yield* typing[index](eachInSteps(others[name], (row) => rows.push(rowWithTypedQuotes(row))));
    typed.set(name, rows);
  }
  return Object.fromEntries(typed);
}

function rowWithTypedQuotes(row: XerRow): XerRow {
  if (!Object.values(row).some((text) => text.includes('""'))) return row;
  const typed = { ...row };
  for (const field in typed) typed[field] = typedQuotes(typed[field]);
  return typed;
}

/** P6 writes each quotation mark within a value twice: 12" pipe as 12"" pipe. */
const typedQuotes = (text: string) => text.replaceAll('""', '"');

export const doubledQuotes = (text: string) => text.replaceAll('"', '""');

/** The tables of an XER text. Anything that is no table is passed over. */
export function parseXerTables(text: string): XerTables {
  return resultOf(parseXerTablesInSteps([text]));
}

/** The same for a text in parts of whole lines, one part in each step. */
export function* parseXerTablesInSteps(parts: readonly string[]): Steps<XerTables> {
  const tables = new Map<string, XerRow[]>();
  const firstLine = /^\s*ERMHDR\t.*/.exec(parts[0] ?? '')?.[0];
  const header = headerRow(firstLine && (firstLine.split('\t')[8] ?? ''));
  tables.set(headerTable, [header]);
  const take = sharedTexts(parts.reduce((length, part) => length + part.length, 0));
  let rows: XerRow[] | null = null;
  let numberFields: string[] = [];
  let readRow = rowReader([], take);
  /** Tells whether the end of the file is reached. */
  const readLines = (text: string): boolean => {
    const hasComma = finder(text, ',');
    const hasQuotes = finder(text, '""');
    for (let from = 0, next = 0; from < text.length; from = next) {
      next = text.indexOf('\n', from) + 1 || text.length + 1;
      const end = text[next - 2] === '\r' ? next - 2 : next - 1;
      if (text.startsWith('%R\t', from)) {
        if (!rows) continue;
        const row = readRow(text, from + 3, end);
        if (hasComma(from, end) && setDecimalMark(row, numberFields, '.')) header.decimal_mark = ',';
        rows.push(hasQuotes(from, end) ? rowWithTypedQuotes(row) : row);
        continue;
      }
      const [marker, ...values] = text.slice(from, end).split('\t');
      if (marker === '%T') {
        const table = values[0]?.trim() ?? '';
        rows = table === '' ? null : (tables.get(table) ?? []);
        if (rows) tables.set(table, rows);
        numberFields = [];
        readRow = rowReader([], take);
      } else if (marker === '%F') {
        const fields = values.map((field) => field.trim());
        numberFields = numberFieldsOf(fields);
        readRow = rowReader(fields, take);
      } else if (marker === '%E') {
        return true;
      } else if (marker === '%R' && rows) {
        rows.push(readRow('', 0, 0));
      }
    }
    return false;
  };
  for (const [index, part] of parts.entries()) {
    yield index / parts.length;
    if (readLines(part)) break;
  }
  return Object.fromEntries(tables);
}

/** Tells whether something stands between two places of a text. It is asked from the beginning to the end. */
function finder(text: string, wanted: string): (from: number, to: number) => boolean {
  let next = -1;
  return (from, to) => {
    if (next < from) next = text.indexOf(wanted, from);
    if (next < 0) next = text.length;
    return next < to;
  };
}

/** Whether the text reaches the mark that ends every XER file; one that was cut off does not. */
export function hasXerEnd(text: string): boolean {
  return text.startsWith('%E') || text.lastIndexOf('\n%E') >= 0;
}
