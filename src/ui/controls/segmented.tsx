import type { Choice } from './choices';

interface SegmentedProps<Value> {
  /** Its name for assistive technology. */
  label: string;
  value: Value;
  options: readonly Choice<Value>[];
  onChange: (value: Value) => void;
  /** A choice that cannot be made now. */
  disabled?: Value | undefined;
}

/** One of a few values, as buttons side by side. */
export function Segmented<Value>({ label, value, options, onChange, disabled }: SegmentedProps<Value>) {
  return (
    <fieldset className="seg" aria-label={label}>
      {options.map(([option, text]) => (
        <button
          key={text}
          type="button"
          className={option === value ? 'active' : undefined}
          aria-pressed={option === value}
          disabled={option === disabled}
          onClick={() => onChange(option)}
        >
          {text}
        </button>
      ))}
    </fieldset>
  );
}
