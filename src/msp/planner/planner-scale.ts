import { useMemo } from 'react';
import { dayMs, monthStart, type Time, wallClockNow } from '../../basics/time';
import type { Schedule } from '../../core/schedule/schedule';
import { scheduleSpan } from '../../core/schedule/span';
import { type Timescale, timescaleOver } from '../../panes/gantt/timescale';
import { mspUiStore } from '../../state/msp-ui-store';

/** It is the very same scale for as long as edits leave the first and the last date alone. */
export function usePlannerScale(schedule: Schedule, paneWidth: number): Timescale {
  const pxPerDay = mspUiStore.useValue((state) => Math.max(leastPxPerDay, state.pxPerDay));
  const { origin, days } = plannedDays(schedule);
  return useMemo(() => timescaleOver(origin, days, pxPerDay, paneWidth), [origin, days, pxPerDay, paneWidth]);
}

/** The scales with which all of that fits on pages side by side, of one width: mostly a single one. */
export function printedScales(schedule: Schedule, width: number): Timescale[] {
  const { origin, days } = plannedDays(schedule);
  const pages = Math.ceil((days * leastPxPerDay) / width);
  const daysOnPage = Math.ceil(days / pages);
  return Array.from({ length: pages }, (_, place) =>
    timescaleOver(origin + place * daysOnPage * dayMs, daysOnPage, width / daysOnPage, width),
  );
}

/** Whole months from the first start on, and some weeks after the last finish. */
function plannedDays(schedule: Schedule): { origin: Time; days: number } {
  const span = scheduleSpan(schedule);
  const origin = monthStart(span?.start ?? wallClockNow());
  const end = Math.max(span?.finish ?? origin, origin + 60 * dayMs) + 30 * dayMs;
  return { origin, days: (end - origin) / dayMs };
}

/** In a narrower chart, bars could no longer be told apart or taken hold of. */
const leastPxPerDay = 3;

/** The date at the left edge of a planner that opens: work begins a little later, and so does what is still to be done. */
export function openingDate({ dataDate }: Schedule): Time | null {
  return dataDate === null ? null : dataDate - 14 * dayMs;
}
