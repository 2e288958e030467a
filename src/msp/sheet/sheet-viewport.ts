import type { Point } from '../../ui/menus/menu-list';
import type { SyncedPanes } from '../../ui/rows/synced-panes';
import { positionTop, sheetHeaderHeight, sheetRowHeight } from './sheet-view';
import { taskCursor } from './task-cursor';

/** What of the sheet is in view. */
export interface SheetViewport {
  /** Brings the active cell to view: its row to the middle, unless it is there with the one below it. */
  showActiveCell: () => void;
  /** Brings the active row back above the foot, once that has risen by some pixels and covers it. */
  keepAboveFoot: (risen: number) => void;
  scrollTo: (top: number) => void;
  rowsPerPage: () => number;
  /** In the window. */
  belowActiveCell: () => Point;
}

export function sheetViewport({ left, scrollTo }: SyncedPanes): SheetViewport {
  const rowsHeight = () => left.current!.clientHeight - sheetHeaderHeight;
  return {
    showActiveCell: () => {
      const pane = left.current;
      const position = taskCursor.position();
      if (!pane || position === undefined) return;
      const top = positionTop(position);
      const isInView = top >= pane.scrollTop && positionTop(position + 2) <= pane.scrollTop + rowsHeight();
      if (!isInView) scrollTo(Math.max(0, top - pane.clientHeight / 2));
      showActiveColumn(pane);
    },
    keepAboveFoot: (risen) => {
      const pane = left.current;
      const position = taskCursor.position();
      if (!pane || position === undefined) return;
      const covered = positionTop(position + 1) - pane.scrollTop - rowsHeight();
      if (covered > 0 && covered <= risen) scrollTo(pane.scrollTop + covered);
    },
    scrollTo,
    rowsPerPage: () => Math.max(1, Math.floor(rowsHeight() / sheetRowHeight) - 1),
    belowActiveCell: () => {
      const pane = left.current!;
      const { x, y } = pane.getBoundingClientRect();
      const column = activeColumn(pane)?.offsetLeft ?? 0;
      const bottom = positionTop((taskCursor.position() ?? 0) + 1);
      return { x: x + Math.max(0, column - pane.scrollLeft), y: y + sheetHeaderHeight + bottom - pane.scrollTop };
    },
  };
}

/**
 * Scrolls sideways as little as shows the column of the active cell beside the task IDs, which stay where they are. Of the
 * column next to these no mere sliver is left: the last figure of a date would read as part of the ID.
 */
function showActiveColumn(pane: HTMLElement): void {
  const header = activeColumn(pane);
  if (!header) return;
  const { offsetLeft, offsetWidth } = header;
  const fixed = pane.querySelector<HTMLElement>('.msp-th.id');
  if (header === fixed) return;
  const besideFixed = (column: HTMLElement) => column.offsetLeft - (fixed?.offsetWidth ?? 0);
  const least = Math.max(pane.scrollLeft, offsetLeft + offsetWidth - pane.clientWidth);
  const columns = [...pane.querySelectorAll<HTMLElement>('.msp-th')].map(besideFixed);
  const whole = columns.find((left) => left >= least && left < least + sliver) ?? least;
  pane.scrollLeft = Math.min(whole, besideFixed(header));
}

/** In pixels. */
const sliver = 40;

function activeColumn(pane: HTMLElement): HTMLElement | undefined {
  return pane.querySelectorAll<HTMLElement>('.msp-th')[taskCursor.columnPlace()];
}
