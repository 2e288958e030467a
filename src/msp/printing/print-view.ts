import { Printer } from 'lucide-react';
import { flushSync } from 'react-dom';
import { type Command, hasProject } from '../../commands/command';
import { printPages } from '../../panes/printing/print-pages';
import { mspUiStore } from '../../state/msp-ui-store';
import { projectStore } from '../../state/project-store';
import { focusSheet } from '../frame/focus-sheet';
import { frameStore } from '../frame/frame-store';
import { mspView, viewMenuName } from '../frame/views';

/** Prints the view that is shown. */
export const printCurrentView: Command = {
  label: 'Print…',
  icon: Printer,
  keys: ['Ctrl+P', 'Ctrl+Shift+P'],
  inFields: 'always',
  enabled: hasProject,
  action: 'Printing',
  run: () => printView(`${projectName()} – ${viewMenuName(mspView(mspUiStore.getState().view))}`),
};

/** The same from the File page, which calls every view by the name of the first one. */
export const printFromFilePage: Command = {
  ...printCurrentView,
  run: () => printView(`${projectName()} – ${viewMenuName(mspView('gantt'))}`),
};

/** The same under the name of the project alone, as a document of it is called. */
export const printProject: Command = { ...printCurrentView, run: () => printView(projectName()) };

/** Prints the view with all of its rows; the title is proposed as the name of a PDF file. */
async function printView(title: string): Promise<void> {
  flushSync(() => frameStore.setState({ isBackstageOpen: false }));
  // What is still being typed in a cell belongs on the paper.
  focusSheet();
  await printPages({ bodyClass: 'printing-msp', titleOf: () => title });
}

function projectName(): string {
  return projectStore.getState().schedule?.projectCode || 'Project';
}
