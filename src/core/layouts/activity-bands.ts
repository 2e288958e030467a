import { entryOf, groupedBy } from '../../basics/grouping';
import { compareNatural } from '../../basics/texts';
import { earlier, later, type Time } from '../../basics/time';
import { makeTree, treeRows } from '../../basics/tree';
import { cellText } from '../fields/column';
import { columnContext } from '../fields/column-context';
import { columnsById } from '../fields/columns';
import type { ActivityFilter } from '../fields/filters';
import type { Activity } from '../schedule/activity';
import { wbsPaths, wbsTree } from '../schedule/lookups';
import type { Schedule } from '../schedule/schedule';
import { compareCells, type SortKey } from './activity-order';

/** Under which bands the activities of a table stand. */
interface BandOptions {
  /** "wbs", "none" or the id of a column. */
  groupBy: string;
  /** Columns to group by within those groups. */
  thenBy?: readonly string[];
  wbsPathLabels?: boolean;
  /** The deepest WBS level with bands of its own; 0 for all. */
  wbsToLevel?: number;
  grandTotal?: boolean;
  summariesOnly?: boolean;
  hideEmpty?: boolean;
  sortBandsAlpha?: boolean;
  label?: { title: boolean; code: boolean; name: boolean };
}

/** How the activities of a table are listed. */
export interface ActivityRowOptions extends BandOptions {
  sort: readonly SortKey[];
  filters?: readonly ActivityFilter[];
  filterMatch?: 'all' | 'any';
  /** "highlight" keeps the activities that do not match, dimmed. */
  filterMode?: 'replace' | 'highlight';
  quickFilter?: ActivityFilter | null;
  findText?: string;
}

export interface BandRow {
  kind: 'band';
  /** The path of what it groups by, under which it is kept closed. */
  id: string;
  depth: number;
  label: string;
  start: Time | null;
  finish: Time | null;
  count: number;
  wbsId: string | null;
}

export interface TableActivityRow {
  kind: 'activity';
  id: string;
  depth: number;
  activity: Activity;
  /** Listed although it does not match. */
  dim: boolean;
  /** The place of the activity in the project's list. */
  place: number;
}

export type TableRow = BandRow | TableActivityRow;

/** The sorted rows of activities under their bands, all open. Each of the given rows gets its depth here. */
export function inBands(schedule: Schedule, entries: readonly TableActivityRow[], options: BandOptions): TableRow[] {
  const { groupBy, thenBy = [], grandTotal, summariesOnly } = options;
  const builder = new RowBuilder(schedule, options);
  const all =
    groupBy === 'wbs'
      ? builder.addWbs(entries, thenBy)
      : builder.addGroups(entries, groupBy === 'none' ? thenBy : [groupBy, ...thenBy], 0, '');
  const rows = summariesOnly ? builder.rows.filter(({ kind }) => kind === 'band') : builder.rows;
  if (!grandTotal || entries.length === 0) return rows;
  const total = { ...all, count: entries.filter(({ dim, activity }) => !dim && !activity.inactive).length };
  return [{ kind: 'band', id: 'grand-total', depth: 0, label: 'Grand Total', wbsId: null, ...total }, ...rows];
}

/** Tells how deep in the bands an activity stands, whatever is filtered. */
export function depthInBands(schedule: Schedule, { groupBy, thenBy = [], wbsToLevel }: BandOptions) {
  const further = thenBy.length;
  if (groupBy !== 'wbs') return () => further + (groupBy === 'none' ? 0 : 1);
  const bandOf = wbsBands(schedule, wbsToLevel || Number.POSITIVE_INFINITY);
  return ({ wbsId }: Activity) => further + (bandOf.get(wbsId)?.level ?? 0);
}

/** What a band says of the rows beneath it. */
type Summary = Pick<BandRow, 'start' | 'finish' | 'count'>;

const none = '(none)';
const usualLabel = { title: false, code: true, name: true };

class RowBuilder {
  readonly rows: TableRow[] = [];
  private readonly schedule: Schedule;
  private readonly options: BandOptions;
  /** The texts that activities are grouped by, by column and place. */
  private readonly texts = new Map<string, readonly string[]>();

  constructor(schedule: Schedule, options: BandOptions) {
    this.schedule = schedule;
    this.options = options;
  }

