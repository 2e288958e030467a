import { type ReactNode, useState } from 'react';

interface FieldProps {
  label: string;
  className?: string;
  children: ReactNode;
}

/** A caption with its control. */
export function Field({ label, className, children }: FieldProps) {
  return (
    // biome-ignore lint/a11y/noLabelWithoutControl: the control is among the children
    <label className={`field${className ? ` ${className}` : ''}`}>
      <span>{label}</span>
      {children}
    </label>
  );
}

interface NumberInputProps {
  value: number | null;
  onChange: (value: number) => void;
  min?: number;
  max?: number;
  step?: number;
  disabled?: boolean;
  title?: string;
}

/** A number that is taken as it is typed; what is no number counts as 0. */
export function NumberInput({ value, onChange, title, ...limits }: NumberInputProps) {
  // What the user typed stays as it is while it means the value: "1." and an empty field are on the way to a number.
  const [draft, setDraft] = useState<string | null>(null);
  const meansValue = draft !== null && Math.abs(numberOf(draft) - (value ?? 0)) < 0.0051;
  return (
    <input
      type="number"
      title={title}
      aria-label={title}
      {...limits}
      value={meansValue ? draft : (value ?? '')}
      onChange={({ target }) => {
        setDraft(target.value);
        onChange(numberOf(target.value));
      }}
      onBlur={() => setDraft(null)}
      // Scrolling the page past a field must not turn its number.
      onWheel={({ currentTarget }) => currentTarget.blur()}
    />
  );
}

const numberOf = (text: string) => Number(text) || 0;

interface DateTimeInputProps {
  /** "yyyy-mm-ddThh:mm", or empty. */
  value: string;
  onChange: (value: string) => void;
  disabled?: boolean;
}

/** A date and time that is taken when it is whole, or when the user leaves it empty. */
export function DateTimeInput({ value, onChange, disabled }: DateTimeInputProps) {
  const [unfinished, setUnfinished] = useState<string | null>(null);
  // A year is typed digit by digit and passes through the first centuries.
  const isWhole = (text: string) => text.length === 16 && text >= '1900';
  return (
    <input
      type="datetime-local"
      max="9999-12-31T23:59"
      disabled={disabled}
      value={unfinished ?? value}
      onChange={({ target }) => {
        const isDone = isWhole(target.value) || (target.value === '' && !target.validity.badInput);
        setUnfinished(isDone ? null : target.value);
        if (isDone) onChange(target.value);
      }}
      onKeyUp={({ currentTarget: field }) => {
        // Clearing the parts one by one raises no change: the value was empty from the first one on.
        if (field.value === '' && value !== '' && !field.validity.badInput) onChange('');
      }}
      onKeyDown={(event) => {
        const field = event.currentTarget;
        const isHalfTyped = unfinished !== null || field.validity.badInput;
        if (!isHalfTyped || !(event.ctrlKey || event.metaKey) || event.key.toLowerCase() !== 'z') return;
        event.preventDefault();
        event.stopPropagation();
        field.value = value;
        setUnfinished(null);
      }}
      onBlur={({ target }) => {
        if (target.validity.badInput) target.value = value;
        setUnfinished(null);
      }}
    />
  );
}

interface SelectProps<Value extends string> {
  value: Value;
  options: readonly (readonly [Value, string])[];
  onChange: (value: Value) => void;
  title?: string;
}

export function Select<Value extends string>({ value, options, onChange, title }: SelectProps<Value>) {
  return (
    <select value={value} title={title} aria-label={title} onChange={({ target }) => onChange(target.value as Value)}>
      {options.map(([option, label]) => (
        <option key={option} value={option}>
          {label}
        </option>
      ))}
    </select>
  );
}
