/*
 * Pins down when far-off boxes drop out of the main box and when they stay.
 */
import { Box3, Vector3 } from 'three';
import { expect, test } from 'vitest';
import { mainBox } from './main-box';

const span = (from: number, to = from + 1) => new Box3(new Vector3(from, 0, 0), new Vector3(to, 1, 1));
const row = (count: number, from = 0, step = 1) => Array.from({ length: count }, (_, at) => span(from + at * step));

// Of 22 filled boxes, floor(min(5.5, 3)) = 3 may be passed over, so both markers go. Of 110 it is
// still 3, so the ten distant ones stay.
test.each([
  ['leaves out markers on either side', [span(-5e6), ...row(20), span(900), new Box3()], span(0, 20)],
  ['holds a gatehouse', [...row(20), span(100)], span(0, 101)],
  ['holds a second building', [...row(100), ...row(10, 9000)], span(0, 9010)],
  ['holds the ground, however wide', [...row(20), span(-9000, 9000)], span(-9000, 9000)],
  ['holds all masts of a line', row(4, 0, 400), span(0, 1201)],
  ['holds both of two parts', [span(0), span(5e6)], span(0, 5e6 + 1)],
  ['of nothing is empty', [new Box3()], new Box3()],
])('the main box %s', (_case, boxes, expected) => {
  expect(mainBox(boxes)).toEqual(expected);
});
