import { useState } from 'react';
import type { Shape } from '../basics/shapes';
import { displayChoice, keepDisplayChoice } from '../platform/address';

/** Something that is chosen within a view. A display window still has it after a reload, and setups of such windows too. */
export function useWindowChoice<Value extends string>(name: string, shape: Shape<Value>, initial: Value) {
  const [value, setValue] = useState(() => shape(displayChoice(name)) ?? initial);
  const choose = (next: Value) => {
    keepDisplayChoice(name, next);
    setValue(next);
  };
  return [value, choose] as const;
}
