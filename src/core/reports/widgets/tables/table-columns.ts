import { roundTo } from '../../../../basics/numbers';
import type { Time } from '../../../../basics/time';
import { reportDay } from '../../texts';
import type { Tone } from '../../tones';
import type { ReportColumn } from './report-table';

/** Activity IDs and codes of projects. */
export function reportCodeColumn<Row extends { code: string }>(head = 'ID'): ReportColumn<Row> {
  return { id: 'code', head, holds: 'text', cell: ({ code }) => ({ code, text: '' }) };
}

/** Texts of any length. */
export function reportNameColumn<Row>(id: string, head: string, read: (row: Row) => string): ReportColumn<Row> {
  return { id, head, holds: 'name', cell: (row) => ({ text: read(row) }) };
}

export function reportDateColumn<Row>(id: string, head: string, read: (row: Row) => Time | null): ReportColumn<Row> {
  return { id, head, holds: 'date', cell: (row) => ({ text: reportDay(read(row)) }) };
}

export function figureColumn<Row>(
  id: string,
  head: string,
  read: (row: Row) => string,
  toneOf?: (row: Row) => Tone | undefined,
): ReportColumn<Row> {
  return { id, head, holds: 'figure', cell: (row) => ({ text: read(row), tone: toneOf?.(row) }) };
}

/** Numbers of days, empty where they are unknown. */
export function daysColumn<Row>(
  id: string,
  head: string,
  read: (row: Row) => number | null,
  isBad?: (days: number) => boolean,
): ReportColumn<Row> {
  const text = (row: Row) => String(read(row) ?? '');
  return figureColumn(id, head, text, (row) => (isBad?.(read(row) ?? 0) ? 'bad' : undefined));
}

/** Days by which something is later than by the baseline; in other places, what is late is below zero. */
export function delayColumn<Row>(
  id: string,
  head: string,
  read: (row: Row) => number | null,
  text = (row: Row) => String(read(row) ?? ''),
): ReportColumn<Row> {
  const column = figureColumn(id, head, text, (row) => ((read(row) ?? 0) > 0 ? 'bad' : undefined));
  return { ...column, headNote: 'days late' };
}

export function reportFloatColumn<Row>(read: (row: Row) => number | null): ReportColumn<Row> {
  return daysColumn('totalFloat', 'TF (d)', read, (days) => days < 0);
}

/** How far activities are, in whole per cent. */
export function reportPercentColumn<Row>(read: (row: Row) => number): ReportColumn<Row> {
  return figureColumn('percent', '%', (row) => String(roundTo(read(row), 0)));
}
