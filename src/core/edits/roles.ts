import { countedBy } from '../../basics/grouping';
import { makeId } from '../../basics/ids';
import { remembered } from '../../basics/remembered';
import { firstFree } from '../../basics/texts';
import { withList } from '../../basics/unchanged';
import type { Assignment, Role } from '../schedule/resources';
import type { Schedule } from '../schedule/schedule';
import { leavingAll } from './assigning';

/** How many assignments each role has, staffed or not. */
export const assignmentsPerRole = remembered((assignments: readonly Assignment[]) =>
  countedBy(assignments, ({ roleId }) => roleId),
);

export function newRole(roles: readonly Role[] = []): Role {
  const codes = roles.map(({ code }) => code);
  return { id: makeId('role'), code: firstFree('ROLE', roles.length + 1, codes), name: 'New Role', pricePerUnit: 0 };
}

export function copyOfRole(role: Role): Role {
  return { ...structuredClone(role), id: makeId('role'), code: `${role.code}-1` };
}

/** Tells the assignments that a role has for itself, as no resource fills it there. */
export const isWaitingFor =
  (id: string) =>
  ({ roleId, resourceId }: Assignment) =>
    roleId === id && resourceId === '';

/**
 * The schedule without a role. Another one takes over its assignments and the resources that fill it. Without such a
 * one, assignments that have a resource keep it, and those that were waiting for one go as well. The role itself stays as long
 * as something is recorded on these: they go with that once it is deleted again.
 */
export function mergeRole(schedule: Schedule, id: string, targetId: string | null): Schedule {
  const { roles, resources, assignments } = schedule;
  if (!roles?.some((role) => role.id === id)) return schedule;
  const isWaiting = isWaitingFor(id);
  const taken = targetId === null ? leavingAll(schedule, isWaiting) : assignments;
  const isKept = targetId === null && taken.some(isWaiting);
  const left: Schedule = {
    ...schedule,
    roles: isKept ? roles : roles.filter((role) => role.id !== id),
    resources: resources.map((resource) => {
      if (!resource.roleIds?.includes(id)) return resource;
      const filled = resource.roleIds.flatMap((roleId) => (roleId === id ? (targetId ?? []) : roleId));
      return { ...resource, roleIds: [...new Set(filled)] };
    }),
  };
  const isHandedOn = (one: Assignment) => one.roleId === id && !(isKept && isWaiting(one));
  const handedOn = taken.map((one) => (isHandedOn(one) ? { ...one, roleId: targetId } : one));
  return withList(left, 'assignments', handedOn);
}
