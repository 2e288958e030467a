import type { Time } from '../../basics/time';
import { twentyFourHourCalendar, type WorkCalendar, weeklyHours } from '../calendar/calendar';
import { type WorkClock, workClock } from '../calendar/work-clock';
import { hoursToMs, workHoursBetween } from '../calendar/work-time';
import { activityMember } from '../portfolio/members';
import { type Activity, type Constraint, type ConstraintType, isMilestone, isSummaryLike } from '../schedule/activity';
import { findLinkEnds } from '../schedule/link-ends';
import { activityCalendar, byId, defaultCalendar } from '../schedule/lookups';
import { defaultScheduleOptions, type ScheduleOptions } from '../schedule/options';
import type { Schedule } from '../schedule/schedule';
import { earliestStart } from '../schedule/span';

/** Link types as numbers: the first letter pair is the predecessor's end, the second the successor's. */
export const FS = 0;
export const SS = 1;
export const FF = 2;
export const SF = 3;

export const startMilestone = 1;
export const finishMilestone = 2;

export interface DatedConstraint {
  type: ConstraintType;
  date: Time;
}

/**
 * What one scheduling run works on. Activities and links go by their position in plain arrays, times and durations
 * are milliseconds: a run touches hundreds of thousands of values and must not pay for a look-up at each.
 */
export interface Network {
  options: ScheduleOptions;
  projectClock: WorkClock;
  dataDate: Time;
  /** The activities that the network schedules; summaries, levels of effort and inactive ones are not among them. */
  activities: Activity[];
  /** The keys of the projects that they belong to, when several are open as one. */
  members: (string | null)[];
  clocks: WorkClock[];
  durations: Float64Array;
  /** Complete with both actual dates. */
  fixed: Uint8Array;
  /** Pinned by hand and not started. */
  manual: Uint8Array;
  started: Uint8Array;
  /** `startMilestone`, `finishMilestone` or 0. */
  milestone: Uint8Array;
  /** The dated constraints that still hold; progress settles those about the start. */
  constraints: (DatedConstraint | null)[];
  links: Links;
  /** Every activity after its predecessors. */
  order: Int32Array;
}

export interface Links {
  count: number;
  /** Positions in the schedule's relationships. */
  relationship: Int32Array;
  from: Int32Array;
  to: Int32Array;
  type: Uint8Array;
  lag: Float64Array;
  /** Links that progress on the successor has put out of force. */
  overridden: Uint8Array;
  /** The links into activity a are incoming[firstIncoming[a]] up to incoming[firstIncoming[a + 1]]. */
  incoming: Int32Array;
  firstIncoming: Int32Array;
  outgoing: Int32Array;
  firstOutgoing: Int32Array;
}

/** Links that lead back to their own start; nothing on the loop or after it can be dated. */
export class LogicLoopError extends Error {
  readonly activityCodes: string[];

  constructor(activityCodes: string[]) {
    const more = activityCodes.length > 12 ? ' …' : '';
    super(`Logic loop between: ${activityCodes.slice(0, 12).join(', ')}${more}`);
    this.activityCodes = activityCodes;
  }
}

/** Prepares a schedule for its run; fails with a `LogicLoopError`. */
export function buildNetwork(schedule: Schedule, now: Time): Network {
  const network = buildUnorderedNetwork(schedule, now);
  return { ...network, order: orderActivities(network.activities, network.links) };
}

/** A network whose links may lead back to their own start. */
export type UnorderedNetwork = Omit<Network, 'order'>;

export function buildUnorderedNetwork(schedule: Schedule, now: Time): UnorderedNetwork {
  const options = { ...defaultScheduleOptions, ...schedule.scheduleOptions };
  const byResources = resourceCalendars(schedule, byId(schedule.calendars));

  /** The place in the network of each activity of the schedule; -1 for those that it does not hold. */
  const places = new Int32Array(schedule.activities.length).fill(-1);
  const activities = schedule.activities.filter((activity) => !isSummaryLike(activity) && !activity.inactive);
  const count = activities.length;
  const network: Omit<Network, 'links' | 'order'> = {
    options,
    projectClock: workClock(defaultCalendar(schedule)),
    dataDate: schedule.dataDate ?? earliestStart(schedule.activities) ?? now,
    activities,
    members: activities.map((activity) => activityMember(schedule, activity)),
    clocks: new Array(count),
    durations: new Float64Array(count),
    fixed: new Uint8Array(count),
    manual: new Uint8Array(count),
    started: new Uint8Array(count),
    milestone: new Uint8Array(count),
    constraints: new Array(count),
  };
  for (let a = 0, position = 0; a < count; a++, position++) {
    const activity = activities[a];
    while (schedule.activities[position] !== activity) position++;
    places[position] = a;
    const calendar = byResources.get(activity.id) ?? activityCalendar(schedule, activity);
    network.clocks[a] = workClock(calendar);
    const fixed = isFixed(activity);
    network.fixed[a] = fixed ? 1 : 0;
    network.manual[a] =
      !fixed && activity.taskMode === 'manual' && activity.start !== null && activity.status === 'not-started' ? 1 : 0;
    network.started[a] = activity.actualStart !== null && activity.status !== 'not-started' ? 1 : 0;
    network.milestone[a] =
      activity.type === 'milestone' ? startMilestone : activity.type === 'finish-milestone' ? finishMilestone : 0;
    network.constraints[a] = activity.constraint && constraintInForce(activity.constraint, network.started[a] === 1);
    network.durations[a] = hoursToMs(engineDuration(activity, calendar, network.dataDate));
  }
  return { ...network, links: buildLinks(schedule, network, places) };
}

