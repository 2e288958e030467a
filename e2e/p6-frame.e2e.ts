/*
 * Checks the frame around the activity table: toolbar, rails, menus, bottom pane, windows and the
 * change between the P6 and 4D layouts. Several tests make an edit in one place and look for it,
 * or undo it, in another, since the layouts and windows share one project and one history. Others
 * measure boxes on the screen to make sure that notices, menus and panes leave room for each
 * other. Settings from earlier visits are imitated by filling the local storage before the page
 * loads.
 */
import { expect, type Page, test } from '@playwright/test';
import { downloadedFile } from './files';
import { activityRows, fromMenu, openBuilding, p6Status, showWindow, startInP6 } from './p6-screen';
import { failOnPageErrors } from './screen';

test.beforeEach(failOnPageErrors);

const tool = (page: Page, name: string | RegExp) => page.locator('.p6-toolbar').getByRole('button', { name });
/**
 * The exact name is asked for here, while a toolbar button is also found by a part of its name.
 */
const rail = (page: Page, name: string) => page.locator('.p6-rail-right').getByRole('button', { name, exact: true });
const details = (page: Page) => page.locator('.p6-lowerbody');
/**
 * Matches the table only while it, or something in it, has the focus.
 */
const focusInTable = (page: Page) => page.locator('.p6t:focus-within');

test('without a project only the ways to one are open', async ({ page }) => {
  await startInP6(page);
  await expect(page.locator('.cl-title')).toHaveText('Activities');
  await expect(page.locator('.dd-edit button')).toBeDisabled();
  // These stand for the many actions that need a project. Importing must remain possible, as it is
  // a way to get one.
  for (const button of [rail(page, 'Add'), tool(page, 'Columns'), tool(page, 'Schedule (F9)')]) {
    await expect(button).toBeDisabled();
  }
  await expect(tool(page, 'Import XER / XML')).toBeEnabled();
  await fromMenu(page, 'File', /^Sample: .*GIS/);
  await expect(page.locator('.cl-title')).toContainText('Activities : GIS-220 – ');
  await expect(rail(page, 'Add')).toBeEnabled();
});

test('the other layout shows the same project, selection, history and filter', async ({ page }) => {
  await openBuilding(page);
  await activityRows(page).nth(1).click();
  // The name is filled in without leaving the field, so the change of layout must not lose it.
  await details(page).getByLabel('Name').fill('Piling');
  await page.getByLabel('Filter:').selectOption('Milestones');
  await page.keyboard.press('Control+Alt+3');
  await expect(page.getByRole('radio', { name: '4D' })).toBeChecked();
  await expect(page.locator('html')).toHaveAttribute('data-theme', 'dark');
  // The attribute belongs to the P6 look alone and has to go away with it.
  await expect(page.locator('html')).not.toHaveAttribute('data-p6look');
  // The filter is chosen there, but whoever misses activities here can end it.
  await page.getByRole('button', { name: 'Milestones' }).click();
  await expect(page.getByRole('row', { selected: true })).toContainText('Piling');

  await page.getByRole('radio', { name: 'P6' }).click();
  await expect(page.locator('html')).toHaveAttribute('data-p6look', 'classic');
  await fromMenu(page, 'Edit', /^Undo Edit name of /);
  // The filter was ended in the other layout, so the second row is the same activity as before.
  await expect(activityRows(page).nth(1)).not.toContainText('Piling');
});

test('what was stored for screens that are not there falls back', async ({ page }) => {
  // The script runs before those of the page, so the page finds these values when it starts.
  // "constructor" is chosen because plain objects inherit a property of that name: a simple lookup
  // by key would find something and take it for a window.
  await page.addInitScript(() => {
    localStorage['vantrel.config.v1'] = JSON.stringify({ configured: true, mode: 'unheard-of' });
    localStorage['vantrel.p6.prefs.v1'] = JSON.stringify({ startupWindow: 'constructor' });
    localStorage['vantrel.p6.layout.v1'] = JSON.stringify({ lower: 'unheard-of', lowerTab: 'unheard-of' });
  });
  await page.goto('/');
  // An unknown mode leads to the 4D layout. The P6 layout then has to be asked for with the keys,
  // and its window, pane and tab must be the usual ones.
  await expect(page.getByRole('radio', { name: '4D' })).toBeChecked();
  await page.keyboard.press('Control+Alt+1');
  await page.getByRole('button', { name: 'or a small RC building' }).click();
  await expect(page.locator('.p6-wintab')).toHaveText(['Activities']);
  await expect(page.locator('.p6-lowersel')).toHaveValue('details');
  await expect(page.locator('.p6-tabs .active')).toHaveText('General');
});

