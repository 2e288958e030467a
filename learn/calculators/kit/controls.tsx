import { useId } from 'react';
import { classNames } from '../../../src/ui/class-names';
import { NumberInput } from '../../../src/ui/controls/fields';

export interface RangeControl {
  kind: 'range';
  label: string;
  min: number;
  max: number;
  step: number;
  value: number;
}

interface NumberControl {
  kind: 'number';
  label: string;
  min: number;
  step: number;
  value: number;
}

interface SelectControl<Value extends string> {
  kind: 'select';
  label: string;
  options: Record<Value, string>;
  value: Value;
}

/** What a calculator is set by, and what it opens with. */
type Control = RangeControl | NumberControl | SelectControl<string>;

export type Controls = Record<string, Control>;

/** The values that some controls are set to. */
export type ValuesOf<Set extends Controls> = {
  [Name in keyof Set]: Set[Name] extends SelectControl<infer Value> ? Value : number;
};

export function range(label: string, min: number, max: number, step: number, value: number): RangeControl {
  return { kind: 'range', label, min, max, step, value };
}

/** A typed number. The keys keep to its steps and its least value; what is typed is taken as it is, and an empty field as 0. */
export function number(label: string, value: number, step: number, min = 0): NumberControl {
  return { kind: 'number', label, value, step, min };
}

/** A choice that opens with the first option. */
export function select<Value extends string>(label: string, options: Record<Value, string>): SelectControl<Value> {
  return { kind: 'select', label, options, value: Object.keys(options)[0] as Value };
}

interface FieldProps {
  control: Control;
  value: string | number;
  onChange: (value: string | number) => void;
}

/** A control with its label over it. A slider shows its value there. */
export function ControlField({ control, value, onChange }: FieldProps) {
  const id = useId();
  const hasLongOptions = control.kind === 'select' && Object.values(control.options).some(({ length }) => length > 22);
  return (
    <div className={classNames('fld', hasLongOptions && 'wide')}>
      <label htmlFor={control.kind === 'number' ? undefined : id}>
        {control.label}
        {control.kind === 'range' && <span className="rv"> {value}</span>}
      </label>
      {control.kind === 'range' && (
        <input
          id={id}
          type="range"
          aria-label={control.label}
          min={control.min}
          max={control.max}
          step={control.step}
          value={value}
          onChange={({ target }) => onChange(target.valueAsNumber)}
        />
      )}
      {control.kind === 'number' && (
        <NumberInput
          title={control.label}
          min={control.min}
          step={control.step}
          value={Number(value)}
          onChange={onChange}
        />
      )}
      {control.kind === 'select' && (
        <select id={id} aria-label={control.label} value={value} onChange={({ target }) => onChange(target.value)}>
          {Object.entries(control.options).map(([option, text]) => (
            <option key={option} value={option}>
              {text}
            </option>
          ))}
        </select>
      )}
    </div>
  );
}
