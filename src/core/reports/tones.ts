import type { MetricValue } from './widget';

/** The bounds of a figure's tones. Higher is better unless `good` lies below `bad`. */
export interface ToneLimits {
  good?: number | undefined;
  bad?: number | undefined;
}

export type FigureTone = 'good' | 'warning' | 'critical';

/** How good a figure is; null where there is none to judge or a limit is missing. */
export function toneByLimits(value: number | null, { good, bad }: ToneLimits): FigureTone | null {
  if (value === null || good === undefined || bad === undefined) return null;
  // Turned around, a figure of which less is better is one of which more is better.
  const sign = good >= bad ? 1 : -1;
  if (sign * value >= sign * good) return 'good';
  return sign * value < sign * bad ? 'critical' : 'warning';
}

/** The same as figures in texts have it: they have no tone between the limits. */
export function toneOf(value: number | null, limits: ToneLimits): MetricValue['tone'] {
  const tone = toneByLimits(value, limits);
  if (tone === 'critical') return 'bad';
  return tone === 'good' ? 'good' : undefined;
}

/** A figure as it reads with some decimals. It is judged by that: nobody understands why a "1.00" should be below 1. */
export function asShown(value: number, decimals: number): number {
  return Number(value.toFixed(decimals));
}
