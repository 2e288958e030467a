import {
  aColor,
  aFlag,
  aNumberFrom,
  aText,
  isRecord,
  listOf,
  oneOf,
  recordOf,
  recordOver,
  type Shape,
} from '../basics/shapes';
import type { Time } from '../basics/time';
import type {
  MspCustomFilter,
  MspFilterId,
  MspFilterRow,
  MspGroupId,
  MspSort,
  MspTableId,
} from '../core/tasks/sheet/records';
import { readStored, writeStored } from '../platform/local-storage';
import { createStore } from '../ui/create-store';
import { projectStore } from './project-store';

export type MspViewId = 'gantt' | 'tracking' | 'task-sheet' | 'resource-graph';

const sheetViews: ReadonlySet<MspViewId> = new Set<MspViewId>(['gantt', 'tracking', 'task-sheet']);

/** Whether a view shows the task sheet, on which tables, filters and formats work. */
export function isSheetView(view: MspViewId): boolean {
  return sheetViews.has(view);
}

export type MspDialogKey = 'taskInfo' | 'options';

/** How the sheet and its chart are drawn. */
export interface MspFormatOptions {
  criticalTasks: boolean;
  slack: boolean;
  lateTasks: boolean;
  baseline: boolean;
  outlineNumber: boolean;
  projectSummary: boolean;
  summaryTasks: boolean;
  linkLines: boolean;
  gridlines: boolean;
  /** What stands at the right of the bars. */
  barText: 'resources' | 'name' | 'none';
  /** Which tasks on the way to or from the selected one are marked. */
  taskPath: 'none' | 'predecessors' | 'driving' | 'successors';
  /** The colours that the user has chosen for kinds of bars. */
  colors?: Partial<Record<MspBarStyle, string>>;
  /** In pixels; absent is 12. */
  fontSize?: number;
}

export type MspBarStyle = keyof typeof defaultBarColors;

export const defaultBarColors = {
  task: '#6d9fd8',
  critical: '#f08080',
  manual: '#6fa6dc',
  progress: '#1d3f73',
  summary: '#1e1e1e',
  milestone: '#1e1e1e',
  baseline: '#a6a6a6',
  slack: '#2e7d32',
  link: '#4f81bd',
};

export const defaultMspFormat: MspFormatOptions = {
  criticalTasks: false,
  slack: false,
  lateTasks: false,
  baseline: false,
  outlineNumber: false,
  projectSummary: false,
  summaryTasks: true,
  linkLines: true,
  gridlines: false,
  barText: 'resources',
  taskPath: 'none',
};

/** Keys of columns by table. */
type TableColumns = Partial<Record<MspTableId, string[]>>;

/** What the browser keeps. */
interface StoredMspUi {
  customFilters: MspCustomFilter[];
  /** Added to a table, after its own ones. */
  extraCols: TableColumns;
  hiddenCols: TableColumns;
  format: MspFormatOptions;
  /** The project is scheduled after each edit. */
  autoCalc: boolean;
  pxPerDay: number;
  showTimeline: boolean;
  /** Of the sheet beside the chart, in pixels. */
  sheetWidth: number;
}

export interface MspUiState extends StoredMspUi {
  view: MspViewId;
  table: MspTableId;
  filter: MspFilterId;
  /** The name of the custom filter that takes the place of the built-in one. */
  customFilter: string | null;
  dateRange: readonly [from: Time, to: Time] | null;
  /** The task with the active cell, once the filters would take it away from under the keys. */
  keptTask: string | null;
  /** The filter whose tasks are marked. */
  highlight: MspFilterId;
  group: MspGroupId;
  sort: MspSort;
  dialog: MspDialogKey | null;
  /** What the dialog opens on. */
  dialogTab?: string | undefined;
  /** The selected summary tasks; the selected tasks are the project's. */
  selWbs: ReadonlySet<string>;
  /** The next click on a bar splits it. */
  splitMode: boolean;
  set: (change: Partial<MspUiState>) => void;
  setFormat: (change: Partial<MspFormatOptions>) => void;
  open: (dialog: MspDialogKey, tab?: string) => void;
}

/** In pixels per day. */
export const zoomSteps = [0.4, 0.8, 1.6, 3, 6, 12, 24, 48];

export const mspUiStorageKey = 'vantrel.msp.ui.v1';

