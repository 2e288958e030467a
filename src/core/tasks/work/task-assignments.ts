import { groupedBy } from '../../../basics/grouping';
import { inPlaceOf } from '../../../basics/lists';
import { sameItems, withList } from '../../../basics/unchanged';
import { leaving, withBudgetsHandedOn } from '../../edits/assigning';
import { newNamedResource } from '../../edits/resources';
import { ownRecordId, ownResources } from '../../merged-projects/same-resource';
import { assignmentsOf, crewOf } from '../../schedule/activity-records';
import { byId, findActivity, ownHoursPerDay } from '../../schedule/lookups';
import { type Assignment, hasLeft, type Resource } from '../../schedule/resources';
import type { Schedule } from '../../schedule/schedule';
import { isMaterial, parseResourceNames, parseUnits, textOfUnits, unitsIn } from '../texts/resource-names';
import { joiningAt, shownUnits, unitsText, withUnits } from './assignment-work';
import { durationFromWork, longestWork } from './recalculated-work';
import { withSharedEffort } from './shared-effort';
import { taskTypeOf } from './task-type';

/** A resource on a task with its units: a share of each working hour, where 1 is 100 %, or the quantity of a material. */
interface ResourceUnits {
  resourceId: string;
  /** Null: as many as there are already, or else one. */
  units: number | null;
}

/** Makes a typed list all the resources of a task. Names that are not known yet become new resources. */
export function applyResourceNames(schedule: Schedule, taskId: string, text: string): Schedule {
  return withNamedResources(schedule, taskId, text, []);
}

/** The same beside the resources that the task has. */
export function addResourceNames(schedule: Schedule, taskId: string, text: string): Schedule {
  return withNamedResources(schedule, taskId, text, taskResources(schedule, taskId));
}

/** The resources of a task as they are listed, one for each assignment. */
export function taskResources(schedule: Schedule, taskId: string): ResourceUnits[] {
  return crewOf(schedule, taskId).map((own) => ({
    resourceId: own.resourceId,
    units: shownUnits(schedule, own),
  }));
}

function withNamedResources(
  schedule: Schedule,
  taskId: string,
  text: string,
  kept: readonly ResourceUnits[],
): Schedule {
  const task = findActivity(schedule.activities, taskId);
  if (!task) return schedule;
  const known = byId(schedule.resources);
  const resources = [...schedule.resources];
  const own = crewOf(schedule, taskId).flatMap(({ resourceId }) => known.get(resourceId) ?? []);
  const ofProject = ownResources(schedule, task);
  const listed = parseResourceNames(text, schedule.resources, own).map(({ name, units }): ResourceUnits => {
    // The cell shows the resources of the task, so of several with one name these are meant, each in turn.
    const shown = resourceCalled(own, name, units);
    if (shown) own.push(...own.splice(own.indexOf(shown), 1));
    const knownTo = (some: readonly Resource[]) =>
      resourceCalled(some, name, units) ?? resourceCalled(some, name, null);
    let resource = shown ?? knownTo(ofProject) ?? knownTo(resources);
    if (!resource) {
      resource = newNamedResource(name, name.slice(0, 20));
      resources.push(resource);
    }
    // A name alone is a whole worker, but tells nothing of a quantity.
    const bare = isMaterial(resource) ? null : 1;
    return { resourceId: resource.id, units: units === null ? bare : unitsIn(resource, units) };
  });
  return setTaskAssignments(withList(schedule, 'resources', resources), taskId, [...kept, ...listed]);
}

/** The resource that somebody means: some have the initials of others for a name, or count in other units. */
function resourceCalled(resources: readonly Resource[], typed: string, units: string | null): Resource | undefined {
  const isMeant = (resource: Resource, text: string) =>
    text.trim().toLowerCase() === typed.toLowerCase() && (units === null || parseUnits(resource, units) !== null);
  return resources.find((one) => isMeant(one, one.name)) ?? resources.find((one) => isMeant(one, one.code));
}

/**
 * The same for a list of resources. Work, units and duration follow by the type of the task. Assignments that are listed
 * as they were stay, and so do those without a resource, as of roles that wait for one, and what others have recorded.
 */
export function setTaskAssignments(schedule: Schedule, taskId: string, listed: readonly ResourceUnits[]): Schedule {
  const task = findActivity(schedule.activities, taskId);
  if (!task) return schedule;
  const known = byId(schedule.resources);
  const recorded = assignmentsOf(schedule, taskId).filter(({ resourceId }) => known.has(resourceId));
  const before = recorded.filter((one) => !hasLeft(one));
  const present = new Set(before.map(({ resourceId }) => resourceId));
  const wanted = listed.map((one) =>
    present.has(one.resourceId) ? one : { ...one, resourceId: ownRecordId(schedule, task, one.resourceId) },
  );
  const isFixedDuration = taskTypeOf(task) === 'fixed-duration';
  const lasting = { ...task, originalDurationHours: task.originalDurationHours ?? ownHoursPerDay(schedule, task) };
  const assigned = entriesOf(before, wanted).flatMap(({ own, resourceId, units }) => {
    const resource = known.get(resourceId);
    if (!own) return resource ? joiningAt(schedule, lasting, resource, units ?? 1) : [];
    const isSame = units === null || textOfUnits(resource, units) === unitsText(schedule, own);
    return isSame ? own : withUnits(schedule, lasting, own, units, isFixedDuration);
  });
  if (sameItems(before, assigned) === before) return schedule;
  const after = withSharedEffort(schedule, task, before, assigned);
  const ids = new Set(after.map(({ id }) => id));
  const replaced = recorded.filter((one) => ids.has(one.id) || !hasLeft(one));
  const kept = before.flatMap((one) => (ids.has(one.id) ? [] : leaving(schedule, task, one)));
  const newcomers = after.filter(({ id }) => !recorded.some((one) => one.id === id));
  const crew = { ...schedule, assignments: inPlaceOf(schedule.assignments, replaced, [...after, ...kept]) };
  const changed = withBudgetsHandedOn(crew, newcomers);
  // Overtime or the calendar of a resource can have given the task another duration, which then still holds.
  const isAsLong = longestWork(schedule, task, after) === longestWork(schedule, task, before);
  return isAsLong || isFixedDuration ? changed : durationFromWork(changed, task, after);
}

interface Entry extends ResourceUnits {
  /** The assignment that the task has already. */
  own: Assignment | undefined;
}

/** Each listed resource with the assignment that it stands for. One that is listed too often only changes its units. */
function entriesOf(before: readonly Assignment[], listed: readonly ResourceUnits[]): Entry[] {
  const left = groupedBy(before, ({ resourceId }) => resourceId);
  const entries: Entry[] = [];
  for (const { resourceId, units } of listed) {
    const own = left.get(resourceId)?.shift();
    const earlier = own ? undefined : entries.findLast((entry) => entry.resourceId === resourceId);
    if (earlier) earlier.units = units ?? earlier.units;
    else entries.push({ resourceId, units, own });
  }
  return entries;
}
