import { useMemo, useState } from 'react';
import { dayMs, wallClockNow } from '../../basics/time';
import type { Schedule } from '../../core/schedule/schedule';
import { type UsageScale, type UsageUnit, usageScale } from '../../core/tasks/usage/usage-buckets';
import type { UsageSpan } from '../../core/tasks/usage/usage-loading';
import { mspUiStore } from '../../state/msp-ui-store';

/** The columns of a usage view: a day, a week or a month each. */
export interface UsageColumns extends UsageScale {
  unit: UsageUnit;
  /** Of each, in pixels. */
  width: number;
}

/** The columns for all work of the project, by the zoom of the layout; without any work, those around the status date. */
export function useUsageColumns(span: UsageSpan | null, { dataDate }: Schedule): UsageColumns {
  const unit = mspUiStore.useValue(({ pxPerDay }) => unitAt(pxPerDay));
  const [today] = useState(wallClockNow);
  const { first, last } = span ?? { first: dataDate ?? today, last: dataDate ?? today };
  return useMemo(() => usageColumns({ first, last }, unit), [first, last, unit]);
}

/** Zooms to the shortest periods of which all fit into a width in pixels, or else to months. */
export function zoomToWhole(span: UsageSpan, room: number): void {
  const units: UsageUnit[] = ['day', 'week'];
  const isWhole = (unit: UsageUnit) => usageColumns(span, unit).count * widths[unit] <= room;
  mspUiStore.setState({ pxPerDay: zooms[units.find(isWhole) ?? 'month'] });
}

const widths: Record<UsageUnit, number> = { day: 46, week: 70, month: 76 };
/** The scales of the chart, in pixels per day, that go with them. */
const zooms: Record<UsageUnit, number> = { day: 24, week: 12, month: 1.6 };

function unitAt(pxPerDay: number): UsageUnit {
  if (pxPerDay >= 14) return 'day';
  return pxPerDay >= 3 ? 'week' : 'month';
}

function usageColumns({ first, last }: UsageSpan, unit: UsageUnit): UsageColumns {
  return { ...usageScale(first - 7 * dayMs, last + 14 * dayMs, unit), unit, width: widths[unit] };
}
