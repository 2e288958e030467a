/*
 * Works out where a custom bar begins and ends for an activity. One function picks the two raw
 * dates for the kind of span, and the exported one turns them into a span only if both exist and
 * are in order.
 */
import type { DateSpan } from '../../basics/date-span';
import type { Time } from '../../basics/time';
import type { ColumnContext } from '../fields/column';
import type { Activity } from '../schedule/activity';
import { baselineBar } from '../schedule/bar-dates';
import { agreedOn } from '../schedule/baselines';
import { ownDataDate } from '../schedule/own-project';
import type { CustomBar } from './layout';

/** The custom bars that show a baseline. As in the bars of its own, a milestone of it has one date. */
export const baselineSpans: ReadonlySet<CustomBar['timescale']> = new Set(['baseline', 'bl2', 'bl3']);

/** The dates between which a custom bar lies for an activity; null when it has none there. */
export function customBarDates(
  span: CustomBar['timescale'],
  activity: Activity,
  context: ColumnContext,
): DateSpan | null {
  // The defaults replace only undefined; null passes through, so a missing date is null either
  // way.
  const { start = null, finish = null } = endsOf(span, activity, context) ?? {};
  // Equal dates are kept as a span of no length. A finish before the start gives no bar, as with
  // remaining work whose data date is already past its finish.
  return start !== null && finish !== null && finish >= start ? { start, finish } : null;
}

/**
 * Loose on purpose, so that endsOf can hand on dates that are missing and leave the check to its
 * caller.
 */
type Ends = Partial<Record<'start' | 'finish', Time | null | undefined>>;

function endsOf(span: CustomBar['timescale'], activity: Activity, context: ColumnContext): Ends | null {
  const { type, status, start, finish, lateFinish } = activity;
  const dataDate = ownDataDate(context.s, activity);
  switch (span) {
    case 'remaining': {
      if (status === 'complete') return null;
      const isBegun = status === 'in-progress' && dataDate !== null;
      // Work in progress goes on from the data date, or from its start if that is later: with a
      // data date of the 9th, a start on the 2nd gives the 9th and one on the 14th stays.
      return { start: isBegun ? Math.max(dataDate, start ?? dataDate) : start, finish };
    }
    case 'actual':
      // Work without an actual finish is drawn up to the data date.
      return { start: activity.actualStart, finish: activity.actualFinish ?? dataDate };
    case 'baseline':
      return baselineBar(activity);
    case 'bl2':
    case 'bl3': {
      const agreed = agreedOn(context[span], activity);
      // The dates come from the baseline, but the type is the one that the activity has now.
      return agreed && baselineBar({ type, baselineStart: agreed.start, baselineFinish: agreed.finish });
    }
    case 'late':
      return { start: activity.lateStart, finish: lateFinish };
    case 'float':
      // Float runs from the finish to the late finish, so negative float has its ends reversed and
      // yields no bar.
      return status === 'complete' ? null : { start: finish, finish: lateFinish };
    case 'current':
      return { start, finish };
  }
}
