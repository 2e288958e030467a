import { type ReactNode, useContext, useId, useMemo, useState } from 'react';
import { OnPaper } from '../use-printing';

/** A value and the words for it. */
export type Choice<Value> = readonly [value: Value, label: string];

interface SelectProps<Value> {
  value: Value;
  options: readonly Choice<Value>[];
  onChange: (value: Value) => void;
  /** Its name and tooltip, where no label stands around it. */
  title?: string | undefined;
  /** Its name, where the tooltip tells something else. */
  label?: string;
  disabled?: boolean;
  /** Tells the options that are shown but cannot be chosen. */
  isOff?: ((value: Value) => boolean) | undefined;
  className?: string;
  /**
   * In every row of a long table: the other options are drawn only once the pointer or the focus has come to it, and the
   * tooltip tells the whole text of the one that is chosen.
   */
  isOneOfMany?: boolean;
}

/** One of several values. A value that is not among them is shown as it is, never as another. */
export function Select<Value extends string | number>(props: SelectProps<Value>) {
  const { value, options, onChange, label, isOff, isOneOfMany, ...rest } = props;
  const [isNear, setNear] = useState(!isOneOfMany);
  const all = options.some(([option]) => option === value) ? options : [...options, [value, `${value}`] as const];
  const drawn = isNear ? all : all.filter(([option]) => option === value);
  // A long list that its owner remembers is drawn once, not at every key press beside it.
  const entries = useMemo(
    () =>
      drawn.map(([option, label]) => (
        <option key={option} value={option} disabled={isOff?.(option)}>
          {label}
        </option>
      )),
    [drawn, isOff],
  );
  const chosen = drawn.find(([option]) => option === value)![1];
  // The indent is that of the list.
  if (useContext(OnPaper)) return chosen.trim();
  const comeNear = isNear ? undefined : () => setNear(true);
  return (
    <select
      {...rest}
      title={isOneOfMany && rest.title && chosen ? `${rest.title}: ${chosen}` : rest.title}
      aria-label={label ?? rest.title}
      value={value}
      onPointerEnter={comeNear}
      onPointerDown={comeNear}
      onFocus={comeNear}
      onChange={({ target }) => onChange(all[target.selectedIndex][0])}
    >
      {entries}
    </select>
  );
}

interface CheckBoxProps {
  label: string;
  /** In a grid the head of the column says it, and the label is only its name. */
  isBare?: boolean;
  /** A few muted words behind the label. */
  hint?: string | undefined;
  /** Its tooltip, where there is no hint. */
  title?: string;
  checked: boolean | undefined;
  onChange: (checked: boolean) => void;
  disabled?: boolean;
}

export function CheckBox({ label, isBare, hint, title, checked = false, onChange, disabled }: CheckBoxProps) {
  const isOnPaper = useContext(OnPaper);
  const box = (
    <input
      type="checkbox"
      aria-label={label}
      checked={checked}
      disabled={disabled}
      onChange={({ target }) => onChange(target.checked)}
    />
  );
  if (isBare) return isOnPaper ? checked && '✓' : box;
  return (
    // biome-ignore lint/a11y/noLabelWithoutControl: the control is the box
    <label className="choice" title={hint ?? title}>
      {box} {label} {hint && <small className="muted">{hint}</small>}
    </label>
  );
}

interface RadioGroupProps<Value> {
  label: string;
  value: Value;
  options: readonly Choice<Value>[];
  onChange: (value: Value) => void;
  /** Tells the options that are shown but cannot be chosen. */
  isOff?: (value: Value) => boolean;
  /** What stands behind a choice, such as the field that belongs to it. */
  beside?: (value: Value) => ReactNode;
  /** Side by side instead of one below the other. */
  inRow?: boolean;
  /** The heading above says it, and the label is only its name. */
  isBare?: boolean;
}

/** One of a few values, all in sight, under a caption. */
export function RadioGroup<Value extends string>(props: RadioGroupProps<Value>) {
  const { label, value, options, onChange, isOff, beside, inRow, isBare } = props;
  const name = useId();
  const choices = options.map(([option, text]) => (
    <div key={option} className="inline">
      <Radio
        group={name}
        label={text}
        checked={option === value}
        disabled={isOff?.(option)}
        onChoose={() => onChange(option)}
      />
      {beside?.(option)}
    </div>
  ));
  if (!isBare) {
    return (
      <FieldGroup label={label} inRow={inRow}>
        {choices}
      </FieldGroup>
    );
  }
  return (
    <div className={inRow ? 'inline' : 'stack'} role="radiogroup" aria-label={label}>
      {choices}
    </div>
  );
}

interface RadioProps {
  /** The same for all that exclude each other. */
  group: string;
  label: string;
  checked: boolean;
  onChoose: () => void;
  /** Its tooltip. */
  title?: string | undefined;
  disabled?: boolean | undefined;
}

/** A single radio button, for choices that stand among other things. */
export function Radio({ group, label, checked, onChoose, title, disabled }: RadioProps) {
  return (
    <label className="choice" title={title}>
      <input
        type="radio"
        name={group}
        checked={checked}
        disabled={disabled}
        onChange={onChoose}
        // Choosing may do more than set a value, so a click on what is chosen already counts too.
        onClick={checked ? onChoose : undefined}
      />{' '}
      {label}
    </label>
  );
}

/** Controls that belong together, under a caption. */
export function FieldGroup({
  label,
  inRow,
  children,
}: {
  label: string;
  inRow?: boolean | undefined;
  children: ReactNode;
}) {
  return (
    <fieldset className="field-group">
      <legend>{label}</legend>
      <div className={inRow ? 'inline' : 'stack'}>{children}</div>
    </fieldset>
  );
}
