import { roundTo } from '../../basics/numbers';
import { hourMs, type Time } from '../../basics/time';
import { nextWork, previousEnd, type WorkClock, workBetween } from '../calendar/work-clock';
import type { ConstraintType } from '../schedule/activity';
import { followsMsProject } from '../schedule/lookups';
import { memberProject } from '../schedule/own-project';
import { type ScheduledWork, workEnd, workStart } from '../schedule/rest';
import {
  afterLag,
  boundsStart,
  countsFromFinish,
  finishMilestone,
  isAboutStart,
  isMandatory,
  type Network,
  startMilestone,
  type UnorderedNetwork,
} from './network';

/*
 * What a link allows, where work can begin and how long it takes is asked here for all: the two passes, the floats and
 * levelling.
 */

/**
 * The dates of each activity of a network, by position. Of a complete activity nothing remains, but it hands on the dates
 * of open predecessors: all its dates here but `earlyStart` tell when what follows its start or its finish may begin.
 */
export interface Dates {
  /** Of a started activity, its actual start. */
  earlyStart: Float64Array;
  earlyFinish: Float64Array;
  /** The early start of what remains: of a started activity, the day on which its work goes on. */
  remainingStart: Float64Array;
  /** Of a finish milestone, the time at which its links are met. */
  reached: Float64Array;
  lateStart: Float64Array;
  lateFinish: Float64Array;
  /** Those that stand at a date of their own, a mandatory one or an expected finish: they have no free float. */
  pinned: Uint8Array;
  projectFinish: Time;
  finishOf: FinishOfProject;
  /** Remaining durations in hours that follow from dates. */
  remainingFromDates: Map<number, number>;
}

/** Early and late dates of the whole network. Adds what the planner should look at to the warnings. */
export function computeDates(network: Network, warnings: string[]): Dates {
  const count = network.activities.length;
  const dates: Dates = {
    earlyStart: new Float64Array(count),
    earlyFinish: new Float64Array(count),
    remainingStart: new Float64Array(count),
    reached: new Float64Array(count).fill(Number.NEGATIVE_INFINITY),
    lateStart: new Float64Array(count),
    lateFinish: new Float64Array(count),
    pinned: new Uint8Array(count),
    projectFinish: network.dataDate,
    finishOf: () => dates.projectFinish,
    remainingFromDates: new Map(),
  };
  forwardPass(network, dates, warnings);
  dates.projectFinish = finishOfAll(network, dates.earlyFinish);
  if (network.options.floatBasis !== 'opened-projects') dates.finishOf = projectFinishes(network, dates.earlyFinish);
  backwardPass(network, dates);
  placeAsLateAsPossible(network, dates);
  return dates;
}

/** The last finish that planners see, but no time before a data date that work waits for. */
export function finishOfAll(network: UnorderedNetwork, finish: Float64Array): Time {
  const { dataDate, dataDates } = network;
  let last = Number.NEGATIVE_INFINITY;
  for (let a = 0; a < finish.length; a++) last = Math.max(last, dataDates[a], shownFinish(network, finish, a));
  return last === Number.NEGATIVE_INFINITY ? dataDate : last;
}

/** The finish that planners see: of a complete activity, the actual one. */
export function shownFinish({ activities, fixed }: UnorderedNetwork, finish: Float64Array, a: number): Time {
  return fixed[a] ? activities[a].actualFinish! : finish[a];
}

/** The earliest time that a link allows at its successor, given from when to when the remaining work is done. */
export function linkBound(network: UnorderedNetwork, l: number, start: Float64Array, finish: Float64Array): Time {
  const { lag, lagClock, type } = network.links;
  const bound = afterLag(network, l, countedFrom(network, l, start, finish), lag[l]);
  // A day before a finish is the end of a day, not the beginning of the next one.
  return lag[l] < 0 && countsFromFinish(type[l]) && !boundsStart(type[l]) ? previousEnd(lagClock[l], bound) : bound;
}

