/*
 * Loads the GIS sample project in a real browser and checks the figures that its cost, resource
 * and quantity views show. The first test works in the lower pane of the P6 screen, the other two
 * in the tabs of the 4D layout, so the same SPI is expected from both places. Small locator
 * helpers find a tile, a chart or the chart's read-out by what a user sees. The layout check runs
 * a function inside the page to measure table headers.
 */
import { expect, type Locator, type Page, test } from '@playwright/test';
import { fromFileMenu } from './files';
import { fromMenu, startInP6 } from './p6-screen';
import { failOnPageErrors, row, tab } from './screen';

test.beforeEach(failOnPageErrors);

/**
 * The label matches any part of a tile's text, whatever its case, so it has to be distinctive
 * enough to hit a single tile.
 */
const tile = (page: Page, label: string) => page.locator('.tile').filter({ hasText: label });
const chart = (page: Page, name: string) => page.getByRole('img', { name });
const readOut = (page: Page) => page.locator('.chart-readout');

/** Puts the pointer over the line at the data date, of which the sample's is 19-Oct-26. */
async function pointToDataDate(page: Page, drawing: Locator) {
  // The box is null when the marker is not visible, and the next line would then throw. It is in
  // the viewport coordinates that the mouse uses, and nothing scrolls here, so the chart has to be
  // in view already.
  const line = (await drawing.locator('.chart-marker line').last().boundingBox())!;
  await page.mouse.move(line.x + line.width / 2, line.y + line.height / 2);
}

test('the bottom pane shows earned value and who is at work, until it is left', async ({ page }) => {
  await startInP6(page);
  await fromMenu(page, 'File', /^Sample: .*GIS/);
  const view = page.locator('.p6-lowersel');
  await view.selectOption('Activity Usage Profile');
  // A plain string has to match the whole text. The tile's label and value follow each other
  // without a space, hence SPI0.96.
  await expect(tile(page, 'SPI')).toHaveText('SPI0.96');
  await expect(tile(page, 'CPI')).toHaveText('CPI0.99');
  await pointToDataDate(page, chart(page, 'Cumulative cost (S-curve)'));
  // The pattern accepts 90.00 to 99.99 M for the three amounts, so it pins their order, unit and
  // magnitude but not the exact sums.
  await expect(readOut(page)).toContainText(
    /^19-Oct-26Planned: 9\d\.\d\dMEarned: 9\d\.\d\dMActual: 9\d\.\d\dMForecast/,
  );
  await page.getByRole('button', { name: 'Labour hours' }).click();
  await expect(tile(page, 'Budget (BAC)')).toContainText(/k h$/);

  await view.selectOption('Resource Usage Profile');
  await pointToDataDate(page, chart(page, 'Weekly resource usage (actual to date, then remaining)'));
  await expect(readOut(page)).toContainText(/^Week of 19-Oct-26.*CIV: .* h.*Total: .* h$/);
  // The menu command and the drop-down drive the same state, so the drop-down has to follow the
  // menu.
  await fromMenu(page, 'View', 'Show on Bottom: Activity Details');
  await expect(view).toHaveValue('details');
  await view.selectOption('Resource Usage Profile');
  // Going to the 4D layout and back resets the pane to the activity details, so a profile chosen
  // before does not survive the switch.
  await page.keyboard.press('Control+Alt+3');
  await expect(tab(page, 'Resources')).toBeVisible();
  await page.keyboard.press('Control+Alt+1');
  await expect(view).toHaveValue('details');

  await view.selectOption('Resource Usage Profile');
  const showOrHide = page.getByRole('button', { name: 'Show/hide the bottom pane' });
  // Hiding the pane counts as leaving the profile too, so it reopens with the details.
  await showOrHide.click();
  await expect(view).toBeHidden();
  await showOrHide.click();
  await expect(view).toHaveValue('details');
});

