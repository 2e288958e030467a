import { roundTo } from '../../basics/numbers';
import { counted } from '../../basics/texts';
import type { Time } from '../../basics/time';
import { activityList, type ListedActivity, type ListFilter } from '../../core/reports/lists/activity-list';
import { lookaheadWeeks } from '../../core/reports/lists/look-ahead';
import { type MilestoneRow, milestoneRows } from '../../core/reports/lists/milestone-rows';
import { type PortfolioRow, varianceText } from '../../core/reports/metrics/portfolio-row';
import { type GroupProgressOptions, groupProgress, type ProgressRow } from '../../core/reports/progress/group-progress';
import { noWeightsText } from '../../core/reports/progress/weights';
import { formatDecimals, formatPercent, statusTexts } from '../../core/reports/texts';
import type { Tone } from '../../core/reports/tones';
import type { Widget } from '../../core/reports/widget';
import { cutoffLabel, groupingAtCutoff } from '../../core/reports/widgets/cut-off';
import { activityTableContent } from '../../core/reports/widgets/tables/activity-table';
import { controlTone } from '../../core/reports/widgets/tables/control-table';
import { lookAheadTableContent } from '../../core/reports/widgets/tables/look-ahead-table';
import { milestoneStatusColumn, milestoneTableContent } from '../../core/reports/widgets/tables/milestone-table';
import type { ReportCell, ReportColumn } from '../../core/reports/widgets/tables/report-table';
import {
  daysColumn,
  delayColumn,
  figureColumn,
  reportCodeColumn,
  reportDateColumn,
  reportFloatColumn,
  reportNameColumn,
} from '../../core/reports/widgets/tables/table-columns';
import { widgetGrouping } from '../../core/reports/widgets/widget-basis';
import type { WidgetContent } from '../../core/reports/widgets/widget-content';
import type { Schedule } from '../../core/schedule/schedule';
import { deckDay } from './deck-texts';

/** The texts of a table on a slide. */
export interface DeckTable extends WidgetContent {
  columns: readonly DeckTableColumn[];
  rows: readonly DeckTableRow[];
  /** Says how many rows there are besides. */
  leftOut?: string;
  /** Stands below the title of the slide. */
  about?: string;
}

interface DeckTableColumn {
  head: string;
  holds: ReportColumn<never>['holds'];
}

interface DeckTableRow {
  cells: readonly Pick<ReportCell, 'text' | 'tone' | 'state'>[];
  isTotal?: boolean;
  /** A line divides it from the rows above. */
  beginsPart?: boolean;
}

/** More would not fit on a slide. */
const mostRows = 18;

/** The table of a widget; undefined for a kind that has none. */
export function deckTable(widget: Widget, schedule: Schedule): DeckTable | undefined {
  const { showDone, weeks, filter = 'critical', days, limit } = widget;
  switch (widget.kind) {
    case 'progress':
      return progressTable(schedule, widgetGrouping(widget), progressColumns);
    case 'controltable':
      return {
        ...progressTable(schedule, groupingAtCutoff(schedule, widget), [
          ...progressColumns.slice(0, -1),
          varianceColumn((row) => controlTone(schedule, row)),
        ]),
        about: `Plan and forecast ${cutoffLabel(schedule, widget)}`,
      };
    case 'milestones':
      return {
        ...tableOf(milestoneColumns, milestoneRows(schedule, { showDone }), { limit }),
        missing: milestoneTableContent(schedule, widget).missing,
      };
    case 'lookahead': {
      const found = lookaheadWeeks(schedule, weeks);
      const rows = found.flatMap(({ from, rows }) =>
        rows.map((row, place) => ({ ...row, week: place === 0 ? from : null })),
      );
      const counts = found.map(({ from, rows }) => `${deckDay(from)} (${rows.length})`);
      const beginsPart = ({ week }: (typeof rows)[number]) => week !== null;
      return {
        ...tableOf(lookAheadColumns, rows, { limit, beginsPart }),
        missing: lookAheadTableContent(schedule, widget).missing,
        about: `Weeks of ${counts.join(', ')}`,
      };
    }
    case 'table':
      return {
        ...tableOf(activityColumnsFor(filter), activityList(schedule, filter, days), { limit }),
        missing: activityTableContent(schedule, widget).missing,
      };
    default:
      return undefined;
  }
}

function progressTable(
  schedule: Schedule,
  options: GroupProgressOptions,
  columns: readonly ReportColumn<ProgressRow>[],
): DeckTable {
  const { rows, total } = groupProgress(schedule, options);
  const missing = rows.length === 0 ? noWeightsText(schedule, options.basis) : undefined;
  return { ...tableOf(columns, rows, { total }), missing };
}

export function portfolioTable(rows: readonly PortfolioRow[]): DeckTable {
  return tableOf(portfolioColumns, rows);
}

interface TableOptions<Row> {
  limit?: number | undefined;
  total?: Row;
  beginsPart?: (row: Row) => boolean;
}

