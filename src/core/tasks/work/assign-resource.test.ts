/*
 * Checks how resources are put on a task and taken off it, by id or by typed names, and how typed
 * units are read. All changes start from one project with two resources of the same name, and told
 * shows the assignments and the number of resources.
 */
import { expect, it } from 'vitest';
import { exampleAssignment, exampleProject, exampleResource } from '../../schedule/example-project.fixture';
import type { Schedule } from '../../schedule/schedule';
import { assignToTask, removeFromTask, typedUnits } from './assign-resource';
import { addResourceNames } from './task-assignments';

const work = { budgetQty: 40, remainingQty: 40, units: 1 };
const role = exampleAssignment('A', '', { id: 'role', roleId: 'welder' });
const project = exampleProject({ A: { durationType: 'fixed-duration-units' } }, [], {
  resources: [
    exampleResource('mason', { name: 'Mason' }),
    exampleResource('namesake', { name: 'Mason' }),
    exampleResource('protection', { name: 'Protection, control & SCADA' }),
  ],
  assignments: [exampleAssignment('A', 'mason', { ...work, units: 0.333 }), role],
});
/**
 * The assignment to a role has no resource and no units, so it reads " undefined", with two blanks
 * after the comma.
 */
const told = ({ assignments, resources }: Schedule) =>
  [...assignments.map(({ resourceId, units }) => `${resourceId} ${units}`), `of ${resources.length}`].join(', ');

it('assigns the very resource that is meant, whatever it and others are called', () => {
  const both = assignToTask(project, 'id-A', 'namesake', 0.5);
  expect(told(both)).toBe('mason 0.333,  undefined, namesake 0.5, of 3');
  expect(told(assignToTask(both, 'id-A', 'namesake', 1))).toBe('mason 0.333,  undefined, namesake 1, of 3');
  expect(told(removeFromTask(both, 'id-A', 'mason'))).toBe('namesake 0.5,  undefined, of 3');
  // In whole percent, 0.333 is 0.33 already, so nothing changes and the very same schedule comes
  // back.
  expect(assignToTask(project, 'id-A', 'mason', 0.33)).toBe(project);
});

it('adds what is named to the resources of the task, and makes only those that are not known', () => {
  // The comma belongs to a known name, which is found whole and in any case of letters; the
  // semicolon separates the two names.
  const added = addResourceNames(project, 'id-A', 'protection, control & scada[50%]; Painter');
  expect(added.resources.slice(3)).toMatchObject([{ name: 'Painter' }]);
  const painter = added.resources[3].id;
  expect(told(added)).toBe(`mason 0.333,  undefined, protection 0.5, ${painter} 1, of 4`);
});

// Without a resource the text is a percentage: 33.4 becomes 33 whole percent, thus 0.33. Zero,
// negative and unreadable texts all mean full time.
it.each([
  ['50', 0.5],
  ['33.4 %', 0.33],
  ['0', 1],
  ['-20%', 1],
  ['half', 1],
  ['Infinity', 1],
])('reads the units %s as %d', (text, units) => {
  expect(typedUnits(text)).toBe(units);
});