/** The time at its predecessor from which a link counts its lag. */
export function countedFrom(network: UnorderedNetwork, l: number, start: Float64Array, finish: Float64Array): Time {
  const { links, fixed, started, options, dataDates } = network;
  const a = links.from[l];
  const isFromFinish = countsFromFinish(links.type[l]);
  if (!started[a]) return (isFromFinish ? finish : start)[a];
  const settled = links.settled.get(l);
  if (settled !== undefined) return settled;
  const ownStart = !fixed[a] && options.ssLagFrom === 'actual-start' ? dataDates[a] : start[a];
  const time = isFromFinish ? finish[a] : ownStart;
  return Math.max(time, links.heldUntil.get(l) ?? time);
}

/** When the remaining work on an activity ends that begins at a time. */
export function endOfWork(network: UnorderedNetwork, a: number, start: Time): Time {
  return workEnd(workOn(network, a), start);
}

/**
 * When the remaining work on an activity ends that begins at a time, and that links don't let end before another. Where
 * that lies in a time without work, it ends when the next work begins.
 */
export function finishOfWork(network: UnorderedNetwork, a: number, start: Time, earliest: Time): Time {
  const { clocks, drivingWork, milestone } = network;
  const end = endOfWork(network, a, start);
  const isMet = end >= earliest || milestone[a] || drivingWork[a] || isMandatory(network, a);
  return isMet ? end : nextWork(clocks[a], earliest);
}

/** When the remaining work on an activity has to begin that is to end at a time. */
export function startOfWork(network: UnorderedNetwork, a: number, end: Time): Time {
  return workStart(workOn(network, a), end);
}

function workOn({ schedule, activities, clocks, durations, drivingWork }: UnorderedNetwork, a: number): ScheduledWork {
  return { schedule, activity: activities[a], clock: clocks[a], duration: durations[a], driving: drivingWork[a] };
}

/** Where an activity begins that may not begin before a time. */
export function firstStart(network: UnorderedNetwork, a: number, earliest: Time): Time {
  const { clocks, ownClocks, drivingWork, milestone, started } = network;
  const clock = clocks[a];
  if (milestone[a] === finishMilestone && previousEnd(clock, earliest) === earliest) return earliest;
  const work = drivingWork[a];
  const ownClock = ownClocks.get(a) ?? clock;
  if (!work && (ownClock === clock || started[a])) return nextWork(clock, earliest);
  const whenOpenAt = (opening: Time) =>
    work ? Math.min(...work.map((own) => nextWork(own.clock, opening))) : nextWork(clock, opening);
  // A machine that could run at night waits for the morning of the activity or, under way, of its crew.
  if (work && started[a]) return whenOpenAt(Math.min(nextWork(clock, earliest), nextWork(work[0].clock, earliest)));
  // Counted back from a finish, a start is that of the resources after the last hours of the activity.
  const closing = previousEnd(ownClock, earliest);
  if (closing < earliest && whenOpenAt(closing) === earliest) return earliest;
  return whenOpenAt(nextWork(ownClock, earliest));
}

/** Where an activity ends that may not end after a time. */
function lastFinish(network: Network, { reached }: Dates, a: number, latest: Time): Time {
  const { clocks, ownClocks, constraints, drivingWork, milestone } = network;
  if (milestone[a] === startMilestone && nextWork(clocks[a], latest) === latest) return latest;
  const ownClock = ownClocks.get(a);
  const end = previousEnd(clocks[a], ownClock ? previousEnd(ownClock, latest) : latest);
  const work = drivingWork[a];
  if (work) return Math.max(...work.map((own) => previousEnd(own.clock, end)));
  // Work that reaches a milestone on Sunday is not late for Monday, though the milestone's week has ended on Friday. But a
  // constraint to that Monday makes it due on the Friday.
  const isInTime = reached[a] > end && reached[a] <= latest;
  const isDue = constraints.some((inForce) => inForce[a]?.date === latest && isDueDate(inForce[a].type));
  return isInTime && !isDue ? reached[a] : end;
}

function isDueDate(type: ConstraintType): boolean {
  return type === 'finish-on-or-before' || type === 'finish-on' || type === 'mandatory-finish';
}

