import type PptxGenJS from 'pptxgenjs';
import { roundTo, sum } from '../../basics/numbers';
import { counted } from '../../basics/texts';
import type { Time } from '../../basics/time';
import { type ActivityRow, activityList } from '../../core/reports/lists/activity-list';
import { lookaheadWeeks } from '../../core/reports/lists/look-ahead';
import { type MilestoneRow, milestoneRows } from '../../core/reports/lists/milestone-rows';
import { type PortfolioRow, varianceText } from '../../core/reports/metrics/portfolio-row';
import { type GroupProgressOptions, groupProgress, type ProgressRow } from '../../core/reports/progress/group-progress';
import { formatPercent } from '../../core/reports/texts';
import type { Widget } from '../../core/reports/widget';
import { cutoffLabel, groupingAtCutoff } from '../../core/reports/widgets/cut-off';
import { widgetGrouping } from '../../core/reports/widgets/widget-basis';
import type { Schedule } from '../../core/schedule/schedule';
import { contentBox, deckColors, deckFont } from './deck-look';
import { addLastLine, deckDay, fittedText } from './deck-texts';

/** The texts of a table on a slide. */
interface DeckTable {
  heads: readonly string[];
  widths: readonly number[];
  rows: readonly (readonly string[])[];
  /** How many rows there are besides. */
  leftOut: number;
  /** Stands below the title of the slide. */
  note?: string;
}

/** More would not fit on a slide. */
const mostRows = 18;
const rowHeight = 0.3;
const fontSize = 10;

export function addDeckTable(slide: PptxGenJS.Slide, { heads, widths, rows, leftOut }: DeckTable): void {
  const row = (texts: readonly string[], options: PptxGenJS.TableCellProps): PptxGenJS.TableRow =>
    texts.map((text, place) => {
      const box = { w: widths[place] - 2 * sideMargin, h: rowHeight - 0.04 };
      const fitted = fittedText(text, box, fontSize);
      return { text: fitted.text, options: { ...options, fontSize: fitted.fontSize } };
    });
  const lines = rows.map((texts) => row(texts, { fill: { color: deckColors.background } }));
  slide.addTable([row(heads, { bold: true, fill: { color: 'DFE6EE' } }), ...lines], {
    x: contentBox.x,
    y: contentBox.y,
    w: contentBox.w,
    colW: [...widths],
    rowH: rowHeight,
    margin: [0.02, sideMargin, 0.02, sideMargin],
    border: { type: 'solid', pt: 0.5, color: 'C9D1DA' },
    fontFace: deckFont,
    color: deckColors.text,
    valign: 'middle',
  });
  if (leftOut > 0) addLastLine(slide, `${counted(leftOut, 'more row')} in the Excel export.`);
}

const sideMargin = 0.08;

/** The table of a widget; undefined for a kind that has none. */
export function deckTable(widget: Widget, schedule: Schedule): DeckTable | undefined {
  const { showDone, weeks, filter = 'critical', days, limit } = widget;
  switch (widget.kind) {
    case 'progress':
      return progressTable(schedule, widgetGrouping(widget));
    case 'controltable':
      return {
        ...progressTable(schedule, groupingAtCutoff(schedule, widget)),
        note: `Plan and forecast ${cutoffLabel(schedule, widget)}`,
      };
    case 'milestones':
      return tableOf(milestoneColumns, milestoneRows(schedule, { showDone }), limit);
    case 'lookahead': {
      const found = lookaheadWeeks(schedule, weeks);
      const rows = found.flatMap(({ from, rows }) =>
        rows.map((row, place) => ({ ...row, week: place === 0 ? from : null })),
      );
      const counts = found.map(({ from, rows }) => `${deckDay(from)} (${rows.length})`);
      return { ...tableOf(lookAheadColumns, rows, limit), note: `Weeks of ${counts.join(', ')}` };
    }
    case 'table':
      return tableOf(activityColumns, activityList(schedule, filter, days), limit);
    default:
      return undefined;
  }
}

function progressTable(schedule: Schedule, options: GroupProgressOptions): DeckTable {
  const { rows, total } = groupProgress(schedule, options);
  return tableOf(progressColumns, rows.length > 0 ? [...rows, total] : []);
}

