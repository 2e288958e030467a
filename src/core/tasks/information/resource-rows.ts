import { makeId } from '../../../basics/ids';
import { roundTo } from '../../../basics/numbers';
import { withList } from '../../../basics/unchanged';
import { assignmentsOf } from '../../schedule/activity-records';
import { byId, findActivity } from '../../schedule/lookups';
import type { Assignment } from '../../schedule/resources';
import type { Schedule } from '../../schedule/schedule';
import { taskHours } from '../dates/task-hours';
import { parseUnits } from '../texts/resource-names';
import { atUnits, inOtherHands, unitsText, withWork } from '../work/assignment-work';
import { newTaskAssignment } from '../work/task-assignments';

/** An assignment of a task, as a form shows it. */
export interface ResourceRow {
  /** Of the assignment, also of one that is still to be made. */
  id: string;
  /** Empty while none is chosen, and for a role that has nobody yet. */
  resourceId: string;
  units: string;
}

export function resourceRows(schedule: Schedule, taskId: string): ResourceRow[] {
  return assignmentsOf(schedule, taskId).map((assignment) => {
    const { id, resourceId } = assignment;
    return { id, resourceId, units: unitsText(schedule, assignment) };
  });
}

export function newResourceRow(): ResourceRow {
  return { id: makeId('asg'), resourceId: '', units: '100%' };
}

/**
 * The project with the rows of a form as the assignments of a task; what was left as the form opened stays as it is
 * stored. A new row for a resource that has one already adds nothing. Throws a sentence about units that are none.
 */
export function withResourceRows(
  schedule: Schedule,
  taskId: string,
  opened: readonly ResourceRow[],
  rows: readonly ResourceRow[],
): Schedule {
  const task = findActivity(schedule.activities, taskId)!;
  const hours = taskHours(task);
  const before = byId(opened);
  const after = byId(rows);
  const assignments = schedule.assignments.flatMap((assignment) => {
    const old = before.get(assignment.id);
    if (!old) return assignment;
    const row = after.get(assignment.id);
    return row ? changedAssignment(schedule, assignment, old, row, hours) : [];
  });
  const taken = new Set(rows.filter(({ id }) => before.has(id)).map(({ resourceId }) => resourceId));
  for (const { id, resourceId, units } of rows) {
    const resource = byId(schedule.resources).get(resourceId);
    if (!resource || taken.has(resourceId)) continue;
    taken.add(resourceId);
    assignments.push({ ...newTaskAssignment(schedule, task, resource, unitsOf(units), hours), id });
  }
  return withList(schedule, 'assignments', assignments);
}

function changedAssignment(
  schedule: Schedule,
  assignment: Assignment,
  before: ResourceRow,
  { resourceId, units: typed }: ResourceRow,
  hours: number,
): Assignment | [] {
  const isMoved = resourceId !== before.resourceId;
  if (!isMoved && typed === before.units) return assignment;
  if (isMoved && resourceId === '') return [];
  const moved = isMoved ? inOtherHands(schedule, assignment, resourceId) : assignment;
  // The quantity of a material is not told by units, and whoever takes over work has as much to do.
  const keepsQuantity = isMaterial(schedule, moved) || (typed === before.units && !isMaterial(schedule, assignment));
  if (keepsQuantity) return moved;
  const units = unitsOf(typed);
  return withWork(schedule, atUnits(moved, units), roundTo(units * hours, 2));
}

function isMaterial({ resources }: Schedule, { resourceId }: Assignment): boolean {
  return byId(resources).get(resourceId)?.type === 'material';
}

function unitsOf(text: string): number {
  const units = parseUnits(text);
  if (units === null || units < 0) throw new Error(`"${text}" is not a valid Units value.`);
  return units;
}
