import { expect, test } from 'vitest';
import { exampleProject } from '../../core/schedule/example-project.fixture';
import { extrasOf, listRows } from './project-extras';

const entry = (id: string, version: number) => {
  return { id, code: id, name: id, dataDate: null, version, updatedAt: '', updatedBy: null };
};

test('a project keeps its place in the tree while its new version is read, and when that fails', () => {
  const filed = extrasOf(exampleProject({ A: {} }, [], { eps: ['CIV'], strategicPriority: 7 }));
  const known = { figures: new Map([['A', filed]]), left: 1, failed: 0 };
  const before = listRows([entry('A', 1), entry('B', 1)], known);
  expect(before.map(({ extras }) => extras)).toEqual([filed, undefined]);

  const failed = { figures: new Map([['C', null]]), left: 0, failed: 2 };
  const after = listRows([entry('A', 2), entry('B', 1), entry('C', 1)], failed, before);
  const unread = { eps: [], activities: 0, priority: 500, baseline: '<Current Project>', baselineDate: null };
  expect(after.map(({ extras }) => extras)).toMatchObject([filed, unread, unread]);
});
