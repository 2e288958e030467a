import { mkdtemp, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { chromium, type Page } from '@playwright/test';
import { build, preview } from 'vite';
import { browserOptions, installChromium } from '../scripts/chromium.mjs';
import { pageScript } from '../scripts/page-script';
import { once } from './measure';

const buildApplication = once(() => build({ logLevel: 'warn' }));

/** Measures something in Chromium, on the start page of the built application. */
export async function inBrowser<Result>(measure: (page: Page) => Promise<Result>): Promise<Result> {
  installChromium();
  await buildApplication();
  const server = await preview({ preview: { port: 4187, strictPort: false, host: '127.0.0.1' }, logLevel: 'error' });
  const browser = await chromium.launch(browserOptions());
  try {
    const page = await browser.newPage({ viewport: { width: 1440, height: 900 } });
    await page.addInitScript(() => {
      localStorage['vantrel.config.v1'] ??= JSON.stringify({ configured: true });
    });
    await page.goto(server.resolvedUrls!.local[0]);
    return await measure(page);
  } finally {
    await browser.close();
    await server.close();
  }
}

const runScript = once(() => pageScript('bench/run-in-page.ts'));

/** The yardstick: `scheduleProject` alone, without the log and the drawing of F9, in another tab of the browser. */
export async function timeOfRun(page: Page): Promise<number> {
  const tab = await page.context().browser()!.newPage();
  await tab.addScriptTag({ content: await runScript() });
  const time = await tab.evaluate<number>('bench.timeOfRun()');
  await tab.close();
  return time;
}

/** Imports an XER file by the button that either layout has for it, and waits for its rows. */
export async function importXerText(page: Page, xer: string): Promise<void> {
  // Without it no autosave begins, whose work would be counted with whatever is being measured just then.
  await page.evaluate('delete window.CompressionStream');
  const [picker] = await Promise.all([
    page.waitForEvent('filechooser'),
    page.getByRole('button', { name: /^Import (schedule|XER)/ }).click(),
  ]);
  // By its path: bytes would be unpacked by a script in the page, which can take longer than all that is measured.
  const folder = await mkdtemp(join(tmpdir(), 'bench-'));
  const path = join(folder, 'large.xer');
  await writeFile(path, xer);
  await picker.setFiles(path);
  await page.locator('.gantt-row').first().waitFor();
  await rm(folder, { recursive: true });
}

/** The milliseconds that the page works during an action, without the waits between its tasks. */
export async function workDuring(page: Page, action: () => Promise<void>): Promise<number> {
  const session = await page.context().newCDPSession(page);
  await session.send('Performance.enable', { timeDomain: 'threadTicks' });
  const workSoFar = async () => {
    const { metrics } = await session.send('Performance.getMetrics');
    return metrics.find((metric) => metric.name === 'TaskDuration')!.value * 1000;
  };
  const before = await workSoFar();
  await action();
  const work = (await workSoFar()) - before;
  await session.detach();
  return work;
}
