import type { Time } from '../basics/time';
import { type Settings, sameJson, withSettings } from '../basics/unchanged';
import type { MspFilterId, MspGroupId, MspSort, MspTableId } from '../core/tasks/sheet/records';
import { createStore } from '../ui/create-store';
import {
  loadMspSettings,
  type MspFormatOptions,
  type MspSettings,
  onFiltersStoredElsewhere,
  saveMspSettings,
  zoomSteps,
} from './msp-settings';
import type { MspViewId } from './msp-views';
import { projectStore } from './project-store';

export type MspDialogKey =
  | 'taskInfo'
  | 'projectInfo'
  | 'statistics'
  | 'workingTime'
  | 'setBaseline'
  | 'clearBaseline'
  | 'assignResources'
  | 'resourceInfo'
  | 'options'
  | 'updateProject'
  | 'moveProject'
  | 'levelOptions'
  | 'timescale'
  | 'sort'
  | 'filter'
  | 'recurring'
  | 'customFields'
  | 'filterEdit'
  | 'barStyles';

/** The settings that stay, and how the layout is arranged until the window is closed. */
export interface MspUiState extends MspSettings {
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
  /** What the dialog opens on: a tab, or the name of a custom filter. */
  dialogTab?: string | undefined;
  /** The selected summary tasks; the selected tasks are the project's. */
  selWbs: ReadonlySet<string>;
  /** The selected resource of the resource sheet. */
  selRes: string | null;
  /** The form of the selected task stands below the view. */
  details: boolean;
  /** The next click on a bar splits it. */
  splitMode: boolean;
  set: (change: Partial<MspUiState>) => void;
  /** Undefined removes an option, so that its default holds again. */
  setFormat: (change: Settings<MspFormatOptions>) => void;
  open: (dialog: MspDialogKey, tab?: string) => void;
}

/** What the user has arranged in the Microsoft Project layout. Nothing of it belongs to a project. */
export const mspUiStore = createStore<MspUiState>((set, get) => ({
  ...loadMspSettings(),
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
  selRes: null,
  details: false,
  splitMode: false,
  set,
  setFormat: (change) => set({ format: withSettings(get().format, change) }),
  open: (dialog, dialogTab) => {
    // Kept until there is a project, it would appear when nobody asks for it.
    if (needsNoProject(dialog) || projectStore.getState().schedule) set({ dialog, dialogTab });
  },
}));

mspUiStore.subscribe(saveMspSettings);

// The rest is how each window is arranged. Most changes are of that kind, and leave the filters as they are.
onFiltersStoredElsewhere((customFilters) => {
  const { customFilters: before, customFilter } = mspUiStore.getState();
  if (sameJson(customFilters, before)) return;
  // One that was deleted there filters nothing here, and must not be said to.
  const isLeft = customFilters.some(({ name }) => name === customFilter);
  mspUiStore.setState({ customFilters, customFilter: isLeft ? customFilter : null });
});

// Whoever selects tasks anew means them alone: what is deleted or moved next must not take a forgotten summary along.
projectStore.subscribe(({ selectedActivities }, before) => {
  if (selectedActivities !== before.selectedActivities && mspUiStore.getState().selWbs.size > 0) {
    mspUiStore.setState({ selWbs: new Set() });
  }
});

/** Only the options of the layout itself can be set without a project. */
export function needsNoProject(dialog: MspDialogKey): boolean {
  return dialog === 'options';
}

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
