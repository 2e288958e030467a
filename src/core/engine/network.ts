import { entryOf } from '../../basics/grouping';
import type { Time } from '../../basics/time';
import { twentyFourHourCalendar } from '../calendar/calendar';
import {
  calendarReach,
  ReachError,
  type WorkClock,
  workAfter,
  workBefore,
  workBetween,
  workClock,
} from '../calendar/work-clock';
import { inWholeMinutes } from '../calendar/work-time';
import { calendarForLags, ofLagCalendar } from '../merged-projects/lag-calendar';
import { withOwn } from '../merged-projects/member-sources';
import {
  type Activity,
  type Constraint,
  type ConstraintType,
  isFixed,
  isScheduledByHand,
  isSummaryLike,
} from '../schedule/activity';
import { findLinkEnds } from '../schedule/activity-places';
import type { DrivingWork } from '../schedule/driving-work';
import { activityCalendar, isFromP6, memberCalendar, scheduleOptionsOf } from '../schedule/lookups';
import type { ScheduleOptions } from '../schedule/options';
import { activityMember, memberActivities, memberProject } from '../schedule/own-project';
import { remainingStart, scheduledWork } from '../schedule/rest';
import type { Schedule } from '../schedule/schedule';
import { earliestStart } from '../schedule/span';
import { tooLong } from '../schedule/too-long';
import { findLogicLoops, LogicLoopError } from './logic-loops';

/** Link types as numbers: the first letter pair is the predecessor's end, the second the successor's. */
const FS = 0;
const SS = 1;
const FF = 2;
const SF = 3;

/** Whether a type of link counts from the finish of its predecessor. */
export const countsFromFinish = (type: number) => type === FS || type === FF;
/** Whether a type of link bounds the start of its successor. */
export const boundsStart = (type: number) => type === FS || type === SS;

export const startMilestone = 1;
export const finishMilestone = 2;

interface DatedConstraint {
  type: ConstraintType;
  date: Time;
}

/**
 * What one scheduling run works on. Activities and links go by their position in plain arrays, times and durations
 * are milliseconds: a run touches hundreds of thousands of values and must not pay for a look-up at each.
 */
export interface Network {
  schedule: Schedule;
  options: ScheduleOptions;
  dataDate: Time;
  /**
   * From when what remains of each activity is done: several projects that are open as one keep their own data dates.
   * Minus infinity where unfinished work waits for none.
   */
  dataDates: Float64Array;
  /** The activities that the network schedules; summaries, levels of effort and inactive ones are not among them. */
  activities: Activity[];
  /** The keys of the projects that they belong to, when several are open as one. */
  members: (string | null)[];
  clocks: WorkClock[];
  /** The own calendar of those that are worked on by that of a resource, by position. */
  ownClocks: Map<number, WorkClock>;
  durations: Float64Array;
  /** What sets the length of those whose resources work at a pace of their own; null for all others. */
  drivingWork: (readonly DrivingWork[] | null)[];
  /**
   * Before this nothing is done on an activity: the data date, its actual start, or its project's planned start. Without
   * a data date to wait for, what has been done of it ends here, and links can place it earlier.
   */
  notBefore: Float64Array;
  /** Infinity for none. */
  deadlines: Float64Array;
  /** Complete with both actual dates. */
  fixed: Uint8Array;
  /** Pinned by hand and not started. */
  manual: Uint8Array;
  started: Uint8Array;
  /** To be done as late as possible. */
  late: Uint8Array;
  /** `startMilestone`, `finishMilestone` or 0. */
  milestone: Uint8Array;
  /** The dated constraints in force, the primary one of each activity and then the secondary one. */
  constraints: readonly [primary: (DatedConstraint | null)[], secondary: (DatedConstraint | null)[]];
  links: Links;
  /** Every activity after its predecessors. */
  order: Int32Array;
}

interface Links {
  count: number;
  /** Positions in the schedule's relationships. */
  relationship: Int32Array;
  from: Int32Array;
  to: Int32Array;
  type: Uint8Array;
  /** What is left of the lag at the data date. */
  lag: Float64Array;
  /** Only of links with a lag. */
  lagClock: WorkClock[];
  /** By link: an actual date after the data date, before which it does not count from its predecessor. */
  heldUntil: Map<number, Time>;
  /**
   * By link: the date from which it counts whatever becomes of its predecessor, which it lets take its time. Either there is
   * no data date to wait for, or the predecessor has begun and is ahead of that.
   */
  settled: Map<number, Time>;
  /** Links that progress on the successor has put out of force. */
  overridden: Uint8Array;
  /** The links into activity a are incoming[firstIncoming[a]] up to incoming[firstIncoming[a + 1]]. */
  incoming: Int32Array;
  firstIncoming: Int32Array;
  outgoing: Int32Array;
  firstOutgoing: Int32Array;
}

