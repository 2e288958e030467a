import { roundTo } from '../../basics/numbers';
import { hourMs, type Time } from '../../basics/time';
import { nextWork, previousEnd, workAfter, workBefore, workBetween } from '../calendar/work-clock';
import type { Schedule } from '../schedule/schedule';
import {
  FF,
  FS,
  finishMilestone,
  lagClock,
  type Network,
  SF,
  SS,
  startMilestone,
  type UnorderedNetwork,
} from './network';

/** The dates of each activity of a network, by position. */
export interface Dates {
  earlyStart: Float64Array;
  earlyFinish: Float64Array;
  /** The early start of what remains: of a started activity, the day on which its work goes on. */
  remainingStart: Float64Array;
  lateStart: Float64Array;
  lateFinish: Float64Array;
  projectStart: Time;
  projectFinish: Time;
  /** Remaining durations in hours that follow from dates. */
  remainingFromDates: Map<number, number>;
}

/** Early and late dates of the whole network. Adds what the planner should look at to the warnings. */
export function computeDates(network: Network, schedule: Schedule, warnings: string[]): Dates {
  const count = network.activities.length;
  const dates: Dates = {
    earlyStart: new Float64Array(count),
    earlyFinish: new Float64Array(count),
    remainingStart: new Float64Array(count),
    lateStart: new Float64Array(count),
    lateFinish: new Float64Array(count),
    projectStart: network.dataDate,
    projectFinish: network.dataDate,
    remainingFromDates: new Map(),
  };
  forwardPass(network, dates, warnings);
  for (let a = 0; a < count; a++) {
    dates.projectStart = Math.min(dates.projectStart, dates.earlyStart[a]);
    dates.projectFinish = Math.max(dates.projectFinish, dates.earlyFinish[a]);
  }
  backwardPass(network, dates, schedule);
  placeAsLateAsPossible(network, dates, schedule);
  return dates;
}

/** A time moved by the lag of a link, forward or (for the way back) backward. */
export function addLag(network: UnorderedNetwork, l: number, time: Time, direction: 1 | -1 = 1): Time {
  const lag = network.links.lag[l] * direction;
  if (lag === 0) return time;
  return lag > 0 ? workAfter(lagClock(network, l), time, lag) : workBefore(lagClock(network, l), time, -lag);
}

function forwardPass(network: Network, dates: Dates, warnings: string[]): void {
  const { activities, clocks, durations, fixed, manual, started, milestone, constraints, links, order } = network;
  const { options, dataDate } = network;
  const { earlyStart, earlyFinish, remainingStart } = dates;
  const lagStart = options.ssLagFrom === 'early-start' ? remainingStart : earlyStart;

  for (let position = 0; position < order.length; position++) {
    const a = order[position];
    const activity = activities[a];
    const clock = clocks[a];
    if (fixed[a]) {
      earlyStart[a] = activity.actualStart!;
      remainingStart[a] = activity.actualStart!;
      earlyFinish[a] = activity.actualFinish!;
      continue;
    }
    if (manual[a]) {
      const start = activity.start!;
      const { finish } = activity;
      earlyStart[a] = start;
      remainingStart[a] = start;
      if (milestone[a]) earlyFinish[a] = start;
      else earlyFinish[a] = finish !== null && finish >= start ? finish : workAfter(clock, start, durations[a]);
      continue;
    }

    let startBound = Number.NEGATIVE_INFINITY;
    let finishBound = Number.NEGATIVE_INFINITY;
    for (let i = links.firstIncoming[a]; i < links.firstIncoming[a + 1]; i++) {
      const l = links.incoming[i];
      if (links.overridden[l]) continue;
      const type = links.type[l];
      const predecessor = links.from[l];
      const from = type === FS || type === FF ? earlyFinish[predecessor] : lagStart[predecessor];
      const bound = addLag(network, l, from);
      if (type === FS || type === SS) startBound = Math.max(startBound, bound);
      else finishBound = Math.max(finishBound, bound);
    }

    let earliest = Math.max(dataDate, startBound);
    if (started[a] && activity.suspendDate != null) {
      if (activity.resumeDate != null) earliest = Math.max(earliest, activity.resumeDate);
      else warnings.push(`${activity.code}: suspended with no resume date`);
    }
    const constraint = constraints[a];
    const type = constraint?.type;
    const date = constraint?.date ?? 0;
    if (type === 'start-on-or-after' || type === 'start-on') earliest = Math.max(earliest, date);
    if (finishBound > Number.NEGATIVE_INFINITY) {
      earliest = Math.max(earliest, workBefore(clock, finishBound, durations[a]));
    }
    if (type === 'finish-on-or-after' || type === 'finish-on') {
      earliest = Math.max(earliest, workBefore(clock, date, durations[a]));
    } else if (type === 'mandatory-start') {
      earliest = date;
    } else if (type === 'mandatory-finish') {
      earliest = workBefore(clock, date, durations[a]);
    }

    const isStartMilestone = milestone[a] === startMilestone;
    if (milestone[a] === finishMilestone) {
      const latest = Math.max(earliest, finishBound);
      const end = previousEnd(clock, latest);
      earlyStart[a] = earlyFinish[a] = remainingStart[a] = end < dataDate ? latest : end;
      continue;
    }
    if (options.useExpectedFinish && activity.expectedFinish != null && !isStartMilestone) {
      durations[a] = Math.max(0, workBetween(clock, nextWork(clock, earliest), activity.expectedFinish));
      dates.remainingFromDates.set(a, roundHours(durations[a]));
    }
    // Its dates are about to change, so what was read from them has to be kept.
    const isFromDates = activity.originalDurationHours === null && activity.remainingDurationHours === null;
    if (started[a] && isFromDates && !isStartMilestone && !dates.remainingFromDates.has(a)) {
      dates.remainingFromDates.set(a, roundHours(durations[a]));
    }
    const start = durations[a] > 0 || isStartMilestone ? nextWork(clock, earliest) : earliest;
    remainingStart[a] = start;
    earlyStart[a] = started[a] ? activity.actualStart! : start;
    earlyFinish[a] = isStartMilestone ? earlyStart[a] : workAfter(clock, start, durations[a]);
  }
}

