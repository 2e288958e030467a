import { flushSync } from 'react-dom';
import { addTypedResource, editResourceCell } from '../../commands/tasks/resources';
import type { Resource } from '../../core/schedule/resources';
import type { Schedule } from '../../core/schedule/schedule';
import type { ResourceColumn } from '../../core/tasks/resources/resource-columns';
import { isLeveledByMaxUnits } from '../../core/tasks/resources/resource-texts';
import { type CellEnd, CellField } from '../../ui/controls/cell-field';
import type { CellEdit } from '../sheet/cell-cursor';
import { resourceCellStore, resourceCursor } from './resource-cursor';

interface ResourceCellEditorProps {
  /** Absent for a blank row, where the name of a new one is typed. */
  resource: Resource | undefined;
  column: ResourceColumn;
  position: number;
  schedule: Schedule;
  editing: CellEdit;
  backToSheet: () => void;
}

/** The field in which a cell of a resource is typed. A text that is refused goes with it, unless a command waits for it. */
export function ResourceCellEditor(props: ResourceCellEditorProps) {
  const { resource, column, position, schedule, editing, backToSheet } = props;
  const text = resource ? column.text(resource, schedule).replace(/\/hr$/, '') : '';
  // Some are levelled only once the limit that they show has been typed.
  const isOnlyShown = column.key === 'max' && text !== '' && resource && !isLeveledByMaxUnits(resource);
  const onEnd = ({ typed, key, shiftKey, isForCommand }: CellEnd): boolean => {
    let isAdded = false;
    let isClosed = true;
    const close = () => {
      const isChanged = typed !== null && (typed !== text || isOnlyShown);
      if (isChanged && resource) isClosed = editResourceCell(resource.id, column, typed) || !isForCommand;
      else if (isChanged) isAdded = addTypedResource(typed);
      if (isClosed) resourceCellStore.setState({ editing: null });
    };
    if (!key) {
      close();
      if (isAdded && isForCommand) resourceCursor.activate(resourceCursor.selectedPosition()!);
      const { active } = resourceCellStore.getState();
      if (isClosed && isForCommand) resourceCellStore.setState({ active: { ...active!, isTaken: true } });
      return isClosed;
    }
    // Drawn at once, since the sheet may now be longer, and the view follows the next cell.
    flushSync(close);
    backToSheet();
    const step = shiftKey ? -1 : 1;
    if (key === 'Tab') {
      if (isAdded) resourceCursor.activate(resourceCursor.selectedPosition()!);
      resourceCursor.moveSideways(step);
    } else if (key === 'Enter' && (!isAdded || shiftKey)) resourceCursor.moveToRow(position + step);
    // After a new name, the next one is typed in the blank row that has come below it.
    return true;
  };
  return (
    <CellField
      label={`${column.label} of ${resource?.name ?? 'a new resource'}`}
      text={text}
      begun={editing.begun}
      caret={editing.caret}
      options={column.options?.map((option) => <option key={option}>{option}</option>)}
      hasRowArrows
      choosesAtOnce
      place={position}
      onEnd={onEnd}
      backToTable={backToSheet}
    />
  );
}
