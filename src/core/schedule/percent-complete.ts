import { clamp, roundTo } from '../../basics/numbers';
import { type Activity, hoursToDo } from './activity';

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

/** The physical percentage of an activity. Once work of the type Physical has begun, it is the activity's own. */
export function physicalPercentOf(activity: Activity): number | undefined {
  const { pctType, status, percentComplete, physicalPercent } = activity;
  if (pctType !== 'physical') return physicalPercent;
  return status === 'not-started' ? (physicalPercent ?? percentComplete) : percentComplete;
}

/** What had been done when an amount came to go along with the duration of its activity: working hours, and of the amount. */
interface DoneBefore {
  hours: number;
  done: number;
}

/** What would be left of an amount, of which some is done by now, if it went along with the duration of its activity. */
export function leftAlong(activity: Activity, done: number, left: number, before?: DoneBefore): number {
  const { status, originalDurationHours, percentComplete } = activity;
  const whole = done + left;
  if (status !== 'in-progress') return status === 'complete' ? 0 : whole;
  const hours = (originalDurationHours ?? 0) - (before?.hours ?? 0);
  // Without a duration, only the percentage tells anything.
  const share = hours > 0 ? clamp(hoursToDo(activity) / hours, 0, 1) : 1 - percentComplete / 100;
  return roundTo((whole - (before?.done ?? 0)) * share, 6);
}

/**
 * Whether an amount that is done, of one that has some left, is the share of an activity's duration that is done, or
 * nothing has been done of it yet. If so, nobody has entered anything else, and it goes on along with the duration: hours,
 * costs without units and physical percentages alike. Whoever has joined midway counts from there.
 */
export function goesAlong(activity: Activity, done: number, left: number, before?: DoneBefore): boolean {
  if (isNear(done, before?.done ?? 0) || isNear(left, leftAlong(activity, done, left, before))) return true;
  // Files may round the percentage to a whole one, and the units with it, but not what is left.
  const { status, pctType = 'duration', percentComplete } = activity;
  const isByPercent = !before && status === 'in-progress' && pctType === 'duration';
  return isByPercent && isNear(left, leftAfter(done + left, percentComplete));
}

/**
 * Whether a physical percentage has only gone along with the duration of its activity: neither steps tell it nor has anybody
 * measured another.
 */
export function isEstimated(activity: Activity): boolean {
  const { pctType, percentComplete, steps } = activity;
  if (pctType !== 'physical' || steps?.length) return false;
  // Files may know only whole ones.
  const isRounded = percentComplete === Math.round(durationPercent(activity));
  return isRounded || goesAlong(activity, percentComplete, 100 - percentComplete);
}

const isNear = (one: number, other: number) => Math.abs(one - other) <= 0.01;
