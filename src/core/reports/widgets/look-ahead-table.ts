/*
 * Lays the activities of the coming weeks out as one flat table, in which each week opens with a
 * heading line. `lookaheadWeeks` finds the weeks and their rows; the headings are numbered by its
 * order and flattened together with the rows.
 */
import { roundTo } from '../../../basics/numbers';
import type { Schedule } from '../../schedule/schedule';
import type { ActivityRow } from '../lists/activity-list';
import { lookaheadWeeks } from '../lists/look-ahead';
import { formatDay } from '../texts';
import type { Widget } from '../widget';
import { daysCell } from './activity-table';
import type { ReportColumn, ReportTable } from './report-table';

/** What a look-ahead shows: the weeks, each with its activities. */
export function lookAheadTable(
  schedule: Schedule,
  { weeks, limit }: Pick<Widget, 'weeks' | 'limit'>,
): ReportTable<ActivityRow> {
  const found = lookaheadWeeks(schedule, weeks, limit);
  // A week without activities still gets its heading, so two empty weeks would leave two lines.
  // Testing the weeks themselves lets the table have no rows at all in that case.
  const isEmpty = found.every(({ rows }) => rows.length === 0);
  // Places count from 0, so the first week is headed "Week 1".
  const lines = found.map(({ from, rows }, place) => [
    { heading: `Week ${place + 1} · from ${formatDay(from)}`, count: rows.length },
    ...rows,
  ]);
  return {
    columns,
    rows: isEmpty ? [] : lines.flat(),
    empty: 'Nothing starting or running in the window.',
    keyOf: ({ id }) => id,
  };
}

const columns: readonly ReportColumn<ActivityRow>[] = [
  { id: 'code', head: 'ID', holds: 'text', cell: ({ code }) => ({ code, text: '' }) },
  { id: 'name', head: 'Activity', holds: 'name', cell: ({ name, critical }) => ({ text: name, isCritical: critical }) },
  { id: 'start', head: 'Start', holds: 'date', cell: ({ start }) => ({ text: formatDay(start) }) },
  { id: 'finish', head: 'Finish', holds: 'date', cell: ({ finish }) => ({ text: formatDay(finish) }) },
  { id: 'percent', head: '%', holds: 'figure', cell: ({ percent }) => ({ text: String(roundTo(percent, 0)) }) },
  {
    id: 'float',
    head: 'TF (d)',
    holds: 'figure',
    // Only a float below zero meets the test: -1 does, 0 does not.
    cell: ({ totalFloatDays }) => daysCell(totalFloatDays, (days) => days < 0),
  },
];
