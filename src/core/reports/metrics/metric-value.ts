import type { Schedule } from '../../schedule/schedule';
import type { WeightBasis } from '../progress/weights';
import type { MetricValue } from '../widget';

export interface MetricOptions {
  measure?: 'cost' | 'hours' | undefined;
  basis?: WeightBasis | undefined;
  /** The window of the metrics that look some days back or ahead. */
  days?: number | undefined;
}

/** A figure of a project by the id of its metric; without a value for an id that there is not. */
export function metricValue(_schedule: Schedule, id: string, _options: MetricOptions = {}): MetricValue {
  return { label: id, value: '–', raw: null };
}
