import { remembered } from '../../basics/remembered';
import type { Activity } from './activity';

/** What each activity is found by: its ID and its name, in small letters. */
export const searchedTexts = remembered((activities: readonly Activity[]) =>
  activities.map(({ code, name }) => `${code} ${name}`.toLowerCase()),
);

/** The first activities whose ID or name holds a typed text, in the order of the project; an empty text finds all. */
export function searchActivities(
  activities: readonly Activity[],
  typed: string,
  most: number,
  isOffered: (activity: Activity) => boolean,
): Activity[] {
  const wanted = typed.trim().toLowerCase();
  const texts = searchedTexts(activities);
  const found: Activity[] = [];
  for (let place = 0; place < activities.length && found.length < most; place++) {
    if (texts[place].includes(wanted) && isOffered(activities[place])) found.push(activities[place]);
  }
  return found;
}
