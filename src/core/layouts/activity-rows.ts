import { columnContext } from '../fields/column-context';
import { columnsById } from '../fields/columns';
import { type ActivityFilter, matchesFilter } from '../fields/filters';
import type { Activity } from '../schedule/activity';
import { searchedTexts } from '../schedule/activity-search';
import type { Schedule } from '../schedule/schedule';
import { type ActivityRowOptions, inBands, type TableActivityRow, type TableRow } from './activity-bands';
import { type ActivityOrder, sortActivities } from './activity-order';
import { rowsAfterEdit } from './edited-rows';

/** The ids of the activities that pass the filters and the find text; null while there are none of these. */
export function matchingActivities(schedule: Schedule, options: MatchOptions): string[] | null {
  return isFiltered(options) ? schedule.activities.filter(matcher(schedule, options)).map(({ id }) => id) : null;
}

/** The rows with every band open, and what they were made from. */
export interface ActivityListing {
  schedule: Schedule;
  options: ActivityRowOptions;
  rows: TableRow[];
  /** How many of those that count match. */
  shown: number;
  /** Of all activities, listed or not. */
  order: ActivityOrder;
}

/** The rows of a table before any band is closed. An earlier listing by the same options spares most of the work. */
export function listActivities(
  schedule: Schedule,
  options: ActivityRowOptions,
  earlier?: ActivityListing,
): ActivityListing {
  const edited = earlier?.options === options && rowsAfterEdit(earlier.rows, earlier.schedule, schedule, options);
  if (edited) return { ...earlier, schedule, rows: edited };
  const { activities } = schedule;
  const order = sortActivities(
    activities,
    options.sort,
    columnsById(schedule),
    columnContext(schedule),
    earlier?.order,
  );
  const matches = activities.map(matcher(schedule, options));
  // Sorted once; every band then has its activities in order.
  const entries: TableActivityRow[] = [];
  let shown = 0;
  for (const place of order.places) {
    const activity = activities[place];
    const dim = !matches[place];
    if (dim && options.filterMode !== 'highlight') continue;
    if (!dim && !activity.inactive) shown++;
    entries.push({ kind: 'activity', id: activity.id, depth: 0, activity, dim, place });
  }
  const hideEmpty = options.hideEmpty || (isFiltered(options) && options.filterMode !== 'highlight');
  return { schedule, options, rows: inBands(schedule, entries, { ...options, hideEmpty }), shown, order };
}

/** The rows without those that lie beneath a closed band. */
export function withBandsClosed(rows: TableRow[], collapsed: ReadonlySet<string>): TableRow[] {
  if (collapsed.size === 0) return rows;
  let closedDepth = Number.POSITIVE_INFINITY;
  return rows.filter(({ kind, id, depth }) => {
    if (depth > closedDepth) return false;
    closedDepth = kind === 'band' && collapsed.has(id) ? depth : Number.POSITIVE_INFINITY;
    return true;
  });
}

type MatchOptions = Pick<ActivityRowOptions, 'findText' | 'quickFilter' | 'filters' | 'filterMatch'>;

function isFiltered({ findText, quickFilter, filters }: MatchOptions): boolean {
  return Boolean(findText?.trim() || filters?.length || quickFilter);
}

function matcher(
  schedule: Schedule,
  { findText = '', quickFilter, filters = [], filterMatch }: MatchOptions,
): (activity: Activity, place: number) => boolean {
  const context = columnContext(schedule);
  const columns = columnsById(schedule);
  const wanted = findText.trim().toLowerCase();
  const texts = wanted === '' ? null : searchedTexts(schedule.activities);
  return (activity, place) => {
    if (texts && !texts[place].includes(wanted)) return false;
    const passes = (filter: ActivityFilter) => matchesFilter(filter, activity, columns, context);
    if (quickFilter && !passes(quickFilter)) return false;
    return filters.length === 0 || (filterMatch === 'all' ? filters.every(passes) : filters.some(passes));
  };
}
