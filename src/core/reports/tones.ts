import type { MetricValue } from './widget';
import { type ToneLimits, toneByLimits } from './widgets/tone-limits';

/** How a figure is to be taken by its limits; it has no tone between them. */
export function toneOf(value: number | null, limits: ToneLimits): MetricValue['tone'] {
  const tone = toneByLimits(value, limits);
  if (tone === 'critical') return 'bad';
  return tone === 'good' ? 'good' : undefined;
}

/** A figure as it reads with some decimals. It is judged by that: nobody understands why a "1.00" should be below 1. */
export function asShown(value: number, decimals: number): number {
  return Number(value.toFixed(decimals));
}
