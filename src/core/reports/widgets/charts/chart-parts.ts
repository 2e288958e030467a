import type { Time } from '../../../../basics/time';
import type { Schedule } from '../../../schedule/schedule';
import type { ChartMarker } from '../../chart-series';
import { reportDay } from '../../texts';

/** What charts say that would be drawn without anything in them. */
export const allSeriesHidden = 'All series of this chart are hidden.';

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
export function datedLabel(dataDate: Time | null): string {
  return `Data date ${reportDay(dataDate)}`;
}
