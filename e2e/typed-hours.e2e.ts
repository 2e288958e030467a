import { expect, type Page, test } from '@playwright/test';
import { mergeProjects } from '../src/core/merged-projects/merge';
import { at, exampleCalendar, exampleProject } from '../src/core/schedule/example-project.fixture';
import { choose, field, press, ribbonTab } from './msp-screen';
import { activityRow, dialogButton, fromMenu, openProject, p6Status, startInP6 } from './p6-screen';
import { failOnPageErrors } from './screen';

test.beforeEach(failOnPageErrors);

/** Work on a railway that goes on day and night. */
const start = at('2026-10-24');
const possession = exampleProject({ Track: { hours: 30 }, Tamp: { hours: 12 } }, ['Track FS Tamp'], {
  calendars: [exampleCalendar(Array(7).fill('0-24'))],
  dataDate: start,
  plannedStart: start,
});

const shot = async (page: Page, name: string) => {
  if (process.env.SHOTS) await page.screenshot({ path: `${process.env.SHOTS}/${name}.png` });
};

test('an hour that is typed with a date of the project holds, and is shown until a usual one is typed', async ({ page }) => {
  await startInP6(page);
  await openProject(page, possession);
  const schedule = async (dataDate: string | null) => {
    await page.keyboard.press('F9');
    if (dataDate) await field(page, 'Data date').fill(dataDate);
    await shot(page, 'f9');
    await page.keyboard.press('Enter');
    await expect(page.getByRole('dialog')).toBeHidden();
  };
  await schedule(null);
  await expect(p6Status(page)).toContainText('Data Date: 24-Oct-26');

  await fromMenu(page, 'Tools', 'Update Progress…');
  await page.getByLabel('New data date').fill('25-Oct-26 12:00');
  await shot(page, 'update');
  await dialogButton(page, 'Apply').click();
  await expect(p6Status(page)).toContainText('Progress updated to 25-Oct-26 12:00: 2 started, 1 finished, 1 in progress.');
  await expect(activityRow(page, 'Activity Track')).toContainText('100%');
  await expect(activityRow(page, 'Activity Tamp')).toContainText('50%');

  await schedule('25-Oct-26 14:00');
  await shot(page, 'bar');
  await expect(page.locator('.dd-edit button')).toHaveText('Data Date: 25-Oct-26 14:00');
  await schedule(null);
  await expect(page.locator('.dd-edit button')).toHaveText('Data Date: 25-Oct-26 14:00');

  await fromMenu(page, 'Project', 'Project Details…');
  await page.getByRole('dialog').getByRole('tab', { name: 'Dates' }).click();
  await page.getByLabel('Must Finish By').fill('26-Oct-26 05:30');
  await page.getByLabel('Project Planned Start').focus();
  await shot(page, 'details');
  await dialogButton(page, 'Close').click();
  await fromMenu(page, 'Project', 'Project Details…');
  await page.getByRole('dialog').getByRole('tab', { name: 'Dates' }).click();
  await expect(page.getByLabel('Must Finish By')).toHaveValue('26-Oct-26 05:30');
  await dialogButton(page, 'Close').click();

  await page.keyboard.press('Control+Alt+2');
  await ribbonTab(page, 'Project').click();
  await shot(page, 'msp-bar');
  await choose(page, 'Project', 'Project Information');
  await shot(page, 'msp-info');
  await press(page, 'Cancel');
  await choose(page, 'Project', 'Update Project');
  await expect(field(page, 'Complete through')).toHaveValue('25-Oct-26 14:00');
  await shot(page, 'msp-update');
  await field(page, 'Complete through').fill('25/10/26 18:00');
  await press(page, 'OK');
  await expect(page.locator('.dd-edit button')).toHaveText('Status Date: 25-Oct-26 18:00');
  await page.keyboard.press('Control+Alt+3');
  await shot(page, '4d');
  await page.locator('.dd-native').fill('26-Oct-26 00:00');
  await expect(page.locator('.dd-edit button')).toHaveText('Data Date: 26-Oct-26');
  await shot(page, '4d-after');
});
