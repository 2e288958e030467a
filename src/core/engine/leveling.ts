import { entryOf } from '../../basics/grouping';
import { resultOf, type Steps } from '../../basics/steps';
import { counted, nounFor } from '../../basics/texts';
import { dayMs, hourMs, type Time, wallClockNow } from '../../basics/time';
import { withList } from '../../basics/unchanged';
import { type WorkClock, workBetween, workClock } from '../calendar/work-clock';
import { distributionById, linear } from '../cost/curves';
import type { Activity } from '../schedule/activity';
import { drivingCalendar } from '../schedule/driving-work';
import { defaultLevelingOptions, type LevelingOptions } from '../schedule/options';
import type { Assignment } from '../schedule/resources';
import type { Schedule } from '../schedule/schedule';
import { latestFinish } from '../schedule/span';
import { isCritical, totalFloat } from './floats';
import { finishKeeper, moveTo, type Places } from './kept-finish';
import { levelingComparator } from './leveling-order';
import { boundsStart, buildUnorderedNetwork, hasOpenEnd, isMandatory, type UnorderedNetwork } from './network';
import { finishOfAll, linkBound, roundHours, startOfWork } from './passes';
import {
  addWork,
  DayFigures,
  hasLimit,
  hoursByDay,
  leveledResources,
  type ResourceDays,
  unitTolerance,
} from './resource-days';
import { spanSummaries } from './summaries';

export interface LevelingResult {
  schedule: Schedule;
  /** How many activities start later than before. */
  delayed: number;
  /** The Activity IDs of those that still ask for more than there is. */
  overloaded: string[];
  overloadedActivities: Activity[];
  projectFinish: Time;
  warnings: string[];
}

/** The search for free resources goes on for so long after the end of the project. */
const searchDays = 3 * 365;
/** One mistyped year must not make every search endless. */
const longestSearchDays = 30 * 365;
/** So many activities take some thousandths of a second. */
const placedInStep = 500;

/**
 * Delays activities of a scheduled project, the most important first, until no limited resource is asked for more than
 * it can deliver on a day. Nothing moves to an earlier date, and nothing that is held by a date moves. What is left of work
 * under way moves only if the work that it waits for does.
 */
export function levelResources(
  schedule: Schedule,
  options?: Partial<LevelingOptions>,
  now?: Time,
  words?: WarningWords,
): LevelingResult {
  return resultOf(levelInSteps(schedule, options, now, words));
}

/** What the user's layout calls things in a warning. */
interface WarningWords {
  activity: string;
  float: string;
  /** Says where resources get their limits. */
  setLimits: string;
  /** A single activity, if not by its Activity ID. */
  nameOf?: ((activity: Activity) => string) | undefined;
}

/** The same in steps, as it takes several times as long as a scheduling run. */
export function* levelInSteps(
  schedule: Schedule,
  options: Partial<LevelingOptions> = {},
  now: Time = wallClockNow(),
  words: WarningWords = { activity: 'activity', float: 'float', setLimits: 'Set limits in the Resources window.' },
): Steps<LevelingResult> {
  const settings = { ...defaultLevelingOptions, ...schedule.levelingOptions, ...options };
  const inTurn = new Set<number>();
  let leveler = new Leveler(schedule, settings, now, inTurn);
  if (!leveler.hasResources) {
    const why = schedule.resources.some((resource) => hasLimit(schedule, resource))
      ? 'Every resource with a max units per hour is left out of levelling. Whoever gets a new limit takes part.'
      : `No resource has a max units per hour, so there is nothing to level. ${words.setLimits}`;
    return leveler.result([why]);
  }
  yield 0;
  yield* leveler.run();
  // Once it is known which work under way has to wait, all is placed anew.
  for (let known = 0; inTurn.size > known; ) {
    known = inTurn.size;
    leveler = new Leveler(schedule, settings, now, inTurn);
    yield* leveler.run();
  }
  yield 1;
  return leveler.result(leveler.warnings(settings, words));
}

/** Whether a project goes by a levelling, even if that delays nothing at the moment. */
export function isLeveled({ activities }: Schedule): boolean {
  return activities.some(({ leveledDelayHours }) => leveledDelayHours != null);
}

/** Whether activities stand where levelling has moved them. */
export function hasDelays({ activities }: Schedule): boolean {
  return activities.some(({ leveledDelayHours }) => leveledDelayHours);
}

