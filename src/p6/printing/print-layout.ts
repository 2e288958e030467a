import { Printer } from 'lucide-react';
import { type Command, hasProject } from '../../commands/command';
import { printPages } from '../../panes/printing/print-pages';
import { p6UiStore } from '../../state/p6-ui-store';
import { p6Window } from '../frame/windows';

/** Prints what the window shows, with all of its rows. */
export const printLayout: Command = {
  label: 'Print…',
  icon: Printer,
  keys: ['Ctrl+P'],
  inFields: 'always',
  enabled: (project) => hasProject(project) || !!p6Window(p6UiStore.getState().window).needsNoProject,
  action: 'Printing',
  // What is still being typed belongs on the paper.
  takesTyping: true,
  run: () =>
    printPages({
      bodyClass: 'printing-p6',
      titleOf: ({ projectCode, projectName }) => `${projectCode} ${projectName}`,
    }),
};
