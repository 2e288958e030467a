import { showInDialog } from './dialog';

let sayElsewhere: (text: string) => void = () => {};

/** Says why something is not taken: in the open dialog, or else in the status line. */
export function sayRefusal(text: string): void {
  if (!showInDialog(text)) sayElsewhere(text);
}

/** Names the way to the status line, which lies above all that knows only pieces of screens. */
export function sayRefusalsBy(say: (text: string) => void): void {
  sayElsewhere = say;
}
