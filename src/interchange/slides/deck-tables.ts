/*
 * Turns the contents of report tables into plain texts for slides. The kind of a widget decides
 * which content is fetched and which columns it gets; portfolio rows come in by an entry of their
 * own. Both ways end in `tableOf`, which drops headings, cuts the rows to what a slide takes and
 * counts the rest. Look-ahead rows make a detour first, because their weeks stand in those
 * headings and would be lost. Nothing is kept between calls: the column lists are only read.
 */
import { roundTo } from '../../basics/numbers';
import { counted } from '../../basics/texts';
import type { Time } from '../../basics/time';
import type { ListedActivity } from '../../core/reports/lists/activity-list';
import type { MilestoneRow } from '../../core/reports/lists/milestone-rows';
import { type PortfolioRow, varianceText } from '../../core/reports/metrics/portfolio-row';
import type { ProgressRow } from '../../core/reports/progress/group-progress';
import { formatDecimals, formatPercent, statusTexts } from '../../core/reports/texts';
import type { Tone } from '../../core/reports/tones';
import type { Widget } from '../../core/reports/widget';
import { cutoffLabel } from '../../core/reports/widgets/cut-off';
import { activityTableContent } from '../../core/reports/widgets/tables/activity-table';
import { controlTableContent, controlTone } from '../../core/reports/widgets/tables/control-table';
import { lookAheadTableContent } from '../../core/reports/widgets/tables/look-ahead-table';
import { milestoneStatusColumn, milestoneTableContent } from '../../core/reports/widgets/tables/milestone-table';
import { portfolioTableContent } from '../../core/reports/widgets/tables/portfolio-table';
import { progressTableContent } from '../../core/reports/widgets/tables/progress-table';
import {
  isHeading,
  type ReportCell,
  type ReportColumn,
  type ReportHeading,
  type ReportTable,
} from '../../core/reports/widgets/tables/report-table';
import {
  daysColumn,
  delayColumn,
  figureColumn,
  reportCodeColumn,
  reportDateColumn,
  reportFloatColumn,
  reportNameColumn,
} from '../../core/reports/widgets/tables/table-columns';
import type { WidgetContent } from '../../core/reports/widgets/widget-content';
import type { Schedule } from '../../core/schedule/schedule';
import { deckDay } from './deck-texts';

/** The texts of a table on a slide. */
export interface DeckTable extends WidgetContent {
  /**
   * Cells are matched to columns by their place alone, so each row needs as many cells as there
   * are columns, in the same order.
   */
  columns: readonly DeckTableColumn[];
  rows: readonly DeckTableRow[];
  /** Says how many rows there are besides. */
  leftOut?: string;
  /** Stands below the title of the slide. */
  about?: string;
}

interface DeckTableColumn {
  /**
   * May hold a line break, with a note in brackets on the second line.
   */
  head: string;
  /**
   * Steers the layout on the slide: 'figure' is aligned to the right, and 'name' alone gives up
   * width when the columns are too wide together. A table that wide therefore needs a name column.
   */
  holds: ReportColumn<never>['holds'];
}

interface DeckTableRow {
  /**
   * Where a cell has a `state`, the slide takes the colour from that and ignores `tone`.
   */
  cells: readonly Pick<ReportCell, 'text' | 'tone' | 'state'>[];
  isTotal?: boolean;
  /** A line divides it from the rows above. */
  beginsPart?: boolean;
}

/** More would not fit on a slide. */
const mostRows = 18;

/** The table of a widget, with the rows of its card; undefined for a kind that has none. */
export function deckTable(widget: Widget, schedule: Schedule): DeckTable | undefined {
  switch (widget.kind) {
    case 'progress':
      return tableOf(progressColumns(), progressTableContent(schedule, widget));
    case 'controltable': {
      // The tones depend on the schedule, so these columns are made anew for each call. The
      // 'progress' kind passes no function and leaves its variances without a tone.
      const columns = progressColumns((row) => controlTone(schedule, row));
      const about = `Plan and forecast ${cutoffLabel(schedule, widget)}`;
      return { ...tableOf(columns, controlTableContent(schedule, widget)), about };
    }
    case 'milestones':
      return tableOf(milestoneColumns, milestoneTableContent(schedule, widget));
    case 'lookahead':
      return lookAheadTable(lookAheadTableContent(schedule, widget));
    case 'table':
      return tableOf(activityColumnsFor(widget.filter), activityTableContent(schedule, widget));
    default:
      return undefined;
  }
}

/**
 * Takes finished rows in place of a widget and a schedule, and so is no case of `deckTable`.
 */
