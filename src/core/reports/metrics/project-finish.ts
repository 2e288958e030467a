import { roundTo } from '../../../basics/numbers';
import { dayMs, type Time } from '../../../basics/time';
import type { Activity } from '../../schedule/activity';
import type { Schedule } from '../../schedule/schedule';
import { baselineEnds, latestFinish } from '../../schedule/span';

/** The last day that the baseline has for some activities. */
export function latestBaselineFinish(activities: readonly Activity[]): Time | null {
  return baselineEnds(activities).finish;
}

/** How many days later than by the baseline the project finishes; null when it lacks either date. */
export function finishVarianceDays({ activities }: Schedule): number | null {
  const finish = latestFinish(activities);
  const planned = latestBaselineFinish(activities);
  return finish === null || planned === null ? null : roundTo((finish - planned) / dayMs, 0);
}