/** Prepares a schedule for its run; fails with a `LogicLoopError`. */
export function buildNetwork(schedule: Schedule, now: Time): Network {
  const network = buildUnorderedNetwork(schedule, now);
  const { activities, links } = network;
  const order = orderActivities(network);
  if (order.length < activities.length) {
    throw new LogicLoopError(findLogicLoops(links).map((loop) => loop.map((a) => activities[a])));
  }
  return { ...network, order };
}

/** A network whose links may lead back to their own start. */
export type UnorderedNetwork = Omit<Network, 'order'>;
type UnlinkedNetwork = Omit<UnorderedNetwork, 'links'>;

export function buildUnorderedNetwork(undated: Schedule, now: Time): UnorderedNetwork {
  const schedule = withDataDates(undated, now);
  const options = scheduleOptionsOf(schedule);

  /** The place in the network of each activity of the schedule; -1 for those that it does not hold. */
  const places = new Int32Array(schedule.activities.length).fill(-1);
  const activities = schedule.activities.filter((activity) => !isSummaryLike(activity) && !activity.inactive);
  const count = activities.length;
  const network: UnlinkedNetwork = {
    schedule,
    options,
    dataDate: schedule.dataDate!,
    activities,
    dataDates: new Float64Array(count),
    members: new Array(count),
    clocks: new Array(count),
    ownClocks: new Map(),
    durations: new Float64Array(count),
    drivingWork: new Array(count),
    notBefore: new Float64Array(count),
    deadlines: new Float64Array(count),
    fixed: new Uint8Array(count),
    manual: new Uint8Array(count),
    started: new Uint8Array(count),
    late: new Uint8Array(count),
    milestone: new Uint8Array(count),
    constraints: [new Array(count), new Array(count)],
  };
  for (let a = 0, position = 0; a < count; a++, position++) {
    const activity = activities[a];
    while (schedule.activities[position] !== activity) position++;
    places[position] = a;
    const member = activityMember(schedule, activity);
    const project = memberProject(schedule, member);
    const waits = !project.noStatusDate;
    const ownDate = project.dataDate!;
    const dataDate = waits ? ownDate : Number.NEGATIVE_INFINITY;
    network.members[a] = member;
    network.dataDates[a] = dataDate;
    const fixed = isFixed(activity);
    network.fixed[a] = fixed ? 1 : 0;
    network.manual[a] = isScheduledByHand(activity) ? 1 : 0;
    network.started[a] = activity.actualStart !== null && activity.status !== 'not-started' ? 1 : 0;
    network.milestone[a] =
      activity.type === 'milestone' ? startMilestone : activity.type === 'finish-milestone' ? finishMilestone : 0;
    const { constraint, secondaryConstraint } = activity;
    const isStarted = network.started[a] === 1;
    network.late[a] = constraint?.type === 'as-late-as-possible' ? 1 : 0;
    network.constraints[0][a] = constraint && constraintInForce(constraint, isStarted);
    network.constraints[1][a] = secondaryConstraint
      ? constraintInForce(inSecondPlace(secondaryConstraint), isStarted)
      : null;
    const work = scheduledWork(schedule, activity, dataDate);
    network.durations[a] = work.duration;
    network.drivingWork[a] = work.driving;
    network.clocks[a] = work.clock;
    if (activity.type === 'resource-dependent') {
      const ownClock = workClock(activityCalendar(schedule, activity));
      if (ownClock !== work.clock) network.ownClocks.set(a, ownClock);
    }
    network.deadlines[a] = activity.deadline ?? Number.POSITIVE_INFINITY;
    if (network.started[a]) {
      const begun = remainingStart(schedule, activity, activity.actualStart!);
      network.notBefore[a] = Math.max(dataDate, begun);
    } else network.notBefore[a] = startWithoutLinks(project, activity);
  }
  const linked = { ...network, links: buildLinks(schedule, network, places) };
  shortenElapsedLags(linked);
  return linked;
}

/** The schedule with a date to go by for each project: one without a data date goes on from where it begins. */
function withDataDates(schedule: Schedule, now: Time): Schedule {
  return withOwn(schedule, null, ({ dataDate }, key) =>
    dataDate == null ? { dataDate: earliestStart(memberActivities(schedule, key)) ?? now } : {},
  );
}

/** When an activity that has not begun does so in its project, which has a date to go by, if it waits for nothing else. */
export function startWithoutLinks(project: Partial<Schedule>, activity: Activity): Time {
  const dataDate = project.dataDate!;
  if (project.noStatusDate) return freeStart(activity, project.plannedStart ?? dataDate);
  return Math.max(dataDate, plannedStart(project) ?? dataDate);
}

