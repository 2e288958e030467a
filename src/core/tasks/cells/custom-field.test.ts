/*
 * Checks what typing into custom fields of task A does to its `userFields`. A table of texts goes
 * through `applyTaskField` one by one, each from the same `project`, so no case builds on another.
 */
import { expect, test } from 'vitest';
import { exampleProject } from '../../schedule/example-project.fixture';
import { applyTaskField } from './custom-field';

const fields = { Zone: 'North', Permit: '2026-03-09' };
const project = exampleProject({ A: { userFields: fields } }, [], {
  udfDefs: [
    { name: 'Permit', type: 'date' },
    { name: 'Zone', type: 'text' },
    { name: 'Height', type: 'number' },
  ],
});

test.each([
  ['Permit', 'Fri 13/3/26', { ...fields, Permit: '2026-03-13' }],
  ['Permit', ' ', { Zone: 'North' }],
  ['Zone', '', { Permit: '2026-03-09' }],
  ['Height', '3,200.5', { ...fields, Height: '3200.5' }],
])('the custom field %s takes "%s"', (field, text, expected) => {
  // What is stored is the plain value: the date without its weekday, the number without its comma.
  // A blank text takes the key away.
  expect(applyTaskField(project, 'id-A', field, text).activities[0].userFields).toEqual(expected);
});

test('a field refuses what it cannot hold, and what a field shows already changes nothing', () => {
  expect(() => applyTaskField(project, 'id-A', 'Permit', 'soon')).toThrow('"soon" is not a date. Type it as dd/mm/yy.');
  expect(() => applyTaskField(project, 'id-A', 'Height', 'high')).toThrow('"high" is not a number.');
  // `toBe` asks for the very same project, not an equal copy.
  for (const [field, text] of Object.entries(fields))
    expect(applyTaskField(project, 'id-A', field, text)).toBe(project);
});