function forwardPass(network: Network, dates: Dates, warnings: string[]): void {
  const { activities, fixed, manual, started, milestone, links, order, options, dataDates } = network;
  const { earlyStart, earlyFinish, remainingStart } = dates;

  for (let position = 0; position < order.length; position++) {
    const a = order[position];
    const activity = activities[a];
    if (manual[a]) {
      const start = activity.start!;
      const { finish } = activity;
      earlyStart[a] = start;
      remainingStart[a] = start;
      if (milestone[a]) earlyFinish[a] = start;
      else earlyFinish[a] = finish !== null && finish >= start ? finish : endOfWork(network, a, start);
      continue;
    }

    let startBound = Number.NEGATIVE_INFINITY;
    let finishBound = Number.NEGATIVE_INFINITY;
    for (let i = links.firstIncoming[a]; i < links.firstIncoming[a + 1]; i++) {
      const l = links.incoming[i];
      if (links.overridden[l]) continue;
      const bound = linkBound(network, l, remainingStart, earlyFinish);
      if (boundsStart(links.type[l])) startBound = Math.max(startBound, bound);
      else finishBound = Math.max(finishBound, bound);
    }
    if (fixed[a]) {
      earlyStart[a] = activity.actualStart!;
      remainingStart[a] = Math.max(dataDates[a], startBound);
      earlyFinish[a] = Math.max(remainingStart[a], finishBound);
      continue;
    }

    let notBefore = network.notBefore[a];
    // Where no data date bounds it, work also follows what lies before the project's start.
    if (startBound < notBefore && !started[a] && dataDates[a] === Number.NEGATIVE_INFINITY) {
      notBefore = firstOfPredecessors(network, a, earlyStart);
    }
    let earliest = Math.max(notBefore, startBound);
    if (started[a] && activity.suspendDate != null) {
      if (activity.resumeDate != null) earliest = Math.max(earliest, activity.resumeDate);
      else warnings.push(`${activity.code}: suspended with no resume date`);
    }
    // Before the bounds of the finish, which go by the duration: else each run would start from the last one's result.
    const isExpected =
      !milestone[a] &&
      (started[a] || options.useExpectedFinish) &&
      takeDurationFromDates(network, dates, a, earliest, finishBound);
    if (finishBound > earliest) earliest = Math.max(earliest, startOfWork(network, a, finishBound));
    earliest = constrainedStart(network, a, earliest, !isExpected);
    if (isMandatory(network, a)) dates.pinned[a] = 1;

    if (milestone[a] === finishMilestone) {
      const isHeld = network.constraints[0][a]?.type === 'mandatory-finish';
      const time = isHeld ? Math.max(earliest, dataDates[a]) : firstStart(network, a, earliest);
      earlyStart[a] = earlyFinish[a] = remainingStart[a] = time;
      dates.reached[a] = Math.max(startBound, finishBound);
      continue;
    }
    const start = firstStart(network, a, earliest);
    remainingStart[a] = start;
    earlyStart[a] = started[a] ? activity.actualStart! : start;
    earlyFinish[a] = milestone[a] ? earlyStart[a] : finishOfWork(network, a, start, finishBound);
  }
}

/** The project's start, or that of work before it whose successor an activity is: no lead reaches further back. */
function firstOfPredecessors({ links, notBefore }: Network, a: number, start: Float64Array): Time {
  let first = notBefore[a];
  for (let i = links.firstIncoming[a]; i < links.firstIncoming[a + 1]; i++) {
    const l = links.incoming[i];
    if (boundsStart(links.type[l])) first = Math.min(first, start[links.from[l]]);
  }
  return first;
}

/** The earliest start that an activity's constraints, or those about its start alone, make of the one that all else allows. */
function constrainedStart(network: Network, a: number, earliest: Time, withFinish: boolean): Time {
  let start = earliest;
  for (const inForce of network.constraints) {
    const constraint = inForce[a];
    if (!constraint || !(withFinish || isAboutStart(constraint.type))) continue;
    switch (constraint.type) {
      case 'start-on-or-after':
      case 'start-on':
        start = Math.max(start, constraint.date);
        break;
      case 'finish-on-or-after':
      case 'finish-on':
        start = Math.max(start, startOfWork(network, a, constraint.date));
        break;
      case 'mandatory-start':
        start = constraint.date;
        break;
      case 'mandatory-finish':
        start = startOfWork(network, a, constraint.date);
    }
  }
  return start;
}

