import { resultOf, type Steps, stages } from '../../basics/steps';
import type { XerRow, XerTables } from '../../core/schedule/schedule';
import { decodeWindows1252 } from '../windows-1252';
import { numberFieldsOf, setDecimalMark } from './decimal-marks';

/** Bytes that are read in one step: some thousandths of a second. */
const stepLength = 200_000;

/** The text of an XER file: UTF-8 where the bytes say so, else Windows-1252. */
export function decodeXerBytes(bytes: Uint8Array): string {
  return resultOf(decodeXerBytesInSteps(bytes)).join('');
}

/** The same in short steps, as parts of whole lines: merely joining them would hold up the page. */
export function* decodeXerBytesInSteps(bytes: Uint8Array): Steps<string[]> {
  const hasMark = bytes[0] === 0xef && bytes[1] === 0xbb && bytes[2] === 0xbf;
  const utf8 = new TextDecoder('utf-8', { fatal: !hasMark });
  const [firstTry, secondTry] = stages([1, 2]);
  try {
    return yield* firstTry(decodeLines(bytes, (lines) => utf8.decode(lines)));
  } catch {
    return yield* secondTry(decodeLines(bytes, decodeWindows1252));
  }
}

function* decodeLines(bytes: Uint8Array, decode: (lines: Uint8Array) => string): Steps<string[]> {
  const lineFeed = 10;
  const parts: string[] = [];
  for (let from = 0; from < bytes.length; ) {
    const end = bytes.indexOf(lineFeed, from + stepLength) + 1 || bytes.length;
    parts.push(decode(bytes.subarray(from, end)));
    from = end;
    yield end / bytes.length;
  }
  return parts;
}

/**
 * What is kept of a file beside its tables stands among them under this name, as one row: the `currency` of its first
 * line, as `decimal_mark` the comma if its numbers have one, and `quotes`, which tells that the tables hold quotation
 * marks as they were typed.
 */
export const headerTable = 'ERMHDR';

/** That row, for tables that are made now. */
export function headerRow(currency?: string): XerRow {
  return { ...(currency !== undefined && { currency }), quotes: 'typed' };
}

/** Tables that were stored when they still held quotation marks as a file has them, doubled, with the marks as typed. */
export function withTypedQuotes(tables: XerTables): XerTables {
  const { [headerTable]: [header] = [], ...others } = tables;
  if (header?.quotes) return tables;
  const typed = Object.entries(others).map(([name, rows]) => [name, rows.map(rowWithTypedQuotes)]);
  return { [headerTable]: [{ ...headerRow(), ...header }], ...Object.fromEntries(typed) };
}

function rowWithTypedQuotes(row: XerRow): XerRow {
  if (!Object.values(row).some((text) => text.includes('""'))) return row;
  const typed = { ...row };
  for (const field in typed) typed[field] = typedQuotes(typed[field]);
  return typed;
}

/** P6 writes each quotation mark within a value twice: 12" pipe as 12"" pipe. */
export const typedQuotes = (text: string) => text.replaceAll('""', '"');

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
  let rows: XerRow[] | null = null;
  let fields: string[] = [];
  let numberFields: string[] = [];
  let emptyRow: XerRow = {};
  for (const [index, part] of parts.entries()) {
    yield index / parts.length;
    for (const ended of typedQuotes(part).split('\n')) {
      const line = ended.endsWith('\r') ? ended.slice(0, -1) : ended;
      if (line.startsWith('%R\t')) {
        if (!rows) continue;
        // Every row of a table is a copy of one form, whose names are its own whatever they are.
        const row = { ...emptyRow };
        const values = line.split('\t');
        for (let i = 0; i < fields.length && i + 1 < values.length; i++) row[fields[i]] = values[i + 1];
        if (line.includes(',') && setDecimalMark(row, numberFields, '.')) header.decimal_mark = ',';
        rows.push(row);
      } else if (line.startsWith('%T')) {
        const [marker, name = ''] = line.split('\t');
        if (marker !== '%T') continue;
        const table = name.trim();
        rows = table === '' ? null : (tables.get(table) ?? []);
        if (rows) tables.set(table, rows);
        fields = [];
        numberFields = [];
        emptyRow = {};
      } else if (line === '%F' || line.startsWith('%F\t')) {
        fields = line
          .split('\t')
          .slice(1)
          .map((field) => field.trim());
        numberFields = numberFieldsOf(fields);
        emptyRow = Object.fromEntries(fields.map((field) => [field, '']));
      } else if (line === '%E' || line.startsWith('%E\t')) {
        return Object.fromEntries(tables);
      } else if (line === '%R' && rows) {
        rows.push({ ...emptyRow });
      }
    }
  }
  return Object.fromEntries(tables);
}

/** Whether the text reaches the mark that ends every XER file; one that was cut off does not. */
export function hasXerEnd(text: string): boolean {
  return text.startsWith('%E') || text.lastIndexOf('\n%E') >= 0;
}
