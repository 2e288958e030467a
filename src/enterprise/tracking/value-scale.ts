/** The longest bar, in pixels where there is room. */
export const barWidth = 520;

export interface ValueScale {
  /** Where bars begin; those of negative values go to the left. */
  zero: number;
  /** The length of 1. */
  unit: number;
  hasNegative: boolean;
}

/** One scale for all values, with zero on it; a missing value takes no part. */
export function valueScale(values: readonly (number | null)[]): ValueScale {
  let lowest = 0;
  let highest = 0;
  for (const value of values) {
    lowest = Math.min(lowest, value ?? 0);
    highest = Math.max(highest, value ?? 0);
  }
  const unit = barWidth / Math.max(highest - lowest, 1e-9);
  return { zero: (0 - lowest) * unit, unit, hasNegative: lowest < 0 };
}

/** The bar of a value, which is in sight however small it is. */
export function barOf({ zero, unit }: ValueScale, value: number): { x: number; width: number } {
  const width = Math.max(1, Math.abs(value) * unit);
  return { x: value < 0 ? zero - width : zero, width };
}
