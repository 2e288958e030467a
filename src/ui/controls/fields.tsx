import {
  type ComponentProps,
  type ReactNode,
  useContext,
  useEffect,
  useEffectEvent,
  useId,
  useRef,
  useState,
} from 'react';
import { flushSync } from 'react-dom';
import {
  datesNeed,
  formatDay,
  formatDayAndTime,
  formatGiven,
  givenTime,
  timeWritten,
  typedDateIn,
} from '../../basics/dates';
import { plainNumber } from '../../basics/numbers';
import { type Time, timeOfDay, utcDayStart } from '../../basics/time';
import { classNames } from '../class-names';
import { useTypedText } from '../typed-texts';
import { OnPaper } from '../use-printing';
import { openCalendar } from './calendar-picker';
import { figureTyping } from './typed-figure';

interface FieldProps {
  label: string;
  className?: string;
  children: ReactNode;
}

/** A caption with its control. */
export function Field({ label, className, children }: FieldProps) {
  return (
    // biome-ignore lint/a11y/noLabelWithoutControl: the control is among the children
    <label className={classNames('field', className)}>
      <span>{label}</span>
      {children}
    </label>
  );
}

/** A caption over controls that name themselves. A label around several buttons would press the first of them. */
export function Captioned({ label, className, children }: FieldProps) {
  return (
    <div className={classNames('field', className)}>
      <span aria-hidden>{label}</span>
      {children}
    </div>
  );
}

interface NumberInputProps {
  value: number | null;
  onChange: (value: number) => void;
  min?: number;
  max?: number;
  step?: number | 'any';
  disabled?: boolean;
  placeholder?: string | undefined;
  title?: string;
  onFocus?: () => void;
  /** Called when the field is emptied, where that means none instead of 0. */
  onClear?: () => void;
  /** Called when the field is left with another number: while it is typed, a 0 may become 0.5. */
  onTyped?: () => void;
}

/**
 * A number that is taken as it is typed. An emptied field is 0; what is no number yet, such as "-", changes nothing.
 */
export function NumberInput({ value, onChange, onClear, onTyped, title, ...attributes }: NumberInputProps) {
  const [draft, setDraft] = useDraft(value);
  const [typing] = useState(figureTyping);
  if (useContext(OnPaper)) return value?.toLocaleString('en-US') ?? attributes.placeholder;
  return (
    <input
      type="number"
      title={title}
      aria-label={title}
      {...attributes}
      value={draft ?? value ?? ''}
      onBeforeInput={({ nativeEvent }) => typing.beforeInput(nativeEvent as InputEvent)}
      // Between "-" and nothing the value stays empty, so React reports no change; only `input` tells of it.
      onInput={({ currentTarget: field }) => {
        typing.input(field);
        setDraft(field.value);
        const number = field.validity.badInput ? null : plainNumber(field.value);
        if (number === null) return;
        if (field.value === '' && onClear) onClear();
        else onChange(number);
      }}
      onChange={({ target }) => setDraft(target.value)}
      onBlur={({ target }) => {
        typing.end();
        if (draft) onTyped?.();
        setDraft(null);
        // React takes "1." for 1, and a lone "-" for nothing, and would leave them standing.
        target.value = String(value ?? '');
      }}
      // Scrolling the page past a field must not turn its number.
      onWheel={({ currentTarget }) => currentTarget.blur()}
    />
  );
}

interface DateInputProps
  extends Pick<
    ComponentProps<'input'>,
    | 'ref'
    | 'className'
    | 'tabIndex'
    | 'disabled'
    | 'readOnly'
    | 'placeholder'
    | 'aria-invalid'
    | 'onFocus'
    | 'onKeyDown'
    | 'onBlur'
  > {
  /** Any time of the day. */
  value: Time | null;
  /**
   * Gives the start of the day, or with `onDay` the time; null for an emptied field. A sentence in return refuses it. When
   * the planner gives up a refused date, the value is given again.
   */
  onChange: (time: Time | null) => unknown;
  /** Absent where a label stands around the field. */
  title?: string | undefined;
  /** Has the field show and take hours, and tells what time is meant where only a day is given. */
  onDay?: (day: Time) => Time;
  /** Has a field of days take an hour as well, and show it once it is typed. `dateAt` tells the two apart. */
  takesHour?: boolean;
  /** For a field that changes the project at once: a date is taken on Enter or when the field is left, as an hour may follow. */
  isTakenLate?: boolean;
  /** Called on Enter, on Escape and after a choice in the calendar, unless what was typed cannot be taken. */
  onDone?: () => void;
  /** The last day that is taken. */
  last?: Time;
}

