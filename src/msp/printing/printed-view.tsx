import type { Schedule } from '../../core/schedule/schedule';
import type { MspColumn } from '../../core/tasks/sheet/records';
import type { PageSetup } from '../../panes/printing/page-setup';
import { mostPrintedRows, noteOfCut, type PrintedPages } from '../../panes/printing/print-pages';
import { roomOnSheet } from '../../panes/printing/sheet';
import { planSheets, type SheetPlan, withRoomForTexts } from '../../panes/printing/sheet-plan';
import { mspUiStore } from '../../state/msp-ui-store';
import { sheetColumns, sheetContext, sheetRows } from '../../state/task-sheet';
import { drawnColumns, sheetStore } from '../sheet/sheet-store';
import { type SheetView, sheetHeaderHeight, sheetRowHeight } from '../sheet/sheet-view';
import { wholeTextWidth } from '../sheet/text-widths';
import { legendHeight } from './legend';
import { PrintedSheets } from './printed-sheets';

type PrintedColumn = MspColumn & { id: string };

/** A view with the task sheet, divided among pages. It stays as it was when it was to be printed. */
export interface PrintedView {
  setup: PageSetup;
  view: SheetView;
  plan: SheetPlan<PrintedColumn>;
  isTracking: boolean;
}

/** Paper answers no mouse. */
const noActions = { press: () => {}, showMenu: () => {} };

/** The task sheet as pages of whole rows, with their bars beside them if the view has a chart. */
export function sheetPages(_schedule: Schedule, setup: PageSetup): PrintedPages {
  const { view: viewId } = mspUiStore.getState();
  const hasChart = viewId !== 'task-sheet';
  const all = sheetRows();
  const rows = all.slice(0, mostPrintedRows);
  const context = sheetContext()!;
  const { width, height } = roomOnSheet(setup);
  const room = { width, height: hasChart ? height - legendHeight : height };
  const view: SheetView = { context, rows, count: rows.length, first: 0, end: rows.length, actions: noActions };
  const columns = withRoomForTexts(shownColumns(hasChart), wholeTextWidth(view), { room, hasChart });
  const plan = planSheets(room, {
    rows,
    isHeading: ({ kind }) => kind !== 'task',
    rowHeight: sheetRowHeight,
    headHeight: sheetHeaderHeight,
    columns,
    hasChart,
  });
  const printed: PrintedView = { setup, view, plan, isTracking: viewId === 'tracking' };
  return {
    count: plan.pages.length,
    draw: (count) => <PrintedSheets printed={printed} count={count} />,
    note: noteOfCut(all.length - rows.length),
  };
}

/** Beside the chart, only the columns that the planner has left in sight. The names are always among them. */
function shownColumns(hasChart: boolean): PrintedColumn[] {
  const { widths } = sheetStore.getState();
  const { fontSize } = mspUiStore.getState().format;
  const columns = drawnColumns(sheetColumns(), { widths, fontSize }).map((column) => ({ ...column, id: column.key }));
  if (!hasChart) return columns;
  const room = document.querySelector('.msp-sheet-pane')?.clientWidth ?? mspUiStore.getState().sheetWidth;
  const names = columns.findIndex(({ key }) => key === 'name');
  let width = 0;
  return columns.filter((column, place) => {
    width += column.width;
    return width <= room || place <= names;
  });
}