  addGroups(entries: readonly TableActivityRow[], keys: readonly string[], depth: number, prefix: string): Summary {
    const total = emptySummary();
    if (keys.length === 0) {
      for (const entry of entries) {
        entry.depth = depth;
        this.rows.push(entry);
        // One that is inactive is listed, but does not count.
        if (!entry.activity.inactive) widen(total, entry.activity, 1);
      }
      return total;
    }
    const [key, ...rest] = keys;
    const title = columnsById(this.schedule).get(key)?.label ?? key;
    for (const [text, group] of this.groupsOf(entries, key)) {
      const id = `${prefix}g:${key}:${text}`;
      // The value is all that tells these bands apart, so it is shown whatever the options say of codes.
      const label = bandLabel({ ...(this.options.label ?? usualLabel), code: true }, title, text, '');
      const band = this.openBand({ id, depth, label, wbsId: null });
      Object.assign(band, this.addGroups(group, rest, depth + 1, `${id}/`));
      this.closeBand(band, total);
    }
    return total;
  }

  addWbs(entries: readonly TableActivityRow[], thenBy: readonly string[]): Summary {
    const { wbsToLevel, wbsPathLabels, sortBandsAlpha, label: shown = usualLabel } = this.options;
    const inOrder = wbsTree(this.schedule.wbs);
    const tree = sortBandsAlpha ? makeTree(inOrder.topDown, (a, b) => compareNatural(a.code, b.code)) : inOrder;
    const paths = wbsPaths(this.schedule.wbs);
    const deepest = wbsToLevel || Number.POSITIVE_INFINITY;
    const bandOf = wbsBands(this.schedule, deepest);
    const own = groupedBy(entries, ({ activity }) => bandOf.get(activity.wbsId)?.id ?? null);
    const total = this.addGroups(own.get(null) ?? [], thenBy, 0, 'root|');
    /** The bands that the next one may stand in, from the top down. */
    const open: BandRow[] = [];
    const closeTo = (depth: number) => {
      while (open.length > depth) this.closeBand(open.pop()!, open.at(-1) ?? total);
    };
    for (const { node, depth } of treeRows(tree)) {
      if (depth >= deepest) continue;
      closeTo(depth);
      const { id, code, name } = node;
      const label = bandLabel(shown, 'WBS', wbsPathLabels ? paths.get(id)! : code, name);
      const band = this.openBand({ id, depth, label, wbsId: id });
      open.push(band);
      Object.assign(band, this.addGroups(own.get(id) ?? [], thenBy, depth + 1, `${id}|`));
    }
    closeTo(0);
    return total;
  }

  /** Adds a band, below which its rows are added next. */
  private openBand(band: Omit<BandRow, 'kind' | keyof Summary>): BandRow {
    const row: BandRow = { kind: 'band', ...band, ...emptySummary() };
    this.rows.push(row);
    return row;
  }

  /** Counts a band with all its rows in the total above. */
  private closeBand(band: BandRow, total: Summary): void {
    if (this.options.hideEmpty && this.rows.at(-1) === band) this.rows.pop();
    widen(total, band, band.count);
  }

  /** The entries by the text of a column, in natural order; dates and numbers in the order of their values. */
  private groupsOf(entries: readonly TableActivityRow[], key: string): [text: string, group: TableActivityRow[]][] {
    const column = columnsById(this.schedule).get(key);
    const context = columnContext(this.schedule);
    const texts = entryOf(this.texts, key, () =>
      column ? this.schedule.activities.map((activity) => cellText(column, activity, context)) : [],
    );
    const figureOf = ([{ activity }]: readonly TableActivityRow[]) => {
      const value = column?.get(activity, context);
      return typeof value === 'number' ? value : null;
    };
    return [...groupedBy(entries, ({ place }) => texts[place] || none)].sort(
      ([a, ofA], [b, ofB]) =>
        Number(a === none) - Number(b === none) || compareCells(figureOf(ofA), figureOf(ofB)) || compareNatural(a, b),
    );
  }
}

/** The band that holds the activities of each WBS node: its own, or the one above it at the deepest level shown. */
function wbsBands({ wbs }: Schedule, deepest: number): Map<string | null, { id: string; level: number }> {
  const { topDown, parentOf } = wbsTree(wbs);
  const bands = new Map<string | null, { id: string; level: number }>();
  for (const { id } of topDown) {
    const above = bands.get(parentOf.get(id)?.id ?? null);
    bands.set(id, above && above.level >= deepest ? above : { id, level: (above?.level ?? 0) + 1 });
  }
  return bands;
}

function bandLabel(shown: typeof usualLabel, title: string, code: string, name: string): string {
  const parts = [
    shown.title ? `${title}:` : '',
    shown.code ? code : '',
    !shown.code || (shown.name && name !== code) ? name : '',
  ];
  return parts.filter((part) => part !== '').join(' ') || code || name;
}

function emptySummary(): Summary {
  return { start: null, finish: null, count: 0 };
}

function widen(total: Summary, { start, finish }: Pick<Summary, 'start' | 'finish'>, count: number): void {
  total.start = earlier(total.start, start);
  total.finish = later(total.finish, finish);
  total.count += count;
}