/**
 * A project that was scheduled and levelled once more. What is no longer delayed keeps a delay of no hours, by which the project
 * is still known to be levelled.
 */
export function stillLeveled(before: Schedule, leveled: Schedule): Schedule {
  const activities = leveled.activities.map((activity, place) => {
    const wasLeveled = before.activities[place].leveledDelayHours != null;
    return wasLeveled && activity.leveledDelayHours == null ? { ...activity, leveledDelayHours: 0 } : activity;
  });
  return withList(leveled, 'activities', activities);
}

/** The project without the delays of its last levelling. The dates stay until it is scheduled. */
export function withoutLeveling(schedule: Schedule): Schedule {
  return withList(schedule, 'activities', schedule.activities.map(withoutDelay));
}

/** What an activity asks of a resource. */
interface Demand {
  days: ResourceDays;
  assignments: Assignment[];
  /** The clock of the work: that of the activity, or the resource's own. */
  clock: WorkClock;
  /** The units in each working hour; null where there are more in some than in others. */
  rate: number | null;
}

const noDemands: readonly Demand[] = [];

/** What a resource has done on an activity. */
interface WorkDone {
  days: ResourceDays;
  activity: Activity;
  assignment: Assignment;
}

class Leveler implements Places {
  private readonly schedule: Schedule;
  private readonly options: LevelingOptions;
  private readonly network: UnorderedNetwork;
  private readonly latestFinish: Time;
  private readonly keepsFinish: (a: number) => boolean;
  private readonly resources: ReadonlyMap<string, ResourceDays>;
  private readonly demands: readonly (readonly Demand[])[];
  private readonly workDone: WorkDone[] = [];
  private readonly hours = new Map<WorkClock, DayFigures>();
  /**
   * The dates of the network's activities, by position; they change as activities are placed. As in the scheduling
   * run, a complete activity is a point that hands on the delays of its predecessors, and one that is under way starts
   * where its work goes on.
   */
  readonly start: Float64Array;
  readonly finish: Float64Array;
  private readonly moved: Uint8Array;
  /**
   * Work under way whose rest cannot keep its days, as the work that it waits for finds no room before them. It is placed in
   * its turn. What a run adds here holds from the next one on.
   */
  private readonly inTurn: Set<number>;
  private readonly overloaded: number[] = [];
  private placed = 0;

  constructor(schedule: Schedule, options: LevelingOptions, now: Time, inTurn: Set<number>) {
    this.schedule = schedule;
    this.options = options;
    this.inTurn = inTurn;
    this.network = buildUnorderedNetwork(schedule, now);
    const { activities, fixed, dataDates } = this.network;
    this.start = Float64Array.from(activities, (_, a) => this.scheduledStart(a));
    this.finish = Float64Array.from(activities, ({ finish }, a) =>
      fixed[a] ? dataDates[a] : (finish ?? this.start[a]),
    );
    this.moved = new Uint8Array(activities.length);
    this.keepExpectedSpans();
    this.latestFinish = this.projectFinish();
    this.keepsFinish = options.preserveFinish
      ? finishKeeper(this.network, this, (a) => isMandatory(this.network, a))
      : () => true;
    const { resourceIds } = options;
    const leveled = leveledResources(schedule);
    // Who is wanted by one of his records is wanted with all.
    const wanted = new Set((resourceIds ?? [...leveled.keys()]).map((id) => leveled.get(id)));
    this.resources = new Map([...leveled].filter(([, days]) => wanted.has(days)));
    this.demands = this.collectDemands();
  }

  /** Where the scheduling run has put what is left of an activity, which may have to wait for other work. */
  private scheduledStart(a: number): Time {
    const { activities, dataDates, fixed, notBefore, started } = this.network;
    const { start, finish } = activities[a];
    if (fixed[a]) return dataDates[a];
    const first = start ?? notBefore[a];
    return started[a] ? Math.max(dataDates[a], first, startOfWork(this.network, a, finish ?? first)) : first;
  }

  /** As the scheduling run counts it: without what it does not schedule. */
  private projectFinish(): Time {
    return finishOfAll(this.network, this.finish);
  }

  /** An expected finish has set the whole span of an activity; the gaps between its splits are within it. */
  private keepExpectedSpans(): void {
    const { activities, clocks, durations, options, started } = this.network;
    if (!options.useExpectedFinish) return;
    for (const [a, { expectedFinish, splits }] of activities.entries()) {
      if (expectedFinish == null || !splits || started[a]) continue;
      durations[a] = workBetween(clocks[a], this.start[a], this.finish[a]);
    }
  }

