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
      staying={3}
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
  projectColumn('Data Date', 84, ({ dataDate }) => formatShortDate(dataDate)),
  totalled('Start', 84, 'start', formatShortDate),
  totalled('Finish', 84, 'finish', formatShortDate),
  projectColumn('Baseline Finish', 112, ({ baselineFinish }) => formatShortDate(baselineFinish)),
  ...[
    projectColumn('Finish Variance', 112, ({ finishVarianceDays }) => days(finishVarianceDays)),
    projectColumn('Planned %', 84, ({ plannedPct }) => formatPct(plannedPct)),
    totalled('Performance %', 108, 'earnedPct', formatPct),
    totalled('Budget (BAC)', 110, 'bac', formatMoney),
    totalled('Actual Cost', 110, 'ac', formatMoney),
    totalled('EAC', 110, 'eac', formatMoney),
    projectColumn('SPI', 56, ({ spi }) => index(spi)),
    projectColumn('CPI', 56, ({ cpi }) => index(cpi)),
    totalled('Activities', 78, 'activities', String),
    totalled('Critical', 70, 'critical', String),
    projectColumn('Lowest Float', 96, ({ minFloatDays }) => days(minFloatDays)),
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
