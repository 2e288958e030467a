import { counted } from '../../basics/texts';
import { heldByEdit, isHeldUp } from '../../core/edits/bar-edits';
import { formatDate } from '../../core/fields/display';
import type { Activity } from '../../core/schedule/activity';
import type { Schedule } from '../../core/schedule/schedule';

/** What is said of activities that an edit has given another start; the empty text when there are none. */
export function movedStarts(before: Schedule, after: Schedule): string {
  return movedText(after, heldByEdit(before, after));
}

/** The same of activities that are known to have been moved. */
export function movedText(schedule: Schedule, moved: readonly Activity[]): string {
  if (moved.length === 0) return '';
  const [{ code, start }] = moved;
  const what =
    moved.length === 1
      ? `${code} moved to ${formatDate(start)} with a Start On or After constraint.`
      : `${counted(moved.length, 'activity')} moved, each with a Start On or After constraint.`;
  const late = moved.filter((activity) => isHeldUp(schedule, activity)).length;
  if (late === 0) return what;
  const which = moved.length === 1 ? 'it' : `${late} of them`;
  return `${what} The data date or predecessors put ${which} later.`;
}
