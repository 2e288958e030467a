import { groupedBy } from '../../core/schedule/grouped-by';
import type { XerRow, XerTables } from '../../core/schedule/schedule';
import type { Time } from '../../core/schedule/time';

/** The rows of a table; none when the file has no such table. */
export function rowsOf(tables: XerTables, table: string): XerRow[] {
  return Object.hasOwn(tables, table) ? tables[table] : [];
}

/** The rows by the value of a field, each group in table order. */
export function rowsBy(rows: readonly XerRow[], field: string): Map<string, XerRow[]> {
  return groupedBy(rows, (row) => row[field] ?? '');
}

/** The rows that have an identifier, each once: damaged and joined files repeat some. */
export function identified(rows: readonly XerRow[], idField: string): XerRow[] {
  const seen = new Set<string>(['']);
  return rows.filter((row) => {
    const id = row[idField] ?? '';
    return !seen.has(id) && seen.add(id);
  });
}

/** The first of the fields that is not empty; the empty text when all are. */
export function firstText(row: XerRow | undefined, ...fields: string[]): string {
  for (const field of fields) if (row?.[field]) return row[field];
  return '';
}

export function numberOf(row: XerRow | undefined, field: string, fallback = 0): number {
  return parseXerNumber(row?.[field]) ?? fallback;
}

/** Rows ordered by their "seq_num"; equal numbers keep their order. */
export function inSequence(rows: readonly XerRow[]): XerRow[] {
  return [...rows].sort((a, b) => numberOf(a, 'seq_num') - numberOf(b, 'seq_num'));
}

/** The record without the fields that are undefined: what a schedule lacks is absent from it. */
export function compact<Fields extends object>(
  record: {
    [Field in keyof Fields]: Fields[Field] | undefined;
  },
): Fields {
  return Object.fromEntries(Object.entries(record).filter(([, value]) => value !== undefined)) as Fields;
}

/** The list, or undefined when it is empty. */
export function nonEmpty<Item>(list: Item[]): Item[] | undefined {
  return list.length > 0 ? list : undefined;
}

/** The number, or undefined when it is missing or 0. */
export function nonZero(value: number | null): number | undefined {
  return value || undefined;
}

const digit = (text: string, at: number) => {
  const code = text.charCodeAt(at) - 48;
  return code >= 0 && code <= 9 ? code : Number.NaN;
};
const twoDigits = (text: string, at: number) => digit(text, at) * 10 + digit(text, at + 1);

/** The time of a text such as "2026-10-19 07:00"; null when it is no date. Files hold several for each activity. */
export function parseXerDate(value: string | undefined): Time | null {
  if (!value) return null;
  const text = value.trim();
  const year = twoDigits(text, 0) * 100 + twoDigits(text, 2);
  const month = twoDigits(text, 5);
  const day = twoDigits(text, 8);
  const isDate =
    year >= 100 && month >= 1 && month <= 12 && day >= 1 && day <= 31 && text[4] === '-' && text[7] === '-';
  if (!isDate) return null;
  const hasTime = (text[10] === ' ' || text[10] === 'T') && text[13] === ':';
  const hours = hasTime ? twoDigits(text, 11) : 0;
  const minutes = hasTime ? twoDigits(text, 14) : 0;
  const isTime = hours <= 24 && minutes <= 59;
  return Date.UTC(year, month - 1, day, isTime ? hours : 0, isTime ? minutes : 0);
}

export function parseXerNumber(value: string | undefined): number | null {
  if (!value || value.trim() === '') return null;
  const number = Number(value);
  return Number.isFinite(number) ? number : null;
}

/** The plain text of a memo, which P6 keeps as HTML. */
export function stripMemoHtml(html: string): string {
  return html
    .replace(/<br\b[^<>]*>|<\/(p|div|li)\s*>/gi, '\n')
    .replace(/<[^<>]*>/g, '')
    .replaceAll('&nbsp;', ' ')
    .replaceAll('&lt;', '<')
    .replaceAll('&gt;', '>')
    .replaceAll('&quot;', '"')
    .replaceAll('&amp;', '&')
    .replace(/\n{3,}/g, '\n\n')
    .trim();
}
