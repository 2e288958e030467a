/*
 * Checks that entered weights survive group names which plain objects already know, and that their
 * total carries no binary remainder.
 */
import { expect, test } from 'vitest';
import { enteredWeight, totalEntered, withEnteredWeight } from './weightage';

test('weights are entered and removed by group, whatever its name; 0 is one, and without any there is no record', () => {
  const names = ['Civil', '__proto__', 'constructor'];
  let weightage = withEnteredWeight(undefined, 'Piping', null);
  // A plain lookup of "constructor" would find the inherited function instead of null.
  expect(names.map((name) => enteredWeight(weightage, name))).toEqual([null, null, null]);
  names.forEach((name, place) => {
    weightage = withEnteredWeight(weightage, name, place * 10);
  });
  expect(names.map((name) => enteredWeight(weightage, name))).toEqual([0, 10, 20]);
  weightage = withEnteredWeight(weightage, '__proto__', null);
  // Civil stays with its 0, as only null removes a weight.
  expect(Object.entries(weightage!)).toEqual([
    ['Civil', 0],
    ['constructor', 20],
  ]);
  for (const name of names) weightage = withEnteredWeight(weightage, name, null);
  expect(weightage).toBeUndefined();
});

test('the total reads as it would on paper', () => {
  // Rounded to two places.
  expect(totalEntered({ a: 33.3, b: 33.3, c: 33.4, d: 0.1, e: 0.2 })).toBe(100.3);
});
