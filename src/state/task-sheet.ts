import { useSyncExternalStore } from 'react';
import { keptWhile, rememberedLast } from '../basics/remembered';
import { changedFields, sameJson } from '../basics/unchanged';
import { displaySettings } from '../core/fields/display';
import { ganttFilterTest } from '../core/schedule/gantt-filter';
import type { Schedule } from '../core/schedule/schedule';
import { columnByKey, columnsIn } from '../core/tasks/sheet/columns';
import type {
  MspColumn,
  MspCustomFilter,
  MspRowOptions,
  MspSheetContext,
  MspSheetRow,
} from '../core/tasks/sheet/records';
import { buildSheetContext } from '../core/tasks/sheet/sheet-context';
import { buildSheetRows } from '../core/tasks/sheet/sheet-rows';
import { tableColumnKeys } from '../core/tasks/sheet/tables';
import { subscribeToAll } from '../ui/create-store';
import { type MspUiState, mspUiStore } from './msp-ui-store';
import { prefsStore } from './prefs-store';
import { rememberedForProject } from './project-memory';
import { projectStore } from './project-store';

/*
 * Rows may be sorted by their dates, so any edit can move them. What lasts longer than a click, such as an editor or a drag,
 * holds a record, never the position of its row.
 */

/** The rows of the task sheet, whether or not it is drawn: the same list until something changes them. */
export function sheetRows(): readonly MspSheetRow[] {
  const { schedule } = projectStore.getState();
  return schedule ? sheetRowsOf(schedule) : noRows;
}

/** The rows as they will be when the project has changed. */
export function sheetRowsOf(schedule: Schedule): readonly MspSheetRow[] {
  return steps().find(steps().list(schedule, sheetRowOptions()), projectStore.getState().ganttFilter.text);
}

/**
 * The ids of the tasks that pass the filters and the search, also those under closed summary tasks. Null while all do, and under
 * the filter for summary tasks, which chooses no tasks.
 */
export function passingTasks(): ReadonlySet<string> | null {
  const { schedule, ganttFilter } = projectStore.getState();
  return schedule && steps().passing(schedule, sheetRowOptions(), ganttFilter.text);
}

/** What the texts of its cells need; null without a project. */
export function sheetContext(): MspSheetContext | null {
  const { schedule } = projectStore.getState();
  return schedule && steps().context(schedule, displaySettings);
}

/** The columns of the current table, without those of custom fields that the project does not have. */
export function sheetColumns(): readonly MspColumn[] {
  const { schedule } = projectStore.getState();
  const { table, view, extraCols, hiddenCols } = mspUiStore.getState();
  const columns = columnsOf(table, view, extraCols, hiddenCols);
  return schedule ? steps().knownColumns(columns, schedule) : columns;
}

export function useSheetRows(): readonly MspSheetRow[] {
  return useSyncExternalStore(subscribe, sheetRows);
}

export function useSheetContext(): MspSheetContext | null {
  return useSyncExternalStore(subscribe, sheetContext);
}

export function useSheetColumns(): readonly MspColumn[] {
  return useSyncExternalStore(subscribe, sheetColumns);
}

const subscribe = subscribeToAll(projectStore, mspUiStore, prefsStore);
const noRows: readonly MspSheetRow[] = [];

/** Each step is taken again only when its own inputs change: a key in the search field lists nothing anew. */
const steps = rememberedForProject(() => {
  // The list of columns is the same one until another is in it: most edits leave it alone.
  const kept = keptWhile<readonly MspColumn[]>(sameJson);
  // It is what the rows are drawn with, so another one has them follow the preferences.
  const context = rememberedLast((schedule: Schedule, _settings: typeof displaySettings) =>
    buildSheetContext(schedule),
  );
  return {
    context,
    list: rememberedLast((schedule: Schedule, options: MspRowOptions) =>
      buildSheetRows(context(schedule, displaySettings), options),
    ),
    find: rememberedLast(foundRows),
    passing: rememberedLast((schedule: Schedule, options: MspRowOptions, text: string) => {
      const { filter, custom } = options;
      if (filter === 'summary' || (filter === 'all' && !custom && text.trim() === '')) return null;
      const tasks = { ...options, group: 'none', summaryTasks: false, projectSummary: false } as const;
      const rows = buildSheetRows(context(schedule, displaySettings), tasks);
      return new Set(foundRows(rows, text).map(({ id }) => id!));
    }),
    knownColumns: rememberedLast((columns: readonly MspColumn[], schedule: Schedule) =>
      kept(columnsIn(schedule, columns)),
    ),
  };
});

let lastOptions: MspRowOptions | null = null;

/** What decides which rows there are: the same record until some of it changes. */
export function sheetRowOptions(): MspRowOptions {
  const { collapsedWbs } = projectStore.getState();
  const ui = mspUiStore.getState();
  const { filter, dateRange, keptTask, group, sort } = ui;
  const { projectSummary, summaryTasks } = ui.format;
  const custom = appliedCustomFilter(ui);
  const filters = { filter, custom, dateRange, keptTask };
  const options = { collapsed: collapsedWbs, ...filters, group, sort, projectSummary, summaryTasks };
  if (!lastOptions || changedFields(lastOptions, options).length > 0) lastOptions = options;
  return lastOptions;
}

/** A name that no custom filter bears filters nothing. */
function appliedCustomFilter({ customFilter, customFilters }: MspUiState): MspCustomFilter | null {
  return (customFilter !== null && customFilters.find(({ name }) => name === customFilter)) || null;
}

/** The rows without the tasks that do not hold the searched text. Summary tasks stay, so that the place of a task shows. */
function foundRows(rows: readonly MspSheetRow[], text: string): readonly MspSheetRow[] {
  if (text.trim() === '') return rows;
  const isFound = ganttFilterTest({ text, kind: 'all' });
  return rows.filter(({ a }) => !a || isFound(a));
}

const columnsOf = rememberedLast(
  (
    table: MspUiState['table'],
    view: MspUiState['view'],
    extraCols: MspUiState['extraCols'],
    hiddenCols: MspUiState['hiddenCols'],
  ): readonly MspColumn[] => {
    const keys = tableColumnKeys(table, { extraCols, hiddenCols });
    // Beside bars against their baseline there is less room.
    const shown = view === 'tracking' && table === 'entry' ? keys.filter((key) => key !== 'ind') : keys;
    return shown.flatMap((key) => columnByKey(key) ?? []);
  },
);
