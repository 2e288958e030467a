import { expect, test } from 'vitest';
import { exampleProject } from '../../core/schedule/example-project.fixture';
import { extrasOf, listRows, type ProjectListRow } from './project-extras';

const entry = (id: string, version: number) => {
  return { id, code: id, name: id, dataDate: null, version, updatedAt: '', updatedBy: null };
};

test('projects wait where they are listed until they are filed all at once', () => {
  const inCiv = extrasOf(exampleProject({ A: {} }, [], { eps: ['CIV'] }));
  const entries = [entry('A', 1), entry('B', 1)];
  const placesOf = (rows: readonly ProjectListRow[]) => rows.map(({ eps }) => eps.join());
  const atFirst = listRows(entries, { figures: new Map([['A', inCiv]]), left: 1, failed: 0 });
  expect(placesOf(atFirst)).toEqual(['CIV', '']);
  const inRail = { ...inCiv, eps: ['RAIL'] };
  const meanwhile = listRows(entries, { figures: new Map([['A', inRail]]), left: 1, failed: 0 }, atFirst);
  expect(placesOf(meanwhile)).toEqual(['CIV', '']);
  const figures = new Map([
    ['A', inRail],
    ['B', inCiv],
  ]);
  const atLast = listRows(entries, { figures, left: 0, failed: 0 }, meanwhile);
  expect(placesOf(atLast)).toEqual(['RAIL', 'CIV']);
});

test('a project keeps its figures while its new version is read, but not when that fails', () => {
  const filed = extrasOf(exampleProject({ A: {} }, [], { eps: ['CIV'], strategicPriority: 7 }));
  const known = { figures: new Map([['A', filed]]), left: 1, failed: 0 };
  const before = listRows([entry('A', 1), entry('B', 1)], known);
  expect(before.map(({ extras }) => extras)).toEqual([filed, undefined]);
  const reading = listRows([entry('A', 2)], { figures: new Map(), left: 1, failed: 0 }, before);
  expect(reading[0].extras).toBe(filed);

  const failed = { figures: new Map([['C', null]]), left: 0, failed: 2 };
  const after = listRows([entry('A', 2), entry('B', 1), entry('C', 1)], failed, before);
  const unread = {
    eps: [],
    reflectionOf: null,
    activities: 0,
    priority: 500,
    baseline: '<Current Project>',
    baselineDate: null,
  };
  expect(after.map(({ extras }) => extras)).toEqual([unread, unread, unread]);
});
