/*
 * Turns a schedule and a dashboard into the sheets of a report workbook and has them written piece
 * by piece. buildWorkbook narrows the schedule to the dashboard's slices and gathers in a Source
 * what the parts need; sheetsOf then asks each part in turn for its sheets, and the writing begins
 * when they are all there. Each sheet goes through reportSheet, which joins column definitions
 * with rows, settles the widths and leaves the cells to be worked out when the writer asks for a
 * row. The order of the parts is the order of the sheets.
 */
import { sum } from '../../basics/numbers';
import { type Steps, stages } from '../../basics/steps';
import type { Time } from '../../basics/time';
import { type HistogramBucket, resourceHistogram } from '../../core/cost/histogram';
import type { SCurvePoint } from '../../core/cost/s-curve';
import { earnedValueFigures } from '../../core/reports/analysis/earned-value-figures';
import { resourceProfile } from '../../core/reports/analysis/resource-profile';
import type { Dashboard } from '../../core/reports/dashboard/dashboard';
import { fillPlaceholders, pageFacts } from '../../core/reports/dashboard/dashboard-texts';
import { activityList, type ListedActivity } from '../../core/reports/lists/activity-list';
import { metricValue } from '../../core/reports/metrics/metric-value';
import { type PortfolioRow, varianceText } from '../../core/reports/metrics/portfolio-row';
import { projectMeasure } from '../../core/reports/metrics/project-figures';
import { groupProgress, type ProgressRow } from '../../core/reports/progress/group-progress';
import { type ProgressPoint, progressCurve } from '../../core/reports/progress/progress-by-period';
import { widgetSchedule } from '../../core/reports/progress/slices';
import { noWeightsText } from '../../core/reports/progress/weights';
import type { Widget } from '../../core/reports/widget';
import { cardState, type PageState, pageState } from '../../core/reports/widgets/card-state';
import { figureHint } from '../../core/reports/widgets/figures/missing-figures';
import { widgetGrouping } from '../../core/reports/widgets/widget-basis';
import { projectTitle } from '../../core/schedule/project-title';
import { resourceLabels } from '../../core/schedule/resources';
import type { Schedule } from '../../core/schedule/schedule';
import type { CellKind } from './cell-styles';
import {
  type Cell,
  type letterWidths,
  type Sheet,
  type SheetColumn,
  widthOfTexts,
  writeWorkbookInSteps,
} from './write-workbook';

/**
 * With null, nothing or an empty list as the portfolio, the workbook has no Portfolio sheet.
 */
export interface ReportWorkbookOptions {
  /** Its first progress table of this project tells how progress is grouped and weighted. */
  dashboard: Dashboard;
  /** A line for every stored project. */
  portfolio?: readonly PortfolioRow[] | null | undefined;
}

/**
 * Writes the figures of a whole project, as far as the dashboard's filter leaves it, as a workbook in short steps, each of
 * which hands on some bytes of the file. They are the very figures of the cards, as both get them from the same functions.
 */
export function* buildWorkbook(
  schedule: Schedule,
  { dashboard, portfolio }: ReportWorkbookOptions,
  onPart: (part: Uint8Array<ArrayBuffer>) => void,
): Steps {
  // Only the schedule is narrowed here. The facts and the page state are made from the whole one,
  // together with the dashboard that holds the slices.
  const source: Source = {
    schedule: widgetSchedule(schedule, {}, dashboard.slices)!,
    facts: pageFacts(dashboard, schedule),
    page: pageState(dashboard, schedule),
    progressTable: dashboard.widgets.find(tellsOfProgress) ?? plainProgressTable,
    portfolio: portfolio ?? [],
  };
  const [computing, writing] = stages([1, 3]);
  // The sheets are needed as a whole before the next stage starts, so an error while their rows
  // are gathered comes up before onPart has been given a byte.
  const sheets = yield* computing(sheetsOf(source));
  yield* writing(writeWorkbookInSteps(sheets, onPart));
}

interface Source {
  schedule: Schedule;
  /** What the figures depend on, in words. */
  facts: readonly SummaryRow[];
  page: PageState;
  progressTable: Widget;
  portfolio: readonly PortfolioRow[];
}

/**
 * A widget without a project ID belongs to the project at hand. One that names a project is passed
 * over, as its grouping is meant for other figures.
 */
function tellsOfProgress({ kind, projectId }: Widget): boolean {
  return kind === 'progress' && !projectId;
}

/**
 * Used when the dashboard has no such table, so that Summary and the progress sheets still have a
 * grouping to go by.
 */
const plainProgressTable: Widget = { id: '', kind: 'progress', title: '', w: 12, h: 2 };
/**
 * Carries one metric after another into cardState, which takes a widget.
 */
const plainTile: Widget = { id: '', kind: 'kpi', title: '', w: 3, h: 1 };

