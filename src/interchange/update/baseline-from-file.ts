import { withBaseline } from '../../core/edits/baselines';
import type { Activity } from '../../core/schedule/activity';
import { type Agreed, agreementOn } from '../../core/schedule/baselines';
import type { Schedule } from '../../core/schedule/schedule';
import { counterparts, goByUid } from './counterparts';

/** Has a project held against the dates of another issue of it; `dropped` is how many activities only that one has. */
export function assignBaselineByCode(current: Schedule, other: Schedule): { schedule: Schedule; dropped: number } {
  const matches = counterparts(current, other);
  const stillThere = counterparts(other, current);
  const dropped = other.activities.filter(({ id, type }) => !stillThere.has(id) && type !== 'wbs-summary');
  // In another issue of a P6 project, an id may be that of another activity.
  const idOf = ({ id }: Activity) => (goByUid(current, other) ? id : null);
  const info = {
    name: `${other.projectCode} – ${other.projectName}`,
    dataDate: other.dataDate,
    leftOver: agreementOn(dropped.map((one) => ({ id: idOf(one), code: one.code, ...datesOf(one) }))),
  };
  const schedule = withBaseline(current, info, ({ id }) => {
    const match = matches.get(id);
    return match ? datesOf(match) : null;
  });
  return { schedule, dropped: dropped.length };
}

function datesOf(activity: Activity): Agreed {
  const { actualStart, start, baselineStart, actualFinish, finish, baselineFinish } = activity;
  return { start: actualStart ?? start ?? baselineStart, finish: actualFinish ?? finish ?? baselineFinish };
}
