/*
 * Works the activity network by real mouse positions and arrow keys: selecting, linking, panning
 * and tracing. Target points are measured from the selected box, so a test has to have the right
 * box selected before it clicks or drags. The second test covers the Trace Logic pane and the
 * template for its boxes, which has to outlast a reload.
 */
import { expect, type Locator, type Page, test } from '@playwright/test';
import { activityRow, fromMenu, openBuilding, p6Status } from './p6-screen';
import { failOnPageErrors } from './screen';

test.beforeEach(failOnPageErrors);
// The size is fixed because the tests work with pixel positions, and the boxes they aim at have to
// lie within the window.
test.use({ viewport: { width: 1440, height: 900 } });

const networkIn = (pane: Locator) => pane.getByRole('listbox', { name: 'Activity network' });
const upper = (page: Page) => networkIn(page.locator('.p6-upper'));
const selected = (page: Page) => upper(page).getByRole('option', { selected: true });

/** The middle of the box that lies some columns and rows from the selected one, at a zoom of 1. */
async function boxBeside(page: Page, right: number, down: number): Promise<[x: number, y: number]> {
  const { x, y, width, height } = (await selected(page).boundingBox())!;
  // Neighbouring boxes lie 200 pixels apart across and 76 down. One column right and one row up,
  // as (1, -1), is 200 pixels right and 76 up.
  return [x + width / 2 + 200 * right, y + height / 2 + 76 * down];
}

async function dragFromSelected(page: Page, right: number, down: number): Promise<void> {
  await page.mouse.move(...(await boxBeside(page, 0, 0)));
  await page.mouse.down();
  // Moves in four steps, so that the page sees the pointer travel with the button down.
  await page.mouse.move(...(await boxBeside(page, right, down)), { steps: 4 });
  await page.mouse.up();
}

test('boxes are chosen by click and keys, and linked by a drag that Undo takes back', async ({ page }) => {
  await openBuilding(page);
  await activityRow(page, 'TW-010').click();
  await fromMenu(page, 'View', 'Show on Top: Activity Network');
  await expect(selected(page)).toContainText('TW-010');
  const middle = await boxBeside(page, 0, 0);
  const area = (await upper(page).boundingBox())!;
  // The box selected in the table opens in the middle of the network, to within half a pixel.
  expect(middle[0]).toBeCloseTo(area.x + area.width / 2, 0);

  await dragFromSelected(page, 0, -2);
  await expect(p6Status(page)).toContainText('Linked TW-010 → LG-100 (FS). Press F9 to reschedule.');
  // Takes the link back first. The click that follows hits LG-100 at the same offset from TW-010.
  await page.keyboard.press('Control+Z');
  await page.mouse.click(...(await boxBeside(page, 0, -2)));
  await expect(selected(page)).toContainText('LG-100');

  await page.keyboard.press('ArrowDown');
  await expect(selected(page)).toContainText('ST-200');
  // ST-210 lies one column right and one row up of ST-200. They are linked already, so the drag
  // adds nothing and says so.
  await dragFromSelected(page, 1, -1);
  await expect(p6Status(page)).toContainText('ST-200 already drives ST-210.');

  // What moves no box leaves the view where it was left.
  const [x, y] = await boxBeside(page, 0, 2);
  // Two rows below the selected box there is no box, so a drag from here moves the view and links
  // nothing.
  await page.mouse.move(x, y);
  await page.mouse.down();
  await page.mouse.move(x + 90, y - 30, { steps: 4 });
  await page.mouse.up();
  const before = await boxBeside(page, 0, 0);
  await page.locator('.p6-lowerbody').getByLabel('Name').fill('Columns');
  await expect(selected(page)).toHaveText('ST-200 Columns');
  expect(await boxBeside(page, 0, 0)).toEqual(before);
  // The box lies 90 pixels right of the middle, as far as the drag went. This shows that the view
  // did move and was not centred again by the new name.
  expect(before[0]).toBeCloseTo(area.x + area.width / 2 + 90, 0);

  await page.getByLabel('Find activity ID or name').fill('slab');
  await expect(page.getByText('3 activities · drag to pan')).toBeVisible();
});

test('logic is traced over as many levels as are asked for, in boxes of the own template', async ({ page }) => {
  await openBuilding(page);
  await activityRow(page, 'ST-210').click();
  await fromMenu(page, 'View', 'Show on Bottom: Trace Logic');
  const pane = page.locator('.p6-lower');
  const levels = pane.getByRole('combobox', { name: 'Levels each side' });
  await levels.selectOption('1');
  await expect(pane.getByText('4 activities · drag to pan')).toBeVisible();
  await levels.selectOption('8');
  await expect(pane.getByText('11 activities · drag to pan')).toBeVisible();

  const box = networkIn(pane).getByRole('option', { selected: true });
  const { width } = (await box.boundingBox())!;
  await pane.getByRole('button', { name: 'Box…' }).click();
  await page.getByRole('combobox', { name: 'Line 2' }).selectOption('(blank)');
  await page.getByRole('slider', { name: 'Box width' }).fill('200');
  await page.keyboard.press('Escape');
  // Only a width of 150 before fits both this and the 200 set above.
  expect((await box.boundingBox())!.width).toBe(width + 50);
  await page.reload();
  // Read after the reload, so the template was stored without a further step. The blanked second
  // line is kept as an empty entry, which holds the places of the lines after it.
  expect(await page.evaluate(() => JSON.parse(localStorage['vantrel.netbox.v1']))).toEqual({
    fields: ['code', '', 'start', 'finish'],
    width: 200,
  });
});
