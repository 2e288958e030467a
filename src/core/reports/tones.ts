import { datesWithoutBaseline } from '../schedule/assigned-baseline';
import type { Schedule } from '../schedule/schedule';
import { formatCompact } from './texts';

/** How a figure stands out. */
export type Tone = 'good' | 'bad';

/** The bounds of a figure's tones. Higher is better unless `good` lies below `bad`. */
export interface ToneLimits {
  good?: number | undefined;
  bad?: number | undefined;
}

/** Where a value lies between its limits, as the bands of a dial tell it. */
export type BandTone = 'good' | 'warning' | 'critical';

/** What stands beside a value, so that nobody has to know the colours. */
export const bandTexts: Readonly<Record<BandTone, string>> = {
  good: 'On target',
  warning: 'Watch',
  critical: 'Behind',
};

/** The band of a value; null where there is none to judge or a limit is missing. */
export function bandOf(value: number | null, { good, bad }: ToneLimits): BandTone | null {
  if (value === null || good === undefined || bad === undefined) return null;
  // Turned around, a figure of which less is better is one of which more is better.
  const sign = good >= bad ? 1 : -1;
  const level = sign * value + roundingError;
  if (level >= sign * good) return 'good';
  return level < sign * bad ? 'critical' : 'warning';
}

/** Sums that should be equal can differ in their last digits. */
const roundingError = 1e-9;

/** The same for texts, which have no tone between the limits. */
export function toneOf(value: number | null, limits: ToneLimits): Tone | undefined {
  const band = bandOf(value, limits);
  if (band === 'critical') return 'bad';
  return band === 'good' ? 'good' : undefined;
}

/** By which an index such as SPI is judged. */
export const indexLimits: ToneLimits = { good: 1, bad: 0.95 };

export function indexTone(index: number | null): Tone | undefined {
  return toneOf(index, indexLimits);
}

/**
 * The tone of a comparison with the baseline. P6 moves planned dates along with the schedule: where they or its own dates
 * stand in for a baseline, they can tell a delay, but never that all is well.
 */
export function toneByBaseline(schedule: Schedule, tone: Tone | undefined): Tone | undefined {
  return tone === 'good' && datesWithoutBaseline(schedule) ? undefined : tone;
}

/** The tone of an amount that should not be below zero. One that reads as zero is not. */
export function balanceTone(amount: number): Tone {
  return formatCompact(amount).startsWith('-') ? 'bad' : 'good';
}