/** A dated constraint, unless the activity's own progress has settled it: a start that happened is a fact. */
function constraintInForce({ type, date }: Constraint, isStarted: boolean): DatedConstraint | null {
  const isAboutStart = type.startsWith('start-') || type === 'mandatory-start';
  return date == null || (isAboutStart && isStarted) ? null : { type, date };
}

/** A complete activity counts as such only with both actual dates. */
export function isFixed(activity: Activity): boolean {
  return activity.status === 'complete' && activity.actualStart !== null && activity.actualFinish !== null;
}

/**
 * The working hours that are scheduled for an activity: what remains of it, with its interruptions. Without any
 * duration it follows from the dates, of started work from the data date on.
 */
export function engineDuration(activity: Activity, calendar: WorkCalendar, dataDate: Time): number {
  if (isMilestone(activity) || isFixed(activity)) return 0;
  const original = activity.originalDurationHours;
  const remaining = activity.remainingDurationHours ?? original;
  if (remaining === null) {
    const { start, finish, status } = activity;
    if (start === null || finish === null) return 0;
    const from = status === 'not-started' ? start : Math.max(start, dataDate);
    return Math.max(0, workHoursBetween(calendar, from, finish));
  }
  let hours = Math.max(0, remaining);
  if (activity.splits) {
    const total = original ?? remaining;
    const done = activity.status === 'not-started' ? 0 : Math.max(0, total - remaining);
    for (const { at, gap } of activity.splits) if (gap > 0 && at > done && at < total) hours += gap;
  }
  return hours;
}

/** The calendar of each resource-dependent activity: of its driving resources, the one that works least in a week. */
export function resourceCalendars(
  schedule: Schedule,
  calendars: ReadonlyMap<string, WorkCalendar>,
): Map<string, WorkCalendar> {
  const chosen = new Map<string, WorkCalendar>();
  const dependent = new Set<string>();
  for (const { id, type } of schedule.activities) if (type === 'resource-dependent') dependent.add(id);
  if (dependent.size === 0) return chosen;
  const resources = new Map(schedule.resources.map((resource) => [resource.id, resource]));
  for (const { activityId, resourceId, drivesDates } of schedule.assignments) {
    if (drivesDates === false || !dependent.has(activityId)) continue;
    const resource = resources.get(resourceId);
    const calendar = resource?.calendarId && resource.type !== 'material' && calendars.get(resource.calendarId);
    if (!calendar) continue;
    const present = chosen.get(activityId);
    if (!present || weeklyHours(calendar) < weeklyHours(present)) chosen.set(activityId, calendar);
  }
  return chosen;
}

const aroundTheClock = workClock(twentyFourHourCalendar());

/** The clock on which the lag of a link is counted. */
export function lagClock({ options, projectClock, clocks, links }: UnorderedNetwork, l: number): WorkClock {
  switch (options.lagCalendar) {
    case 'successor':
      return clocks[links.to[l]];
    case '24h':
      return aroundTheClock;
    case 'project':
      return projectClock;
    default:
      return clocks[links.from[l]];
  }
}

function buildLinks(
  schedule: Schedule,
  { options, activities, members, fixed, started, milestone }: Omit<Network, 'links' | 'order'>,
  places: Int32Array,
): Links {
  const ends = findLinkEnds(schedule.activities, schedule.relationships);
  const size = schedule.relationships.length;
  const links: Links = {
    count: 0,
    relationship: new Int32Array(size),
    from: new Int32Array(size),
    to: new Int32Array(size),
    type: new Uint8Array(size),
    lag: new Float64Array(size),
    overridden: new Uint8Array(size),
    incoming: new Int32Array(size),
    firstIncoming: new Int32Array(activities.length + 1),
    outgoing: new Int32Array(size),
    firstOutgoing: new Int32Array(activities.length + 1),
  };
  const { outOfSequence, ignoreExternal } = options;
  for (let r = 0; r < size; r++) {
    const from = ends.from[r] < 0 ? -1 : places[ends.from[r]];
    const to = ends.to[r] < 0 ? -1 : places[ends.to[r]];
    if (from < 0 || to < 0) continue;
    if (ignoreExternal && members[from] !== members[to]) continue;
    const { type, lagHours } = schedule.relationships[r];
    const l = links.count++;
    links.relationship[l] = r;
    links.from[l] = from;
    links.to[l] = to;
    links.type[l] = type === 'FS' ? FS : type === 'SS' ? SS : type === 'FF' ? FF : SF;
    links.lag[l] = hoursToMs(lagHours);
    // Nothing can put off what has happened: a start milestone, or by option all work that has begun.
    const outOfForce = outOfSequence === 'progress-override' || (outOfSequence === 'actual-dates' && !fixed[from]);
    links.overridden[l] = started[to] && (outOfForce || milestone[to] === startMilestone) ? 1 : 0;
    links.firstIncoming[to + 1]++;
    links.firstOutgoing[from + 1]++;
  }
  sortByActivity(links.to, links.count, links.firstIncoming, links.incoming);
  sortByActivity(links.from, links.count, links.firstOutgoing, links.outgoing);
  return links;
}

/** Lists the links by activity, each activity's in their own order; `first` comes with the number of links of each. */
function sortByActivity(activityOf: Int32Array, count: number, first: Int32Array, sorted: Int32Array): void {
  for (let a = 1; a < first.length; a++) first[a] += first[a - 1];
  const next = first.slice();
  for (let l = 0; l < count; l++) sorted[next[activityOf[l]]++] = l;
}

function orderActivities(activities: readonly Activity[], links: Links): Int32Array {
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
  if (ordered < activities.length) {
    throw new LogicLoopError(activities.filter((_, a) => waitingFor[a] > 0).map((activity) => activity.code));
  }
  return order;
}
