import { messageOf } from '../basics/errors';
import { changeRecord, type RecordList, type RecordOf } from '../core/edits/change-records';
import type { Schedule } from '../core/schedule/schedule';
import { projectStore } from '../state/project-store';
import { showInDialog } from '../ui/dialogs/dialog';

/**
 * Changes the open project as it is now, as one undo step; with ids, these activities become the selection. A change
 * refuses by throwing a sentence, which the open dialog shows, or else the status line. Tells whether it was taken.
 */
export function commitSchedule(
  change: (schedule: Schedule) => Schedule,
  label: string,
  selectIds?: readonly string[],
  field?: string,
): boolean {
  const { schedule, commit } = projectStore.getState();
  if (!schedule) return false;
  try {
    commit(change(schedule), label, selectIds, field);
    return true;
  } catch (error) {
    if (!showInDialog(messageOf(error))) setStatusText(messageOf(error));
    return false;
  }
}

/**
 * The same for what is typed into a field of a record or chosen in it, each key being an undo step of its own. The label
 * is made of the field and of what planners call the record, as in "Role name ELEC"; the id is never shown.
 */
export function commitField(
  change: (schedule: Schedule) => Schedule,
  field: string,
  { id, name }: { id: string; name: string },
): boolean {
  return commitSchedule(change, `${field} ${name}`.trim(), undefined, `${field} ${id}`);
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

/** Says in the status line what has been done. */
export function setStatusText(text: string): void {
  projectStore.getState().setStatus(text);
}
