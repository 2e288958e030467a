/*
 * Follows a newcomer from the first start to a status report on a project of ten tasks. The steps
 * share one page and one project, and each builds on what the step before left behind. The
 * baseline has to be set while the plan is still unmoved, since the last step measures the delay
 * against it.
 */
import { expect, type Page, test } from '@playwright/test';
import { fromFileMenu } from './files';
import { card, startFrom, wizard } from './reports-screen';
import { button, failOnPageErrors, press, status, tab } from './screen';

test.beforeEach(failOnPageErrors);
// No cookies and no stored data, so the page opens as on a first visit.
test.use({ storageState: { cookies: [], origins: [] } });

const works = ['Excavate', 'Footings', 'Slab', 'Walls', 'Roof', 'Windows', 'Services', 'Plaster', 'Paint', 'Hand over'];
const showLayout = (page: Page, name: string) => page.getByRole('radio', { name, exact: true }).last().click();

test('from the first start by way of a sample to a true report of ten tasks of one’s own', async ({ page }) => {
  // Set before the page loads, so that the new project is planned from this Monday.
  await page.clock.install({ time: new Date('2026-03-02T07:30:00') });
  await page.goto('/');
  for (const next of ['Next', 'Next', 'Start', '220 kV GIS substation (UAE)']) await press(page, next);
  await expect(status(page)).toContainText('elements');

  await test.step('a new project has nothing of the sample', async () => {
    await fromFileMenu(page, 'New project')();
    await page.keyboard.type('My house');
    await page.keyboard.press('Enter');
    await expect(button(page, 'Use your own model…')).toBeVisible();
    await expect(status(page)).toHaveText('Started a new project. Add its first task.');
  });

  await test.step('ten tasks, each after the one before', async () => {
    for (const [place, name] of works.entries()) {
      // The name is typed with no click on a field, so a new task must take the focus by itself.
      await press(page, place === 0 ? '+ New task' : '+ New task after this');
      await page.keyboard.type(name);
    }
    await page.getByRole('button', { name: /^Reschedule/ }).click();
    // Ten tasks in a row, five working days each, fill ten weeks: Monday 2 March to Friday 8 May.
    await expect(status(page)).toContainText('Scheduled: finish 08-May-26');
  });

  await test.step('the report leads to the baseline that it lacks', async () => {
    await showLayout(page, 'Reports');
    await startFrom(page, 'Project status');
    const variance = card(page, 'Finish variance vs baseline');
    await variance.getByRole('button', { name: 'Open Setup' }).click();
    await wizard(page).getByRole('button', { name: 'Set baseline' }).click();
    await press(page, 'Next');
    await press(page, 'Apply');
    // Baseline and plan are still the same here.
    await expect(variance).toContainText('On time');
  });

  await test.step('work that ends two days late puts off the end', async () => {
    await showLayout(page, '4D');
    await tab(page, 'Gantt').click();
    await page.getByRole('row').filter({ hasText: 'Excavate' }).click();
    await tab(page, 'Task').click();
    await page.getByRole('combobox', { name: 'Status' }).selectOption('Complete');
    // Planned to end on Friday 6 March, the work ends on Tuesday, two working days late. The
    // finish moves from Friday 8 May to Tuesday 12 May, which the report counts as 4 calendar
    // days.
    await page.getByLabel('Actual finish').fill('10-Mar-26 17:00');
    await page.locator('.dd-native').fill('2026-03-11');
    await page.keyboard.press('Enter');
    await expect(status(page)).toContainText('Data Date set to 11-Mar-26.');
    await showLayout(page, 'Reports');
    // The warning stays until the plan is reckoned anew from the new Data Date.
    await expect(page.getByLabel('Readiness')).toContainText('these dates may be wrong');
    await press(page, 'Press Reschedule (F9)');
    await expect(page.getByLabel('Readiness')).not.toContainText('these dates may be wrong');
    await expect(card(page, 'Finish variance vs baseline')).toContainText('+4 days');
  });
});
