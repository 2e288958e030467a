import { clamp, firstIndex } from '../../basics/numbers';
import type { Time } from '../../basics/time';
import type { ComboPeriod } from '../../core/reports/chart-series';

/**
 * The stretch of time that a chart shows. An end that nobody has moved lies at infinity, so that it follows the list of
 * periods; one that was moved keeps its time when months become weeks.
 */
export interface Zoom {
  from: Time;
  to: Time;
}

export const wholeRange: Zoom = { from: Number.NEGATIVE_INFINITY, to: Number.POSITIVE_INFINITY };

/** The places of the first and the last period that are shown. */
interface ShownPeriods {
  first: number;
  last: number;
}

/** The periods in a stretch of time: at least two, if there are as many. */
export function shownPeriods(periods: readonly ComboPeriod[], { from, to }: Zoom): ShownPeriods {
  const end = periods.length - 1;
  const first = clamp(
    firstIndex(periods, ({ t }) => t >= from),
    0,
    Math.max(0, end - 1),
  );
  const last = firstIndex(periods, ({ t }) => t >= to);
  return { first, last: clamp(last, Math.min(first + 1, end), end) };
}

/** The stretch that begins with the period at a place, or with the last one that leaves another to be shown. */
export function withFirstPeriod(periods: readonly ComboPeriod[], zoom: Zoom, place: number): Zoom {
  const first = Math.min(place, shownPeriods(periods, zoom).last - 1);
  return { ...zoom, from: first <= 0 ? wholeRange.from : periods[first].t0 };
}

export function withLastPeriod(periods: readonly ComboPeriod[], zoom: Zoom, place: number): Zoom {
  const last = Math.max(place, shownPeriods(periods, zoom).first + 1);
  return { ...zoom, to: last >= periods.length - 1 ? wholeRange.to : periods[last].t };
}
