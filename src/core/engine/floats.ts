import { roundTo } from '../../basics/numbers';
import type { Time } from '../../basics/time';
import { type WorkClock, workBetween } from '../calendar/work-clock';
import { defaultFloatPathCount, type FloatPathOptions, type ScheduleOptions } from '../schedule/options';
import { memberProject } from '../schedule/own-project';
import { afterLag, boundsStart, countsFromFinish, hasOpenEnd, type Network, type UnorderedNetwork } from './network';
import { countedFrom, type Dates, firstStart, roundHours } from './passes';

/** Floats in hours and the marks that follow from them; activities and links by position, NaN where there is none. */
export interface Floats {
  total: Float64Array;
  free: Float64Array;
  link: Float64Array;
  driving: Uint8Array;
  longestPath: Uint8Array;
  critical: Uint8Array;
  /** The number of the float path, 0 for none, and the place on it. */
  path: Int32Array;
  pathOrder: Int32Array;
}

export function computeFloats(network: Network, dates: Dates): Floats {
  const { activities, fixed, links, options } = network;
  const floats: Floats = {
    total: new Float64Array(activities.length).fill(Number.NaN),
    free: new Float64Array(activities.length).fill(Number.NaN),
    link: new Float64Array(links.count).fill(Number.NaN),
    driving: new Uint8Array(links.count),
    longestPath: new Uint8Array(activities.length),
    critical: new Uint8Array(activities.length),
    path: new Int32Array(activities.length),
    pathOrder: new Int32Array(activities.length),
  };
  for (let a = 0; a < activities.length; a++) {
    if (!fixed[a]) computeFloat(network, dates, floats, a);
    else measureLinks(network, dates, floats, a);
  }
  markLongestPath(network, dates, floats);
  for (let a = 0; a < activities.length; a++) {
    if (fixed[a]) continue;
    if (isCritical(options, floats.total[a], floats.longestPath[a] === 1, hasOpenEnd(links, a))) floats.critical[a] = 1;
  }
  if (options.floatPaths) numberFloatPaths(network, dates, floats, options.floatPaths);
  return floats;
}

/** Whether open work counts as critical by the options of its project, be its float worked out here or read from a file. */
export function isCritical(
  { criticalBy, criticalFloatHours, openEndsCritical }: ScheduleOptions,
  totalFloat: number,
  isOnLongestPath: boolean,
  isOpenEnd: boolean,
): boolean {
  if (criticalBy === 'longest-path' ? isOnLongestPath : totalFloat <= criticalFloatHours) return true;
  return openEndsCritical && isOpenEnd;
}

/** The working hours by which an activity can move without moving the end of the project. */
export function totalFloat(
  network: UnorderedNetwork,
  a: number,
  early: { start: Time; finish: Time },
  late: { start: Time; finish: Time },
): number {
  const { options } = network;
  const clock = floatClock(network, a);
  const ignored = Number.POSITIVE_INFINITY;
  const finishFloat = options.floatType === 'start' ? ignored : workBetween(clock, early.finish, late.finish);
  const startFloat = options.floatType === 'finish' ? ignored : workBetween(clock, early.start, late.start);
  return roundHours(Math.min(finishFloat, startFloat));
}

/** Float counts on the calendar of an activity, whoever works on it. */
function floatClock({ clocks, ownClocks }: UnorderedNetwork, a: number): WorkClock {
  return ownClocks.get(a) ?? clocks[a];
}

function computeFloat(network: Network, dates: Dates, floats: Floats, a: number): void {
  const { remainingStart, earlyFinish, lateStart, lateFinish } = dates;
  const early = { start: remainingStart[a], finish: earlyFinish[a] };
  floats.total[a] = totalFloat(network, a, early, { start: lateStart[a], finish: lateFinish[a] });
  const room = measureLinks(network, dates, floats, a);
  // Without successors, only the end of the project is in the way, whatever finish has been imposed on it.
  const free = Number.isFinite(room) ? room : workBetween(floatClock(network, a), earlyFinish[a], dates.finishOf(a));
  floats.free[a] = dates.pinned[a] ? 0 : Math.max(0, roundHours(free));
}

/**
 * Gives the links out of an activity their floats, and tells the least of them in milliseconds. A float is time in which the
 * activity could work on; a link drives if its successor could not have begun, or ended, any earlier. From the finish of a
 * project, it is the successor that drives.
 */
