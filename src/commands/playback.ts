import type { DateSpan } from '../basics/date-span';
import { clamp } from '../basics/numbers';
import { dayMs } from '../basics/time';
import { scheduleSpan } from '../core/schedule/span';
import { type ProjectStoreState, projectStore } from '../state/project-store';

/** The dates between which playback moves; null when there is nothing to play. */
export function playbackSpan({ schedule, sim }: ProjectStoreState = projectStore.getState()): DateSpan | null {
  return schedule && scheduleSpan(schedule, sim.dateSource);
}

export function togglePlaying(): void {
  const { playing, setPlaying } = projectStore.getState();
  setPlaying(!playing);
}

/** Moves the playback date on or back by some days, within the schedule. */
export function stepPlayback(days: number): void {
  const span = playbackSpan();
  const { time, setTime } = projectStore.getState();
  if (span) setTime(clamp(time + days * dayMs, span.start, span.finish));
}

export function goToEnd(end: keyof DateSpan): void {
  const span = playbackSpan();
  if (span) projectStore.getState().setTime(span[end]);
}

/**
 * Plays on by the milliseconds that have passed on the clock, from wherever the date is by now. Playback stops at the
 * finish of the schedule, or when the schedule has lost its dates.
 */
export function advancePlayback(elapsedMs: number): void {
  const span = playbackSpan();
  const { playing, time, speed, setTime, setPlaying } = projectStore.getState();
  if (!playing) return;
  const reached = time + (elapsedMs / 1000) * speed * dayMs;
  if (span) setTime(Math.min(reached, span.finish));
  if (!span || reached >= span.finish) setPlaying(false);
}
