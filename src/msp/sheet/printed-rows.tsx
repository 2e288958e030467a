import type { ReactNode } from 'react';
import { PageRows } from '../../panes/printing/sheet';
import { classNames } from '../../ui/class-names';
import { positionTop, sheetRowHeight } from './sheet-view';

interface PrintedRowsProps {
  className?: string;
  width: number;
  head: ReactNode;
  /** The first row of the page, and the one after the last. */
  first: number;
  end: number;
  drawRow: (position: number) => ReactNode;
}

/** A sheet on paper, where nothing is selected or typed: the rows of a page below the titles of their columns. */
export function PrintedRows({ className, width, head, first, end, drawRow }: PrintedRowsProps) {
  return (
    <div className={classNames('msp-sheet-pane', className)} style={{ width }}>
      {head}
      <PageRows first={first} end={end} rowHeight={sheetRowHeight}>
        <div className="msp-sheet-body" style={{ height: positionTop(end) }}>
          {Array.from({ length: end - first }, (_, index) => drawRow(first + index))}
        </div>
      </PageRows>
    </div>
  );
}
