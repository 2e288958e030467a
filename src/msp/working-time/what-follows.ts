import { counted } from '../../basics/texts';
import { byId } from '../../core/schedule/lookups';
import type { Schedule } from '../../core/schedule/schedule';

/** What planners may not expect of the calendars that were changed, in a sentence; empty when there is nothing to say. */
export function whatFollows(before: Schedule, after: Schedule): string {
  const earlier = byId(before.calendars);
  const changed = after.calendars.filter((calendar) => (earlier.get(calendar.id) ?? calendar) !== calendar);
  const [recounted, ...more] = changed.filter(({ id, hoursPerDay }) => hoursPerDay !== earlier.get(id)!.hoursPerDay);
  if (more.length > 0) {
    return `In ${more.length + 1} calendars, a day now counts as many hours as their work weeks have on average.`;
  }
  return recounted ? `A day of "${recounted.name}" now counts ${counted(recounted.hoursPerDay, 'hour')}.` : '';
}