/**
 * A date in the form that all screens share, taken when it is whole, or else when it is left. What cannot be read or is
 * refused changes nothing: it stays in the field, marked, with the sentence that says why.
 */
export function DateInput(props: DateInputProps) {
  const {
    value,
    onChange,
    title,
    onDay,
    takesHour,
    isTakenLate = false,
    onDone,
    last = lastDay,
    ...attributes
  } = props;
  const { className, onKeyDown, onBlur, ...input } = attributes;
  const name = title ?? 'The date';
  const hasTime = onDay !== undefined;
  /** Whether nothing can follow that would make it another date. */
  const isWhole = (text: string) => !isTakenLate && (text === '' || (hasTime ? wholeTime : wholeDay).test(text));
  const anchorName = `--date${useId()}`;
  const [draft, setDraft] = useDraft(value);
  const [refused, setRefused] = useState<string | null>(null);
  const refusal = draft === null ? null : refused;
  const isUnread = draft !== null && isNoDate(draft);
  const isPending = draft !== null && refusal === null && (isUnread || !isWhole(draft.trim()));
  const write = hasTime ? formatDayAndTime : takesHour ? formatGiven : formatDay;
  /** Tells whether it was taken. */
  const offer = (time: Time | null): boolean => {
    const isBeyond = time !== null && utcDayStart(time) > last;
    const answer = isBeyond ? `${name} cannot lie after the year ${new Date(last).getUTCFullYear()}.` : onChange(time);
    const isRefused = typeof answer === 'string';
    setRefused(isRefused ? answer : null);
    return !isRefused;
  };
  const take = (text: string): boolean => {
    const date = typedDateIn(text);
    if (date) return offer(onDay ? timeWritten(date, onDay) : takesHour ? givenTime(date) : date.day);
    if (text.trim() === '') return offer(null);
    setRefused(`${name} ${datesNeed()}`);
    return false;
  };
  const settle = (): boolean => {
    const isTaken = isPending ? take(draft) : refusal === null;
    // What is refused stays, though the value may have gone back to that of before the typing.
    setDraft(isTaken ? null : draft);
    return isTaken;
  };
  const giveUp = () => {
    if (refusal !== null && !isUnread) onChange(value);
    setDraft(null);
  };
  // Of a text that cannot be read, the command says that it has to wait.
  useTypedText(() => !isPending || settle() || isUnread);
  const choose = (field: HTMLElement) => {
    // The calendar always gives an hour: with a day that of the old date, or else the present one, unless somebody sets it.
    let unsetHour = value === null ? null : timeOfDay(value);
    const takeChosen = (time: Time | null) => {
      if (time !== null) unsetHour ??= timeOfDay(time);
      const chosen = time !== null && onDay && timeOfDay(time) === unsetHour ? onDay(utcDayStart(time)) : time;
      flushSync(() => setDraft(offer(chosen) ? null : write(chosen)));
      onDone?.();
    };
    if (!input.readOnly) openCalendar(field, { value, hasTime, take: takeChosen });
  };
  if (useContext(OnPaper)) return write(value) || input.placeholder;
  return (
    <>
      <input
        size={hasTime || takesHour ? 17 : 12}
        title={refusal ?? title}
        aria-label={title}
        {...input}
        className={classNames('date-input', className)}
        style={refusal === null ? undefined : { anchorName }}
        aria-invalid={input['aria-invalid'] || refusal !== null}
        data-refusal={refusal ?? (isUnread ? `${name} ${datesNeed()}` : undefined)}
        value={draft ?? write(value)}
        onChange={({ target }) => {
          setDraft(target.value);
          setRefused(null);
          if (isWhole(target.value.trim()) && !isNoDate(target.value)) take(target.value);
        }}
        onClick={({ currentTarget: field, nativeEvent }) => {
          // The calendar at the end of the field is part of its background.
          if (nativeEvent.offsetX > field.clientWidth - 24) choose(field);
        }}
        onKeyDown={(event) => {
          onKeyDown?.(event);
          const { key, altKey, ctrlKey, metaKey, currentTarget } = event;
          const isUndo = (hasTime || isTakenLate) && (ctrlKey || metaKey) && key.toLowerCase() === 'z';
          if (altKey && key === 'ArrowDown') choose(currentTarget);
          else if (key === 'Enter') {
            // Who hears of the key next, such as a dialog, goes by the new value or says what is wrong with it.
            if (!flushSync(settle) || !onDone) return;
            onDone();
          } else if ((key === 'Escape' || isUndo) && (isPending || refusal !== null)) {
            event.stopPropagation();
            giveUp();
          } else if (key === 'Escape' && onDone) onDone();
          else return;
          event.preventDefault();
        }}
        onBlur={(event) => {
          // Where the field is gone once it is left, so is what cannot be taken.
          if (!settle() && onDone) giveUp();
          onBlur?.(event);
        }}
      />
      {refusal !== null && (
        <small className="refusal" style={{ positionAnchor: anchorName }} aria-live="polite">
          {refusal}
        </small>
      )}
    </>
  );
}

