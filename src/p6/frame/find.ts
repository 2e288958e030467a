import { Search } from 'lucide-react';
import { type Command, hasProject } from '../../commands/command';
import { showActivitiesWindow } from './in-activities';

/** Leads to the find box of the Activities window. */
export const find: Command = {
  label: 'Find…',
  icon: Search,
  keys: ['Ctrl+F'],
  inFields: 'always',
  enabled: hasProject,
  action: 'Find',
  run: () => {
    showActivitiesWindow();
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
