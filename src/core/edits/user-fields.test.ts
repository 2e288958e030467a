/*
 * Checks user fields that are either defined in the project or merely present on activities, and
 * the rules for their types, formulas and conditions. Edits start from the merged, sorted list of
 * both kinds, so the first real change writes definitions for all of them.
 */
import { expect, test } from 'vitest';
import { exampleProject } from '../schedule/example-project.fixture';
import type { UdfDefinition } from '../schedule/schedule';
import {
  activitiesWithUserField,
  addUserField,
  allUserFields,
  changeUserField,
  deleteUserField,
  ruleOnField,
  withFieldType,
  withFormula,
  withIndicatorRule,
} from './user-fields';

const crane: UdfDefinition = { name: 'Crane', type: 'number', formula: '[Total Float]' };
/**
 * Zone is filled once and empty once, Depth is only empty, and C has no user fields at all.
 */
const project = exampleProject(
  { A: { userFields: { Zone: 'East', Depth: '' } }, B: { userFields: { Zone: '' } }, C: {} },
  [],
  { udfDefs: [crane] },
);

test('fields that only activities have are listed as texts, and are defined with the first change', () => {
  const found = ['Crane', 'Depth', 'Zone'];
  expect(allUserFields(project).map(({ name }) => name)).toEqual(found);
  // Depth is listed above but not counted here, since only texts that are not empty count.
  expect([...activitiesWithUserField(project.activities)]).toEqual([['Zone', 1]]);
  // Zone already passes for a text, so nothing differs and the very same project comes back.
  expect(changeUserField(project, 'Zone', (field) => withFieldType(field, 'text'))).toBe(project);
  const dated = changeUserField(project, 'Zone', (field) => withFieldType(field, 'date'));
  expect(dated.udfDefs).toEqual([crane, { name: 'Depth', type: 'text' }, { name: 'Zone', type: 'date' }]);
  expect(addUserField(project, { name: 'New', type: 'cost' }).udfDefs).toHaveLength(4);
});

test('a deleted field leaves every activity, also where its text was empty', () => {
  const left = deleteUserField(project, 'Zone');
  expect(left.activities.map(({ userFields }) => userFields)).toEqual([{ Depth: '' }, {}, undefined]);
  expect(left.activities[2]).toBe(project.activities[2]);
  expect(left.udfDefs).toEqual([crane, { name: 'Depth', type: 'text' }]);
});

test('a formula and a condition stay only with the types that have them', () => {
  expect(withFieldType(crane, 'cost')).toEqual({ ...crane, type: 'cost' });
  // The formula is dropped on the way through text, so going back to number does not restore it.
  expect(withFieldType(withFieldType(crane, 'text'), 'number')).toEqual({ name: 'Crane', type: 'number' });
  expect([withFormula(crane, ' 1 + 1 ').formula, withFormula(crane, ' ')]).toEqual([
    '1 + 1',
    { name: 'Crane', type: 'number' },
  ]);

  const light: UdfDefinition = { name: 'Light', type: 'indicator' };
  const started = ruleOnField({ field: '', rules: [] }, 'Total Float');
  expect(started).toMatchObject({ rules: [{ color: 'Red' }, { color: 'Yellow' }], otherwise: 'Green' });
  // One rule is enough to keep the usual two from being filled in when the field changes.
  const own = { ...started, rules: started.rules.slice(1) };
  expect(ruleOnField(own, 'Start')).toEqual({ ...own, field: 'Start' });
  // A condition is left out only when both its field and its rules are empty; here one rule
  // remains.
  expect(withIndicatorRule(light, { ...own, field: '' }).indicatorRule?.rules).toHaveLength(1);
  expect(withIndicatorRule({ ...light, indicatorRule: own }, { field: '', rules: [] })).toEqual(light);
});
