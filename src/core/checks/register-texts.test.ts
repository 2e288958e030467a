/*
 * Checks isReadableText column by column: the table gives a text that the column's rule accepts
 * and one that it refuses. Row and project are built to hold just what the rules look up.
 */
import { expect, test } from 'vitest';
import { exampleProject } from '../schedule/example-project.fixture';
import type { RegisterKind } from '../schedule/schedule';
import { isReadableText } from './register-texts';

/**
 * One account and one WBS element are enough for the lookups: " pile" finds PILE despite its case
 * and space, while "PILES" and "CIVIL" show that a longer code finds nothing.
 */
const project = exampleProject({}, [], {
  costAccounts: [{ id: '1', parentId: null, code: 'PILE', name: 'Piling' }],
  wbs: [{ id: '1', parentId: null, code: 'CIV', name: 'Civil works', seq: 0 }],
});

test.each<[RegisterKind, string, good: string, bad: string]>([
  ['expenses', 'Budgeted Cost', '$1.5k', '3 crates'],
  ['expenses', 'Cost Account', ' pile', 'PILES'],
  ['risks', 'Probability', 'vh', 'soon'],
  ['risks', 'Impact (Schedule)', '3 weeks', '3 apples'],
  ['risks', 'Impact (Cost)', 'Low', 'cheap'],
  ['thresholds', 'Parameter', 'Total Float', 'Float'],
  ['thresholds', 'Lower Threshold', 'n/a', '5 apples'],
  ['thresholds', 'WBS', 'CIV', 'CIVIL'],
  ['thresholds', 'To Date', '31-Mar-26', 'Easter'],
])('of %s, %s can be "%s" but not "%s"', (kind, column, good, bad) => {
  const row = (text: string) => ({ id: 'row', activityId: null, values: { [column]: text } });
  // The empty text goes through the same call, since a column left blank has to be accepted
  // whatever its rule.
  expect(['', good, bad].map((text) => isReadableText(project, kind, row(text), column))).toEqual([true, true, false]);
});
