import { type RefObject, useLayoutEffect, useMemo, useRef } from 'react';
import { clamp } from '../../basics/numbers';
import type { Time } from '../../basics/time';
import type { Period } from '../../core/cost/financial-periods';
import { rowsInView } from '../../ui/rows/row-window';
import { useScrollWindow } from '../../ui/rows/use-scroll-window';
import type { UsageColumns } from './usage-columns';

type Pane = RefObject<HTMLElement | null>;

/* In pixels, as the style sheet has them. */
export const rowHeight = 21;
export const headHeight = 40;
export const leastNameWidth = 210;
export const workAndDetailsWidth = 150;
export const leftWidth = leastNameWidth + workAndDetailsWidth;

/** What of a usage view is drawn. */
export interface UsageWindow {
  /** The first row and the one after the last. */
  first: number;
  end: number;
  /** The heights of the rows that are not drawn, in pixels. */
  above: number;
  below: number;
  /** The place of the first column. */
  firstColumn: number;
  buckets: readonly Period[];
  /** Of the names, which take what the columns leave. */
  nameWidth: number;
  rowsPerPage: number;
}

/**
 * The rows in view, and the columns, of which all are whole: half a figure at an edge would read as another one. So the
 * table is to stay in its place when the pane is scrolled sideways, and to show other columns.
 */
export function useUsageWindow(pane: Pane, rowCount: number, columns: UsageColumns): UsageWindow {
  const view = useScrollWindow(pane, { columnWidth: columns.width, rowHeight });
  const { first, end } = rowsInView(rowCount, rowHeight, view.top, view.height);
  const width = view.width - columns.width;
  const shown = clamp(Math.floor((width - leftWidth) / columns.width), 1, columns.count);
  const firstColumn = clamp(view.left / columns.width, 0, columns.count - shown);
  const buckets = useMemo(() => columns.buckets(firstColumn, firstColumn + shown), [columns, firstColumn, shown]);
  return {
    first,
    end,
    above: first * rowHeight,
    below: (rowCount - end) * rowHeight,
    firstColumn,
    buckets,
    nameWidth: Math.min(width - workAndDetailsWidth - shown * columns.width, leastNameWidth + columns.width),
    rowsPerPage: Math.max(1, Math.floor((view.height - headHeight) / rowHeight) - 2),
  };
}

/** Keeps the date of the first column when the pane gets other columns. Gives what is to be called after each scroll. */
export function useLastingDate(pane: Pane, columns: UsageColumns): () => void {
  const date = useRef<Time | null>(null);
  const takeNote = () => {
    const place = Math.floor(pane.current!.scrollLeft / columns.width);
    date.current = columns.buckets(place, place + 1)[0].start;
  };
  // biome-ignore lint/correctness/useExhaustiveDependencies: only other columns move the date
  useLayoutEffect(() => {
    if (date.current !== null) scrollToColumn(pane.current!, columns, columns.placeOf(date.current));
    takeNote();
  }, [columns]);
  return takeNote;
}

/** Has a column be the first, as far as there are enough after it. */
export function scrollToColumn(pane: HTMLElement, { width }: UsageColumns, place: number): void {
  // A browser that zooms may round down.
  pane.scrollLeft = place * width + 1;
}

/** Scrolls to a row, with some others around it, unless it is in view. */
export function revealRow(pane: HTMLElement, place: number): void {
  const { scrollTop, clientHeight } = pane;
  const rowsInPane = Math.floor((clientHeight - headHeight) / rowHeight);
  const least = (place + 1 + rowsAround - rowsInPane) * rowHeight;
  pane.scrollTop = clamp(scrollTop, least, (place - rowsAround) * rowHeight);
}

const rowsAround = 2;