const lastDay = Date.UTC(9999, 11, 31);

/** Not yet "05/03/20", which may become 2026. */
const wholeDay = /^\d{4}-\d\d-\d\d$|\D\d{4}$|\D(?!19|20)\d\d$|:\d\d$/;
const wholeTime = /\d:\d\d$/;

function isNoDate(text: string): boolean {
  return text.trim() !== '' && typedDateIn(text) === null;
}

/** What was typed into a field. It stays whatever value was made of it, until the value is changed from elsewhere. */
export function useDraft<Value>(value: Value): [text: string | null, setText: (text: string | null) => void] {
  const [draft, setDraft] = useState<{ text: string; made?: { value: Value } } | null>(null);
  if (draft && !draft.made) setDraft({ ...draft, made: { value } });
  else if (draft?.made && !Object.is(draft.made.value, value)) setDraft(null);
  return [draft?.text ?? null, (text) => setDraft(text === null ? null : { text })];
}

export interface TextInputProps extends Omit<ComponentProps<'input'>, 'onChange'> {
  value: string;
  onChange: (value: string) => void;
}

/** A text, or with `type` a colour. Where no label stands around it, `title` is its name. */
export function TextInput({ onChange, ...input }: TextInputProps) {
  if (useContext(OnPaper)) return input.value;
  return <input aria-label={input.title} {...input} onChange={({ target }) => onChange(target.value)} />;
}

/** A text that is taken when the field is left, or on Enter: half a name would already rename what others refer to. */
export function SettledInput({ value, onChange, ...input }: TextInputProps) {
  const [draft, setDraft] = useDraft(value);
  const settle = () => {
    setDraft(null);
    if (draft !== null && draft !== value) onChange(draft);
  };
  useTypedText(() => {
    settle();
    return true;
  });
  return (
    <input
      aria-label={input.title}
      {...input}
      value={draft ?? value}
      onChange={({ target }) => setDraft(target.value)}
      onBlur={settle}
      onKeyDown={(event) => {
        if (event.key !== 'Enter' || draft === null) return;
        event.preventDefault();
        settle();
      }}
    />
  );
}

interface ColorInputProps {
  value: string;
  onChange: (color: string) => void;
  title?: string | undefined;
}

/** A colour that is taken when the picker is done with, not at each of its movements. */
export function ColorInput({ value, onChange, title }: ColorInputProps) {
  const field = useRef<HTMLInputElement>(null);
  const take = useEffectEvent(() => onChange(field.current!.value));
  useEffect(() => {
    const picker = field.current!;
    // What React calls a change is the `input` event.
    picker.addEventListener('change', take);
    return () => picker.removeEventListener('change', take);
  }, []);
  useEffect(() => {
    field.current!.value = value;
  }, [value]);
  return <input ref={field} type="color" title={title} aria-label={title} defaultValue={value} />;
}
