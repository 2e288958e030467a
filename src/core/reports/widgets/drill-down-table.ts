/*
 * Builds the list of activities that opens behind a figure. drillDownList picks the rows for a
 * metric, and figureDetails wraps them in a title, a subtitle and a table that is cut to a
 * readable length. The columns come from columnsFor, which needs the schedule to turn float hours
 * into days.
 */
import { counted } from '../../../basics/texts';
import type { Activity } from '../../schedule/activity';
import { hoursAsDays, projectHoursPerDay } from '../../schedule/lookups';
import type { Schedule } from '../../schedule/schedule';
import { actualOrPlannedDates } from '../../schedule/span';
import { drillDownList } from '../lists/drill-down';
import type { Widget } from '../widget';
import type { ReportColumn, ReportTable } from './report-table';
import { codeColumn, dateColumn, floatColumn, nameColumn, percentColumn } from './table-columns';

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
  // The subtitle counts the whole list, before the cut: with 620 activities it says 620, the table
  // holds the first 500 and the note tells so. With exactly 500 nothing is cut and the note is
  // null.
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
  // Worked out once, so the floats of all rows are divided by the same length of day.
  const dayHours = projectHoursPerDay(schedule);
  return [
    codeColumn(),
    nameColumn('name', 'Activity', ({ name }) => name),
    dateColumn('start', 'Start', (activity) => actualOrPlannedDates(activity).start),
    dateColumn('finish', 'Finish', (activity) => actualOrPlannedDates(activity).finish),
    dateColumn('blFinish', 'BL finish', ({ baselineFinish }) => baselineFinish),
    floatColumn(({ totalFloatHours }) => hoursAsDays(totalFloatHours, dayHours, 0)),
    percentColumn(({ percentComplete }) => percentComplete),
  ];
}
