import type { Activity } from './activity';
import { dayHours } from './lookups';
import type { Schedule } from './schedule';

/** The least total float of some activities, in days of the one that has it; null where none is known. */
export function leastFloatDays(schedule: Schedule, activities: readonly Activity[]): number | null {
  let least: number | null = null;
  for (const activity of activities) {
    if (activity.totalFloatHours === null) continue;
    const days = activity.totalFloatHours / dayHours(schedule, activity);
    if (least === null || days < least) least = days;
  }
  return least;
}