export function portfolioTable(rows: readonly PortfolioRow[]): DeckTable {
  return tableOf(portfolioColumns, rows);
}

/** The width is in inches; the column with 0 takes what the others leave. */
type DeckColumn<Row> = readonly [head: string, width: number, text: (row: Row) => string];

function tableOf<Row>(columns: readonly DeckColumn<Row>[], rows: readonly Row[], limit?: number): DeckTable {
  const shown = rows.slice(0, Math.min(limit || mostRows, mostRows));
  const left = contentBox.w - sum(columns.map(([, width]) => width));
  return {
    heads: columns.map(([head]) => head),
    widths: columns.map(([, width]) => width || left),
    rows: shown.map((row) => columns.map(([, , text]) => text(row))),
    leftOut: rows.length - shown.length,
  };
}

const progressColumns: readonly DeckColumn<ProgressRow>[] = [
  ['Group', 0, ({ label }) => label],
  ['Weight', 1.3, ({ weightage }) => formatPercent(weightage, 1)],
  ['Cum. BL plan', 1.3, ({ plan }) => formatPercent(plan, 1)],
  ['Cum. actual', 1.3, ({ actual }) => formatPercent(actual, 1)],
  ['Forecast', 1.3, ({ forecast }) => formatPercent(forecast, 1)],
  ['Variance', 1.3, ({ variance }) => formatPercent(variance, 1)],
];

const milestoneColumns: readonly DeckColumn<MilestoneRow>[] = [
  ['ID', 1.3, ({ code }) => code],
  ['Milestone', 0, ({ name }) => name],
  ['Baseline', 1.1, ({ baseline }) => deckDay(baseline)],
  ['Forecast', 1.1, ({ forecast }) => deckDay(forecast)],
  ['Variance (days late)', 1.6, ({ varianceDays }) => String(varianceDays ?? '')],
  ['Float (d)', 1.1, ({ totalFloatDays }) => String(totalFloatDays ?? '')],
  ['Status', 1.3, ({ state }) => state],
];

/** The first row of a week says its Monday. */
const lookAheadColumns: readonly DeckColumn<ActivityRow & { week: Time | null }>[] = [
  ['Week of', 1.1, ({ week }) => deckDay(week)],
  ['ID', 1.3, ({ code }) => code],
  ['Activity', 0, ({ name }) => name],
  ['Start', 1.1, ({ start }) => deckDay(start)],
  ['Finish', 1.1, ({ finish }) => deckDay(finish)],
  ['%', 0.7, percentDone],
];

const activityColumns: readonly DeckColumn<ActivityRow>[] = [
  ['ID', 1.1, ({ code }) => code],
  ['Activity', 0, ({ name }) => name],
  ['Status', 1.2, ({ status }) => status],
  ['%', 0.7, percentDone],
  ['Start', 1.3, ({ actualStart, start }) => deckDay(actualStart ?? start)],
  ['Finish', 1.3, ({ actualFinish, finish }) => deckDay(actualFinish ?? finish)],
  ['BL finish', 1.3, ({ baselineFinish }) => deckDay(baselineFinish)],
  ['Var. (days late)', 1.3, ({ varianceDays }) => String(varianceDays ?? '')],
];

const portfolioColumns: readonly DeckColumn<PortfolioRow>[] = [
  ['Project', 1.3, ({ code }) => code],
  ['Name', 0, ({ name }) => name],
  ['Data date', 1.1, ({ dataDate }) => deckDay(dataDate)],
  ['Finish', 1.1, ({ finish }) => deckDay(finish)],
  ['Variance (days late)', 1.6, varianceText],
  ['% complete', 1.1, ({ percent }) => formatPercent(percent, 1)],
  ['Weighed', 1.2, ({ basis }) => basis],
  ['SPI', 0.7, ({ spi }) => spi?.toFixed(2) ?? ''],
  ['CPI', 0.7, ({ cpi }) => cpi?.toFixed(2) ?? ''],
  ['Late (open)', 1, ({ late }) => String(late)],
];

function percentDone({ percent }: ActivityRow): string {
  return `${roundTo(percent, 0)}%`;
}