function tableOf<Row>(
  columns: readonly ReportColumn<Row>[],
  rows: readonly Row[],
  { limit, total, beginsPart }: TableOptions<Row> = {},
): DeckTable {
  const shown = rows.slice(0, Math.min(limit || mostRows, total ? mostRows - 1 : mostRows));
  const leftOut = rows.length - shown.length;
  const cellsOf = (row: Row) =>
    columns.map(({ cell }) => {
      const { code, text, ...look } = cell(row);
      // What is missing leaves its cell empty here.
      return { ...look, text: code ?? (text === '–' ? '' : text) };
    });
  return {
    columns: columns.map(({ head, headNote, holds }) => ({ head: headNote ? `${head}\n(${headNote})` : head, holds })),
    rows: [
      ...shown.map((row) => ({ cells: cellsOf(row), beginsPart: beginsPart?.(row) ?? false })),
      ...(total && rows.length > 0 ? [{ cells: cellsOf(total), isTotal: true }] : []),
    ],
    ...(leftOut > 0 && { leftOut: `${counted(leftOut, 'more row')} in the Excel export.` }),
  };
}

const varianceColumn = (toneOf?: (row: ProgressRow) => Tone | undefined) =>
  figureColumn<ProgressRow>('variance', 'Variance', ({ variance }) => formatPercent(variance, 1), toneOf);

const progressColumns: readonly ReportColumn<ProgressRow>[] = [
  reportNameColumn('group', 'Group', ({ label }) => label),
  figureColumn('weight', 'Weight', ({ weightage }) => formatPercent(weightage, 1)),
  figureColumn('plan', 'Cum. BL plan', ({ plan }) => formatPercent(plan, 1)),
  figureColumn('actual', 'Cum. actual', ({ actual }) => formatPercent(actual, 1)),
  figureColumn('forecast', 'Forecast', ({ forecast }) => formatPercent(forecast, 1)),
  varianceColumn(),
];

const milestoneColumns: readonly ReportColumn<MilestoneRow>[] = [
  reportCodeColumn(),
  reportNameColumn('name', 'Milestone', ({ name }) => name),
  reportDateColumn('baseline', 'Baseline', ({ baseline }) => baseline),
  reportDateColumn('forecast', 'Forecast', ({ forecast }) => forecast),
  delayColumn('variance', 'Variance', ({ varianceDays }) => varianceDays),
  daysColumn('float', 'Float (d)', ({ totalFloatDays }) => totalFloatDays),
  milestoneStatusColumn,
];

/** The first row of a week says its Monday. */
const lookAheadColumns: readonly ReportColumn<ListedActivity & { week: Time | null }>[] = [
  reportDateColumn('week', 'Week of', ({ week }) => week),
  reportCodeColumn(),
  reportNameColumn('name', 'Activity', ({ name }) => name),
  reportDateColumn('start', 'Start', ({ start }) => start),
  reportDateColumn('finish', 'Finish', ({ finish }) => finish),
  figureColumn('percent', '%', percentDone),
];

const activityColumns: readonly ReportColumn<ListedActivity>[] = [
  reportCodeColumn(),
  reportNameColumn('name', 'Activity', ({ name }) => name),
  { id: 'status', head: 'Status', holds: 'text', cell: ({ status }) => ({ text: statusTexts[status] }) },
  figureColumn('percent', '%', percentDone),
  reportDateColumn('start', 'Start', ({ actualStart, start }) => actualStart ?? start),
  reportDateColumn('finish', 'Finish', ({ actualFinish, finish }) => actualFinish ?? finish),
  reportDateColumn('blFinish', 'BL finish', ({ baselineFinish }) => baselineFinish),
  delayColumn('variance', 'Var.', ({ varianceDays }) => varianceDays),
];

/** A list of what has negative float tells it. */
function activityColumnsFor(filter: ListFilter): readonly ReportColumn<ListedActivity>[] {
  return filter === 'negative-float'
    ? [...activityColumns, reportFloatColumn(({ totalFloatDays }) => totalFloatDays)]
    : activityColumns;
}

const portfolioColumns: readonly ReportColumn<PortfolioRow>[] = [
  reportCodeColumn('Project'),
  reportNameColumn('name', 'Name', ({ name }) => name),
  reportDateColumn('dataDate', 'Data date', ({ dataDate }) => dataDate),
  reportDateColumn('finish', 'Finish', ({ finish }) => finish),
  delayColumn('variance', 'Variance', ({ varianceDays }) => varianceDays, varianceText),
  figureColumn('percent', '% complete', ({ percent }) => formatPercent(percent, 1)),
  { id: 'basis', head: 'Weighed', holds: 'text', cell: ({ basis }) => ({ text: basis }) },
  figureColumn('spi', 'SPI', ({ spi }) => formatDecimals(spi, 2)),
  figureColumn('cpi', 'CPI', ({ cpi }) => formatDecimals(cpi, 2)),
  figureColumn('late', 'Late (open)', ({ late }) => String(late)),
];

function percentDone({ percent }: ListedActivity): string {
  return `${roundTo(percent, 0)}%`;
}
