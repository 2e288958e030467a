import type { Schedule } from '../../schedule/schedule';
import { basisTexts } from '../progress/basis';
import { weightsText } from '../progress/weights';
import type { MetricOptions } from './metric-value';
import { hasMeasure, projectMeasure } from './project-figures';

/** By what activities weigh in the figure of a metric: "By cost". Empty for one in which they have no weight. */
export function metricBasis(schedule: Schedule, id: string, { measure, basis = 'cost' }: MetricOptions = {}): string {
  if (weightedMetrics.has(id)) return weightsText(schedule, basis);
  if (id !== 'percentComplete' && id !== 'spi' && id !== 'cpi') return '';
  const used = projectMeasure(schedule, measure);
  if (hasMeasure(schedule, used)) return basisTexts[used];
  // Only progress can do without a budget.
  return id === 'percentComplete' ? weightsText(schedule, used) : '';
}

/** The shares of the weighted work, and what is made of them. */
export const weightedMetrics: ReadonlySet<string> = new Set([
  'actualPct',
  'blPlanPct',
  'estPlanPct',
  'sai',
  'blUtm',
  'estUtm',
  'estFtm',
  'actFtm',
  'gapFtm',
]);
