/*
 * Types dates with an hour into the dialogs and the date bar of each layout and checks that the
 * hour is kept and shown. The first test carries one small project through the layouts, each step
 * starting from the date that the step before has set, so their order matters. The second watches
 * the date bar while a text is half typed, since a date taken too early would already move the
 * project.
 */
import { expect, test } from '@playwright/test';
import { at, exampleCalendar, exampleProject } from '../src/core/schedule/example-project.fixture';
import { choose, field, openBuildingInMsp, press, ribbonTab, taskRow } from './msp-screen';
import { activityRow, dialogButton, fromMenu, openProject, startInP6 } from './p6-screen';
import { failOnPageErrors } from './screen';

test.beforeEach(failOnPageErrors);

const start = at('2026-10-24');
/**
 * Work goes on around the clock on all seven days, so a duration in hours can be counted straight
 * on from the start, with no nights or weekends between.
 */
const dayAndNight = exampleProject({ Track: { hours: 30 }, Tamp: { hours: 12 } }, ['Track FS Tamp'], {
  calendars: [exampleCalendar(Array(7).fill('0-24'))],
  dataDate: start,
  plannedStart: start,
});

test('an hour that is typed with a date of the project holds in all layouts, and is shown', async ({ page }) => {
  const bar = page.locator('.dd-edit button');
  await startInP6(page);
  await openProject(page, dayAndNight);
  await page.keyboard.press('F9');
  await page.keyboard.press('Enter');
  // Midnight is shown as the day alone in the bar; any other hour is written out.
  await expect(bar).toHaveText('Data Date: 24-Oct-26');

  await fromMenu(page, 'Tools', 'Update Progress…');
  await page.getByLabel('New data date').fill('25-Oct-26 12:00');
  await dialogButton(page, 'Apply').click();
  // Track needs 30 hours from 24-Oct 00:00 and ends on 25-Oct at 06:00. Tamp then runs its 12
  // hours until 18:00. At 12:00 Track is complete and Tamp has done 6 of 12 hours, hence 50%.
  // Without the hour in the data date, neither figure would come out.
  await expect(activityRow(page, 'Activity Track')).toContainText('100%');
  await expect(activityRow(page, 'Activity Tamp')).toContainText('50%');

  await page.keyboard.press('F9');
  await expect(field(page, 'Data date')).toHaveValue('25-Oct-26 12:00');
  // Nothing is clicked first: the dialog must have its date field focused with the old text
  // selected, or the new text would be added to it.
  await page.keyboard.type('25-Oct-26 14:00');
  await page.keyboard.press('Enter');
  await expect(bar).toHaveText('Data Date: 25-Oct-26 14:00');

  const openDates = async () => {
    await fromMenu(page, 'Project', 'Project Details…');
    await page.getByRole('dialog').getByRole('tab', { name: 'Dates' }).click();
  };
  await openDates();
  await page.getByLabel('Must Finish By').fill('26-Oct-26 05:30');
  await dialogButton(page, 'Close').click();
  // Closing and opening the dialog again shows that the project has the hour, not just the field.
  await openDates();
  await expect(page.getByLabel('Must Finish By')).toHaveValue('26-Oct-26 05:30');
  await page.getByLabel('Must Finish By').fill('27-Oct-26 00:00');
  await page.keyboard.press('Tab');
  // Unlike the bar, this field writes midnight out.
  await expect(page.getByLabel('Must Finish By')).toHaveValue('27-Oct-26 00:00');
  await dialogButton(page, 'Close').click();

  await page.keyboard.press('Control+Alt+2');
  await choose(page, 'Project', 'Update Project');
  // This dialog is given the day, month and year in figures; the bar then shows the same date in
  // the project's usual form.
  await field(page, 'Complete through').fill('25/10/26 18:00');
  await press(page, 'OK');
  await expect(bar).toHaveText('Status Date: 25-Oct-26 18:00');
  await choose(page, 'Project', 'Project Information');
  await expect(field(page, 'Status date')).toHaveValue('25-Oct-26 18:00');
  await press(page, 'Cancel');

  // The bar takes an hour too, also midnight, and undo belongs to the project there.
  await page.keyboard.press('Control+Alt+3');
  await bar.click();
  await page.keyboard.type('26-Oct-26 00:00');
  await page.keyboard.press('Enter');
  await expect(bar).toHaveText('Data Date: 26-Oct-26');
  await page.keyboard.press('ControlOrMeta+z');
  // One undo leads back to the value that was set in the Project layout, so the date typed in the
  // bar was a single step.
  await expect(bar).toHaveText('Data Date: 25-Oct-26 18:00');
});

test('a status date that is typed with its hour moves once, so that no work planned before it is lost', async ({
  page,
}) => {
  await openBuildingInMsp(page);
  await ribbonTab(page, 'Project').click();
  const bar = page.locator('.dd-edit button');
  await bar.click();
  await page.keyboard.type('12/05/26 1:00');
  // The text so far would already pass as one o'clock at night, but the status date must not move
  // before Enter. With ' pm' added it means 13:00.
  await expect(bar).toHaveText('Status Date: 20-Apr-26');
  await page.keyboard.type(' pm');
  await page.keyboard.press('Enter');
  // The focus coming back to the bar tells that the entry is over, so the clicks below do not run
  // into it.
  await expect(bar).toBeFocused();
  await taskRow(page, 'Level 1 Slab').click();
  await ribbonTab(page, 'Task').click();
  await page.getByRole('button', { name: 'Mark on Track' }).click();
  await expect(page.getByText('Marked on track to 12-May-26: 0 started, 1 finished.')).toBeVisible();
});
