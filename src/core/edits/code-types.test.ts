/*
 * Checks how code types are gathered for a project, stored back among the shared ones, united and
 * read from foreign data, with types written and compared as short texts.
 */
import { expect, test } from 'vitest';
import { exampleProject } from '../schedule/example-project.fixture';
import { collectActivityCodeTypes, mergeSharedCodeTypes, readCodeTypes, unionCodeTypes } from './code-types';
import { codeTypeTexts as textsOf, codeType as type } from './code-types.fixture';

test('a project sees shared types, its own in the place of namesakes, and what only its activities have', () => {
  const schedule = exampleProject({ A: { codes: { Zone: 'A10', constructor: 'C' } }, B: { codes: { Zone: '' } } }, [], {
    eps: ['ALL', 'CIVIL | Civil works'],
    codeTypes: [type('Zone: B1 A2'), type('Area: Own')],
  });
  const stored = [type('Area@global: Team'), type('Crew@Civil: C1'), type('Mep@MEP: M1'), type('Phase@global: P1')];
  // The project's `Area` hides the global one, `Crew` is seen because node ids are compared
  // without case, and `Mep` belongs to a node that is not above the project. `A10` comes only from
  // an activity, and natural order puts it after `A2`.
  expect(textsOf(collectActivityCodeTypes(schedule, stored))).toEqual([
    'Area: Own',
    'constructor: C',
    'Crew@Civil: C1',
    'Phase@global: P1',
    'Zone: A2 A10 B1',
  ]);
  // Values are added and sorted in place, so the result must be made of copies, or the lists
  // passed in would change too.
  expect(textsOf([stored[0], schedule.codeTypes![0]])).toEqual(['Area@global: Team', 'Zone: B1 A2']);
});

test('an edit of the visible types replaces the shared ones among them', () => {
  const stored = [type('Zone@global: Z1'), type('Mep@MEP: M1'), type('Area@global: A1')];
  const edited = [type('Zone@global: Z2'), type('Own: O1'), type('Crew@CIVIL: C1')];
  // `Area` was visible but is not in the edit, so it goes; `Mep` was not visible and stays. `Own`
  // has no shared scope and is not stored.
  expect(textsOf(mergeSharedCodeTypes(stored, ['Zone', 'Area'], edited))).toEqual([
    'Crew@CIVIL: C1',
    'Mep@MEP: M1',
    'Zone@global: Z2',
  ]);
});

test('the union of two lists keeps the order of the first', () => {
  expect(textsOf(unionCodeTypes([type('B: 2 1'), type('A: x')], [type('C: c'), type('B: 1 3')]))).toEqual([
    'B: 2 1 3',
    'A: x',
    'C: c',
  ]);
});

test('of shared settings, malformed entries are passed over', () => {
  const values = [{ value: 'Z1', color: 'red', description: 7 }, { description: 'no value' }, null];
  const list = [{ name: 'Zone', scope: 'planet', values }, { name: 'No values' }, { values: [] }, 'Area', null];
  // A bad optional field is dropped alone, while an entry without its required `name`, `values` or
  // `value` goes as a whole.
  expect(readCodeTypes(list)).toEqual([{ name: 'Zone', values: [{ value: 'Z1' }] }]);
  expect(readCodeTypes({ Zone: [] })).toEqual([]);
});