/**
 * Lets an expected finish set what remains of an activity, unless a link asks for a later one, and keeps a duration that only
 * its dates have told. Says whether the expected finish holds.
 */
function takeDurationFromDates(network: Network, dates: Dates, a: number, earliest: Time, finishBound: Time): boolean {
  const { activities, clocks, durations, started, options } = network;
  const { expectedFinish, originalDurationHours, remainingDurationHours } = activities[a];
  if (options.useExpectedFinish && expectedFinish != null && finishBound <= expectedFinish) {
    dates.pinned[a] = 1;
    const left = workBetween(clocks[a], constrainedStart(network, a, earliest, false), expectedFinish);
    // Work that has not begun is not done because the day on which it was expected has passed.
    if (left <= 0 && !started[a]) return false;
    durations[a] = Math.max(0, left);
    dates.remainingFromDates.set(a, roundHours(durations[a]));
    return true;
  }
  if (started[a] && originalDurationHours === null && remainingDurationHours === null) {
    dates.remainingFromDates.set(a, roundHours(durations[a]));
  }
  return false;
}

function backwardPass(network: Network, dates: Dates): void {
  const { activities, clocks, deadlines, fixed, manual, started, milestone, constraints, order, options } = network;
  const { earlyStart, earlyFinish, lateStart, lateFinish } = dates;
  const isByActualDates = options.outOfSequence === 'actual-dates';
  /** What comes before an activity has to keep this: by actual dates, the start that work under way has had. */
  const neededStart = isByActualDates ? new Float64Array(lateStart.length) : lateStart;

  for (let position = order.length - 1; position >= 0; position--) {
    const a = order[position];
    // The point of a complete activity may have been pushed beyond the finish, which is no reason to be late.
    const end = imposedFinish(network, a) ?? Math.max(dates.finishOf(a), earlyFinish[a]);
    const allowed = finishAllowed(network, a, neededStart, lateFinish);
    let bound = Math.min(end, allowed.finish);
    if (fixed[a]) {
      // Back through it P6 counts as through a point, so what was to end with it is due before what starts with it.
      lateStart[a] = lateFinish[a] = neededStart[a] = Math.min(bound, allowed.start);
      continue;
    }
    const isHeld = isMandatory(network, a);
    bound = Math.min(isHeld ? Number.POSITIVE_INFINITY : bound, deadlines[a]);
    for (const inForce of constraints) {
      const constraint = inForce[a];
      switch (constraint?.type) {
        case 'finish-on-or-before':
        case 'finish-on':
        case 'mandatory-finish':
          bound = Math.min(bound, constraint.date);
          break;
        case 'start-on-or-before':
        case 'start-on':
        case 'mandatory-start':
          bound = Math.min(bound, endOfWork(network, a, constraint.date));
      }
    }
    lateFinish[a] = lastFinish(network, dates, a, bound);
    const work = workOn(network, a);
    if (manual[a] && !milestone[a]) work.duration = workBetween(clocks[a], earlyStart[a], earlyFinish[a]);
    lateStart[a] = workStart(work, lateFinish[a]);
    if (allowed.start < lateStart[a] && !isHeld && !milestone[a]) lateStart[a] = lastStart(clocks[a], allowed.start);
    neededStart[a] = isByActualDates && started[a] ? activities[a].actualStart! : lateStart[a];
  }
}

/** Where work begins that may not begin after a time: there, or where the work before that ends. */
function lastStart(clock: WorkClock, latest: Time): Time {
  return nextWork(clock, latest) === latest ? latest : previousEnd(clock, latest);
}

/**
 * Each of several open projects keeps its must-finish-by date, unless late dates count from the latest finish of all. One that is
 * scheduled from there always does.
 */
