import type { Schedule } from '../../schedule/schedule';
import type { ChartMarker } from '../chart-series';
import { formatDay } from '../texts';

/** What charts of the weighted progress say in place of themselves where no activity has a weight and dates. */
export const noWeightedActivities = 'No weighted activities.';

/** The same for a chart of which nothing is left to be drawn. */
export const allHidden = 'All series of this chart are hidden.';

export const dataDateColors = { amounts: '#1f6feb', progress: '#0b2a8a' } as const;

/** The line at the data date; none without one. */
export function dataDateMarkers(
  { dataDate }: Pick<Schedule, 'dataDate'>,
  color: string,
  label = 'Data date',
): readonly ChartMarker[] {
  return dataDate === null ? [] : [{ t: dataDate, label, color }];
}

/** "Data date 14-Mar-26". */
export function datedLabel(dataDate: number | null): string {
  return `Data date ${formatDay(dataDate)}`;
}
