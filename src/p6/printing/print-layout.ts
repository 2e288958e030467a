import { Printer } from 'lucide-react';
import { type Command, hasProject } from '../../commands/command';
import { printPages } from '../../panes/printing/print-pages';
import { p6UiStore } from '../../state/p6-ui-store';
import { focusTable } from '../frame/find';
import { printedPages } from './printed-pages';

/** Prints the layout of the Activities window, on pages of whole rows. */
export const printLayout: Command = {
  label: 'Print…',
  icon: Printer,
  keys: ['Ctrl+P'],
  inFields: 'always',
  enabled: hasProject,
  action: 'Printing',
  run: async () => {
    // What is still being typed in a cell belongs on the paper.
    if (p6UiStore.getState().editing) focusTable();
    p6UiStore.getState().show('activities');
    await printPages({
      bodyClass: 'printing-p6',
      titleOf: ({ projectCode, projectName }) => `${projectCode} ${projectName}`,
      pagesOf: printedPages,
    });
  },
};
