import type { Time } from '../../basics/time';
import type { ColumnContext } from '../fields/column';
import type { Activity } from '../schedule/activity';
import { agreedOn } from '../schedule/baselines';
import type { CustomBar } from './layout';

/** The dates between which a custom bar lies for an activity; null when it has none there. */
export function customBarDates(
  span: CustomBar['timescale'],
  activity: Activity,
  context: ColumnContext,
): { start: Time; finish: Time } | null {
  const [start = null, finish = null] = endsOf(span, activity, context);
  return start !== null && finish !== null && finish >= start ? { start, finish } : null;
}

type Ends = readonly (Time | null | undefined)[];

function endsOf(span: CustomBar['timescale'], activity: Activity, context: ColumnContext): Ends {
  const { status, start, finish } = activity;
  const { dataDate } = context.s;
  switch (span) {
    case 'remaining':
      if (status === 'complete') return [];
      return [status === 'in-progress' && dataDate !== null ? Math.max(dataDate, start ?? dataDate) : start, finish];
    case 'actual':
      return [activity.actualStart, activity.actualFinish ?? dataDate];
    case 'baseline':
      return [activity.baselineStart, activity.baselineFinish];
    case 'bl2':
    case 'bl3': {
      const agreed = agreedOn(context[span], activity);
      return [agreed?.start, agreed?.finish];
    }
    case 'late':
      return [activity.lateStart, activity.lateFinish];
    case 'float':
      return status === 'complete' ? [] : [finish, activity.lateFinish];
    case 'current':
      return [start, finish];
  }
}
