import { clamp, roundTo, sum } from '../../basics/numbers';
import type { Activity } from './activity';
import type { Assignment } from './resources';

/** How far an activity is by its duration: what of it is no longer left. */
export function durationPercent(activity: Hours & Pick<Activity, 'status'>): number {
  const { status, originalDurationHours: hours, remainingDurationHours } = activity;
  if (status === 'complete') return 100;
  return hours ? percentOf(hours - (remainingDurationHours ?? hours), hours) : 0;
}

type Hours = Pick<Activity, 'originalDurationHours' | 'remainingDurationHours'>;

/** How far an activity is by its units: what of them is done. */
export function unitsPercent(actual: number, remaining: number): number {
  return actual > 0 ? percentOf(actual, actual + remaining) : 0;
}

function percentOf(part: number, whole: number): number {
  return roundTo(clamp((part / whole) * 100, 0, 100), 2);
}

/** What is left of some hours or units once a percentage of them is done. */
export function leftAfter(whole: number, percent: number): number {
  return roundTo(whole * (1 - percent / 100), 6);
}

/** The percentage of an activity whose remaining duration is another one: that of work under way may go by it. */
export function percentByDuration(activity: Activity): number {
  const { pctType = 'duration', status, originalDurationHours, percentComplete } = activity;
  const follows = pctType === 'duration' && status === 'in-progress' && originalDurationHours;
  return follows ? durationPercent(activity) : percentComplete;
}

/** The percentage of an activity by the units of those at work on it. Without any, it stays. */
export function percentByUnits(activity: Activity, work: readonly Assignment[]): number {
  const actual = sum(work.map(({ actualQty }) => actualQty));
  const remaining = sum(work.map(({ remainingQty }) => remainingQty));
  return actual + remaining > 0 ? unitsPercent(actual, remaining) : activity.percentComplete;
}

/** The physical percentage of an activity. Once work of the type Physical has begun, it is the activity's own. */
export function physicalPercentOf(activity: Activity): number | undefined {
  const { pctType, status, percentComplete, physicalPercent } = activity;
  if (pctType !== 'physical') return physicalPercent;
  return status === 'not-started' ? (physicalPercent ?? percentComplete) : percentComplete;
}