  get hasResources(): boolean {
    return this.resources.size > 0;
  }

  /** Places every activity after its predecessors, and among those that could be next the most important one. */
  *run(): Steps {
    const { activities, links } = this.network;
    const compare = levelingComparator(this.options, this.schedule);
    const startOf = (a: number) => activities[a].start ?? 0;
    const order = Array.from(activities, (_, a) => a).sort(
      (a, b) => startOf(a) - startOf(b) || compare(activities[a], activities[b]),
    );
    const rankOf = new Int32Array(order.length);
    for (let rank = 0; rank < order.length; rank++) rankOf[order[rank]] = rank;
    this.bookHeldWork(order);

    const waitingFor = Int32Array.from(activities, (_, a) => links.firstIncoming[a + 1] - links.firstIncoming[a]);
    const isReady = Uint8Array.from(order, (a) => (waitingFor[a] === 0 ? 1 : 0));
    let next = 0;
    while (true) {
      while (next < order.length && !isReady[next]) next++;
      if (next === order.length) break;
      isReady[next] = 0;
      const a = order[next];
      this.place(a);
      if (++this.placed % placedInStep === 0) yield this.placed / order.length;
      for (let i = links.firstOutgoing[a]; i < links.firstOutgoing[a + 1]; i++) {
        const successor = links.to[links.outgoing[i]];
        if (--waitingFor[successor] > 0) continue;
        isReady[rankOf[successor]] = 1;
        next = Math.min(next, rankOf[successor]);
      }
    }
  }

  /**
   * All else has to find its place around what cannot move, and around the days on which its resources have worked already.
   * Those before a resource has anything left that can be placed are of no interest.
   */
  private bookHeldWork(order: readonly number[]): void {
    const nextWork = new Map<ResourceDays, Time>();
    for (const a of order) {
      if (this.demands[a].length === 0) continue;
      if (this.isHeld(a)) {
        if (this.lastFullDay(a) !== null) this.overloaded.push(a);
        this.book(a);
        continue;
      }
      for (const { days } of this.demands[a]) {
        if (this.start[a] < (nextWork.get(days) ?? Number.POSITIVE_INFINITY)) nextWork.set(days, this.start[a]);
      }
    }
    for (const { days, activity, assignment } of this.workDone) {
      const end = activity.actualFinish ?? Number.POSITIVE_INFINITY;
      const next = nextWork.get(days);
      if (next !== undefined && end > next) addWork('done', days.booked, this.schedule, activity, assignment);
    }
  }

  private place(a: number): void {
    if (this.network.fixed[a] || !this.isPinned(a)) this.followPredecessors(a);
    if (this.demands[a].length === 0) return;
    if (this.isHeld(a)) {
      if (this.moved[a]) this.inTurn.add(a);
      return;
    }
    this.findRoom(a);
    this.book(a);
  }

  private book(a: number): void {
    this.eachDay(a, ({ booked }, day, units) => {
      booked.add(day, units);
      return true;
    });
  }

  /** Whether no resource moves an activity. */
  private isHeld(a: number): boolean {
    return this.isPinned(a) || (this.network.started[a] === 1 && !this.inTurn.has(a));
  }

  /** Whether an activity keeps its dates whatever happens around it. */
  private isPinned(a: number): boolean {
    const { activities, manual } = this.network;
    return manual[a] === 1 || isMandatory(this.network, a) || activities[a].status === 'complete';
  }

  /** Moves an activity to where the links from its delayed predecessors allow it. */
  private followPredecessors(a: number): void {
    const { links } = this.network;
    let earliest = this.start[a];
    let finishBound = this.finish[a];
    for (let i = links.firstIncoming[a]; i < links.firstIncoming[a + 1]; i++) {
      const l = links.incoming[i];
      if (!this.moved[links.from[l]] || links.overridden[l]) continue;
      const bound = linkBound(this.network, l, this.start, this.finish);
      if (boundsStart(links.type[l])) earliest = Math.max(earliest, bound);
      else finishBound = Math.max(finishBound, bound);
    }
    if (finishBound <= this.finish[a] && earliest === this.start[a]) return;
    // What began with complete work does not wait for its finish.
    const isLater = finishBound > this.finish[a] && !this.network.fixed[a];
    if (isLater) earliest = Math.max(earliest, startOfWork(this.network, a, finishBound));
    this.moveTo(a, earliest);
  }

