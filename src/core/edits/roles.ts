import { countedBy } from '../../basics/grouping';
import { makeId } from '../../basics/ids';
import { remembered } from '../../basics/remembered';
import { firstFree } from '../../basics/texts';
import { withList } from '../../basics/unchanged';
import type { Assignment, Role } from '../schedule/resources';
import type { Schedule } from '../schedule/schedule';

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

/**
 * The schedule without a role. Another one takes over its assignments and the resources that fill it. Without such a
 * one, assignments that have a resource keep it, and those that were waiting for one go as well.
 */
export function mergeRole(schedule: Schedule, id: string, targetId: string | null): Schedule {
  const { roles, resources, assignments } = schedule;
  if (!roles?.some((role) => role.id === id)) return schedule;
  const isLeft = (assignment: Assignment) =>
    assignment.roleId !== id || targetId !== null || assignment.resourceId !== '';
  const left: Schedule = {
    ...schedule,
    roles: roles.filter((role) => role.id !== id),
    resources: resources.map((resource) => {
      if (!resource.roleIds?.includes(id)) return resource;
      const filled = resource.roleIds.flatMap((roleId) => (roleId === id ? (targetId ?? []) : roleId));
      return { ...resource, roleIds: [...new Set(filled)] };
    }),
  };
  const taken = assignments
    .filter(isLeft)
    .map((assignment) => (assignment.roleId === id ? { ...assignment, roleId: targetId } : assignment));
  return withList(left, 'assignments', taken);
}
