export interface ToneBounds {
  good: number;
  bad: number;
}

/**
 * How a figure is to be taken: as good from the one bound on, as bad beyond the other, as neither between them. Where
 * `good` is below `bad`, lower is better.
 */
export function toneOf(value: number, { good, bad }: ToneBounds): 'good' | 'bad' | undefined {
  const isRising = good >= bad;
  if (isRising ? value >= good : value <= good) return 'good';
  return (isRising ? value < bad : value > bad) ? 'bad' : undefined;
}

/** A figure as it reads with some decimals. It is judged by that: nobody understands why a "1.00" should be below 1. */
export function asShown(value: number, decimals: number): number {
  return Number(value.toFixed(decimals));
}
