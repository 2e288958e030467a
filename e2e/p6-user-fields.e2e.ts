import { expect, test } from '@playwright/test';
import { exampleProject } from '../src/core/schedule/example-project.fixture';
import { activityRow, dialogButton, fromMenu, openProject, startInP6 } from './p6-screen';
import { failOnPageErrors } from './screen';

test.beforeEach(failOnPageErrors);

test('a formula and an indicator become columns, and a field goes with its values', async ({ page }) => {
  await page.addInitScript(() => {
    const columns = ['code', 'user:Crew days', 'user:Light', 'user:Zone'].map((id) => ({ id, width: 90 }));
    localStorage['vantrel.p6.layout.v1'] = JSON.stringify({ columns });
  });
  await startInP6(page);
  await openProject(page, exampleProject({ A1: { userFields: { Zone: 'East' } } }));
  const dialog = page.getByRole('dialog');
  const row = activityRow(page, 'A1');
  const add = async (title: string, type: string) => {
    await page.getByLabel('New field title').fill(title);
    await page.getByLabel('Data type of the new field').selectOption(type);
    await page.getByLabel('New field title').press('Enter');
  };

  await fromMenu(page, 'Enterprise', 'User Defined Fields…');
  await add('Crew days', 'number');
  const formula = page.getByLabel('Formula of Crew days');
  await formula.fill('[Original Duration] * 3 + [Zone]');
  await formula.press('Tab');
  await expect(dialog.getByText('Unknown field [Zone] at position 27')).toBeVisible();
  await formula.fill('[original duration] * 3');
  await formula.press('Enter');
  await expect(row).toContainText('15');
  await add('Light', 'indicator');
  await dialog.getByLabel('Based on field').selectOption('Original Duration');
  await expect(row).toContainText('🟡');
  await dialog.getByLabel('Value 2').fill('5');
  await expect(row).toContainText('🟢');

  await expect(row).toContainText('East');
  await dialog.getByRole('button', { name: 'Delete Zone' }).click();
  await expect(page.getByText('Delete Zone and its values on 1 activity?')).toBeVisible();
  await page.keyboard.press('Enter');
  await expect(row).not.toContainText('East');
  await dialogButton(page, 'Close').click();
  await page.keyboard.press('Control+z');
  await expect(row).toContainText('East');
});
