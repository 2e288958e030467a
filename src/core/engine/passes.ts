import { roundTo } from '../../basics/numbers';
import { hourMs, type Time } from '../../basics/time';
import { nextWork, previousEnd, workBetween } from '../calendar/work-clock';
import { memberProject } from '../schedule/own-project';
import { type ScheduledWork, workEnd, workStart } from '../schedule/rest';
import {
  afterLag,
  boundsStart,
  countsFromFinish,
  finishMilestone,
  isAboutStart,
  type Network,
  startMilestone,
  type UnorderedNetwork,
} from './network';

/*
 * What a link allows, where work can begin and how long it takes is asked here for all: the two passes, the floats and
 * levelling.
 */

/**
 * The dates of each activity of a network, by position. Of a complete activity nothing remains but a point without
 * length, at the data date or where open predecessors push it: all its dates here but `earlyStart` are that point's.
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
  const { links, fixed, started, options, dataDates } = network;
  const a = links.from[l];
  if (!started[a]) return afterLag(network, l, (countsFromFinish(links.type[l]) ? finish : start)[a], links.lag[l]);
  const settled = links.settled.get(l);
  if (settled !== undefined) return settled;
  const ownStart = !fixed[a] && options.ssLagFrom === 'actual-start' ? dataDates[a] : start[a];
  const bound = afterLag(network, l, countsFromFinish(links.type[l]) ? finish[a] : ownStart, links.lag[l]);
  return Math.max(bound, links.heldUntil.get(l) ?? bound);
}

/** When the remaining work on an activity ends that begins at a time. */
export function endOfWork(network: UnorderedNetwork, a: number, start: Time): Time {
  return workEnd(workOn(network, a), start);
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
  const { clocks, durations, drivingWork, milestone } = network;
  const clock = clocks[a];
  const work = drivingWork[a];
  if (work) {
    // A machine that could run at night waits for the morning of the activity, or of its crew.
    const opening = Math.min(nextWork(clock, earliest), nextWork(work[0].clock, earliest));
    return Math.min(...work.map((own) => nextWork(own.clock, opening)));
  }
  if (milestone[a] === finishMilestone) {
    return previousEnd(clock, earliest) === earliest ? earliest : nextWork(clock, earliest);
  }
  return durations[a] > 0 || milestone[a] === startMilestone ? nextWork(clock, earliest) : earliest;
}

/** Where an activity ends that may not end after a time. */
function lastFinish(network: Network, { reached }: Dates, a: number, latest: Time): Time {
  const { clocks, drivingWork, milestone } = network;
  if (drivingWork[a]) return endOfWork(network, a, startOfWork(network, a, latest));
  if (milestone[a] === startMilestone && nextWork(clocks[a], latest) === latest) return latest;
  const end = previousEnd(clocks[a], latest);
  // Work that reaches a milestone on Sunday is not late for Monday, though the milestone's week has ended on Friday.
  return reached[a] > end && reached[a] <= latest ? reached[a] : end;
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
      remainingStart[a] = earlyFinish[a] = Math.max(dataDates[a], startBound, finishBound);
      continue;
    }

    // Where no data date bounds it, the project's start is that of work without predecessors.
    const isPlaced = !started[a] && dataDates[a] === Number.NEGATIVE_INFINITY && startBound > dataDates[a];
    let earliest = isPlaced ? startBound : Math.max(network.notBefore[a], startBound);
    if (started[a] && activity.suspendDate != null) {
      if (activity.resumeDate != null) earliest = Math.max(earliest, activity.resumeDate);
      else warnings.push(`${activity.code}: suspended with no resume date`);
    }
    // Before the bounds of the finish, which go by the duration: else each run would start from the last one's result.
    if (!milestone[a] && (started[a] || options.useExpectedFinish)) takeDurationFromDates(network, dates, a, earliest);
    if (finishBound > earliest) earliest = Math.max(earliest, startOfWork(network, a, finishBound));
    earliest = constrainedStart(network, a, earliest);

    if (milestone[a] === finishMilestone) {
      const isMandatory = network.constraints[a]?.type === 'mandatory-finish';
      const time = isMandatory ? Math.max(earliest, dataDates[a]) : firstStart(network, a, earliest);
      earlyStart[a] = earlyFinish[a] = remainingStart[a] = time;
      dates.reached[a] = Math.max(startBound, finishBound);
      continue;
    }
    const start = firstStart(network, a, earliest);
    remainingStart[a] = start;
    earlyStart[a] = started[a] ? activity.actualStart! : start;
    earlyFinish[a] = milestone[a] ? earlyStart[a] : endOfWork(network, a, start);
  }
}

