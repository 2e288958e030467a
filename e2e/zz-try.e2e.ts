/*
 * Renames the activity code type Area to Zone while a column, a grouping, a sort and a filter use
 * it, and records what the screens show afterwards. Apart from one check that rows appear, it
 * prints to the console and writes pictures to /tmp for a person to compare. The order matters:
 * Area has to be in use in all these places before the rename, and the undo and redo act on the
 * steps before them.
 */
import { expect, test } from '@playwright/test';
import { activityRows, dialogButton, fromMenu, startInP6 } from './p6-screen';
import { failOnPageErrors } from './screen';

test.beforeEach(failOnPageErrors);
test('try', async ({ page }) => {
  // Limits each action to eight seconds, so a control that cannot be found ends the run soon.
  page.setDefaultTimeout(8000);
  await page.setViewportSize({ width: 1500, height: 900 });
  await startInP6(page);
  await fromMenu(page, 'File', /^Sample: .*GIS/);
  await expect(activityRows(page).first()).toBeVisible();
  // column Area
  await fromMenu(page, 'View', 'Columns…');
  await page.getByRole('searchbox', { name: 'Search', exact: true }).fill('Area');
  await page.getByRole('dialog').getByText('Area', { exact: true }).first().dblclick();
  await dialogButton(page, 'OK').click();
  // Anchored at the start only, so a heading is found whatever text follows its name.
  const head = (name: string) => page.getByRole('columnheader', { name: new RegExp(`^${name}`) });
  await head('Area').click({ button: 'right' });
  await page.getByRole('menuitem', { name: 'Group by Area' }).click();
  await head('Area').click();
  await fromMenu(page, 'View', 'Filters…');
  await dialogButton(page, 'New...').click();
  // No field is named here, so the text lands wherever the new filter's dialog has put the focus.
  await page.keyboard.type('Site');
  await page.getByLabel('Parameter 1').selectOption('Area');
  await page.getByLabel('Operator 1').selectOption('equals');
  await page.getByLabel('Value 1').fill('SITE');
  await dialogButton(page, 'OK').click();
  // The filter has to be ticked in the list as well; the OK before this belongs to the filter's
  // own dialog, the one after it to the list.
  await page.getByRole('checkbox', { name: 'Select Site', exact: true }).check();
  await dialogButton(page, 'OK').click();
  const count = page.locator('.p6t-count');
  // Printed before and after the rename, so that a filter which lost its code type would show as
  // another count.
  console.log('before', await count.textContent());
  await page.screenshot({ path: '/tmp/names-1.png' });
  await fromMenu(page, 'Enterprise', 'Activity Codes…');
  await page.getByRole('option', { name: /^Area/ }).click();
  await page.getByLabel('Code type name').fill('Zone');
  // Leaves the field, so that the new name is committed before the dialog closes.
  await page.keyboard.press('Tab');
  await dialogButton(page, 'Close').click();
  console.log('after', await count.textContent());
  await page.screenshot({ path: '/tmp/names-2.png' });
  await fromMenu(page, 'View', 'Filters…');
  await page.getByRole('dialog').getByText('Site', { exact: true }).dblclick();
  await page.screenshot({ path: '/tmp/names-3.png' });
  await page.keyboard.press('Escape');
  await page.keyboard.press('Escape');
  await fromMenu(page, 'View', 'Group and Sort…');
  await page.screenshot({ path: '/tmp/names-4.png' });
  await page.keyboard.press('Escape');
  await fromMenu(page, 'View', 'Columns…');
  await page.getByRole('searchbox', { name: 'Search', exact: true }).fill('Zone');
  await page.screenshot({ path: '/tmp/names-5.png' });
  await page.keyboard.press('Escape');
  await page.keyboard.press('Escape');
  await page.waitForTimeout(300);
  await head('Zone').click();
  const box = (await head('Zone').boundingBox())!;
  // Takes hold 2 pixels inside the right edge and lets go 60 beyond it, a drag of 62 pixels. The
  // intermediate steps give the page several move events, as a real drag does. `box` was measured
  // before, so the widths printed below can be compared.
  await page.mouse.move(box.x + box.width - 2, box.y + 10);
  await page.mouse.down();
  await page.mouse.move(box.x + box.width + 60, box.y + 10, { steps: 4 });
  await page.mouse.up();
  console.log(
    'width',
    box.width,
    (await head('Zone').boundingBox())!.width,
    await head('Zone').getAttribute('aria-sort'),
  );
  await page.keyboard.press('Control+z');
  // A fixed pause, since the output is only printed and there is no expected state to wait for.
  await page.waitForTimeout(500);
  console.log('undone', await count.textContent(), await page.getByRole('columnheader').allTextContents());
  await page.keyboard.press('Control+y');
  await page.waitForTimeout(500);
  console.log('redone', await count.textContent(), await page.getByRole('columnheader').allTextContents());
  await head('Zone').click({ button: 'right' });
  await page.screenshot({ path: '/tmp/names-6.png' });
  await page.getByRole('menuitem', { name: 'Hide Zone' }).click();
  console.log('hidden', await page.getByRole('columnheader').allTextContents());
});
