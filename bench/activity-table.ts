import type { Locator, Page } from '@playwright/test';
import { classicLayout } from '../src/core/layouts/standard-layouts';
import type { Schedule, WbsNode } from '../src/core/schedule/schedule';
import { importXerText, inBrowser, timeOfRun, workDuring } from './browser';
import { makeLargeProject } from './large-project';
import { makeLargeXer } from './large-xer';
import { type Figures, median, once, type Subject } from './measure';
import { resourcedProject } from './projects';
import { withResources } from './resources';

/** What the activity table and its chart cost the browser, grouped by WBS and with the links shown. */
export const tableSubjects: Subject[] = [
  againstSmall('activity table: one wheel step', (page, step) => page.mouse.wheel(0, isForth(step) ? 100 : -100)),
  againstSmall('activity table: moving the selection', (page, step) =>
    page.keyboard.press(isForth(step) ? 'ArrowDown' : 'ArrowUp'),
  ),
  againstSmall(
    'activity table: opening a cell editor',
    (page) => page.keyboard.press('F2'),
    (page) => page.keyboard.press('Escape'),
  ),
  againstRun('a cell edit until it is painted', editCell),
  againstRun('collapsing a band of 10,000', collapseBand),
];

/** Ten steps down and ten up stay among the rows that both projects have. */
const isForth = (step: number) => step % 20 < 10;

type Step = (page: Page, step: number) => Promise<void>;

/** The work of one step. What takes it back, so that it can be made again, does not count. */
export function againstSmall(
  name: string,
  act: Step,
  takeBack?: Step,
  open = openTable,
  { large, small } = { large: () => largeXer(), small: () => smallXer() },
): Subject {
  const cost = async (page: Page, xer: string) => {
    await open(page, xer);
    const costs: number[] = [];
    for (let step = 0; step < 40; step++) {
      costs.push(await workDuring(page, () => act(page, step).then(() => painted(page))));
      await takeBack?.(page, step).then(() => painted(page));
    }
    // The first half warms the browser up.
    return median(costs.slice(20));
  };
  const measure = async (page: Page): Promise<Figures> => {
    const figures = { subject: Number.POSITIVE_INFINITY, yardstick: Number.POSITIVE_INFINITY };
    for (let round = 0; round < 2; round++) {
      figures.subject = Math.min(figures.subject, await cost(page, large()));
      figures.yardstick = Math.min(figures.yardstick, await cost(page, small()));
    }
    return figures;
  };
  return { name: `${name} with 50,000 activities / with 500`, goal: 1.3, measure: () => inBrowser(measure) };
}

function againstRun(name: string, timeOf: (page: Page, round: number) => Promise<number>): Subject {
  const measure = async (page: Page): Promise<Figures> => {
    await openTable(page, largeXer());
    const times: number[] = [];
    while (times.length < 15) times.push(await timeOf(page, times.length));
    return { subject: median(times), yardstick: await timeOfRun(page) };
  };
  return { name: `activity table: ${name} / scheduling run`, goal: 1, measure: () => inBrowser(measure) };
}

async function editCell(page: Page, round: number): Promise<number> {
  await page.keyboard.press('F2');
  await page.keyboard.type(`Name ${round}`);
  const time = await timeUntilPainted(page, 'keydown', () => page.keyboard.press('Enter'));
  await focusRow(page).getByText(`Name ${round}`).waitFor();
  return time;
}

async function collapseBand(page: Page): Promise<number> {
  const band = page.locator('.p6t-row.band[title$="· 10000 activities"]').first();
  const time = await timeUntilPainted(page, 'click', () => band.click());
  await band.and(page.locator('[aria-expanded=false]')).click();
  return time;
}

/** From the moment when the page gets an event until the frame that answers it has been painted. */
export async function timeUntilPainted(page: Page, type: string, action: () => Promise<void>): Promise<number> {
  await painted(page);
  const watch = await page.evaluateHandle((name) => {
    const time = new Promise<number>((resolve) => {
      const start = ({ timeStamp }: Event) =>
        requestAnimationFrame(() => setTimeout(() => resolve(performance.now() - timeStamp)));
      window.addEventListener(name, start, { capture: true, once: true });
    });
    return { time };
  }, type);
  await action();
  return watch.evaluate(({ time }) => time);
}

export async function painted(page: Page): Promise<void> {
  await page.evaluate(() => new Promise((resolve) => requestAnimationFrame(() => requestAnimationFrame(resolve))));
}

/** Starts anew with a project, and leaves the pointer on the name of its first activity, which is selected. */
export async function openTable(page: Page, xer: string): Promise<void> {
  const layout = { ...classicLayout, groupBy: 'wbs', bars: { ...classicLayout.bars, relationships: true } };
  await page.evaluate((text) => {
    localStorage['vantrel.config.v1'] = JSON.stringify({ configured: true, mode: 'p6' });
    localStorage['vantrel.p6.layout.v1'] = text;
  }, JSON.stringify(layout));
  await page.reload();
  await importXerText(page, xer);
  await page.locator('.p6t-row.act .p6t-td[title]').first().click();
  await page.locator('.p6g-rels path').first().waitFor({ state: 'attached' });
}

const focusRow = (page: Page): Locator => page.locator('.p6t-row.focus');

export const largeXer = once(() => makeLargeXer(inPhases(resourcedProject())).text);
const smallXer = once(() => makeLargeXer(inPhases(withResources(makeLargeProject(500), 40))).text);

/** Five towers, of 2,000 activities each, make a phase. */
function inPhases(schedule: Schedule): Schedule {
  const phaseOf = (tower: WbsNode) => Math.floor(tower.seq / 5) + 1;
  const phases = [...new Set(schedule.wbs.filter(({ parentId }) => parentId === null).map(phaseOf))].map(
    (seq): WbsNode => ({ id: `P${seq}`, parentId: null, code: `P${seq}`, name: `Phase ${seq}`, seq }),
  );
  const below = schedule.wbs.map((node) => ({ ...node, parentId: node.parentId ?? `P${phaseOf(node)}` }));
  return { ...schedule, wbs: [...phases, ...below] };
}