function imposedFinish({ schedule, members, options }: Network, a: number): Time | null | undefined {
  const own = memberProject(schedule, members[a]);
  const project = options.floatBasis === 'opened-projects' && own.scheduleFrom !== 'finish' ? schedule : own;
  return schedule.mustFinishBy ?? project.mustFinishBy;
}

/**
 * The latest start and the latest finish of an activity that keep the given dates of its successors; infinity where none
 * counts from there. Who begins in time is not in the way of the finish; what is complete has no work between the two.
 */
export function finishAllowed(
  network: UnorderedNetwork,
  a: number,
  start: Float64Array,
  finish: Float64Array,
): { start: Time; finish: Time } {
  const { links } = network;
  let latestStart = Number.POSITIVE_INFINITY;
  let latestFinish = Number.POSITIVE_INFINITY;
  for (let i = links.firstOutgoing[a]; i < links.firstOutgoing[a + 1]; i++) {
    const l = links.outgoing[i];
    if (links.overridden[l] || links.settled.has(l)) continue;
    const type = links.type[l];
    const bound = afterLag(network, l, (boundsStart(type) ? start : finish)[links.to[l]], -links.lag[l]);
    if (countsFromFinish(type)) latestFinish = Math.min(latestFinish, bound);
    else latestStart = Math.min(latestStart, bound);
  }
  if (latestStart < latestFinish && !network.fixed[a])
    latestFinish = Math.min(latestFinish, endOfWork(network, a, latestStart));
  return { start: latestStart, finish: latestFinish };
}

/** Tells the latest early finish of the project that an activity belongs to, or of all where they count as one. */
type FinishOfProject = (a: number) => Time;

/** Each of several open projects has its own finish. */
export function projectFinishes(network: UnorderedNetwork, finish: Float64Array): FinishOfProject {
  const { members } = network;
  const last = finishOfAll(network, finish);
  const finishes = new Map<string | null, Time>();
  for (let a = 0; a < members.length; a++) {
    const key = members[a];
    if (key === null) continue;
    const own = shownFinish(network, finish, a);
    finishes.set(key, Math.max(finishes.get(key) ?? own, own));
  }
  return finishes.size === 0 ? () => last : (a) => finishes.get(members[a]) ?? last;
}

/**
 * Moves the activities that are to happen late as far back as their successors, where those now stand, allow. One
 * that asks for it by constraint never comes before its forward dates, and waits for late successors even beyond its
 * own late finish. In a project that is scheduled from its finish, the start has to give way.
 */
function placeAsLateAsPossible(network: Network, dates: Dates): void {
  const { schedule, activities, clocks, deadlines, fixed, late, manual, members, milestone, order } = network;
  const { earlyStart, earlyFinish, remainingStart, lateFinish } = dates;

  for (let position = order.length - 1; position >= 0; position--) {
    const a = order[position];
    const fromFinish = memberProject(schedule, members[a]).scheduleFrom === 'finish';
    const asked = late[a] === 1;
    if (!asked && !fromFinish) continue;
    const { constraint, secondaryConstraint, actualStart } = activities[a];
    if ((!asked && (constraint || secondaryConstraint)) || fixed[a] || manual[a] || actualStart !== null) continue;

    const end = fromFinish ? lateFinish[a] : dates.finishOf(a);
    const left = finishAllowed(network, a, remainingStart, earlyFinish);
    const allowed = Math.min(deadlines[a], left.finish);
    let finish = lastFinish(network, dates, a, Math.min(end, allowed));
    // What nothing follows begins with the next work, even if all else has ended by then.
    if (asked && milestone[a] === startMilestone && !followsMsProject(memberProject(schedule, members[a]))) {
      const next = nextWork(clocks[a], finish);
      if (next <= allowed) finish = next;
    }
    let start = startOfWork(network, a, finish);
    if (left.start < start && !milestone[a]) start = lastStart(clocks[a], left.start);
    if (asked && start <= earlyStart[a]) continue;
    earlyStart[a] = remainingStart[a] = start;
    earlyFinish[a] = milestone[a] ? finish : endOfWork(network, a, start);
  }
}

/** Milliseconds as hours to two decimals. */
export function roundHours(ms: number): number {
  return roundTo(ms / hourMs, 2);
}
