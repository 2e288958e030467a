import type { KeyboardEvent } from 'react';
import { cellMoveOfKey } from '../../ui/keys';
import type { CellCursor } from './cell-cursor';

/**
 * Moves through a sheet, and types into it, unless the key means something else there. The keys that are taken reach no
 * other listener.
 */
export function handleCellKey(
  event: KeyboardEvent<HTMLElement>,
  { cursor, rowsPerPage, answerOwn }: { cursor: CellCursor; rowsPerPage: number; answerOwn: () => boolean },
): void {
  // The header and the editor of a cell answer their own.
  if (event.target !== event.currentTarget || event.nativeEvent.isComposing) return;
  cursor.activateFirst();
  const isAnswered = answerOwn() || (!event.altKey && (move(event, cursor, rowsPerPage) || type(event, cursor)));
  // An accent goes on to its letter in the editor, by the hand of the browser.
  if (!isAnswered && event.key === 'Dead') cursor.startTyping({ begun: '' });
  if (!isAnswered) return;
  event.preventDefault();
  event.stopPropagation();
}

function move(event: KeyboardEvent, cursor: CellCursor, rowsPerPage: number): boolean {
  const way = cellMoveOfKey(event, rowsPerPage);
  if (!way) return false;
  const [right, down] = way;
  if (right !== 0) cursor.moveSideways(right);
  if (down !== 0) cursor.moveDown(down, event.shiftKey);
  return true;
}

function type({ key, shiftKey, ctrlKey, metaKey }: KeyboardEvent, cursor: CellCursor): boolean {
  if (ctrlKey || metaKey) return false;
  if (key === 'F2' && !shiftKey) cursor.startTyping({ caret: 'end' });
  // On the way down a column, rows that take nothing there are passed.
  else if (key === 'Enter') {
    if (cursor.isTaken() || !cursor.startEditing()) cursor.moveDown(1);
  } else if (key === 'Backspace') cursor.startTyping({ begun: '' });
  else if ([...key].length === 1) cursor.startTyping({ begun: key });
  else return false;
  return true;
}
