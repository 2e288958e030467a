import { makeId } from '../../basics/ids';
import { withText } from '../../basics/keyed-texts';
import { firstFree } from '../../basics/texts';
import { withFields, withList } from '../../basics/unchanged';
import { assignmentsByResource } from '../schedule/lookups';
import type { Resource } from '../schedule/resources';
import type { Schedule } from '../schedule/schedule';
import { leavingAll } from './assigning';
import { removeRecord } from './change-records';
import { withMaxUnits } from './dated-rates';

/** A resource to begin with, under the first free code from the number of resources on. */
export function newResource({ resources }: Pick<Schedule, 'resources'>): Resource {
  return {
    id: makeId('rsrc'),
    code: freeCode(resources),
    name: 'New Resource',
    type: 'labor',
    unit: 'h',
    pricePerUnit: 0,
  };
}

const freeCode = (resources: readonly Resource[]) =>
  firstFree(
    'R',
    resources.length + 1,
    resources.map(({ code }) => code),
  );

/** Whether a code is one of those that new resources are given here, under which each project has somebody else. */
export const isGivenCode = (code: string) => /^R\d{1,2}$/.test(code);

/** A resource from another project, under a free code where somebody else has been given its own. */
export function withFreeCode(resource: Resource, resources: readonly Resource[]): Resource {
  const isTaken = isGivenCode(resource.code) && resources.some(({ code }) => code === resource.code);
  return isTaken ? { ...resource, code: freeCode(resources) } : resource;
}

/** Somebody new of whom only a name has been typed, with a limit, so that levelling can do something about too much work. */
export function newNamedResource(typed: string, code?: string): Resource {
  const name = typed.trim();
  return {
    id: makeId('res'),
    code: code ?? name.slice(0, 3).toUpperCase(),
    name,
    type: 'labor',
    unit: 'h',
    pricePerUnit: 0,
    maxUnitsPerHour: 1,
  };
}

/** A resource of another type. A material has no limit. */
export function withResourceType(resource: Resource, type: Resource['type']): Resource {
  const unit = unitOfType(type, resource.unit);
  return withFields(type === 'material' ? withMaxUnits(resource, null) : resource, { type, unit });
}

/** What a resource counts in once it is of a type: people and machines in hours, a material in a unit of its own. */
export function unitOfType(type: Resource['type'], unit: string): string {
  if (type !== 'material') return 'h';
  return unit === 'h' ? 'unit' : unit;
}

/** A resource that has a role, or has it no more. */
export function withRole(resource: Resource, roleId: string, isHeld: boolean): Resource {
  const others = (resource.roleIds ?? []).filter((id) => id !== roleId);
  return withFields(resource, { roleIds: isHeld ? [...others, roleId] : others });
}

/** A resource with another value of a code type; the empty text is none. */
export function withResourceCode(resource: Resource, type: string, value: string): Resource {
  const { codes = {} } = resource;
  const changed = withText(codes, type, value);
  return changed === codes ? resource : { ...resource, codes: changed };
}

/**
 * The project without a resource, its assignments, and its place among the resources that are levelled. Where it has recorded
 * something, it only leaves all of its work, and goes with what it has recorded once it is deleted again.
 */
export function deleteResource(schedule: Schedule, id: string): Schedule {
  const left = withList(
    schedule,
    'assignments',
    leavingAll(schedule, ({ resourceId }) => resourceId === id),
  );
  if (assignmentsByResource(left.assignments).has(id)) return left;
  const rest = removeRecord(left, 'resources', id);
  const { levelingOptions } = schedule;
  if (!levelingOptions?.resourceIds?.includes(id)) return rest;
  const resourceIds = levelingOptions.resourceIds.filter((leveled) => leveled !== id);
  return { ...rest, levelingOptions: { ...levelingOptions, resourceIds } };
}