const defaults: StoredMspUi = {
  customFilters: [],
  extraCols: {},
  hiddenCols: {},
  format: defaultMspFormat,
  autoCalc: true,
  pxPerDay: 12,
  showTimeline: true,
  sheetWidth: 640,
};

/** What the user has arranged in the Microsoft Project layout. Nothing of it belongs to a project. */
export const mspUiStore = createStore<MspUiState>((set, get) => ({
  ...persistedMspUi(),
  view: 'gantt',
  table: 'entry',
  filter: 'all',
  customFilter: null,
  dateRange: null,
  keptTask: null,
  highlight: 'all',
  group: 'none',
  sort: { by: 'id', desc: false },
  dialog: null,
  selWbs: new Set(),
  splitMode: false,
  set,
  setFormat: (change) => set({ format: { ...get().format, ...change } }),
  open: (dialog, dialogTab) => set({ dialog, dialogTab }),
}));

mspUiStore.subscribe(
  ({ customFilters, extraCols, hiddenCols, format, autoCalc, pxPerDay, showTimeline, sheetWidth }) => {
    const stored: StoredMspUi = {
      customFilters,
      extraCols,
      hiddenCols,
      format,
      autoCalc,
      pxPerDay,
      showTimeline,
      sheetWidth,
    };
    writeStored(mspUiStorageKey, stored);
  },
);

// Whoever selects tasks anew means them alone: what is deleted or moved next must not take a forgotten summary along.
projectStore.subscribe(({ selectedActivities }, before) => {
  if (selectedActivities !== before.selectedActivities && mspUiStore.getState().selWbs.size > 0) {
    mspUiStore.setState({ selWbs: new Set() });
  }
});

export function closeMspDialog(): void {
  mspUiStore.setState({ dialog: null, dialogTab: undefined });
}

export function zoomIn(): void {
  const { pxPerDay, set } = mspUiStore.getState();
  const next = zoomSteps.find((step) => step > pxPerDay + 0.01);
  if (next) set({ pxPerDay: next });
}

export function zoomOut(): void {
  const { pxPerDay, set } = mspUiStore.getState();
  const next = zoomSteps.findLast((step) => step < pxPerDay - 0.01);
  if (next) set({ pxPerDay: next });
}

/** What the browser has kept; what is missing or of another shape takes its default. */
function persistedMspUi(): StoredMspUi {
  return storedShape()(readStored(mspUiStorageKey, {})) ?? defaults;
}

function storedShape(): Shape<StoredMspUi> {
  const columns: Shape<TableColumns> = (value) =>
    isRecord(value)
      ? Object.fromEntries(
          Object.entries(value).flatMap(([table, keys]) => {
            const list = listOf(aText)(keys);
            return list ? [[table, list]] : [];
          }),
        )
      : undefined;
  const aFilterRow = recordOf<MspFilterRow>(
    {
      join: oneOf(['and', 'or']),
      field: aText,
      test: oneOf(['eq', 'ne', 'gt', 'ge', 'lt', 'le', 'within', 'contains', 'not-contains']),
      value: aText,
      value2: aText,
    },
    ['join', 'field', 'test', 'value'],
  );
  const colors = Object.fromEntries(Object.keys(defaultBarColors).map((style) => [style, aColor]));
  return recordOver<StoredMspUi>(defaults, {
    customFilters: listOf(recordOf<MspCustomFilter>({ name: aText, rows: listOf(aFilterRow) }, ['name', 'rows'])),
    extraCols: columns,
    hiddenCols: columns,
    format: recordOver<MspFormatOptions>(defaultMspFormat, {
      criticalTasks: aFlag,
      slack: aFlag,
      lateTasks: aFlag,
      baseline: aFlag,
      outlineNumber: aFlag,
      projectSummary: aFlag,
      summaryTasks: aFlag,
      linkLines: aFlag,
      gridlines: aFlag,
      barText: oneOf(['resources', 'name', 'none']),
      taskPath: oneOf(['none', 'predecessors', 'driving', 'successors']),
      colors: recordOf<Partial<Record<MspBarStyle, string>>>(colors as never, []),
      fontSize: oneOf([10, 11, 13, 14, 16]),
    }),
    autoCalc: aFlag,
    pxPerDay: aNumberFrom(zoomSteps[0], zoomSteps.at(-1)!),
    showTimeline: aFlag,
    sheetWidth: aNumberFrom(160, 10_000),
  });
}
