import { parseAmountText } from '../../core/schedule/typed-text';
import { AmountInput } from '../../panes/amount-input';

interface PriceInputProps {
  value: number;
  onChange: (price: number) => void;
  title: string;
}

/** What one unit costs, never below 0. Prices are small, so "42,5" is taken for what it is in many countries. */
export function PriceInput({ onChange, ...input }: PriceInputProps) {
  return <AmountInput {...input} read={readPrice} onChange={(price) => onChange(Math.max(0, price))} />;
}

function readPrice(text: string): number | null {
  return parseAmountText(text.replace(/^([^.,]*),(\d{1,2})$/, '$1.$2'));
}
