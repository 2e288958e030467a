import type { Activity } from './activity';
import { dayHours } from './lookups';
import type { Schedule } from './schedule';

/** The one of some activities that has the least total float, in days of its own; null where none is known. */
export function leastFloat(
  schedule: Schedule,
  activities: readonly Activity[],
): { activity: Activity; hours: number; days: number } | null {
  let least: ReturnType<typeof leastFloat> = null;
  for (const activity of activities) {
    const hours = activity.totalFloatHours;
    if (hours === null) continue;
    const days = hours / dayHours(schedule, activity);
    if (least === null || days < least.days) least = { activity, hours, days };
  }
  return least;
}
