/*
 * Two walks through the MSP screen with the example building. The first follows the timeline from
 * its empty text through the milestones to tasks put there by the ribbon and by a dialog. The
 * second keeps one task selected from one usage view to the next, then presses editing keys in
 * views that list resources. Steps build on each other within a test, as each starts from the
 * selection the last one left.
 */
import { expect, test } from '@playwright/test';
import { openBuildingInMsp, ribbonTab, selected, startInMsp, taskRow, undo } from './msp-screen';
import { failOnPageErrors } from './screen';

test.beforeEach(failOnPageErrors);

test('the timeline shows the milestones, and then what is put on it', async ({ page }) => {
  const timeline = (task?: string) => page.locator('.msp-tl').getByRole('button', task ? { name: task } : undefined);
  await startInMsp(page);
  await expect(page.locator('.msp-tl.empty-tl')).toHaveText('Add tasks with dates to the timeline');
  await openBuildingInMsp(page);
  // Nobody has put a task on the timeline yet, so the milestones stand in. They give way at the
  // first task added, which is why the next check finds Roof Slab alone.
  await expect(timeline()).toHaveText(['Notice to Proceed02-Feb-26', 'Structure & Envelope Complete19-Jun-26']);
  await taskRow(page, 'Roof Slab').click();
  await page.getByRole('button', { name: 'Add to Timeline' }).click();
  await expect(timeline()).toHaveText(['Roof Slab']);

  await taskRow(page, 'Excavation').click();
  await page.keyboard.press('Shift+F2');
  await page.getByRole('dialog').getByLabel('Display on Timeline').check();
  await page.keyboard.press('Enter');
  // Excavation was added second but comes first, so the order is not that of adding.
  await expect(timeline()).toHaveText(['Excavation', 'Roof Slab']);
  await timeline('Roof Slab').dblclick();
  await expect(page.getByRole('dialog').getByLabel('Name:')).toHaveValue('Roof Slab');
  await page.keyboard.press('Escape');
  await expect(selected(page)).toHaveText('Roof Slab');
});

test('the usage views tell who has how much to do when', async ({ page }) => {
  await openBuildingInMsp(page);
  const task = 'External Walls Ground Floor';
  await taskRow(page, task).click();
  await ribbonTab(page, 'View').click();
  const view = (name: string) => page.locator('.msp-ribbon').getByRole('button', { name, exact: true }).click();
  const row = (name: string) => page.locator('.usage-row').filter({ has: page.getByRole('rowheader', { name }) });

  await view('Task Usage');
  // The last three cells make up the total: 3 × 240 = 720 hours.
  await expect(row(task)).toHaveText(/720 hrs.*240h240h240h$/);
  await expect(row(task)).toHaveAttribute('aria-selected', 'true');
  await expect(row('Envelope').first()).toContainText('1440 hrs');
  // The keys pass the assignments, and the sheet goes on from there.
  await page.keyboard.press('ArrowDown');
  await expect(row('External Walls Level 1')).toHaveAttribute('aria-selected', 'true');

  await page.getByRole('button', { name: 'Zoom in' }).click();
  await page.getByRole('button', { name: 'Selected Tasks' }).click();
  await expect(page.getByRole('columnheader', { name: "Jun '26 M 1", exact: true })).toBeInViewport();
  await expect(row('External Walls Level 1').locator('td', { hasText: '48h' }).first()).toBeInViewport();

  await view('Resource Usage');
  await expect(row('Blockwork Masons').locator('.over').first()).toHaveText('48h');
  await expect(row('External Walls Level 1')).toContainText('48h');
  // The same 48 hours are marked as too many on the row of the resource, but not on the row of its
  // task.
  await expect(row('External Walls Level 1').locator('.over')).toHaveCount(0);
  // The keys mean no task where resources are listed, wherever the focus is.
  await row('External Walls Level 1').click();
  for (const key of ['Delete', 'Control+X', 'Insert']) await page.keyboard.press(key);
  await view('Team Planner');
  for (const key of ['Delete', 'Control+X']) await page.keyboard.press(key);
  // Everything before this only selected, zoomed or changed views, so an undo step could only come
  // from one of the keys.
  await expect(undo(page)).toBeDisabled();
});
