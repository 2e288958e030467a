/*
 * Lays out dates, costs and indexes in a grid with a line per project and, when grouped, a heading
 * line per band that carries its totals. Two kinds of column make this work: those from
 * projectColumn stay empty on a heading, while those from totalled read the same key from the
 * project or from the band's total. The money columns share one width, measured from the amounts
 * at each render before the columns are built.
 */
import { useMemo } from 'react';
import { formatDay } from '../../basics/dates';
import type { TrackingBand } from '../../core/company/tracking/tracking-bands';
import { trackingRules } from '../../core/company/tracking/tracking-metrics';
import { formatMoney } from '../../core/fields/display';
import { plannedDatesName } from '../../core/schedule/assigned-baseline';
import { useFittedColumns } from '../../panes/fitted-columns';
import { PrintableGrid } from '../../panes/printing/printed-grid';
import type { GridColumn } from '../../ui/controls/grid';
import {
  type BandsProps,
  identityColumns,
  isBandHeading,
  lineKey,
  linesWithHeadings,
  projectColumn,
  type TrackingLine,
} from './tracking-lines';
import { formatPct, formatRatio } from './tracking-values';

/** The dates and figures of the projects side by side, with the totals of each band. */
export function TrackingTable({ bands, isGrouped }: BandsProps) {
  const lines = useMemo(() => linesWithHeadings({ bands, isGrouped }), [bands, isGrouped]);
  // Not memoized, because the way amounts are written follows the preferences, which can change
  // while the bands stay the same.
  const moneyWidth = widthOfMoney(bands);
  const columns = useFittedColumns(columnsOf(moneyWidth), lines, lines);
  return (
    <PrintableGrid
      isOfCompany
      label="Project Table"
      columns={columns}
      rows={lines}
      keyOf={lineKey}
      isHeading={isBandHeading}
      isLong
      hasFigures
      staying={2}
      legend={trackingRules()}
    />
  );
}

/** In pixels, for the largest amount as it is written now: an amount that is cut reads as a smaller one. */
function widthOfMoney(bands: readonly TrackingBand[]): number {
  // Totals are measured too, since the sum of a band can need more digits than the amounts of its
  // projects.
  const amounts = bands.flatMap(({ total, projects }) => [total, ...projects]);
  const largest = amounts.reduce((most, { bac, ac, eac }) => Math.max(most, bac, ac, eac), 0);
  // A text of 14 characters needs 14 * 8.5 + 18 = 137 pixels; one of 12 needs 120 and gets the
  // least width of 122.
  return Math.max(leastMoneyWidth, formatMoney(largest).length * boldDigitWidth + cellPadding);
}

const leastMoneyWidth = 122;
const boldDigitWidth = 8.5;
const cellPadding = 18;

/**
 * Its keys are the figures that a band can sum up; totalled accepts no others, so a column cannot
 * ask a heading for a figure it lacks.
 */
type Totals = TrackingBand['total'];

/** A column that bands have a total in. */
function totalled<Key extends keyof Totals>(
  head: string,
  width: number,
  key: Key,
  format: (value: Totals[Key]) => string,
): GridColumn<TrackingLine> {
  // On a project's line the project wins; on a heading it is undefined and the band's total steps
  // in. Zero and null are passed on to the format as they are.
  return { head, width, cell: ({ band, project }) => format((project ?? band.total)[key]) };
}

function rightAligned(column: GridColumn<TrackingLine>): GridColumn<TrackingLine> {
  return { ...column, align: 'right' };
}

/**
 * The two identity columns must stay in front, as the grid is told that two columns are staying.
 * The figures sit in an inner list so that one map aligns them to the right, while the dates
 * before them keep the default.
 */
const columnsOf = (moneyWidth: number): readonly GridColumn<TrackingLine>[] => [
  ...identityColumns,
  projectColumn('Data Date', 94, ({ dataDate }) => formatDay(dataDate)),
  totalled('Start', 94, 'start', formatDay),
  totalled('Finish', 94, 'finish', formatDay),
  projectColumn('Baseline Finish', 152, ({ baselineFinish, hasOnlyPlannedDates }) =>
    hasOnlyPlannedDates ? (
      <span title={plannedDatesName}>{formatDay(baselineFinish)} (planned)</span>
    ) : (
      formatDay(baselineFinish)
    ),
  ),
  ...[
    projectColumn('Finish Variance', 122, ({ finishVarianceDays }) => days(finishVarianceDays)),
    projectColumn('Planned %', 88, ({ plannedPct }) => formatPct(plannedPct)),
    totalled('Performance %', 118, 'earnedPct', formatPct),
    totalled('Budget (BAC)', moneyWidth, 'bac', formatMoney),
    totalled('Actual Cost', moneyWidth, 'ac', formatMoney),
    totalled('EAC', moneyWidth, 'eac', formatMoney),
    projectColumn('SPI', 56, ({ spi }) => index(spi)),
    projectColumn('CPI', 56, ({ cpi }) => index(cpi)),
    totalled('Activities', 84, 'activities', String),
    totalled('Critical', 74, 'critical', String),
    projectColumn('Lowest Float', 104, ({ minFloatDays }) => days(minFloatDays)),
  ].map(rightAligned),
];

function days(value: number | null) {
  // Without a value this gives false, which React draws as nothing. A value of -3 becomes a marked
  // "-3 d"; 0 is not marked.
  return value !== null && marked(`${value} d`, value < 0);
}

/** An index of 1 is on plan; a little below it is no cause for alarm. */
function index(value: number | null) {
  // The limit itself is still fine: 0.95 stays plain and 0.94 is marked. A missing index is never
  // marked.
  return marked(formatRatio(value), value !== null && value < 0.95);
}

function marked(text: string, isBad: boolean) {
  return isBad ? <span className="bad">{text}</span> : text;
}