test('a moved data date can be undone, and the banner moves nothing', async ({ page }) => {
  await openBuilding(page);
  const before = await activityRows(page).first().boundingBox();
  const dataDate = page.locator('.dd-native');
  // While a year is typed, a date field passes through values such as the year 202. Such a date
  // must not be taken over as the data date.
  await dataDate.fill('0202-06-15');
  await expect(page.locator('.banner')).toBeHidden();
  await dataDate.fill('2026-06-15');
  // Enter completes the entry, and only then is the message expected.
  await dataDate.press('Enter');
  await expect(p6Status(page)).toContainText('Data Date set to 15-Jun-26. Press F9 to reschedule.');
  await expect(page.locator('.banner')).toBeVisible();
  // The first row must not have moved by a single pixel when the banner appeared.
  expect(await activityRows(page).first().boundingBox()).toEqual(before);
  await tool(page, /^Undo/).click();
  await expect(dataDate).toHaveValue('20-Apr-26');
  await expect(page.locator('.banner')).toBeHidden();
});

test('the bars are one stop for Tab each, and leave the keys with the table', async ({ page }) => {
  await openBuilding(page);
  await tool(page, 'Open project (Ctrl+O)').focus();
  // The arrow goes round from the first button to the last. Shift+Tab then leaves the toolbar in
  // one step instead of passing through its buttons.
  await page.keyboard.press('ArrowLeft');
  await expect(tool(page, 'Help')).toBeFocused();
  await page.keyboard.press('Shift+Tab');
  await expect(page.getByRole('menuitem', { name: 'File' })).toBeFocused();
  await page.keyboard.press('ArrowDown');
  // Typing looks for an entry by its name. The space in the text has to count as part of the name
  // and must not activate the entry that is highlighted.
  await page.keyboard.type('save project');
  await expect(page.getByRole('menuitem', { name: 'Save Project File' })).toBeFocused();
  await page.keyboard.press('Escape');

  await rail(page, 'Select All').click();
  await expect(focusInTable(page)).toBeVisible();
  await page.keyboard.press('Control+f');
  await page.keyboard.type('slab');
  await page.keyboard.press('Enter');
  await expect(focusInTable(page)).toBeVisible();
  // No row may be without the word. This would also hold for an empty table, so the next check
  // asks for at least one row.
  await expect(activityRows(page).filter({ hasNotText: /slab/i })).toHaveCount(0);
  await expect(activityRows(page).first()).toBeVisible();
});

test('the filter list shows a custom filter while it is the only one', async ({ page }) => {
  await page.addInitScript(() => {
    // The stored filter has the id "mine", which the list offers as "custom:mine" to keep it apart
    // from its own entries such as "critical".
    const rules = [{ field: 'name', op: 'contains', value: 'slab' }];
    localStorage['vantrel.p6.filters.v1'] = JSON.stringify([{ id: 'mine', name: 'Slabs', match: 'all', rules }]);
  });
  await openBuilding(page);
  const filter = page.locator('.p6-layoutbar select');
  await filter.selectOption('critical');
  await filter.selectOption({ label: 'Slabs' });
  await expect(filter).toHaveValue('custom:mine');
  // The custom filter has replaced the critical one; together they would make two.
  await expect(page.getByTitle('Layout filters in use')).toHaveText('1 filter');
  await expect(activityRows(page).filter({ hasNotText: /slab/i })).toHaveCount(0);
  await filter.selectOption('all');
  await expect(page.getByTitle('Layout filters in use')).toBeHidden();
});

