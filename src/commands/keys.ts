import { projectStore } from '../state/project-store';
import { useTraining } from '../state/training-store';
import { hasOwnUndo, isField, isInCell, takesText } from '../ui/keys';
import { isCovered } from '../ui/layers';
import { type Command, runCommand } from './command';

type KeyPress = Pick<KeyboardEvent, 'key' | 'code' | 'ctrlKey' | 'metaKey' | 'altKey' | 'shiftKey'>;

/** Does what a key press means among some commands, in place of the browser; tells whether it meant one of them. */
export function answerKey(event: KeyboardEvent, commands: readonly Command[]): boolean {
  const command = commandOfKey(event, commands);
  if (!command || belongsToField(command, event) || (isLayoutCovered() && !command.whileCovered)) return false;
  event.preventDefault();
  if (!isDragging() && (!event.repeat || command.repeats)) void runCommand(command);
  return true;
}

/** The first of some commands that has the pressed keys. */
export function commandOfKey<Face extends Pick<Command, 'keys'>>(
  press: KeyPress,
  commands: readonly Face[],
): Face | undefined {
  const pressed = keysOf(press);
  return commands.find(({ keys }) => keys?.includes(pressed));
}

/**
 * Whether the keys and the clipboard of the layout must rest. The reports and the learning centre cover it from the moment
 * they are asked for.
 */
export function isLayoutCovered(): boolean {
  return isCovered() || projectStore.getState().view === 'dashboards' || useTraining.getState().catalog;
}

/** Whether something is being dragged, which must not change under the pointer. */
export function isDragging(): boolean {
  return globalThis.document?.documentElement.dataset.dragging !== undefined;
}

function belongsToField({ inFields }: Command, { target, ctrlKey, metaKey }: KeyboardEvent): boolean {
  if (inFields === 'always') return false;
  if (inFields === 'undo') return hasOwnUndo(target);
  return isInCell(target) || (ctrlKey || metaKey ? takesText(target) : isField(target));
}

const shortNames = new Map([
  ['Insert', 'Ins'],
  ['Delete', 'Del'],
  ['ArrowLeft', '←'],
  ['ArrowRight', '→'],
]);

/** A key press as menus write it. Cmd counts as Ctrl. */
function keysOf({ key = '', code, ctrlKey, metaKey, altKey, shiftKey }: KeyPress): string {
  // With a Cyrillic or Greek keyboard, the shortcuts lie where the Latin letters are.
  const isForeignLetter = /^(?!\p{Script=Latin})\p{L}$/u.test(key) && code.startsWith('Key');
  const name = isForeignLetter ? code.slice(3) : key.length === 1 ? key.toUpperCase() : (shortNames.get(key) ?? key);
  // It depends on the keyboard whether a sign such as "?" takes Shift.
  const isSign = /^[^\p{L} ]$/u.test(key);
  const held = [(ctrlKey || metaKey) && 'Ctrl', altKey && 'Alt', shiftKey && !isSign && 'Shift'];
  return [...held.filter(Boolean), name].join('+');
}
