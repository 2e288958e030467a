import { type ComponentProps, type ReactNode, useEffect, useEffectEvent, useRef, useState } from 'react';
import { plainNumber } from '../../basics/numbers';
import { dateInputToDay, type Time, timeToDateInput } from '../../basics/time';
import { classNames } from '../class-names';
import { useTypedText } from '../typed-texts';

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
}

/**
 * A number that is taken as it is typed. An emptied field is 0; what is no number yet, such as "-", changes nothing.
 * A comma is a decimal point, unless three digits make it one for thousands.
 */
export function NumberInput({ value, onChange, onClear, title, ...attributes }: NumberInputProps) {
  const [draft, setDraft] = useDraft(value);
  const hasComma = useRef(false);
  return (
    <input
      type="number"
      title={title}
      aria-label={title}
      {...attributes}
      value={draft ?? value ?? ''}
      // Browsers in a language without decimal commas drop the key, and 7,5 would be 75.
      onBeforeInput={(event) => {
        const { data } = event.nativeEvent as InputEvent;
        if (data?.includes('.')) hasComma.current = false;
        if (!data?.includes(',')) return;
        event.preventDefault();
        const isForThousands = /,\d{3}(?!\d)/.test(data);
        document.execCommand('insertText', false, data.replaceAll(',', isForThousands ? '' : '.'));
        hasComma.current = data === ',';
      }}
      // Between "-" and nothing the value stays empty, so React reports no change; only `input` tells of it.
      onInput={({ currentTarget: field }) => {
        if (hasComma.current && /^-?[1-9]\d*\.\d{3}$/.test(field.value)) {
          hasComma.current = false;
          field.value = field.value.replace('.', '');
        }
        setDraft(field.value);
        const number = field.validity.badInput ? null : plainNumber(field.value);
        if (number === null) return;
        if (field.value === '' && onClear) onClear();
        else onChange(number);
      }}
      onChange={({ target }) => setDraft(target.value)}
      onBlur={({ target }) => {
        hasComma.current = false;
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
    | 'max'
    | 'aria-invalid'
    | 'onInput'
    | 'onKeyDown'
    | 'onBlur'
  > {
  /** Any time of the day. */
  value: Time | null;
  /** Gives the start of the day, or null for an emptied field. */
  onChange: (day: Time | null) => void;
  title: string;
}

/** A day that is taken when it is whole. A half-typed one stays in the field, marked, and changes nothing. */
export function DateInput({ value, onChange, title, ...input }: DateInputProps) {
  const [draft, setDraft] = useDraft(value);
  return (
    <input
      type="date"
      title={title}
      aria-label={title}
      // A year is typed digit by digit and passes through the first centuries.
      min="1900-01-01"
      max="9999-12-31"
      {...input}
      value={draft ?? timeToDateInput(value)}
      onChange={({ target }) => {
        setDraft(target.value);
        if (target.validity.valid) onChange(dateInputToDay(target.value));
      }}
      onKeyUp={({ currentTarget: field }) => {
        // Clearing the parts one by one raises no change: the value was empty from the first one on.
        if (field.validity.valid && field.value === '' && value !== null) onChange(null);
      }}
      onBlur={(event) => {
        if (event.target.validity.valid) setDraft(null);
        input.onBlur?.(event);
      }}
    />
  );
}

/** What was typed into a field. It stays whatever value was made of it, until the value is changed from elsewhere. */
export function useDraft<Value>(value: Value): [text: string | null, setText: (text: string | null) => void] {
  const [draft, setDraft] = useState<{ text: string; made?: { value: Value } } | null>(null);
  if (draft && !draft.made) setDraft({ ...draft, made: { value } });
  else if (draft?.made && !Object.is(draft.made.value, value)) setDraft(null);
  return [draft?.text ?? null, (text) => setDraft(text === null ? null : { text })];
}

interface TextInputProps extends Omit<ComponentProps<'input'>, 'onChange'> {
  value: string;
  onChange: (value: string) => void;
}

/** A text, or with `type` a colour. Where no label stands around it, `title` is its name. */
export function TextInput({ onChange, ...input }: TextInputProps) {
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
  title: string;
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

interface DateTimeInputProps {
  /** "yyyy-mm-ddThh:mm", or empty. */
  value: string;
  onChange: (value: string) => void;
  disabled?: boolean;
  onFocus?: () => void;
}

/**
 * A date and time that is taken when it is whole, or when the user leaves it empty. One that is not taken as it is stays in
 * the field, marked, until this is left.
 */
export function DateTimeInput({ value, onChange, ...input }: DateTimeInputProps) {
  const [draft, setDraft] = useDraft(value);
  // A year is typed digit by digit and passes through the first centuries.
  const isWhole = (text: string) => text.length === 16 && text >= '1900';
  const isOpen = draft !== null && draft !== value;
  return (
    <input
      type="datetime-local"
      max="9999-12-31T23:59"
      aria-invalid={isOpen && isWhole(draft)}
      {...input}
      value={draft ?? value}
      onChange={({ target }) => {
        setDraft(target.value);
        if (isWhole(target.value) || (target.value === '' && !target.validity.badInput)) onChange(target.value);
      }}
      onKeyUp={({ currentTarget: field }) => {
        // Clearing the parts one by one raises no change: the value was empty from the first one on.
        if (field.value === '' && value !== '' && !field.validity.badInput) onChange('');
      }}
      onKeyDown={(event) => {
        const field = event.currentTarget;
        const isHalfTyped = isOpen || field.validity.badInput;
        if (!isHalfTyped || !(event.ctrlKey || event.metaKey) || event.key.toLowerCase() !== 'z') return;
        event.preventDefault();
        event.stopPropagation();
        field.value = value;
        setDraft(null);
      }}
      onBlur={({ target }) => {
        if (target.validity.badInput) target.value = value;
        setDraft(null);
      }}
    />
  );
}
