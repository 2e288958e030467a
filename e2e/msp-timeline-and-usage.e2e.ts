import { expect, test } from '@playwright/test';
import { openBuildingInMsp, selected, startInMsp, taskRow } from './msp-screen';
import { failOnPageErrors } from './screen';

test.beforeEach(failOnPageErrors);

test('the timeline shows the milestones, and then what is put on it', async ({ page }) => {
  const timeline = (task?: string) => page.locator('.msp-tl').getByRole('button', task ? { name: task } : undefined);
  await startInMsp(page);
  await expect(page.locator('.msp-tl.empty-tl')).toHaveText('Add tasks with dates to the timeline');
  await openBuildingInMsp(page);
  await expect(timeline()).toHaveText(['Notice to Proceed02-Feb-26', 'Structure & Envelope Complete19-Jun-26']);
  await taskRow(page, 'Roof Slab').click();
  await page.getByRole('button', { name: 'Add to Timeline' }).click();
  await expect(timeline()).toHaveText(['Roof Slab']);

  await taskRow(page, 'Excavation').click();
  await page.keyboard.press('Shift+F2');
  await page.getByRole('dialog').getByLabel('Display on Timeline').check();
  await page.keyboard.press('Enter');
  await expect(timeline()).toHaveText(['Excavation', 'Roof Slab']);
  await timeline('Roof Slab').dblclick();
  await expect(page.getByRole('dialog').getByLabel('Name:')).toHaveValue('Roof Slab');
  await page.keyboard.press('Escape');
  await expect(selected(page)).toHaveText('Roof Slab');
});
