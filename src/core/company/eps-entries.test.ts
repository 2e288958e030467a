/*
 * Checks how paths of EPS nodes become an ordered tree of entries, and how nodes are copied,
 * added, moved and deleted. Paths are written as "A > B" and split into their parts, where "ID |
 * Name" gives a node a name.
 */
import { expect, test } from 'vitest';
import { copiedEpsPaths, epsEntries, previousSibling } from './eps-entries';
import { movedEpsList, newEpsPath, withoutEpsNode } from './eps-path';

const paths = (...texts: string[]) => texts.map((text) => text.split(' > '));

test('nodes stand above what is below them, in the order of their numbers, with the projects filed there', () => {
  const projects = paths('EPS10 > X', 'A | Alpha > B', 'A > B > C');
  // The empty path adds no node. Projects are read before the list, so A is named Alpha and not
  // Other.
  const entries = epsEntries([...projects, []], paths('A-2', 'EPS2', 'a', 'A | Other', 'A > EPS1'));
  expect(entries.map(({ key, name, depth, projects }) => `${key}, ${name}, ${depth}: ${projects}`)).toEqual([
    'a, a, 0: 0',
    'A, Alpha, 0: 2',
    'A/B, B, 1: 2',
    'A/B/C, C, 2: 1',
    'A/EPS1, EPS1, 1: 0',
    'A-2, A-2, 0: 0',
    'EPS2, EPS2, 0: 0',
    'EPS10, EPS10, 0: 1',
    'EPS10/X, X, 1: 1',
  ]);
  const before = (place: number) => previousSibling(entries, entries[place])?.key;
  // Places 2 and 8 meet their parent first and so have no sibling before them; place 4 skips the
  // deeper A/B/C.
  expect([0, 2, 4, 5, 8].map(before)).toEqual([undefined, undefined, 'A/B', 'A', undefined]);
  expect(copiedEpsPaths(entries, entries[1], ['EPS2'])).toEqual(
    paths('EPS2 > A-1 | Alpha', 'EPS2 > A-1 | Alpha > B', 'EPS2 > A-1 | Alpha > B > C', 'EPS2 > A-1 | Alpha > EPS1'),
  );
});

test('a slash within an ID parts no nodes', () => {
  const entries = epsEntries([], paths('A/B > C', 'A > B > D'));
  expect(entries.map(({ depth, id }) => `${depth} ${id}`)).toEqual(['0 A', '1 B', '2 D', '0 A/B', '1 C']);
});

test('a new node takes the first free ID of its parent', () => {
  const taken = paths('A | Alpha > EPS1 | One > EPS2', 'A > EPS3', 'EPS2');
  // Just the direct children count: under A, EPS2 is free although a deeper node has it.
  expect([newEpsPath(['A'], taken), newEpsPath([], taken)]).toEqual(paths('A > EPS2 | New EPS', 'EPS1 | New EPS'));
});

test('a parent stays when its only node is moved away or deleted', () => {
  const list = paths('A > B > C', 'AB');
  expect(withoutEpsNode(list, ['A', 'B'])).toEqual(paths('AB', 'A'));
  expect(movedEpsList(list, ['A', 'B'], ['B'])).toEqual(paths('B > C', 'AB', 'A'));
  // A still appears in the moved path, so it needs no entry of its own.
  expect(movedEpsList(list, ['A', 'B'], ['A', 'X'])).toEqual(paths('A > X > C', 'AB'));
  expect(movedEpsList([], ['A', 'B'], ['A', 'X'])).toEqual([]);
});
