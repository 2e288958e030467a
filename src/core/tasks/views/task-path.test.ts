/*
 * Checks the three kinds of task path on small networks of links, including circles and links
 * without a driving mark.
 */
import { expect, it } from 'vitest';
import { exampleProject } from '../../schedule/example-project.fixture';
import { taskPath } from './task-path';

function pathOf(task: string, links: string[], driving: string[] = []) {
  const schedule = exampleProject({ A: {}, B: {}, C: {} }, links);
  // A link has its own text as its id, so "A FS B" in driving marks that link and sets the others
  // to false.
  const relationships = schedule.relationships.map((link) => ({ ...link, driving: driving.includes(link.id) }));
  return (['predecessors', 'driving', 'successors'] as const).map((kind) =>
    [...taskPath({ ...schedule, relationships }, `id-${task}`, kind)].map((id) => id.slice(3)).join(' '),
  );
}

it('finds what leads to a task, what of it sets the dates, and what follows', () => {
  const chain = ['A FS B', 'B FS C'];
  // A drives B, but nothing drives C. The search begins at C and goes on from what it finds, so it
  // never gets to the link between A and B.
  expect(pathOf('C', chain, ['A FS B'])).toEqual(['B A', '', '']);
  expect(pathOf('C', chain, chain)).toEqual(['B A', 'B A', '']);
  expect(pathOf('A', chain)).toEqual(['', '', 'B C']);
});

it('comes to an end where the logic runs in a circle', () => {
  // A is met again by way of B, but a path leaves out the task it belongs to.
  expect(pathOf('A', ['A FS B', 'B FS A', 'B SS C'])).toEqual(['B', '', 'B C']);
});

it('marks what sets the dates of a project that has never been scheduled', () => {
  // These links do not pass through pathOf and get no marks from it, so what drives C has to be
  // worked out from the tasks themselves.
  const imported = exampleProject({ A: {}, B: { hours: 8 }, C: {} }, ['A FS C', 'B FS C']);
  expect([...taskPath(imported, 'id-C', 'driving')]).toEqual(['id-A']);
  const loop = exampleProject({ A: {}, B: {} }, ['A FS B', 'B FS A']);
  expect(taskPath(loop, 'id-A', 'driving').size).toBe(0);
});
