import { timeToDateInput } from '../basics/time';
import { withGroupedDigits } from '../core/fields/display';
import { holdsFigures, keptFigure } from '../core/schedule/field-values';
import type { UdfDefinition } from '../core/schedule/schedule';
import { DateInput, TextInput } from '../ui/controls/fields';
import { AmountInput } from './amount-input';

interface UserFieldInputProps {
  type: UdfDefinition['type'];
  /** As it is kept. */
  text: string;
  onChange: (text: string) => void;
  /** Absent where a label stands around the field. */
  title?: string;
}

/** The value of a user field by its type. A text in the place of a figure is only shown, until one is typed. */
export function UserFieldInput({ type, text, onChange, title }: UserFieldInputProps) {
  if (!holdsFigures(type)) return <TextInput title={title} value={text} onChange={onChange} />;
  const figure = keptFigure(type, text);
  const field = { title, value: figure, placeholder: figure === null ? text : '' };
  if (type === 'date') return <DateInput {...field} onChange={(day) => onChange(timeToDateInput(day))} />;
  return (
    <AmountInput
      {...field}
      read={(typed) => keptFigure(type, typed)}
      write={(amount) => withGroupedDigits(String(amount))}
      onChange={(amount) => onChange(String(amount))}
      onClear={() => onChange('')}
    />
  );
}
