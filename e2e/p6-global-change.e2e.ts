/*
 * Drives the Global Change dialog through the browser, from typing a rule to committing it. The
 * first test builds If, Then and Else rows, reads the report, goes back to alter the rule, commits
 * it and undoes it. The second test controls the page's clock so that a scheduling run falls
 * between report and commit. Both look at the report through one locator and at the status line
 * for the outcome.
 */
import { expect, type Page, test } from '@playwright/test';
import { activityRow, dialogButton, fromMenu, openBuilding, p6Status } from './p6-screen';
import { failOnPageErrors } from './screen';

test.beforeEach(failOnPageErrors);

const report = (page: Page) => page.getByRole('dialog', { name: /^Global Change Report: \d+ changes$/ });

test('a rule is reported before it changes anything, and is one undo step', async ({ page }) => {
  await openBuilding(page);
  await fromMenu(page, 'Tools', 'Global Change…');
  await page.getByRole('button', { name: 'Add If row' }).click();
  await page.getByLabel('Parameter 1').selectOption('Original Duration');
  await page.getByLabel('Operator 1', { exact: true }).selectOption('is greater than');
  const limit = page.getByLabel('Value 1', { exact: true });
  // The button stays off while the If row has no readable value: first empty, then "20d", which
  // also shows a warning image. A plain 20 is accepted.
  await expect(dialogButton(page, 'Change…')).toBeDisabled();
  await limit.fill('20d');
  await expect(page.getByRole('img', { name: /cannot be read/ })).toBeVisible();
  await expect(dialogButton(page, 'Change…')).toBeDisabled();
  await limit.fill('20');

  await page.getByRole('button', { name: 'Add Then row' }).click();
  await page.getByLabel('Then column 2').selectOption('Remaining Duration');
  await page.getByLabel('Then value 2').fill('a day');
  await page.getByRole('button', { name: 'Add Else row' }).click();
  await page.getByLabel('Else value 1').fill(' (short)');
  await limit.press('Enter');
  await expect(report(page)).toContainText('Remaining Duration: a day');
  await expect(report(page).getByRole('row', { name: /Original Duration/ })).toHaveCount(2);
  await expect(report(page)).toContainText('Notice to Proceed (short)');

  // Escape closes the report alone. The rule underneath keeps its values, so it can be altered
  // without being typed again.
  await page.keyboard.press('Escape');
  await expect(limit).toHaveValue('20');
  // Takes out the second Then row, so the change of Remaining Duration is not part of what is
  // committed.
  await page.getByLabel('Delete Then row').last().click();
  await dialogButton(page, 'Change…').click();
  await dialogButton(page, 'Commit Changes').click();
  await expect(p6Status(page)).toContainText(/Global Change applied: \d+ values changed. Press F9 to reschedule./);
  await expect(activityRow(page, 'Notice to Proceed (short)')).toBeVisible();
  await page.keyboard.press('Control+Z');
  await expect(p6Status(page)).toContainText(/Undid: Global Change \(\d+\)/);
  await expect(activityRow(page, 'Notice to Proceed (short)')).toHaveCount(0);
});

test('a project that has been scheduled since the report gets a fresh one', async ({ page }) => {
  // The clock has to be installed before the page loads, or the page's timers would run in real
  // time.
  await page.clock.install();
  await openBuilding(page);
  await fromMenu(page, 'Project', 'Schedule Options…');
  await page.getByLabel('Schedule automatically when a change affects dates').check();
  // A clock can only be paused at a time that lies ahead of it, hence the extra minute. It stands
  // still before Close, so automatic scheduling waits until the report is on screen.
  await page.clock.pauseAt(Date.now() + 60_000);
  await dialogButton(page, 'Close').click();
  await fromMenu(page, 'Tools', 'Global Change…');
  await dialogButton(page, 'Change…').click();
  await expect(report(page)).toBeVisible();
  // Lets the waiting schedule run while the report is open. The next commit then finds other data
  // than was reported, and only the one after it applies.
  await page.clock.runFor(1000);
  await dialogButton(page, 'Commit Changes').click();
  await expect(report(page).getByRole('alert')).toContainText('changed meanwhile');
  await expect(p6Status(page)).toContainText('Scheduled: finish');
  await dialogButton(page, 'Commit Changes').click();
  await expect(p6Status(page)).toContainText('Global Change applied');
});
