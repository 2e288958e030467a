/*
 * Tests afterRowPress with selectedProjects: each case plays a series of presses on one small tree
 * and compares the picked ids, order included.
 */
import { expect, test } from 'vitest';
import { projectTree } from '../../core/company/project-tree';
import { afterRowPress, nothingSelected, selectedProjects } from './project-selection';

const tree = projectTree(
  ['A', 'B', 'C', 'D', 'E'].map((id) => ({ id, code: id, name: id, activities: 0, eps: id < 'D' ? ['CIV'] : [] })),
  [],
);

test.each([
  { what: 'a click selects one alone', presses: 'A C', ids: 'C' },
  { what: 'Ctrl adds and takes away, in the order of picking', presses: 'D ctrl+A ctrl+B ctrl+A', ids: 'DB' },
  { what: 'Shift selects from the one picked last, over EPS rows too', presses: 'E ctrl+B shift+D', ids: 'BCD' },
  { what: 'a second range begins where the first did', presses: 'C shift+E shift+A', ids: 'ABC' },
  { what: 'without a selection, Shift selects one', presses: 'A ctrl+A shift+C', ids: 'C' },
  { what: 'an EPS node takes the place of the projects', presses: 'A CIV', ids: '' },
  { what: 'projects take the place of an EPS node', presses: 'CIV ctrl+D', ids: 'D' },
])('$what', ({ presses, ids }) => {
  const selection = presses.split(' ').reduce((before, press) => {
    // Reversed, since the key is optional: 'ctrl+A' gives A and ctrl, 'C' gives C and no key.
    const [id, key] = press.split('+').reverse();
    const row = tree.find((one) => one.id === id)!;
    return afterRowPress(before, tree, row, { range: key === 'shift', add: key === 'ctrl' });
  }, nothingSelected);
  expect(selectedProjects(tree, selection).join('')).toBe(ids);
  // Ids are one letter long, so the length of the text is their number. It is 0 for an EPS node,
  // which is itself the one selected id.
  expect(selection.ids.size).toBe(ids.length || 1);
});
