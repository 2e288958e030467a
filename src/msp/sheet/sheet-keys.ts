/*
 * Sorts the keys pressed in the sheet. `handleCellKey` gets the event together with `answerOwn`, a
 * callback for what only this sheet knows: indenting and outdenting first, then outline keys with
 * Alt or the other shortcuts without it. Each answer tells by its boolean whether the key was
 * used.
 */
import type { KeyboardEvent } from 'react';
import { answerKey } from '../../commands/keys';
import { indentSelection, outdentSelection } from '../../commands/tasks/outline';
import { projectStore } from '../../state/project-store';
import { sheetRows } from '../../state/task-sheet';
import { isMenuKey } from '../../ui/keys';
import { handleCellKey } from './cell-keys';
import { fillDown } from './sheet-editing';
import { showRowMenu } from './sheet-menus';
import { selectRows } from './sheet-selection';
import type { SheetViewport } from './sheet-viewport';
import { taskCursor } from './task-cursor';

/** Answers what moves through the sheet and types into it. Keys for whole tasks, such as Del, are in `msp/keys.ts`. */
export function handleSheetKey(event: KeyboardEvent<HTMLElement>, viewport: SheetViewport): void {
  const answerOwn = () =>
    answerKey(event.nativeEvent, [indentSelection, outdentSelection]) ||
    (event.altKey ? answerOutlineKey(event) : answerOther(event, viewport));
  handleCellKey(event, { cursor: taskCursor, rowsPerPage: viewport.rowsPerPage(), answerOwn });
}

function answerOther(event: KeyboardEvent<HTMLElement>, viewport: SheetViewport): boolean {
  // Null without Ctrl or Cmd, so that a plain "a" or "d" is left unanswered here. Lower case makes
  // Caps Lock irrelevant.
  const letter = event.ctrlKey || event.metaKey ? event.key.toLowerCase() : null;
  if (isMenuKey(event)) showMenuOfActiveRow(viewport);
  else if (letter === 'a') selectRows(sheetRows());
  else if (letter === 'd') fillDown();
  else return false;
  return true;
}

/** With Alt and Shift, "-" hides what lies under a summary task, and "+" shows it again. */
function answerOutlineKey({ shiftKey, code }: KeyboardEvent): boolean {
  // True means collapse, false expand, undefined another key. Minus on a row already collapsed
  // changes nothing, yet counts as answered.
  const way = { Minus: true, NumpadSubtract: true, Equal: false, NumpadAdd: false }[code];
  const row = taskCursor.row();
  if (!shiftKey || way === undefined || row?.kind !== 'wbs') return false;
  if (row.collapsed !== way) projectStore.getState().toggleWbs(row.id!);
  return true;
}

function showMenuOfActiveRow(viewport: SheetViewport): void {
  // Goes first, since scrolling would move the cell away from the place the menu is given.
  viewport.showActiveCell();
  showRowMenu(viewport.belowActiveCell(), taskCursor.position() ?? 0);
}
