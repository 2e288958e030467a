import { useMemo } from 'react';
import { formatShortDate } from '../../basics/time';
import type { TrackingBand } from '../../core/company/tracking/tracking-bands';
import { formatMoney } from '../../core/fields/display';
import { Grid, type GridColumn } from '../../ui/controls/grid';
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
  return (
    <Grid
      label="Project Table"
      columns={columns}
      rows={lines}
      keyOf={lineKey}
      isHeading={isBandHeading}
      isLong
      isWide
      hasFigures
      staying={2}
    />
  );
}

type Totals = TrackingBand['total'];

/** A column of which bands have a total. */
function totalled<Key extends keyof Totals>(
  head: string,
  width: number,
  key: Key,
  format: (value: Totals[Key]) => string,
): GridColumn<TrackingLine> {
  const show = (figures: Totals) => format(figures[key]);
  return { ...projectColumn(head, width, show), total: ({ band }) => show(band.total) };
}

function rightAligned(column: GridColumn<TrackingLine>): GridColumn<TrackingLine> {
  return { ...column, align: 'right' };
}

const columns: readonly GridColumn<TrackingLine>[] = [
  ...identityColumns,
  // The label of a band keeps to the columns before this one, which stay in view.
  { ...projectColumn('Data Date', 94, ({ dataDate }) => formatShortDate(dataDate)), total: () => null },
  totalled('Start', 94, 'start', formatShortDate),
  totalled('Finish', 94, 'finish', formatShortDate),
  projectColumn('Baseline Finish', 118, ({ baselineFinish }) => formatShortDate(baselineFinish)),
  ...[
    projectColumn('Finish Variance', 122, ({ finishVarianceDays }) => days(finishVarianceDays)),
    projectColumn('Planned %', 88, ({ plannedPct }) => formatPct(plannedPct)),
    totalled('Performance %', 118, 'earnedPct', formatPct),
    totalled('Budget (BAC)', 122, 'bac', formatMoney),
    totalled('Actual Cost', 122, 'ac', formatMoney),
    totalled('EAC', 122, 'eac', formatMoney),
    projectColumn('SPI', 56, ({ spi }) => index(spi)),
    projectColumn('CPI', 56, ({ cpi }) => index(cpi)),
    totalled('Activities', 84, 'activities', String),
    totalled('Critical', 74, 'critical', String),
    projectColumn('Lowest Float', 104, ({ minFloatDays }) => days(minFloatDays)),
  ].map(rightAligned),
];

function days(value: number | null) {
  return value !== null && marked(`${value} d`, value < 0);
}

/** An index of 1 is on plan; a little below it is no cause for alarm. */
function index(value: number | null) {
  return value !== null && marked(formatRatio(value), value < 0.95);
}

function marked(text: string, isBad: boolean) {
  return isBad ? <span className="bad">{text}</span> : text;
}
