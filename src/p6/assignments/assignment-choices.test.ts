/*
 * Checks which staff an assignment's role is offered, comparing the labels that staffChoices
 * returns for a role and its present resource.
 */
import { expect, test } from 'vitest';
import { exampleProject } from '../../core/schedule/example-project.fixture';
import type { Assignment, Resource } from '../../core/schedule/resources';
import { staffChoices } from './assignment-choices';

test('a role is offered to those who hold it, and whoever else has the work now is shown too', () => {
  // CREW holds no role, so it appears only as the present resource or when nobody holds the role.
  const resources = [
    { id: '1', code: 'RIG', roleIds: ['rigger'] },
    { id: '2', code: 'CREW' },
  ] as Resource[];
  const schedule = exampleProject({}, [], { resources });
  const offered = (roleId: string, resourceId: string) =>
    staffChoices(schedule, { roleId, resourceId } as Assignment).map(([, label]) => label);
  expect(offered('rigger', '')).toEqual(['(unstaffed)', 'RIG']);
  expect(offered('rigger', '2')).toEqual(['(unstaffed)', 'RIG', 'CREW']);
  expect(offered('rigger', '1')).toEqual(['(unstaffed)', 'RIG']);
  // Nobody is a welder, so everybody is offered.
  expect(offered('welder', '')).toEqual(['(unstaffed)', 'RIG', 'CREW']);
});
