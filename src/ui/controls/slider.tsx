interface SliderProps {
  /** Its name, where no label stands around it. */
  label?: string;
  value: number;
  step?: number;
  onChange: (value: number) => void;
}

/** A share of a whole, from 0 to 1. */
export function Slider({ label, value, step = 0.005, onChange }: SliderProps) {
  return (
    <input
      type="range"
      aria-label={label}
      min={0}
      max={1}
      step={step}
      value={value}
      onChange={({ target }) => onChange(target.valueAsNumber)}
    />
  );
}
