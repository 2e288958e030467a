import {
  aColor,
  aFlag,
  aNumberFrom,
  aText,
  listOf,
  oneOf,
  recordOf,
  recordOver,
  type Shape,
  type Shapes,
} from '../basics/shapes';
import { filterTests } from '../core/tasks/sheet/custom-filter';
import type { MspCustomFilter, MspFilterRow, MspTableId } from '../core/tasks/sheet/records';
import { mspTables } from '../core/tasks/sheet/tables';
import type { TaskPathKind } from '../core/tasks/views/task-path';
import { onStoredElsewhere, readStored, writeStored } from '../platform/local-storage';

/** What a user has arranged in the Microsoft Project layout for good. */
export interface MspSettings {
  customFilters: MspCustomFilter[];
  /** Keys of columns by table, shown after its own ones. */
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

type TableColumns = Partial<Record<MspTableId, string[]>>;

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
  taskPath: 'none' | TaskPathKind;
  /** The colours that the user has chosen for kinds of bars. */
  colors?: BarColors;
  /** One of `fontSizes`; absent is the default one. */
  fontSize?: number;
}

type BarColors = Partial<Record<keyof typeof defaultBarColors, string>>;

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

/** The sizes of the texts in the sheet and its chart, in pixels. */
export const fontSizes = [10, 11, 12, 13, 14, 16] as const;
export const defaultFontSize = 12;

/** In pixels per day. */
export const zoomSteps = [0.4, 0.8, 1.6, 3, 6, 12, 24, 48];

const defaultFormat: MspFormatOptions = {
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

const defaultSettings: MspSettings = {
  customFilters: [],
  extraCols: {},
  hiddenCols: {},
  format: defaultFormat,
  autoCalc: true,
  pxPerDay: 12,
  showTimeline: true,
  sheetWidth: 640,
};

const storageKey = 'vantrel.msp.ui.v1';

/** What the browser has kept; what is missing or of another shape takes its default. */
export function loadMspSettings(): MspSettings {
  return theSettings(readStored(storageKey, {})) ?? defaultSettings;
}

/** Has the browser keep the settings that have changed, and nothing that comes with them. */
export function saveMspSettings(settings: MspSettings, before: MspSettings): void {
  const fields = Object.keys(defaultSettings) as (keyof MspSettings)[];
  const changed = fields.filter((field) => settings[field] !== before[field]);
  if (changed.length === 0) return;
  // Laid over what is stored now: another window may have changed the others.
  const change = Object.fromEntries(changed.map((field) => [field, settings[field]]));
  writeStored(storageKey, { ...loadMspSettings(), ...change });
}

/** Calls back with the user's filters when another window has changed its settings. */
export function onFiltersStoredElsewhere(show: (customFilters: MspCustomFilter[]) => void): void {
  onStoredElsewhere(storageKey, () => show(loadMspSettings().customFilters));
}

const aFilterRow = recordOf<MspFilterRow>(
  {
    join: oneOf(['and', 'or']),
    field: aText,
    formerField: aText,
    test: oneOf(filterTests.map(([test]) => test)),
    value: aText,
    value2: aText,
  },
  ['join', 'field', 'test', 'value'],
);

const columnsByTable = withAny(
  mspTables.map(({ id }) => id),
  listOf(aText),
);

const theSettings = recordOver<MspSettings>(defaultSettings, {
  customFilters: listOf(recordOf<MspCustomFilter>({ name: aText, rows: listOf(aFilterRow) }, ['name', 'rows'])),
  extraCols: columnsByTable,
  hiddenCols: columnsByTable,
  format: recordOver<MspFormatOptions>(defaultFormat, {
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
    colors: withAny(Object.keys(defaultBarColors) as (keyof typeof defaultBarColors)[], aColor),
    fontSize: oneOf(fontSizes),
  }),
  autoCalc: aFlag,
  pxPerDay: aNumberFrom(zoomSteps[0], zoomSteps.at(-1)!),
  showTimeline: aFlag,
  sheetWidth: aNumberFrom(160, 10_000),
});

/** A record with any of some names, whose values all have one shape. */
function withAny<Name extends string, Value>(
  names: readonly Name[],
  shape: Shape<Value>,
): Shape<Partial<Record<Name, Value>>> {
  return recordOf(Object.fromEntries(names.map((name) => [name, shape])) as Shapes<Record<Name, Value>>, []);
}
