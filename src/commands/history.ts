/*
 * Undo and redo as commands, and the tooltips of their buttons. Both commands and tooltips read
 * the edit lists of the project store: an empty list turns its command off and leaves its tooltip
 * with the plain word.
 */
import { Redo2, Undo2 } from 'lucide-react';
import { projectStore } from '../state/project-store';
import { keepingFocus } from '../ui/focus';
import type { Command } from './command';

export const undo: Command = {
  label: 'Undo',
  icon: Undo2,
  keys: ['Ctrl+Z'],
  inFields: 'undo',
  repeats: true,
  enabled: ({ past }) => past.length > 0,
  action: 'Undo',
  run: () => keepingFocus(projectStore.getState().undo),
};

export const redo: Command = {
  label: 'Redo',
  icon: Redo2,
  keys: ['Ctrl+Y', 'Ctrl+Shift+Z'],
  inFields: 'undo',
  repeats: true,
  enabled: ({ future }) => future.length > 0,
  action: 'Redo',
  run: () => keepingFocus(projectStore.getState().redo),
};

/** The tooltips of the two buttons, which name the edit that each would take back or bring back. */
export function useHistoryTitles(): { undo: string; redo: string } {
  // The edit to take back is the last of past, the one to bring back the first of future.
  const undone = projectStore.useValue(({ past }) => past.at(-1)?.label);
  const redone = projectStore.useValue(({ future }) => future[0]?.label);
  return {
    undo: undone === undefined ? 'Undo (Ctrl+Z)' : `Undo: ${undone} (Ctrl+Z)`,
    redo: redone === undefined ? 'Redo (Ctrl+Y)' : `Redo: ${redone} (Ctrl+Y)`,
  };
}
