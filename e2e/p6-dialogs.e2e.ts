/*
 * Checks how dialogs deal with focus, held keys, stray clicks, small windows and stacking, and
 * that preferences last. Most tests open a dialog from a menu, do something awkward with keys or
 * mouse, and then look at both the dialog and what lies beneath it. Keys go to whatever has the
 * focus, so the order of the steps is part of what is tested.
 */
import { expect, type Page, test } from '@playwright/test';
import { activityRows, dialogButton, fromMenu, openBuilding, p6Status, startInP6 } from './p6-screen';
import { failOnPageErrors } from './screen';

test.beforeEach(failOnPageErrors);

/**
 * The exact name is needed because "Schedule" would otherwise also match "Schedule Options".
 */
const dialog = (page: Page, name: string) => page.getByRole('dialog', { name, exact: true });

test('the focus goes into a dialog, stays in it and comes back, also from one that took its place', async ({
  page,
}) => {
  await openBuilding(page);
  const opener = page.locator('.p6-find');
  await opener.focus();
  await page.keyboard.press('F9');
  const box = dialog(page, 'Schedule');
  await expect(box.getByLabel('Data date', { exact: true })).toBeFocused();
  // Going backwards leads from the first field over the radio button to Close, then round to
  // Options... at the end. Tab goes from there to Close again, so the focus does not leave the
  // dialog.
  await page.keyboard.press('Shift+Tab');
  await expect(box.getByRole('radio', { name: 'Current Data Date' })).toBeFocused();
  await page.keyboard.press('Shift+Tab');
  await expect(box.getByTitle('Close')).toBeFocused();
  await page.keyboard.press('Shift+Tab');
  await expect(dialogButton(page, 'Options...')).toBeFocused();
  await page.keyboard.press('Tab');
  await expect(box.getByTitle('Close')).toBeFocused();

  // Options... replaces the Schedule dialog, so the button that opened the second dialog is gone
  // when that one closes. The focus must return to the search field from which the first was
  // opened.
  await dialogButton(page, 'Options...').press('Space');
  await expect(box).toBeHidden();
  await expect(
    dialog(page, 'Schedule Options').getByLabel('Ignore relationships to and from other projects'),
  ).toBeFocused();
  await page.keyboard.press('Escape');
  await expect(page.getByRole('dialog')).toHaveCount(0);
  await expect(opener).toBeFocused();
});

test('Enter confirms a dialog, but not the one that is still held from opening it', async ({ page }) => {
  await openBuilding(page);
  await page.getByRole('menubar').getByRole('menuitem', { name: 'Project' }).press('ArrowDown');
  await page.keyboard.down('Enter');
  await expect(dialog(page, 'Schedule')).toBeVisible();
  // A second down without an up in between is sent as a repeat of the held key. It must not
  // confirm the dialog that the first one opened; only the fresh press after the release does.
  await page.keyboard.down('Enter');
  await page.keyboard.up('Enter');
  await expect(dialog(page, 'Schedule')).toBeVisible();
  await page.keyboard.press('Enter');
  await expect(p6Status(page)).toContainText('Scheduled: finish');
});

test('a held Escape or a double click closes one dialog, and does nothing to what lies beneath', async ({ page }) => {
  await openBuilding(page);
  await fromMenu(page, 'View', 'Filters…');
  await dialogButton(page, 'New...').click();
  await page.keyboard.down('Escape');
  // The first Escape closes the new filter, and its repeat must leave the list of filters open.
  await page.keyboard.down('Escape');
  await page.keyboard.up('Escape');
  await expect(dialog(page, 'Filters')).toBeVisible();

  const rows = page.locator('.p6t-row');
  const classes = () => rows.evaluateAll((all) => all.map(({ className }) => className));
  const before = await classes();
  // The first click closes the dialog, so the second lands on whatever is beneath. Equal class
  // names before and after show that no row was selected by it.
  await dialogButton(page, 'Cancel').dblclick();
  await expect(page.getByRole('dialog')).toBeHidden();
  expect(await classes()).toEqual(before);
  // An ordinary click has to work again afterwards.
  await activityRows(page).first().click();
  await expect(activityRows(page).first()).toHaveClass(/selected/);
});

