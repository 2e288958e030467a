import { expect, type Page, test } from '@playwright/test';
import { choose, openBuildingInMsp, ribbonTab, taskRow } from './msp-screen';
import { failOnPageErrors } from './screen';

test.beforeEach(failOnPageErrors);
test.use({ viewport: { width: 1280, height: 720 } });

const information = (page: Page) => page.getByRole('dialog', { name: 'Task Information' });

test('the logic is followed from box to box, and a box cut by the edge takes a double click', async ({ page }) => {
  await openBuildingInMsp(page);
  await taskRow(page, 'Roof Slab').locator('.msp-name').click();
  await choose(page, 'View', 'Network Diagram');
  const diagram = page.getByRole('listbox', { name: 'Network diagram' });
  const selected = diagram.getByRole('option', { selected: true });
  await expect(selected).toBeInViewport({ ratio: 1 });
  await expect(selected).toContainText('Roof SlabStart: Mon 11/05/26ID: 10Finish: Fri 29/05/26Dur: 15 days');
  await page.keyboard.press('ArrowLeft');
  await expect(selected).toContainText('Level 2 Columns');
  await page.keyboard.press('Enter');
  await expect(information(page).getByLabel('Name')).toHaveValue('Level 2 Columns');
  await page.keyboard.press('Escape');

  // A press on the ribbon leaves the keys with the boxes.
  await ribbonTab(page, 'Task').click();
  // Half of the box lies beyond the edge. It must not move away before the second click, but is shown whole after it.
  await page.keyboard.press('Home');
  await expect(selected).toContainText('Notice to Proceed');
  const cut = diagram.getByRole('option', { name: 'Level 1 Slab' });
  await diagram.evaluate((pane) => pane.scrollTo(1250 + 20 + 95 - pane.clientWidth, 0));
  await expect(cut).toBeInViewport();
  await cut.dblclick({ position: { x: 30, y: 40 } });
  await expect(information(page).getByLabel('Name')).toHaveValue('Level 1 Slab');
  await page.keyboard.press('Escape');
  await expect(cut).toBeInViewport({ ratio: 1 });

  // Whoever scrolls on after a click is not taken back to the box.
  await diagram.getByRole('option', { name: 'Level 1 Falsework' }).click();
  await page.mouse.wheel(-1500, 0);
  await page.waitForTimeout(800);
  await expect(diagram.getByRole('option', { name: 'Notice to Proceed' })).toBeInViewport();
});

test('the calendar opens at the status date, and leads to the month of a task', async ({ page }) => {
  await openBuildingInMsp(page);
  await taskRow(page, 'Excavation').locator('.msp-name').click();
  await choose(page, 'View', 'Calendar');
  const calendar = page.getByRole('region', { name: 'CALENDAR' });
  await expect(calendar.getByText('Apr 2026')).toBeVisible();
  // Falsework goes on from one week to the next.
  await expect(calendar.getByRole('button', { name: 'Level 1 Falsework Erect & Strike' })).toHaveCount(4);
  await calendar.getByRole('button', { name: 'Next month' }).click();
  await expect(calendar.getByText('May 2026')).toBeVisible();
  // The selected task is in another month, where nobody sees what the key would delete.
  await page.keyboard.press('Delete');

  await ribbonTab(page, 'Task').click();
  await page.getByRole('button', { name: 'Scroll to Task' }).click();
  await expect(calendar.getByText('Feb 2026')).toBeVisible();
  await expect(calendar.getByRole('button', { name: 'Excavation', pressed: true })).toHaveCount(2);
  const milestone = calendar.getByRole('button', { name: '◆ Notice to Proceed' });
  await expect(milestone).toHaveAttribute('title', 'Notice to Proceed\nMon 02/02/26 – Mon 02/02/26');
  await milestone.dblclick();
  await expect(information(page).getByLabel('Name')).toHaveValue('Notice to Proceed');
});
