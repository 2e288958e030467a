import { resultOf, type Steps } from '../../basics/steps';
import type { XerRow, XerTables } from '../../core/schedule/schedule';
import { decodeWindows1252 } from '../windows-1252';

/** Bytes or characters that are read in one step: some thousandths of a second. */
const stepLength = 200_000;

/** The text of an XER file: UTF-8 where the bytes say so, else Windows-1252. */
export function decodeXerBytes(bytes: Uint8Array): string {
  return resultOf(decodeXerBytesInSteps(bytes));
}

/** The same in short steps. */
export function* decodeXerBytesInSteps(bytes: Uint8Array): Steps<string> {
  const hasMark = bytes[0] === 0xef && bytes[1] === 0xbb && bytes[2] === 0xbf;
  try {
    return new TextDecoder('utf-8', { fatal: !hasMark }).decode(bytes);
  } catch {
    let text = '';
    for (let from = 0; from < bytes.length; from += stepLength) {
      yield from / bytes.length;
      text += decodeWindows1252(bytes.subarray(from, from + stepLength));
    }
    return text;
  }
}

/** What is kept of the first line of a file stands among its tables under this name, as one row: the `currency`. */
export const headerTable = 'ERMHDR';

/** The tables of an XER text. Anything that is no table is passed over. */
export function parseXerTables(text: string): XerTables {
  return resultOf(parseXerTablesInSteps(text));
}

/** The same in short steps. */
export function* parseXerTablesInSteps(text: string): Steps<XerTables> {
  const tables = new Map<string, XerRow[]>();
  const header = /^\s*ERMHDR\t.*/.exec(text)?.[0];
  if (header) tables.set(headerTable, [{ currency: header.split('\t')[8] ?? '' }]);
  let rows: XerRow[] | null = null;
  let fields: string[] = [];
  let emptyRow: XerRow = {};
  let stepEnd = stepLength;
  for (let from = 0; from < text.length; ) {
    if (from > stepEnd) {
      yield from / text.length;
      stepEnd = from + stepLength;
    }
    let end = text.indexOf('\n', from);
    if (end < 0) end = text.length;
    const line = text.slice(from, text[end - 1] === '\r' ? end - 1 : end);
    from = end + 1;

    if (line.startsWith('%R\t')) {
      if (!rows) continue;
      // Every row of a table is a copy of one form, whose names are its own whatever they are.
      const row = { ...emptyRow };
      const values = line.split('\t');
      for (let i = 0; i < fields.length && i + 1 < values.length; i++) row[fields[i]] = values[i + 1];
      rows.push(row);
    } else if (line.startsWith('%T')) {
      const [marker, name = ''] = line.split('\t');
      if (marker !== '%T') continue;
      const table = name.trim();
      rows = table === '' ? null : (tables.get(table) ?? []);
      if (rows) tables.set(table, rows);
      fields = [];
      emptyRow = {};
    } else if (line === '%F' || line.startsWith('%F\t')) {
      fields = line
        .split('\t')
        .slice(1)
        .map((field) => field.trim());
      emptyRow = Object.fromEntries(fields.map((field) => [field, '']));
    } else if (line === '%E' || line.startsWith('%E\t')) {
      break;
    } else if (line === '%R' && rows) {
      rows.push({ ...emptyRow });
    }
  }
  return Object.fromEntries(tables);
}

/** Whether the text reaches the mark that ends every XER file; one that was cut off does not. */
export function hasXerEnd(text: string): boolean {
  return text.startsWith('%E') || text.lastIndexOf('\n%E') >= 0;
}
