/*
 * Measures two things for each of six views: the work of opening it, set against a scheduling run,
 * and the work of one wheel step in it, by the comparison that the activity table uses too. Both
 * start from the task sheet and change views through the ribbon, waiting until the new view is
 * painted.
 */
import type { Page } from '@playwright/test';
import { againstSmall, largeXer, painted } from './activity-table';
import { inBrowser, timeOfRun, workDuring } from './browser';
import { type Figures, median, type Subject } from './measure';
import { openSheet, workUntilQuiet } from './task-sheet';

const views = ['Task Usage', 'Network Diagram', 'Calendar', 'Team Planner', 'Resource Usage', 'Resource Sheet'];

/** What the views beside the task sheet cost the browser. */
export const taskViewSubjects: Subject[] = views.flatMap((view) => [opening(view), scrolling(view)]);

/** From the click to the picture, each time for other dates, so that nothing is known from before. */
function opening(view: string): Subject {
  const measure = async (page: Page): Promise<Figures> => {
    await openSheet(page, largeXer());
    const times: number[] = [];
    while (times.length < 5) {
      await showView(page, 'Gantt Chart');
      await page.locator('.msp-row.task .msp-td').nth(4).click();
      // From 3d in the first round to 7d in the fifth. A repeated duration would leave the dates
      // as they were.
      await page.keyboard.type(`${times.length + 3}d`);
      await workUntilQuiet(page, () => page.keyboard.press('Enter'));
      // The work that follows from the edit is waited out above and its figure dropped, so this
      // one is for the change of view.
      times.push(await workDuring(page, () => showView(page, view)));
    }
    return { subject: median(times), yardstick: await timeOfRun(page) };
  };
  return { name: `${view}: opening / scheduling run`, goal: 5, measure: () => inBrowser(measure) };
}

function scrolling(view: string): Subject {
  const open = async (page: Page, xer: string) => {
    await openSheet(page, xer);
    await showView(page, view);
    // Wheel events go to what lies under the pointer, so it has to rest on the view before the
    // first step.
    await page.mouse.move(900, 600);
  };
  return againstSmall(
    `${view}: one wheel step`,
    (page, step) => page.mouse.wheel(0, step % 20 < 10 ? 100 : -100),
    undefined,
    open,
  );
}

async function showView(page: Page, view: string): Promise<void> {
  await page.locator('.msp-tabrow').getByRole('button', { name: 'View', exact: true }).click();
  await page.locator('.msp-ribbon').getByRole('button', { name: view, exact: true }).click();
  await painted(page);
}
