import { Search } from 'lucide-react';
import { flushSync } from 'react-dom';
import { type Command, hasProject } from '../../commands/command';
import { p6UiStore } from '../../state/p6-ui-store';

/** Leads to the find box of the Activities window. */
export const find: Command = {
  label: 'Find…',
  icon: Search,
  keys: ['Ctrl+F'],
  inFields: 'always',
  enabled: hasProject,
  action: 'Find',
  run: () => {
    // The window must have been drawn before its box can take the focus, and the next key may come at once.
    flushSync(() => p6UiStore.getState().show('activities'));
    const box = document.querySelector<HTMLInputElement>('.p6-find');
    box?.focus();
    box?.select();
  },
};

/**
 * Gives the keys back to the activity table or the diagram in its place, if one is shown; a cell that is being edited
 * takes its text by that.
 */
export function focusTable(): void {
  document.querySelector<HTMLElement>('.p6t, .p6l-pane, .p6-upper .p6n-pane')?.focus({ preventScroll: true });
}
