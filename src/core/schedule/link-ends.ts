import type { Activity, Relationship } from './activity';

/** For each relationship the positions of its activities; -1 for one that is not in the list. */
export interface LinkEnds {
  from: Int32Array;
  to: Int32Array;
}

/**
 * Where the ends were last time. Between two calls a project hardly changes, so nearly every guess is right, and
 * checking one is several times faster than a look-up by id.
 */
let lastEnds: LinkEnds = { from: new Int32Array(0), to: new Int32Array(0) };

export function findLinkEnds(activities: readonly Activity[], relationships: readonly Relationship[]): LinkEnds {
  let positions: Map<string, number> | null = null;
  const find = (id: string, guess: number) => {
    if (guess >= 0 && guess < activities.length && activities[guess].id === id) return guess;
    positions ??= new Map(activities.map((activity, position) => [activity.id, position]));
    return positions.get(id) ?? -1;
  };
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
