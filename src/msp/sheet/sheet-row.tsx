import { memo } from 'react';
import { runCommand } from '../../commands/command';
import { ownDataDate } from '../../core/schedule/own-project';
import { isHighlighted } from '../../core/tasks/sheet/filters';
import type { MspColumn, MspFilterId, MspSheetContext, MspSheetRow } from '../../core/tasks/sheet/records';
import { projectStore } from '../../state/project-store';
import { classNames } from '../../ui/class-names';
import { openTaskInformation } from '../dialogs/dialog-commands';
import type { SheetPlace } from './cell-cursor';
import { CellEditor } from './cell-editor';
import { type CellLook, cellContent, cellStyle, columnClass, rowClass } from './sheet-cells';
import { sheetStore } from './sheet-store';
import { positionTop, type SheetActions, useIsSelected } from './sheet-view';
import { taskCursor } from './task-cursor';

/** What all rows are drawn with. It stays the same while they scroll. */
export interface SheetLook extends CellLook {
  columns: readonly MspColumn[];
  /** The filter whose tasks are marked. */
  highlight: MspFilterId;
  actions: SheetActions;
  /** Gives the keys back to the sheet after an edit. */
  backToSheet: () => void;
}

interface SheetRowProps {
  /** Absent for a blank position. */
  row: MspSheetRow | undefined;
  place: SheetPlace;
  position: number;
  look: SheetLook;
}

/** The cells of a row. It reads for itself whether it is selected, active or edited, so that other rows stay as they are. */
export const SheetRow = memo(function SheetRow({ row, place, position, look }: SheetRowProps) {
  const { columns, context, actions, highlight } = look;
  const isSelected = useIsSelected(row);
  const activeColumn = sheetStore.useValue(({ active }) => (active?.place === place ? active.column : null));
  const editing = sheetStore.useValue((state) => (state.active?.place === place ? state.editing : null));
  const isMarked = row !== undefined && isHighlighted(row, highlight, ownDataDate(context.s, row.a ?? {}));
  return (
    <div
      className={classNames(
        rowClass(row),
        isSelected && 'selected',
        isMarked && 'marked',
        editing !== null && 'editing',
      )}
      style={{ top: positionTop(position) }}
      role="row"
      aria-rowindex={position + 2}
      aria-level={row && row.depth + 1}
      aria-expanded={row?.kind === 'wbs' ? !row.collapsed : undefined}
      aria-selected={isSelected}
      onContextMenu={(event) => actions.showMenu(event, position)}
    >
      {columns.map((column) => {
        const isActive = column.key === activeColumn;
        return (
          <div
            key={column.key}
            id={isActive ? activeCellId(position, column.key) : undefined}
            className={classNames(
              'msp-td',
              columnClass(column),
              isActive && 'active',
              isActive && editing !== null && 'editing',
            )}
            style={cellStyle(row, column)}
            title={column.key === 'name' ? row?.a?.name : undefined}
            role="gridcell"
            onMouseDown={(event) => actions.press(event, position, column.key)}
            onDoubleClick={() => openCell(row, column)}
          >
            {isActive && editing !== null ? (
              <CellEditor row={row} position={position} column={column} editing={editing} look={look} />
            ) : row ? (
              cellContent(row, column, look)
            ) : (
              position === 0 && column.key === 'name' && <span className="muted">{emptyNote(context)}</span>
            )}
          </div>
        );
      })}
    </div>
  );
});

/** What the first row says while there is no task in the sheet. */
function emptyNote({ s }: MspSheetContext): string {
  return s.activities.length === 0 ? 'Type the name of a task' : 'No task matches the filter or the search';
}

/** The id of the element that is the active cell: another one whenever that moves, so that screen readers follow. */
export function activeCellId(position: number, column: string): string {
  return `msp-cell-${position}-${column.replace(/\s/g, '_')}`;
}

/** A second click types where a planner types figures; on a name, it opens all there is to know of the task. */
function openCell(row: MspSheetRow | undefined, column: MspColumn): void {
  const isFigure = column.key !== 'id' && column.key !== 'name';
  if ((!row || isFigure) && taskCursor.startEditing()) return;
  if (row?.kind === 'task') void runCommand(openTaskInformation);
  else if (row?.kind === 'wbs') projectStore.getState().toggleWbs(row.id!);
}
