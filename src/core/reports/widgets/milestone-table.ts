/*
 * Builds the milestone tracker as a table: `milestoneRows` chooses the rows from the settings, and
 * the columns turn each row into dates, a signed variance and a state.
 */
import type { Schedule } from '../../schedule/schedule';
import { type MilestoneRow, milestoneRows, milestoneStates } from '../lists/milestone-rows';
import { formatDay } from '../texts';
import type { Widget } from '../widget';
import type { ReportColumn, ReportTable } from './report-table';

type Settings = Pick<Widget, 'showDone' | 'limit' | 'days'>;

/** What a milestone tracker shows. */
export function milestoneTable(schedule: Schedule, { showDone, limit, days }: Settings): ReportTable<MilestoneRow> {
  // The `days` of the widget go on as `riskFloatDays`, and `showDone` also decides which text an
  // empty table gets.
  return {
    columns,
    rows: milestoneRows(schedule, { riskFloatDays: days, showDone, limit }),
    empty: showDone ? 'No milestones.' : 'No milestones still open.',
    keyOf: ({ id }) => id,
  };
}

const columns: readonly ReportColumn<MilestoneRow>[] = [
  { id: 'milestone', head: 'Milestone', holds: 'name', cell: ({ code, name }) => ({ code, text: name }) },
  { id: 'baseline', head: 'Baseline', holds: 'date', cell: ({ baseline }) => ({ text: formatDay(baseline) }) },
  { id: 'forecast', head: 'Forecast', holds: 'date', cell: ({ forecast }) => ({ text: formatDay(forecast) }) },
  {
    id: 'variance',
    head: 'Var (d)',
    holds: 'figure',
    // A variance of 5 reads "+5" in the bad tone; 0 and -3 read as they are, without a tone. Null
    // leaves the cell empty, so an unknown variance is not mistaken for 0.
    cell: ({ varianceDays }) => {
      if (varianceDays === null) return { text: '' };
      return varianceDays > 0 ? { text: `+${varianceDays}`, tone: 'bad' } : { text: String(varianceDays) };
    },
  },
  {
    id: 'status',
    head: 'Status',
    holds: 'text',
    cell: ({ state }) => {
      const { label, mark, tone } = milestoneStates[state];
      return { text: label, state: { mark, tone } };
    },
  },
];
