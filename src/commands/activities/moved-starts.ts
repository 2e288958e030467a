import { counted } from '../../basics/texts';
import { heldByEdit } from '../../core/edits/bar-edits';
import { formatDate } from '../../core/fields/display';
import type { Activity } from '../../core/schedule/activity';
import type { Schedule } from '../../core/schedule/schedule';

/** What is said of an activity that was given another start. */
export function movedText({ code, start }: Activity): string {
  return `${code} moved to ${formatDate(start)} with a Start On or After constraint.`;
}

/** The same of all that an edit has moved; the empty text when it has moved none. */
export function movedStarts(before: Schedule, after: Schedule): string {
  const moved = heldByEdit(before, after);
  if (moved.length < 2) return moved.map(movedText).join('');
  return `${counted(moved.length, 'activity')} moved, each with a Start On or After constraint.`;
}
