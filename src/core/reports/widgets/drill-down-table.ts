import { roundTo } from '../../../basics/numbers';
import { counted } from '../../../basics/texts';
import type { Activity } from '../../schedule/activity';
import { hoursAsDays, projectHoursPerDay } from '../../schedule/lookups';
import type { Schedule } from '../../schedule/schedule';
import { drillDownList } from '../lists/drill-down';
import { formatDay } from '../texts';
import type { Widget } from '../widget';
import type { ReportColumn, ReportTable } from './report-table';

/** What is shown behind a figure. */
interface FigureDetails {
  title: string;
  subtitle: string;
  table: ReportTable<Activity>;
  /** Says that there are more activities than the table has. */
  note: string | null;
}

/** More would be no list to read. */
const mostListed = 500;

/** The activities behind the figure of a widget; null for a figure without such a list. */
export function figureDetails(schedule: Schedule, { metric = '', days }: Pick<Widget, 'metric' | 'days'>) {
  const list = drillDownList(schedule, metric, { days });
  if (!list) return null;
  const { title, rows } = list;
  const details: FigureDetails = {
    title,
    subtitle: `${counted(rows.length, 'activity', 'activities')} · ${schedule.projectCode}`,
    table: {
      columns: columnsFor(schedule),
      rows: rows.slice(0, mostListed),
      empty: 'None. Nothing to follow up here.',
      keyOf: ({ id }) => id,
    },
    note: rows.length > mostListed ? `First ${mostListed} shown.` : null,
  };
  return details;
}

function columnsFor(schedule: Schedule): ReportColumn<Activity>[] {
  const dayHours = projectHoursPerDay(schedule);
  return [
    { id: 'code', head: 'ID', holds: 'text', cell: ({ code }) => ({ code, text: '' }) },
    { id: 'name', head: 'Activity', holds: 'name', cell: ({ name }) => ({ text: name }) },
    {
      id: 'start',
      head: 'Start',
      holds: 'date',
      cell: ({ actualStart, start }) => ({ text: formatDay(actualStart ?? start) }),
    },
    {
      id: 'finish',
      head: 'Finish',
      holds: 'date',
      cell: ({ actualFinish, finish }) => ({ text: formatDay(actualFinish ?? finish) }),
    },
    {
      id: 'blFinish',
      head: 'BL finish',
      holds: 'date',
      cell: ({ baselineFinish }) => ({ text: formatDay(baselineFinish) }),
    },
    {
      id: 'totalFloat',
      head: 'TF (d)',
      holds: 'figure',
      cell: ({ totalFloatHours }) => {
        const days = hoursAsDays(totalFloatHours, dayHours, 0);
        if (days === null) return { text: '' };
        return days < 0 ? { text: String(days), tone: 'bad' } : { text: String(days) };
      },
    },
    {
      id: 'percent',
      head: '%',
      holds: 'figure',
      cell: ({ percentComplete }) => ({ text: String(roundTo(percentComplete, 0)) }),
    },
  ];
}
