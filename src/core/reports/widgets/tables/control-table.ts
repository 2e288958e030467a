/*
 * Turns the weighted groups of a schedule into a table of plan against progress. The rows and
 * their total are worked out once by `controlRows`, and the columns only read and format them. The
 * total passes through the same cells as the groups, so a cell that must treat it differently has
 * to compare its key with `totalKey`.
 */
import type { Schedule } from '../../../schedule/schedule';
import { type ControlRow, controlRows } from '../../progress/control-rows';
import { type ProgressRow, totalKey } from '../../progress/group-progress';
import { noWeightsText } from '../../progress/weights';
import { formatDecimals, formatPercent } from '../../texts';
import { type Tone, toneByBaseline } from '../../tones';
import type { Widget } from '../../widget';
import { cutoffLabel, groupingAtCutoff } from '../cut-off';
import type { ReportColumn, ReportTable } from './report-table';
import { delayColumn, figureColumn, reportDateColumn, reportNameColumn } from './table-columns';

/** What a control table shows: the baseline's plan at the cut-off beside what is done at the data date. */
export function controlTableContent(schedule: Schedule, widget: Widget): ReportTable<ControlRow> {
  // `decimals` rules plan, progress and variance; the criteria weight keeps its two decimals.
  const { decimals = 1, title } = widget;
  const { rows, total } = controlRows(schedule, groupingAtCutoff(widget));
  // Shares are fractions until here: 0.286 reads 28.6 with one decimal.
  const percentOf = (share: number) => formatDecimals(share * 100, decimals);
  return {
    missing: rows.length === 0 ? noWeightsText : undefined,
    columns: [
      reportNameColumn('group', /discipline/i.test(title) ? 'Discipline' : 'Group', ({ label }) => label),
      figureColumn('weight', 'Criteria weight', ({ weightage }) => formatPercent(weightage, 2)),
      {
        ...figureColumn<ControlRow>('plan', 'Baseline plan', ({ plan }) => percentOf(plan)),
        headNote: cutoffLabel(schedule, widget),
      },
      figureColumn('actual', 'Actual progress', ({ actual }) => percentOf(actual)),
      figureColumn(
        'variance',
        'BL variance',
        ({ variance }) => percentOf(variance),
        (row) => controlTone(schedule, row),
      ),
      reportDateColumn('blFinish', 'Baseline finish', ({ blFinish }) => blFinish),
      reportDateColumn('finish', 'Estimated finish', ({ finish }) => finish),
      {
        ...untonedTotal(delayColumn('duration', 'Duration variance (d)', ({ durationVariance }) => durationVariance)),
        headNote: 'working days late',
      },
    ],
    rows,
    total,
    keyOf: ({ key }) => key,
  };
}

/** How a group stands against its plan. The total has no tone. */
export function controlTone(
  schedule: Schedule,
  { key, variance }: Pick<ProgressRow, 'key' | 'variance'>,
): Tone | undefined {
  // In percentage points. The total counts as 0, so it falls through both limits without a tone.
  const percent = key === totalKey ? 0 : variance * 100;
  // Up to 0.05 either way has no tone, so that what reads 0.0 at one decimal is not coloured. The
  // band stays the same for other `decimals`.
  if (percent > 0.05) return toneByBaseline(schedule, 'good');
  return percent < -0.05 ? toneByBaseline(schedule, 'bad') : undefined;
}

/** The column without a tone for the total. */
function untonedTotal({ cell, ...column }: ReportColumn<ControlRow>): ReportColumn<ControlRow> {
  // `delayColumn` marks any delay above zero as bad, the total's too. Keeping only the text of
  // that cell drops its tone.
  return { ...column, cell: (row) => (row.key === totalKey ? { text: cell(row).text } : cell(row)) };
}
