import { useMemo } from 'react';
import { withCapital } from '../../basics/texts';
import type { ChartMarker } from '../../core/reports/chart-series';
import type { Schedule } from '../../core/schedule/schedule';
import { projectStore } from '../../state/project-store';
import { useWords } from '../../state/terms';

/** The line at the data date; null without one. */
export function useDataDateMarker({ dataDate }: Schedule): ChartMarker | null {
  const label = withCapital(useWords().dataDate);
  return useMemo(() => (dataDate === null ? null : { t: dataDate, label, color: '#1f6feb' }), [dataDate, label]);
}

/** The line at the playback date. It moves with the player, so only what draws it should ask for it. */
export function usePlaybackMarker(): ChartMarker {
  const time = projectStore.useValue((state) => state.time);
  return useMemo(() => ({ t: time, label: '', color: '#2e9d4f' }), [time]);
}
