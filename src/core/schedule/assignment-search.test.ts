/*
 * Runs one fixed set of four assignments through the search with different typed texts and
 * compares the ids that come back, in order.
 */
import { expect, test } from 'vitest';
import { searchAssignments } from './assignment-search';
import { exampleProject } from './example-project.fixture';
import type { Assignment, Resource } from './resources';

test.each([
  ['', ['A crane', 'B crane', 'B', 'gone crane']],
  [' CRANE ', ['A crane', 'B crane', 'gone crane']],
  ['pour cr-1', ['B crane']],
  ['b', ['B crane', 'B']],
  ['steel', []],
])('"%s" finds assignments by what their activity and resource are called', (typed, found) => {
  const assignments = ['A crane', 'B crane', 'B', 'gone crane'].map((id) => {
    // An id doubles as the recipe: "B crane" becomes activity "id-B" with resource "crane", "B"
    // has an empty resource id, and "gone crane" points to an activity that the schedule lacks.
    const [activity, resourceId = ''] = id.split(' ');
    return { id, activityId: `id-${activity}`, resourceId } as Assignment;
  });
  const resources = [{ id: 'crane', code: 'CR-1', name: 'Tower crane' } as Resource];
  const schedule = exampleProject({ A: { name: 'Dig' }, B: { name: 'Pour' } }, [], { resources, assignments });
  expect(searchAssignments(schedule, typed).map(({ id }) => id)).toEqual(found);
});
