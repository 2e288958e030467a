import { groupedBy } from '../../basics/grouping';
import { plainNumber } from '../../basics/numbers';
import { type Time, toDateTimeInput } from '../../basics/time';
import type { XerRow, XerTables } from '../../core/schedule/schedule';
import { rowsOf } from '../../core/schedule/xer-source';
import { decimalText } from '../values';

/** The rows of a project, with those that name none. */
export function projectRows(tables: XerTables, table: string, projectId: string): XerRow[] {
  return rowsOf(tables, table).filter((row) => !row.proj_id || row.proj_id === projectId);
}

/** The rows by the value of a field, each group in table order. */
export function rowsBy(rows: readonly XerRow[], field: string): Map<string, XerRow[]> {
  return groupedBy(rows, (row) => row[field] ?? '');
}

/** The ids by which rows name the records of a table, also where the file lacks the record itself. */
export function namedIds(tables: XerTables, idField: string): Set<string> {
  const ids = new Set<string>();
  for (const rows of Object.values(tables)) {
    for (const field of [idField, `parent_${idField}`, `pred_${idField}`, `base_${idField}`]) {
      if (rows.length > 0 && Object.hasOwn(rows[0], field)) for (const row of rows) ids.add(row[field]);
    }
  }
  return ids;
}

/** The rows that have an identifier, each once: damaged and joined files repeat some. */
export function identified(rows: readonly XerRow[], idField: string): readonly XerRow[] {
  if (areInOrder(rows, idField)) return rows;
  const seen = new Set<string>(['']);
  return rows.filter((row) => {
    const id = row[idField] ?? '';
    return !seen.has(id) && seen.add(id);
  });
}

/** Whether the numbers of the rows only ever rise, as in most files. Then none repeats, which is quickly seen. */
export function areInOrder(rows: readonly XerRow[], idField: string): boolean {
  let last = 0;
  return rows.every((row) => {
    const number = Number(row[idField]);
    const isNext = number > last;
    last = number;
    return isNext;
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

const digit = (text: string, at: number) => {
  const code = text.charCodeAt(at) - 48;
  return code >= 0 && code <= 9 ? code : Number.NaN;
};
const twoDigits = (text: string, at: number) => digit(text, at) * 10 + digit(text, at + 1);

/** The time of a text such as "2026-10-19 07:00"; null when it is no date. Files hold several for each activity. */
export function parseXerDate(value: string | undefined): Time | null {
  if (!value) return null;
  // Looking for blanks takes as long as the rest, and there are none but in damaged files.
  const text = value[0] === ' ' ? value.trimStart() : value;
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

/** The first date that some fields tell; null when none does. */
export function firstDate(row: XerRow, ...fields: string[]): Time | null {
  for (const field of fields) {
    const date = parseXerDate(row[field]);
    if (date !== null) return date;
  }
  return null;
}

/** "2026-10-19 07:00"; the empty text for a missing time. */
export function formatXerDate(time: Time | null | undefined): string {
  return toDateTimeInput(time).replace('T', ' ');
}

export function formatXerHours(hours: number | null | undefined): string {
  return decimalText(hours, 2);
}

/** Quantities and costs have six decimals, prices four. */
export function formatXerAmount(value: number | null | undefined, decimals = 6): string {
  return decimalText(value, decimals);
}

/** Whether units at a price cost an amount, as P6 works out costs again. */
export function isPriceOf(price: number, units: number, cost: number): boolean {
  return Math.abs(price * units - cost) < 0.01;
}

/** The price at which units cost an amount. It has more than the usual four decimals only where many units need them. */
export function formatXerPrice(cost: number, units: number): string {
  const price = formatXerAmount(cost / units, 4);
  return isPriceOf(Number(price), units, cost) ? price : formatXerAmount(cost / units, 8);
}

export function formatXerFlag(holds: boolean): string {
  return holds ? 'Y' : 'N';
}

export function parseXerNumber(value: string | undefined): number | null {
  return !value || value.trim() === '' ? null : plainNumber(value);
}

/**
 * The plain text of a memo, which P6 keeps as HTML. It writes line ends as `\x7f`, may cut off the end of a long memo, and
 * may begin one with a byte order mark, which reads as three letters, or as "?" where the code page lacked it.
 */
export function stripMemoHtml(html: string): string {
  return html
    .replace(/^(ï»¿|\?(?=\s*<[!a-z]))/i, '')
    .replace(/\x7f[ \x7f]*/g, ' ')
    .replace(/<br\b[^<>]*>|<\/(p|div|li)\s*>/gi, '\n')
    .replace(/<[^<>]*>|<\/[a-z]*$/gi, '')
    .replaceAll('&nbsp;', ' ')
    .replaceAll('&lt;', '<')
    .replaceAll('&gt;', '>')
    .replaceAll('&quot;', '"')
    .replaceAll('&amp;', '&')
    .replace(/\n{3,}/g, '\n\n')
    .trim();
}

/** A plain text as a memo. */
export function memoHtml(text: string): string {
  const escaped = text.replaceAll('&', '&amp;').replaceAll('<', '&lt;').replace(/\r?\n/g, '<br>');
  return text === '' ? '' : `<html><body>${escaped}</body></html>`;
}

/** What a record is described with. Often that only repeats its name, and then it says nothing. */
export function ownDescription(html: string | undefined, name: string | undefined): string | undefined {
  const text = stripMemoHtml(html ?? '');
  return text === '' || text === name ? undefined : text;
}

/** The same as a memo. Where a row repeats the name, it goes on doing so: an old name would be read as a description. */
export function descriptionHtml(text = '', name: string, old?: { html: string | undefined; name: string | undefined }) {
  const repeatsName = old?.html && stripMemoHtml(old.html) === old.name;
  return memoHtml(text || (repeatsName ? name : ''));
}
