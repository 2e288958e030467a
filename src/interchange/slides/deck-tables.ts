import { roundTo } from '../../basics/numbers';
import type { Time } from '../../basics/time';
import type { ActivityRow } from '../../core/reports/lists/activity-list';
import { lookaheadWeeks } from '../../core/reports/lists/look-ahead';
import type { MilestoneRow } from '../../core/reports/lists/milestone-rows';
import type { PortfolioRow } from '../../core/reports/metrics/portfolio-row';
import type { ProgressRow } from '../../core/reports/progress/group-progress';
import { formatPercent } from '../../core/reports/texts';
import type { Widget } from '../../core/reports/widget';
import { activityTableContent } from '../../core/reports/widgets/activity-table';
import { lookAheadTableContent } from '../../core/reports/widgets/look-ahead-table';
import { milestoneTableContent } from '../../core/reports/widgets/milestone-table';
import { isHeading, type ReportTable } from '../../core/reports/widgets/parts/report-table';
import { portfolioTableContent } from '../../core/reports/widgets/portfolio-table';
import { progressTableContent } from '../../core/reports/widgets/progress-table';
import type { Schedule } from '../../core/schedule/schedule';
import { deckDay } from './deck-texts';

/** The texts of a table on a slide. */
export interface DeckTable {
  columns: readonly Omit<DeckColumn<never>, 'text'>[];
  rows: readonly (readonly string[])[];
  total?: readonly string[] | undefined;
  /** How many rows there are besides. */
  leftOut: number;
  /** Stands in place of rows. */
  missing?: string | undefined;
}

interface DeckColumn<Row> {
  head: string;
  /** In inches; 0 for names, which take what the others leave. */
  width: number;
  isFigure?: true;
  text: (row: Row) => string;
}

/** The table of a widget; undefined for a kind that has none. */
export function deckTable(widget: Widget, schedule: Schedule): DeckTable | undefined {
  switch (widget.kind) {
    case 'progress':
    case 'controltable':
      return tableOf(progressTableContent(schedule, widget), progressColumns);
    case 'milestones': {
      const { days: _, ...settings } = widget;
      return tableOf(milestoneTableContent(schedule, settings), milestoneColumns);
    }
    case 'lookahead':
      return lookAheadTable(schedule, widget);
    case 'table': {
      const { sort: _, columns: __, ...settings } = widget;
      return tableOf(activityTableContent(schedule, { limit: 200, ...settings }), activityColumns);
    }
    default:
      return undefined;
  }
}

export function portfolioTable(rows: readonly PortfolioRow[]): DeckTable {
  return tableOf(portfolioTableContent(rows), portfolioColumns);
}

/** More would not fit on a slide. */
const mostRows = 18;

/** Only the rows that are shown are made into texts. The total is always among them. */
function tableOf<Row extends object>(
  { rows, total, missing }: Pick<ReportTable<Row>, 'rows' | 'total' | 'missing'>,
  columns: readonly DeckColumn<Row>[],
): DeckTable {
  if (missing) return { columns, rows: [], leftOut: 0, missing };
  const textsOf = (row: Row) => columns.map(({ text }) => text(row));
  const shown = rows.slice(0, total ? mostRows - 1 : mostRows).filter((row): row is Row => !isHeading(row));
  return {
    columns,
    rows: shown.map(textsOf),
    total: total && textsOf(total),
    leftOut: rows.length - shown.length,
  };
}

interface WeekRow {
  /** Its Monday, on the first row of a week. */
  week: Time | null;
  row: ActivityRow;
}

function lookAheadTable(schedule: Schedule, widget: Widget): DeckTable {
  const rows = lookaheadWeeks(schedule, widget.weeks, widget.limit).flatMap(({ from, rows }) =>
    rows.map((row, place): WeekRow => ({ week: place === 0 ? from : null, row })),
  );
  const missing = rows.length === 0 ? lookAheadTableContent(schedule, widget).missing : undefined;
  return tableOf({ rows, missing }, lookAheadColumns);
}

