/*
 * Checks which of four commands a key press finds, on different keyboards and with different keys
 * held down. commandOfKey takes the press as plain data, so no event is needed and the rules about
 * fields and covered layouts play no part.
 */
import { expect, test } from 'vitest';
import { deleteSelected } from './activities/add-and-delete';
import { help } from './help';
import { redo, undo } from './history';
import { commandOfKey } from './keys';

test.each([
  ['with Cmd and Caps Lock', { key: 'Z', metaKey: true }, undo],
  ['with Shift', { key: 'Z', ctrlKey: true, shiftKey: true }, redo],
  ['on a German keyboard', { key: 'z', code: 'KeyY', ctrlKey: true }, undo],
  ['on a Russian keyboard', { key: 'я', code: 'KeyZ', ctrlKey: true }, undo],
  ['with AltGr, which types a letter', { key: 'z', ctrlKey: true, altKey: true }, undefined],
  ['a sign that takes Shift', { key: '?', shiftKey: true }, help],
  ['Delete', { key: 'Delete' }, deleteSelected],
  ['Shift+Delete, which cuts', { key: 'Delete', shiftKey: true }, undefined],
])('a key press finds its command: %s', (_, press, command) => {
  // Each case names only what differs from a bare press. With an empty code, the key alone
  // decides.
  const plain = { code: '', ctrlKey: false, metaKey: false, altKey: false, shiftKey: false };
  expect(commandOfKey({ ...plain, ...press }, [undo, redo, help, deleteSelected])).toBe(command);
});
