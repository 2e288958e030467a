/** How a figure stands out. */
export type Tone = 'good' | 'bad';

/** The bounds of a figure's tones. Higher is better unless `good` lies below `bad`. */
export interface ToneLimits {
  good?: number | undefined;
  bad?: number | undefined;
}

/** Where a value lies between its limits, as the bands of a dial tell it. */
export type BandTone = 'good' | 'warning' | 'critical';

/** The band of a value; null where there is none to judge or a limit is missing. */
export function bandOf(value: number | null, { good, bad }: ToneLimits): BandTone | null {
  if (value === null || good === undefined || bad === undefined) return null;
  // Turned around, a figure of which less is better is one of which more is better.
  const sign = good >= bad ? 1 : -1;
  if (sign * value >= sign * good) return 'good';
  return sign * value < sign * bad ? 'critical' : 'warning';
}

/** The same for texts, which have no tone between the limits. */
export function toneOf(value: number | null, limits: ToneLimits): Tone | undefined {
  const band = bandOf(value, limits);
  if (band === 'critical') return 'bad';
  return band === 'good' ? 'good' : undefined;
}

/** A figure as it reads with some decimals. It is judged by that: nobody understands why a "1.00" should be below 1. */
export function asShown(value: number, decimals: number): number {
  return Number(value.toFixed(decimals));
}

/** The tone of a figure that reads with some decimals. */
export function shownTone(value: number | null, decimals: number, limits: ToneLimits): Tone | undefined {
  return value === null ? undefined : toneOf(asShown(value, decimals), limits);
}

/** By which an index such as SPI is judged. */
export const indexLimits: ToneLimits = { good: 1, bad: 0.95 };

export function indexTone(index: number | null): Tone | undefined {
  return shownTone(index, 2, indexLimits);
}
