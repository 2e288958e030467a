import { messageOf } from '../basics/errors';
import { changeRecord, type RecordList, type RecordOf } from '../core/edits/change-records';
import type { Schedule } from '../core/schedule/schedule';
import { projectStore } from '../state/project-store';
import { sayRefusal } from '../ui/dialogs/refusals';

/**
 * Changes the open project as it is now, as one undo step; with ids, these activities become the selection. A change
 * refuses by throwing a sentence, which the open dialog shows, or else the status line. Tells whether it was taken.
 */
export function commitSchedule(
  change: (schedule: Schedule) => Schedule,
  label: string,
  selectIds?: readonly string[],
): boolean {
  return commitWith(change, label, { selectIds }) === null;
}

/**
 * The same for what is typed. Each key is an undo step; those of one field, named apart from all others, make room first
 * when the history is full.
 */
export function commitTyping(change: (schedule: Schedule) => Schedule, label: string, field?: string): boolean {
  return refusalOfTyping(change, label, field) === null;
}

/** The same for a field that keeps what is refused. Gives the sentence, which has been shown; null when it was taken. */
export function refusalOfTyping(
  change: (schedule: Schedule) => Schedule,
  label: string,
  field?: string,
): string | null {
  return commitWith(change, label, { field });
}

/**
 * The same for a field of a record. The label is made of the field and of what planners call the record, as in "Role name
 * ELEC"; the id is never shown.
 */
export function commitField(
  change: (schedule: Schedule) => Schedule,
  field: string,
  { id, name }: { id: string; name: string },
): boolean {
  return commitTyping(change, `${field} ${name}`.trim(), `${field} ${id}`);
}

/** Changes one record of a list as `commitField` does. Planners know it by its code, or else by its name. */
export function commitRecord<List extends RecordList>(
  list: List,
  { id, code, name = '' }: { id: string; code?: string; name?: string },
  change: (record: RecordOf<List>) => RecordOf<List>,
  field: string,
): boolean {
  return commitField((schedule) => changeRecord(schedule, list, id, change), field, { id, name: code || name });
}

/** The same as `commitSchedule` for an edit that also tells what it has done. Null when it was refused. */
export function commitResult<Result extends { schedule: Schedule }>(
  edit: (schedule: Schedule) => Result,
  label: string,
): Result | null {
  let result = null as Result | null;
  const isTaken = commitSchedule((schedule) => {
    result = edit(schedule);
    return result.schedule;
  }, label);
  return isTaken ? result : null;
}

interface CommitDetails {
  selectIds?: readonly string[] | undefined;
  field?: string | undefined;
}

function commitWith(
  change: (schedule: Schedule) => Schedule,
  label: string,
  { selectIds, field }: CommitDetails,
): string | null {
  const { schedule, commit } = projectStore.getState();
  if (!schedule) return 'No project is open.';
  try {
    commit(change(schedule), label, selectIds, field);
    return null;
  } catch (error) {
    const refusal = messageOf(error);
    sayRefusal(refusal);
    return refusal;
  }
}

/** Says in the status line what has been done. */
export function setStatusText(text: string): void {
  projectStore.getState().setStatus(text);
}