/** The earliest start that an activity's constraint makes of the one that all else allows. */
function constrainedStart(network: Network, a: number, earliest: Time): Time {
  const { activities, started, constraints } = network;
  const constraint = constraints[a];
  switch (constraint?.type) {
    case 'start-on-or-after':
    case 'start-on':
      return Math.max(earliest, constraint.date);
    case 'finish-on-or-after':
    case 'finish-on':
      return Math.max(earliest, startOfWork(network, a, constraint.date));
    case 'mandatory-start':
      return constraint.date;
    case 'mandatory-finish': {
      const start = startOfWork(network, a, constraint.date);
      return started[a] ? Math.max(start, activities[a].actualStart!) : start;
    }
    default:
      return earliest;
  }
}

/** Lets an expected finish set what remains of an activity, and keeps a duration that only its dates have told. */
function takeDurationFromDates(network: Network, dates: Dates, a: number, earliest: Time): void {
  const { activities, clocks, durations, started, constraints, options } = network;
  const { expectedFinish, originalDurationHours, remainingDurationHours } = activities[a];
  if (options.useExpectedFinish && expectedFinish != null) {
    const constraint = constraints[a];
    const start = constraint && isAboutStart(constraint.type) ? constrainedStart(network, a, earliest) : earliest;
    const left = workBetween(clocks[a], start, expectedFinish);
    // Work that has not begun is not done because the day on which it was expected has passed.
    if (left <= 0 && !started[a]) return;
    durations[a] = Math.max(0, left);
    dates.remainingFromDates.set(a, roundHours(durations[a]));
  } else if (started[a] && originalDurationHours === null && remainingDurationHours === null) {
    dates.remainingFromDates.set(a, roundHours(durations[a]));
  }
}

function backwardPass(network: Network, dates: Dates): void {
  const { clocks, deadlines, fixed, manual, milestone, constraints, order } = network;
  const { earlyStart, earlyFinish, lateStart, lateFinish } = dates;

  for (let position = order.length - 1; position >= 0; position--) {
    const a = order[position];
    // The point of a complete activity may have been pushed beyond the finish, which is no reason to be late.
    const end = imposedFinish(network, a) ?? Math.max(dates.finishOf(a), earlyFinish[a]);
    let bound = Math.min(end, finishAllowed(network, a, lateStart, lateFinish));
    if (fixed[a]) {
      lateStart[a] = lateFinish[a] = bound;
      continue;
    }
    bound = Math.min(bound, deadlines[a]);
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
        bound = Math.min(bound, endOfWork(network, a, constraint.date));
    }
    lateFinish[a] = lastFinish(network, dates, a, bound);
    const work = workOn(network, a);
    if (manual[a] && !milestone[a]) work.duration = workBetween(clocks[a], earlyStart[a], earlyFinish[a]);
    lateStart[a] = workStart(work, lateFinish[a]);
  }
}

/** Each of several open projects keeps its must-finish-by date, unless late dates count from the latest finish of all. */
function imposedFinish({ schedule, members, options }: Network, a: number): Time | null | undefined {
  const project = options.floatBasis === 'opened-projects' ? schedule : memberProject(schedule, members[a]);
  return schedule.mustFinishBy ?? project.mustFinishBy;
}

/** The latest finish of an activity that keeps the given dates of its successors; infinity without any. */
export function finishAllowed(network: UnorderedNetwork, a: number, start: Float64Array, finish: Float64Array): Time {
  const { links } = network;
  let latest = Number.POSITIVE_INFINITY;
  for (let i = links.firstOutgoing[a]; i < links.firstOutgoing[a + 1]; i++) {
    const l = links.outgoing[i];
    if (links.overridden[l]) continue;
    const type = links.type[l];
    const bound = afterLag(network, l, (boundsStart(type) ? start : finish)[links.to[l]], -links.lag[l]);
    latest = Math.min(latest, countsFromFinish(type) ? bound : endOfWork(network, a, bound));
  }
  return latest;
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
  const { schedule, activities, deadlines, fixed, manual, order } = network;
  const { earlyStart, earlyFinish, remainingStart, lateFinish } = dates;
  const fromFinish = schedule.scheduleFrom === 'finish';

  for (let position = order.length - 1; position >= 0; position--) {
    const a = order[position];
    const { constraint, actualStart } = activities[a];
    const asked = constraint?.type === 'as-late-as-possible';
    if (!asked && !(fromFinish && !constraint)) continue;
    if (fixed[a] || manual[a] || actualStart !== null) continue;

    const end = fromFinish ? lateFinish[a] : dates.finishOf(a);
    const latest = Math.min(end, deadlines[a], finishAllowed(network, a, remainingStart, earlyFinish));
    const finish = lastFinish(network, dates, a, latest);
    const start = startOfWork(network, a, finish);
    if (asked && start < earlyStart[a]) continue;
    earlyStart[a] = remainingStart[a] = start;
    earlyFinish[a] = finish;
  }
}

/** Milliseconds as hours to two decimals. */
export function roundHours(ms: number): number {
  return roundTo(ms / hourMs, 2);
}
