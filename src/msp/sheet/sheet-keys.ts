import type { KeyboardEvent } from 'react';
import { answerKey } from '../../commands/keys';
import { indentSelection, outdentSelection } from '../../commands/tasks/outline';
import { projectStore } from '../../state/project-store';
import { sheetRows } from '../../state/task-sheet';
import { cellMoveOfKey, isMenuKey } from '../../ui/keys';
import { activateFirst, activePosition, moveSideways, moveToRow } from './active-cell';
import { fillDown, startEditing, startTyping } from './sheet-editing';
import { showRowMenu } from './sheet-menus';
import { selectRows } from './sheet-selection';
import { sheetStore } from './sheet-store';
import type { SheetViewport } from './sheet-viewport';

/** Moves through the sheet, and types into it. The keys that it takes reach no other listener. */
export function handleSheetKey(event: KeyboardEvent<HTMLElement>, viewport: SheetViewport): void {
  // The header and the editor of a cell answer their own.
  if (event.target !== event.currentTarget || event.nativeEvent.isComposing) return;
  activateFirst();
  const isAnswered =
    answerKey(event.nativeEvent, [indentSelection, outdentSelection]) ||
    (event.altKey ? answerOutlineKey(event) : answerMove(event, viewport) || answerOther(event, viewport));
  // An accent goes on to its letter in the editor, by the hand of the browser.
  if (!isAnswered && event.key === 'Dead') startTyping({ begun: '' });
  if (!isAnswered) return;
  event.preventDefault();
  event.stopPropagation();
}

function answerMove(event: KeyboardEvent, viewport: SheetViewport): boolean {
  const move = cellMoveOfKey(event, viewport.rowsPerPage());
  if (!move) return false;
  const [columns, rows] = move;
  if (columns !== 0) moveSideways(columns);
  // Far down is the last row, not the blank ones below it.
  const row = rows === Infinity ? Math.max(0, sheetRows().length - 1) : (activePosition() ?? 0) + rows;
  if (rows !== 0) moveToRow(row, event.shiftKey);
  return true;
}

function answerOther(event: KeyboardEvent<HTMLElement>, viewport: SheetViewport): boolean {
  const { key, shiftKey, ctrlKey, metaKey } = event;
  if (isMenuKey(event)) showMenuOfActiveRow(viewport);
  else if (ctrlKey || metaKey) {
    if (key.toLowerCase() === 'a') selectRows(sheetRows());
    else if (key.toLowerCase() === 'd') fillDown();
    else return false;
  } else if (key === 'F2' && !shiftKey) startTyping({ caret: 'end' });
  // On the way down a column, rows that take nothing there are passed.
  else if (key === 'Enter') {
    if (sheetStore.getState().active?.isTaken || !startEditing()) moveToRow((activePosition() ?? 0) + 1);
  } else if (key === 'Backspace') startTyping({ begun: '' });
  else if ([...key].length === 1) startTyping({ begun: key });
  else return false;
  return true;
}

/** With Alt and Shift, "-" hides what lies under a summary task, and "+" shows it again. */
function answerOutlineKey({ shiftKey, code }: KeyboardEvent): boolean {
  const way = { Minus: true, NumpadSubtract: true, Equal: false, NumpadAdd: false }[code];
  const row = sheetRows().at(activePosition() ?? 0);
  if (!shiftKey || way === undefined || row?.kind !== 'wbs') return false;
  if (row.collapsed !== way) projectStore.getState().toggleWbs(row.id!);
  return true;
}

function showMenuOfActiveRow(viewport: SheetViewport): void {
  viewport.showActiveCell();
  showRowMenu(viewport.belowActiveCell(), activePosition() ?? 0);
}
