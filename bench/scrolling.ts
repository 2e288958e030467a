import type { Page } from '@playwright/test';
import { importXerText, inBrowser, workDuring } from './browser';
import { makeLargeProject } from './large-project';
import { makeLargeXer } from './large-xer';
import type { Figures, Subject } from './measure';

/** What scrolling the Gantt pane by a page costs the browser in a large project, against a small one. */
export const scrollingSubject: Subject = {
  name: 'scrolling by a page with 50,000 rows / with 500',
  goal: 1.3,
  measure: () => inBrowser(measureScrolling),
};

async function measureScrolling(page: Page): Promise<Figures> {
  const costs: number[][] = [[], []];
  for (let round = 0; round < 3; round++) {
    for (const [index, count] of [50_000, 500].entries()) {
      await page.reload();
      costs[index].push(await pageCost(page, makeLargeXer(makeLargeProject(count)).text));
    }
  }
  return { subject: Math.min(...costs[0]), yardstick: Math.min(...costs[1]) };
}

/** The milliseconds of browser work for one page, over two hundred of them. */
async function pageCost(page: Page, xer: string): Promise<number> {
  await importXerText(page, xer);
  const scroll = (pages: number) =>
    page.locator('.gantt-body').evaluate(async (body, count) => {
      // Back and forth over the first dozen pages, which both projects have.
      for (let i = 0; i < count; i++) {
        body.scrollTop = Math.abs((i % 24) - 12) * body.clientHeight;
        await new Promise(requestAnimationFrame);
      }
    }, pages);
  await scroll(48);
  return (await workDuring(page, () => scroll(200))) / 200;
}