test('the bottom pane is sized within its limits, hidden and brought back', async ({ page }) => {
  await openBuilding(page);
  const pane = page.locator('.p6-lower');
  const { height } = page.viewportSize()!;
  // The pointer goes to the very top and the very bottom, beyond what is allowed. The pane stops
  // at 220 px less than the window and at 90 px.
  for (const [y, expected] of [
    [0, height - 220],
    [height - 1, 90],
  ]) {
    await page.locator('.p6-lowergrip').hover();
    await page.mouse.down();
    await page.mouse.move(600, y, { steps: 3 });
    await page.mouse.up();
    await expect(pane).toHaveCSS('height', `${expected}px`);
  }
  await page.locator('.p6-lowergrip').dragTo(page.locator('.cl-title'));
  // The pane has its greatest height when the window shrinks by 100 px. The key must then start
  // from the new limit and not from the old height: in a window once 720 px high that is 620 - 220
  // = 400, less a step of 16, so 384.
  await page.setViewportSize({ width: 1280, height: height - 100 });
  await page.locator('.p6-lowergrip').press('ArrowDown');
  await expect(pane).toHaveAttribute('style', `height: ${height - 100 - 220 - 16}px;`);
  await page.locator('.p6-lowersel').selectOption('none');
  await expect(pane).toBeHidden();
  await expect(tool(page, 'Show/hide the bottom pane')).toHaveAttribute('aria-pressed', 'false');
  // The button brings back the view that was shown before the pane was hidden, here the details,
  // still without a selected activity.
  await tool(page, 'Show/hide the bottom pane').click();
  await expect(details(page)).toHaveText('Select an activity.');
});

test('the details refuse a used Activity ID and take a lead as it is typed', async ({ page }) => {
  await openBuilding(page);
  const id = details(page).getByLabel('Activity ID');
  await activityRows(page).nth(0).click();
  const used = await id.inputValue();
  await activityRows(page).nth(1).click();
  const own = await id.inputValue();
  await id.selectText();
  await id.pressSequentially(used);
  await id.press('Tab');
  // The refused ID stays in the field, marked as invalid, so that it can be corrected. The heading
  // proves that the activity still has its own.
  await expect(id).toHaveValue(used);
  await expect(id).toHaveAttribute('aria-invalid', 'true');
  await expect(page.locator('.p6-lowerhead')).toContainText(`Activity ${own}`);

  await page.getByRole('tab', { name: 'Predecessors' }).click();
  const lag = details(page).getByLabel('Lag (days)').first();
  await lag.selectText();
  // A lead is a negative lag. Typed key by key it passes through "-" and "-1.", which are not
  // finished numbers and must not be reset on the way. The other tab then shows the same value.
  await lag.pressSequentially('-1.5');
  await page.getByRole('tab', { name: 'Relationships' }).click();
  await expect(lag).toHaveValue('-1.5');
});

test('the published page holds all rows of the layout, in view or not', async ({ page }) => {
  // The window is low on purpose, so that the count of rows below does not depend on what fits on
  // the screen.
  await page.setViewportSize({ width: 1280, height: 560 });
  await openBuilding(page);
  await activityRows(page).first().click();
  // The name contains markup characters. It is found again as literal text in the published page
  // only if they were escaped.
  const name = 'Set out <b>A</b> & B';
  await details(page).getByLabel('Name').fill(name);
  const file = await downloadedFile(page, () => fromMenu(page, 'File', 'Publish Layout as HTML'));
  expect(file.name).toMatch(/\.html$/);

  await page.setContent(file.content.toString());
  await expect(page.locator('p')).toHaveText(/^Data date .+ · Classic Schedule Layout · visible rows$/);
  await expect(page.locator('tr')).toHaveCount(1 + 4 + 14);
  await expect(page.getByRole('columnheader', { name: 'Start', exact: true })).toBeVisible();
  const head = (await page.getByRole('columnheader', { name: 'Activity Name', exact: true }).boundingBox())!;
  // The name must begin exactly below its heading, which shows that the cells stand in the right
  // columns.
  expect((await page.getByRole('cell', { name }).boundingBox())!.x).toBe(head.x);
});

