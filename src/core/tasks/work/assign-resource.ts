import type { Resource } from '../../schedule/resources';
import type { Schedule } from '../../schedule/schedule';
import { wholeUnits } from '../../schedule/work-units';
import { isMaterial, parseUnits, unitsIn } from '../texts/resource-names';
import { setTaskAssignments, taskResources } from './task-assignments';

/** Has a resource work on a task at some units. One that does already gets these units. */
export function assignToTask(schedule: Schedule, taskId: string, resourceId: string, units: number): Schedule {
  const listed = taskResources(schedule, taskId);
  const own = listed.filter((entry) => entry.resourceId === resourceId);
  for (const entry of own) entry.units = units;
  return setTaskAssignments(schedule, taskId, own.length > 0 ? listed : [...listed, { resourceId, units }]);
}

export function removeFromTask(schedule: Schedule, taskId: string, resourceId: string): Schedule {
  const left = taskResources(schedule, taskId).filter((entry) => entry.resourceId !== resourceId);
  return setTaskAssignments(schedule, taskId, left);
}

/**
 * The units that a text means, in whole percent. What is no share of the working time means all of it, but what is no quantity
 * of a material throws a sentence.
 */
export function typedUnits(text: string, resource?: Resource): number {
  if (isMaterial(resource)) return unitsIn(resource, text);
  const percent = wholeUnits(parseUnits(resource, text) ?? 1);
  return percent > 0 ? percent / 100 : 1;
}
