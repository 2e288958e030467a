/*
 * Builds the list of activities behind a widget's figure. `drillDownList` picks the activities and
 * their title; the table then shows the first of them, while the subtitle counts them all. A
 * metric without a list ends in null, before any table is made.
 */
import { counted } from '../../../../basics/texts';
import type { Activity } from '../../../schedule/activity';
import { dayHours, hoursAsDays } from '../../../schedule/lookups';
import type { Schedule } from '../../../schedule/schedule';
import { actualOrPlannedDates } from '../../../schedule/span';
import { drillDownList } from '../../lists/metric-activities';
import type { Widget } from '../../widget';
import { type ReportColumn, type ReportTable, upTo } from './report-table';
import {
  reportCodeColumn,
  reportDateColumn,
  reportFloatColumn,
  reportNameColumn,
  reportPercentColumn,
} from './table-columns';

interface DrillDownContent {
  title: string;
  subtitle: string;
  table: ReportTable<Activity>;
}

/** More would be no list to read. */
const mostListed = 500;

/** What is shown behind the figure of a widget: its activities; null where there is no list of them. */
export function drillDownContent(
  schedule: Schedule,
  { metric = '', days }: Pick<Widget, 'metric' | 'days'>,
): DrillDownContent | null {
  const list = drillDownList(schedule, metric, { days });
  // Null means there is no list for this metric. An empty list goes on and gets a table with its
  // `missing` text.
  if (!list) return null;
  const { title, rows } = list;
  // The count is taken before `upTo` cuts: of 501 activities the subtitle says 501, the table
  // holds 500 and `leftOut` is 1.
  return {
    title,
    subtitle: `${counted(rows.length, 'activity')} · ${schedule.projectCode}`,
    table: {
      missing: rows.length === 0 ? 'None. Nothing to follow up here.' : undefined,
      columns: columnsFor(schedule),
      ...upTo(rows, mostListed),
      keyOf: ({ id }) => id,
    },
  };
}

/**
 * Made anew for each schedule, because float is stored in hours and the hours of a day depend on
 * schedule and activity: -20 hours at 10 a day read -2, and are marked bad.
 */
function columnsFor(schedule: Schedule): ReportColumn<Activity>[] {
  return [
    reportCodeColumn(),
    reportNameColumn('name', 'Activity', ({ name }) => name),
    reportDateColumn('start', 'Start', (activity) => actualOrPlannedDates(activity).start),
    reportDateColumn('finish', 'Finish', (activity) => actualOrPlannedDates(activity).finish),
    reportDateColumn('blFinish', 'BL finish', ({ baselineFinish }) => baselineFinish),
    reportFloatColumn((activity) => hoursAsDays(activity.totalFloatHours, dayHours(schedule, activity), 1)),
    reportPercentColumn(({ percentComplete }) => percentComplete),
  ];
}
