import type { Page } from '@playwright/test';
import { againstSmall, largeXer, openTable, timeUntilPainted } from './activity-table';
import { inBrowser, timeOfRun } from './browser';
import { median, once, type Subject } from './measure';

/** What the planning dashboard costs the browser with 50,000 activities and 100,000 assignments. */
export const reportSubjects: Subject[] = [
  {
    name: 'reports: drawing the planning dashboard / scheduling run',
    goal: 10,
    measure: async () => ({ subject: (await figures()).drawing, yardstick: (await figures()).run }),
  },
  {
    name: 'reports: a click on a filter button / scheduling run',
    goal: 5,
    measure: async () => ({ subject: (await figures()).filtering, yardstick: (await figures()).run }),
  },
  // Neither may compute any figure anew.
  againstSmall(
    'reports: pointing at one chart after the other',
    (page, step) => card(page, step % 2 === 0 ? 'groupbars' : 'donut').hover(),
    undefined,
    openPlanningDashboard,
  ),
  againstSmall(
    'reports: a key in the name of the dashboard',
    (page, step) => page.keyboard.press(step % 2 === 0 ? '1' : 'Backspace'),
    undefined,
    async (page, xer) => {
      await openPlanningDashboard(page, xer);
      await page.getByRole('button', { name: 'Customise' }).click();
      await page.getByLabel('Dashboard name').focus();
    },
  ),
];

const figures = once(() =>
  inBrowser(async (page) => {
    // On a busy machine it takes a while to hand over the file.
    page.setDefaultTimeout(120_000);
    const drawing: number[] = [];
    const filtering: number[] = [];
    while (drawing.length < 3) {
      // A project remembers its figures, so each time it is a new one.
      drawing.push(await timeToDraw(page, largeXer()));
      for (const place of [0, 1, 2]) {
        const button = page.locator('.slicer button').nth(place);
        filtering.push(await timeUntilPainted(page, 'click', () => button.click()));
      }
      await page.getByRole('button', { name: /^Clear filters/ }).click();
    }
    return { drawing: median(drawing), filtering: median(filtering), run: await timeOfRun(page) };
  }),
);

async function openPlanningDashboard(page: Page, xer: string): Promise<void> {
  await timeToDraw(page, xer);
}

/** Starts anew with a project and shows its planning dashboard; tells how long the latter took. */
async function timeToDraw(page: Page, xer: string): Promise<number> {
  await openTable(page, xer);
  await page.keyboard.press('Control+Alt+4');
  const list = page.getByRole('navigation', { name: 'Dashboards' });
  const planning = list.locator('.dash-entry', { hasText: 'Planning dashboard' });
  const blank = list.locator('.dash-entry', { hasText: 'New dashboard' });
  await list.getByRole('heading', { name: 'New' }).waitFor();
  // They are kept from one project to the next.
  if (!(await planning.isVisible())) {
    for (const name of ['Planning dashboard', 'Blank dashboard']) {
      await list.locator('.dash-new', { hasText: name }).click();
      await page.getByRole('button', { name: 'Done' }).click();
    }
  }
  await blank.click();
  return timeUntilPainted(page, 'click', () => planning.click());
}

const card = (page: Page, kind: string) => page.locator(`.widget.kind-${kind}`).first();
