/*
 * Checks for each layout that no key is listed twice among its own commands and those that work
 * everywhere.
 */
import { expect, test } from 'vitest';
import { copyActivities, cutActivities, pasteActivities } from '../commands/activities/clipboard';
import { linkByKeys } from '../commands/element-links/link-elements';
import { mspKeyCommands } from '../msp/keys';
import { p6KeyCommands } from '../p6/keys';
import { configStore } from '../state/config-store';
import { commandsEverywhere, keyCommandsOf4d } from './keys';

/** The clipboard has the same keys in all layouts, which the browser answers. */
const clipboard = [copyActivities, cutActivities, pasteActivities];

test.each([
  ['p6', [...p6KeyCommands, ...clipboard]],
  ['msp', [...mspKeyCommands, ...clipboard]],
  ['4d', [...keyCommandsOf4d, linkByKeys]],
] as const)('no two commands of the %s layout have one key', (mode, own) => {
  // The mode has to be set first, as `commandsEverywhere` reads it when called.
  configStore.getState().update({ mode });
  // The set keeps a command found in both lists from clashing with itself.
  const commands = new Set([...commandsEverywhere(), ...own]);
  const keys = [...commands].flatMap(({ keys = [] }) => keys);
  expect(keys.filter((key, place) => keys.indexOf(key) !== place)).toEqual([]);
});
