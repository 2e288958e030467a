import { makeId } from '../../../basics/ids';
import { handedOver, leaving, withAssignments } from '../../edits/assigning';
import { ownRecordId } from '../../merged-projects/same-resource';
import type { Activity } from '../../schedule/activity';
import { crewOf } from '../../schedule/activity-records';
import { byId, findActivity } from '../../schedule/lookups';
import type { Assignment } from '../../schedule/resources';
import type { Schedule } from '../../schedule/schedule';
import { isMaterial, parseUnits, textOfUnits, unitsIn } from '../texts/resource-names';
import { joiningAt, unitsText, withUnits } from '../work/assignment-work';

/** An assignment of a task, as a form shows it. */
export interface ResourceRow {
  /** Of the assignment, also of one that is still to be made. */
  id: string;
  /** Empty while none is chosen, and for a role that has nobody yet. */
  resourceId: string;
  units: string;
}

export function resourceRows(schedule: Schedule, taskId: string): ResourceRow[] {
  return crewOf(schedule, taskId).map((assignment) => {
    const { id, resourceId } = assignment;
    return { id, resourceId, units: unitsText(schedule, assignment) };
  });
}

export function newResourceRow(): ResourceRow {
  return { id: makeId('asg'), resourceId: '', units: '100%' };
}

/** A row for which another resource is chosen. Its number stays, unless it would mean something else there. */
export function withRowResource({ resources }: Schedule, row: ResourceRow, resourceId: string): ResourceRow {
  const [before, after] = [row.resourceId, resourceId].map((id) => byId(resources).get(id));
  const units = isMaterial(before) === isMaterial(after) ? parseUnits(before, row.units) : 1;
  return { ...row, resourceId, units: units === null ? row.units : textOfUnits(after, units) };
}

/**
 * The project with the rows of a form as the assignments of a task; what was left as the form opened stays as it is
 * stored. A new row for a resource that has one already adds nothing. Throws a sentence about units that are none.
 */
export function withResourceRows(
  schedule: Schedule,
  taskId: string,
  opened: readonly ResourceRow[],
  edited: readonly ResourceRow[],
): Schedule {
  const task = findActivity(schedule.activities, taskId)!;
  const before = byId(opened);
  const rows = edited.map((row) => {
    const isChosen = row.resourceId !== before.get(row.id)?.resourceId;
    return isChosen ? { ...row, resourceId: ownRecordId(schedule, task, row.resourceId) } : row;
  });
  const after = byId(rows);
  let changed = schedule;
  for (const old of opened) {
    const assignment = byId(schedule.assignments).get(old.id);
    if (!assignment) continue;
    const row = after.get(old.id);
    const crew = row ? changedAssignment(changed, task, assignment, old, row) : leaving(changed, task, assignment);
    if (crew[0] !== assignment) changed = withAssignments(changed, crew, assignment);
  }
  const taken = new Set(rows.filter(({ id }) => before.has(id)).map(({ resourceId }) => resourceId));
  for (const { resourceId, units } of rows) {
    const resource = byId(schedule.resources).get(resourceId);
    if (!resource || taken.has(resourceId)) continue;
    taken.add(resourceId);
    changed = withAssignments(changed, [joiningAt(changed, task, resource, unitsIn(resource, units))]);
  }
  return changed;
}

function changedAssignment(
  schedule: Schedule,
  task: Activity,
  assignment: Assignment,
  before: ResourceRow,
  { resourceId, units: typed }: ResourceRow,
): Assignment[] {
  const isMoved = resourceId !== before.resourceId;
  if (!isMoved && typed === before.units) return [assignment];
  if (isMoved && resourceId === '') return leaving(schedule, task, assignment);
  const [taken, ...kept] = isMoved ? handedOver(schedule, assignment, resourceId) : [assignment];
  const [from, to] = [before.resourceId, resourceId].map((id) => byId(schedule.resources).get(id));
  const units = unitsIn(to, typed);
  // Whoever takes over work has as much to do, but hours are no quantity of a material.
  const isAsMuch = textOfUnits(to, units) === withRowResource(schedule, before, resourceId).units;
  const isTakenOver = isAsMuch && isMaterial(from) === isMaterial(to);
  return [isTakenOver ? taken : withUnits(schedule, task, taken, units, true), ...kept];
}
