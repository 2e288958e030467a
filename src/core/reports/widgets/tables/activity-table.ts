/*
 * Builds the tables of activities and names the columns they can have. `activityTableContent`
 * fills in the defaults and hands over to `contentOf`, which takes the rows from `listedRows` or
 * `sortedRows` and cuts them to the limit. `columnOf` turns a column id into its cells and sort
 * key, both for showing and for sorting, so a table can be sorted by a column it does not show.
 * Ids are either fixed ones or "dim:" followed by a dimension.
 */
import { remembered } from '../../../../basics/remembered';
import { compareLocalText } from '../../../../basics/texts';
import type { Time } from '../../../../basics/time';
import { fieldToday } from '../../../schedule/field-names';
import { keptFigure } from '../../../schedule/field-values';
import type { Schedule } from '../../../schedule/schedule';
import { activityList, type ListedActivity, type ListFilter } from '../../lists/activity-list';
import { type DimensionOption, dimensionLabel, dimensionReader, figuresOfDimension } from '../../progress/dimensions';
import { rememberedFigures } from '../../remembered-figures';
import { reportDay, statusTexts } from '../../texts';
import type { Widget } from '../../widget';
import { type ReportColumn, type ReportTable, type TableSort, upTo } from './report-table';
import {
  daysColumn,
  delayColumn,
  reportCodeColumn,
  reportDateColumn,
  reportFloatColumn,
  reportNameColumn,
  reportPercentColumn,
} from './table-columns';

/** A column that tables of activities offer. */
interface ActivityColumn extends ReportColumn<ListedActivity> {
  /** What rows are sorted by; absent: the text of their cells. */
  sortBy?: (row: ListedActivity) => number | string;
}

type Settings = Pick<Widget, 'filter' | 'days' | 'limit' | 'columns' | 'sort'>;

/** What a table of activities shows: sorted first, then cut to its length. */
export function activityTableContent(
  schedule: Schedule,
  widget: Settings,
  sort = widget.sort,
): ReportTable<ListedActivity> {
  // The columns are settled before the remembered step, so a table that names none and one that
  // names exactly the default ones hand over the same list. A `sort` that is passed in replaces
  // that of the widget.
  const { filter = 'critical', days, limit, columns } = widget;
  return contentOf(schedule, { filter, days, limit, columns: shownTableColumns(columns), sort });
}

interface Options extends ListOptions {
  limit: number | undefined;
  columns: readonly string[];
  sort: TableSort | undefined;
}

const contentOf = rememberedFigures((schedule, options: Options): ReportTable<ListedActivity> => {
  const { filter, days, limit, columns, sort } = options;
  // Without a sort the rows keep the order of `activityList`. The limit is applied to the result
  // of either branch, so a sorted table shows the first rows of the whole list, not a sorted piece
  // of it.
  const rows = sort ? sortedRows(schedule, { filter, days, sort }) : listedRows(schedule, { filter, days });
  return {
    missing: rows.length === 0 ? 'None.' : undefined,
    columns: columns.map((id) => columnOf(schedule, id)),
    ...upTo(rows, limit),
    keyOf: ({ id }) => id,
  };
}, 8);

/** The columns of a table by their ids, from the ones that were chosen for it. */
export function shownTableColumns(chosen: readonly string[] = []): readonly string[] {
  // An id chosen twice is shown once, at its first place: name, code, name becomes name, code. An
  // empty choice counts like an absent one.
  return chosen.length > 0 ? [...new Set(chosen)] : defaultTableColumns;
}

/** All columns that a table of the project can have, by id, with the words to choose them by. */
export const offeredTableColumns = remembered(
  (dimensions: readonly DimensionOption[]): readonly (readonly [id: string, label: string])[] => [
    ...tableColumns.map(({ id, head }) => [id, head] as const),
    ...dimensions.map(({ value, label }) => [dimensionPrefix + value, label] as const),
  ],
);

/** The id by which a project offers a column that is kept in a table. */
export function tableColumnToday(schedule: Schedule | null, id: string): string {
  // Only the part after the prefix is translated, and the prefix is put back; ids of fixed columns
  // pass unchanged.
  return id.startsWith(dimensionPrefix) ? dimensionPrefix + fieldToday(schedule, id.slice(dimensionPrefix.length)) : id;
}

/** What a column is called at its head. */
export function tableColumnLabel(schedule: Schedule | null, kept: string): string {
  // The id is brought up to date before the lookup. One that matches no column is its own label.
  const id = tableColumnToday(schedule, kept);
  if (id.startsWith(dimensionPrefix)) return dimensionLabel(id.slice(dimensionPrefix.length));
  return columnsById.get(id)?.head ?? id;
}

/**
 * Marks the ids of dimension columns and is cut off again by its length: "dim:wbs1" gives "wbs1".
 */
const dimensionPrefix = 'dim:';

