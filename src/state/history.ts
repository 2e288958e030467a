import { differenceFrom, type ScheduleDifference, withDifference } from '../core/schedule/difference';
import type { Schedule } from '../core/schedule/schedule';

const historyLength = 60;

/** A change that is no edit. It gives the same when it is made twice, as the next schedule may have it already. */
export type Amendment = (schedule: Schedule) => Schedule;

/**
 * A schedule to go back or forward to. The newest of a list is kept whole, the others as what sets them apart from
 * the next: sixty versions of a large project then take little more memory than one.
 */
export class HistoryEntry {
  readonly label: string;
  /** Names the field that was being typed into. */
  readonly field: string | undefined;
  #kept: Schedule | { next: HistoryEntry; difference: ScheduleDifference };
  /** Changes that are still to be made to it once it is whole. */
  #amendments: Amendment[] = [];

  constructor(schedule: Schedule, label: string, field?: string) {
    this.label = label;
    this.field = field;
    this.#kept = schedule;
  }

  /** The schedule, made whole again. */
  get s(): Schedule {
    if ('next' in this.#kept) {
      const whole = withDifference(this.#kept.next.s, this.#kept.difference);
      this.#kept = this.#amendments.reduce((schedule, amend) => amend(schedule), whole);
      this.#amendments = [];
    }
    return this.#kept;
  }

  /** Makes a change that is to outlast undo. */
  amend(change: Amendment): void {
    if ('next' in this.#kept) this.#amendments.push(change);
    else this.#kept = change(this.#kept);
  }

  keepAgainst(next: HistoryEntry): void {
    this.#kept = { next, difference: differenceFrom(next.s, this.s) };
  }
}

/** A schedule to go forward to. */
export class RedoEntry extends HistoryEntry {
  /** Whether it wanted a scheduling run when it was undone. A run that it does not want could take back a levelling. */
  readonly dirty: boolean;

  constructor(schedule: Schedule, { label, field }: HistoryEntry, dirty: boolean) {
    super(schedule, label, field);
    this.dirty = dirty;
  }
}

/**
 * The history with one more entry at its end. Steps from within the typing into one field make room first, then the
 * oldest ones: a long note, written with pauses, must not cost the way back to a mistake before it.
 */
export function recorded(
  past: readonly HistoryEntry[],
  schedule: Schedule,
  label: string,
  field?: string,
): HistoryEntry[] {
  const entry = new HistoryEntry(schedule, label, field);
  past.at(-1)?.keepAgainst(entry);
  if (past.length < historyLength) return [...past, entry];
  const isWithinTyping = (step: HistoryEntry, place: number) =>
    step.field !== undefined && step.field === past[place - 1]?.field;
  // An entry that is left out is still what the one before it is kept against.
  return [...past.toSpliced(Math.max(0, past.findIndex(isWithinTyping)), 1), entry];
}

/** The redo list with one more entry in front. */
export function recordedForRedo(future: readonly RedoEntry[], entry: RedoEntry): RedoEntry[] {
  future[0]?.keepAgainst(entry);
  return [entry, ...future];
}

/**
 * What the project was before the last typing into a field. Null when another edit has followed, undone or not: the
 * typing was over by then.
 */
export function beforeTyping(
  past: readonly HistoryEntry[],
  future: readonly RedoEntry[],
  field: string,
): Schedule | null {
  const isOther = (step: HistoryEntry) => step.field !== field;
  const first = past[past.findLastIndex(isOther) + 1];
  return !first || future.some(isOther) ? null : first.s;
}
