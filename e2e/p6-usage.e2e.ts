/*
 * Reads the usage spreadsheets below the activity table for the sample building, first by resource
 * and month, then by activity and week. The expected figures are those of the sample project, so a
 * change to its dates or assignments changes them too.
 */
import { expect, type Page, test } from '@playwright/test';
import { activityRow, fromMenu, openBuilding } from './p6-screen';
import { failOnPageErrors } from './screen';

test.beforeEach(failOnPageErrors);

/**
 * Looks in the lower pane alone, because the activity table above has rows with the same codes.
 */
const row = (page: Page, name: string | RegExp) => page.locator('.p6-lower').getByRole('row', { name });

test('the usage of a small project by month and week, in units and cost, for all and for what is selected', async ({
  page,
}) => {
  await openBuilding(page);
  await fromMenu(page, 'View', 'Show on Bottom: Resource Usage Spreadsheet');
  const months = ['Feb-26', 'Mar-26', 'Apr-26', 'May-26', 'Jun-26'];
  await expect(row(page, /^Resource/).getByRole('columnheader')).toHaveText(['Resource', 'Total', ...months]);
  const concrete = row(page, /^C40/).getByRole('cell');
  // The months shown add up to 261, not 262, as the cells are rounded one by one. A month without
  // usage is empty, not 0.
  await expect(concrete).toHaveText(['262', '35', '86', '73', '67', '']);
  await expect(row(page, /^Total/).getByRole('cell')).toHaveText(['9.2k', '787', '1.4k', '3.3k', '2.9k', '720']);
  await expect(page.locator('.p6-lower thead .data-date')).toHaveText('Apr-26');

  await page.getByRole('combobox', { name: 'Figures' }).selectOption('Cost');
  await expect(row(page, /^C40 Concrete C40\/50 \(cost\)/)).toBeVisible();

  await fromMenu(page, 'View', 'Show on Bottom: Activity Usage Spreadsheet');
  await page.getByRole('combobox', { name: 'Period' }).selectOption('Week');
  const rows = page.locator('.p6-lower tbody').getByRole('row');
  await page.getByLabel('Selected activities only').check();
  await expect(row(page, /^EN-400/)).toBeVisible();
  await activityRow(page, 'ST-310').click();
  await activityRow(page, 'ST-300').click({ modifiers: ['Control'] });
  // ST-310 was clicked first, yet the rows are not in the order of the clicks.
  await expect(rows.getByRole('rowheader')).toHaveText(['ST-300 Level 2 Columns', 'ST-310 Roof Slab']);
  await expect(
    row(page, /^Activity/)
      .getByRole('columnheader')
      .nth(2),
  ).toHaveText('27-Apr');
});
