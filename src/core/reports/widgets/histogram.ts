import { remembered } from '../../../basics/remembered';
import type { Schedule } from '../../schedule/schedule';
import type { ChartMarker } from '../chart-series';
import { type ResourceProfile, resourceProfile } from '../resource-profile';
import { dataDateColors, dataDateMarkers } from './chart-texts';

export interface HistogramFigures extends ResourceProfile {
  /** What to say in place of the chart. */
  missing?: string;
  unit: string;
  marker: ChartMarker | undefined;
}

/** The hours of labour and equipment by week: as used up to the data date, then as forecast. */
export const histogramFigures = remembered((schedule: Schedule): HistogramFigures => {
  const profile = resourceProfile(schedule, null, false);
  return {
    ...profile,
    ...(profile.bars.length === 0 && { missing: 'No resource assignments to chart.' }),
    unit: 'h',
    marker: dataDateMarkers(schedule, dataDateColors.amounts)[0],
  };
});
