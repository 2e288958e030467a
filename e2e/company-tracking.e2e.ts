/*
 * Follows two small projects through the Tracking window: empty at first, then as a table, a Gantt
 * chart and bars, and last as a saved layout that is deleted again. Their baselines end on the
 * same day while one finishes late and one early, so sums, variances and bar positions can be
 * worked out by hand. The steps share one page, and the layout made in the last one must outlive a
 * reload.
 */
import { expect, type Page, test } from '@playwright/test';
import { at, exampleAssignment, exampleProject } from '../src/core/schedule/example-project.fixture';
import type { Schedule } from '../src/core/schedule/schedule';
import { fromMenu, paneTool, showWindow, startInP6, storeProject } from './p6-screen';
import { failOnPageErrors, press } from './screen';

test.beforeEach(failOnPageErrors);

const window = (page: Page) => page.locator('.p6-pane');
const row = (page: Page, text: string) => window(page).getByRole('row').filter({ hasText: text });
const choice = (page: Page, name: string) => window(page).getByRole('combobox', { name, exact: true });
const choose = (page: Page, name: string, label: string) => choice(page, name).selectOption({ label });

/** A project of one activity in March 2026, half done, with its finish on a day of the month and its baseline's on the 20th. */
function projectTo(day: number, projectCode: string, eps: string[], budgetCost: number): Schedule {
  // The day goes into the date text without padding, so it needs two digits.
  const dates = { start: at('2026-03-02 08:00'), finish: at(`2026-03-${day} 17:00`) };
  const activity = {
    ...dates,
    baselineFinish: at('2026-03-20 17:00'),
    status: 'in-progress',
    percentComplete: 50,
  } as const;
  const assignments = [exampleAssignment('A', 'r', { budgetCost })];
  return exampleProject({ A: activity }, [], { projectCode, eps, assignments });
}

test('projects are held against each other in a table, a Gantt chart and bars, whose layout is kept', async ({
  page,
}) => {
  // A layout of an older or a broken version must not keep the window from opening.
  await page.addInitScript(() => {
    // The script runs again at every load, the later reload included. Setting the value only where
    // there is none keeps it from wiping out the layout saved by then.
    localStorage['vantrel.tracking.v1'] ??= '[null, {"name": "Broken"}]';
  });
  await startInP6(page);
  await showWindow(page, 'Tracking');
  await expect(window(page)).toContainText('No projects to track yet.');
  await page.getByRole('toolbar', { name: 'Windows' }).getByRole('button', { name: 'Activities', exact: true }).click();
  await storeProject(page, projectTo(23, 'LATE', ['CIV | Civil works'], 3000));
  await storeProject(page, projectTo(18, 'EARLY', ['CIV | Civil works', 'Roads'], 1000));

  await test.step('the table, in bands of the enterprise structure', async () => {
    await showWindow(page, 'Tracking');
    await expect(window(page).getByRole('status')).toHaveText('2 projects');
    // The band takes in EARLY too, though that lies one level deeper. It runs to the later finish,
    // the 23rd, and adds the costs: 3,000 and 1,000 make 4,000.
    await expect(row(page, 'Civil works')).toContainText('02-Mar-2623-Mar-2650.0%4,000');
    // Variance is baseline minus finish in calendar days: 20 less 23 is -3 for LATE, over a
    // weekend, and 20 less 18 is 2 for EARLY.
    await expect(row(page, 'LATE').locator('.bad').first()).toHaveText('-3 d');
    await expect(row(page, 'EARLY')).toContainText('20-Mar-262 d');
  });

  await test.step('the Gantt chart', async () => {
    await choose(page, 'View', 'Project Gantt');
    await expect(window(page).getByRole('img', { name: 'LATE 02-Mar-26 to 23-Mar-26' })).toBeVisible();
  });

  await test.step('bars to both sides of zero, kept as a layout', async () => {
    await choose(page, 'Layout', 'Project Bar Chart – Finish Variance');
    const barOf = (name: string) => window(page).getByRole('img', { name }).locator('rect');
    // Zero lies at 312. The largest variance, -3, fills the whole width to its left, and the bar
    // of EARLY begins at zero and goes right.
    await expect(barOf('LATE -3.0 d')).toHaveAttribute('width', '312');
    await expect(barOf('EARLY 2.0 d')).toHaveAttribute('x', '312');
    await choose(page, 'Group by', 'Group by EPS');
    await paneTool(page, 'Save As…').click();
    // The blanks around the name are dropped, as the layout is found as Delays after the reload.
    await page.getByRole('textbox', { name: 'Answer' }).fill(' Delays ');
    await page.keyboard.press('Enter');
    await page.reload();
    await showWindow(page, 'Tracking');
    await expect(choice(page, 'Layout')).toHaveValue('Delays');
    await expect(row(page, 'EARLY')).toContainText('Civil works');

    // What is shown follows a change in the dialog over it, also of projects that are not open.
    await fromMenu(page, 'Enterprise', 'Enterprise Project Structure…');
    await page.getByRole('dialog').getByRole('row', { name: 'CIV' }).click();
    await page.getByLabel('EPS Name').fill('Highways');
    await page.keyboard.press('Enter');
    await expect(row(page, 'EARLY')).toContainText('Highways');
    await page.keyboard.press('Escape');
    await paneTool(page, 'Delete').click();
    await expect(page.getByRole('dialog')).toContainText('Delete the tracking layout "Delays"?');
    await press(page, 'OK');
    // With the chosen layout gone, the window falls back to one that offers no Delete. The button
    // that was pressed disappears with it, so the focus has to be given to something else in the
    // window.
    await expect(choice(page, 'Layout')).toHaveValue('Project Table by EPS');
    await expect(paneTool(page, 'Delete')).toBeHidden();
    await expect(window(page).locator(':focus')).toHaveCount(1);
  });
});
