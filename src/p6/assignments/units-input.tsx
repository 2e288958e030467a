import { NumberInput } from '../../ui/controls/fields';

interface UnitsInputProps {
  value: number;
  onChange: (units: number) => void;
  title?: string;
  /** Shown in the place of 0. */
  placeholder?: string;
}

/** What nobody plans and a slip of the keys makes, such as 1e99. */
const tooMany = 1e12;

/** Units, or the weight of a share of them. What cannot be meant counts as 0, as an empty field does. */
export function UnitsInput({ value, onChange, ...input }: UnitsInputProps) {
  return (
    <NumberInput
      {...input}
      min={0}
      value={value === 0 && input.placeholder ? null : value}
      onChange={(typed) => onChange(typed > 0 && typed < tooMany ? typed : 0)}
    />
  );
}
