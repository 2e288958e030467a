import { Printer } from 'lucide-react';
import { flushSync } from 'react-dom';
import { createRoot } from 'react-dom/client';
import type { Steps } from '../../basics/steps';
import { counted } from '../../basics/texts';
import { type Command, hasProject } from '../../commands/command';
import { announceWork } from '../../commands/long-work';
import { formatNumber } from '../../core/fields/display';
import { printPage } from '../../platform/print';
import { p6LayoutStore } from '../../state/p6-layout-store';
import { p6UiStore } from '../../state/p6-ui-store';
import { projectStore } from '../../state/project-store';
import { sendWindowEvent } from '../../state/window-events';
import { focusTable } from '../frame/find';
import { loadPageSetup, type PageSetup, paperRule } from './page-setup';
import { layoutToPrint, type PrintedLayout } from './printed-layout';
import { PrintedSheets } from './printed-sheets';

/** Prints the layout of the Activities window, on pages of whole rows. */
export const printLayout: Command = {
  label: 'Print…',
  icon: Printer,
  keys: ['Ctrl+P'],
  inFields: 'always',
  enabled: hasProject,
  action: 'Printing',
  run: print,
};

async function print(): Promise<void> {
  // What is still being typed in a cell belongs on the paper.
  if (p6UiStore.getState().editing) focusTable();
  const { schedule, setStatus } = projectStore.getState();
  if (!schedule || document.querySelector('.p6-printed')) return;
  const { showTable, showGantt } = p6LayoutStore.getState().layout;
  if (!showTable && !showGantt) {
    setStatus('The table and the Gantt chart are both hidden, so there is nothing to print.');
    return;
  }
  const setup = loadPageSetup();
  const sheets = unseenSheets();
  try {
    await announceWork('Preparing the pages…', async (run) => {
      const layout = layoutToPrint(schedule, setup);
      await run(sheets.draw(layout));
      setStatus(readyText(layout));
    });
    setPrinting(true, setup);
    await printPage(`${schedule.projectCode} ${schedule.projectName}`);
  } finally {
    setPrinting(false, setup);
    sheets.remove();
  }
}

/** Room for the pages behind the window, where they are drawn one after the other. */
function unseenSheets() {
  const element = document.createElement('div');
  element.className = 'p6-printed';
  element.inert = true;
  document.body.append(element);
  const failures: unknown[] = [];
  const root = createRoot(element, { onUncaughtError: (error) => failures.push(error) });
  return {
    *draw(layout: PrintedLayout): Steps {
      const { length } = layout.plan.pages;
      for (let count = 1; count <= length; count++) {
        flushSync(() => root.render(<PrintedSheets layout={layout} count={count} />));
        if (failures.length > 0) throw failures[0];
        yield count / length;
      }
    },
    remove: () => {
      root.unmount();
      element.remove();
    },
  };
}

/** Turns the page into the paper of the setup, or back. The rule for the paper must not outlast the print. */
function setPrinting(isPrinting: boolean, setup: PageSetup): void {
  document.body.classList.toggle('printing-p6', isPrinting);
  sendWindowEvent('vantrel:print', isPrinting);
  const style = pageStyle();
  style.textContent = paperRule(setup);
  style.media = isPrinting ? 'print' : 'not all';
}

/** In the status line, for as long as the dialog of the browser is open and after. */
function readyText({ plan, leftOut }: PrintedLayout): string {
  const ready = `${counted(plan.pages.length, 'page')} ready to print.`;
  return leftOut === 0 ? ready : `${ready} The last ${formatNumber(leftOut)} rows are left out, as they are too many.`;
}

function pageStyle(): HTMLStyleElement {
  const id = 'p6-print-page';
  const known = document.getElementById(id);
  if (known) return known as HTMLStyleElement;
  const style = document.createElement('style');
  style.id = id;
  document.head.append(style);
  return style;
}
