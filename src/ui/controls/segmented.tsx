import type { Choice } from './choices';
import { Captioned } from './fields';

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
          disabled={disabled !== undefined && option === disabled}
          onClick={() => onChange(option)}
        >
          {text}
        </button>
      ))}
    </fieldset>
  );
}

/** The same with its name as a caption. */
export function SegmentedField<Value>(props: SegmentedProps<Value>) {
  return (
    <Captioned label={props.label}>
      <Segmented {...props} />
    </Captioned>
  );
}
