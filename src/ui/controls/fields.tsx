import { type ComponentProps, type ReactNode, useContext, useEffect, useEffectEvent, useRef, useState } from 'react';
import { datesNeed, formatDay, formatDayAndTime, timeWritten, typedDateIn } from '../../basics/dates';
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
    'ref' | 'className' | 'tabIndex' | 'disabled' | 'readOnly' | 'aria-invalid' | 'onFocus' | 'onKeyDown' | 'onBlur'
  > {
  /** Any time of the day. */
  value: Time | null;
  /** Gives the start of the day, or with `onDay` the time; null for an emptied field. */
  onChange: (time: Time | null) => void;
  /** Absent where a label stands around the field. */
  title?: string;
  /** Has the field show and take hours, and tells what time is meant where only a day is given. */
  onDay?: (day: Time) => Time;
  /** Has a field of days take an hour as well, and show it once it is typed. Midnight stands for the day alone. */
  takesHour?: boolean;
  /** The last day that is taken. */
  last?: Time;
}

/**
 * A date in the form that all screens share, taken when it is whole. One that cannot be read stays in the field, marked, and
 * changes nothing; with the time of day it goes when the field is left.
 */
export function DateInput(props: DateInputProps) {
  const { value, onChange, title, onDay, takesHour, last = lastDay, className, onKeyDown, onBlur, ...input } = props;
  const hasTime = onDay !== undefined;
  const [draft, setDraft] = useDraft(value);
  const read = (text: string) => {
    const date = typedDateIn(text);
    if (!date || date.day > last) return null;
    return hasTime || takesHour ? timeWritten(date, onDay ?? ((day) => day)) : date.day;
  };
  const hasHour = hasTime || (takesHour && value !== null && timeOfDay(value) > 0);
  const text = hasHour ? formatDayAndTime(value) : formatDay(value);
  const take = (text: string) => {
    const time = read(text);
    if (time !== null || text.trim() === '') onChange(time);
  };
  const isTyped = draft !== null && draft.trim() !== '';
  const isUnread = isTyped && read(draft) === null;
  const isWaiting = isTyped && !isUnread && !isWhole(draft, hasTime);
  const isOtherwise = hasTime && draft !== null && isWhole(draft, hasTime) && read(draft) !== value;
  const settle = () => {
    if (isWaiting) take(draft);
    if (!isUnread || hasTime) setDraft(null);
  };
  useTypedText(() => {
    if (isWaiting) settle();
    return true;
  });
  const choose = (field: HTMLElement) => {
    // The calendar always gives an hour: with a day that of the old date, or else the present one, unless somebody sets it.
    let unsetHour = value === null ? null : timeOfDay(value);
    const takeChosen = (time: Time) => {
      unsetHour ??= timeOfDay(time);
      const isDayAlone = onDay && timeOfDay(time) === unsetHour;
      if (utcDayStart(time) <= last) onChange(isDayAlone ? onDay(utcDayStart(time)) : time);
    };
    if (!input.readOnly) openCalendar(field, { value, hasTime, take: takeChosen });
  };
  if (useContext(OnPaper)) return text;
  return (
    <input
      size={hasTime ? 17 : 12}
      title={isUnread ? `${title ?? 'The date'} ${datesNeed()}` : title}
      aria-label={title}
      {...input}
      className={classNames('date-input', className)}
      aria-invalid={input['aria-invalid'] || isUnread || isOtherwise}
      data-unread={isUnread || undefined}
      value={draft ?? text}
      onChange={({ target }) => {
        setDraft(target.value);
        if (target.value.trim() === '' || isWhole(target.value, hasTime)) take(target.value);
      }}
      onClick={({ currentTarget: field, nativeEvent }) => {
        // The calendar at the end of the field is part of its background.
        if (nativeEvent.offsetX > field.clientWidth - 24) choose(field);
      }}
      onKeyDown={(event) => {
        onKeyDown?.(event);
        const { key, altKey, ctrlKey, metaKey, currentTarget } = event;
        if (altKey && key === 'ArrowDown') choose(currentTarget);
        else if (key === 'Enter' && isWaiting) settle();
        else if (key === 'Escape' && isUnread) setDraft(null);
        else if (
          hasTime &&
          draft !== null &&
          (ctrlKey || metaKey) &&
          key.toLowerCase() === 'z' &&
          (isUnread || isWaiting)
        ) {
          event.stopPropagation();
          setDraft(null);
        } else return;
        event.preventDefault();
      }}
      onBlur={(event) => {
        settle();
        onBlur?.(event);
      }}
    />
  );
}

const lastDay = Date.UTC(9999, 11, 31);

/** Whether nothing can follow that would make it another date: "05/03/20" may become 2026. */
function isWhole(text: string, hasTime: boolean): boolean {
  return (hasTime ? /\d:\d\d$/ : /^\d{4}-\d\d-\d\d$|\D\d{4}$|\D(?!19|20)\d\d$|:\d\d$/).test(text.trim());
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
