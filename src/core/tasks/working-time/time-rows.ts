import type { Span } from '../../calendar/calendar';
import { formatHourOfDay, parseHourOfDay } from '../../calendar/working-hours';

/** A row of two fields for the times from and to which there is work. */
export interface TimeRow {
  from: string;
  to: string;
  /** What the texts meant when they were last whole; null for an empty row. */
  span: Span | null;
}

const rowCount = 3;

/** The rows for the first spans of a day. */
export function timeRowsOf(spans: readonly Span[]): TimeRow[] {
  return Array.from({ length: rowCount }, (_, place) => {
    const span = spans.at(place);
    return span
      ? { from: formatHourOfDay(span[0]), to: formatHourOfDay(span[1]), span }
      : { from: '', to: '', span: null };
  });
}

/** The row with other texts. While they are half typed it goes on to mean what it meant before. */
export function typedTimeRow(row: TimeRow, typed: Partial<Pick<TimeRow, 'from' | 'to'>>): TimeRow {
  const texts = { ...row, ...typed };
  return { ...texts, span: isEmpty(texts) ? null : (spanOf(texts) ?? row.span) };
}

/** Whether something stands in the row that means no working time. */
export function isHalfTyped(row: TimeRow): boolean {
  return !isEmpty(row) && spanOf(row) === null;
}

/** The week with the times of the rows on some weekdays. What a day has beyond the rows, it keeps. */
export function withTimeRows(week: Span[][], days: ReadonlySet<number>, rows: readonly TimeRow[]): Span[][] {
  const typed = rows.flatMap(({ span }) => (span ? [span] : []));
  return week.map((spans, day) => (days.has(day) ? [...typed, ...spans.slice(rowCount)] : spans));
}

function isEmpty({ from, to }: TimeRow): boolean {
  return from.trim() === '' && to.trim() === '';
}

function spanOf(row: TimeRow): Span | null {
  const from = parseHourOfDay(row.from);
  const to = parseHourOfDay(row.to);
  return from !== null && to !== null && to > from ? [from, to] : null;
}
