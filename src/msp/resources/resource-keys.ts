/*
 * Adds two keys of the resource sheet to the shared cell keys: answerOwn returns true for a key it
 * has dealt with and false for the rest.
 */
import type { KeyboardEvent } from 'react';
import { runCommand } from '../../commands/command';
import { deleteSelectedResource } from '../../commands/tasks/resources';
import { openResourceOrTaskResources } from '../dialogs/dialog-commands';
import { handleCellKey } from '../sheet/cell-keys';
import { resourceCursor } from './resource-cursor';

export function handleResourceKey(event: KeyboardEvent<HTMLElement>, rowsPerPage: number): void {
  handleCellKey(event, { cursor: resourceCursor, rowsPerPage, answerOwn: () => answerOwn(event) });
}

function answerOwn({ key, shiftKey, ctrlKey, metaKey, altKey, repeat }: KeyboardEvent): boolean {
  if (ctrlKey || metaKey || altKey) return false;
  // F2 without Shift falls through to false.
  if (key === 'F2' && shiftKey) void runCommand(openResourceOrTaskResources);
  // Without a selected resource too: the tasks that are selected elsewhere are not meant.
  else if (key === 'Delete') repeat || void deleteResource();
  else return false;
  return true;
}

async function deleteResource(): Promise<void> {
  // Read before the await, since the deletion can take away the row that the position is derived
  // from; the cell now at that position becomes active.
  const position = resourceCursor.position() ?? 0;
  if (await deleteSelectedResource()) resourceCursor.activate(position);
}
