/*
 * Exercises the dialog that opens views in windows of their own, in a browser with two simulated
 * monitors and its popup blocker on. A named setup records what the open windows show and where
 * they are; opening it again takes one click for each window, as the blocked ones are offered one
 * after another. Other tests check that each window keeps its own dashboard, columns or chart
 * settings over a reload, that the dialog can be reached from every layout but not in the phone
 * shell, and that two full windows share preferences, saved layouts and theme but not the layout
 * in use.
 */
import { expect, type Page, test } from '@playwright/test';
import { browserOptions } from '../scripts/chromium.mjs';
import { fromMenu, openBuilding } from './p6-screen';
import { entry, startFrom } from './reports-screen';
import { failOnPageErrors, fillLocalStorage, openWindow } from './screen';

test.beforeEach(failOnPageErrors);

// Two monitors, and a browser that lets one window open at each click.
test.use({
  viewport: null,
  launchOptions: {
    ...browserOptions('--screen-info={0,0 1600x900 label=Desk}{1600,0 1920x1080 label=Wall}'),
    ignoreDefaultArgs: ['--disable-popup-blocking'],
  },
});

/** What the user answers when the page asks to place windows on all monitors. */
async function allowWindowPlacement(page: Page): Promise<void> {
  // Needs two sessions: the one of the page tells in which browser context it runs, and the one of
  // the browser grants the permission. Each test has a context of its own, so a grant without its
  // id would go to the default context and have no effect here.
  const browser = await page.context().browser()!.newBrowserCDPSession();
  const session = await page.context().newCDPSession(page);
  const { browserContextId } = (await session.send('Target.getTargetInfo')).targetInfo;
  await browser.send('Browser.setPermission', {
    permission: { name: 'window-management' },
    setting: 'granted',
    browserContextId: browserContextId!,
  });
}

const displaysDialog = (page: Page) => page.getByRole('dialog', { name: 'Displays' });
/**
 * Position and outer size in screen coordinates, which run on from one monitor to the next, so x
 * tells the monitor too.
 */
const areaOf = (display: Page) =>
  display.evaluate(() => [window.screenX, window.screenY, window.outerWidth, window.outerHeight]);

/**
 * Takes a function and not a promise, so that the wait for the popup has begun before the click. A
 * window that opened sooner would be missed. The new window is then registered for error checks
 * like the page of the test.
 */
async function newWindow(page: Page, open: () => Promise<void>): Promise<Page> {
  const [display] = await Promise.all([page.waitForEvent('popup'), open()]);
  failOnPageErrors({ page: display });
  return display;
}

