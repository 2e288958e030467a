import { useSyncExternalStore } from 'react';
import { rememberedLast } from '../basics/remembered';
import { groupActivityRows, type TableRow } from '../core/fields/activity-rows';
import type { ColumnDef } from '../core/fields/column';
import { columnsById } from '../core/fields/columns';
import { displaySettings } from '../core/fields/display';
import { allFilters, builtInFilters } from '../core/fields/filters';
import { ganttFilterQuickFilters } from '../core/schedule/gantt-filter';
import { subscribeToAll } from '../ui/create-store';
import { p6LayoutStore } from './p6-layout-store';
import { prefsStore } from './prefs-store';
import { projectStore } from './project-store';

/** The bands and activities of the activity table and its chart, as one flat list. */
export interface TableRows {
  rows: readonly TableRow[];
  /** How many activities match the filters. */
  shown: number;
  /** The place of an activity among the rows; none when it is filtered out or lies in a closed band. */
  rowOf: (activityId: string) => number | undefined;
}

/** The rows that the current layout makes of the open project, whether or not a table is drawn. */
export function tableRows(): TableRows {
  const { schedule, collapsedWbs, ganttFilter } = projectStore.getState();
  const { layout, customFilters } = p6LayoutStore.getState();
  const { groupBy, groupOptions, sort, filters, filterMatch, filterMode, wbsPathLabels } = layout;
  const inputs = [groupBy, groupOptions, sort, filters, filterMatch, filterMode, wbsPathLabels];
  return rowsFor(schedule, collapsedWbs, ganttFilter, customFilters, displaySettings, ...inputs);
}

/** The same for a screen, which is drawn again when they change. */
export function useTableRows(): TableRows {
  return useSyncExternalStore(subscribe, tableRows);
}

const subscribe = subscribeToAll(projectStore, p6LayoutStore, prefsStore);

const rowsFor = rememberedLast((..._inputs: unknown[]): TableRows => {
  const { schedule, collapsedWbs, ganttFilter } = projectStore.getState();
  const { layout, customFilters } = p6LayoutStore.getState();
  if (!schedule) return { rows: [], shown: 0, rowOf: () => undefined };
  const { rows, shown } = groupActivityRows(schedule, {
    ...layout,
    ...layout.groupOptions,
    filters: allFilters(customFilters).filter(({ id }) => layout.filters.includes(id)),
    quickFilter: builtInFilters.find(({ id }) => id === ganttFilterQuickFilters.get(ganttFilter.kind)) ?? null,
    findText: ganttFilter.text,
    collapsed: collapsedWbs,
  });
  const places = new Map<string, number>();
  rows.forEach((row, place) => {
    if (row.kind === 'activity') places.set(row.id, place);
  });
  return { rows, shown, rowOf: (id) => places.get(id) };
});

/** The ids of the activities that the table shows, in its order. */
export function visibleRows(): string[] {
  return tableRows()
    .rows.filter(({ kind }) => kind === 'activity')
    .map(({ id }) => id);
}

/** The selected activities in the order of the table, then those that it does not show. */
export function selectedInTableOrder(): string[] {
  const { rows, rowOf } = tableRows();
  const placeOf = (id: string) => rowOf(id) ?? rows.length;
  return [...projectStore.getState().selectedActivities].sort((a, b) => placeOf(a) - placeOf(b));
}

/** The columns of the current layout that the open project has, in the layout's order. */
export function visibleColumns(): ColumnDef[] {
  const { schedule } = projectStore.getState();
  if (!schedule) return [];
  const known = columnsById(schedule);
  return p6LayoutStore.getState().layout.columns.flatMap(({ id }) => known.get(id) ?? []);
}
