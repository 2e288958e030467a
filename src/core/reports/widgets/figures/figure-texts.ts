import type { Schedule } from '../../../schedule/schedule';
import { fillPlaceholders } from '../../dashboard/dashboard-texts';
import type { MetricValue, NumberForm } from '../../metrics/figures';
import { formatCompact, formatDecimals } from '../../texts';
import type { Tone } from '../../tones';
import type { FigureRow, Widget } from '../../widget';

/** A figure as a card shows it. */
export interface ShownFigure {
  text: string;
  tone?: Tone | undefined;
  hint?: string | undefined;
}

/** One of several figures of a card. */
export interface LabelledFigure extends ShownFigure {
  label: string;
  /** Stands beside the label. */
  rule?: string | undefined;
}

type NumberSettings = Pick<Widget, 'decimals' | 'prefix' | 'suffix'>;

/** The text of a figure, with the decimals that a widget asks for where they tell something: dates and counts have none. */
export function figureText({ raw, value, form }: MetricValue, settings: NumberSettings): string {
  const { decimals, prefix = '', suffix = '' } = settings;
  if (raw === null || decimals === undefined || !form || form.kind === 'count') return prefix + value + suffix;
  return numberFormat(form, settings)(toldNumber(raw, form));
}

/** The text of a figure that was typed. */
export function typedText(schedule: Schedule, { value }: FigureRow): string {
  return fillPlaceholders(value, schedule) || '–';
}

/** Tells numbers as the figure's own text does, but with the decimals, the prefix and the suffix of a widget. */
export function numberFormat(form: NumberForm, settings: NumberSettings): (told: number) => string {
  const { prefix = '', suffix = '' } = settings;
  const unit = suffix === '' ? form.unit : '';
  return (told) => {
    const isCompact = form.kind === 'amount' && (settings.decimals === undefined || Math.abs(told) >= 10_000);
    const text = isCompact ? formatCompact(told) : formatDecimals(told, decimalsOf(form, settings));
    return prefix + text + unit + suffix;
  };
}

/** The number that is read and judged: shares are told in per cent. */
export function toldNumber(raw: number, { kind }: NumberForm): number {
  return kind === 'share' ? raw * 100 : raw;
}

function decimalsOf(form: NumberForm, { decimals = form.decimals }: NumberSettings): number {
  return form.kind === 'count' ? 0 : decimals;
}