/** The parts of the workbook, each with its sheets; with none when it has nothing to say. */
const parts: readonly ((source: Source) => Sheet[])[] = [
  summary,
  progress,
  ({ schedule }) => [activitySheet('Late & Critical', activityList(schedule, 'late'))],
  ({ schedule }) => [activitySheet(lookAheadSheet, activityList(schedule, 'starting-soon', 21))],
  ({ schedule }) => [activitySheet('All Activities', activityList(schedule, 'all'))],
  costCurve,
  resourceWeeks,
  ({ portfolio }) => (portfolio.length > 0 ? [reportSheet('Portfolio', portfolioColumns, portfolio)] : []),
];

/** Each part takes a moment for a large project, and is a step. */
function* sheetsOf(source: Source): Steps<Sheet[]> {
  const sheets: Sheet[] = [];
  for (const [place, part] of parts.entries()) {
    // A part returns a list, so it can add no sheet, one, or two as progress does.
    sheets.push(...part(source));
    // The share that is done: with eight parts, 0.125 after the first and 1 after the last.
    yield (place + 1) / parts.length;
  }
  return sheets;
}

/** A column with what it says of a row. Dates are given as times. */
interface ReportSheetColumn<Row> extends SheetColumn {
  /** The column beside it would cut its texts, so it is as wide as they are, within limits. */
  texts?: keyof typeof letterWidths;
  /**
   * A null leaves the cell empty. In a column of the kind "date", a number is taken as a time and
   * becomes a Date in written.
   */
  cell: (row: Row) => string | number | null;
}

/**
 * A column gets the larger of its defined width and what its content needs, so a definition states
 * the least width. The rows are read again in cellsAt, so they must not change until the file is
 * written.
 */
function reportSheet<Row>(name: string, columns: readonly ReportSheetColumn<Row>[], rows: readonly Row[]): Sheet {
  return {
    name,
    columns: columns.map((column) => ({ ...column, width: Math.max(column.width, widthOfCells(column, rows)) })),
    rowCount: rows.length,
    cellsAt: (place) => columns.map(({ kind, cell }) => written(cell(rows[place]), kind)),
    titles: 'reportTitle',
  };
}

function written(value: string | number | null, kind: CellKind): Cell {
  if (typeof value !== 'number') return value;
  // Has to come before the rounding below, as times are numbers too.
  if (kind === 'date') return new Date(value);
  // Differences can be off in their last digits, and spreadsheets would show "-0.00%".
  return Math.abs(value) < 1e-9 ? 0 : value;
}

/** What the largest amount or the longest text of a column needs: a number that finds no room is shown as "####". */
function widthOfCells<Row>({ kind, texts, cell }: ReportSheetColumn<Row>, rows: readonly Row[]): number {
  if (texts) return widthOfTexts(texts, rows, (row) => String(cell(row)));
  // Columns of other kinds get 0, which leaves their defined width in force.
  if (kind !== 'amount' && kind !== 'quantity') return 0;
  // Goes by absolute values, so a large negative number counts as well, and null counts as 0.
  const largest = rows.reduce((most, row) => Math.max(most, Math.abs(Number(cell(row)))), 0);
  // The three more leave room for a minus sign and a decimal: -1,234.5 is measured as 1,235, which
  // has five characters, and needs eight.
  return Math.round(largest).toLocaleString('en').length + 3;
}

/** The metrics that sum a project up. */
const summaryMetricIds = [
  'finish',
  'finishVariance',
  'percentComplete',
  'spi',
  'cpi',
  'bac',
  'ev',
  'ac',
  'eac',
  'vac',
  'activities',
  'critical',
  'late',
];

interface SummaryRow {
  label: string;
  value: string;
  hint?: string | undefined;
}

function summary({ schedule, facts, page, progressTable }: Source): Sheet[] {
  const project = { label: 'Project', value: projectTitle(schedule) };
  // Each metric passes through cardState, so a figure for which a card reports something missing
  // is not shown here either: its value becomes a dash, and the note says what is missing.
  const figures = summaryMetricIds.map((id): SummaryRow => {
    const figure = metricValue(schedule, id);
    const { notes, missing } = cardState({ ...plainTile, metric: id }, schedule, page);
    if (missing !== null) return { label: figure.label, value: '–', hint: missing };
    // The figure is spread first, as its own hint has to give way to the joined one. Blank pieces
    // are dropped, so no separator stands without a text on both sides.
    return { ...figure, hint: [notes.basis, figureHint(id, figure)].filter(Boolean).join(' · ') };
  });
  const { notes, missing } = cardState(progressTable, schedule, page);
  const noWeights = notes.basis ? undefined : noWeightsText;
  // What is missing takes precedence over the remark on weights, which is set only when there is
  // no basis.
  const weights = { label: 'Weighted progress', value: notes.basis || '–', hint: missing ?? noWeights };
  // No filter takes it away.
  const dataDate = metricValue(schedule, 'dataDate');
  // Facts stand right under the project, so a filtered workbook says what it covers before its
  // first figure.
  return [reportSheet('Summary', summaryColumns, [project, ...facts, dataDate, ...figures, weights, lookAhead])];
}

