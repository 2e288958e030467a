import { entryOf } from '../../basics/grouping';
import type { Time } from '../../basics/time';
import type { Activity } from '../schedule/activity';
import { byId } from '../schedule/lookups';
import type { Schedule } from '../schedule/schedule';
import { activityDates } from '../schedule/span';
import { dateIndex } from './date-index';
import { activityPhaseAt } from './phases';
import {
  type AppearanceProfile,
  defaultElementState,
  type ElementLink,
  type ElementState,
  type SimSettings,
} from './records';
import { type LinkRank, linkedStateAt, linkRankAt, outranks, profileOrFirst, unlinkedState } from './states';

export interface SequenceFrame {
  /** The same map at every time, changed in place. The states in it are shared and frozen. */
  states: ReadonlyMap<string, ElementState>;
  /** The elements that look other than at the time asked for before; at first all. */
  changed: readonly string[];
}

export interface Sequence {
  at: (time: Time) => SequenceFrame;
}

/** An activity under one profile. All links of that pair show their elements alike, so they are worked out once. */
interface Work {
  activity: Activity;
  profile: AppearanceProfile;
  elements: LinkedElement[];
  state: ElementState;
  rank: LinkRank;
  /** The work of the same activity under another profile. */
  sibling: Work | undefined;
}

interface LinkedElement {
  id: string;
  /** In the order of the links. */
  works: Work[];
  state: ElementState | null;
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
  const { works, elements } = worksOf(schedule, links, profiles, elementIds);
  const passedBetween = dateIndex(works, ({ activity }) => turningDates(activity, sim));
  const shared = statePool();
  const states = new Map<string, ElementState>();
  const progressing = new Set<Work>();
  let shownTime: Time | null = null;

  const update = (work: Work, time: Time) => {
    const state = linkedStateAt(work.activity, work.profile, time, sim);
    const isProgressing = followsProgress(work, time, sim);
    // What fades or grows is another state at every time: the pool would never stop growing.
    work.state = isProgressing && sim.colorMode !== 'plan-vs-actual' ? frozen(state) : shared(state);
    work.rank = linkRankAt(work.activity, time, sim.dateSource);
    if (isProgressing) progressing.add(work);
    else progressing.delete(work);
  };

  const begin = (time: Time) => {
    for (const work of works) update(work, time);
    const unlinked = shared(unlinkedState(sim.unlinked));
    for (const element of elements.values()) {
      element.state = element.works.length > 0 ? leadingState(element) : unlinked;
      states.set(element.id, element.state);
    }
    return [...states.keys()];
  };

  const move = (from: Time, to: Time) => {
    const touched = new Set(progressing);
    passedBetween(from, to, (work) => touched.add(work));
    for (const work of touched) update(work, to);
    const changed: string[] = [];
    const withSeveralLinks = new Set<LinkedElement>();
    const show = (element: LinkedElement, state: ElementState) => {
      if (element.state && lookAlike(element.state, state)) return;
      element.state = state;
      states.set(element.id, state);
      changed.push(element.id);
    };
    for (const work of touched) {
      for (const element of work.elements) {
        if (element.works.length === 1) show(element, work.state);
        else withSeveralLinks.add(element);
      }
    }
    for (const element of withSeveralLinks) show(element, leadingState(element));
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

/** The links as works and elements that know each other, without those whose activity or element is missing. */
function worksOf(
  schedule: Schedule,
  links: readonly ElementLink[],
  profiles: readonly AppearanceProfile[],
  elementIds: readonly string[],
) {
  const elements = new Map<string, LinkedElement>();
  for (const id of elementIds) elements.set(id, { id, works: [], state: null });
  const activities = byId(schedule.activities);
  const lastWorkOf = new Map<Activity, Work>();
  const works: Work[] = [];
  for (const { elementId, activityId, profileId } of links) {
    const element = elements.get(elementId);
    const activity = activities.get(activityId);
    if (!element || !activity) continue;
    const profile = profileOrFirst(profiles, profileId);
    const sibling = lastWorkOf.get(activity);
    let work = sibling;
    while (work && work.profile !== profile) work = work.sibling;
    if (!work) {
      work = { activity, profile, elements: [], state: defaultElementState, rank: [0, 0], sibling };
      lastWorkOf.set(activity, work);
      works.push(work);
    }
    work.elements.push(element);
    element.works.push(work);
  }
  return { works, elements };
}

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

function leadingState({ works }: LinkedElement): ElementState {
  let leader = works[0];
  for (const work of works) if (outranks(work.rank, leader.rank)) leader = work;
  return leader.state;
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
