import { formatCompact, formatDecimals } from '../charts';
import type { MetricValue, Widget } from '../widget';

/** A figure as a card shows it. */
export interface ShownFigure {
  text: string;
  tone?: MetricValue['tone'];
  hint?: string | undefined;
}

const dates: ReadonlySet<string> = new Set(['start', 'finish', 'blStart', 'blFinish', 'esFinish', 'dataDate']);
const amounts: ReadonlySet<string> = new Set(['bac', 'eac', 'vac', 'ev', 'ac']);

export function isDateMetric(metric: string): boolean {
  return dates.has(metric);
}

/** The number that is read and judged: the progress of a project is computed as a share, and told in per cent. */
export function toldNumber(metric: string, raw: number): number {
  return metric === 'percentComplete' ? raw * 100 : raw;
}

type NumberSettings = Pick<Widget, 'decimals' | 'prefix' | 'suffix'>;

/** The text of a figure, with the decimals that a widget asks for where they tell something: dates and counts have none. */
export function figureText(metric: string, figure: MetricValue, settings: NumberSettings): string {
  const { raw, value } = figure;
  const { decimals, prefix = '', suffix = '' } = settings;
  const isFixed = isDateMetric(metric) || metric === 'finishVariance' || /^\d+$/.test(value);
  if (raw === null || decimals === undefined || isFixed) return prefix + value + suffix;
  return numberFormat(metric, value, settings)(toldNumber(metric, raw));
}

/** Tells numbers of a metric as its own text does, but with the decimals, the prefix and the suffix of a widget. */
export function numberFormat(
  metric: string,
  ownText: string,
  { decimals = decimalsOf(ownText), prefix = '', suffix = '' }: NumberSettings,
): (told: number) => string {
  const unit = suffix === '' ? unitOf(ownText) : '';
  const isAmount = amounts.has(metric);
  return (told) => {
    const isLarge = isAmount && Math.abs(told) >= 10_000;
    return prefix + (isLarge ? formatCompact(told) + unit : formatDecimals(told, decimals, unit)) + suffix;
  };
}

/** How many decimals a figure is told with: 1 in "45.7%" and in "3 (4.2%)", none in "1.23M". */
export function decimalsOf(text: string): number {
  return /\.(\d+)(?![\dMk])/.exec(text)?.[1].length ?? 0;
}

/** What stands behind the number: hours, per cent or months. */
function unitOf(text: string): string {
  return /( h|%|(?<=\d)m)\)?$/.exec(text)?.[1] ?? '';
}
