import type { XerRow, XerTables } from '../../core/schedule/schedule';

/** The bytes from 128 to 159 that Windows-1252 defines, with their Unicode code points. */
export const windows1252Specials: ReadonlyMap<number, number> = new Map([
  [128, 0x20ac],
  [130, 0x201a],
  [131, 0x0192],
  [132, 0x201e],
  [133, 0x2026],
  [134, 0x2020],
  [135, 0x2021],
  [136, 0x02c6],
  [137, 0x2030],
  [138, 0x0160],
  [139, 0x2039],
  [140, 0x0152],
  [142, 0x017d],
  [145, 0x2018],
  [146, 0x2019],
  [147, 0x201c],
  [148, 0x201d],
  [149, 0x2022],
  [150, 0x2013],
  [151, 0x2014],
  [152, 0x02dc],
  [153, 0x2122],
  [154, 0x0161],
  [155, 0x203a],
  [156, 0x0153],
  [158, 0x017e],
  [159, 0x0178],
]);

/** The text of an XER file: UTF-8 where the bytes say so, else Windows-1252. */
export function decodeXerBytes(bytes: Uint8Array): string {
  const hasMark = bytes[0] === 0xef && bytes[1] === 0xbb && bytes[2] === 0xbf;
  try {
    return new TextDecoder('utf-8', { fatal: !hasMark }).decode(bytes);
  } catch {
    return decodeWindows1252(bytes);
  }
}

/** In slices, as one call takes only so many characters. */
function decodeWindows1252(bytes: Uint8Array): string {
  let text = '';
  for (let from = 0; from < bytes.length; from += 8192) {
    const slice = Uint16Array.from(bytes.subarray(from, from + 8192));
    for (let i = 0; i < slice.length; i++)
      if (slice[i] >= 128) slice[i] = windows1252Specials.get(slice[i]) ?? slice[i];
    text += String.fromCharCode(...slice);
  }
  return text;
}

/** The tables of an XER text. Anything that is no table is passed over. */
export function parseXerTables(text: string): XerTables {
  const tables = new Map<string, XerRow[]>();
  let rows: XerRow[] | null = null;
  let fields: string[] = [];
  let emptyRow: XerRow = {};
  for (let from = 0; from < text.length; ) {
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
