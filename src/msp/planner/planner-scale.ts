import { useMemo } from 'react';
import { dayMs, monthStart, type Time, wallClockNow } from '../../basics/time';
import type { Schedule } from '../../core/schedule/schedule';
import { scheduleSpan } from '../../core/schedule/span';
import { type Timescale, timescaleOver } from '../../panes/gantt/timescale';
import { mspUiStore } from '../../state/msp-ui-store';

/**
 * Whole months from the first start on, and some weeks after the last finish. It is the very same scale for as long as
 * edits leave these dates alone.
 */
export function usePlannerScale(schedule: Schedule, paneWidth: number): Timescale {
  const pxPerDay = mspUiStore.useValue((state) => Math.max(leastPxPerDay, state.pxPerDay));
  const span = scheduleSpan(schedule);
  const origin = monthStart(span?.start ?? wallClockNow());
  const end = Math.max(span?.finish ?? origin, origin + 60 * dayMs) + 30 * dayMs;
  return useMemo(
    () => timescaleOver(origin, (end - origin) / dayMs, pxPerDay, paneWidth),
    [origin, end, pxPerDay, paneWidth],
  );
}

/** In a narrower chart, bars could no longer be told apart or taken hold of. */
const leastPxPerDay = 3;

/** The date at the left edge of a planner that opens: work begins a little later, and so does what is still to be done. */
export function openingDate({ dataDate }: Schedule): Time | null {
  return dataDate === null ? null : dataDate - 14 * dayMs;
}
