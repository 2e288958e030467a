/*
 * Turns the activities of a schedule into the flat list of rows a table shows, with bands standing
 * above what they group. Activities are first matched against the search text and filters, then
 * sorted once as a whole, and the sorted entries are handed to a builder that splits them by WBS
 * node or column value. The builder walks the groups depth first and appends to one shared list;
 * each step returns dates and a count, from which the band above gets its own. Rows of closed or
 * hidden bands are cut off again after they have been counted.
 */
import { groupedBy } from '../../basics/grouping';
import { compareNatural } from '../../basics/texts';
import type { Time } from '../../basics/time';
import type { Activity } from '../schedule/activity';
import { wbsPaths, wbsTree } from '../schedule/lookups';
import type { Schedule, WbsNode } from '../schedule/schedule';
import { type CellValue, type ColumnContext, type ColumnDef, cellText } from './column';
import { columnContext } from './column-context';
import { columnsById } from './columns';
import { type ActivityFilter, matchesFilter } from './filters';

export interface SortKey {
  field: string;
  desc?: boolean;
}

/** How the activities of a table are listed. */
export interface ActivityRowOptions {
  /** "wbs", "none" or the id of a column. */
  groupBy: string;
  /** Columns to group by within those groups. */
  thenBy?: readonly string[];
  sort: readonly SortKey[];
  /**
   * Without a filterMatch of "all", passing one of these is enough.
   */
  filters?: readonly ActivityFilter[];
  filterMatch?: 'all' | 'any';
  /** "highlight" keeps the activities that do not match, dimmed. */
  filterMode?: 'replace' | 'highlight';
  /**
   * Has to pass in addition to the other filters, whatever filterMatch says.
   */
  quickFilter?: ActivityFilter | null;
  findText?: string;
  /** The ids of the bands that are closed. */
  collapsed?: ReadonlySet<string>;
  wbsPathLabels?: boolean;
  /** The deepest WBS level with bands of its own; 0 for all. */
  wbsToLevel?: number;
  grandTotal?: boolean;
  summariesOnly?: boolean;
  /**
   * Affects WBS bands; a band of a column value exists only because some activity has that value.
   */
  hideEmpty?: boolean;
  sortBandsAlpha?: boolean;
  label?: { title: boolean; code: boolean; name: boolean };
}

export interface BandRow {
  kind: 'band';
  /** The path of what it groups by, under which it is kept closed. */
  id: string;
  depth: number;
  label: string;
  start: Time | null;
  finish: Time | null;
  /**
   * Includes dimmed activities and those in closed bands; the grand total has the number of
   * matches instead.
   */
  count: number;
  /**
   * Null for column bands and the grand total, which marks them as never dropped for being empty.
   */
  wbsId: string | null;
}

export interface TableActivityRow {
  kind: 'activity';
  id: string;
  depth: number;
  activity: Activity;
  /** Listed although it does not match. */
  dim: boolean;
}

export type TableRow = BandRow | TableActivityRow;

/**
 * The places of activities in their order by the values of columns. Empty values come last, and the Activity ID decides
 * ties. Every value is read once.
 */
export function sortActivities(
  activities: readonly Activity[],
  keys: readonly SortKey[],
  columns: ReadonlyMap<string, ColumnDef>,
  context: ColumnContext,
): Uint32Array {
  const known = keys.filter(({ field }) => columns.has(field));
  const directions = known.map(({ desc }) => (desc ? -1 : 1));
  const values = known.map(({ field }) => {
    const column = columns.get(field)!;
    return activities.map((activity) => column.get(activity, context));
  });
  return Uint32Array.from(activities, (_, index) => index).sort((a, b) => {
    for (let k = 0; k < values.length; k++) {
      const difference = compareCells(values[k][a], values[k][b], directions[k]);
      if (difference !== 0) return difference;
    }
    // Stands outside the directions, so ties run upwards even when a column is sorted downwards.
    return compareNatural(activities[a].code, activities[b].code);
  });
}

function compareCells(a: CellValue, b: CellValue, direction: number): number {
  if (a === b) return 0;
  if (typeof a === 'number' && typeof b === 'number') return direction * (a - b);
  const isEmpty = (value: CellValue) => value === null || value === '';
  // Returns before the direction is applied, which keeps empty values last both ways: null against
  // 8 gives 1 - 0 = 1 in either case. Null and an empty text count as equal.
  if (isEmpty(a) || isEmpty(b)) return Number(isEmpty(a)) - Number(isEmpty(b));
  const hasFlag = typeof a === 'boolean' || typeof b === 'boolean';
  return direction * (hasFlag ? Number(a) - Number(b) : compareNatural(String(a), String(b)));
}