test('an arrangement of windows on two monitors is saved, closed and opened again, one window at each click', async ({
  page,
}) => {
  await allowWindowPlacement(page);
  await openBuilding(page);
  await fromMenu(page, 'View', 'Displays: Open a View on Another Monitor…');
  const dialog = displaysDialog(page);
  // Returns a function that clicks, in the form that `newWindow` takes. Where no window is
  // expected it is called at once, hence the second pair of brackets.
  const press = (name: string) => () => dialog.getByRole('button', { name }).click();

  // By keyboard, from the Gantt chart to the view below it.
  await expect(dialog.getByRole('radio', { name: 'Gantt chart' })).toBeFocused();
  await page.keyboard.press('ArrowDown');
  await expect(dialog.getByRole('radio', { checked: true })).toHaveAccessibleName('Trace Logic');
  const beside = await newWindow(page, () => page.keyboard.press('Enter'));
  await press('Detect monitors')();
  const monitor = dialog.getByRole('combobox', { name: 'Monitor' });
  // The list of monitors appears after the detection and must take the focus, so that work by
  // keyboard can go on from there.
  await expect(monitor).toBeFocused();
  await monitor.selectOption('Wall (1920×1080)');
  await dialog.getByRole('radio', { name: 'Activity table' }).click();
  const onWall = await newWindow(page, press('Open Activity table'));
  await expect(dialog).toContainText('2 display windows open.');
  const areas = [await areaOf(beside), await areaOf(onWall)];
  // Desk is 1600 wide, so Wall begins at x = 1600, and the window must cover its full 1920 by
  // 1080. Where the other window lies is not fixed here; its area is kept for the comparison at
  // the end.
  expect(areas[1]).toEqual([1600, 0, 1920, 1080]);

  // A setup has what a window shows now.
  await onWall.getByRole('combobox', { name: 'Change what this window shows' }).selectOption('Issues');
  // The spaces around the name have to be dropped, as the message below shows.
  await dialog.getByLabel('Setup name').fill(' Office ');
  await page.keyboard.press('Enter');
  await expect(dialog.getByRole('status')).toHaveText('Saved “Office” with 2 windows.');
  // With the storage full the next setup cannot be written. It is still accepted for as long as
  // the page lives, and the user is told so. `Office` was stored before and has to survive the
  // reload.
  await fillLocalStorage(page);
  await dialog.getByLabel('Setup name').fill('For today');
  await page.keyboard.press('Enter');
  await expect(dialog.getByRole('alert')).toContainText('The setup “For today” lasts only until the page is closed');
  // The waits for both windows are set up before the click, since a `close` event that has already
  // passed would not be seen.
  await Promise.all([beside.waitForEvent('close'), onWall.waitForEvent('close'), press('Close all display windows')()]);
  await expect(dialog).toContainText('No display windows open.');

  await page.reload();
  await fromMenu(page, 'View', 'Displays: Open a View on Another Monitor…');
  // The second window was opened as the activity table and switched to Issues before the setup was
  // saved. The row names what it showed at that moment.
  await expect(dialog.getByRole('row', { name: 'Office' })).toContainText('Trace Logic · Issues');
  const first = await newWindow(page, press('Open Office'));
  // Playwright normally starts Chromium with popup blocking off; the launch options above leave
  // that argument out. One click therefore opens one window of the two, and the other is counted
  // as blocked.
  await expect(dialog).toContainText('1 display window blocked by the browser.');
  // Closes the dialog. The blocked window must still be offered on the page itself, where the next
  // click opens it.
  await page.keyboard.press('Escape');
  const second = await newWindow(page, () => page.getByRole('button', { name: 'Open Issues' }).click());
  await expect(page.getByText('blocked by the browser')).toHaveCount(0);
  await expect(second).toHaveTitle(/^Issues/);
  // Compared in the order of the setup: Trace Logic first, then Issues, which must fill Wall again
  // at 1600, 0, 1920, 1080.
  expect([await areaOf(first), await areaOf(second)]).toEqual(areas);
});

test('windows that are loaded again, and those of a saved arrangement, show what each of them had', async ({
  page,
}) => {
  await openBuilding(page);
  await fromMenu(page, 'View', 'Displays: Open a View on Another Monitor…');
  const dialog = displaysDialog(page);
  const open = async (view: string) => {
    await dialog.getByText(view, { exact: true }).click();
    return newWindow(page, () => dialog.getByRole('button', { name: `Open ${view}` }).click());
  };
  const planning = await open('Dashboards');
  await startFrom(planning, 'Planning dashboard');
  // A second window of the same view with another dashboard. Both have to keep their own, so the
  // choice cannot be stored for the view as a whole.
  const status = await open('Dashboards');
  await startFrom(status, 'Project status');
  const table = await open('Activity table');
  await table.getByRole('columnheader', { name: 'Start' }).click({ button: 'right' });
  await table.getByRole('menuitem', { name: 'Hide Start' }).click();
  const curve = await open('Earned value and S-curves');
  await curve.getByText('Labour hours').click();

  const expectAll = async (windows: Page[]) => {
    await expect(entry(windows[0], 'Planning dashboard')).toHaveAttribute('aria-current');
    await expect(entry(windows[1], 'Project status')).toHaveAttribute('aria-current');
    // Only white space may stand between the two headings, so a Start column that came back
    // between them would break the match.
    await expect(windows[2].locator('.p6t-head')).toHaveText(/Schedule % Complete\s*Finish/);
    await expect(windows[3].getByRole('button', { name: 'Labour hours' })).toHaveAttribute('aria-pressed', 'true');
  };
  const windows = [planning, status, table, curve];
  await expectAll(windows);
  for (const window of windows) await window.reload();
  await expectAll(windows);

  await dialog.getByLabel('Setup name').fill('Wall');
  await page.keyboard.press('Enter');
  await expect(dialog.getByRole('status')).toHaveText('Saved “Wall” with 4 windows.');
  await dialog.getByRole('button', { name: 'Close all display windows' }).click();
  await expect(dialog).toContainText('No display windows open.');
  const again = [await newWindow(page, () => dialog.getByRole('button', { name: 'Open Wall' }).click())];
  // A click needs a locator that matches a single element, so the notice may have just one button
  // that begins with Open, however many windows are still blocked.
  const next = dialog.locator('.displays-blocked').getByRole('button', { name: /^Open/ });
  // The first click opened one window, so three more follow. They must come in the order of
  // saving, because `expectAll` looks for each content at a fixed index.
  while (again.length < 4) again.push(await newWindow(page, () => next.click()));
  await expectAll(again);
});

