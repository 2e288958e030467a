import { minuteMs, type Time } from '../../basics/time';
import { boundsStart, orderActivities, type UnorderedNetwork } from './network';
import { finishAllowed, finishOfWork, firstStart, linkBound, projectFinishes, startOfWork } from './passes';

/** Where the activities of a network stand, by position. */
export interface Places {
  start: Float64Array;
  finish: Float64Array;
}

/**
 * Tells of an activity whether its project still finishes when it did at first, from where the activity stands by then: its
 * successors follow it, unless they are held where they are.
 */
export function finishKeeper(
  network: UnorderedNetwork,
  places: Places,
  isHeld: (a: number) => boolean,
): (a: number) => boolean {
  const { links, fixed } = network;
  const finishOf = projectFinishes(network, places.finish);
  const last: Places = { start: places.start.slice(), finish: places.finish.slice() };
  const keepsFinish = (a: number) => {
    if (!fixed[a] && places.finish[a] > finishOf(a)) return false;
    for (let i = links.firstOutgoing[a]; i < links.firstOutgoing[a + 1]; i++) {
      const l = links.outgoing[i];
      if (links.overridden[l]) continue;
      const latest = boundsStart(links.type[l]) ? last.start : last.finish;
      if (linkBound(network, l, places.start, places.finish) > latest[links.to[l]]) return false;
    }
    return true;
  };

  /** How late one of the dates of an activity can be that the others don't follow. */
  const latestAlone = (dates: Float64Array, a: number, latest: Time) => {
    const date = dates[a];
    if (latest <= date) return date;
    const found = latestWithin(date, latest, (time) => {
      dates[a] = time;
      return keepsFinish(a);
    });
    dates[a] = date;
    return found;
  };

  const order = orderActivities(network);
  for (let position = order.length - 1; position >= 0; position--) {
    const a = order[position];
    if (isHeld(a)) continue;
    const allowed = finishAllowed(network, a, last.start, last.finish);
    const latest = Math.min(finishOf(a), allowed.finish);
    if (fixed[a]) {
      last.finish[a] = latestAlone(places.finish, a, latest);
      last.start[a] = latestAlone(places.start, a, Math.min(last.finish[a], allowed.start));
      continue;
    }
    const lastStart = firstStart(network, a, startOfWork(network, a, latest));
    const [start, finish] = [places.start[a], places.finish[a]];
    if (lastStart <= start) continue;
    const keepsFinishFrom = (earliest: Time) => {
      moveTo(network, places, a, earliest);
      return keepsFinish(a);
    };
    last.start[a] = latestWithin(start, lastStart, keepsFinishFrom);
    moveTo(network, places, a, last.start[a]);
    last.finish[a] = places.finish[a];
    [places.start[a], places.finish[a]] = [start, finish];
  }
  return keepsFinish;
}

/** Moves an activity to where it stands when it may not begin before a time, and its predecessors stay where they are. */
export function moveTo(network: UnorderedNetwork, { start, finish }: Places, a: number, earliest: Time): void {
  const { fixed, links } = network;
  let finishBound = Number.NEGATIVE_INFINITY;
  for (let i = links.firstIncoming[a]; i < links.firstIncoming[a + 1]; i++) {
    const l = links.incoming[i];
    if (links.overridden[l] || boundsStart(links.type[l])) continue;
    finishBound = Math.max(finishBound, linkBound(network, l, start, finish));
  }
  start[a] = fixed[a] ? earliest : firstStart(network, a, earliest);
  finish[a] = fixed[a] ? Math.max(earliest, finishBound) : finishOfWork(network, a, start[a], finishBound);
}

/**
 * The latest time up to which something holds, to the minute. Mostly that is the last one: only where links lead into a
 * time without work, counting back ends too late.
 */
function latestWithin(first: Time, last: Time, holds: (time: Time) => boolean): Time {
  if (holds(last)) return last;
  let [kept, tooLate] = [first, last];
  while (tooLate - kept > minuteMs) {
    const middle = Math.floor((kept + tooLate) / 2);
    if (holds(middle)) kept = middle;
    else tooLate = middle;
  }
  return kept;
}
