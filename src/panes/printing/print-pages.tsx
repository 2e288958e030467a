import { flushSync } from 'react-dom';
import { createRoot } from 'react-dom/client';
import { type Steps, stages } from '../../basics/steps';
import { counted } from '../../basics/texts';
import { announceWork } from '../../commands/long-work';
import type { Schedule } from '../../core/schedule/schedule';
import { printPage } from '../../platform/print';
import { projectStore } from '../../state/project-store';
import { sendWindowEvent } from '../../state/window-events';
import { loadPageSetup, type PageSetup, paperRule } from './page-setup';
import { noProject, type PrintedPages, viewPages } from './printed-view';

interface Print {
  /** Begins with "printing-". The page has it for as long as it is paper. */
  bodyClass: string;
  /** With the title of the pages, it is proposed as the name of a PDF file. */
  titleOf: (schedule: Schedule) => string;
}

/**
 * Prints the view that is shown, whose pages are drawn behind the window by the setup that the user keeps. Nothing happens
 * while others are being printed.
 */
export async function printPages({ bodyClass, titleOf }: Print): Promise<void> {
  if (document.querySelector('.printed-sheets')) return;
  const setup = loadPageSetup();
  const sheets = unseenSheets();
  const turn = (isPrinting: boolean) => {
    document.body.classList.toggle(bodyClass, isPrinting);
    setPaper(isPrinting, setup);
    sendWindowEvent('vantrel:print', isPrinting);
  };
  try {
    let title = '';
    await announceWork('Preparing the pages…', async (run) => {
      // What was being read when the print was asked for may have become the open project.
      const { schedule, setStatus } = projectStore.getState();
      const project = schedule ?? noProject;
      const pages = await run(drawnPages(viewPages(project, setup), sheets.draw));
      title = [titleOf(pages.schedule).trim(), pages.title].filter(Boolean).join(' – ');
      turn(true);
      setStatus(`${counted(pages.sheets.length, 'page')} ready to print. ${pages.note}`.trim());
    });
    await printPage(title);
  } finally {
    turn(false);
    sheets.remove();
  }
}

function* drawnPages(pages: ReturnType<typeof viewPages>, draw: (pages: PrintedPages) => Steps): Steps<PrintedPages> {
  const [dividing, drawing] = stages('sheets' in pages ? [0, 1] : [1, 1]);
  const divided = 'sheets' in pages ? pages : yield* dividing(pages);
  yield* drawing(draw(divided));
  return divided;
}

/** Room for pages behind the window, where they are drawn one after the other. */
function unseenSheets() {
  const element = document.createElement('div');
  element.className = 'printed-sheets';
  // Besides, a browser that need not describe thousands of rows to screen readers is done in half the time.
  element.inert = true;
  document.body.append(element);
  const failures: unknown[] = [];
  const root = createRoot(element, { onUncaughtError: (error) => failures.push(error) });
  return {
    *draw({ sheets }: PrintedPages): Steps {
      for (let count = 1; count <= sheets.length; count++) {
        flushSync(() => root.render(sheets.slice(0, count)));
        if (failures.length > 0) throw failures[0];
        yield count / sheets.length;
      }
    },
    remove: () => {
      root.unmount();
      element.remove();
    },
  };
}

/** The rule for the paper must not outlast the print. */
function setPaper(isPrinting: boolean, setup: PageSetup): void {
  const style = pageStyle();
  style.textContent = paperRule(setup);
  style.media = isPrinting ? 'print' : 'not all';
}

function pageStyle(): HTMLStyleElement {
  const id = 'print-page';
  const known = document.getElementById(id);
  if (known) return known as HTMLStyleElement;
  const style = document.createElement('style');
  style.id = id;
  document.head.append(style);
  return style;
}
