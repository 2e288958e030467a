import { metricLabels } from '../metrics/metric-labels';
import type { MetricValue } from '../widget';

/** What explains a figure: the hint of its metric, or where there is no figure what the project lacks for one. */
export function figureHint(metric: string, { raw, hint }: MetricValue): string | undefined {
  if (hint || raw !== null) return hint;
  if (!Object.hasOwn(metricLabels, metric)) return 'This version does not know the figure.';
  return lacks.get(metric) ?? 'No activity has dates yet.';
}

const noBaseline = 'No activity has baseline dates.';
const lacks: ReadonlyMap<string, string> = new Map([
  ['spi', 'No work with a budget was planned up to the data date.'],
  ['cpi', 'Nothing has been spent yet.'],
  ['dataDate', 'The project has no data date.'],
  ['blStart', noBaseline],
  ['blFinish', noBaseline],
  ['blDuration', noBaseline],
  ['overrun', noBaseline],
]);
