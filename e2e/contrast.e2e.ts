/*
 * Checks, with forced colours switched on, that bars and the selected row keep a background other
 * than that of the page, in the activity table and in the Gantt view. Colours are compared as
 * computed strings with those of the body, so no particular palette is expected.
 */
import { expect, type Locator, test } from '@playwright/test';
import { activityRow, openBuilding } from './p6-screen';
import { failOnPageErrors } from './screen';

test.use({ contextOptions: { forcedColors: 'active' } });
test.beforeEach(failOnPageErrors);

const ground = (place: Locator) => place.evaluate((element) => getComputedStyle(element).backgroundColor);
const ink = (place: Locator) => place.evaluate((element) => getComputedStyle(element).color);

test('with a contrast theme of the system, bars and what is selected are told from the ground', async ({ page }) => {
  await openBuilding(page);
  const canvas = await ground(page.locator('body'));
  expect(await ground(page.locator('.p6g-bar').first())).not.toBe(canvas);

  const row = activityRow(page, 'EN-410');
  await row.click();
  const selected = await ground(row);
  expect(selected).not.toBe(canvas);
  expect(await ink(row.getByRole('gridcell').first())).not.toBe(await ink(page.locator('body')));

  // No row is clicked after the shortcut, so the selected row looked for below has to come from
  // the click on EN-410.
  await page.keyboard.press('Control+Alt+3');
  expect(await ground(page.locator('.gantt .bar').first())).not.toBe(canvas);
  expect(await ground(page.locator('.gantt-row.selected'))).not.toBe(canvas);
});