/** In a project that is scheduled from its finish, the start is a result and holds nothing back. */
function plannedStart(project: Partial<Schedule>): Time | null | undefined {
  return project.scheduleFrom === 'finish' ? null : project.plannedStart;
}

/** Where work begins that waits for nothing: at the project's start, or on an earlier day that it is to start on. */
function freeStart({ constraint, secondaryConstraint }: Activity, projectStart: Time): Time {
  let first = projectStart;
  for (const one of [constraint, secondaryConstraint && inSecondPlace(secondaryConstraint)]) {
    const isDated = one?.type === 'start-on-or-after' || one?.type === 'start-on';
    if (isDated && one.date !== null) first = Math.min(first, one.date);
  }
  return first;
}

/** A dated constraint, unless the activity has begun, which leaves it only a finish that it must not miss. */
function constraintInForce({ type, date }: Constraint, isStarted: boolean): DatedConstraint | null {
  if (date == null || (isStarted && type !== 'finish-on' && type !== 'finish-on-or-before')) return null;
  return { type, date };
}

/** Beside another constraint, links hold as well as a mandatory one. */
function inSecondPlace({ type, date }: Constraint): Constraint {
  return { type: type === 'mandatory-start' ? 'start-on' : type === 'mandatory-finish' ? 'finish-on' : type, date };
}

/** Whether an activity that has not begun stands at the date of its constraint, whatever its links ask for. */
export function isMandatory({ constraints, manual }: UnorderedNetwork, a: number): boolean {
  const type = constraints[0][a]?.type;
  return (type === 'mandatory-start' || type === 'mandatory-finish') && !manual[a];
}

export function isAboutStart(type: ConstraintType): boolean {
  return type.startsWith('start-') || type === 'mandatory-start';
}

const aroundTheClock = workClock(twentyFourHourCalendar());

/** A time moved by working milliseconds on the lag's clock; negative ones go back. */
export function afterLag({ schedule, activities, links }: UnorderedNetwork, l: number, time: Time, lag: number): Time {
  if (lag === 0) return time;
  try {
    return lag > 0 ? workAfter(links.lagClock[l], time, lag) : workBefore(links.lagClock[l], time, -lag);
  } catch (error) {
    // A lead may be longer than anything: it only lets work begin earlier than all else does.
    if (links.lag[l] < 0 && error instanceof ReachError) return time + Math.sign(lag) * calendarReach;
    throw tooLong(error, schedule, [activities[links.from[l]], activities[links.to[l]]]);
  }
}

function buildLinks(schedule: Schedule, network: UnlinkedNetwork, places: Int32Array): Links {
  const { options, activities, members, clocks } = network;
  const ends = findLinkEnds(schedule.activities, schedule.relationships);
  const size = schedule.relationships.length;
  const links: Links = {
    count: 0,
    relationship: new Int32Array(size),
    from: new Int32Array(size),
    to: new Int32Array(size),
    type: new Uint8Array(size),
    lag: new Float64Array(size),
    lagClock: new Array(size),
    heldUntil: new Map(),
    settled: new Map(),
    overridden: new Uint8Array(size),
    incoming: new Int32Array(size),
    firstIncoming: new Int32Array(activities.length + 1),
    outgoing: new Int32Array(size),
    firstOutgoing: new Int32Array(activities.length + 1),
  };
  const projectClocks = new Map<string | null, WorkClock>();
  const projectClock = (member: string | null) =>
    entryOf(projectClocks, member, () => workClock(memberCalendar(schedule, member)));
  /** The resources that set the dates of work may have another clock than the activity, on whose calendar lags run. */
  const ownClock = (a: number) => {
    const activity = activities[a];
    const hasOther = activity.type === 'resource-dependent' || activity.elapsed;
    return hasOther ? workClock(calendarForLags(schedule, activity)) : clocks[a];
  };
  for (let r = 0; r < size; r++) {
    const from = ends.from[r] < 0 ? -1 : places[ends.from[r]];
    const to = ends.to[r] < 0 ? -1 : places[ends.to[r]];
    if (from < 0 || to < 0) continue;
    if (options.ignoreExternal && members[from] !== members[to]) continue;
    const link = schedule.relationships[r];
    const { type, lagHours } = link;
    const l = links.count++;
    links.relationship[l] = r;
    links.from[l] = from;
    links.to[l] = to;
    links.type[l] = type === 'FS' ? FS : type === 'SS' ? SS : type === 'FF' ? FF : SF;
    links.lag[l] = inWholeMinutes(lagHours);
    if (lagHours !== 0) {
      links.lagClock[l] = ofLagCalendar(schedule, link, members[to], {
        predecessor: ownClock(from),
        successor: ownClock(to),
        project: projectClock(members[to]),
        '24h': aroundTheClock,
      });
    }
    links.overridden[l] = isOverridden(network, to) ? 1 : 0;
    links.firstIncoming[to + 1]++;
    links.firstOutgoing[from + 1]++;
  }
  sortByActivity(links.to, links.count, links.firstIncoming, links.incoming);
  sortByActivity(links.from, links.count, links.firstOutgoing, links.outgoing);
  return links;
}

