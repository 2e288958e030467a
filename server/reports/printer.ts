import { randomBytes } from 'node:crypto';
import { existsSync } from 'node:fs';
import type { Browser, Page } from 'playwright-core';
import { findChromium } from '../../scripts/chromium.mjs';
import { minuteMs } from '../../src/basics/time';
import { takingTurns } from '../../src/basics/turns';
import type { Dashboard } from '../../src/core/reports/dashboard/dashboard';
import { formatUtcOffset } from '../../src/core/reports/schedule-texts';
import { signInStorageKey } from '../../src/interchange/team/sign-in-gate';
import { reasonOf } from '../log';
import { Refusal } from '../refusal';

/** Prints dashboards with a browser that nobody sees. */
export interface Printer {
  /** The PDF of a stored dashboard on the project that it names. The time of printing is told at an offset from UTC. */
  print: (dashboard: PrintedDashboard, utcOffsetMinutes: number) => Promise<Buffer>;
  /** Ends the print under way, and begins no other. */
  close: () => Promise<void>;
}

type PrintedDashboard = Pick<Dashboard, 'id' | 'projectId'>;

/** The browser of this computer that can print; null when it has none. */
export async function findBrowser(): Promise<string | null> {
  const installed = findChromium();
  if (installed) return installed;
  const { chromium } = await import('playwright-core');
  const downloaded = chromium.executablePath();
  return existsSync(downloaded) ? downloaded : null;
}

/** A page that works says by then at least that it is reading. */
const patienceForPageMs = minuteMs;
/** Reading and drawing the largest projects takes minutes on a slow computer. */
const patienceMs = 5 * minuteMs;

const stopped = 'The server was stopped while it printed this report. Send it again.';
const shorten = 'Limit the rows of its tables, or send only the Excel workbook.';

/** Prints from this very server, whose application may have been built with a sign-in. */
export function openPrinter(ownUrl: () => string, readerTokens: Set<string>, signInDigest: string): Printer {
  // With a large project, a browser takes gigabytes.
  const inTurn = takingTurns();
  let isClosed = false;
  /** Ends the print under way for a reason. */
  let giveUp = async (_reason: string) => {};

  async function print({ id, projectId }: PrintedDashboard, utcOffsetMinutes: number): Promise<Buffer> {
    const executablePath = await findBrowser();
    if (!executablePath) {
      throw failure(
        'The server has no browser to print PDFs with. Install Chromium, Chrome or Edge on its computer, or send only the Excel workbook.',
      );
    }
    if (isClosed) throw failure(stopped);
    const browser = await launch(executablePath, ownUrl());
    let reason = '';
    giveUp = (why) => {
      reason ||= why;
      return browser.close();
    };
    if (isClosed) await giveUp(stopped);
    const patience = setTimeout(giveUp, patienceMs, `Printing this report took more than 5 minutes. ${shorten}`);

    const token = randomBytes(32).toString('base64url');
    readerTokens.add(token);
    const report = new URLSearchParams({ report: id, project: projectId ?? '', token });
    try {
      const context = await browser.newContext({
        // Browsers take "GMT+05:30" for the name of a time zone.
        timezoneId: formatUtcOffset(utcOffsetMinutes).replace('UTC', 'GMT'),
        // It would read the whole application, to have it for a visit that never comes.
        serviceWorkers: 'block',
      });
      await context.addInitScript(([key, digest]) => localStorage.setItem(key, digest), [
        signInStorageKey,
        signInDigest,
      ] as const);
      return await printPage(await context.newPage(), `${ownUrl()}/#${report}`);
    } catch (error) {
      if (reason) throw failure(reason);
      if (error instanceof Refusal) throw error;
      // The browser likes to repeat the address that it was sent to.
      throw failure(`The browser could not print the report (${saidBy(error).replaceAll(token, '…')}). ${shorten}`);
    } finally {
      clearTimeout(patience);
      readerTokens.delete(token);
      await browser.close();
    }
  }

  return {
    print: (...report) => inTurn(() => print(...report)),
    close: () => {
      isClosed = true;
      return giveUp(stopped);
    },
  };
}

async function launch(executablePath: string, ownUrl: string): Promise<Browser> {
  const { chromium } = await import('playwright-core');
  return chromium
    .launch({
      executablePath,
      timeout: patienceForPageMs,
      // Nothing listens there, so the page reaches no other address than this server's, not even on this computer.
      args: ['--proxy-server=127.0.0.1:9', `--proxy-bypass-list=<-loopback>;${new URL(ownUrl).host}`],
      // The server itself decides what happens then.
      handleSIGINT: false,
      handleSIGTERM: false,
      handleSIGHUP: false,
    })
    .catch((error) => {
      throw failure(
        `The server's browser ${executablePath} does not start (${saidBy(error)}). Name another one in its setting CHROMIUM.`,
      );
    });
}

async function printPage(page: Page, address: string): Promise<Buffer> {
  await page.goto(address, { waitUntil: 'commit' });
  await page
    .locator('.report-note, .report-page')
    .first()
    .waitFor({ timeout: patienceForPageMs })
    .catch(() => {
      throw failure('The report page of this server does not open. Start the server anew, which builds it.');
    });
  await page.waitForFunction(() => document.body.dataset.reportReady, null, { timeout: patienceMs });
  const { reportReady, reportError = '', orientation } = await page.evaluate(() => ({ ...document.body.dataset }));
  if (reportReady !== '1') throw failure(reportError);
  return page.pdf({
    format: 'A4',
    landscape: orientation !== 'portrait',
    preferCSSPageSize: true,
    printBackground: true,
  });
}

/** The reason alone, which stands behind the names of the library's functions. */
function saidBy(error: unknown): string {
  return reasonOf(error).split(': ').at(-1)!.trim();
}

function failure(sentence: string): Refusal {
  return new Refusal(424, sentence);
}
