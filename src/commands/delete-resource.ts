import { sum } from '../basics/numbers';
import { isRecorded } from '../core/cost/cost-of-use';
import { deleteResource, hasLeftAll } from '../core/edits/resources';
import { formatCompact } from '../core/reports/texts';
import { assignmentsByResource, byId } from '../core/schedule/lookups';
import type { Assignment, Resource } from '../core/schedule/resources';
import { projectStore } from '../state/project-store';
import { commitSchedule, setStatusText } from './commit-schedule';
import { scheduleIfConfirmed } from './questions';

/**
 * Deletes a resource after a question, if there is one, which also says what becomes of all that it has recorded. Tells whether it
 * is gone: with something recorded, it first only leaves its work.
 */
export async function askToDeleteResource(resource: Resource, question: string): Promise<boolean> {
  const { schedule } = projectStore.getState();
  if (!schedule) return false;
  const { id, code, name, unit } = resource;
  const recorded = recordedOn(assignmentsByResource(schedule.assignments).get(id) ?? [], unit);
  const fate = hasLeftAll(schedule, id) ? 'goes with it' : 'stays, and so does the resource, with nothing left to do';
  const whole = recorded ? `${question}\n\n${recorded} that it has recorded ${fate}.` : question;
  if (question && !(await scheduleIfConfirmed(whole))) return false;
  if (!commitSchedule((current) => deleteResource(current, id), 'Delete resource')) return false;
  if (!byId(projectStore.getState().schedule!.resources).has(id)) return true;
  sayWhatStays(code || name, recorded);
  return false;
}

/** Tells of a resource or a role that has left all of its work, but is still there. */
export function sayWhatStays(who: string, recorded: string): void {
  setStatusText(`${who} has nothing left to do. ${recorded} that it has recorded stays until you delete it again.`);
}

/** The money that is recorded on assignments, or the units where they have cost nothing; the empty text without anything. */
export function recordedOn(assignments: readonly Assignment[], unit: string): string {
  const recorded = assignments.filter(isRecorded);
  if (recorded.length === 0) return '';
  const cost = sum(recorded.map(({ actualCost }) => actualCost));
  return cost === 0 ? formatCompact(sum(recorded.map(({ actualQty }) => actualQty)), unit) : formatCompact(cost);
}
