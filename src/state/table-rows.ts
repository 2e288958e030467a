import { useEffect, useMemo, useSyncExternalStore } from 'react';
import { rememberedLast } from '../basics/remembered';
import { sameItems } from '../basics/unchanged';
import type { ColumnDef } from '../core/fields/column';
import { columnsById } from '../core/fields/columns';
import { displaySettings } from '../core/fields/display';
import { allFilters, builtInFilters } from '../core/fields/filters';
import type { ActivityRowOptions, TableRow } from '../core/layouts/activity-bands';
import {
  type ActivityListing,
  listActivities,
  matchingActivities,
  withBandsClosed,
} from '../core/layouts/activity-rows';
import { shownColumns } from '../core/layouts/layout-columns';
import { ganttFilterQuickFilters } from '../core/schedule/gantt-filter';
import { placeOfActivity } from '../core/schedule/lookups';
import type { Schedule } from '../core/schedule/schedule';
import { subscribeToAll } from '../ui/create-store';
import { p6LayoutStore } from './p6-layout-store';
import { prefsStore } from './prefs-store';
import { rememberedForProject } from './project-memory';
import { projectStore } from './project-store';

/** The bands and activities of the activity table and its chart, as one flat list. */
export interface TableRows {
  rows: readonly TableRow[];
  /** How many activities match the filters. */
  shown: number;
  /** The place of an activity among the rows; none when it is filtered out or lies in a closed band. */
  rowOf: (activityId: string) => number | undefined;
  /** The same, but for an activity in a closed band the place of that band. */
  rowOrBandOf: (activityId: string) => number | undefined;
}

/** The rows that the current layout makes of the open project, whether or not a table is drawn. */
export function tableRows(): TableRows {
  const { schedule, collapsedWbs } = projectStore.getState();
  if (!schedule) return noRows;
  const { layout } = p6LayoutStore.getState();
  const { groupBy, groupOptions, sort, filterMode, wbsPathLabels } = layout;
  const listing = steps().list(schedule, ...filterInputs(), groupBy, groupOptions, sort, filterMode, wbsPathLabels);
  return steps().close(schedule, listing, collapsedWbs);
}

/** The same for a screen, which is drawn again when they change. */
export function useTableRows(): TableRows {
  return useSyncExternalStore(subscribe, tableRows);
}

/**
 * The ids of the activities that the filters and the find text let pass, for views without rows of their own; null while
 * nothing is filtered. It is the very same list for as long as the same activities pass.
 */
export function useMatchingActivities(): readonly string[] | null {
  return useSyncExternalStore(subscribe, () => {
    const { schedule } = projectStore.getState();
    return schedule && steps().match(schedule, ...filterInputs());
  });
}

/** What the filters mean to a diagram: the activities that it shows, or those that it does not dim; null for all. */
export function useDiagramFilter(): Record<'only' | 'bright', ReadonlySet<string> | null> {
  const matchingIds = useMatchingActivities();
  const matching = useMemo(() => matchingIds && new Set(matchingIds), [matchingIds]);
  const isDimming = p6LayoutStore.useValue(({ layout }) => layout.filterMode === 'highlight');
  return isDimming ? { only: null, bright: matching } : { only: matching, bright: null };
}

/** The ids of the activities that the table shows, in its order. */
export function visibleRows(): string[] {
  return tableRows()
    .rows.filter(({ kind }) => kind === 'activity')
    .map(({ id }) => id);
}

/** The ids of the activities that can be seen: those of the table, or of the view that stands in its place. */
export function shownActivities(): string[] {
  return inPlaceOfTable ? inPlaceOfTable() : visibleRows();
}

/** For a view that stands in the place of the table and does not show the same activities. */
export function useInPlaceOfTable(idsOfShown: () => string[]): void {
  // Not as an effect event: dialogs ask for the selected activities while they are drawn.
  useEffect(() => {
    inPlaceOfTable = idsOfShown;
    return () => {
      inPlaceOfTable = null;
    };
  });
}

let inPlaceOfTable: (() => string[]) | null = null;

