/*
 * Builds project trees from a few projects and a list of nodes, then asks the same tree which
 * nodes exist and which rows stay open when some are collapsed.
 */
import { expect, test } from 'vitest';
import { hasEpsNode, openRows, projectTree } from './project-tree';

const project = (id: string, activities: number, ...eps: string[]) => ({ id, code: id, name: id, activities, eps });

test('projects and the nodes that hold none make one tree, whose nodes add up what lies below', () => {
  const tree = projectTree(
    [project('A', 10, 'CIV | Civil works', 'ROADS'), project('B', 5, 'civ'), project('C', 1)],
    [['CIV', 'RAIL | Railways'], ['EMPTY']],
  );
  // CIV has 10 + 5 = 15, as the path "civ" of B joins the node of A. RAIL and EMPTY come from the
  // list alone and add up to 0. Nodes go before projects on each level, so A and B follow theirs.
  expect(tree.map(({ id, depth, path, activities }) => [id, depth, path.join(' > '), activities])).toEqual([
    ['CIV', 0, 'CIV | Civil works', 15],
    ['RAIL', 1, 'CIV | Civil works > RAIL | Railways', 0],
    ['ROADS', 1, 'CIV | Civil works > ROADS', 10],
    ['A', 2, 'CIV | Civil works > ROADS', 10],
    ['B', 1, 'CIV | Civil works', 5],
    ['EMPTY', 0, 'EMPTY', 0],
    ['C', 0, '', 1],
  ]);
  const isTaken = (...path: string[]) => hasEpsNode(tree, path);
  // The whole path counts: ROADS exists only below CIV, and C is a project, not a node.
  expect([isTaken('civ | Other'), isTaken('CIV', 'roads'), isTaken('ROADS'), isTaken('C')]).toEqual([
    true,
    true,
    false,
    false,
  ]);
  const idsWithout = (...collapsed: number[]) =>
    openRows(tree, new Set(collapsed.map((place) => tree[place].rowId))).map(({ id }) => id);
  expect(idsWithout(2)).toEqual(['CIV', 'RAIL', 'ROADS', 'B', 'EMPTY', 'C']);
  // With CIV collapsed, rows are hidden until EMPTY is back at depth 0; ROADS is among them, so
  // its own state makes no difference.
  expect(idsWithout(0, 2)).toEqual(['CIV', 'EMPTY', 'C']);
});

test('projects of which nobody knows yet where they are filed stand apart, below all others', () => {
  const unknown = ['P10', 'P9'].map((id) => ({ id, code: id, name: id, activities: 0, eps: undefined }));
  // Z has an empty path, which is a known place at the top level. Only an undefined path puts a
  // project apart.
  const tree = projectTree([...unknown, project('Z', 1)], [['CIV']]);
  expect(tree.map(({ kind, id, depth }) => `${depth} ${kind} ${id}`)).toEqual([
    '0 eps CIV',
    '0 project Z',
    '0 apart ',
    '1 project P9',
    '1 project P10',
  ]);
});
