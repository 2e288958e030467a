/*
 * Turns the activities of a schedule into the rows and columns of a table card. A column id is
 * resolved to a descriptor that holds both what a cell shows and the key that rows are sorted by,
 * so sorting goes by raw values and not by formatted text. The filtered list and the sorted one
 * are both remembered, the second being built from the first, and the length limit is applied
 * last. As such lists are shared between calls, they must not be changed in place.
 */
import { roundTo } from '../../../basics/numbers';
import { compareLocalText } from '../../../basics/texts';
import type { Time } from '../../../basics/time';
import type { Schedule } from '../../schedule/schedule';
import { type ActivityFilter, type ActivityRow, activityList, upTo } from '../lists/activity-list';
import { dimensionLabel, dimensionReader } from '../progress/dimensions';
import { rememberedFigures } from '../remembered-figures';
import { formatDay, statusTexts } from '../texts';
import type { Widget } from '../widget';
import type { ReportCell, ReportColumn, ReportTable } from './report-table';

export type TableSort = NonNullable<Widget['sort']>;

/** A column that tables of activities offer. */
interface ActivityColumn extends ReportColumn<ActivityRow> {
  /** What rows are sorted by. */
  keyOf: (row: ActivityRow) => number | string;
}

type Settings = Pick<Widget, 'filter' | 'days' | 'limit' | 'columns' | 'sort'>;

/** What a table of activities shows: sorted first, then cut to its length. */
export function activityTable(schedule: Schedule, widget: Settings, sort = widget.sort): ReportTable<ActivityRow> {
  // Without a filter the critical activities are listed, and an empty column list counts as none
  // named. An id that is named twice gives one column, at its first place.
  const { filter = 'critical', days, limit, columns = [] } = widget;
  return {
    columns: [...new Set(columns.length > 0 ? columns : defaultTableColumns)].map((id) => columnOf(schedule, id)),
    rows: upTo(sort ? sortedRows(schedule, { filter, days, sort }) : listedRows(schedule, { filter, days }), limit),
    empty: 'None.',
    keyOf: ({ id }) => id,
  };
}

/** What a column is called at its head. */
export function tableColumnLabel(id: string): string {
  if (id.startsWith(dimensionPrefix)) return dimensionLabel(id.slice(dimensionPrefix.length));
  return columnsById.get(id)?.head ?? id;
}

const dimensionPrefix = 'dim:';

/** The columns of every project; beside them, "dim:" with a dimension gives the value of each activity under it. */
export const tableColumns: readonly ActivityColumn[] = [
  { id: 'code', head: 'ID', holds: 'text', cell: ({ code }) => ({ code, text: '' }), keyOf: ({ code }) => code },
  textColumn('name', 'Name', 'name', ({ name }) => name),
  // The names of the WBS are those of the project: `columnOf` reads them.
  textColumn('wbs', 'WBS', 'name', () => ''),
  { ...textColumn('status', 'Status', 'text', ({ status }) => statusTexts[status]), keyOf: ({ status }) => status },
  {
    id: 'percent',
    head: '%',
    holds: 'figure',
    cell: ({ percent }) => ({ text: String(roundTo(percent, 0)) }),
    // The key is not rounded: 49.6 and 50.4 both show as 50 and still have an order.
    keyOf: ({ percent }) => percent,
  },
  dateColumn('start', 'Start', ({ start }) => start),
  dateColumn('finish', 'Finish', ({ finish }) => finish),
  dateColumn('blStart', 'BL Start', ({ baselineStart }) => baselineStart),
  dateColumn('blFinish', 'BL Finish', ({ baselineFinish }) => baselineFinish),
  dateColumn('actualStart', 'Act. Start', ({ actualStart }) => actualStart),
  dateColumn('actualFinish', 'Act. Finish', ({ actualFinish }) => actualFinish),
  daysColumn(
    'variance',
    'Var (d)',
    ({ varianceDays }) => varianceDays,
    Number.NEGATIVE_INFINITY,
    (days) => days > 0,
  ),
  daysColumn(
    'totalFloat',
    'TF (d)',
    ({ totalFloatDays }) => totalFloatDays,
    Number.POSITIVE_INFINITY,
    (days) => days < 0,
  ),
  daysColumn('origDur', 'Orig. Dur (d)', ({ origDurDays }) => origDurDays, 0),
  daysColumn('remDur', 'Rem. Dur (d)', ({ remDurDays }) => remDurDays, 0),
  {
    id: 'critical',
    head: 'Critical',
    holds: 'text',
    cell: ({ critical }) => (critical ? { text: 'Yes', tone: 'bad' } : { text: '' }),
    // Ascending puts the rows that are not critical (0) before the critical ones (1).
    keyOf: ({ critical }) => Number(critical),
  },
];