/** The rows of a table of activities, in bands, and how many activities match. */
export function groupActivityRows(
  schedule: Schedule,
  options: ActivityRowOptions,
): { rows: TableRow[]; shown: number } {
  const context = columnContext(schedule);
  const columns = columnsById(schedule);
  const isMatching = matcher(options, columns, context);
  const matches = schedule.activities.map(isMatching);
  const isDimming = options.filterMode === 'highlight';
  // When not dimming, places in this list differ from those in the schedule. The matches go by the
  // schedule's places, so they may be looked up by a listed place only while dimming, when both
  // lists are the same.
  const listed = isDimming ? schedule.activities : schedule.activities.filter((_, place) => matches[place]);
  // Sorted once; every band then has its activities in order.
  const order = sortActivities(listed, options.sort, columns, context);
  const entries = new Array<Entry>(listed.length);
  for (let i = 0; i < order.length; i++) {
    const place = order[i];
    entries[i] = { activity: listed[place], dim: isDimming && !matches[place], order: i, place };
  }
  const shown = matches.filter(Boolean).length;
  const rows = new RowBuilder(schedule, options, listed, columns, context).build(entries, shown);
  return { rows, shown };
}

interface Entry {
  activity: Activity;
  dim: boolean;
  /** The place in the sorted list of all. */
  order: number;
  /** The place in the list before it was sorted. */
  place: number;
}

/**
 * The search text, the quick filter and the filters all have to let an activity through. The text
 * is sought in ID and name joined by a blank, ignoring case and outer blanks.
 */
function matcher(
  { findText = '', quickFilter, filters = [], filterMatch }: ActivityRowOptions,
  columns: ReadonlyMap<string, ColumnDef>,
  context: ColumnContext,
): (activity: Activity) => boolean {
  const wanted = findText.trim().toLowerCase();
  return (activity) => {
    if (wanted !== '' && !`${activity.code} ${activity.name}`.toLowerCase().includes(wanted)) return false;
    const passes = (filter: ActivityFilter) => matchesFilter(filter, activity, columns, context);
    if (quickFilter && !passes(quickFilter)) return false;
    // The check for no filters is needed because some() is false for an empty list and would
    // reject everything.
    return filters.length === 0 || (filterMatch === 'all' ? filters.every(passes) : filters.some(passes));
  };
}

/** What a band says of the rows beneath it. */
type Summary = Pick<BandRow, 'start' | 'finish' | 'count'>;

/**
 * Good for one build, since the rows gather in the instance.
 */
class RowBuilder {
  private readonly schedule: Schedule;
  private readonly options: ActivityRowOptions;
  private readonly columns: ReadonlyMap<string, ColumnDef>;
  /** The texts that activities are grouped by, by column and place. */
  private readonly texts: ReadonlyMap<string, readonly string[]>;
  private readonly rows: TableRow[] = [];
  private readonly hidesEmpty: boolean;

  constructor(
    schedule: Schedule,
    options: ActivityRowOptions,
    listed: readonly Activity[],
    columns: ReadonlyMap<string, ColumnDef>,
    context: ColumnContext,
  ) {
    this.schedule = schedule;
    this.options = options;
    this.columns = columns;
    // A key without a column gets no texts here; grouping by it later puts all its activities into
    // a single "(none)" band.
    const keys = [options.groupBy, ...(options.thenBy ?? [])].filter((key) => columns.has(key));
    this.texts = new Map(
      keys.map((key) => [key, listed.map((activity) => cellText(columns.get(key)!, activity, context))]),
    );
    const isFiltered = Boolean(options.findText?.trim() || options.filters?.length || options.quickFilter);
    // Highlighting leaves no activity out, so a filter then empties no bands and only hideEmpty
    // can hide them.
    this.hidesEmpty = options.hideEmpty || (isFiltered && options.filterMode !== 'highlight');
  }

  build(entries: readonly Entry[], shown: number): TableRow[] {
    const { groupBy, thenBy = [], grandTotal, summariesOnly } = this.options;
    if (groupBy === 'wbs') this.addWbs(entries, thenBy);
    else this.addGroups(entries, groupBy === 'none' ? thenBy : [groupBy, ...thenBy], 0, '');
    const rows = summariesOnly ? this.rows.filter(({ kind }) => kind === 'band') : this.rows;
    if (!grandTotal || entries.length === 0) return rows;
    // The dates span what is listed, dimmed rows included, while the count is that of the matches.
    const total = { ...summaryOf(entries), count: shown };
    return [{ kind: 'band', id: 'grand-total', depth: 0, label: 'Grand Total', wbsId: null, ...total }, ...rows];
  }

  /**
   * Splits the entries by the first key and calls itself for the rest within each band; with no
   * keys left it adds the activities themselves. The prefix carries the ids of the bands above, so
   * equal values under different parents can be closed separately.
   */
  private addGroups(entries: readonly Entry[], keys: readonly string[], depth: number, prefix: string): Summary {
    if (keys.length === 0) {
      for (const { activity, dim } of entries) {
        this.rows.push({ kind: 'activity', id: activity.id, depth, activity, dim });
      }
      return summaryOf(entries);
    }
    const [key, ...rest] = keys;
    const none = '(none)';
    const columnTexts = this.texts.get(key);
    const groups = groupedBy(entries, ({ place }) => columnTexts?.[place] || none);
    // "(none)" sorts last; the others go in natural order, Z9 before Z10.
    const texts = [...groups.keys()].sort((a, b) => Number(a === none) - Number(b === none) || compareNatural(a, b));
    const summaries = texts.map((text) => {
      const id = `${prefix}g:${key}:${text}`;
      const label = this.bandLabel(this.columns.get(key)?.label ?? key, text, '');
      return this.addBand({ id, depth, label, wbsId: null }, () =>
        this.addGroups(groups.get(text)!, rest, depth + 1, `${id}/`),
      );
    });
    return joined(summaries);
  }

