/*
 * Checks that code types in use follow edits, even under names that plain objects inherit.
 */
import { expect, test } from 'vitest';
import { withText } from '../../basics/keyed-texts';
import { exampleProject } from './example-project.fixture';
import { codeTypesInUse, codeValuesOfOthers } from './names-in-use';

test('code types are found again when an activity gets another one, whatever it is called', () => {
  const { activities } = exampleProject({ A: { codes: { Zone: 'Z1' } }, B: {} });
  const [a, b] = activities;
  expect(codeTypesInUse(activities)).toEqual(['Zone']);
  // In an object literal, `__proto__: 'P'` would set the prototype instead of adding a key.
  const coded = [a, { ...b, codes: withText(withText(b.codes, '__proto__', 'P'), 'constructor', 'C') }];
  // Sorted by character code: "Z" is 90, "_" 95, "c" 99.
  expect(codeTypesInUse(coded)).toEqual(['Zone', '__proto__', 'constructor']);
  expect([...codeValuesOfOthers(coded, '__proto__', a)]).toEqual(['P']);
  // Only A is left to ask, and its inherited `constructor` must not count as a value.
  expect([...codeValuesOfOthers(coded, 'constructor', b)]).toEqual([]);
  expect(codeTypesInUse([a, { ...b, codes: withText(coded[1].codes, '__proto__', '') }])).toEqual([
    'Zone',
    'constructor',
  ]);
  expect(codeTypesInUse(coded.slice(1))).toEqual(['__proto__', 'constructor']);
});