/** Look-aheads on a dashboard have the work that is under way, too. */
const lookAheadSheet = 'Look-ahead 3 weeks';
/**
 * States the same span as the title of the sheet and the 21 that is passed to activityList, 3
 * weeks of 7 days. The three have to change together.
 */
const lookAhead: SummaryRow = {
  label: lookAheadSheet,
  value: 'Starting in 21 days',
  hint: 'Work under way: see All Activities',
};

const summaryColumns: readonly ReportSheetColumn<SummaryRow>[] = [
  { title: 'Measure', width: 26, kind: 'text', cell: ({ label }) => label },
  { title: 'Value', width: 18, kind: 'text', cell: ({ value }) => value },
  { title: 'Note', width: 30, kind: 'text', cell: ({ hint }) => hint || null },
];

/**
 * Has three outcomes: two sheets with a sentence each when cardState reports something missing, no
 * sheet when no group comes back, and otherwise the table and the curve.
 */
function progress({ schedule, page, progressTable }: Source): Sheet[] {
  const title = fillPlaceholders(progressTable.title, schedule) || 'Overall';
  const { missing } = cardState(progressTable, schedule, page);
  if (missing !== null) {
    const reason: ReportSheetColumn<string> = { title, width: 60, kind: 'text', cell: (text) => text };
    return ['Progress', 'Progress S-Curve'].map((name) => reportSheet(name, [reason], [missing]));
  }
  // Both sheets take their basis from this one grouping, so table and curve are weighted alike.
  const grouping = widgetGrouping(progressTable);
  const { rows, total } = groupProgress(schedule, grouping);
  if (rows.length === 0) return [];
  const groups: ReportSheetColumn<ProgressRow> = { title, width: 30, kind: 'text', cell: ({ label }) => label };
  const curve = progressCurve(schedule, { basis: grouping.basis, step: 'month' });
  // The total is appended as the last row, and hasTotal marks the sheet as having one, which
  // reportSheet does not do by itself.
  return [
    { ...reportSheet('Progress', [groups, ...shareColumns], [...rows, total]), hasTotal: true },
    reportSheet('Progress S-Curve', progressCurveColumns, curve),
  ];
}

/**
 * The cells are fractions, and the number format shows 0.125 as 12.50%.
 */
const shareColumns: readonly ReportSheetColumn<ProgressRow>[] = [
  { title: 'Weightage', width: 12, kind: 'percent', cell: ({ weightage }) => weightage },
  { title: 'Cum. BL Plan %', width: 15, kind: 'finePercent', cell: ({ plan }) => plan },
  { title: 'Cum. Actual %', width: 15, kind: 'finePercent', cell: ({ actual }) => actual },
  { title: 'Variance wrt BL (%)', width: 20, kind: 'finePercent', cell: ({ variance }) => variance },
];

const progressCurveColumns: readonly ReportSheetColumn<ProgressPoint>[] = [
  { title: 'Period end', width: 13, kind: 'date', cell: ({ t }) => t },
  { title: 'Cum. BL Plan %', width: 15, kind: 'finePercent', cell: ({ plan }) => plan },
  { title: 'Cum. Actual %', width: 15, kind: 'finePercent', cell: ({ actual }) => actual },
  { title: 'Forecast %', width: 13, kind: 'finePercent', cell: ({ forecast }) => forecast },
  { title: 'Period Plan %', width: 14, kind: 'finePercent', cell: ({ periodPlan }) => periodPlan },
  { title: 'Period Actual %', width: 15, kind: 'finePercent', cell: ({ periodActual }) => periodActual },
];

/**
 * Set after the spread, so that this style of titles replaces the one from reportSheet.
 */
function activitySheet(name: string, rows: readonly ListedActivity[]): Sheet {
  return { ...reportSheet(name, activitySheetColumns, rows), titles: 'filterTitle' };
}

/**
 * Shared by the activity sheets and Portfolio, so that the column reads alike in both.
 */
const lateTitle = 'Variance (days late)';

/**
 * The percentage is a plain number here, unlike in Portfolio, where it is a share with a percent
 * format. IDs and names can widen their columns, and an activity that is not critical has an empty
 * cell.
 */
