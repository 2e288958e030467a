/*
 * Checks whole results in order, so a row that sorts differently fails as surely as one with wrong
 * content.
 */
import { expect, test } from 'vitest';
import { parseIdName } from './eps-path';
import { epsTree } from './eps-tree';

test('stored projects stand under their nodes of the enterprise structure', () => {
  const rows = epsTree([
    { id: '1', code: 'P10', name: 'Ten', eps: ['ENT|Enterprise', 'CIV'] },
    { id: '2', code: 'P9', name: 'Nine', eps: ['ent', ' '] },
    { id: '3', code: 'P1', name: 'One' },
  ]);
  // ENT and ent meet in one branch, as branches are keyed by the lower-cased ID, and the first
  // spelling gives its ID and name. The blank segment is skipped, so project 2 stands right below
  // ENT.
  expect(rows.map(({ key, name, depth, projectIds }) => [key, name, depth, projectIds.join()])).toEqual([
    ['ENT', 'Enterprise', 0, '1,2'],
    ['ENT/CIV', 'CIV', 1, '1'],
    ['ENT/CIV#1', 'Ten', 2, '1'],
    ['ENT#2', 'Nine', 1, '2'],
    ['#3', 'One', 0, '3'],
  ]);
  expect(['NEWEPS | New projects', 'CIV|', ' X '].map(parseIdName)).toEqual([
    { id: 'NEWEPS', name: 'New projects' },
    { id: 'CIV', name: 'CIV' },
    { id: 'X', name: 'X' },
  ]);
});
