/*
 * Takes the wizards for a new activity and a new resource through their pages, and renumbers
 * selected activities in a dialog. The wizards are switched on in the preferences first; after
 * that the usual Insert key or Add button opens them. Each test ends by pressing Control+z once
 * and checking the table, which proves that everything entered was stored as a single step.
 */
import { expect, type Page, test } from '@playwright/test';
import { bridge, chooseFile } from './files';
import {
  activityRow,
  activityRows,
  dialogButton,
  fromMenu,
  openBuilding,
  p6Status,
  showWindow,
  startInP6,
} from './p6-screen';
import { failOnPageErrors } from './screen';

test.beforeEach(failOnPageErrors);

/**
 * Finish is the name of a page as well as of the closing button, so this looks in the list of
 * pages alone and dialogButton finds the other.
 */
const step = (page: Page, name: string) => page.locator('.wizard-steps').getByRole('button', { name });

async function useWizard(page: Page, name: string): Promise<void> {
  await fromMenu(page, 'Edit', 'User Preferences…');
  await page.getByRole('tab', { name: 'Assistance' }).click();
  await page.getByLabel(name).check();
  await dialogButton(page, 'Close').click();
}

test('the wizard adds an activity with its links and resources as one step', async ({ page }) => {
  await openBuilding(page);
  await useWizard(page, 'Use New Activity Wizard');
  const before = await activityRows(page).count();
  // The selected activity is more than a place to insert at: the wizard proposes it as a
  // predecessor, which the row for ST-310 confirms later.
  await activityRow(page, 'ST-310').click();
  await page.keyboard.press('Insert');

  const wizard = page.getByRole('dialog', { name: 'New Activity' });
  const id = wizard.getByLabel('Activity ID', { exact: true });
  await expect(id).toBeFocused();
  // A code in use blocks Finish right on the first page, before the other pages are filled in.
  await id.fill('ST-310');
  await expect(wizard.getByRole('alert')).toHaveText('ST-310 is already used.');
  await expect(dialogButton(page, 'Finish')).toBeDisabled();
  await id.fill('ST-315');
  // The tags must come out as plain text. The summary on the last page is checked for them
  // literally.
  await wizard.getByLabel('Activity Name', { exact: true }).fill('Roof <b>screed</b>');
  await page.keyboard.press('Enter');
  await expect(wizard.getByRole('heading', { name: 'WBS' })).toBeVisible();

  await step(page, 'Duration and Calendar').click();
  await wizard.getByLabel('Original Duration (days)').fill('3');
  await step(page, 'Predecessors').click();
  await expect(wizard.getByRole('row', { name: 'ST-310 Roof' })).toBeVisible();
  const search = wizard.getByRole('searchbox');
  // The search goes by name, while the button that adds the match bears its code. The focus stays
  // in the search so that another one can follow.
  await search.fill('ground floor slab');
  await wizard.getByRole('button', { name: '+ SW-120' }).click();
  await expect(search).toBeFocused();
  await wizard.getByLabel('Lag (d) of SW-120').fill('-1');
  await step(page, 'Resources').click();
  await wizard.getByLabel('Assign a resource…').selectOption({ index: 1 });
  // The units are filled in from the duration: 24 for 3 days, or 8 a day. The duration therefore
  // has to be entered before the resource is assigned.
  await expect(wizard.getByLabel(/^Budgeted Units/)).toHaveValue('24');
  await step(page, 'Finish').click();
  // The two predecessors are the proposed ST-310 and the added SW-120.
  await expect(wizard).toContainText(
    /Ready to add ST-315 Roof <b>screed<\/b> under .*: Task Dependent, 3 d on .*, 2 predecessors, 0 successors, 1 resource\./,
  );
  await dialogButton(page, 'Finish').click();

  await expect(p6Status(page)).toContainText(
    'Added ST-315 with 2 relationships and 1 resource. Press F9 to schedule it.',
  );
  await expect(activityRow(page, 'ST-315')).toHaveAttribute('aria-selected', 'true');
  await page.keyboard.press('Control+z');
  await expect(activityRows(page)).toHaveCount(before);
});

test('the wizard adds a resource with its prices, roles and codes', async ({ page }) => {
  await startInP6(page);
  await chooseFile(page, bridge, () => fromMenu(page, 'File', 'Import…'));
  await expect(activityRows(page)).toHaveCount(3);
  await useWizard(page, 'Use New Resource Wizard');
  await showWindow(page, 'Resources');
  await page.locator('.p6-panetools').getByRole('button', { name: 'Add' }).click();

  const wizard = page.getByRole('dialog', { name: 'New Resource' });
  const next = dialogButton(page, 'Next >');
  await expect(wizard.getByLabel('Resource ID', { exact: true })).toHaveValue('R4');
  await next.click();
  // Choosing Material first shows that it brings a unit of its own. After the change to Nonlabor
  // the summary must give the price per hour again.
  await wizard.getByLabel('Material').check();
  await expect(wizard.getByLabel('Unit of Measure')).toHaveValue('unit');
  await wizard.getByLabel('Nonlabor').check();
  await next.click();
  await wizard.getByLabel('Max Units / Time').fill('2.5');
  await wizard.getByLabel(/^Price \/ Unit of/).fill('80');
  await step(page, 'Roles').click();
  await wizard.getByLabel('FOR Foreman').check();
  await next.click();
  await wizard.getByLabel('Employer').selectOption('SUB – Hired');
  await next.click();
  await expect(wizard).toContainText('Ready to add R4 New Resource: Nonlabor, 80/h, max 2.5/h.');
  await page.keyboard.press('Enter');

  await expect(p6Status(page)).toContainText('Added resource R4.');
  // The name is the value of a field and not text of the row, so the row is found by the label of
  // that field.
  const row = page.getByRole('row').filter({ has: page.getByLabel('Name of R4') });
  await expect(row).toContainText('FOR');
  await expect(row).toHaveClass('selected');
  await expect(row.getByLabel('Employer of R4')).toHaveValue('SUB');
  await page.keyboard.press('Control+z');
  await expect(row).toHaveCount(0);
});

test('the selected activities are renumbered in the order of the table', async ({ page }) => {
  await openBuilding(page);
  await activityRow(page, 'ST-310').click();
  await page.keyboard.press('Shift+ArrowDown');
  await fromMenu(page, 'Edit', 'Renumber Activity IDs…');
  // Prefix and number are taken from the first selected code, ST-310.
  await expect(page.getByLabel('Prefix')).toHaveValue('ST-');
  await expect(page.getByLabel('Start with')).toHaveValue('310');
  await page.getByLabel('Start with').fill('300');
  // ST-300 belongs to an activity outside the selection, so the numbering skips it and goes on in
  // tens. ST-310 is free to use, as its holder is itself being renumbered.
  await expect(page.getByRole('dialog')).toContainText('Preview: ST-310, ST-320…');
  await page.getByLabel('Prefix').fill('R');
  await page.getByLabel('Start with').fill('5');
  await page.getByLabel('Digits (0 = no padding)').fill('4');
  // With four digits 5 becomes 0005, and the next number, ten higher, 0015.
  await expect(page.getByRole('dialog')).toContainText('Preview: R0005, R0015…');
  await dialogButton(page, 'OK').click();
  await expect(p6Status(page)).toContainText('Renumbered 2 activities.');
  // The upper row of the selection gets the first number.
  await expect(activityRow(page, 'R0005')).toContainText('Roof');
  await page.keyboard.press('Control+z');
  await expect(activityRow(page, 'ST-310')).toBeVisible();
  await expect(activityRow(page, 'R0015')).toHaveCount(0);
});
