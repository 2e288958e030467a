/*
 * Checks what mergeRole leaves of a role's assignments and resources, both when another role takes
 * over and when null deletes it. An assignment with an empty resourceId is waiting for somebody,
 * and this decides whether it can go with the role. The cases share one project and compare it
 * through a short summary, so mergeRole has to return new schedules and leave its input as it was.
 */
import { expect, test } from 'vitest';
import { exampleAssignment, exampleProject } from '../schedule/example-project.fixture';
import type { Assignment, Resource, Role } from '../schedule/resources';
import type { Schedule } from '../schedule/schedule';
import { mergeRole } from './roles';

const role = (id: string): Role => ({ id, code: id.toUpperCase(), name: id, pricePerUnit: 50 });
const resource = (id: string, ...roleIds: string[]) => ({ id, roleIds }) as Resource;
const assigned = (id: string, resourceId: string, roleId: string | null) => ({ id, resourceId, roleId }) as Assignment;

const project: Schedule = exampleProject({}, [], {
  roles: [role('fitter'), role('welder'), role('cook')],
  resources: [resource('ann', 'fitter', 'cook'), resource('bob', 'welder', 'fitter'), resource('cy', 'cook')],
  assignments: [assigned('waiting', '', 'fitter'), assigned('staffed', 'ann', 'fitter'), assigned('other', '', 'cook')],
});
const summary = ({ roles, resources, assignments }: Schedule) => ({
  roles: roles?.map(({ id }) => id),
  fills: resources.map(({ roleIds }) => roleIds?.join(' ')),
  assignments: assignments.map(({ id, roleId }) => `${id} ${roleId}`),
});

test('a role that is merged hands on its assignments and its resources, each once', () => {
  // The new role takes the old one's place in the list, so ann has "welder cook"; bob would have
  // welder twice, and the set drops the second.
  expect(summary(mergeRole(project, 'fitter', 'welder'))).toEqual({
    roles: ['welder', 'cook'],
    fills: ['welder cook', 'welder', 'cook'],
    assignments: ['waiting welder', 'staffed welder', 'other cook'],
  });
});

test('of a role that is deleted, only work that somebody does stays', () => {
  // "waiting" has no resource and goes, while "staffed" keeps ann and only loses its role.
  expect(summary(mergeRole(project, 'fitter', null))).toEqual({
    roles: ['welder', 'cook'],
    fills: ['cook', 'welder', 'cook'],
    assignments: ['staffed null', 'other cook'],
  });
  expect(mergeRole(project, 'gone', null)).toBe(project);
});

test('a role that has recorded something stays until it is deleted again', () => {
  const recorded = { budgetQty: 40, actualQty: 30, remainingQty: 10 };
  const begun = exampleProject({ A: { status: 'in-progress' }, B: {} }, [], {
    roles: [role('fitter')],
    assignments: ['A', 'B'].map((code) => ({
      ...exampleAssignment(code, '', code === 'A' ? recorded : { budgetQty: 40, remainingQty: 40 }),
      roleId: 'fitter',
    })),
  });
  const left = mergeRole(begun, 'fitter', null);
  // B has nothing recorded and goes at once. A has 30 done, so it stays with nothing remaining,
  // and it keeps the role in the project, since its roleId must still find one.
  expect(left).toMatchObject({ roles: [{ id: 'fitter' }], assignments: [{ actualQty: 30, remainingQty: 0 }] });
  expect(mergeRole(left, 'fitter', null)).toMatchObject({ roles: [], assignments: [] });
});
