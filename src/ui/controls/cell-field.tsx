import {
  type ClipboardEvent,
  type FocusEvent,
  type KeyboardEvent,
  type ReactNode,
  type SyntheticEvent,
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useRef,
} from 'react';
import { useTypedText } from '../typed-texts';
import { isRefusedBlock } from './cell-clipboard';
import './cell-field.css';

/** How an edit ends: by a key, by a command that needs the text, or without either by leaving the field. */
export interface CellEnd {
  /** Null when the cell is to stay as it was. */
  typed: string | null;
  key?: 'Enter' | 'Tab' | 'Escape';
  /** A text that is refused must stay, lest the command does without it. */
  isForCommand?: true;
  shiftKey?: boolean;
}

interface CellFieldProps {
  label: string;
  /** What the cell holds, in the words in which it is typed. */
  text: string;
  /** What was typed to open the field, in place of that text. It counts as a change whatever comes of it. */
  begun?: string | undefined;
  /** Where typing goes on; absent, it replaces the text. */
  caret?: 'end' | undefined;
  type?: 'text' | 'lines';
  /** Has phones offer the keys for numbers. */
  inputMode?: 'decimal' | undefined;
  /** Makes it a list of these options. */
  options?: ReactNode;
  /** The arrows up and down take a line of text, as Enter does down and Shift+Enter up. */
  hasRowArrows?: boolean;
  /** What is chosen from the open list is taken at once. With the arrows and letters, it still takes Enter. */
  choosesAtOnce?: boolean;
  /** Of its row: the field stays in view when the row is sorted elsewhere. */
  place: number;
  /** Takes what was typed and has the field go away; false leaves it open, with all that it holds. */
  onEnd: (end: CellEnd) => boolean;
  /** Gives the keys back to the table. */
  backToTable: () => void;
}

type Control = HTMLInputElement & HTMLSelectElement & HTMLTextAreaElement;

/**
 * The field in which a cell of a table is typed, for as long as it is drawn in the row of its record. It is open until the
 * first of Enter, Tab, Escape or leaving it; what comes after that, such as the blur of its own closing, is not heard.
 */
export function CellField(props: CellFieldProps) {
  const { label, text, begun, caret, type = 'text', inputMode, options, hasRowArrows, choosesAtOnce, place } = props;
  const { onEnd, backToTable } = props;
  const isList = options !== undefined;
  const control = useRef<Control>(null);
  /** What the control made of the first text, which may have lost its line breaks; null once it is closed. */
  const untouched = useRef<string>(null);
  const isKeyDown = useRef(false);

  const begin = useEffectEvent((field: Control) => {
    untouched.current ??= field.value;
    field.focus({ preventScroll: true });
    if (isList) return chooseByLetter(field, begun);
    if (begun !== undefined) field.value = begun;
    if (begun === undefined && caret !== 'end') field.select();
    else field.setSelectionRange(field.value.length, field.value.length);
  });
  useLayoutEffect(() => begin(control.current!), []);
  // biome-ignore lint/correctness/useExhaustiveDependencies: again when a scheduling run sorts the row elsewhere
  useLayoutEffect(() => void control.current!.scrollIntoView({ block: 'nearest', inline: 'nearest' }), [place]);
  // Menu titles and headers take no focus when pressed. The edit must end all the same, before a menu is made.
  useEffect(() => {
    const onPress = ({ defaultPrevented }: MouseEvent) => defaultPrevented && backToTable();
    window.addEventListener('mousedown', onPress);
    return () => window.removeEventListener('mousedown', onPress);
  }, [backToTable]);

  const end = (by: Omit<CellEnd, 'typed'>): boolean => {
    const field = control.current;
    const before = untouched.current;
    if (!field || before === null) return false;
    untouched.current = null;
    const isChanged = (begun !== undefined && !isList) || field.value !== before;
    const typed = isChanged && by.key !== 'Escape' ? field.value : null;
    const isClosed = onEnd({ typed, ...by });
    if (isClosed) return true;
    untouched.current = before;
    field.ariaInvalid = 'true';
    return false;
  };
  const onKeyDown = (event: KeyboardEvent) => {
    const { key, shiftKey, altKey, nativeEvent } = event;
    event.stopPropagation();
    isKeyDown.current = true;
    const isRowArrow = hasRowArrows && !isList && type === 'text' && (key === 'ArrowUp' || key === 'ArrowDown');
    if (isRowArrow && !nativeEvent.isComposing) {
      event.preventDefault();
      end({ key: 'Enter', shiftKey: key === 'ArrowUp' });
      return;
    }
    if (nativeEvent.isComposing || (key !== 'Enter' && key !== 'Tab' && key !== 'Escape')) return;
    if (type === 'lines' && key === 'Enter' && (shiftKey || altKey)) return breakLine(event, control.current!);
    event.preventDefault();
    end({ key, shiftKey });
  };
  const onBlur = ({ target, relatedTarget }: FocusEvent) => {
    // The planner has only turned to another window, perhaps to look the value up.
    if (target === document.activeElement || untouched.current === null) return;
    if (end({}) && !relatedTarget) backToTable();
  };
  useTypedText(() => {
    if (untouched.current === null) return true;
    const isClosed = end({ isForCommand: true });
    if (isClosed) backToTable();
    else control.current!.focus();
    return isClosed;
  });

  const shared = {
    ref: control,
    className: 'cell-edit',
    'aria-label': label,
    defaultValue: text,
    onInput: () => control.current!.removeAttribute('aria-invalid'),
    onKeyDown,
    onBlur,
    onMouseDown: keepFromRow,
    onClick: keepFromRow,
    onDoubleClick: keepFromRow,
    onContextMenu: keepFromRow,
  };
  if (isList) {
    const choose = () => choosesAtOnce && !isKeyDown.current && end({}) && backToTable();
    return (
      <select {...shared} onChange={choose} onKeyUp={() => (isKeyDown.current = false)}>
        {options}
      </select>
    );
  }
  if (type === 'lines') return <textarea {...shared} rows={6} title="Shift+Enter begins a new line" />;
  return <input {...shared} inputMode={inputMode} onPaste={keepBlockOut} />;
}

function chooseByLetter(field: HTMLSelectElement, letter = ''): void {
  const chosen = [...field.options].find(({ text }) => letter && text.toLowerCase().startsWith(letter.toLowerCase()));
  if (chosen) field.value = chosen.value;
}

function breakLine(event: KeyboardEvent, field: Control): void {
  event.preventDefault();
  field.setRangeText('\n', field.selectionStart, field.selectionEnd, 'end');
}

function keepBlockOut(event: ClipboardEvent): void {
  if (isRefusedBlock(event.clipboardData.getData('text/plain'))) event.preventDefault();
}

function keepFromRow(event: SyntheticEvent): void {
  event.stopPropagation();
}
