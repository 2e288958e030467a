import { type KeyboardEvent, type MouseEvent, type RefObject, type UIEvent, useMemo } from 'react';
import { totalWidth } from '../../core/layouts/layout-columns';
import type { MspColumn } from '../../core/tasks/sheet/records';
import { mspUiStore } from '../../state/msp-ui-store';
import { classNames } from '../../ui/class-names';
import { drawnPlaces } from '../../ui/rows/row-window';
import { useRowDrag } from './row-drag';
import { showCutCell } from './sheet-cells';
import { SheetHead } from './sheet-head';
import { type SheetLook, SheetRow } from './sheet-row';
import { sheetStore } from './sheet-store';
import { positionTop, type SheetView } from './sheet-view';
import { taskCursor } from './task-cursor';

interface SheetPaneProps {
  view: SheetView;
  columns: readonly MspColumn[];
  pane: RefObject<HTMLDivElement | null>;
  /** Beside the chart; none when the sheet stands alone. */
  width: number | undefined;
  onScroll: (event: UIEvent<HTMLElement>) => void;
  onKeyDown: (event: KeyboardEvent<HTMLElement>) => void;
  backToSheet: () => void;
}

/** The cells of the rows in view, under the titles of their columns. It has the keys for all of them. */
export function SheetPane({ view, columns, pane, width, onScroll, onKeyDown, backToSheet }: SheetPaneProps) {
  const { context, rows, count, first, end, actions } = view;
  const hasOutlineNumbers = mspUiStore.useValue(({ format }) => format.outlineNumber);
  const highlight = mspUiStore.useValue((state) => state.highlight);
  const look = useMemo(
    (): SheetLook => ({ columns, context, highlight, hasOutlineNumbers, actions, backToSheet }),
    [columns, context, highlight, hasOutlineNumbers, actions, backToSheet],
  );
  const pinned = sheetStore.useValue(() => taskCursor.positionOutside(first, end));
  return (
    <div
      ref={pane}
      className={classNames('msp-sheet-pane', width !== undefined && 'with-chart')}
      style={{ width }}
      role="treegrid"
      aria-label="Task sheet"
      aria-multiselectable
      aria-rowcount={count + 1}
      tabIndex={0}
      onScroll={onScroll}
      onKeyDown={onKeyDown}
      onFocus={({ target, currentTarget: sheet }) => {
        if (target === sheet && sheetStore.getState().editing) sheet.querySelector<HTMLElement>('.cell-edit')?.focus();
        else if (target === sheet) taskCursor.activateFirst();
        // The buttons of summary tasks are pressed, but leave the keys to the sheet.
        else if (target.matches('.msp-toggle')) backToSheet();
      }}
    >
      <SheetHead columns={columns} backToSheet={backToSheet} />
      <div
        className="msp-sheet-body"
        style={{ width: totalWidth(columns) + addColumnWidth, height: positionTop(count) }}
        role="none"
        onPointerDown={useRowDrag(pane)}
        onPointerOver={showCutCell}
        onClickCapture={restWhileRefused}
        onDoubleClickCapture={restWhileRefused}
      >
        {drawnPlaces(first, end, pinned).map((position) => {
          const row = rows.at(position);
          const place = row?.key ?? position - rows.length;
          return <SheetRow key={`${typeof place} ${place}`} row={row} place={place} position={position} look={look} />;
        })}
        <DropLine />
      </div>
    </div>
  );
}

/** Where dragged rows would go. */
function DropLine() {
  const place = sheetStore.useValue(({ dropAt }) => dropAt);
  return place !== null && <div className="msp-drop-line" style={{ top: positionTop(place) }} />;
}

/** Whoever clicks elsewhere has ended the edit, unless its text could not be taken: it has to be mended first. */
function restWhileRefused(event: MouseEvent): void {
  const isInEditor = (event.target as Element).matches('.cell-edit, .cell-edit *');
  if (sheetStore.getState().editing && !isInEditor) event.stopPropagation();
}

/** In pixels. */
const addColumnWidth = 120;
