/*
 * Keeps the view state of the P6 layout in one store: the window in front, the row of window tabs,
 * one dialog at a time, the focused and the edited cell, and the trace depth. Most setters only
 * replace their own field, while showing or closing a window settles `window` and `tabs` together.
 * The trace depth is also kept outside the store and read back when the store is created.
 */
import { displayChoice, keepDisplayChoice } from '../platform/address';
import { createStore } from '../ui/create-store';

export type P6WindowId =
  | 'activities'
  | 'wbs'
  | 'assignments'
  | 'resources'
  | 'projects'
  | 'documents'
  | 'expenses'
  | 'thresholds'
  | 'issues'
  | 'risks'
  | 'tracking';

export type P6DialogId =
  | 'columns'
  | 'filters'
  | 'groupSort'
  | 'bars'
  | 'timescale'
  | 'layouts'
  | 'pageSetup'
  | 'scheduleRun'
  | 'scheduleOptions'
  | 'scheduleLog'
  | 'level'
  | 'documentDetail'
  | 'spelling'
  | 'claimDigger'
  | 'publishSite'
  | 'excelImport'
  | 'activityWizard'
  | 'resourceWizard'
  | 'renumber'
  | 'assignPred'
  | 'assignSucc'
  | 'assignRes'
  | 'assignRole'
  | 'assignCode'
  | 'globalChange'
  | 'updateProgress'
  | 'baselines'
  | 'checkSchedule'
  | 'projectInfo'
  | 'calendars'
  | 'activityCodes'
  | 'projectCodes'
  | 'resourceCodes'
  | 'udfs'
  | 'roles'
  | 'resourceRates'
  | 'shifts'
  | 'curves'
  | 'netBox'
  | 'budgets'
  | 'buckets'
  | 'topDown'
  | 'periods'
  | 'financialPeriods'
  | 'costAccounts'
  | 'expenseCategories'
  | 'obs'
  | 'riskMatrix'
  | 'registerDetail'
  | 'preferences'
  | 'eps'
  | 'portfolios'
  | 'capacity';

interface P6UiState {
  /** The open dialog. */
  dialog: P6DialogId | null;
  /**
   * Is among `tabs` at all times: `show` adds it there, and `closeTab` moves on to a tab that
   * remains.
   */
  window: P6WindowId;
  /** The open window tabs in opening order. */
  tabs: P6WindowId[];
  /** The column whose cell has the focus. */
  focusField: string | null;
  /** The cell that is being edited. */
  editing: { id: string; field: string } | null;
  spotlight: boolean;
  /** Levels that trace logic shows. */
  traceDepth: number;
  open: (dialog: P6DialogId | null) => void;
  show: (window: P6WindowId) => void;
  closeTab: (window: P6WindowId) => void;
  setFocusField: (field: string | null) => void;
  setEditing: (cell: P6UiState['editing']) => void;
  setSpotlight: (open: boolean) => void;
  setTraceDepth: (levels: number) => void;
}

/** Which windows and dialogs of the P6 layout are open. */
export const p6UiStore = createStore<P6UiState>((set) => ({
  dialog: null,
  window: 'activities',
  tabs: ['activities'],
  focusField: null,
  editing: null,
  spotlight: false,
  traceDepth: Number(displayChoice('levels')) || 2,
  // There is one place for a dialog, so opening a second one replaces the first, and null closes
  // it.
  open: (dialog) => set({ dialog }),
  // A window that already has a tab keeps its place in the row; a new one goes to the end.
  show: (window) => set(({ tabs }) => ({ window, tabs: tabs.includes(window) ? tabs : [...tabs, window] })),
  closeTab: (closed) =>
    set(({ window, tabs }) => {
      const others = tabs.filter((tab) => tab !== closed);
      // The row never becomes empty: closing the only tab puts 'activities' there.
      const remaining: P6WindowId[] = others.length > 0 ? others : ['activities'];
      // Closing the shown window brings up the last remaining tab, not the neighbour: with
      // activities, wbs and risks open, closing wbs shows risks. Closing another tab leaves the
      // shown window alone.
      return { tabs: remaining, window: window === closed ? remaining[remaining.length - 1] : window };
    }),
  setFocusField: (focusField) => set({ focusField }),
  setEditing: (editing) => set({ editing }),
  setSpotlight: (spotlight) => set({ spotlight }),
  setTraceDepth: (traceDepth) => {
    // Kept as text, which is why the initial value goes through `Number`; whatever comes out there
    // as NaN or 0 becomes 2.
    keepDisplayChoice('levels', `${traceDepth}`);
    set({ traceDepth });
  },
}));

export function closeP6Dialog(): void {
  p6UiStore.getState().open(null);
}
