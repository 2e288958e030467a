/*
 * Draws the row of column titles and lets each be resized or open its column's menu. Widths go
 * into `sheetStore`, by dragging the grip or by double-clicking it to fit the texts. The menu
 * opens on a right click, a menu key, or a click whose `detail` is 0, which is how a button
 * reports being pressed by keyboard; a plain mouse click opens nothing.
 */
import { Info } from 'lucide-react';
import { memo, type PointerEvent } from 'react';
import type { MspColumn } from '../../core/tasks/sheet/records';
import { sheetContext, sheetRows } from '../../state/task-sheet';
import { classNames } from '../../ui/class-names';
import { useToolbarKeys } from '../../ui/controls/toolbar-keys';
import { useDrag } from '../../ui/drag';
import { isMenuKey } from '../../ui/keys';
import { below } from '../../ui/menus/menu-list';
import { AddColumnCell } from './add-column-cell';
import { columnClass } from './sheet-cells';
import { showColumnMenu } from './sheet-menus';
import { sheetStore } from './sheet-store';
import { TaskModeIcon } from './task-mode-icon';
import { wholeTextWidth } from './text-widths';

interface SheetHeadProps {
  columns: readonly MspColumn[];
  backToSheet: () => void;
}

/** The titles of the columns, which are sized here, and the list of those that can be added. */
export const SheetHead = memo(function SheetHead({ columns, backToSheet }: SheetHeadProps) {
  const { ref, onKeyDown, onFocus, onMouseDown } = useToolbarKeys<HTMLDivElement>('horizontal', backToSheet);
  const startDrag = useDrag();
  // `width` is the one at the time of the press and stays fixed during the drag, so `dx` has to be
  // the whole distance since then. A column of 100 dragged by -30 becomes 70; by -90 it would be
  // 10, which `resize` raises to 24. Cancelling writes the first width back.
  const startResize = (event: PointerEvent, { key, width }: MspColumn) => {
    const resizeTo = (wanted: number) => resize(key, wanted);
    startDrag(event, {
      cursor: 'col-resize',
      onMove: ({ dx }) => resizeTo(width + dx),
      onCancel: () => resizeTo(width),
    });
  };
  return (
    <div
      ref={ref}
      className="msp-head"
      role="row"
      aria-rowindex={1}
      onKeyDown={onKeyDown}
      onFocus={onFocus}
      onMouseDown={onMouseDown}
    >
      {columns.map((column) => (
        <button
          key={column.key}
          type="button"
          className={classNames('msp-th', columnClass(column))}
          style={{ width: column.width }}
          title={column.label}
          role="columnheader"
          aria-label={column.label}
          aria-haspopup="menu"
          onClick={(event) => event.detail === 0 && showColumnMenu(below(event.currentTarget), column)}
          onKeyDown={(event) => {
            if (!isMenuKey(event)) return;
            // Keeps the browser from opening its own menu on top of this one.
            event.preventDefault();
            showColumnMenu(below(event.currentTarget), column);
          }}
          onContextMenu={(event) => {
            event.preventDefault();
            showColumnMenu({ x: event.clientX, y: event.clientY }, column);
          }}
        >
          <Title column={column} />
          <span
            className="msp-grip"
            aria-hidden
            title="Drag to resize, double-click to fit the texts"
            onPointerDown={(event) => startResize(event, column)}
            onDoubleClick={() => resize(column.key, fittingWidth(column))}
          />
        </button>
      ))}
      <AddColumnCell backToSheet={backToSheet} />
    </div>
  );
});

/** The columns of signs are too narrow for words. */
export function Title({ column: { key, label } }: { column: MspColumn }) {
  if (key === 'mode') return <TaskModeIcon />;
  return key === 'ind' ? <Info size={14} aria-hidden /> : <span>{label}</span>;
}

/** In pixels. */
const leastWidth = 24;
const mostFittedWidth = 600;

/**
 * Sets the width of one column and keeps the others. The map is copied rather than changed, so
 * that the store gets a new value to compare with the old one.
 */
function resize(key: string, width: number): void {
  sheetStore.setState(({ widths }) => ({ widths: new Map(widths).set(key, Math.max(leastWidth, width)) }));
}

/**
 * Without any measured text the width is 0, and the column's present width is taken instead.
 * Either one is cut at 600, so a text of 700 gives 600. Needs a sheet context, thus an open sheet.
 */
function fittingWidth(column: MspColumn): number {
  const width = wholeTextWidth({ rows: sheetRows(), context: sheetContext()! })(column);
  return Math.min(width || column.width, mostFittedWidth);
}
