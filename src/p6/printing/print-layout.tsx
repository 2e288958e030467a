import { Printer } from 'lucide-react';
import { flushSync } from 'react-dom';
import { createRoot } from 'react-dom/client';
import type { Steps } from '../../basics/steps';
import { counted } from '../../basics/texts';
import { type Command, hasProject } from '../../commands/command';
import { announceWork } from '../../commands/long-work';
import { printPage } from '../../platform/print';
import { p6UiStore } from '../../state/p6-ui-store';
import { projectStore } from '../../state/project-store';
import { sendWindowEvent } from '../../state/window-events';
import { focusTable } from '../frame/find';
import { loadPageSetup, type PageSetup, paperRule } from './page-setup';
import { type PrintedPages, printedPages } from './printed-pages';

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
  if (document.querySelector('.p6-printed')) return;
  p6UiStore.getState().show('activities');
  const setup = loadPageSetup();
  const sheets = unseenSheets();
  try {
    let title = '';
    await announceWork('Preparing the pages…', async (run) => {
      // What was being read when the print was asked for may have become the open project.
      const { schedule, setStatus } = projectStore.getState();
      if (!schedule) return;
      title = `${schedule.projectCode} ${schedule.projectName}`;
      const pages = printedPages(schedule, setup);
      await run(sheets.draw(pages));
      setPrinting(true, setup);
      setStatus(`${counted(pages.count, 'page')} ready to print. ${pages.note}`.trim());
    });
    await printPage(title);
  } finally {
    setPrinting(false, setup);
    sheets.remove();
  }
}

/** Room for pages behind the window, where they are drawn one after the other. */
function unseenSheets() {
  const element = document.createElement('div');
  element.className = 'p6-printed';
  // Besides, a browser that need not describe thousands of rows to screen readers is done in half the time.
  element.inert = true;
  document.body.append(element);
  const failures: unknown[] = [];
  const root = createRoot(element, { onUncaughtError: (error) => failures.push(error) });
  return {
    *draw(pages: PrintedPages): Steps {
      for (let count = 1; count <= pages.count; count++) {
        flushSync(() => root.render(pages.draw(count)));
        if (failures.length > 0) throw failures[0];
        yield count / pages.count;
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

function pageStyle(): HTMLStyleElement {
  const id = 'p6-print-page';
  const known = document.getElementById(id);
  if (known) return known as HTMLStyleElement;
  const style = document.createElement('style');
  style.id = id;
  document.head.append(style);
  return style;
}
