/*
 * Gives a piece of work to one resource in a single commit and names that resource in the status
 * line.
 */
import { nameOrCode } from '../../basics/texts';
import { byId } from '../../core/schedule/lookups';
import { type HandedWork, handWorkTo } from '../../core/tasks/work/handed-work';
import { projectStore } from '../../state/project-store';
import { commitResult, setStatusText } from '../commit-schedule';

/** Gives work to a resource, and says so. What it has already is no edit. */
export function handWork(work: HandedWork, resourceId: string): void {
  const { schedule: before } = projectStore.getState();
  const resource = before && byId(before.resources).get(resourceId);
  // With no project open, or with an id that none of its resources has, nothing is committed or
  // said.
  if (!resource) return;
  const name = nameOrCode(resource);
  const label = `${work.assignmentId === null ? 'Assign' : 'Reassign'} to ${name}`;
  const result = commitResult((schedule) => ({ schedule: handWorkTo(schedule, work, resourceId) }), label);
  // If the commit hands back the very schedule read at the start, no message is set here.
  if (result && result.schedule !== before) setStatusText(`Task assigned to ${name}.`);
}
