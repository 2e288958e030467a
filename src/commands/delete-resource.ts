import { sum } from '../basics/numbers';
import { isRecorded } from '../core/cost/cost-of-use';
import { deleteResource } from '../core/edits/resources';
import { formatCompact } from '../core/reports/texts';
import { assignmentsByResource, byId } from '../core/schedule/lookups';
import { type Assignment, hasLeft, type Resource } from '../core/schedule/resources';
import { projectStore } from '../state/project-store';
import { commitSchedule, setStatusText } from './commit-schedule';
import { scheduleIfConfirmed } from './questions';

/**
 * Deletes a resource, by the name that planners know, after a question, if there is one, which also says what becomes of all that it
 * has recorded. Tells whether it is gone: with something recorded, it first only leaves its work.
 */
export async function askToDeleteResource({ id, unit }: Resource, name: string, question: string): Promise<boolean> {
  const { schedule } = projectStore.getState();
  if (!schedule) return false;
  const work = assignmentsByResource(schedule.assignments).get(id) ?? [];
  const fate = fateOfRecorded(work, unit, 'resource');
  if (question && !(await scheduleIfConfirmed([question, fate].filter(Boolean).join('\n\n')))) return false;
  if (!commitSchedule((current) => deleteResource(current, id), 'Delete resource')) return false;
  const isGone = !byId(projectStore.getState().schedule!.resources).has(id);
  sayWhatIsDeleted(name, recordedOn(work, unit), isGone);
  return isGone;
}

/**
 * What becomes of all that is recorded on the assignments of a resource or a role once it is deleted; the empty text without
 * anything.
 */
export function fateOfRecorded(work: readonly Assignment[], unit: string, what: 'resource' | 'role'): string {
  const recorded = recordedOn(work, unit);
  const fate = work.every(hasLeft) ? 'goes with it' : `stays, and so does the ${what}, with nothing left to do`;
  return recorded && `${recorded} that it has recorded ${fate}.`;
}

/** Tells of a resource or a role that it is gone, or has only left all of its work. */
export function sayWhatIsDeleted(name: string, recorded: string, isGone: boolean): void {
  const gone = `Deleted ${name}${recorded && `, and ${recorded} that it had recorded`}.`;
  const left = `${name} has nothing left to do. ${recorded} that it has recorded stays until you delete it again.`;
  setStatusText(isGone ? gone : left);
}

/** The money that is recorded on assignments, or the units where they have cost nothing; the empty text without anything. */
export function recordedOn(assignments: readonly Assignment[], unit: string): string {
  const recorded = assignments.filter(isRecorded);
  if (recorded.length === 0) return '';
  const cost = sum(recorded.map(({ actualCost }) => actualCost));
  return cost === 0 ? formatCompact(sum(recorded.map(({ actualQty }) => actualQty)), unit) : formatCompact(cost);
}
