import { flushSync } from 'react-dom';
import { taskModeNames } from '../../core/tasks/cells/shown-texts';
import type { MspColumn, MspSheetContext, MspSheetRow } from '../../core/tasks/sheet/records';
import { sheetRows } from '../../state/task-sheet';
import { type CellEnd, CellField } from '../../ui/controls/cell-field';
import type { CellEdit } from './cell-cursor';
import { editorText, takeCellText } from './sheet-editing';
import { sheetStore } from './sheet-store';
import { taskCursor } from './task-cursor';

interface CellEditorProps {
  /** Absent for a blank position, where the name of a new task is typed. */
  row: MspSheetRow | undefined;
  position: number;
  column: MspColumn;
  editing: CellEdit;
  look: { context: MspSheetContext; backToSheet: () => void };
}

/** The field in which the active cell is typed. It belongs to the row, and goes where that is sorted. */
export function CellEditor({ row, position, column, editing, look }: CellEditorProps) {
  const { context, backToSheet } = look;
  const onEnd = ({ typed, key, shiftKey, isForCommand }: CellEnd): boolean => {
    const step = shiftKey ? -1 : 1;
    // The row that the planner saw there, whatever the edit does to the order.
    const next = taskCursor.placeAt(position + step);
    let isTaken = true;
    const close = () => {
      isTaken = typed === null || takeCellText(row, column, typed, context);
      if (isTaken) sheetStore.setState({ editing: null });
    };
    // Drawn at once, since the sheet may now be longer, and the view follows the next cell.
    const isLeft = !key && !isForCommand;
    if (isLeft) close();
    else flushSync(close);
    if (!isTaken || isLeft) return isTaken;
    backToSheet();
    const isNewTask = !row && typed !== null && typed.trim() !== '';
    // The new task is selected, and may lie above others.
    if (isNewTask && key !== 'Enter') taskCursor.activate(taskCursor.selectedPosition()!);
    if (key === 'Tab') taskCursor.moveSideways(step);
    else if (key === 'Enter' && isNewTask && !shiftKey) taskCursor.moveToRow(sheetRows().length);
    else if (key === 'Enter') taskCursor.moveToRow(taskCursor.positionOf(next) ?? position + step);
    else if (isForCommand) sheetStore.setState({ active: { ...sheetStore.getState().active!, isTaken: true } });
    return true;
  };
  return (
    <CellField
      label={`${column.label} of ${row ? (row.a?.name ?? row.name) : 'a new task'}`}
      text={editorText(row, column, context)}
      begun={editing.begun}
      caret={editing.caret}
      type={column.key === 'notes' ? 'lines' : 'text'}
      options={column.key === 'mode' ? modes : undefined}
      hasRowArrows
      place={position}
      onEnd={onEnd}
      backToTable={backToSheet}
    />
  );
}

const modes = Object.values(taskModeNames).map((mode) => <option key={mode}>{mode}</option>);