const progressColumns: readonly DeckColumn<ProgressRow>[] = [
  { head: 'Group', width: 0, text: ({ label }) => label },
  shareColumn('Weight', ({ weightage }) => weightage),
  shareColumn('Cum. BL plan', ({ plan }) => plan),
  shareColumn('Cum. actual', ({ actual }) => actual),
  shareColumn('Forecast', ({ forecast }) => forecast),
  shareColumn('Variance', ({ variance }) => variance),
];

function shareColumn(head: string, read: (row: ProgressRow) => number): DeckColumn<ProgressRow> {
  return figureColumn(head, 1.3, (row) => formatPercent(read(row), 1));
}

const milestoneColumns: readonly DeckColumn<MilestoneRow>[] = [
  { head: 'ID', width: 1.1, text: ({ code }) => code },
  { head: 'Milestone', width: 0, text: ({ name }) => name },
  dateColumn('Baseline', ({ baseline }) => baseline),
  dateColumn('Forecast', ({ forecast }) => forecast),
  daysColumn('Variance (d)', ({ varianceDays }) => varianceDays),
  daysColumn('Float (d)', ({ totalFloatDays }) => totalFloatDays),
  { head: 'Status', width: 1.3, text: ({ state }) => state },
];

const lookAheadColumns: readonly DeckColumn<WeekRow>[] = [
  dateColumn('Week of', ({ week }) => week),
  { head: 'ID', width: 1.1, text: ({ row }) => row.code },
  { head: 'Activity', width: 0, text: ({ row }) => row.name },
  dateColumn('Start', ({ row }) => row.start),
  dateColumn('Finish', ({ row }) => row.finish),
  percentColumn(({ row }) => row.percent),
];

const activityColumns: readonly DeckColumn<ActivityRow>[] = [
  { head: 'ID', width: 1.1, text: ({ code }) => code },
  { head: 'Activity', width: 0, text: ({ name }) => name },
  { head: 'Status', width: 1.2, text: ({ status }) => status },
  percentColumn(({ percent }) => percent),
  dateColumn('Start', ({ actualStart, start }) => actualStart ?? start),
  dateColumn('Finish', ({ actualFinish, finish }) => actualFinish ?? finish),
  dateColumn('BL finish', ({ baselineFinish }) => baselineFinish),
  daysColumn('Var. (d)', ({ varianceDays }) => varianceDays, 0.9),
];

const portfolioColumns: readonly DeckColumn<PortfolioRow>[] = [
  { head: 'Project', width: 1.3, text: ({ code }) => code },
  { head: 'Name', width: 0, text: ({ name }) => name },
  dateColumn('Data date', ({ dataDate }) => dataDate),
  dateColumn('Finish', ({ finish }) => finish),
  daysColumn('Variance (d)', ({ varianceDays }) => varianceDays),
  figureColumn('% complete', 1.25, ({ percent }) => formatPercent(percent, 1)),
  figureColumn('SPI', 0.7, ({ spi }) => spi?.toFixed(2) ?? ''),
  figureColumn('CPI', 0.7, ({ cpi }) => cpi?.toFixed(2) ?? ''),
  figureColumn('Late', 0.7, ({ late }) => String(late)),
];

function figureColumn<Row>(head: string, width: number, text: (row: Row) => string): DeckColumn<Row> {
  return { head, width, isFigure: true, text };
}

function percentColumn<Row>(read: (row: Row) => number): DeckColumn<Row> {
  return figureColumn('%', 0.7, (row) => `${roundTo(read(row), 0)}%`);
}

function daysColumn<Row>(head: string, read: (row: Row) => number | null, width = 1.25): DeckColumn<Row> {
  return figureColumn(head, width, (row) => String(read(row) ?? ''));
}

function dateColumn<Row>(head: string, read: (row: Row) => Time | null): DeckColumn<Row> {
  return { head, width: 1.3, text: (row) => deckDay(read(row)) };
}
