/*
 * Tries out changes in copies of a project, called reflections, and checks what they do to the
 * original and to company totals. The first test edits project and copy separately, merges, and
 * expects both edits in the result. The second makes a copy and a copy of that copy, then follows
 * the sums in capacity planning and tracking while a portfolio is chosen and projects are deleted.
 * Both start from the building sample saved as version 1, as copies are made from the stored
 * state.
 */
import { expect, type Page, test } from '@playwright/test';
import { activityRow, dialogButton, fromMenu, openBuilding, p6Status, paneTool, showWindow } from './p6-screen';
import { failOnPageErrors } from './screen';

test.beforeEach(failOnPageErrors);

const question = (page: Page) => page.getByRole('dialog');
const answer = (page: Page, name: string) => question(page).getByRole('button', { name, exact: true }).click();
/**
 * The code must match exactly, because DEMO-RC is also the beginning of DEMO-RC-R and of
 * DEMO-RC-R2.
 */
const treeRow = (page: Page, code: string) =>
  page
    .getByRole('treegrid')
    .getByRole('row')
    .filter({ has: page.getByText(code, { exact: true }) });

/** Types a new original duration into the activity table, and schedules. */
async function plan(page: Page, code: string, days: string): Promise<void> {
  await showWindow(page, 'Activities');
  await activityRow(page, code).getByRole('gridcell').nth(2).dblclick();
  // The cell is open for editing with its old value, which has to be selected whole so that the
  // typing replaces it.
  await page.keyboard.press('ControlOrMeta+a');
  await page.keyboard.type(days);
  await page.keyboard.press('Enter');
  await page.keyboard.press('F9');
  await dialogButton(page, 'Schedule').click();
  await expect(p6Status(page)).toContainText('Scheduled: finish');
}

const duration = (page: Page, code: string) => activityRow(page, code).getByRole('gridcell').nth(2);

test('two planners try a change, and the project gets the work of both', async ({ page }) => {
  await openBuilding(page);
  await page.keyboard.press('ControlOrMeta+s');
  await expect(p6Status(page)).toContainText('(version 1).');
  await plan(page, 'ST-310', '40d');

  // Each call needs unsaved edits in the open project, for only then is there a question to
  // answer. The 40 days planned above provide them, and they stay unsaved until Save is chosen.
  const reflect = async (choice: string) => {
    await showWindow(page, 'Projects');
    await treeRow(page, 'DEMO-RC').locator('td').first().click();
    await paneTool(page, 'Create Reflection').click();
    await answer(page, choice);
  };
  // Cancel must leave no copy behind: the next one still gets the first free name, DEMO-RC-R, and
  // not DEMO-RC-R2.
  await reflect('Cancel');
  await reflect("Don't Save");
  await expect(p6Status(page)).toContainText('Created reflection DEMO-RC-R.');
  await reflect('Save');
  await expect(p6Status(page)).toContainText('Created reflection DEMO-RC-R2.');

  await treeRow(page, 'DEMO-RC-R').dblclick();
  // This copy was made with Don't Save, so it holds the stored 15 days and not the 40 that were
  // only on screen.
  await expect(duration(page, 'ST-310')).toHaveText('15');
  await plan(page, 'EN-400', '20d');
  await showWindow(page, 'Projects');
  await paneTool(page, 'Merge Reflection').click();
  await expect(question(page)).toContainText('Edits that have been made in DEMO-RC since it was copied stay.');
  await answer(page, 'OK');
  await expect(p6Status(page)).toContainText('Merged into DEMO-RC: ');

  await treeRow(page, 'DEMO-RC').dblclick();
  // The work in the reflection is stored nowhere yet.
  await answer(page, 'OK');
  // Version 1 is the first save, 2 comes from choosing Save for the second copy, and 3 from the
  // merge. The 40 days were planned in the project and the 20 in the copy, so neither side has
  // overwritten the other.
  await expect(p6Status(page)).toContainText('Opened DEMO-RC (version 3).');
  await expect(duration(page, 'ST-310')).toHaveText('40');
  await expect(duration(page, 'EN-400')).toHaveText('20');
});

test('a trial needs and spends nothing, but in a portfolio that names it or without its project', async ({ page }) => {
  await openBuilding(page);
  await page.keyboard.press('ControlOrMeta+s');
  await expect(p6Status(page)).toContainText('(version 1).');
  await showWindow(page, 'Projects');
  // The second pass copies the copy, which needs the first pass to have finished. Nothing is
  // unsaved here, so no question comes up in between.
  for (const [source, reflection] of [
    ['DEMO-RC', 'DEMO-RC-R'],
    ['DEMO-RC-R', 'DEMO-RC-R-R'],
  ]) {
    await treeRow(page, source).locator('td').first().click();
    await paneTool(page, 'Create Reflection').click();
    await expect(p6Status(page)).toContainText(`Created reflection ${reflection}.`);
  }

  await fromMenu(page, 'Enterprise', 'Capacity Planning…');
  await expect(page.getByRole('dialog').getByRole('status')).toHaveText('1 project: DEMO-RC');
  await expect(page.getByRole('row', { name: 'CRANE' })).toHaveText(/Demand318584$/);
  await dialogButton(page, 'Close').click();

  await fromMenu(page, 'Enterprise', 'Project Portfolios…');
  await dialogButton(page, 'Add').click();
  await page.keyboard.type('Both');
  await page.getByRole('tab', { name: 'Projects' }).click();
  await page.getByRole('checkbox', { name: 'DEMO-RC in Both' }).check();
  await page.getByRole('checkbox', { name: 'DEMO-RC-R in Both' }).check();
  await dialogButton(page, 'Close').click();

  const tracked = page.locator('.p6-pane').getByRole('row');
  const apart = tracked.filter({ hasText: '(not in totals)' });
  await showWindow(page, 'Tracking');
  // With no portfolio chosen, the sum is that of DEMO-RC alone, and both copies are listed but
  // marked as left out.
  await expect(tracked.filter({ hasText: 'Nemarin Demo' })).toContainText('500,360');
  await expect(apart).toHaveText([/^DEMO-RC-R /, /^DEMO-RC-R-R /]);
  const portfolio = page.getByRole('combobox', { name: 'Portfolio' });
  await portfolio.selectOption('Both');
  // Naming a copy in a portfolio makes it count: 500,360 for the project and the same for
  // DEMO-RC-R give 1,000,720. The copy of the copy is not in the portfolio and is not listed as
  // set apart either.
  await expect(tracked.filter({ hasText: 'Nemarin Demo' })).toContainText('1,000,720');
  await expect(apart).toHaveCount(0);

  // The order matters. Once DEMO-RC-R is gone, its own copy still stays out of the sum, since
  // DEMO-RC is there to be counted. Once DEMO-RC is gone too, the last copy counts in its place,
  // so the sum remains 500,360 with no row set apart.
  for (const [deleted, left] of [
    ['DEMO-RC-R', 1],
    ['DEMO-RC', 0],
  ] as const) {
    await showWindow(page, 'Projects');
    await treeRow(page, deleted).locator('td').first().click();
    await paneTool(page, 'Delete').click();
    await answer(page, 'OK');
    await expect(page.getByRole('treegrid')).toContainText('reflection of deleted project');
    await showWindow(page, 'Tracking');
    await expect(tracked.filter({ hasText: 'Nemarin Demo' })).toContainText('500,360');
    await expect(apart).toHaveCount(left);
  }
});
