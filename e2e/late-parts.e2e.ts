/*
 * Blocks parts of the application's own code on the network and checks that the user is told,
 * loses no work and can try again without a reload. The page stays open throughout a test, because
 * a reload would discard both the unsaved edit and any failed load that the browser or the
 * application remembers. Each block is lifted again before the attempt that has to succeed.
 */
import { expect, type Page, test } from '@playwright/test';
import { downloadedFile } from './files';
import { activityRow, fromMenu, openBuilding, p6Status, renameActivity } from './p6-screen';
import { openReports } from './reports-screen';
import { failOnPageErrors, press } from './screen';

test.beforeEach(failOnPageErrors);

const interrupted =
  'The connection was interrupted, or a newer version has been installed; try again, or reload the page.';

/** Does something while some files of the application cannot be had. */
async function without(page: Page, files: RegExp, action: () => Promise<void>): Promise<void> {
  await page.route(files, (route) => route.abort());
  // Listening begins before the action, so an early failure is not missed. The wait also proves
  // that a file was really asked for: if a failed load were simply remembered, no request would go
  // out and this would time out.
  await Promise.all([page.waitForEvent('requestfailed'), action()]);
  await expect(page.getByRole('alert')).toContainText(interrupted);
  await page.unroute(files);
}

test('Reports that could not be loaded are drawn once the server is back, and the work can be saved meanwhile', async ({
  page,
}) => {
  await openBuilding(page);
  // This name exists only in the open page, so finding it later shows that nothing was reloaded or
  // lost.
  await renameActivity(page, 'ST-210', 'Only here');
  const tryAgain = () => press(page, 'Try again');
  const all = /assets/;
  await without(page, all, () => openReports(page));
  await page.keyboard.press('Escape');
  await expect(page.getByRole('alert')).toBeHidden();
  await expect(activityRow(page, 'Only here')).toBeVisible();

  // Saving happens inside the action, while the files are still blocked, so it cannot depend on
  // code that has yet to be fetched.
  await without(page, all, async () => {
    await openReports(page);
    const { content } = await downloadedFile(page, () => press(page, 'Save project file'));
    expect(String(content)).toContain('Only here');
  });
  // Each of these could be remembered as missing: the styles of the page, itself, and what it imports.
  await without(page, /css$/, tryAgain);
  // The styles can be had again in this round, so the attempt gets further than the one before and
  // fails at the script of the page itself.
  await without(page, /dashboards-page.*js$/, tryAgain);
  await without(page, /js$/, tryAgain);
  await tryAgain();
  await expect(page.locator('.reports')).toBeVisible();
  await press(page, 'Back to the schedule');
  await expect(activityRow(page, 'Only here')).toBeVisible();
});

test('an export whose code is out of reach says why, and works later', async ({ page }) => {
  await openBuilding(page);
  const files = '**/activity-workbook*';
  const exportToExcel = () => fromMenu(page, 'File', 'Export to Excel (.xlsx) – current layout');
  // Here the server answers, but with 404. That counts as a finished request and not a failed one,
  // so `without` would wait in vain for its event.
  await page.route(files, (route) => route.fulfill({ status: 404 }));
  await exportToExcel();
  await expect(p6Status(page)).toContainText(`Export failed: ${interrupted}`);
  await page.unroute(files);
  expect((await downloadedFile(page, exportToExcel)).name).toBe('DEMO-RC-activities.xlsx');
});
