import type { Time } from '../../../basics/time';
import type { Activity } from '../../schedule/activity';
import type { Schedule } from '../../schedule/schedule';
import { baselineEnds, latestFinish } from '../../schedule/span';
import { daysLate } from '../lists/list-days';

/** The last day that the baseline has for some activities. */
export function latestBaselineFinish(activities: readonly Activity[]): Time | null {
  return baselineEnds(activities).finish;
}

/** How many days later than by the baseline the project finishes; null when it lacks either date. */
export function finishVarianceDays({ activities }: Schedule): number | null {
  return daysLate(latestFinish(activities), latestBaselineFinish(activities));
}
