import type { Activity, Relationship } from './activity';
import { placeOfActivity } from './lookups';
import type { Assignment } from './resources';

/** For each relationship the positions of its activities; -1 for one that is not in the list. */
export interface LinkEnds {
  from: Int32Array;
  to: Int32Array;
}

export function findLinkEnds(activities: readonly Activity[], relationships: readonly Relationship[]): LinkEnds {
  return { from: findPredecessors(activities, relationships), to: findSuccessors(activities, relationships) };
}

const findPredecessors = placesFinder<Relationship>(({ predecessorId }) => predecessorId);
const findSuccessors = placesFinder<Relationship>(({ successorId }) => successorId);

/** For each assignment the position of its activity; -1 for one that is not in the list. */
export const findAssigned = placesFinder<Assignment>(({ activityId }) => activityId);

/**
 * Between two calls a project hardly changes, so nearly every position is that of the last time, and checking one is
 * several times faster than a look-up by id.
 */
function placesFinder<Item>(activityIdOf: (record: Item) => string) {
  let last = new Int32Array(0);
  return (activities: readonly Activity[], records: readonly Item[]): Int32Array => {
    const places = new Int32Array(records.length);
    for (let i = 0; i < places.length; i++) {
      const id = activityIdOf(records[i]);
      const guess = i < last.length ? last[i] : -1;
      const isRight = guess >= 0 && guess < activities.length && activities[guess].id === id;
      places[i] = isRight ? guess : (placeOfActivity(activities, id) ?? -1);
    }
    last = places;
    return places;
  };
}
