/*
 * Builds a table that sets the baseline plan of each group of work against its actual progress.
 * The rows come from controlRows, but their plan is replaced by one that groupProgress works out
 * for the widget's cut-off date, matched by key. Actual progress stays as it was, so the variance
 * is computed anew from the two. The columns then only turn the finished rows into text and tones.
 */
import type { Schedule } from '../../schedule/schedule';
import { type ControlRow, controlRows } from '../progress/control-rows';
import { groupProgress, totalKey } from '../progress/group-progress';
import { formatDay, formatDecimals, formatPercent } from '../texts';
import type { Tone } from '../tones';
import type { Widget } from '../widget';
import { daysCell } from './activity-table';
import { cutoffDate } from './cut-off';
import { noGroups } from './progress-table';
import type { ReportTable } from './report-table';
import { widgetBasis } from './widget-basis';

/** What a control table shows: the baseline's plan at the cut-off beside what is done at the data date. */
export function controlTable(schedule: Schedule, widget: Widget): ReportTable<ControlRow> {
  const { dimension = 'wbs1', weightage, decimals = 1, title } = widget;
  const grouping = { dimension, basis: widgetBasis(widget), weightage };
  const { rows, total } = controlRows(schedule, grouping);
  // Takes the same grouping as controlRows, so that the keys of both results line up.
  const planned = groupProgress(schedule, { ...grouping, at: cutoffDate(schedule, widget) });
  // The total goes in under its own key, so that atCutoff can treat it like a group.
  const plans = new Map([...planned.rows, planned.total].map(({ key, plan }) => [key, plan]));
  const atCutoff = (row: ControlRow): ControlRow => {
    // A row without a match keeps its own plan. A plan of 0 is a valid figure, and `??` lets it
    // through.
    const plan = plans.get(row.key) ?? row.plan;
    // With 0.4 done against 0.5 planned, the variance is -0.1, shown as -10 percent and toned
    // 'bad'.
    return { ...row, plan, variance: row.actual - plan };
  };
  const percentOf = (share: number) => formatDecimals(share * 100, decimals);
  return {
    columns: [
      {
        id: 'group',
        head: /discipline/i.test(title) ? 'Discipline' : 'Group',
        holds: 'name',
        cell: ({ label }) => ({ text: label }),
      },
      {
        id: 'weight',
        head: 'Criteria weight',
        holds: 'figure',
        cell: ({ weight }) => ({ text: formatPercent(weight, 2) }),
      },
      { id: 'plan', head: 'Baseline plan', holds: 'figure', cell: ({ plan }) => ({ text: percentOf(plan) }) },
      { id: 'actual', head: 'Actual progress', holds: 'figure', cell: ({ actual }) => ({ text: percentOf(actual) }) },
      {
        id: 'variance',
        head: 'BL variance',
        holds: 'figure',
        cell: ({ key, variance }) => ({
          text: percentOf(variance),
          tone: key === totalKey ? undefined : varianceTone(variance * 100),
        }),
      },
      {
        id: 'blFinish',
        head: 'Baseline finish',
        holds: 'date',
        cell: ({ blFinish }) => ({ text: formatDay(blFinish) }),
      },
      { id: 'finish', head: 'Estimated finish', holds: 'date', cell: ({ finish }) => ({ text: formatDay(finish) }) },
      {
        id: 'duration',
        head: 'Duration variance (d)',
        holds: 'figure',
        // The test passes for a group that is 3 days over, but not for a total that is.
        cell: ({ key, durationVariance }) => daysCell(durationVariance, (days) => key !== totalKey && days > 0),
      },
    ],
    rows: rows.map(atCutoff),
    total: atCutoff(total),
    empty: noGroups,
    keyOf: ({ key }) => key,
  };
}

/**
 * Takes percent, not a share: a variance of 0.0004 arrives as 0.04 and gets no tone, while 0.001
 * arrives as 0.1 and is 'good'.
 */
function varianceTone(percent: number): Tone | undefined {
  if (percent > 0.05) return 'good';
  return percent < -0.05 ? 'bad' : undefined;
}
