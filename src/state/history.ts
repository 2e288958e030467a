import { hasDelays } from '../core/engine/leveling';
import { differenceFrom, type ScheduleDifference, withDifference } from '../core/schedule/difference';
import type { Schedule } from '../core/schedule/schedule';
import { type Amendment, amended } from './amendments';
import { holdingWork, workIn } from './unsaved-work';

const historyLength = 60;

type EditMarks = Pick<HistoryEntry, 'scheduleDirty'> & Partial<Pick<HistoryEntry, 'field' | 'selected'>>;

/**
 * A schedule to go back or forward to. The newest of a list is kept whole, the others as what sets them apart from
 * the next: sixty versions of a large project then take little more memory than one.
 */
export class HistoryEntry {
  readonly label: string;
  /** A scheduling run is due. One that is not could take back a levelling. */
  readonly scheduleDirty: boolean;
  /** Names the field that was being typed into. */
  readonly field: string | undefined;
  /** The activities that were selected with it, where the edit or its undo selected others. */
  readonly selected: ReadonlySet<string> | undefined;
  /** As it was recorded. Older entries are kept against this, so that amendments leave it alone. */
  #recorded: Schedule | { next: HistoryEntry; difference: ScheduleDifference };
  /** Whoever comes back to a state that is stored has nothing to save, also where it is made anew. */
  readonly work: object;
  /** Made only when the schedule is wanted: nothing is made whole for them. */
  #amendments: Amendment[] = [];
  #amended: Schedule | null = null;

  constructor(schedule: Schedule, label: string, { scheduleDirty, field, selected }: EditMarks) {
    this.label = label;
    this.scheduleDirty = scheduleDirty;
    this.field = field;
    this.selected = selected;
    this.#recorded = schedule;
    this.work = workIn(schedule);
  }

  /** The schedule, made whole again, with all amendments since. */
  get s(): Schedule {
    this.#amended ??= this.#amendments.reduce(amended, this.#whole());
    return this.#amended;
  }

  /** Makes a change that is to outlast undo. */
  amend(change: Amendment): void {
    this.#amendments.push(change);
    this.#amended = null;
  }

  keepAgainst(next: HistoryEntry): void {
    const difference = differenceFrom(next.#whole(), this.#whole());
    // Whoever comes back here goes on with the last export, and no older one stays in memory.
    delete difference.fields.sentXer;
    delete difference.fields.sentBefore;
    this.#recorded = { next, difference };
    this.#amended = null;
  }

  #whole(): Schedule {
    if ('next' in this.#recorded) {
      const { next, difference } = this.#recorded;
      this.#recorded = holdingWork(this.work, withDifference(next.#whole(), difference));
    }
    return this.#recorded;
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
  marks: EditMarks,
): HistoryEntry[] {
  const entry = new HistoryEntry(schedule, label, marks);
  past.at(-1)?.keepAgainst(entry);
  if (past.length < historyLength) return [...past, entry];
  const isWithinTyping = (step: HistoryEntry, place: number) =>
    step.field !== undefined && step.field === past[place - 1]?.field;
  // An entry that is left out is still what the one before it is kept against.
  return [...past.toSpliced(Math.max(0, past.findIndex(isWithinTyping)), 1), entry];
}

/**
 * What a scheduling run makes of the history. It is no step, unless it does nothing but take a levelling back: else redo
 * would tell of a levelling that is gone. After an edit, the run belongs to that.
 */
export function historyAfterRun(
  state: { schedule: Schedule | null; past: HistoryEntry[]; scheduleDirty: boolean },
  scheduled: Schedule,
): { past?: HistoryEntry[]; future?: HistoryEntry[] } {
  const { schedule, past, scheduleDirty } = state;
  if (!schedule || scheduleDirty || !hasDelays(schedule) || hasDelays(scheduled)) return {};
  return { past: recorded(past, schedule, 'Schedule by logic', { scheduleDirty }), future: [] };
}

/** The redo list with one more entry in front. */
export function recordedForRedo(future: readonly HistoryEntry[], entry: HistoryEntry): HistoryEntry[] {
  future[0]?.keepAgainst(entry);
  return [entry, ...future];
}

/**
 * What the project was before the last typing into a field. Null when another edit has followed, undone or not: the
 * typing was over by then.
 */
export function beforeTyping(
  past: readonly HistoryEntry[],
  future: readonly HistoryEntry[],
  field: string,
): Schedule | null {
  const isOther = (step: HistoryEntry) => step.field !== field;
  const first = past[past.findLastIndex(isOther) + 1];
  return !first || future.some(isOther) ? null : first.s;
}

/**
 * The same for what planners say of their work, the last of which counts: whoever mistypes a duration says it again. They are
 * done with it once they have asked for a scheduling run.
 */
export function beforeSaying(
  past: readonly HistoryEntry[],
  future: readonly HistoryEntry[],
  field: string,
  runsByItself: boolean,
): Schedule | null {
  const isSaidAnew = (step: HistoryEntry) => !runsByItself && !step.scheduleDirty;
  return beforeTyping(past.slice(Math.max(0, past.findLastIndex(isSaidAnew))), future, field);
}
