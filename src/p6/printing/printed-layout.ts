/*
 * Works out, without drawing anything, how the activity table and its chart fall into pages. The
 * stores are read once through getState, so a later change to them calls for a new run. The order
 * of steps matters: the legend is measured first, its height comes off the sheet, and the room
 * that is left decides the column widths and then the pages. The result carries the row view, the
 * plan and the legend sizes together, so that drawing needs no second measurement.
 */
import { columnsById } from '../../core/fields/columns';
import type { ShownColumn } from '../../core/layouts/layout-columns';
import { baselineWord } from '../../core/schedule/assigned-baseline';
import type { Schedule } from '../../core/schedule/schedule';
import type { PageSetup } from '../../panes/printing/page-setup';
import { mostPrintedRows } from '../../panes/printing/print-pages';
import { roomOnSheet } from '../../panes/printing/sheet';
import { planSheets, type SheetPlan, withRoomForTexts } from '../../panes/printing/sheet-plan';
import { configStore } from '../../state/config-store';
import { p6LayoutStore } from '../../state/p6-layout-store';
import { prefsStore } from '../../state/prefs-store';
import { projectStore } from '../../state/project-store';
import { tableRows } from '../../state/table-rows';
import { drawnBars } from '../gantt/chart-look';
import { legendEntries } from '../gantt/chart-marks';
import { neededWidths } from '../table/needed-widths';
import { activityTableHeaderHeight as headHeight, type RowView } from '../table/row-view';
import { drawnBandStyles, drawnColumns, tableScale } from '../table/table-look';

/** The layout of the Activities window, divided among pages. It stays as it was when it was to be printed. */
export interface PrintedLayout {
  setup: PageSetup;
  /**
   * Keeps the whole list of table rows, even those past the cut; `end` is where printing stops.
   */
  view: RowView;
  plan: SheetPlan<ShownColumn>;
  legend: LegendPlan;
  /** How many rows are not printed, because they are too many. */
  leftOut: number;
}

/** Entries of one width, in as many lines as they need. The height is 0 without a legend. */
interface LegendPlan {
  /**
   * In pixels, like the height, and never more than 300.
   */
  entryWidth: number;
  height: number;
}

/** Paper answers no mouse. */
const noActions = { select: () => {}, showMenu: () => {} };

export function layoutToPrint(schedule: Schedule, setup: PageSetup): PrintedLayout {
  const { layout } = p6LayoutStore.getState();
  const { showTable, showGantt: hasChart, rowHeight } = layout;
  const table = tableRows();
  const rows = table.rows.slice(0, mostPrintedRows);
  const prefs = prefsStore.getState();
  const bandStyles = drawnBandStyles(layout, prefs.p6Look);
  const scale = tableScale(configStore.getState().config);
  const { width, height } = roomOnSheet(setup);
  // The word for the baseline goes in before the legend is measured, because the longest name sets
  // the width of every entry.
  const bars = { ...drawnBars(layout.bars, projectStore.getState().ganttTracking), plan: baselineWord(schedule) };
  // Without a chart, or with the legend switched off, the list is empty and the height is 0, so
  // the rows get the full sheet.
  const legend = planLegend(hasChart && setup.showLegend ? legendEntries(bars).map(([, name]) => name) : [], width);
  const room = { width, height: height - legend.height };
  const neededWidth = neededWidths(schedule);
  const look = { scale, neededWidth, room: 0 };
  const shown = showTable ? drawnColumns(layout.columns, columnsById(schedule), look) : [];
  // Names and lists take what the page leaves them.
  const columns = withRoomForTexts(shown, neededWidth, { room, hasChart });
  return {
    setup,
    view: { ...table, schedule, rowHeight, first: 0, end: rows.length, bandStyles, actions: noActions },
    plan: planSheets(room, {
      rows,
      isHeading: ({ kind }) => kind === 'band',
      rowHeight,
      headHeight,
      columns,
      hasChart,
    }),
    legend,
    leftOut: table.rows.length - rows.length,
  };
}

/**
 * For example, 7 names of up to 20 characters give entries of 30 + 6 * 20 = 150. A width of 700
 * holds 4 of them in a line, so 2 lines are needed and the height is 8 + 16 * 2 = 40.
 */
function planLegend(names: readonly string[], width: number): LegendPlan {
  const longest = names.reduce((length, name) => Math.max(length, name.length), 0);
  const entryWidth = Math.min(300, 30 + 6 * longest);
  const lines = Math.ceil(names.length / Math.floor(width / entryWidth));
  // With no names `lines` is 0 and `&&` returns that 0, so the fixed 8 is not added for an empty
  // legend.
  return { entryWidth, height: lines && 8 + 16 * lines };
}