test('every layout opens the dialog from its top bar, but none inside the phone shell', async ({ page }) => {
  await page.goto('/');
  for (const layout of ['4D', 'Project', 'P6']) {
    await page.getByRole('radio', { name: layout, exact: true }).click();
    await page.getByRole('button', { name: 'Displays', exact: true }).click();
    await displaysDialog(page).getByRole('button', { name: 'Close', exact: true }).last().click();
  }
  // The loop ended in the P6 layout, so this button with the longer name is the one found there.
  await page.getByRole('button', { name: 'Displays: open views on other monitors' }).click();
  await expect(displaysDialog(page)).toBeVisible();

  const phone = await openWindow(page);
  // An init script runs before the scripts of the page at every load, so the app already finds a
  // native Capacitor platform when it starts.
  await phone.addInitScript(() => Object.assign(window, { Capacitor: { isNativePlatform: () => true } }));
  await phone.goto('/');
  // Waits until the page is drawn; a count of zero would also hold on an empty page. The wait for
  // `Show Progress Line` does the same for the open menu.
  await expect(phone.getByRole('radio', { name: 'P6', exact: true })).toBeChecked();
  // Without `exact` the name matches any part of a button's name, so this excludes both buttons
  // that were used above.
  await expect(phone.getByRole('button', { name: 'Displays' })).toHaveCount(0);
  await phone.getByRole('menuitem', { name: 'View', exact: true }).click();
  await expect(phone.getByRole('menuitem', { name: 'Show Progress Line' })).toBeVisible();
  await expect(phone.getByRole('menuitem', { name: 'Displays' })).toHaveCount(0);
});

test('windows follow each other in their looks and formats, and keep their own layout', async ({ page }) => {
  await openBuilding(page);
  const other = await openWindow(page);
  await openBuilding(other);
  const html = other.locator('html');
  const dates = other.locator('.p6t-row.act').first();
  await expect(dates).toContainText('02-Feb-26');

  await fromMenu(page, 'Edit', 'User Preferences…');
  await page.getByRole('tab', { name: 'Dates' }).click();
  // Picks the format that begins with the year. The other window has to redraw the same date, from
  // 02-Feb-26 to 2026-02-02, without being touched.
  await page.getByLabel('2026-').check();
  await expect(dates).toContainText('2026-02-02');
  await page.keyboard.press('Escape');

  await fromMenu(page, 'View', 'Layout: Save As…');
  await page.keyboard.type('Weekly');
  await page.keyboard.press('Enter');
  await fromMenu(other, 'View', 'Layout: Open…');
  await expect(other.getByRole('dialog').getByRole('row', { name: 'Weekly' })).toBeVisible();
  await page.keyboard.press('Escape');

  await page.getByRole('radio', { name: '4D', exact: true }).click();
  await page.getByRole('button', { name: 'Switch to light theme' }).click();
  await page.getByRole('button', { name: 'Switch to dark theme' }).click();
  await expect(html).toHaveAttribute('data-theme', 'dark');
  // The first window has changed to 4D in the meantime. The theme is shared, but this window has
  // to stay in its own layout.
  await expect(html).toHaveAttribute('data-mode', 'p6');
});
