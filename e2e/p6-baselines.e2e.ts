/*
 * Stores baselines of the example building, compares the changed plan with them, and follows a
 * finding of the schedule check to its activities. In the first test the baseline Tender is a copy
 * taken before the edit, so it supplies the old date that table, bars and comparison must show.
 * That is why the date is read before the start is changed. The second test begins with collapsed
 * rows and another window open, which the selection has to overcome.
 */
import { expect, type Page, test } from '@playwright/test';
import { activityRow, dialogButton, fromMenu, openBuilding, p6Status } from './p6-screen';
import { failOnPageErrors } from './screen';

test.beforeEach(failOnPageErrors);

const chartRow = (page: Page, code: string) => page.locator(`.p6g-row[data-code="${code}"]`);
const stored = (page: Page) => page.getByRole('grid', { name: 'Stored baselines' }).locator('tbody tr');

test('a copy of the plan is stored, assigned and compared with what becomes of it', async ({ page }) => {
  // A second bar for each activity, drawn from the dates of Baseline 2, beside the usual baseline
  // bar.
  const second = { id: 'b', name: 'Second', show: true, timescale: 'bl2', filter: '', color: '#0b2545', row: 'top' };
  // This order gives the cell numbers used below: 1 is the start and 2 the start in Baseline 2.
  const columns = ['code', 'start', 'bl2Start'].map((id) => ({ id, width: 100 }));
  await page.addInitScript(
    (layout) => {
      localStorage['vantrel.p6.layout.v1'] ??= layout;
    },
    JSON.stringify({ columns, bars: { baseline: true, custom: [second] } }),
  );
  await openBuilding(page);
  await fromMenu(page, 'Project', 'Maintain Baselines…');
  const dialog = page.getByRole('dialog');
  await expect(dialog).toContainText('Project baseline now: Contract baseline (data date');

  // Enter without typing stores a copy under the name the dialog proposes. The spaces around the
  // second name are dropped, as the status line later reads "Tender:".
  await dialog.getByLabel('Name of a new baseline').press('Enter');
  await dialog.getByLabel('Name of a new baseline').fill(' Tender ');
  await page.keyboard.press('Enter');
  await expect(stored(page)).toHaveCount(2);
  await expect(stored(page).getByRole('textbox').first()).toHaveValue('DEMO-RC – Baseline 1');
  await dialog.getByLabel('Baseline 2 (comparison)').selectOption('Tender');
  // The button acts on the baseline stored last, without a row being clicked.
  await dialog.getByRole('button', { name: 'Assign as Project Baseline' }).click();
  await expect(p6Status(page)).toContainText('Project baseline is now Tender: 14 activities matched, 0 without');
  // What the client has agreed to is not lost for it.
  await expect(stored(page).nth(2).getByRole('textbox')).toHaveValue('Contract baseline');
  await expect(stored(page).nth(2)).toContainText('02-Feb-26');
  await dialogButton(page, 'Close').click();

  const cells = activityRow(page, 'ST-300').locator('.p6t-td');
  // Plan and Tender still agree here, so this text serves as the expected baseline date after the
  // edit.
  const planned = await cells.nth(1).innerText();
  await cells.nth(1).dblclick();
  await cells.nth(1).locator('input').fill('2026-06-01');
  await page.keyboard.press('Enter');
  await expect(cells.nth(1)).toContainText('01-Jun-26');
  await expect(cells.nth(2)).toHaveText(planned);
  await expect(chartRow(page, 'ST-300').locator('.p6g-cbar')).toHaveAttribute(
    'title',
    new RegExp(`Second: ${planned}`),
  );
  await expect(chartRow(page, 'ST-300').locator('.p6g-bl')).toHaveAttribute('title', new RegExp(`Baseline ${planned}`));
  // Both baselines of a milestone are milestones.
  const milestones = chartRow(page, 'MS-999').locator('.p6g-bl, .p6g-cbar');
  // `all()` does not wait, so the count has to be settled before the loop.
  await expect(milestones).toHaveCount(2);
  for (const milestone of await milestones.all()) expect((await milestone.boundingBox())!.width).toBe(10);

  await fromMenu(page, 'Tools', 'Claim Digger (compare schedules)…');
  await dialog.getByLabel('or a stored baseline').selectOption('Tender');
  // The texts of the cells follow each other without a gap: field, old date, new date.
  await expect(dialog.getByRole('row', { name: 'ST-300' })).toContainText(`Start${planned}01-Jun-26`);
  await expect(dialog).toContainText('a baseline knows no names, durations or relationships');
  await expect(dialog.getByRole('tab')).toHaveText([/^Changed/, 'Added (0)', 'Deleted (0)']);
  await dialogButton(page, 'Close').click();

  await fromMenu(page, 'Project', 'Maintain Baselines…');
  // Clicking into the name selects the row. The second one is Tender, between the default name and
  // the contract baseline.
  await stored(page).getByRole('textbox').nth(1).click();
  await dialog.getByRole('button', { name: 'Delete' }).click();
  await page.getByRole('button', { name: 'OK', exact: true }).click();
  // Deleting the baseline also clears the place where it was chosen for comparison.
  await expect(dialog.getByLabel('Baseline 2 (comparison)')).toHaveValue('');
});

test('the check of a schedule leads to the activities behind a finding', async ({ page }) => {
  await openBuilding(page);
  // With the rows collapsed and the resources in front, the activities found are out of sight.
  // Selecting them has to bring them back, or the last two checks fail.
  await fromMenu(page, 'View', 'Collapse All');
  await fromMenu(page, 'Enterprise', 'Resources');
  await fromMenu(page, 'Project', 'Check Schedule…');
  const dialog = page.getByRole('dialog');
  await expect(dialog.getByRole('grid', { name: 'Metrics' }).locator('tbody tr')).toHaveCount(14);
  await expect(dialog.getByRole('row', { name: 'Critical Path Test' })).toContainText('✔ Pass');
  await dialog.getByRole('gridcell', { name: 'CPLI', exact: true }).click();
  await expect(dialog).toContainText('No activities to list.');
  await dialog.getByRole('gridcell', { name: 'Missing Logic', exact: true }).click();
  const found = await dialog.getByRole('grid', { name: 'Activities found' }).locator('tbody tr').allInnerTexts();
  expect(found.length).toBeGreaterThan(0);
  await dialog.getByRole('button', { name: `Select these ${found.length} activities` }).click();
  await expect(dialog).toBeHidden();
  await expect(page.locator('.p6t-count')).toContainText(`${found.length} selected`);
  // `innerText` puts a tab between the cells of a row, so the first part is the Activity ID.
  await expect(activityRow(page, found[0].split('\t')[0])).toHaveClass(/selected/);
});
