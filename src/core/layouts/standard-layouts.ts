/*
 * Defines the built-in layouts and the ones that display windows start with. `classicLayout` is
 * the base: the others spread it and replace only what differs, so a change to it carries over
 * wherever a field isn't replaced. The spread is shallow, so layouts share nested lists and
 * objects such as `sort`, and these must not be changed in place.
 */
import type { LayoutColumn, P6Layout } from './layout';

/**
 * Gives columns with an id only; title and width stay absent.
 */
const columns = (...ids: string[]): LayoutColumn[] => ids.map((id) => ({ id }));

/**
 * Also the source of fallback values when stored layouts are read, so a changed value here alters
 * what incomplete ones are filled with.
 */
export const classicLayout: P6Layout = {
  name: 'Classic Schedule Layout',
  columns: columns('code', 'name', 'od', 'rd', 'pct', 'start', 'finish', 'tf'),
  groupBy: 'wbs',
  groupTotals: true,
  sort: [{ field: 'start' }],
  filters: [],
  filterMatch: 'any',
  filterMode: 'replace',
  bars: {
    actual: true,
    remaining: true,
    critical: true,
    baseline: false,
    float: false,
    relationships: false,
    rightLabel: '',
    insideLabel: '',
    dataDateLine: true,
    summaryBars: true,
  },
  timescale: 'auto',
  zoom: 1,
  showTable: true,
  showGantt: true,
  lower: 'details',
  lowerTab: 'general',
  lowerHeight: 230,
  tableWidth: 800,
  network: false,
  rowHeight: 20,
};

/**
 * A constant of its own because both the list below and the 'progress' display window use it.
 */
const progressLayout: P6Layout = {
  ...classicLayout,
  name: 'Update Progress',
  columns: columns('code', 'name', 'status', 'actualStart', 'actualFinish', 'pct', 'rd', 'start', 'finish'),
  lowerTab: 'status',
};

/** The layouts that every user has. */
export const standardLayouts: readonly P6Layout[] = [
  classicLayout,
  {
    ...classicLayout,
    name: 'Baseline Comparison',
    columns: [
      ...columns('code', 'name', 'start', 'finish', 'blStart', 'blFinish'),
      { id: 'startVar', title: 'Start variance (− is late)', width: 84 },
      { id: 'finishVar', title: 'Finish variance (− is late)', width: 84 },
    ],
    bars: { ...classicLayout.bars, baseline: true },
    tableWidth: 846,
  },
  progressLayout,
  {
    ...classicLayout,
    name: 'Critical Path',
    columns: columns('code', 'name', 'rd', 'start', 'finish', 'tf', 'ff', 'preds'),
    filters: ['critical'],
    groupBy: 'none',
    sort: [{ field: 'start' }, { field: 'tf' }],
    bars: { ...classicLayout.bars, relationships: true, float: true },
  },
  {
    ...classicLayout,
    name: 'Logic Review',
    columns: columns('code', 'name', 'type', 'od', 'preds', 'succs', 'constraint', 'tf'),
    bars: { ...classicLayout.bars, relationships: true },
  },
  {
    ...classicLayout,
    name: 'Cost Loading',
    columns: columns(
      ...['code', 'name', 'resources', 'budgetUnits'],
      ...['budgetCost', 'actualCost', 'remainingCost', 'atCompletionCost'],
    ),
    showGantt: false,
    lower: 'resourceUsage',
  },
];

/** The layout that a display window of some view starts with. */
export function displayWindowLayout(view: string): P6Layout {
  // Display windows open without a lower pane.
  const layout = { ...classicLayout, lower: 'none' };
  switch (view) {
    case 'table':
      return { ...layout, showGantt: false };
    case 'gantt':
      // `bars` is replaced as a whole, so the classic settings have to be spread in again to keep
      // the actual, remaining and critical bars.
      return { ...layout, showTable: false, bars: { ...layout.bars, relationships: true, rightLabel: 'name' } };
    case 'progress':
      // Starts from `progressLayout` and not from `layout`, which is why `lower` has to be set
      // once more.
      return { ...progressLayout, showGantt: false, lower: 'none' };
    default:
      // An unknown view shows table and Gantt side by side, as both are on in the classic layout.
      return layout;
  }
}
