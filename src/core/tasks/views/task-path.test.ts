import { expect, it } from 'vitest';
import { exampleProject } from '../../schedule/example-project.fixture';
import { taskPathSets } from './task-path';

function pathOf(task: string, links: string[], driving: string[] = []) {
  const schedule = exampleProject({ A: {}, B: {}, C: {} }, links);
  const relationships = schedule.relationships.map((link) => ({ ...link, driving: driving.includes(link.id) }));
  const sets = taskPathSets({ ...schedule, relationships }, `id-${task}`);
  const codes = (ids: ReadonlySet<string>) => [...ids].map((id) => id.slice(3)).join(' ');
  return [codes(sets.predecessors), codes(sets.driving), codes(sets.successors)];
}

it('finds what leads to a task, what of it sets the dates, and what follows', () => {
  const chain = ['A FS B', 'B FS C'];
  expect(pathOf('C', chain, ['A FS B'])).toEqual(['B A', '', '']);
  expect(pathOf('C', chain, chain)).toEqual(['B A', 'B A', '']);
  expect(pathOf('A', chain)).toEqual(['', '', 'B C']);
});

it('comes to an end where the logic runs in a circle', () => {
  expect(pathOf('A', ['A FS B', 'B FS A', 'B SS C'])).toEqual(['B', '', 'B C']);
});
