import { useState } from 'react';
import { formatNumber } from '../core/fields/display';
import { parseAmountText } from '../core/schedule/typed-text';
import { useDraft } from '../ui/controls/fields';

interface AmountInputProps {
  value: number;
  onChange: (amount: number) => void;
  title: string;
  /** Shown in the place of 0. */
  placeholder?: string;
  /** Reads what is typed, where it is no money; null for what cannot be read. */
  read?: (text: string) => number | null;
}

/**
 * An amount of money as planners write it, such as "1,200" or "$2.5M". What cannot be read stays in the field, marked,
 * and changes nothing.
 */
export function AmountInput({ value, onChange, title, placeholder, read = parseAmountText }: AmountInputProps) {
  const [draft, setDraft] = useDraft(value);
  const [hasFocus, setHasFocus] = useState(false);
  // In the field, figures are typed as everywhere; beside it, they are grouped as the reader is used to.
  const settled = value === 0 && placeholder ? '' : hasFocus ? String(value) : formatNumber(value);
  const isUnreadable = draft !== null && read(draft) === null;
  return (
    <input
      className="amount"
      inputMode="decimal"
      title={isUnreadable ? `${title}: this is no amount and is not kept` : title}
      aria-label={title}
      aria-invalid={isUnreadable}
      placeholder={placeholder}
      value={draft ?? settled}
      onFocus={() => setHasFocus(true)}
      onChange={({ target }) => {
        setDraft(target.value);
        const amount = read(target.value);
        if (amount !== null && amount !== value) onChange(amount);
      }}
      onBlur={() => {
        setHasFocus(false);
        if (!isUnreadable) setDraft(null);
      }}
    />
  );
}
