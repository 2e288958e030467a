import { type Ref, useContext, useRef } from 'react';
import { formatNumber } from '../core/fields/display';
import { parseAmountText } from '../core/schedule/typed-text';
import { useDraft } from '../ui/controls/fields';
import { OnPaper } from '../ui/use-printing';
import { useRestingFigure } from './use-resting-figure';

interface AmountInputProps {
  /** Null for none, where that is something else than 0. */
  value: number | null;
  onChange: (amount: number) => void;
  /** Called when the field is emptied, where that means none instead of 0. */
  onClear?: () => void;
  /** Absent where a label stands around the field. */
  title?: string | undefined;
  /** Shown in the place of 0, or of none where there is such a thing. */
  placeholder?: string;
  disabled?: boolean;
  /** Reads what is typed, where it is no money; null for what cannot be read. */
  read?: (text: string) => number | null;
  /** Writes it while nobody types. */
  write?: (amount: number) => string;
  onFocus?: (() => void) | undefined;
  ref?: Ref<HTMLInputElement> | undefined;
}

/**
 * An amount of money as planners write it, such as "1,200" or "$2.5M", taken as it is typed. What cannot be read stays
 * in the field, marked, and the amount from before holds.
 */
export function AmountInput({
  value,
  onChange,
  onClear,
  title,
  placeholder,
  disabled,
  read = parseAmountText,
  write = formatNumber,
  onFocus,
  ref,
}: AmountInputProps) {
  const [draft, setDraft] = useDraft(value);
  const { isResting, ...resting } = useRestingFigure();
  /** The amount before the typing: the "1" of "1,5" could be read, but was not meant. */
  const before = useRef(value);
  const isNone = value === null || (value === 0 && placeholder && !onClear);
  const settled = isNone ? '' : isResting ? write(value) : String(value);
  if (useContext(OnPaper)) return settled || placeholder;
  const isUnreadable = draft !== null && read(draft) === null;
  return (
    <input
      ref={ref}
      className="amount"
      inputMode="decimal"
      title={isUnreadable ? `${title ?? 'The amount'}: this is no amount such as 1,200.50, and is not kept` : title}
      aria-label={title}
      aria-invalid={isUnreadable}
      placeholder={placeholder}
      disabled={disabled}
      value={draft ?? settled}
      onFocus={(event) => {
        onFocus?.();
        resting.onFocus(event);
      }}
      onChange={({ target }) => {
        if (draft === null) before.current = value;
        setDraft(target.value);
        const isEmptied = onClear && target.value.trim() === '';
        const amount = isEmptied ? null : ((isOnlySign(target.value) ? null : read(target.value)) ?? before.current);
        if (amount === value) return;
        if (amount === null) onClear?.();
        else onChange(amount);
      }}
      onKeyDown={(event) => {
        // Enter would close the dialog, and nobody would see the mark.
        if (event.key === 'Enter' && (isUnreadable || isOnlySign(draft ?? ''))) event.preventDefault();
      }}
      onBlur={() => {
        resting.onBlur();
        if (!isUnreadable) setDraft(null);
      }}
    />
  );
}

/** The sign of an amount that is still to be typed. */
function isOnlySign(text: string): boolean {
  return /^\s*[-−–+]\s*$/.test(text);
}
