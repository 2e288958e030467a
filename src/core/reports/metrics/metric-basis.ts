import type { Schedule } from '../../schedule/schedule';
import { basisTexts, usedBasis, weightsText } from '../progress/basis';
import type { MetricOptions } from './metric-value';
import { projectMeasure } from './project-figures';

/** By what activities weigh in the figure of a metric: "By cost". Empty for one in which they have no weight. */
export function metricBasis(schedule: Schedule, id: string, { measure, basis = 'cost' }: MetricOptions = {}): string {
  if (weighted.has(id)) return weightsText(schedule, basis);
  if (id !== 'percentComplete' && id !== 'spi' && id !== 'cpi') return '';
  const used = usedBasis(schedule, projectMeasure(schedule, measure));
  // Only progress can do without a budget.
  return used === 'duration' && id !== 'percentComplete' ? '' : basisTexts[used];
}

/** The shares of the weighted work, and what is made of them. */
const weighted: ReadonlySet<string> = new Set([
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
