import { focusPlace } from '../../commands/activities/bands';
import { p6LayoutStore } from '../../state/p6-layout-store';
import type { Point } from '../../ui/menus/menu-list';
import type { SyncedPanes } from '../../ui/rows/synced-panes';
import { activityTableHeaderHeight } from './row-view';

/** What of the table is in view. */
export interface TableViewport {
  /**
   * Scrolls the focus row, or the closed band that hides it, to a third of the way down, unless it is in view with some
   * rows to spare beneath it. Nothing happens when the activity is filtered out.
   */
  showFocusRow: (spareRows?: number) => void;
  /** Scrolls sideways as little as shows the column at a place. */
  showColumn: (place: number) => void;
  rowsPerPage: () => number;
  /** In the window. */
  belowFocusRow: () => Point;
}

export function tableViewport({ left, right, scrollTo }: SyncedPanes): TableViewport {
  const rowHeight = () => p6LayoutStore.getState().layout.rowHeight;
  const shownPane = () => left.current ?? right.current;
  const rowsHeight = () => (shownPane()?.clientHeight ?? 0) - activityTableHeaderHeight;
  const focusRowTop = () => {
    const place = focusPlace();
    return place === undefined ? undefined : place * rowHeight();
  };
  return {
    showFocusRow: (spareRows = 0) => {
      const pane = shownPane();
      const top = focusRowTop();
      if (!pane || top === undefined) return;
      const isInView = top >= pane.scrollTop && top + (1 + spareRows) * rowHeight() <= pane.scrollTop + rowsHeight();
      if (!isInView) scrollTo(Math.max(0, top - pane.clientHeight / 3));
    },
    showColumn: (place) => {
      const pane = left.current;
      const header = pane?.querySelectorAll<HTMLElement>('.p6t-th')[place];
      if (!pane || !header) return;
      const least = header.offsetLeft + header.offsetWidth - pane.clientWidth;
      pane.scrollLeft = Math.min(Math.max(pane.scrollLeft, least), header.offsetLeft);
    },
    rowsPerPage: () => Math.max(1, Math.floor(rowsHeight() / rowHeight()) - 1),
    belowFocusRow: () => {
      const pane = shownPane();
      if (!pane) return { x: 0, y: 0 };
      const { x, y } = pane.getBoundingClientRect();
      const top = (focusRowTop() ?? pane.scrollTop) - pane.scrollTop;
      return { x: x + activityTableHeaderHeight, y: y + activityTableHeaderHeight + top + rowHeight() };
    },
  };
}