test('the tabs of all windows leave room for the notice and the rail', async ({ page }) => {
  await page.setViewportSize({ width: 1280, height: 720 });
  await openBuilding(page);
  // The reports would lie over all windows.
  const windows = page.locator('.p6-rail-left button').filter({ hasNotText: 'Reports' });
  for (const button of await windows.all()) await button.click();
  // The new data date calls up the banner, which must keep a readable width beside the many tabs
  // and end before the right rail.
  await page.locator('.dd-native').fill('2026-06-15');
  await page.keyboard.press('Enter');
  const banner = (await page.locator('.banner').boundingBox())!;
  expect(banner.width).toBeGreaterThan(150);
  expect(banner.x + banner.width).toBeLessThanOrEqual((await page.locator('.p6-rail-right').boundingBox())!.x);
});

test('no menu has to be scrolled in a small window', async ({ page }) => {
  await page.setViewportSize({ width: 1280, height: 720 });
  await openBuilding(page);
  for (const title of await page.getByRole('menubar').getByRole('menuitem').all()) {
    await title.click();
    // The difference is the part of the menu that could only be reached by scrolling. Escape
    // closes the menu before the next is opened, so that just one is measured.
    const hidden = await page.getByRole('menu').evaluate((menu) => menu.scrollHeight - menu.clientHeight);
    expect(hidden, await title.innerText()).toBe(0);
    await page.keyboard.press('Escape');
  }
});

test('at the edge of the window a sub-menu opens beside its menu, not over it', async ({ page }) => {
  await openBuilding(page);
  const chart = (await page.locator('.p6-upper').boundingBox())!;
  // The click is 40 px from the right edge, too close for a sub-menu to open on that side.
  await page.mouse.click(chart.x + chart.width - 40, chart.y + 80, { button: 'right' });
  await page.getByRole('menuitem', { name: 'Assign', exact: true }).hover();
  const menu = (await page.getByRole('menu', { name: 'Context menu' }).boundingBox())!;
  const sub = (await page.getByRole('menu', { name: 'Assign' }).boundingBox())!;
  // The sub-menu lies to the left, and an overlap of less than 10 px is allowed.
  expect(sub.x + sub.width).toBeLessThan(menu.x + 10);
});

test('what was being typed is kept when another window is shown, which has the keys and the same history', async ({
  page,
}) => {
  await openBuilding(page);
  await activityRows(page).first().click();
  await details(page).getByLabel('Name').fill('Piling');
  await showWindow(page, 'WBS');
  // A cell of the WBS table has the focus, so the undo keys work there without a click. They take
  // back an edit that was made in the other window.
  await expect(page.locator('.p6-pane td:focus')).toBeVisible();
  await page.keyboard.press('Control+z');
  await expect(p6Status(page)).toContainText('Undid: Edit name of ');
  await showWindow(page, 'Activities');
  await expect(focusInTable(page)).toBeVisible();
  await expect(activityRows(page).first()).not.toContainText('Piling');
});

test('from another window nothing changes activities unseen, and a view of them comes to the front', async ({
  page,
}) => {
  await openBuilding(page);
  await activityRows(page).first().click();
  // The first round switches the network on. In the second it is already on but hidden behind the
  // WBS window, and the button must bring it forward instead of switching it off. The texts only
  // name the two rounds.
  for (const _ of ['switched on', 'looked for again']) {
    await showWindow(page, 'WBS');
    await tool(page, 'Activity Network').click();
    await expect(page.locator('.p6-upper .p6n-pane')).toBeFocused();
  }
  await showWindow(page, 'WBS');
  await page.getByRole('menuitem', { name: 'Edit', exact: true }).click();
  // The selected activity is out of sight, so entries that would change it at once are disabled.
  for (const entry of ['Cut', 'Paste Cells', 'Delete'])
    await expect(page.getByRole('menuitem', { name: entry, exact: true })).toBeDisabled();
  // Assigning successors opens a dialog first, so it is allowed, but the activities come to the
  // front with it.
  await page.getByRole('menuitem', { name: 'Assign Successors…' }).click();
  await expect(page.locator('.p6-upper')).toBeVisible();
  await expect(page.getByRole('dialog', { name: 'Assign Successors' })).toBeVisible();
});