/** Whether an activity has no predecessor or no successor. */
export function hasOpenEnd({ firstIncoming, firstOutgoing }: Links, a: number): boolean {
  return firstIncoming[a] === firstIncoming[a + 1] || firstOutgoing[a] === firstOutgoing[a + 1];
}

/** Whether progress on its successor has put a link out of force. */
function isOverridden(network: UnlinkedNetwork, to: number): boolean {
  const { options, dataDates, fixed, started, milestone } = network;
  if (!started[to]) return false;
  // What comes after complete work goes by its actual finish, unless all that is open waits for the data date.
  if (fixed[to]) return options.outOfSequence !== 'retained-logic' || dataDates[to] === Number.NEGATIVE_INFINITY;
  // Nothing can put off a start milestone that has happened.
  return milestone[to] === startMilestone || options.outOfSequence === 'progress-override';
}

/** Of each lag that counts from something that has happened, leaves only what has not elapsed at the data date. */
function shortenElapsedLags(network: UnorderedNetwork): void {
  const { schedule, activities, members, fixed, started, notBefore, links, options, dataDates } = network;
  for (let l = 0; l < links.count; l++) {
    const from = links.from[l];
    const dataDate = dataDates[from];
    const isFromFinish = countsFromFinish(links.type[l]);
    if (!(isFromFinish ? fixed : started)[from]) continue;
    const actual = (isFromFinish ? activities[from].actualFinish : activities[from].actualStart)!;
    const lag = links.lag[l];
    if (dataDate === Number.NEGATIVE_INFINITY) {
      if (fixed[from] || options.ssLagFrom === 'actual-start') links.settled.set(l, actual);
      continue;
    }
    if (actual > dataDate && waitsForLaterActuals(memberProject(schedule, members[from]), options)) {
      links.heldUntil.set(l, lag < 0 ? afterLag(network, l, actual, lag) : actual);
    }
    const elapsed = lag > 0 && actual < dataDate ? workBetween(links.lagClock[l], actual, dataDate) : 0;
    links.lag[l] = Math.max(0, lag - elapsed);
    const isAhead = !fixed[from] && !isFromFinish && notBefore[from] > Math.max(actual, dataDate);
    if (isAhead && options.ssLagFrom === 'actual-start') {
      links.settled.set(l, Math.max(dataDate, links.heldUntil.get(l) ?? dataDate));
    }
  }
}

/**
 * Whether successors wait for an actual date that lies after the data date. P6 lets them do so only when it schedules
 * by actual dates, and a project that came from there has to keep its dates.
 */
export function waitsForLaterActuals(project: Partial<Schedule>, options = scheduleOptionsOf(project)): boolean {
  return !isFromP6(project) || options.outOfSequence === 'actual-dates';
}

/** Lists the links by activity, each activity's in their own order; `first` comes with the number of links of each. */
function sortByActivity(activityOf: Int32Array, count: number, first: Int32Array, sorted: Int32Array): void {
  for (let a = 1; a < first.length; a++) first[a] += first[a - 1];
  const next = first.slice();
  for (let l = 0; l < count; l++) sorted[next[activityOf[l]]++] = l;
}

/** Every activity after its predecessors, without those that sit on a logic loop or follow one. */
export function orderActivities({ activities, links }: UnorderedNetwork): Int32Array {
  const { firstIncoming, firstOutgoing, outgoing, to } = links;
  const order = new Int32Array(activities.length);
  const waitingFor = new Int32Array(activities.length);
  let ordered = 0;
  for (let a = 0; a < activities.length; a++) {
    waitingFor[a] = firstIncoming[a + 1] - firstIncoming[a];
    if (waitingFor[a] === 0) order[ordered++] = a;
  }
  for (let taken = 0; taken < ordered; taken++) {
    const a = order[taken];
    for (let i = firstOutgoing[a]; i < firstOutgoing[a + 1]; i++) {
      const successor = to[outgoing[i]];
      if (--waitingFor[successor] === 0) order[ordered++] = successor;
    }
  }
  return order.subarray(0, ordered);
}
