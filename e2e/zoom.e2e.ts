/*
 * Opens the sample building in a small window and checks that the bars stay inside the view and
 * that the controls can be reached. Bars are measured, while controls are tried with the pointer.
 */
import { expect, test } from '@playwright/test';
import { failOnPageErrors, row } from './screen';

// What a window of 1440 × 900 has left when its user enlarges the page to twice its size.
test.use({ viewport: { width: 720, height: 450 } });
test.beforeEach(failOnPageErrors);

test('enlarged to twice its size, the 4D layout covers none of its controls', async ({ page }) => {
  await page.goto('/');
  await page.getByRole('button', { name: 'or a small RC building' }).click();
  await expect(row(page, 'ST-310')).toBeAttached();
  const view = (await page.locator('.view').boundingBox())!;
  for (const bar of await page.locator('.view-bar').all()) {
    const { x, width } = (await bar.boundingBox())!;
    expect(x).toBeGreaterThanOrEqual(view.x);
    expect(x + width).toBeLessThanOrEqual(view.x + view.width);
  }
  // A trial click waits until the control could take the pointer, but does not press it, so the
  // layout stays the same for the next one. Disabled controls are left out in both their forms, as
  // they would never become ready.
  const controls = page.locator(':is(.toolbar, .tabs, .timeline) :is(button, select):enabled:visible');
  for (const control of await controls.and(page.locator(':not([aria-disabled="true"])')).all())
    await control.click({ trial: true });

  await page.getByRole('tab', { name: 'Display' }).click();
  await page.getByLabel('Task status vs baseline').click();
  await page.locator('.left-tabs').getByRole('button', { name: 'Gantt' }).click();
  await row(page, 'ST-310').click();
  await expect(page.getByLabel('Task status vs baseline')).toBeHidden();
});
