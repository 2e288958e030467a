/*
 * Sets the labels of the scopes and the order in which they are offered.
 */
import type { CodeScope } from '../../core/edits/code-types';
import type { Choice } from '../../ui/controls/choices';

export const codeScopeChoices: readonly Choice<CodeScope>[] = [
  ['global', 'Global'],
  ['eps', 'EPS'],
  ['project', 'Project'],
];