function backwardPass(network: Network, dates: Dates, schedule: Schedule): void {
  const { activities, members, clocks, durations, fixed, manual, milestone, constraints, links, order } = network;
  const { earlyStart, earlyFinish, lateStart, lateFinish } = dates;
  const finishes = memberFinishes(network, dates);

  for (let position = order.length - 1; position >= 0; position--) {
    const a = order[position];
    if (fixed[a]) {
      lateStart[a] = earlyStart[a];
      lateFinish[a] = earlyFinish[a];
      continue;
    }
    const activity = activities[a];
    const clock = clocks[a];
    let bound = schedule.mustFinishBy ?? finishes.get(members[a]) ?? dates.projectFinish;
    for (let i = links.firstOutgoing[a]; i < links.firstOutgoing[a + 1]; i++) {
      const l = links.outgoing[i];
      if (movesSuccessor(network, l)) bound = Math.min(bound, finishAllowedBy(network, l, lateStart, lateFinish));
    }
    if (activity.deadline != null) bound = Math.min(bound, activity.deadline);
    const constraint = constraints[a];
    switch (constraint?.type) {
      case 'finish-on-or-before':
      case 'finish-on':
      case 'mandatory-finish':
        bound = Math.min(bound, constraint.date);
        break;
      case 'start-on-or-before':
      case 'start-on':
      case 'mandatory-start':
        bound = Math.min(bound, workAfter(clock, constraint.date, durations[a]));
    }
    if (milestone[a]) {
      lateStart[a] = lateFinish[a] = bound;
    } else {
      const duration = manual[a] ? workBetween(clock, earlyStart[a], earlyFinish[a]) : durations[a];
      lateFinish[a] = previousEnd(clock, bound);
      lateStart[a] = workBefore(clock, lateFinish[a], duration);
    }
  }
}

/**
 * Whether later work on the predecessor would move the successor. What cannot push an activity forward must not
 * bound the other one backward: a link that progress has put out of force, or one that counts from a start that
 * has already happened.
 */
export function movesSuccessor({ links, started, options }: Network, l: number): boolean {
  if (links.overridden[l]) return false;
  const countsFromStart = links.type[l] === SS || links.type[l] === SF;
  return !(countsFromStart && started[links.from[l]] && options.ssLagFrom === 'actual-start');
}

/** The latest finish of a link's predecessor that keeps the given dates of its successor. */
function finishAllowedBy(network: Network, l: number, start: Float64Array, finish: Float64Array) {
  const { links, clocks, durations } = network;
  const type = links.type[l];
  const successor = links.to[l];
  const predecessor = links.from[l];
  const to = type === FS || type === SS ? start[successor] : finish[successor];
  const bound = addLag(network, l, to, -1);
  return type === SS || type === SF ? workAfter(clocks[predecessor], bound, durations[predecessor]) : bound;
}

/** The latest early finish of each of several open projects, unless late dates count from the latest of all. */
function memberFinishes({ members, options }: Network, { earlyFinish }: Dates): Map<string | null, Time> {
  const finishes = new Map<string | null, Time>();
  if (options.floatBasis === 'opened-projects') return finishes;
  for (const [a, key] of members.entries()) {
    if (key !== null) finishes.set(key, Math.max(finishes.get(key) ?? Number.NEGATIVE_INFINITY, earlyFinish[a]));
  }
  return finishes;
}

/**
 * Moves the activities that are to happen late as far back as their successors, where those now stand, allow. One
 * that asks for it by constraint never comes before its forward dates; in a project that is scheduled from its
 * finish, the start has to give way.
 */
function placeAsLateAsPossible(network: Network, dates: Dates, schedule: Schedule): void {
  const { activities, clocks, durations, fixed, manual, started, milestone, links, order } = network;
  const { earlyStart, earlyFinish, remainingStart, lateFinish } = dates;
  const fromFinish = schedule.scheduleFrom === 'finish';
  /** Where the work of each activity stands now, whose start a successor's link holds on to. */
  const workStart = new Float64Array(activities.length);

  for (let position = order.length - 1; position >= 0; position--) {
    const a = order[position];
    const activity = activities[a];
    workStart[a] = started[a] ? remainingStart[a] : earlyStart[a];
    const asked = activity.constraint?.type === 'as-late-as-possible';
    if (!asked && !(fromFinish && !activity.constraint)) continue;
    if (fixed[a] || manual[a] || activity.actualStart !== null) continue;

    let finish = lateFinish[a];
    for (let i = links.firstOutgoing[a]; i < links.firstOutgoing[a + 1]; i++) {
      const l = links.outgoing[i];
      if (movesSuccessor(network, l)) finish = Math.min(finish, finishAllowedBy(network, l, workStart, earlyFinish));
    }
    let start = finish;
    if (!milestone[a]) {
      finish = previousEnd(clocks[a], finish);
      start = workBefore(clocks[a], finish, durations[a]);
    }
    if (asked && start < earlyStart[a]) continue;
    earlyStart[a] = workStart[a] = start;
    earlyFinish[a] = finish;
  }
}

/** Milliseconds as hours to two decimals. */
export function roundHours(ms: number): number {
  return roundTo(ms / hourMs, 2);
}
