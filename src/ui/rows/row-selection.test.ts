/*
 * Checks how presses and moves change the selection in a small list with headings at its start,
 * middle and end.
 */
import { expect, test } from 'vitest';
import { afterMove, afterPress, type RowSelection, type SelectableRows } from './row-selection';

/** A dash is a heading. */
const list = '-ab-cde-';
const rows: SelectableRows = {
  count: list.length,
  idAt: (place) => (list[place] === '-' ? undefined : list[place]),
  placeOf: (id) => (list.includes(id) ? list.indexOf(id) : undefined),
};

/** A selection reads "ids focus anchor". */
function read(text: string): RowSelection {
  // Each letter of the first part is an id: "ab b a" selects a and b. An empty text gives no ids,
  // and null for focus and anchor.
  const [ids = '', focus = null, anchor = null] = text.split(' ').map((part) => part || undefined);
  return { ids: new Set(ids), focus, anchor };
}

// A range runs from the anchor, which stays, and skips headings; an unknown anchor such as x
// leaves just the pressed row.
test.each([
  ['ab b a', '', 'd', 'd d d'],
  ['d d d', 'range', 'b', 'bcd b d'],
  ['ad d d', 'range', 'e', 'de e d'],
  ['ad d d', 'range add', 'e', 'ade e d'],
  ['x x x', 'range', 'c', 'c c c'],
  ['a a a', 'add', 'c', 'ac c c'],
  ['ac c c', 'add', 'c', 'a a c'],
  ['ac a a', 'menu', 'c', 'ac a c'],
  ['ac a a', 'menu', 'd', 'd d d'],
])('from "%s", a press (%s) on %s gives "%s"', (before, keys, id, after) => {
  const press = { range: keys.includes('range'), add: keys.includes('add'), menu: keys.includes('menu') };
  expect(afterPress(read(before), rows, id, press)).toEqual(read(after));
});

// Steps count headings too: b is at place 2, so 3 steps lead to d at 5.
test.each([
  ['b b b', 1, false, 'c c c'],
  ['c c c', -1, false, 'b b b'],
  ['e e e', 1, false, 'e e e'],
  ['', -1, false, 'a a a'],
  ['', 1, false, 'a a a'],
  ['b b b', Infinity, false, 'e e e'],
  ['b b b', 3, true, 'bcd d b'],
  ['d d d', -Infinity, true, 'abcd a d'],
])('from "%s", a move by %s (extending: %s) gives "%s"', (before, steps, extend, after) => {
  expect(afterMove(read(before), rows, steps, extend)).toEqual(read(after));
});
