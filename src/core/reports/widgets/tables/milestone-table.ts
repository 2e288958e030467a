/*
 * Lists milestones with their dates, their delay and how they stand. The widget's settings are
 * renamed into the options of `milestoneRows`, which picks the rows, and the limit is applied
 * afterwards. The status column is shared with other lists.
 */
import type { Schedule } from '../../../schedule/schedule';
import { type MilestoneOptions, type MilestoneRow, milestoneRows, milestoneStates } from '../../lists/milestone-rows';
import { rememberedFigures } from '../../remembered-figures';
import type { Widget } from '../../widget';
import { type ReportColumn, type ReportTable, upTo } from './report-table';
import { delayColumn, reportDateColumn } from './table-columns';

/** What a milestone tracker shows. */
export function milestoneTableContent(
  schedule: Schedule,
  { showDone, limit, days }: Pick<Widget, 'showDone' | 'limit' | 'days'>,
): ReportTable<MilestoneRow> {
  // For this widget `days` is the float below which a milestone is judged at risk, hence the other
  // name.
  return contentOf(schedule, { riskFloatDays: days, showDone, limit });
}

interface Options extends MilestoneOptions {
  limit: number | undefined;
}

/**
 * `limit` is split off, so that `milestoneRows` returns the full list and `upTo` can tell how many
 * are left out.
 */
const contentOf = rememberedFigures((schedule, { limit, ...options }: Options): ReportTable<MilestoneRow> => {
  const rows = milestoneRows(schedule, options);
  const none = options.showDone ? 'No milestones.' : 'No milestones still open.';
  return {
    missing: rows.length === 0 ? none : undefined,
    columns,
    ...upTo(rows, limit),
    keyOf: ({ id }) => id,
  };
}, 8);

/** How milestones stand, wherever they are listed. */
export const milestoneStatusColumn: ReportColumn<MilestoneRow> = {
  id: 'status',
  head: 'Status',
  holds: 'text',
  // The tone goes with the mark in `state`, not with the cell, whose own `tone` stays unset.
  cell: ({ state }) => {
    const { label, mark, tone } = milestoneStates[state];
    return { text: label, state: { mark, tone } };
  },
};

const columns: readonly ReportColumn<MilestoneRow>[] = [
  { id: 'milestone', head: 'Milestone', holds: 'name', cell: ({ code, name }) => ({ code, text: name }) },
  reportDateColumn('baseline', 'Baseline', ({ baseline }) => baseline),
  reportDateColumn('forecast', 'Forecast', ({ forecast }) => forecast),
  delayColumn('variance', 'Var (d)', ({ varianceDays }) => varianceDays, signedDays),
  milestoneStatusColumn,
];

function signedDays({ varianceDays: days }: MilestoneRow): string {
  // Only delays need a sign added: 3 reads +3, -2 and 0 stay as they are, and null is empty. The
  // tone does not depend on this text, as `delayColumn` reads the number itself.
  return days !== null && days > 0 ? `+${days}` : String(days ?? '');
}