/**
 * Filled while the module loads, so it must stand below `tableColumns`.
 */
const columnsById: ReadonlyMap<string, ActivityColumn> = new Map(tableColumns.map((column) => [column.id, column]));

/** The columns of a table that names none. */
export const defaultTableColumns: readonly string[] = [
  'code',
  'name',
  'percent',
  'start',
  'finish',
  'blFinish',
  'variance',
  'totalFloat',
];

function columnOf(schedule: Schedule, id: string): ActivityColumn {
  // "wbs" is read as the dimension "wbs2", and "dim:wbs1" gives "wbs1". Other ids give false and a
  // bare "dim:" an empty string; both go on to the fixed columns.
  const dimension = id === 'wbs' ? 'wbs2' : id.startsWith(dimensionPrefix) && id.slice(dimensionPrefix.length);
  // An id that nobody knows gives an empty column headed by the id, so a stored widget that names
  // one still gets its table.
  if (!dimension) return columnsById.get(id) ?? textColumn(id, id, 'text', () => '');
  const read = dimensionReader(schedule, dimension);
  return textColumn(id, tableColumnLabel(id), 'name', ({ activity }) => read(activity));
}

interface ListOptions {
  filter: ActivityFilter;
  days: number | undefined;
}

const listedRows = rememberedFigures(
  (schedule, { filter, days }: ListOptions) => activityList(schedule, filter, { days }),
  8,
);

/**
 * The `map` makes new entries, so the remembered list is not reordered by `sort`, and a row's key
 * is read once. Rows with equal keys keep the order of the list in both directions, as the sort is
 * stable and `way` only turns the comparison round.
 */
const sortedRows = rememberedFigures((schedule, { sort, ...list }: ListOptions & { sort: TableSort }) => {
  const { keyOf } = columnOf(schedule, sort.by);
  const way = sort.desc ? -1 : 1;
  return listedRows(schedule, list)
    .map((row) => ({ row, key: keyOf(row) }))
    .sort((a, b) => way * compareKeys(a.key, b.key))
    .map(({ row }) => row);
}, 8);

function compareKeys(a: number | string, b: number | string): number {
  if (typeof a === 'string' || typeof b === 'string') return compareLocalText(String(a), String(b));
  // Two that are unknown are both infinite, which have no difference.
  return a === b ? 0 : a - b;
}

function textColumn(
  id: string,
  head: string,
  holds: 'name' | 'text',
  read: (row: ActivityRow) => string,
): ActivityColumn {
  return { id, head, holds, cell: (row) => ({ text: read(row) }), keyOf: read };
}

/**
 * Rows without the date get the key 0, which puts them ahead of later dates when ascending.
 */
function dateColumn(id: string, head: string, read: (row: ActivityRow) => Time | null): ActivityColumn {
  return { id, head, holds: 'date', cell: (row) => ({ text: formatDay(read(row)) }), keyOf: (row) => read(row) ?? 0 };
}

/**
 * `unknownKey` places the rows without a value. Variance takes minus infinity and total float plus
 * infinity, so when the worst come first (variance descending, float ascending) the unknown ones
 * come last.
 */
function daysColumn(
  id: string,
  head: string,
  read: (row: ActivityRow) => number | null,
  unknownKey: number,
  isBad?: (days: number) => boolean,
): ActivityColumn {
  return {
    id,
    head,
    holds: 'figure',
    cell: (row) => daysCell(read(row), isBad),
    keyOf: (row) => read(row) ?? unknownKey,
  };
}

/** A number of days, empty when it is unknown. */
export function daysCell(days: number | null, isBad?: (days: number) => boolean): ReportCell {
  // Zero is a known value and shows as "0"; only null leaves the cell empty.
  return days === null ? { text: '' } : { text: String(days), tone: isBad?.(days) ? 'bad' : undefined };
}