  private moveTo(a: number, earliest: Time): void {
    moveTo(this.network, this, a, earliest);
    this.moved[a] = 1;
  }

  /** Moves an activity to the first day from which its resources are free; it stays where it is when there is none. */
  private findRoom(a: number): void {
    const { lateStart } = this.network.activities[a];
    const [start, finish, moved] = [this.start[a], this.finish[a], this.moved[a]];
    const lastStart = Math.min(
      Math.min(this.latestFinish, start + longestSearchDays * dayMs) + searchDays * dayMs,
      this.options.levelWithinFloat && lateStart != null ? lateStart : Number.POSITIVE_INFINITY,
    );
    if (!this.isTooMuchAlone(a)) {
      for (let full = this.lastFullDay(a); ; full = this.lastFullDay(a)) {
        if (full === null) return;
        // A later start that still covers the full day would ask no less of it, so the search goes on behind it.
        this.moveTo(a, (full + 1) * dayMs);
        if (this.start[a] > lastStart || !this.keepsFinish(a)) break;
      }
    }
    this.overloaded.push(a);
    [this.start[a], this.finish[a], this.moved[a]] = [start, finish, moved];
  }

  private isTooMuchAlone(a: number): boolean {
    let isTooMuch = false;
    this.eachDay(a, (days, day, units) => {
      const capacity = days.capacity.at(day);
      isTooMuch ||= capacity > 0 && units > capacity + unitTolerance;
      return !isTooMuch;
    });
    return isTooMuch;
  }

  /** The last day on which a resource of the activity has not enough left; null when all have. */
  private lastFullDay(a: number): number | null {
    let full = Number.NEGATIVE_INFINITY;
    this.eachDay(a, ({ booked, capacity }, day, units) => {
      if (day > full && booked.at(day) + units > capacity.at(day) + unitTolerance) full = day;
      return day > full;
    });
    return full === Number.NEGATIVE_INFINITY ? null : full;
  }

  /**
   * Visits the days on which each resource works on an activity, the last first, until the visitor has seen enough of that
   * resource.
   */
  private eachDay(a: number, visit: (days: ResourceDays, day: number, units: number) => boolean): void {
    const from = this.start[a];
    const to = this.finish[a];
    const first = Math.floor(from / dayMs);
    const last = Math.ceil(to / dayMs) - 1;
    for (const demand of this.demands[a]) {
      const { clock, days, rate } = demand;
      if (rate === null) {
        for (const [day, units] of this.unevenDays(a, demand)) if (!visit(days, day, units)) break;
        continue;
      }
      const wholeDays = entryOf(this.hours, clock, () => hoursByDay(clock));
      for (let day = last; day >= first; day--) {
        const start = day * dayMs;
        const isWhole = from <= start && to >= start + dayMs;
        const hours = isWhole
          ? wholeDays.at(day)
          : workBetween(clock, Math.max(from, start), Math.min(to, start + dayMs)) / hourMs;
        if (hours > 0 && !visit(days, day, rate * hours)) break;
      }
    }
  }

  /** The units of each day, the last first. Curves, plans by period and pauses move along with their activity. */
  private unevenDays(a: number, { assignments }: Demand): [day: number, units: number][] {
    const activity = { ...this.network.activities[a], ...this.datesOf(a) };
    // Of work under way, the dates in its project tell when it goes on.
    const schedule = { ...this.schedule, activities: [activity] };
    const asked = new DayFigures(() => 0);
    for (const assignment of assignments) addWork('left', asked, schedule, activity, assignment);
    return [...asked.entries()].sort(([one], [other]) => other - one);
  }

  private collectDemands(): (readonly Demand[])[] {
    const { activities } = this.network;
    const places = new Map(activities.map(({ id }, a) => [id, a]));
    const demands: (readonly Demand[])[] = activities.map(() => noDemands);
    for (const assignment of this.schedule.assignments) {
      const { activityId, resourceId, actualQty, remainingQty } = assignment;
      const days = this.resources.get(resourceId);
      const a = places.get(activityId);
      if (!days || a === undefined) continue;
      if (actualQty > 0) this.workDone.push({ days, activity: activities[a], assignment });
      if (activities[a].status === 'complete') continue;
      const { clock, hours } = this.workOf(a, assignment);
      if (remainingQty <= 0 || hours <= unitTolerance) continue;
      const isAlongCurve = distributionById(this.schedule, assignment.curveId) !== linear;
      const isUneven = isAlongCurve || assignment.buckets || activities[a].splits;
      const rate = isUneven ? null : remainingQty / hours;
      const same = demands[a].find((demand) => demand.days === days);
      if (same) {
        same.assignments.push(assignment);
        same.rate = same.rate === null || rate === null || same.clock !== clock ? null : same.rate + rate;
      } else {
        demands[a] = [...demands[a], { days, assignments: [assignment], clock, rate }];
      }
    }
    return demands;
  }