function measureLinks(network: Network, { remainingStart, earlyFinish }: Dates, floats: Floats, a: number): number {
  const { schedule, clocks, dataDates, fixed, links, members } = network;
  const clock = floatClock(network, a);
  const isFromFinish = memberProject(schedule, members[a]).scheduleFrom === 'finish';
  let least = Number.POSITIVE_INFINITY;
  for (let i = links.firstOutgoing[a]; i < links.firstOutgoing[a + 1]; i++) {
    const l = links.outgoing[i];
    if (links.overridden[l]) continue;
    // Paths lead through a complete activity only where it hands on the dates of open work.
    if (fixed[a] && (countsFromFinish(links.type[l]) ? earlyFinish : remainingStart)[a] <= dataDates[a]) continue;
    const to = links.to[l];
    const lag = links.lag[l];
    const date = (boundsStart(links.type[l]) ? remainingStart : earlyFinish)[to];
    const from = countedFrom(network, l, remainingStart, earlyFinish);
    const room = workBetween(clock, from, afterLag(network, l, date, -lag));
    // Resources may not be there yet when the hours of their activity begin.
    const isDriven = network.activities[to].type === 'resource-dependent';
    const isAlike = (lag === 0 && clock === clocks[to] && !isDriven) || isFromFinish;
    const wait = isAlike
      ? room
      : workBetween(clocks[to], firstStart(network, to, afterLag(network, l, from, lag)), date);
    least = Math.min(least, room);
    floats.link[l] = roundHours(room);
    floats.driving[l] = roundHours(wait) <= 0.01 ? 1 : 0;
  }
  return least;
}

/** From the activities that finish last, back along the links that set their dates, also through complete ones. */
function markLongestPath(
  { activities, fixed, links }: Network,
  { earlyFinish, projectFinish }: Dates,
  floats: Floats,
): void {
  let last = Number.NEGATIVE_INFINITY;
  for (let a = 0; a < activities.length; a++) if (!fixed[a]) last = Math.max(last, earlyFinish[a]);
  // A start milestone that is to be late may stand after all work.
  last = Math.min(last, projectFinish);
  const isReached = new Uint8Array(activities.length);
  const waiting: number[] = [];
  const reach = (a: number) => {
    if (isReached[a]) return;
    isReached[a] = 1;
    if (!fixed[a]) floats.longestPath[a] = 1;
    waiting.push(a);
  };
  for (let a = 0; a < activities.length; a++) if (!fixed[a] && earlyFinish[a] >= last) reach(a);
  for (let next = waiting.pop(); next !== undefined; next = waiting.pop()) {
    for (let i = links.firstIncoming[next]; i < links.firstIncoming[next + 1]; i++) {
      const l = links.incoming[i];
      if (floats.driving[l]) reach(links.from[l]);
    }
  }
}

/** Numbers the chains that lead to one activity: path 1 drives it, the others follow by their float. */
function numberFloatPaths(
  { activities, fixed, links, order }: Network,
  { earlyStart }: Dates,
  floats: Floats,
  { endActivityId, count }: FloatPathOptions,
): void {
  const end = activities.findIndex((activity) => activity.id === endActivityId);
  if (end < 0) return;
  const pathFloat = new Float64Array(activities.length).fill(Number.NaN);
  pathFloat[end] = 0;
  const found = [end];
  for (let position = order.length - 1; position >= 0; position--) {
    const a = order[position];
    if (a === end) continue;
    let least = Number.POSITIVE_INFINITY;
    for (let i = links.firstOutgoing[a]; i < links.firstOutgoing[a + 1]; i++) {
      const l = links.outgoing[i];
      const float = (floats.driving[l] ? 0 : floats.link[l]) + pathFloat[links.to[l]];
      if (float < least) least = float;
    }
    if (least === Number.POSITIVE_INFINITY) continue;
    pathFloat[a] = roundTo(least, 2);
    if (!fixed[a]) found.push(a);
  }

  const values = [...new Set(found.map((a) => pathFloat[a]))].sort((a, b) => a - b);
  const numbers = new Map(
    values.slice(0, Math.max(1, count ?? defaultFloatPathCount)).map((value, index) => [value, index + 1]),
  );
  const lengths = new Int32Array(numbers.size + 1);
  for (const a of found.sort((a, b) => earlyStart[a] - earlyStart[b])) {
    const path = numbers.get(pathFloat[a]);
    if (path === undefined || fixed[a]) continue;
    floats.path[a] = path;
    floats.pathOrder[a] = ++lengths[path];
  }
}
