import {
  type FocusEvent,
  type KeyboardEvent,
  type SyntheticEvent,
  useEffect,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { flushSync } from 'react-dom';
import { editCell } from '../../commands/activities/cells';
import { setStatusText } from '../../commands/commit-schedule';
import type { CellValue, ColumnDef } from '../../core/fields/column';
import { inputText, inputTypeOf, typedCellValue } from '../../core/fields/typed-cell';
import type { Activity } from '../../core/schedule/activity';
import { editNeighbour, stopEditing } from './cell-editing';
import type { RowLook } from './row-view';

type Control = HTMLInputElement & HTMLSelectElement;

interface CellEditorProps {
  activity: Activity;
  column: ColumnDef;
  /** Of its row. */
  place: number;
  look: RowLook;
}

/**
 * The field in which a cell is typed. It is open until the first of Enter, Tab, Escape or leaving it; what comes after
 * that, such as the blur of its own closing, is not heard.
 */
export function CellEditor({ activity, column, place, look }: CellEditorProps) {
  const control = useRef<Control>(null);
  const value = column.get(activity, look.context);
  const [initial] = useState(() => inputText(column, value));
  /** What the control made of the first text, which may have lost its line breaks; null once it is closed. */
  const untouched = useRef<string>(null);

  useLayoutEffect(() => {
    const field = control.current!;
    untouched.current = field.value;
    field.focus({ preventScroll: true });
    if (field instanceof HTMLInputElement) field.select();
  }, []);
  // biome-ignore lint/correctness/useExhaustiveDependencies: again when a scheduling run sorts the row elsewhere
  useLayoutEffect(() => void control.current!.scrollIntoView({ block: 'nearest', inline: 'nearest' }), [place]);
  // Menu titles and headers take no focus when pressed. The edit must end all the same, before a menu is made.
  const { backToTable } = look;
  useEffect(() => {
    const onPress = ({ defaultPrevented }: MouseEvent) => defaultPrevented && backToTable();
    window.addEventListener('mousedown', onPress);
    return () => window.removeEventListener('mousedown', onPress);
  }, [backToTable]);

  const close = (isCommitted: boolean) => {
    const field = control.current;
    const before = untouched.current;
    if (!field || before === null) return;
    untouched.current = null;
    stopEditing();
    if (isCommitted && (field.value !== before || field.validity.badInput)) write(field, activity, column, value);
  };
  const onKeyDown = (event: KeyboardEvent) => {
    const { key, shiftKey, nativeEvent } = event;
    event.stopPropagation();
    if (nativeEvent.isComposing || !['Enter', 'Tab', 'Escape'].includes(key)) return;
    event.preventDefault();
    // Drawn at once, since the row may now be sorted elsewhere, and the view follows it.
    flushSync(() => close(key !== 'Escape'));
    backToTable();
    if (key === 'Tab') editNeighbour(activity.id, column.id, shiftKey ? -1 : 1);
  };
  const onBlur = ({ target, relatedTarget }: FocusEvent) => {
    // The planner has only turned to another window, perhaps to look the value up.
    if (target === document.activeElement || untouched.current === null) return;
    close(true);
    if (!relatedTarget) backToTable();
  };

  const shared = {
    ref: control,
    className: 'cell-edit',
    'aria-label': `${column.label} of ${activity.code}`,
    defaultValue: initial,
    onKeyDown,
    onBlur,
    onMouseDown: keepFromRow,
    onClick: keepFromRow,
    onContextMenu: keepFromRow,
  };
  if (column.type !== 'enum') {
    return <input {...shared} type={inputTypeOf(column)} step={column.type === 'duration' ? 0.5 : undefined} />;
  }
  return (
    <select {...shared}>
      {column.options?.map((option) => (
        <option key={option} value={option}>
          {option || '(none)'}
        </option>
      ))}
    </select>
  );
}

function write({ value: text, validity }: Control, activity: Activity, column: ColumnDef, old: CellValue): void {
  const typed = typedCellValue(column, old, { text, isBadInput: validity.badInput });
  if (typed !== undefined) editCell(activity.id, column.id, typed);
  else setStatusText(`${column.label} of ${activity.code} is unchanged: that is not a valid ${inputTypeOf(column)}.`);
}

function keepFromRow(event: SyntheticEvent): void {
  event.stopPropagation();
}
