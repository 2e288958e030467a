/*
 * Checks which of three code types called "Phase" keeps the plain name, depending on those
 * assigned in project 7.
 */
import { expect, test } from 'vitest';
import { activityCodeTables } from './codes';
import { rows } from './example-file.fixture';
import { typeNames } from './type-names';

test.each([
  ['', ['Phase', 'Phase (project)']],
  ['1', ['Phase', 'Phase (project)']],
  ['1 3', ['Phase (global)', 'Phase']],
  ['1 2', ['Phase (global)', 'Phase', 'Phase (project)']],
  ['2 3', ['Phase (global)', 'Phase (EPS)', 'Phase']],
])('of code types called alike, the narrowest in use has the name: %j', (used, names) => {
  // Type 2 belongs to 900, so it is listed only once used. The assignment in project 8 must not
  // make type 3 count as used.
  const tables = {
    ACTVTYPE: rows('actv_code_type_id|actv_code_type|proj_id', '1|Phase|', '2|Phase|900', '3|Phase|7'),
    TASKACTV: [
      ...used.split(' ').map((type) => ({ actv_code_type_id: type, proj_id: '7' })),
      { actv_code_type_id: '3', proj_id: '8' },
    ],
  };
  expect([...typeNames(tables, activityCodeTables, '7').values()]).toEqual(names);
});