/** Tells of activities whether they can be seen. */
export function isShownNow(): (activityId: string) => boolean {
  if (!inPlaceOfTable) {
    const { rowOf } = tableRows();
    return (id) => rowOf(id) !== undefined;
  }
  const shown = new Set(inPlaceOfTable());
  return (id) => shown.has(id);
}

/**
 * The selected activities in the order of the table, as commands take them. What a filter or a closed band hides stays
 * selected, but is not among them: no key may change what nobody sees.
 */
export function selectedInTableOrder(): string[] {
  const { rows, rowOf } = tableRows();
  const placeOf = (id: string) => rowOf(id) ?? rows.length;
  const shown = [...projectStore.getState().selectedActivities].filter(isShownNow());
  return shown.sort((a, b) => placeOf(a) - placeOf(b));
}

/** The columns of the current layout that the open project has, in the layout's order. */
export function visibleColumns(): ColumnDef[] {
  const { schedule } = projectStore.getState();
  if (!schedule) return [];
  return shownColumns(p6LayoutStore.getState().layout.columns, columnsById(schedule));
}

const subscribe = subscribeToAll(projectStore, p6LayoutStore, prefsStore);
const noRows: TableRows = { rows: [], shown: 0, rowOf: () => undefined, rowOrBandOf: () => undefined };

/** Each step is taken again only when its own inputs change: closing a band sorts and groups nothing. */
const steps = rememberedForProject(() => {
  let listing: ActivityListing | undefined;
  const optionsFor = rememberedLast((..._whatTheyDependOn: unknown[]) => currentOptions());
  let matching: string[] | null = null;
  return {
    list: rememberedLast((schedule: Schedule, ...whatOptionsDependOn: unknown[]) => {
      listing = listActivities(schedule, optionsFor(...whatOptionsDependOn), listing);
      return listing;
    }),
    close: rememberedLast(closedRows),
    match: rememberedLast((schedule: Schedule, ..._whatOptionsDependOn: unknown[]) => {
      const next = matchingActivities(schedule, currentOptions());
      matching = matching && next ? sameItems(matching, next) : next;
      return matching;
    }),
  };
});

/** What decides which activities pass the filters, beside the project. */
function filterInputs(): unknown[] {
  const { layout, customFilters } = p6LayoutStore.getState();
  return [projectStore.getState().ganttFilter, customFilters, displaySettings, layout.filters, layout.filterMatch];
}

function currentOptions(): ActivityRowOptions {
  const { ganttFilter } = projectStore.getState();
  const { layout, customFilters } = p6LayoutStore.getState();
  return {
    ...layout,
    ...layout.groupOptions,
    filters: allFilters(customFilters).filter(({ id }) => layout.filters.includes(id)),
    quickFilter: builtInFilters.find(({ id }) => id === ganttFilterQuickFilters.get(ganttFilter.kind)) ?? null,
    findText: ganttFilter.text,
  };
}

function closedRows({ activities }: Schedule, listing: ActivityListing, collapsed: ReadonlySet<string>): TableRows {
  const rows = withBandsClosed(listing.rows, collapsed);
  // By the place of an activity, not by its id: a map of all ids would cost more than the rows themselves.
  const rowAt = new Int32Array(activities.length).fill(-1);
  rows.forEach((row, index) => {
    if (row.kind === 'activity') rowAt[row.place] = index;
  });
  const rowOf = (id: string) => {
    const place = placeOfActivity(activities, id);
    return place === undefined || rowAt[place] < 0 ? undefined : rowAt[place];
  };
  const rowOrBandOf = (id: string) => rowOf(id) ?? closedBandOf(id, listing.rows, rows);
  return { rows, shown: listing.shown, rowOf, rowOrBandOf };
}

/** The band that hides an activity is the last row above it that is shown. */
function closedBandOf(activityId: string, all: readonly TableRow[], shown: readonly TableRow[]): number | undefined {
  let place = -1;
  for (const row of all) {
    if (row === shown[place + 1]) place++;
    if (row.kind === 'activity' && row.id === activityId) return place;
  }
  return undefined;
}
