/*
 * Takes one project through its financial periods in the browser: they are created in bulk, one is
 * renamed, and they become columns of a spreadsheet. Performance is then stored twice with a week
 * between, corrected by hand, and one stored period is deleted and brought back by undo. All of it
 * is one test in which each step builds on the state left by the one before. The project is
 * reopened before the last checks, so these read what came back with it. The locator helpers
 * search for the open dialog at each use, as dialogs come and go.
 */
import { expect, type Page, test } from '@playwright/test';
import { dialogButton, fromMenu, openBuilding, p6Status, reopenFromFile } from './p6-screen';
import { failOnPageErrors } from './screen';

test.beforeEach(failOnPageErrors);

const dialog = (page: Page) => page.getByRole('dialog');
const rows = (page: Page, table: string) => dialog(page).getByRole('grid', { name: table }).locator('tbody tr');
const figure = (page: Page, name: string) => dialog(page).getByLabel(name, { exact: true });
/**
 * Work that fails leaves the dialog open, since Close is pressed only after it has succeeded.
 */
const inDialog = async (page: Page, menu: string, entry: string, work: () => Promise<void>) => {
  await fromMenu(page, menu, entry);
  await work();
  await dialogButton(page, 'Close').click();
};
const moveDataDateByAWeek = async (page: Page) => {
  await fromMenu(page, 'Tools', 'Update Progress…');
  await dialogButton(page, 'Apply').click();
  await expect(p6Status(page)).toContainText('Scheduled: finish');
};

test('performance is stored by financial period, corrected, and there again after saving and opening', async ({
  page,
}) => {
  await openBuilding(page);
  await fromMenu(page, 'View', 'Show on Bottom: Resource Usage Spreadsheet');
  const step = page.locator('.p6-lower').getByRole('combobox', { name: 'Period' });
  await expect(step.getByRole('option')).toHaveText(['Month', 'Week']);

  await inDialog(page, 'Admin', 'Financial Period Calendar…', async () => {
    await figure(page, 'Start date').fill('2026-02-16');
    await figure(page, 'End date').fill('2026-05-01');
    await dialog(page).getByRole('button', { name: 'Batch Create' }).click();
    await expect(rows(page, 'Financial Periods')).toHaveCount(4);
    await dialogButton(page, 'Add').click();
    await expect(rows(page, 'Financial Periods').nth(4)).toHaveClass(/selected/);
    // The first period is the last one of the list by name.
    await rows(page, 'Financial Periods').first().getByRole('textbox').focus();
    await page.keyboard.press('Control+a');
    await page.keyboard.type('Ramp-up');
  });
  await step.selectOption('Financial Period');
  const heads = page.locator('.p6-lower').getByRole('columnheader');
  await expect(heads).toHaveText(['Resource', 'Total', 'Ramp-up', 'Mar-26', 'Apr-26', 'May-26', 'Jun-26']);
  await expect(page.locator('.p6-lower')).toContainText('Without what lies outside the financial periods');

  const stored = rows(page, 'Stored periods');
  // Both storings fall in April and read alike, hence two equal patterns. A list given to
  // toHaveText also fixes the number of rows, so slice(1) means exactly one stored period.
  const kept = [/^Apr-26.*-Apr-26/, /^Apr-26.*-Apr-26/];
  await inDialog(page, 'Tools', 'Store Period Performance…', async () => {
    await dialogButton(page, 'Store Period').click();
    await expect(stored).toHaveText(kept.slice(1));
    await dialog(page).getByPlaceholder('Find activity').fill('roof slab');
    await expect(rows(page, 'Past period actuals')).toHaveCount(1);
    // Two of the three entries are out of range: the checks after reopening expect 150 to have
    // become 100 and -3 to have become 0, while 1,234.5 stays as typed.
    await figure(page, '% Complete of ST-310').fill('150');
    await figure(page, 'Actual Cost of ST-310').fill('1,234.5');
    await figure(page, 'Actual Units of ST-310').fill('-3');
    // Storing the period anew would take the corrections away.
    await page.keyboard.press('Enter');
  });
  await moveDataDateByAWeek(page);
  await inDialog(page, 'Tools', 'Store Period Performance…', async () => {
    await dialogButton(page, 'Store Period').click();
    await expect(stored).toHaveText(kept);
    await dialogButton(page, 'Delete Period').click();
    const question = page.getByRole('dialog', { name: 'Delete stored period Apr-26?' });
    await question.getByRole('button', { name: 'OK' }).click();
    await expect(stored).toHaveText(kept.slice(1));
  });
  // The undo has to come before the project is reopened, where two stored periods are expected
  // again.
  await fromMenu(page, 'Edit', 'Undo Delete period');

  await reopenFromFile(page);
  await inDialog(page, 'Tools', 'Store Period Performance…', async () => {
    await expect(stored).toHaveText(kept);
    await stored.first().click();
    await expect(figure(page, '% Complete of ST-310')).toHaveValue('100');
    await expect(figure(page, 'Actual Cost of ST-310')).toHaveValue('1,234.5');
    await expect(figure(page, 'Actual Units of ST-310')).toHaveValue('0');
  });
  await inDialog(page, 'Admin', 'Financial Period Calendar…', async () => {
    const names = rows(page, 'Financial Periods').getByRole('textbox');
    // The names stand in text boxes, whose values are not part of the text of a row, so they are
    // read from the elements.
    expect(await names.evaluateAll((fields) => fields.map((field) => (field as HTMLInputElement).value))).toEqual([
      'Ramp-up',
      'Mar-26',
      'Apr-26',
      'May-26',
      'Jun-26',
    ]);
    // The cells of a row are read without a gap: start 01-Apr-26, finish 30-Apr-26, then Yes. Just
    // one row may say Yes.
    await expect(rows(page, 'Financial Periods').filter({ hasText: 'Yes' })).toHaveText(['01-Apr-2630-Apr-26Yes']);
  });
});
