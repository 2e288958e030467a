import { expect, type Page, test } from '@playwright/test';
import { activityRow, dialogButton, fromMenu, openBuilding, p6Status } from './p6-screen';
import { failOnPageErrors } from './screen';

test.beforeEach(failOnPageErrors);

const dialog = (page: Page) => page.getByRole('dialog');

test('ticked activities become predecessors, whatever is searched for meanwhile', async ({ page }) => {
  await openBuilding(page);
  await activityRow(page, 'EN-410').click();
  await fromMenu(page, 'Edit', 'Assign Predecessors…');
  await expect(dialog(page)).toHaveAccessibleName('Assign Predecessors – EN-410');
  await expect(dialog(page).getByLabel('Search Activity ID or name')).toBeFocused();
  await page.keyboard.type('scaffolding');
  await dialog(page).getByText('Scaffolding Erect & Strike').click();
  await dialog(page).getByLabel('Search Activity ID or name').fill('mobile crane');
  await dialog(page).getByRole('checkbox', { name: 'LG-100' }).press('Space');
  await dialog(page).getByLabel('Search Activity ID or name').fill('');
  await expect(dialog(page).getByRole('checkbox', { checked: true })).toHaveCount(2);
  await expect(dialog(page).getByText('EN-410', { exact: true })).toHaveCount(0);
  await dialog(page).getByLabel('Lag (days)').press('Control+A');
  await page.keyboard.type('1,500');
  await expect(dialog(page).getByLabel('Lag (days)')).toHaveValue('1500');
  await dialog(page).getByLabel('Lag (days)').fill('1.5');
  await dialogButton(page, 'Assign (2)').click();
  await expect(p6Status(page)).toContainText('Assigned 2 predecessors to EN-410.');
  await page.getByRole('tab', { name: 'Predecessors' }).click();
  const links = page.locator('.details-links tr');
  const crane = links.filter({ hasText: 'LG-100' });
  await expect(crane.getByTitle('Lag (days)')).toHaveValue('1.5');

  await fromMenu(page, 'Edit', 'Assign Predecessors…');
  await dialog(page).getByRole('checkbox', { name: 'LG-100' }).check();
  await dialogButton(page, 'Assign (1)').click();
  await expect(p6Status(page)).toContainText('Assigned 0 predecessors to EN-410.');
  await fromMenu(page, 'Edit', /^Undo/);
  await expect(crane).toHaveCount(0);
});

test('a resource is put to work on all selected activities that lack it', async ({ page }) => {
  await openBuilding(page);
  await activityRow(page, 'SW-100').click();
  await activityRow(page, 'SW-120').click({ modifiers: ['Shift'] });
  await fromMenu(page, 'Edit', 'Assign Resources…');
  await expect(dialog(page)).toHaveAccessibleName('Assign Resources – 3 activities');
  await expect(dialog(page).getByRole('row').nth(1)).toBeFocused();
  await expect(dialogButton(page, 'Assign')).toBeDisabled();
  await page.keyboard.press('Space');
  await expect(dialogButton(page, 'Assign')).toBeEnabled();
  const last = dialog(page).getByRole('row').last();
  const code = await last.getByRole('gridcell').first().innerText();
  await last.click();
  await dialogButton(page, 'Assign').click();
  await expect(p6Status(page)).toContainText(`Assigned ${code} to`);
  await fromMenu(page, 'Edit', 'Assign Resources…');
  await last.click();
  await dialogButton(page, 'Assign').click();
  await expect(p6Status(page)).toContainText(`Assigned ${code} to 0 activities.`);
});
