import { expect, type Page, test } from '@playwright/test';
import { expectAutosaved } from './autosaved';
import { activityRow, fromMenu, openBuilding, p6Status } from './p6-screen';
import { failOnPageErrors, press } from './screen';

test.beforeEach(failOnPageErrors);

/** Opens a view in a window of its own. */
async function openDisplay(main: Page, view: string): Promise<Page> {
  await fromMenu(main, 'View', 'Displays: Open a View on Another Monitor…');
  const dialog = main.getByRole('dialog', { name: 'Displays' });
  await dialog.getByText(view, { exact: true }).click();
  const [display] = await Promise.all([
    main.waitForEvent('popup'),
    dialog.getByRole('button', { name: `Open ${view}` }).click(),
  ]);
  failOnPageErrors({ page: display });
  await dialog.getByRole('button', { name: 'Close', exact: true }).last().click();
  // A new window takes the focus once it is there, from whatever is being typed in this one.
  await expect(display).toHaveTitle(/Vantrel 4D$/);
  await main.bringToFront();
  return display;
}

/** Types a new name into the table of a window. */
async function rename(page: Page, from: string, to: string): Promise<void> {
  await activityRow(page, from).getByText(from).click();
  await page.keyboard.press('F2');
  await page.keyboard.type(to);
  await page.keyboard.press('Enter');
}

const showLayout = (page: Page, name: string) => page.locator('.mode-switch').getByText(name).click();

test('three windows show one project, whatever is done in which of them', async ({ page: main }) => {
  await openBuilding(main);
  const table = await openDisplay(main, 'Activity table');
  const details = await openDisplay(main, 'Activity details');
  const nameField = details.getByLabel('Name', { exact: true });
  const expectName = async (name: string) => {
    for (const window of [main, table]) await expect(activityRow(window, name)).toBeVisible();
    await expect(nameField).toHaveValue(name);
  };

  await rename(main, 'Roof Slab', 'Deck');
  await expectName('Deck');
  await rename(table, 'Deck', 'Steel deck');
  await expectName('Steel deck');
  await nameField.fill('Green deck');
  await expectName('Green deck');

  // What has been typed in a display window is one step here.
  await main.keyboard.press('Control+z');
  await expectName('Steel deck');
  await main.keyboard.press('Control+y');
  await expectName('Green deck');

  await details.getByLabel('Original duration (days)').fill('40');
  await table.keyboard.press('F9');
  await expect(p6Status(table)).toContainText(/Scheduled: finish (\S+), \d+ critical activities/);
  const finish = /finish (\S+),/.exec((await p6Status(table).textContent())!)![1];
  for (const window of [main, table]) {
    await expect(activityRow(window, 'Structure & Envelope Complete')).toContainText(finish);
  }

  // The sequence is played in the main window, and the line at its date moves along.
  await details.getByTitle('Change what this window shows').selectOption('Earned value and S-curves');
  const playbackLine = details.locator('.chart-marker line').first();
  const before = await playbackLine.getAttribute('x1');
  await showLayout(main, '4D');
  await main.getByRole('button', { name: 'Play', exact: true }).click();
  await expect.poll(() => playbackLine.getAttribute('x1')).not.toBe(before);
  await main.getByRole('button', { name: 'Pause' }).click();

  await showLayout(main, 'P6');
  await fromMenu(main, 'File', /^Sample: 220 kV GIS/);
  await press(main, 'OK');
  for (const display of [table, details]) await expect(display).toHaveTitle(/ – GIS-220 · Vantrel 4D$/);
  await expect(activityRow(table, 'Notice to Proceed')).toContainText('01-Sep-25');

  await expectAutosaved(main, 'GIS-220');

  await table.reload();
  await rename(table, 'Notice to Proceed', 'Award');
  await expect(activityRow(main, 'Award')).toBeVisible();
  // Too late for the next autosave, but the display windows still know of it.
  await main.reload();
  await expect(table.getByText('Waiting for the main Vantrel window…')).toBeVisible();
  await expect(main.getByText('It holds changes that no place has stored.')).toBeVisible();
  await main.getByRole('button', { name: 'Restore' }).click();
  for (const window of [main, table]) await expect(activityRow(window, 'Award')).toBeVisible();
});
