import type { KeyboardEvent } from 'react';
import { runCommand } from '../../commands/command';
import { deleteSelectedResource } from '../../commands/tasks/resources';
import { projectStore } from '../../state/project-store';
import { cellMoveOfKey } from '../../ui/keys';
import { openResourceOrTaskResources } from '../dialogs/dialog-commands';
import {
  activate,
  activateFirst,
  activePosition,
  moveSideways,
  moveToRow,
  placeAt,
  resourceCellStore,
  startEditing,
  startTyping,
} from './resource-cells';

/** Moves through the resource sheet, and types into it. The keys that it takes reach no other listener. */
export function handleResourceKey(event: KeyboardEvent<HTMLElement>, rowsPerPage: number): void {
  // The editor of a cell answers its own.
  if (event.target !== event.currentTarget || event.nativeEvent.isComposing || event.altKey) return;
  activateFirst();
  const isAnswered = answerMove(event, rowsPerPage) || answerOther(event);
  // An accent goes on to its letter in the editor, by the hand of the browser.
  if (!isAnswered && event.key === 'Dead') startTyping({ begun: '' });
  if (!isAnswered) return;
  event.preventDefault();
  event.stopPropagation();
}

function answerMove(event: KeyboardEvent, rowsPerPage: number): boolean {
  const move = cellMoveOfKey(event, rowsPerPage);
  if (!move) return false;
  const [columns, rows] = move;
  if (columns !== 0) moveSideways(columns);
  const last = Math.max(0, (projectStore.getState().schedule?.resources.length ?? 0) - 1);
  // Far down is the last resource, not the blank rows below it.
  if (rows !== 0) moveToRow(rows === Infinity ? last : (activePosition() ?? 0) + rows);
  return true;
}

function answerOther({ key, shiftKey, ctrlKey, metaKey, repeat }: KeyboardEvent<HTMLElement>) {
  if (ctrlKey || metaKey) return false;
  else if (key === 'F2' && shiftKey) void runCommand(openResourceOrTaskResources);
  else if (key === 'F2') startTyping({ caret: 'end' });
  else if (key === 'Enter') {
    if (resourceCellStore.getState().active?.isTaken || !startEditing()) moveToRow((activePosition() ?? 0) + 1);
  }
  // Without a selected resource too: the tasks that are selected elsewhere are not meant.
  else if (key === 'Delete') repeat || void deleteResource();
  else if (key === 'Backspace') startTyping({ begun: '' });
  else if ([...key].length === 1) startTyping({ begun: key });
  else return false;
  return true;
}

async function deleteResource(): Promise<void> {
  const position = activePosition() ?? 0;
  if (await deleteSelectedResource()) activate(placeAt(position));
}