test('a dialog fits a small window, and only a press that begins on the backdrop closes it while it is unused', async ({
  page,
}) => {
  await startInP6(page);
  await fromMenu(page, 'View', 'Columns…');
  await page.setViewportSize({ width: 700, height: 300 });
  const box = dialog(page, 'Columns');
  // A margin of 16 px is left on both sides: 700 - 2 × 16 = 668. The point 5, 5 used below
  // therefore lies on the backdrop.
  expect(await box.boundingBox()).toMatchObject({ x: 16, width: 668 });
  await expect(box).toBeInViewport({ ratio: 1 });
  await expect(dialogButton(page, 'Cancel')).toBeInViewport({ ratio: 1 });

  // The press begins in the search field and ends on the backdrop, as when text is selected with
  // too wide a movement. This must not close the dialog.
  await box.getByPlaceholder('Search').hover();
  await page.mouse.down();
  await page.mouse.move(5, 5);
  await page.mouse.up();
  await expect(box).toBeVisible();
  await page.mouse.click(5, 5);
  await expect(box).toBeHidden();

  await fromMenu(page, 'View', 'Columns…');
  // With something entered, even a full click on the backdrop leaves the dialog open, so the entry
  // is not lost.
  await box.getByPlaceholder('Search').fill('cost');
  await page.mouse.click(5, 5);
  await expect(box).toBeVisible();
});

test('the help lies over a dialog, and Escape closes only the uppermost', async ({ page }) => {
  await startInP6(page);
  await fromMenu(page, 'View', 'Timescale…');
  await dialogButton(page, 'Help').click();
  const help = dialog(page, 'Getting started');
  await help.getByRole('heading', { name: 'Weekly updates' }).click();
  await page.keyboard.press('Escape');
  await expect(help).toBeHidden();
  await expect(dialogButton(page, 'Help')).toBeFocused();

  // Enter opens the help again because the focus came back to its button. Starting the demo then
  // closes both the help and the dialog under it.
  await page.keyboard.press('Enter');
  await help.getByRole('button', { name: 'Try the demo' }).click();
  await expect(page.getByRole('dialog')).toHaveCount(0);
  await expect(activityRows(page).first()).toBeVisible();
});

test('the 4D layout has the help too, with its pictures and its buttons in sight; "?" toggles it', async ({ page }) => {
  await page.setViewportSize({ width: 1280, height: 720 });
  await page.goto('/');
  await page.getByTitle('Getting started and shortcuts (?)').click();
  const help = dialog(page, 'Getting started');
  await expect(help.getByRole('button', { name: 'Close' })).toBeInViewport({ ratio: 1 });
  // Decoding fails for a picture that cannot be loaded, and that failure ends the test.
  await help
    .getByRole('img')
    .evaluateAll((images: HTMLImageElement[]) => Promise.all(images.map((one) => one.decode())));
  await page.keyboard.press('?');
  await expect(help).toBeHidden();
  await page.keyboard.press('?');
  await expect(help).toBeVisible();
});

test('preferences show in the table at once and are kept', async ({ page }) => {
  await openBuilding(page);
  await fromMenu(page, 'Edit', 'User Preferences…');
  await page.getByRole('tab', { name: 'Dates' }).click();
  // No button confirms the choice: the table behind the open dialog changes at once, and the
  // building opened again further down still has these dates.
  await page.getByRole('radio', { name: '2026-03-05' }).check();
  await expect(activityRows(page).first()).toContainText(/2026-\d\d-\d\d/);
  await page.getByRole('tab', { name: 'Currency' }).click();
  const currency = page.getByRole('tabpanel', { name: 'Currency' });
  await currency.getByLabel('View currency symbol').selectOption('$');
  await currency.getByLabel('Decimal places').selectOption('2');
  await expect(currency).toContainText('Sample: $ 1,234,567.89');

  await openBuilding(page);
  await expect(activityRows(page).first()).toContainText(/2026-\d\d-\d\d/);
});

test('a dialog grows downwards as long as there is room, and is never cut off', async ({ page }) => {
  await openBuilding(page);
  await fromMenu(page, 'Tools', 'Global Change…');
  const box = dialog(page, 'Global Change');
  const add = box.getByRole('button', { name: 'Add If row' });
  const opened = (await box.boundingBox())!;
  await add.click();
  await add.click();
  // The growth is polled for, since the new rows may take a moment to appear. The upper edge must
  // stay where it was, so that the button does not jump away from the pointer.
  await expect.poll(async () => (await box.boundingBox())!.height).toBeGreaterThan(opened.height);
  expect((await box.boundingBox())!.y).toBe(opened.y);
  // Together with the first two this makes 14 added rows, and the whole dialog must still be in
  // view.
  for (let row = 0; row < 12; row++) await add.click();
  await expect(box).toBeInViewport({ ratio: 1 });
});
