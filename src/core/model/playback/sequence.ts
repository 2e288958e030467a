import { entryOf } from '../../../basics/grouping';
import type { Time } from '../../../basics/time';
import { haveSame } from '../../../basics/unchanged';
import type { Activity } from '../../schedule/activity';
import { findActivity } from '../../schedule/lookups';
import type { Schedule } from '../../schedule/schedule';
import { activityDates } from '../../schedule/span';
import { profileOrFirst } from '../profiles';
import {
  type AppearanceProfile,
  defaultElementState,
  type ElementLink,
  type ElementState,
  type SimSettings,
} from '../records';
import { dateIndex } from './date-index';
import { linkGraph } from './link-graph';
import { activityPhaseAt } from './phases';
import { type LinkRank, linkedStateAt, linkRankAt, outranks, unlinkedState } from './states';

interface SequenceFrame {
  /** The same map at every time, changed in place. The states in it are shared and frozen. */
  states: ReadonlyMap<string, ElementState>;
  /** The elements that look other than at the time asked for before; at first all. */
  changed: readonly string[];
}

export interface Sequence {
  at: (time: Time) => SequenceFrame;
}

/** A bundle of links with what it names, and how it shows its elements at the time last asked for. */
interface Work {
  activity: Activity;
  profile: AppearanceProfile;
  elements: readonly number[];
  state: ElementState;
}

/**
 * Gives the states of `elementStatesAt` for one time after another, in any order. It works out anew only the elements
 * whose activities have passed a date since the last time, or change with their progress.
 */
export function compileSequence(
  schedule: Schedule,
  links: readonly ElementLink[],
  profiles: readonly AppearanceProfile[],
  elementIds: readonly string[],
  sim: SimSettings,
): Sequence {
  const { bundles, bundlesOf } = linkGraph(links, elementIds);
  const workOf = bundles.map(({ activityId, profileId, elements }): Work | undefined => {
    const activity = findActivity(schedule.activities, activityId);
    return activity && { activity, profile: profileOrFirst(profiles, profileId), elements, state: defaultElementState };
  });
  const works = workOf.filter((work) => work !== undefined);
  const passedBetween = dateIndex(works, ({ activity }) => turningDates(activity, sim));
  const shared = statePool();
  const unlinked = shared(unlinkedState(sim.unlinked));
  const states = new Map<string, ElementState>();
  const progressing = new Set<Work>();
  let shownTime: Time | null = null;

  const update = (work: Work, time: Time) => {
    const state = linkedStateAt(work.activity, work.profile, time, sim);
    const isProgressing = followsProgress(work, time, sim);
    // What fades or grows is another state at every time: the pool would never stop growing.
    work.state = isProgressing && sim.colorMode !== 'plan-vs-actual' ? frozen(state) : shared(state);
    if (isProgressing) progressing.add(work);
  };

  const stateOf = (element: number, time: Time) => {
    const own = bundlesOf[element];
    if (!own) return unlinked;
    const leader =
      own.length === 1
        ? workOf[own[0]]
        : leadingWork(
            own.map((bundle) => workOf[bundle]),
            time,
            sim,
          );
    return leader?.state ?? unlinked;
  };

  const begin = (time: Time) => {
    for (const work of works) update(work, time);
    for (const [element, id] of elementIds.entries()) states.set(id, stateOf(element, time));
    return elementIds;
  };

  const move = (from: Time, to: Time) => {
    const touched = new Set(progressing);
    passedBetween(from, to, (work) => touched.add(work));
    progressing.clear();
    const elements = new Set<number>();
    for (const work of touched) {
      update(work, to);
      for (const element of work.elements) elements.add(element);
    }
    const changed: string[] = [];
    for (const element of elements) {
      const id = elementIds[element];
      const state = stateOf(element, to);
      if (lookAlike(states.get(id)!, state)) continue;
      states.set(id, state);
      changed.push(id);
    }
    return changed;
  };

  return {
    at: (time) => {
      const from = shownTime;
      shownTime = time;
      if (from === null) return { states, changed: begin(time) };
      return { states, changed: from === time ? [] : move(from, time) };
    },
  };
}

/** Whether two schedules make the same sequence, as after most edits: dates move only with the next scheduling run. */
export function playAlike(one: Schedule, other: Schedule): boolean {
  return haveSame(playedFields, one.activities, other.activities);
}

const playedFields = ['id', 'start', 'finish', 'baselineStart', 'baselineFinish', 'critical', 'inactive'] as const;

/** The dates at which an activity's rank, or the look of its elements, can change at a stroke. */
function turningDates(activity: Activity, { colorMode, dateSource }: SimSettings): (Time | null)[] {
  if (colorMode === 'status' || colorMode === 'plan-vs-actual') {
    return [activity.start, activity.finish, activity.baselineStart, activity.baselineFinish];
  }
  const { start, finish } = activityDates(activity, dateSource);
  return [start, finish];
}

/** Whether the look of a work can change before its next turning date. */
function followsProgress({ activity, profile }: Work, time: Time, { colorMode, dateSource }: SimSettings): boolean {
  if (colorMode === 'status') return false;
  if (colorMode === 'plan-vs-actual') {
    return (
      activityPhaseAt(activity, time, 'current').phase === 'active' ||
      activityPhaseAt(activity, time, 'baseline').phase === 'active'
    );
  }
  const isGradual = profile.progressiveFade || (profile.growth ?? 'none') !== 'none';
  return isGradual && activityPhaseAt(activity, time, dateSource).phase === 'active';
}

/** Of the works of one element, the one that shows; those without an activity are missing. */
function leadingWork(works: readonly (Work | undefined)[], time: Time, { dateSource }: SimSettings): Work | undefined {
  let leader: { work: Work; rank: LinkRank } | undefined;
  for (const work of works) {
    if (!work) continue;
    const rank = linkRankAt(work.activity, time, dateSource);
    if (!leader || outranks(rank, leader.rank)) leader = { work, rank };
  }
  return leader?.work;
}

/** Gives one frozen object for all states that look alike. */
function statePool(): (state: ElementState) => ElementState {
  const byColor = new Map<string | null, ElementState[]>();
  return (state) => {
    const known = entryOf(byColor, state.color, () => []);
    const twin = known.find((other) => lookAlike(other, state));
    if (!twin) known.push(frozen(state));
    return twin ?? state;
  };
}

function frozen(state: ElementState): ElementState {
  Object.freeze(state.clip);
  return Object.freeze(state);
}

function lookAlike(a: ElementState, b: ElementState): boolean {
  return (
    a.visible === b.visible &&
    a.color === b.color &&
    a.transparency === b.transparency &&
    a.clip?.axis === b.clip?.axis &&
    a.clip?.lo === b.clip?.lo &&
    a.clip?.hi === b.clip?.hi
  );
}
