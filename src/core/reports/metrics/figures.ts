import type { Time } from '../../../basics/time';
import { formatCompact, formatDecimals, reportDay } from '../texts';
import { type Tone, type ToneLimits, toneOf } from '../tones';

/** What every figure is computed into. */
export interface Figure {
  /** As it is shown; "–" when there is no figure. */
  value: string;
  raw: number | null;
  tone?: Tone;
  hint?: string;
  /** Absent for dates, and where there is no figure. */
  form?: NumberForm;
}

/** A figure under the name of its metric. */
export interface MetricValue extends Figure {
  label: string;
  /** What it goes by, in a few words, where figures of this name go by different rules. */
  rule?: string;
}

/** How the number of a figure is told: counts always whole, shares of 1 in per cent, large amounts in few signs. */
export interface NumberForm {
  kind: 'number' | 'count' | 'share' | 'amount';
  decimals: number;
  unit: string;
}

export const noFigure: Figure = { value: '–', raw: null };

export function dateFigure(date: Time | null): Figure {
  return { value: reportDay(date), raw: date };
}

export function decimalFigure(raw: number | null, decimals: number, unit = ''): Figure {
  return { value: formatDecimals(raw, decimals, unit), raw, form: { kind: 'number', decimals, unit } };
}

/** A figure that is good from one limit on and bad below another. */
export function judgedFigure(raw: number | null, decimals: number, unit: string, limits: ToneLimits): Figure {
  const tone = toneOf(raw, limits);
  return { ...decimalFigure(raw, decimals, unit), ...(tone && { tone }) };
}

/** The ratio of what is to what should be. */
export function indexFigure(raw: number | null, limits: ToneLimits): Figure {
  return judgedFigure(raw, 2, '', limits);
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