  /** Adds a band with the rows beneath it, which are left out again when the band is closed. */
  private addBand(band: Pick<BandRow, 'id' | 'depth' | 'label' | 'wbsId'>, addRows: () => Summary): Summary {
    const place = this.rows.length;
    // Pushed before its contents so that it stands above them, and filled in afterwards through
    // the same object, once their dates and count are known.
    const row: BandRow = { kind: 'band', ...band, start: null, finish: null, count: 0 };
    this.rows.push(row);
    const summary = addRows();
    Object.assign(row, summary);
    // Shortening the list to the remembered place removes the band and all beneath it; one more
    // keeps the band itself. The summary is still returned whole, so closing a band does not
    // change the figures of its parents.
    if (summary.count === 0 && band.wbsId !== null && this.hidesEmpty) this.rows.length = place;
    else if (this.options.collapsed?.has(band.id)) this.rows.length = place + 1;
    return summary;
  }

  private addWbs(entries: readonly Entry[], thenBy: readonly string[]): void {
    const { wbsToLevel, wbsPathLabels } = this.options;
    const tree = wbsTree(this.schedule.wbs);
    const paths = wbsPaths(this.schedule.wbs);
    // Activities without a node, or with one the tree does not know, go under null and are listed
    // at the top instead of being lost.
    const own = groupedBy(entries, ({ activity: { wbsId } }) =>
      wbsId !== null && tree.byId.has(wbsId) ? wbsId : null,
    );
    const childrenOf = (id: string | null) => {
      const children = tree.childrenOf.get(id) ?? [];
      // Sorts a copy, leaving the tree's own list in its order.
      return this.options.sortBandsAlpha ? children.toSorted((a, b) => compareNatural(a.code, b.code)) : children;
    };
    const allBeneath = (id: string): Entry[] => [
      ...(own.get(id) ?? []),
      ...childrenOf(id).flatMap((child) => allBeneath(child.id)),
    ];
    const addNode = (node: WbsNode | null, depth: number): Summary => {
      const id = node?.id ?? null;
      // Group bands get the node in their id, such as "x1|g:status:Not Started", so the same
      // status under two nodes has two ids.
      const prefix = thenBy.length === 0 ? '' : `${id ?? 'root'}|`;
      // The depth is that of the node's contents, one more than its band's. With a limit of 1, a
      // top node has its band at 0 and reaches the limit here at 1.
      if (id !== null && wbsToLevel && depth >= wbsToLevel) {
        // The entries were collected node by node, so the order of the whole list has to be
        // restored.
        const inOrder = allBeneath(id).sort((a, b) => a.order - b.order);
        return this.addGroups(inOrder, thenBy, depth, prefix);
      }
      // The node's own activities come before the bands of its children.
      const summaries = [this.addGroups(own.get(id) ?? [], thenBy, depth, prefix)];
      for (const child of childrenOf(id)) {
        const code = wbsPathLabels ? paths.get(child.id)! : child.code;
        const band = { id: child.id, depth, label: this.bandLabel('WBS', code, child.name), wbsId: child.id };
        summaries.push(this.addBand(band, () => addNode(child, depth + 1)));
      }
      return joined(summaries);
    };
    addNode(null, 0);
  }

  private bandLabel(title: string, code: string, name: string): string {
    const shown = this.options.label ?? { title: false, code: true, name: true };
    const parts = [
      shown.title ? `${title}:` : '',
      shown.code ? code : '',
      shown.name && !(shown.code && name === code) ? name : '',
    ];
    // Falls back to the code or name when the options leave no part to show, so that the band can
    // still be recognised.
    return parts.filter((part) => part !== '').join(' ') || code || name;
  }
}

function summaryOf(entries: readonly Entry[]): Summary {
  return joined(entries.map(({ activity: { start, finish } }) => ({ start, finish, count: 1 })));
}

/** From the earliest start to the latest finish, as far as there are any. */
function joined(summaries: readonly Summary[]): Summary {
  const total: Summary = { start: null, finish: null, count: 0 };
  for (const { start, finish, count } of summaries) {
    // Compares with null explicitly because 0 would be a valid time. Missing dates are skipped, so
    // one dated activity is enough to give a band its dates.
    if (start !== null && (total.start === null || start < total.start)) total.start = start;
    if (finish !== null && (total.finish === null || finish > total.finish)) total.finish = finish;
    total.count += count;
  }
  return total;
}
