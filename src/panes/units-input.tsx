import type { ComponentProps } from 'react';
import { plainNumber, roundTo } from '../basics/numbers';
import { withGroupedDigits } from '../core/fields/display';
import { parsePrice } from '../core/schedule/typed-text';
import { AmountInput } from './amount-input';

type UnitsInputProps = Omit<ComponentProps<typeof AmountInput>, 'read' | 'write'>;

/** What nobody plans and a slip of the keys makes, such as 1e99. */
const tooMany = 1e12;

/** Units, a limit of them, or the weight of a share of them. What cannot be meant counts as 0. */
export function UnitsInput({ onChange, ...input }: UnitsInputProps) {
  return (
    <AmountInput
      {...input}
      read={(text) => parsePrice(text) ?? plainNumber(text)}
      // Files hold shares such as a twenty-second part. Whoever types there sees all of it.
      write={(units) => withGroupedDigits(String(roundTo(units, 4)))}
      onChange={(typed) => onChange(typed > 0 && typed < tooMany ? typed : 0)}
    />
  );
}
