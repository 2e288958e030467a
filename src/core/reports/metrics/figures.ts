import type { Time } from '../../../basics/time';
import { formatCompact, formatDay, formatDecimals } from '../texts';
import { asShown, type ToneLimits, toneOf } from '../tones';
import type { MetricValue } from '../widget';

/** A figure without the name of its metric. */
export type Figure = Omit<MetricValue, 'label'>;

export const noFigure: Figure = { value: '–', raw: null };

export function dateFigure(date: Time | null): Figure {
  return { value: formatDay(date), raw: date };
}

export function decimalFigure(raw: number | null, decimals: number, unit = ''): Figure {
  return { value: formatDecimals(raw, decimals, unit), raw, form: { kind: 'number', decimals, unit } };
}

/** A figure that is good from one limit on and bad below another. */
export function judgedFigure(raw: number | null, decimals: number, unit: string, limits: ToneLimits): Figure {
  return {
    ...decimalFigure(raw, decimals, unit),
    ...toned(raw === null ? undefined : toneOf(asShown(raw, decimals), limits)),
  };
}

export function amountFigure(raw: number, unit: string): Figure {
  return { value: formatCompact(raw, unit), raw, form: { kind: 'amount', decimals: 1, unit: unit && ` ${unit}` } };
}

export function countFigure(count: number): Figure {
  return { value: String(count), raw: count, form: { kind: 'count', decimals: 0, unit: '' } };
}

/** A count of what should not be there at all. */
export function faultFigure(count: number): Figure {
  return { ...countFigure(count), tone: count > 0 ? 'bad' : 'good' };
}

/** The tone as a field that is absent without one. */
export function toned(tone: MetricValue['tone']): Pick<MetricValue, 'tone'> {
  return tone ? { tone } : {};
}
