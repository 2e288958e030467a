/*
 * Lays out the coming weeks as one table, each week a heading followed by its activities. The
 * limit applies to the activities of all weeks together, and headings do not use it up. Results
 * are kept through `rememberedFigures`.
 */
import type { Schedule } from '../../../schedule/schedule';
import type { ListedActivity } from '../../lists/activity-list';
import { lookaheadWeeks } from '../../lists/look-ahead';
import { rememberedFigures } from '../../remembered-figures';
import { reportDay } from '../../texts';
import type { Widget } from '../../widget';
import { type ReportColumn, type ReportTable, upTo } from './report-table';
import { reportCodeColumn, reportDateColumn, reportFloatColumn, reportPercentColumn } from './table-columns';

/** What a look-ahead shows: the weeks, each with its activities. */
export function lookAheadTableContent(
  schedule: Schedule,
  { weeks, limit }: Pick<Widget, 'weeks' | 'limit'>,
): ReportTable<ListedActivity> {
  // Hands on just the two settings the table depends on, not the whole widget.
  return contentOf(schedule, { weeks, limit });
}

interface Options {
  weeks: number | undefined;
  limit: number | undefined;
}

const contentOf = rememberedFigures((schedule, { weeks, limit }: Options): ReportTable<ListedActivity> => {
  const found = lookaheadWeeks(schedule, weeks);
  const all = found.flatMap(({ rows }) => rows);
  const { rows, leftOut } = upTo(all, limit);
  // Holds the row objects themselves, so the filter below works only while `all` and `found` share
  // them.
  const shown = new Set(rows);
  // Headings stay even where the limit leaves a week without rows, and count the whole week.
  // `missing` therefore asks `all`, as `rows` may hold nothing but headings.
  return {
    missing: all.length === 0 ? 'Nothing starting or running in the window.' : undefined,
    columns,
    rows: found.flatMap(({ from, rows }, place) => [
      { heading: `Week ${place + 1} · from ${reportDay(from)}`, from, count: rows.length },
      ...rows.filter((row) => shown.has(row)),
    ]),
    leftOut,
    keyOf: ({ id }) => id,
  };
}, 8);

/**
 * Stands below the function that uses it, which is fine as long as no table is built while the
 * module is still loading.
 */
const columns: readonly ReportColumn<ListedActivity>[] = [
  reportCodeColumn(),
  { id: 'name', head: 'Activity', holds: 'name', cell: ({ name, critical }) => ({ text: name, isCritical: critical }) },
  reportDateColumn('start', 'Start', ({ start }) => start),
  reportDateColumn('finish', 'Finish', ({ finish }) => finish),
  reportPercentColumn(({ percent }) => percent),
  reportFloatColumn(({ totalFloatDays }) => totalFloatDays),
];
