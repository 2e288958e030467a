import type { Page } from '@playwright/test';
import { dialogButton, fromMenu, showWindow } from '../e2e/p6-screen';
import { pageScript } from '../scripts/page-script';
import { inBrowser, timeOfRun } from './browser';
import { once, type Subject } from './measure';
import { longestStall } from './stalls';

const projectCount = 200;

interface CompanyWindow {
  name: string;
  open: (page: Page) => Promise<void>;
  leave: (page: Page) => Promise<void>;
}

const windowNamed = (name: string): CompanyWindow => ({
  name,
  open: (page) => showWindow(page, name),
  leave: (page) => showWindow(page, 'WBS'),
});

const windows: readonly CompanyWindow[] = [
  windowNamed('Projects'),
  windowNamed('Tracking'),
  {
    name: 'Capacity Planning',
    open: (page) => fromMenu(page, 'Enterprise', 'Capacity Planning…'),
    leave: (page) => dialogButton(page, 'Close').click(),
  },
];

interface Times {
  first: number;
  again: number;
  stall: number;
  run: number;
}

/** Windows over 200 stored projects of 1,000 activities each. */
export const companySubjects: Subject[] = windows.flatMap(({ name }) => [
  subject(`opening ${name} again / the first time`, 0.1, name, 'again', 'first'),
  subject(`longest stall while ${name} reads all projects / scheduling run`, 2, name, 'stall', 'run'),
]);

function subject(title: string, goal: number, name: string, what: keyof Times, yardstick: keyof Times): Subject {
  const measure = async () => {
    const times = (await timesOfAll()).get(name)!;
    return { subject: times[what], yardstick: times[yardstick] };
  };
  return { name: `company: ${title}`, goal, measure };
}

const timesOfAll = once(() =>
  inBrowser(async (page) => {
    page.setDefaultTimeout(120_000);
    await page.addScriptTag({ content: await pageScript('bench/company-in-page.ts') });
    await page.evaluate(`bench.storeProjects(${projectCount})`);
    await page.evaluate(() => {
      localStorage['vantrel.config.v1'] = JSON.stringify({ configured: true, mode: 'p6' });
    });

    const times = new Map<string, Times>();
    for (const { name, open, leave } of windows) {
      // What one window has read, all others know.
      await page.reload();
      await page.getByRole('button', { name: 'or a small RC building' }).click();
      const readsSoFar = await countReads(page);
      /** Up to the moment when all figures are there. */
      const timeToOpen = async (reads: number) => {
        const before = await readsSoFar();
        const start = performance.now();
        await open(page);
        await page.waitForFunction(showsAll);
        const time = performance.now() - start;
        const read = (await readsSoFar()) - before;
        if (read !== reads) throw new Error(`${name} has read ${read} projects instead of ${reads}.`);
        await leave(page);
        return time;
      };
      let first = 0;
      const stall = await longestStall(page, async () => {
        first = await timeToOpen(projectCount);
      });
      times.set(name, { first, again: await timeToOpen(0), stall, run: await timeOfRun(page) });
    }
    return times;
  }),
);

/** Whether a window tells something of the stored projects, and is not waiting for more. It is run in the page. */
function showsAll(): boolean {
  const text = (document.querySelector('[role="dialog"]') ?? document.querySelector('.p6-pane'))?.textContent ?? '';
  return /LARGE|CREW1/.test(text) && !/loading|reading \d/i.test(text);
}

/** The result tells how many projects the page has read from its database. */
async function countReads(page: Page): Promise<() => Promise<number>> {
  const count = await page.evaluateHandle(() => {
    let reads = 0;
    const { get } = IDBObjectStore.prototype;
    IDBObjectStore.prototype.get = function (key) {
      if (this.name === 'projects') reads++;
      return get.call(this, key);
    };
    return () => reads;
  });
  return () => count.evaluate((reads) => reads());
}
