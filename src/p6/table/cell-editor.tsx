/*
 * Connects the input field of a cell with the command that stores what was typed. When the field
 * ends, the text is stored first, then the editor closes, and only after that do the focus and
 * perhaps the editor move on.
 */
import { flushSync } from 'react-dom';
import { typeIntoCell } from '../../commands/activities/cells';
import type { ColumnDef } from '../../core/fields/column';
import { inputText, kindOfInput } from '../../core/fields/typed-cell';
import type { Activity } from '../../core/schedule/activity';
import { type CellEnd, CellField } from '../../ui/controls/cell-field';
import { editNeighbour, stopEditing } from './cell-editing';
import type { RowLook } from './row-view';

interface CellEditorProps {
  activity: Activity;
  column: ColumnDef;
  /** Of its row. */
  place: number;
  look: RowLook;
}

/** The field in which a cell of an activity is typed. */
export function CellEditor({ activity, column, place, look: { context, backToTable } }: CellEditorProps) {
  const onEnd = ({ typed, key, shiftKey, isForCommand }: CellEnd) => {
    let isClosed = true;
    const close = () => {
      // Null means that there is nothing to store and counts as taken. A refused text keeps the
      // editor open only if the edit ends for a command; otherwise it is dropped.
      const isTaken = typed === null || typeIntoCell(activity, column, typed, context);
      isClosed = isTaken || !isForCommand;
      if (isClosed) stopEditing();
    };
    if (!key) {
      close();
      return isClosed;
    }
    // Drawn at once, since the row may now be sorted elsewhere, and the view follows it.
    flushSync(close);
    backToTable();
    // This must follow `close`, whose `stopEditing` would otherwise end the edit that has just
    // been opened in the next cell.
    if (key === 'Tab') editNeighbour(activity.id, column.id, shiftKey ? -1 : 1);
    return true;
  };
  return (
    <CellField
      label={`${column.label} of ${activity.code}`}
      text={inputText(column, activity, context)}
      inputMode={kindOfInput(column) === 'number' ? 'decimal' : undefined}
      options={column.type === 'enum' ? optionsOf(column) : undefined}
      place={place}
      onEnd={onEnd}
      backToTable={backToTable}
    />
  );
}

/**
 * An option without text is shown as "(none)" but keeps its own value.
 */
function optionsOf({ options = [] }: ColumnDef) {
  return options.map((option) => (
    <option key={option} value={option}>
      {option || '(none)'}
    </option>
  ));
}
