import { differenceFrom, type ScheduleDifference, withDifference } from '../core/schedule/difference';
import type { Schedule } from '../core/schedule/schedule';

const historyLength = 60;

/**
 * A schedule to go back or forward to. The newest of a list is kept whole, the others as what sets them apart from
 * the next: sixty versions of a large project then take little more memory than one.
 */
export class HistoryEntry {
  readonly label: string;
  #kept: Schedule | { next: HistoryEntry; difference: ScheduleDifference };

  constructor(schedule: Schedule, label: string) {
    this.label = label;
    this.#kept = schedule;
  }

  /** The schedule, made whole again. */
  get s(): Schedule {
    if ('next' in this.#kept) this.#kept = withDifference(this.#kept.next.s, this.#kept.difference);
    return this.#kept;
  }

  keepAgainst(next: HistoryEntry): void {
    this.#kept = { next, difference: differenceFrom(next.s, this.s) };
  }
}

/** The history with one more entry at its end; the oldest ones make room. */
export function recorded(past: readonly HistoryEntry[], schedule: Schedule, label: string): HistoryEntry[] {
  const entry = new HistoryEntry(schedule, label);
  past.at(-1)?.keepAgainst(entry);
  return [...past.slice(1 - historyLength), entry];
}

/** The redo list with one more entry in front. */
export function recordedForRedo(future: readonly HistoryEntry[], schedule: Schedule, label: string): HistoryEntry[] {
  const entry = new HistoryEntry(schedule, label);
  future[0]?.keepAgainst(entry);
  return [entry, ...future];
}
