/*
 * Fits the shared amount input with the price parser and formatter and clamps what it passes on,
 * so that a parsed -5 reaches onChange as 0.
 */
import { formatPrice } from '../../core/fields/display';
import { parsePrice } from '../../core/schedule/typed-text';
import { AmountInput } from '../../panes/amount-input';

interface PriceInputProps {
  value: number;
  onChange: (price: number) => void;
  title?: string | undefined;
  onFocus?: (() => void) | undefined;
}

/** What one unit costs, never below 0. */
export function PriceInput({ onChange, ...input }: PriceInputProps) {
  return (
    <AmountInput {...input} read={parsePrice} write={formatPrice} onChange={(price) => onChange(Math.max(0, price))} />
  );
}