test('the left pane of the 4D layout shows the same', async ({ page }) => {
  await page.goto('/');
  // The helper returns a function that does the choosing, which is why its result is called at
  // once.
  await fromFileMenu(page, /^Sample: .*GIS/)();
  await tab(page, 'Cost & EVM').click();
  await expect(tile(page, 'SPI')).toHaveText('SPI0.96');
  await expect(row(page, '4.2 Electromechanical works')).toContainText('0.63');
  await page.getByRole('button', { name: 'Show curve as table' }).click();
  // Index 1 skips the header row. The first point is the date 01-Sep-25 directly followed by its
  // value 0.0.
  await expect(page.getByRole('grid', { name: 'Curve' }).getByRole('row').nth(1)).toHaveText(/^01-Sep-250\.0/);

  await tab(page, 'Resources').click();
  await page.getByRole('combobox', { name: 'Resources shown' }).selectOption('CRN – Mobile crane 200 t');
  await page.getByRole('button', { name: 'Baseline' }).click();
  await expect(chart(page, 'Weekly Mobile crane 200 t usage (baseline budget)')).toBeVisible();
  await expect(row(page, 'Civil crew')).toContainText('38/h70k h');

  // However narrow the pane is and wherever the table is scrolled to, no figure is cut.
  await page.setViewportSize({ width: 1024, height: 720 });
  // The frame is picked by the grid inside it, as the class alone could match other tables on the
  // page.
  const resources = page.locator('.grid').filter({ has: page.getByRole('grid', { name: 'Resources' }) });
  for (const column of ['Type', 'Actual', 'Actual cost']) {
    // Bringing different columns into view changes which of them meet the edges of the frame, so
    // the check is repeated at several scroll positions.
    await resources.getByRole('columnheader', { name: column, exact: true }).scrollIntoViewIfNeeded();
    // Polling gives the layout time to settle after the scroll. The function is sent to the page
    // as source text, so it must not use anything from this module.
    await expect.poll(() => resources.evaluate(cutColumns)).toEqual([]);
  }
});

/** The columns at the edge of a table's frame, or partly under the names of its rows. */
function cutColumns(frame: Element): string[] {
  // The first header is taken as the column of row names and the rest as figures. The rectangle
  // goes through toJSON because its left and right are getters on the prototype, which a plain
  // spread would not copy.
  const [name, ...columns] = [...frame.querySelectorAll('th')].map((head) => ({
    text: head.textContent,
    ...head.getBoundingClientRect().toJSON(),
  }));
  // A figure can be cut at two places: where the names end, and one pixel inside the right side of
  // the frame.
  const edges = [name.right, frame.getBoundingClientRect().right - 1];
  // A column is cut when it reaches more than 2 pixels past an edge on both sides. With an edge at
  // 100, a column from 97 to 180 is reported, one from 98 to 180 is not. Columns wholly hidden
  // under the names or beyond the frame cross no edge and pass.
  return columns
    .filter(({ left, right }) => edges.some((edge) => left < edge - 2 && right > edge + 2))
    .map(({ text }) => text);
}

test('the quantities of the model tell how much is in place at the playback date', async ({ page }) => {
  await page.goto('/');
  await fromFileMenu(page, /^Sample: .*GIS/)();
  await tab(page, 'Quantities').click();
  await expect(tile(page, 'Total NetVolume')).toContainText('3.1k');
  await expect(tile(page, 'Installed by 19-Oct-26')).toContainText('2.8k');
  // The cells run together in the row's text, so this one string fixes all its figures at once.
  await expect(row(page, 'IfcSlab')).toHaveText('IfcSlab459233857%');
  await expect(chart(page, 'Installed NetVolume, cumulative')).toBeVisible();

  // The key takes the playback date to the end of the schedule, where nothing may remain to be
  // installed.
  await page.keyboard.press('End');
  await expect(tile(page, 'Remaining')).toContainText('0.0');
  // The choice of quantity also renames the total, from Total NetVolume to Total elements.
  await page.getByRole('combobox', { name: 'Quantity' }).selectOption('Element count');
  await page.getByRole('button', { name: 'By task' }).click();
  await expect(tile(page, 'Total elements')).toContainText('202');
  await expect(page.getByRole('grid').getByRole('row')).toHaveCount(23);
});