/** The columns of every project; beside them, "dim:" with a dimension gives the value of each activity under it. */
const tableColumns: readonly ActivityColumn[] = [
  reportCodeColumn(),
  reportNameColumn('name', 'Name', ({ name }) => name),
  // The names of the WBS are those of the project: `columnOf` reads them.
  reportNameColumn('wbs', 'WBS', () => ''),
  {
    id: 'status',
    head: 'Status',
    holds: 'text',
    cell: ({ status }) => ({ text: statusTexts[status] }),
    // Sorts by the status value itself, not by the words shown for it.
    sortBy: ({ status }) => status,
  },
  { ...reportPercentColumn(({ percent }) => percent), sortBy: ({ percent }) => percent },
  sortedDates('start', 'Start', ({ start }) => start),
  sortedDates('finish', 'Finish', ({ finish }) => finish),
  sortedDates('blStart', 'BL Start', ({ baselineStart }) => baselineStart),
  sortedDates('blFinish', 'BL Finish', ({ baselineFinish }) => baselineFinish),
  sortedDates('actualStart', 'Act. Start', ({ actualStart }) => actualStart),
  sortedDates('actualFinish', 'Act. Finish', ({ actualFinish }) => actualFinish),
  {
    ...delayColumn('variance', 'Var (d)', ({ varianceDays }) => varianceDays),
    // An unknown variance counts as the lowest, so with the largest delays on top it comes last.
    sortBy: ({ varianceDays }) => varianceDays ?? Number.NEGATIVE_INFINITY,
  },
  {
    ...reportFloatColumn(({ totalFloatDays }) => totalFloatDays),
    // An unknown float counts as the highest, the other way round from the variance, so with the
    // tightest activities on top it comes last.
    sortBy: ({ totalFloatDays }) => totalFloatDays ?? Number.POSITIVE_INFINITY,
  },
  {
    ...daysColumn('origDur', 'Orig. Dur (d)', ({ origDurDays }) => origDurDays),
    // An unknown duration sorts together with a duration of 0.
    sortBy: ({ origDurDays }) => origDurDays ?? 0,
  },
  {
    ...daysColumn('remDur', 'Rem. Dur (d)', ({ remDurDays }) => remDurDays),
    sortBy: ({ remDurDays }) => remDurDays ?? 0,
  },
  {
    id: 'critical',
    head: 'Critical',
    holds: 'text',
    cell: ({ critical }) => (critical ? { text: 'Yes', tone: 'bad' } : { text: '' }),
    // Critical counts as 1 and the rest as 0, so critical activities come first only in descending
    // order.
    sortBy: ({ critical }) => Number(critical),
  },
];

const columnsById: ReadonlyMap<string, ActivityColumn> = new Map(tableColumns.map((column) => [column.id, column]));

/** The columns of a table that names none. */
const defaultTableColumns: readonly string[] = [
  'code',
  'name',
  'percent',
  'start',
  'finish',
  'blFinish',
  'variance',
  'totalFloat',
];

/**
 * Resolves an id in two steps: dimension columns read their values from the activity through
 * `dimensionReader`, all others come from the fixed list. The placeholder entry for "wbs" in that
 * list is never reached here, because the id is read as the dimension "wbs2".
 */
function columnOf(schedule: Schedule, id: string): ActivityColumn {
  const dimension = id === 'wbs' ? 'wbs2' : id.startsWith(dimensionPrefix) && id.slice(dimensionPrefix.length);
  // An id that nothing matches still gives a column, headed by the id and with empty cells, so a
  // table that was kept with it can be built and sorted.
  if (!dimension) return columnsById.get(id) ?? { id, head: id, holds: 'text', cell: () => ({ text: '' }) };
  const read = dimensionReader(schedule, dimension);
  const column = reportNameColumn<ListedActivity>(id, tableColumnLabel(schedule, id), ({ activity }) => read(activity));
  const type = figuresOfDimension(schedule, dimension);
  // Without a figure type there is no `sortBy`, and `sortedRows` falls back on the text of the
  // cells.
  if (!type) return column;
  const figureOf = ({ activity }: ListedActivity) => keptFigure(type, read(activity));
  return {
    ...column,
    holds: 'figure',
    // Only a date that could be read is written anew with `reportDay`. Other figures, and values
    // that give no figure, keep the text of the plain column.
    cell: (row) => {
      const figure = figureOf(row);
      return type === 'date' && figure !== null ? { text: reportDay(figure) } : column.cell(row);
    },
    // Sorting goes by the figure and not by its text, so 9 comes before 10. Values that give no
    // figure count as the lowest.
    sortBy: (row) => figureOf(row) ?? Number.NEGATIVE_INFINITY,
  };
}

function sortedDates(id: string, head: string, read: (row: ListedActivity) => Time | null): ActivityColumn {
  // A missing date sorts as time 0.
  return { ...reportDateColumn(id, head, read), sortBy: (row) => read(row) ?? 0 };
}

interface ListOptions {
  filter: ListFilter;
  days: number | undefined;
}

/**
 * Filtering is remembered apart from sorting, and `sortedRows` starts from this list, so another
 * sort order need not filter anew.
 */
const listedRows = rememberedFigures(
  (schedule, { filter, days }: ListOptions) => activityList(schedule, filter, days),
  8,
);

/**
 * Each key is worked out once per row, before the comparisons. The first `map` also makes a new
 * array, which matters because `sort` works in place and would otherwise reorder the remembered
 * list of `listedRows`.
 */
const sortedRows = rememberedFigures((schedule, { sort, ...list }: ListOptions & { sort: TableSort }) => {
  const { cell, sortBy = textBy(cell) } = columnOf(schedule, sort.by);
  // The factor turns the comparison round instead of reversing the result, so rows with equal keys
  // keep their list order in both directions.
  const way = sort.desc ? -1 : 1;
  return listedRows(schedule, list)
    .map((row) => ({ row, key: sortBy(row) }))
    .sort((a, b) => way * compareKeys(a.key, b.key))
    .map(({ row }) => row);
}, 8);

/**
 * A code goes before the text, since a cell can carry its content in `code` and leave `text`
 * empty.
 */
function textBy(cell: ActivityColumn['cell']): (row: ListedActivity) => string {
  return (row) => {
    const { code, text } = cell(row);
    return code ?? text;
  };
}

function compareKeys(a: number | string, b: number | string): number {
  // One text among the two keys is enough to compare both as texts, since subtracting a word would
  // give NaN and no usable order.
  if (typeof a === 'string' || typeof b === 'string') return compareLocalText(String(a), String(b));
  // Two that are unknown are both infinite, which have no difference.
  return a === b ? 0 : a - b;
}
