import { makeId } from '../../basics/ids';
import { sameJson } from '../../basics/unchanged';
import type { WorkCalendar } from '../calendar/calendar';
import { defaultCalendar } from '../schedule/lookups';
import type { Schedule } from '../schedule/schedule';

/**
 * The calendars of a project with those that copied activities bring along, and the ids that these have here by the ids
 * that they had. The project's own calendar of the same name and week is taken instead, with its own holidays.
 */
export function withCopiedCalendars(
  schedule: Schedule,
  copied: readonly WorkCalendar[],
): { calendars: WorkCalendar[]; newIds: ReadonlyMap<string, string> } {
  let { calendars } = schedule;
  const newIds = new Map<string, string>();
  for (const source of copied) {
    // Where another week has its name, it goes by one with a number, under which it is found again the next time.
    for (let number = 1; !newIds.has(source.id); number++) {
      const name = number === 1 ? source.name : `${source.name} (${number})`;
      const namesakes = calendars.filter((own) => own.name === name);
      const alike = namesakes.filter(({ week }) => sameJson(week, source.week));
      const found = alike.find(({ id }) => id === source.id) ?? alike[0];
      if (found) newIds.set(source.id, found.id);
      if (namesakes.length > 0) continue;
      const brought = { ...source, id: makeId('cal'), name };
      // A project without calendars works on the standard one, which stays its default.
      calendars = [...(calendars.length > 0 ? calendars : [defaultCalendar(schedule)]), brought];
      newIds.set(source.id, brought.id);
    }
  }
  return { calendars, newIds };
}
