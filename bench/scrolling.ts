import { chromium, type Page } from '@playwright/test';
import { preview } from 'vite';
import { browserOptions } from '../scripts/chromium.mjs';
import { makeLargeProject } from './large-project';
import { makeLargeXer } from './large-xer';
import { report } from './measure';

/** What scrolling the Gantt pane by a page costs the browser in a large project, against a small one. */
export async function measureScrolling(): Promise<void> {
  const server = await preview({
    preview: { port: 4187, host: '127.0.0.1' },
    logLevel: 'error',
    build: { outDir: 'dist' },
  });
  const browser = await chromium.launch(browserOptions());
  try {
    const page = await browser.newPage({ viewport: { width: 1440, height: 900 } });
    const costs: number[][] = [[], []];
    for (let round = 0; round < 3; round++) {
      for (const [index, count] of [50_000, 500].entries()) {
        await page.goto('http://127.0.0.1:4187');
        costs[index].push(await pageCost(page, makeLargeXer(makeLargeProject(count)).text));
      }
    }
    report('scrolling by a page with 50,000 rows / with 500', 1.3, Math.min(...costs[0]), Math.min(...costs[1]));
  } finally {
    await browser.close();
    await server.close();
  }
}

/** The milliseconds of browser work for one page, over two hundred of them. */
async function pageCost(page: Page, xer: string): Promise<number> {
  const [picker] = await Promise.all([
    page.waitForEvent('filechooser'),
    page.getByRole('button', { name: /^Import schedule/ }).click(),
  ]);
  await picker.setFiles({ name: 'large.xer', mimeType: 'text/plain', buffer: Buffer.from(xer) });
  await page.locator('.gantt-row').first().waitFor();
  const session = await page.context().newCDPSession(page);
  await session.send('Performance.enable');
  const workSoFar = async () => {
    const { metrics } = await session.send('Performance.getMetrics');
    return metrics.find((metric) => metric.name === 'TaskDuration')!.value * 1000;
  };
  const scroll = (pages: number) =>
    page.locator('.gantt-body').evaluate(async (body, count) => {
      // Back and forth over the first dozen pages, which both projects have.
      for (let i = 0; i < count; i++) {
        body.scrollTop = Math.abs((i % 24) - 12) * body.clientHeight;
        await new Promise(requestAnimationFrame);
      }
    }, pages);
  await scroll(48);
  const before = await workSoFar();
  await scroll(200);
  return ((await workSoFar()) - before) / 200;
}
