/*
 * Walks through the screens of three layouts in both themes and expects the accessibility checker
 * to find nothing on any of them. One table holds the screens and the way to each; the loop at the
 * end makes a test of each pair of theme and layout, six in all. A test opens the sample project
 * once and then visits its screens in the order of the table, so an entry may build on what the
 * ones before it have left.
 */
import { expect, type Page, test } from '@playwright/test';
import { barriers } from './accessibility.ts';
import { choose, ribbonTab, taskCell } from './msp-screen.ts';
import { activityRows, fromMenu, paneTool, showWindow } from './p6-screen.ts';
import { cards, inspector, startFrom } from './reports-screen.ts';
import { press } from './screen.ts';

/** What a planner has open, layout by layout, and how to get there from the one before, which Escape has closed. */
const screens: [layout: 'p6' | 'msp' | '4d', name: string, open: (page: Page) => Promise<void>][] = [
  ['p6', 'the activities', (page) => activityRows(page).first().click()],
  [
    'p6',
    'a register',
    async (page) => {
      await showWindow(page, 'Risks');
      await paneTool(page, 'Add').click();
    },
  ],
  ['p6', 'the assignments', (page) => showWindow(page, 'Assignments')],
  ['p6', 'Resource Curves', (page) => opened(page, () => fromMenu(page, 'Enterprise', 'Resource Curves…'))],
  ['p6', 'Group and Sort', (page) => opened(page, () => fromMenu(page, 'View', 'Group and Sort…'))],
  ['p6', 'Schedule Options', (page) => opened(page, () => fromMenu(page, 'Project', 'Schedule Options…'))],
  ['p6', 'Check Schedule', (page) => opened(page, () => fromMenu(page, 'Project', 'Check Schedule…'))],
  ['msp', 'the task sheet', (page) => taskCell(page, 'Notice to Proceed', 'Task Name').click()],
  ['msp', 'the calendar', (page) => choose(page, 'View', 'Calendar')],
  ['msp', 'Task Information', (page) => opened(page, () => page.keyboard.press('Shift+F2'))],
  ['msp', 'the File page', (page) => ribbonTab(page, 'File').click()],
  [
    'msp',
    'Settings',
    async (page) => {
      // Opened anew, because Escape has been pressed since the entry before this one.
      await ribbonTab(page, 'File').click();
      await press(page, 'Options');
      await opened(page, () => press(page, /^Vantrel Settings/));
    },
  ],
  ['4d', 'the schedule and the model', (page) => page.locator('.gantt-row:not(.wbs)').first().click()],
  [
    '4d',
    'a dashboard with its inspector',
    async (page) => {
      await page.getByRole('radio', { name: 'Reports' }).click();
      await startFrom(page, 'Progress report');
      await cards(page).first().locator('.card-grip').click();
      await inspector(page).getByRole('tab', { name: 'Look' }).click();
    },
  ],
];

/**
 * For entries that end in a dialog: without the wait, the checker could look at the page before
 * the dialog is there and pass it unseen.
 */
async function opened(page: Page, open: () => Promise<void>): Promise<void> {
  await open();
  await page.getByRole('dialog').waitFor();
}

for (const theme of ['light', 'dark'])
  for (const layout of ['p6', 'msp', '4d'] as const)
    test(`the ${layout} layout has no barriers in the ${theme} theme`, async ({ page }) => {
      const own = screens.filter(([of]) => of === layout);
      // Runs before the scripts of the page, so the app finds its layout and theme at the first
      // start.
      await page.addInitScript(
        (config) => localStorage.setItem('vantrel.config.v1', config),
        JSON.stringify({ configured: true, mode: layout, theme }),
      );
      await page.goto('/');
      await press(page, /^220 kV GIS substation/);
      for (const [, name, open] of own) {
        // Closes what the last screen left open. Before the first screen there is nothing to
        // close.
        await page.keyboard.press('Escape');
        await open(page);
        // A soft expectation lets the walk go on, so that one run tells the barriers of every
        // screen, each under its name.
        expect.soft(await barriers(page), name).toEqual([]);
      }
    });
