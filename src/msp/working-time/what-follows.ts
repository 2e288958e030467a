import { byId } from '../../core/schedule/lookups';
import type { Schedule } from '../../core/schedule/schedule';
import { rowsOf } from '../../interchange/xer/rows';

/** What planners may not expect of the calendars that were changed, in sentences; empty when there is nothing to say. */
export function whatFollows(before: Schedule, after: Schedule): string {
  const earlier = byId(before.calendars);
  const changed = after.calendars.filter((calendar) => (earlier.get(calendar.id) ?? calendar) !== calendar);
  const sentences: string[] = [];
  const [recounted, ...more] = changed.filter(({ id, hoursPerDay }) => hoursPerDay !== earlier.get(id)!.hoursPerDay);
  if (more.length > 0) {
    sentences.push(
      `In ${more.length + 1} calendars, a day now counts as many hours as their work weeks have on average.`,
    );
  } else if (recounted) {
    sentences.push(`A day of "${recounted.name}" now counts ${recounted.hoursPerDay} hours.`);
  }
  // The writer keeps the calendars of the file, which say more than is read from them.
  const inFile = new Set(rowsOf(after.sourceXer ?? {}, 'CALENDAR').map((row) => row.clndr_id));
  if (changed.some(({ id }) => inFile.has(id))) {
    sentences.push('An XER export keeps the calendars as they were imported.');
  }
  return sentences.join(' ');
}
