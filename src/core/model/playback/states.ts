import { clamp } from '../../../basics/numbers';
import type { Time } from '../../../basics/time';
import type { Activity } from '../../schedule/activity';
import { byId } from '../../schedule/lookups';
import type { Schedule } from '../../schedule/schedule';
import { activityDates, type DateSource } from '../../schedule/span';
import { copyPhaseAppearance, hiddenPhase, profileOrFirst, tintedPhase, visiblePhase } from '../profiles';
import {
  type AppearanceProfile,
  type Axis,
  defaultSimSettings,
  type ElementLink,
  type ElementState,
  type GrowthClip,
  type GrowthDirection,
  type SimSettings,
} from '../records';
import { activityPhaseAt, activityStatusAt, linkPhaseRank, planVsActualColors, statusColors } from './phases';

/** The claim of a link to show on its element; see `linkPhaseRank`. */
export type LinkRank = readonly [kind: number, time: number];

/** Progress within this share of the baseline's counts as on plan. */
const onPlanWithin = 0.02;

const growths = new Map<GrowthDirection | undefined, { axis: Axis; backwards: boolean }>([
  ['bottom-up', { axis: 'y', backwards: false }],
  ['top-down', { axis: 'y', backwards: true }],
  ['west-east', { axis: 'x', backwards: false }],
  ['east-west', { axis: 'x', backwards: true }],
  ['south-north', { axis: 'z', backwards: false }],
  ['north-south', { axis: 'z', backwards: true }],
]);

/** How each of the elements looks at a time, worked out from nothing. For one time after another, see `sequence.ts`. */
export function elementStatesAt(
  schedule: Schedule,
  links: readonly ElementLink[],
  profiles: readonly AppearanceProfile[],
  elementIds: readonly string[],
  time: Time,
  sim: SimSettings = defaultSimSettings,
): Map<string, ElementState> {
  const activities = byId(schedule.activities);
  const shown = new Map<string, { state: ElementState; rank: LinkRank }>();
  for (const { elementId, activityId, profileId } of links) {
    const activity = activities.get(activityId);
    if (!activity) continue;
    const rank = linkRankAt(activity, time, sim.dateSource);
    const rival = shown.get(elementId);
    if (rival && !outranks(rank, rival.rank)) continue;
    shown.set(elementId, { state: linkedStateAt(activity, profileOrFirst(profiles, profileId), time, sim), rank });
  }
  return new Map(elementIds.map((id) => [id, shown.get(id)?.state ?? unlinkedState(sim.unlinked)]));
}

/** How one link alone would show its element at a time. */
export function linkedStateAt(
  activity: Activity,
  profile: AppearanceProfile,
  time: Time,
  { colorMode, dateSource }: SimSettings,
): ElementState {
  if (colorMode === 'plan-vs-actual') return planVsActualState(activity, profile, time);
  const { phase, progress } = activityPhaseAt(activity, time, dateSource);
  if (colorMode === 'status') {
    const status = activityStatusAt(activity, time);
    return {
      visible: profile[phase].visible || status === 'late',
      color: statusColors[status === 'in-progress' && activity.critical ? 'critical' : status],
      transparency: status === 'not-started' ? 0.7 : 0,
    };
  }
  const state: ElementState = copyPhaseAppearance(profile[phase]);
  if (phase !== 'active') return state;
  if (profile.progressiveFade) state.transparency *= 1 - progress;
  const clip = growthClip(profile.growth, progress);
  if (clip) state.clip = clip;
  return state;
}

/** How an element looks when the progress of its activity is held against that of the baseline. */
function planVsActualState(activity: Activity, profile: AppearanceProfile, time: Time): ElementState {
  const current = activityPhaseAt(activity, time, 'current');
  const planned = activityPhaseAt(activity, time, 'baseline');
  if (current.phase === planned.phase && current.phase !== 'active') return copyPhaseAppearance(profile[current.phase]);
  const lead = current.progress - planned.progress;
  if (Math.abs(lead) < onPlanWithin) return tintedPhase(planVsActualColors.onPlan);
  if (lead > 0) return tintedPhase(planVsActualColors.ahead);
  const isOverdue = lead < -onPlanWithin && current.phase === 'before';
  return tintedPhase(planVsActualColors.behind, isOverdue ? 0.45 : 0);
}

/** The share of an element that has grown into view at some progress; null when it does not grow. */
export function growthClip(growth: GrowthDirection | undefined, progress: number): GrowthClip | null {
  const way = growths.get(growth);
  if (!way) return null;
  const share = clamp(progress, 0, 1);
  return way.backwards ? { axis: way.axis, lo: 1 - share, hi: 1 } : { axis: way.axis, lo: 0, hi: share };
}

/** How an element without a link looks. */
export function unlinkedState(setting: SimSettings['unlinked']): ElementState {
  if (setting === 'hide') return hiddenPhase();
  return setting === 'ghost' ? tintedPhase('#c9ced6', 0.85) : visiblePhase();
}

export function linkRankAt(activity: Activity, time: Time, source: DateSource): LinkRank {
  if (activity.inactive) return lowestRank;
  const { start, finish } = activityDates(activity, source);
  return linkPhaseRank(activityPhaseAt(activity, time, source).phase, start, finish);
}

/** An element shows the work on it that counts, however far off that is. */
const lowestRank: LinkRank = [0, 0];

/** Whether a link takes an element from one that comes earlier in the list, which keeps it on a tie. */
export function outranks(rank: LinkRank, earlier: LinkRank): boolean {
  return rank[0] > earlier[0] || (rank[0] === earlier[0] && rank[1] > earlier[1]);
}
