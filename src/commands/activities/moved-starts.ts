import { counted } from '../../basics/texts';
import { heldByEdit, heldUp } from '../../core/edits/bar-edits';
import { formatDate } from '../../core/fields/display';
import { constraintTypeLabels } from '../../core/fields/labels';
import type { Activity, Constraint } from '../../core/schedule/activity';
import { findActivity } from '../../core/schedule/lookups';
import type { Schedule } from '../../core/schedule/schedule';

/** What is said of activities that an edit has given another start; the empty text when there are none. */
export function movedStarts(before: Schedule, after: Schedule): string {
  return movedText(before, after, heldByEdit(before, after));
}

/** The same of activities that are known to have been moved. */
export function movedText(before: Schedule, after: Schedule, moved: readonly Activity[]): string {
  if (moved.length === 0) return '';
  const lost = moved.flatMap(({ id }) => lostConstraint(findActivity(before.activities, id)) ?? []);
  const late = heldUp(after, moved).length;
  const [{ code, start }] = moved;
  const isOne = moved.length === 1;
  const what = isOne
    ? `${code} moved to ${formatDate(start)} with`
    : `${counted(moved.length, 'activity')} moved, each with`;
  const had = isOne ? lost.map(constraintText).join('') : `another one for ${lost.length} of them`;
  const instead = lost.length > 0 ? ` in place of ${had}` : '';
  const next = late > 0 ? ` The data date or predecessors put ${isOne ? 'it' : `${late} of them`} later.` : '';
  return `${what} a Start On or After constraint${instead}.${next}`;
}

function constraintText({ type, date }: Constraint): string {
  return `${constraintTypeLabels[type]} ${formatDate(date)}`.trimEnd();
}

/** A constraint that says something else than what a moved start brings, such as a deadline. */
function lostConstraint(activity: Activity | undefined): Constraint | null {
  const constraint = activity?.constraint ?? null;
  return constraint?.type === 'start-on-or-after' ? null : constraint;
}