export function portfolioTable(rows: readonly PortfolioRow[]): DeckTable {
  return tableOf(portfolioColumns, portfolioTableContent(rows));
}

/** The first row of each week says its Monday, in place of the heading that the card has there. */
function lookAheadTable({ missing, rows, leftOut = 0 }: ReportTable<ListedActivity>): DeckTable {
  // Taken before any rows are cut, so the line about the weeks also names those whose activities
  // no longer fit on the slide.
  const weeks = rows.filter(isHeading);
  // Looks only at the row directly above. Heading 4 March, A, B, heading 11 March, C gives A the
  // 4th, B null and C the 11th.
  const weekOf = (place: number) => {
    const above = rows[place - 1];
    return isHeading(above) ? above.from : null;
  };
  // `place` has to count the headings too, so they are dropped in the same pass; filtering them
  // out beforehand would leave `weekOf` nothing to find.
  const listed = rows.flatMap((row, place) => (isHeading(row) ? [] : [{ ...row, week: weekOf(place) }]));
  // A week that is not null also marks where a dividing line is drawn, so dates and lines cannot
  // drift apart.
  return {
    ...tableOf(lookAheadColumns, { missing, rows: listed, leftOut }, ({ week }) => week !== null),
    about: `Weeks of ${weeks.map(({ from, count }) => `${deckDay(from)} (${count})`).join(', ')}`,
  };
}

/**
 * The total has the same form as a row, so it goes through the same columns.
 */
type CardTable<Row> = Pick<ReportTable<Row>, 'missing' | 'leftOut' | 'total'> & {
  rows: readonly (Row | ReportHeading)[];
};

/** The rows of a card under other columns, as far as a slide has room for them. */
function tableOf<Row extends object>(
  columns: readonly ReportColumn<Row>[],
  { missing, rows, leftOut = 0, total }: CardTable<Row>,
  beginsPart?: (row: Row) => boolean,
): DeckTable {
  // Headings go first, so that they neither use up places on the slide nor count as rows left out.
  const listed = rows.filter((row): row is Row => !isHeading(row));
  // A total takes one of the 18 places, which leaves 17 for rows.
  const shown = listed.slice(0, total ? mostRows - 1 : mostRows);
  // Adds what the card itself had already left out. With 25 rows, a total and a `leftOut` of 5, 17
  // are shown and 8 + 5 = 13 are reported.
  const others = listed.length - shown.length + leftOut;
  const cellsOf = (row: Row) =>
    columns.map(({ cell }) => {
      // A code, where there is one, goes before the text. Both are taken out of `look`, so that
      // only the rest, such as tone and state, is passed on unchanged.
      const { code, text, ...look } = cell(row);
      // What is missing leaves its cell empty here.
      return { ...look, text: code ?? (text === '–' ? '' : text) };
    });
  // The total appears only below at least one row, and `leftOut` is absent rather than zero when
  // everything is shown, so the slide gets no last line.
  return {
    missing,
    columns: columns.map(({ head, headNote, holds }) => ({ head: headNote ? `${head}\n(${headNote})` : head, holds })),
    rows: [
      ...shown.map((row) => ({ cells: cellsOf(row), beginsPart: beginsPart?.(row) ?? false })),
      ...(total && listed.length > 0 ? [{ cells: cellsOf(total), isTotal: true }] : []),
    ],
    ...(others > 0 && { leftOut: counted(others, 'more row') }),
  };
}

const progressColumns = (toneOf?: (row: ProgressRow) => Tone | undefined): readonly ReportColumn<ProgressRow>[] => [
  reportNameColumn('group', 'Group', ({ label }) => label),
  figureColumn('weight', 'Weight', ({ weightage }) => formatPercent(weightage, 1)),
  figureColumn('plan', 'Cum. BL plan', ({ plan }) => formatPercent(plan, 1)),
  figureColumn('actual', 'Cum. actual', ({ actual }) => formatPercent(actual, 1)),
  figureColumn('forecast', 'Forecast', ({ forecast }) => formatPercent(forecast, 1)),
  figureColumn('variance', 'Variance', ({ variance }) => formatPercent(variance, 1), toneOf),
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

/**
 * Actual dates go before the others here, while the look-ahead columns show `start` and `finish`
 * as they are.
 */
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
function activityColumnsFor(filter: Widget['filter']): readonly ReportColumn<ListedActivity>[] {
  // Spreads into a new array, because the shared list serves all other filters and must not grow.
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

/**
 * Has to stay a function declaration: the column lists above refer to it while the module loads,
 * when a constant down here would not be set yet.
 */
function percentDone({ percent }: ListedActivity): string {
  return `${roundTo(percent, 0)}%`;
}
