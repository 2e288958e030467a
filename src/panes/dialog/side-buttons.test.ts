/*
 * Pins the icon rules for labels: "Okra" is not OK, as the word must end there, and unmatched
 * labels get run.
 */
import { expect, test } from 'vitest';
import { buttonIconKind } from './side-buttons';

test.each([
  ['OK', 'ok'],
  ['Okra', 'run'],
  ['Apply (12)', 'apply'],
  ['Insert', 'add'],
  ['Unassign', 'delete'],
  ['Reset', 'default'],
  ['P6 defaults', 'default'],
  ['Rename', 'modify'],
  ['Print…', 'run'],
  ['Save as new', 'run'],
])('the button "%s" has the icon %s', (label, kind) => {
  expect(buttonIconKind(label)).toBe(kind);
});
