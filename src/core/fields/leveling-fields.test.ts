/*
 * Builds one example schedule and checks on it which fields levelling can rank by, in what order,
 * and which field an added priority gets.
 */
import { expect, test } from 'vitest';
import { exampleProject } from '../schedule/example-project.fixture';
import { levelingFields, withAnotherPriority } from './leveling-fields';

test('a project can be levelled by its codes and user fields too; each new priority takes a field not yet used', () => {
  // Zone comes from an activity's own codes, Phase from a code type without values; both must be
  // listed.
  const schedule = exampleProject({ A: { codes: { Zone: 'E' }, userFields: { Rank: '1' } } }, [], {
    codeTypes: [{ name: 'Phase', values: [] }],
  });
  const fields = levelingFields(schedule);
  expect(fields.slice(-3)).toEqual([
    ['code:Phase', 'Activity code: Phase'],
    ['code:Zone', 'Activity code: Zone'],
    ['udf:Rank', 'UDF: Rank'],
  ]);
  expect(withAnotherPriority(schedule, [{ field: 'leveling-priority' }]).at(-1)).toEqual({ field: 'total-float' });
  const all = fields.map(([field]) => ({ field }));
  // With every field taken, the search finds none and falls back to activity-id.
  expect(withAnotherPriority(schedule, all)).toEqual([...all, { field: 'activity-id' }]);
});