  /** When an assignment is worked on, and for how long: at times of its own where its resource sets the dates. */
  private workOf(a: number, assignment: Assignment): { clock: WorkClock; hours: number } {
    const { activities, clocks, drivingWork } = this.network;
    const calendar = drivingWork[a] && drivingCalendar(this.schedule, activities[a], assignment);
    const clock = calendar ? workClock(calendar) : clocks[a];
    return { clock, hours: workBetween(clock, this.start[a], this.finish[a]) / hourMs };
  }

  result(warnings: string[]): LevelingResult {
    let delayed = 0;
    let a = 0;
    const written = this.schedule.activities.map((activity) => {
      if (activity !== this.network.activities[a]) return withoutDelay(activity);
      const position = a++;
      if (!this.moved[position] || this.network.fixed[position]) return withoutDelay(activity);
      const leveled = this.moveActivity(activity, position);
      if (leveled.leveledDelayHours != null) delayed++;
      return leveled;
    });
    const overloadedActivities = this.overloaded.map((a) => this.network.activities[a]);
    // What there is to warn of, the scheduling run has said.
    if (delayed > 0) spanSummaries(written, this.network.schedule, []);
    return {
      schedule: withList(this.schedule, 'activities', written),
      delayed,
      overloaded: overloadedActivities.map(({ code }) => code),
      overloadedActivities,
      projectFinish: latestFinish(written) ?? this.projectFinish(),
      warnings,
    };
  }

  /** The dates that planners see. */
  private datesOf(a: number): { start: Time; finish: Time } {
    const { activities, started } = this.network;
    return { start: (started[a] ? activities[a].start : null) ?? this.start[a], finish: this.finish[a] };
  }

  private moveActivity(activity: Activity, a: number): Activity {
    const { clocks, links, options } = this.network;
    const start = this.start[a];
    const finish = this.finish[a];
    const wasAt = this.scheduledStart(a);
    const leveledDelayHours = start > wasAt + 1 ? roundHours(workBetween(clocks[a], wasAt, start)) : null;
    const { lateStart, lateFinish } = activity;
    const moved = { ...activity, ...this.datesOf(a), leveledDelayHours };
    if (lateStart == null || lateFinish == null) return moved;
    const float = totalFloat(this.network, a, { start, finish }, { start: lateStart, finish: lateFinish });
    const critical = isCritical(options, float, activity.longestPath === true, hasOpenEnd(links, a));
    return { ...moved, totalFloatHours: float, critical };
  }

  warnings(
    { levelWithinFloat, preserveFinish }: LevelingOptions,
    { activity, float, nameOf = ({ code }) => code }: WarningWords,
  ): string[] {
    const warnings: string[] = [];
    if (this.placed < this.network.activities.length) {
      warnings.push(`Some ${nounFor(2, activity)} sit on a logic loop and were not levelled.`);
    }
    const count = this.overloaded.length;
    if (count > 0) {
      const names = this.overloaded.slice(0, 6).map((a) => nameOf(this.network.activities[a]));
      const reach = levelWithinFloat
        ? `within its ${float}`
        : preserveFinish
          ? 'without delaying the finish'
          : 'far enough';
      const heldCount = this.overloaded.filter((a) => this.isHeld(a)).length;
      const reasons = [
        heldCount < count &&
          `Either ${nounFor(count, 'it', 'one of them')} alone needs more than a resource's limit, or it could not move ${reach}.`,
        heldCount > 0 && 'What is under way, has a mandatory date or is placed by hand does not move.',
      ];
      warnings.push(
        `${counted(count, activity)} ${nounFor(count, 'stays', 'stay')} overloaded: ${names.join(', ')}${count > 6 ? '…' : ''}. ${reasons.filter(Boolean).join(' ')}`,
      );
    }
    return warnings;
  }
}

function withoutDelay(activity: Activity): Activity {
  return activity.leveledDelayHours == null ? activity : { ...activity, leveledDelayHours: null };
}
