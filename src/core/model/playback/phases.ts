import type { Time } from '../../../basics/time';
import type { Activity, ActivityStatus } from '../../schedule/activity';
import { activityDates, type DateSource } from '../../schedule/span';

type Phase = 'before' | 'active' | 'after';

export const statusColors = {
  'not-started': '#b9bec7',
  'in-progress': '#2e9d4f',
  complete: '#6f7682',
  late: '#d64545',
  critical: '#c2410c',
} as const;

export const planVsActualColors = { ahead: '#2e9d4f', onPlan: '#3b7dd8', behind: '#d64545' } as const;

/** Where an activity stands at a time, with its progress from 0 to 1. An inactive one never begins. */
export function activityPhaseAt(
  activity: Activity,
  time: Time,
  source: DateSource = 'current',
): { phase: Phase; progress: number } {
  const { start, finish } = activityDates(activity, source);
  if (activity.inactive || start === null || finish === null || time < start) return { phase: 'before', progress: 0 };
  return { phase: time >= finish ? 'after' : 'active', progress: progressBetween(start, finish, time) };
}

/** How much of the way from a start to a finish is done at a time, from 0 to 1. */
export function progressBetween(start: Time, finish: Time, time: Time): number {
  if (time < start) return 0;
  return time >= finish ? 1 : (time - start) / (finish - start);
}

/** The simulated status at a time; late is what should have been finished by its baseline. */
export function activityStatusAt(activity: Activity, time: Time): ActivityStatus | 'late' {
  const { phase } = activityPhaseAt(activity, time);
  if (phase === 'after') return 'complete';
  if (!activity.inactive && activity.baselineFinish !== null && time > activity.baselineFinish) return 'late';
  return phase === 'active' ? 'in-progress' : 'not-started';
}

/**
 * Ranks the activities linked to one element: the one with the larger first number shows, on equal ones that with
 * the larger second.
 */
export function linkPhaseRank(phase: Phase, start: Time | null, finish: Time | null): [kind: number, time: number] {
  if (phase === 'active') return [3, start ?? 0];
  return phase === 'after' ? [2, finish ?? 0] : [1, -(start ?? 0) + 0];
}
