import type { Activity, Relationship } from './activity';
import type { Assignment } from './resources';

/** For each relationship the positions of its activities; -1 for one that is not in the list. */
export interface LinkEnds {
  from: Int32Array;
  to: Int32Array;
}

/** Where the ends were last time. */
let lastEnds: LinkEnds = { from: new Int32Array(0), to: new Int32Array(0) };

export function findLinkEnds(activities: readonly Activity[], relationships: readonly Relationship[]): LinkEnds {
  const find = guessedPlaceFinder(activities);
  const count = relationships.length;
  const ends: LinkEnds = { from: new Int32Array(count), to: new Int32Array(count) };
  for (let r = 0; r < count; r++) {
    const { predecessorId, successorId } = relationships[r];
    ends.from[r] = find(predecessorId, r < lastEnds.from.length ? lastEnds.from[r] : -1);
    ends.to[r] = find(successorId, r < lastEnds.to.length ? lastEnds.to[r] : -1);
  }
  lastEnds = ends;
  return ends;
}

/** Where the activities of the assignments were last time. */
let lastAssigned = new Int32Array(0);

/** For each assignment the position of its activity; -1 for one that is not in the list. */
export function findAssigned(activities: readonly Activity[], assignments: readonly Assignment[]): Int32Array {
  const find = guessedPlaceFinder(activities);
  const places = new Int32Array(assignments.length);
  for (let i = 0; i < places.length; i++) {
    places[i] = find(assignments[i].activityId, i < lastAssigned.length ? lastAssigned[i] : -1);
  }
  lastAssigned = places;
  return places;
}

/**
 * Finds the position of an activity by its id. Between two calls a project hardly changes, so nearly every guess by the
 * last time is right, and checking one is several times faster than a look-up.
 */
function guessedPlaceFinder(activities: readonly Activity[]): (id: string, guess: number) => number {
  let positions: Map<string, number> | null = null;
  return (id, guess) => {
    if (guess >= 0 && guess < activities.length && activities[guess].id === id) return guess;
    positions ??= new Map(activities.map((activity, position) => [activity.id, position]));
    return positions.get(id) ?? -1;
  };
}