const activitySheetColumns: readonly ReportSheetColumn<ListedActivity>[] = [
  { title: 'Activity ID', width: 14, kind: 'text', texts: 'ids', cell: ({ code }) => code },
  { title: 'Name', width: 42, kind: 'text', texts: 'names', cell: ({ name }) => name },
  { title: 'Status', width: 12, kind: 'text', cell: ({ status }) => status },
  { title: '% Complete', width: 11, kind: 'number', cell: ({ percent }) => percent },
  { title: 'Start', width: 12, kind: 'date', cell: ({ start }) => start },
  { title: 'Finish', width: 12, kind: 'date', cell: ({ finish }) => finish },
  { title: 'Baseline Finish', width: 15, kind: 'date', cell: ({ baselineFinish }) => baselineFinish },
  { title: lateTitle, width: 18, kind: 'number', cell: ({ varianceDays }) => varianceDays },
  { title: 'Total Float (d)', width: 14, kind: 'number', cell: ({ totalFloatDays }) => totalFloatDays },
  { title: 'Critical', width: 9, kind: 'text', cell: ({ critical }) => (critical ? 'Yes' : null) },
];

function costCurve({ schedule }: Source): Sheet[] {
  const { curve } = earnedValueFigures(schedule, projectMeasure(schedule));
  return curve.length > 0 ? [reportSheet('S-Curve', costCurveColumns, curve)] : [];
}

/**
 * weekColumn is called while the module loads, which works although it stands further down,
 * because function declarations are hoisted. As a constant it would fail here.
 */
const costCurveColumns: readonly ReportSheetColumn<SCurvePoint>[] = [
  weekColumn(),
  { title: 'Planned', width: 14, kind: 'amount', cell: ({ pv }) => pv },
  { title: 'Earned', width: 14, kind: 'amount', cell: ({ ev }) => ev },
  { title: 'Actual', width: 14, kind: 'amount', cell: ({ ac }) => ac },
  { title: 'Forecast', width: 14, kind: 'amount', cell: ({ forecast }) => forecast },
];

/** Weeks and total are those of the histogram on screen, which leaves out materials: they are no hours. */
function resourceWeeks({ schedule }: Source): Sheet[] {
  // The first bar of the profile sets where the weeks begin. Without bars this is undefined, and
  // resourceHistogram gets no week to align to.
  const alignedTo = resourceProfile(schedule, {}).bars[0]?.t;
  const { bars, resources } = resourceHistogram(schedule, { alignedTo });
  if (bars.length === 0) return [];
  const labelOf = resourceLabels(resources);
  const working = resources.filter(({ type }) => type !== 'material');
  const columns = resources.map(
    (resource): ReportSheetColumn<HistogramBucket> => ({
      title: `${labelOf(resource)} (${resource.unit})`,
      width: 14,
      kind: 'quantity',
      // Null keeps the cell empty in a week for which the resource has no entry, while the total
      // counts it as 0.
      cell: ({ byResource }) => byResource.get(resource.id) ?? null,
    }),
  );
  // Leaves materials out of the sum, and names its unit only when there are some beside it: with 4
  // h of a crew and 10 m3 of sand in a week, "Total (h)" is 4.
  const total: ReportSheetColumn<HistogramBucket> = {
    title: working.length < resources.length ? 'Total (h)' : 'Total',
    width: 12,
    kind: 'quantity',
    cell: ({ byResource }) => sum(working.map(({ id }) => byResource.get(id) ?? 0)),
  };
  return [reportSheet('Resources by Week', [weekColumn(), ...columns, total], bars)];
}

function weekColumn<Row extends { t: Time }>(): ReportSheetColumn<Row> {
  return { title: 'Week', width: 12, kind: 'date', cell: ({ t }) => t };
}

const portfolioColumns: readonly ReportSheetColumn<PortfolioRow>[] = [
  { title: 'Project', width: 14, kind: 'text', texts: 'ids', cell: ({ code }) => code },
  { title: 'Name', width: 34, kind: 'text', texts: 'names', cell: ({ name }) => name },
  { title: 'Data Date', width: 12, kind: 'date', cell: ({ dataDate }) => dataDate },
  { title: 'Finish', width: 12, kind: 'date', cell: ({ finish }) => finish },
  {
    title: lateTitle,
    width: 18,
    kind: 'number',
    // With planned dates alone the cell holds a text in place of a number, which written passes on
    // as it is.
    cell: (row) => (row.hasOnlyPlannedDates ? varianceText(row) : row.varianceDays),
  },
  { title: '% Complete', width: 11, kind: 'percent', cell: ({ percent }) => percent },
  { title: 'Weighed', width: 14, kind: 'text', cell: ({ basis }) => basis },
  { title: 'SPI', width: 8, kind: 'ratio', cell: ({ spi }) => spi },
  { title: 'CPI', width: 8, kind: 'ratio', cell: ({ cpi }) => cpi },
  { title: 'Late (open)', width: 11, kind: 'number', cell: ({ late }) => late },
];
