/*
 * Follows layouts and their columns, filters and timescale through the dialogs that edit, save,
 * open, export and import them. A test usually changes what is on screen, stores it under a name,
 * moves to another layout and then looks at the column titles or rows to see what came back.
 * Exported files are passed on to the import in the same test, once with an altered name. One test
 * fills the browser's storage first, to see that records which cannot be stored are announced.
 */
import { expect, type Page, test } from '@playwright/test';
import { chooseFile, downloadedFile } from './files';
import { activityRows, dialogButton, fromMenu, openBuilding, p6Status, paneTool, showWindow } from './p6-screen';
import { failOnPageErrors, fillLocalStorage, press, pressKeys } from './screen';

test.beforeEach(failOnPageErrors);

const columnTitles = (page: Page) => page.locator('.p6t-title');

test('columns are added, removed and moved by keyboard, and written only by Apply or OK', async ({ page }) => {
  await openBuilding(page);
  await fromMenu(page, 'View', 'Columns…');
  await page.keyboard.type('late ');
  // After one has been added, the arrows go on from its place.
  await pressKeys(page, 'Tab', 'ArrowDown', 'ArrowDown', 'Enter', 'ArrowDown', 'Enter');
  const chosen = page.getByRole('listbox', { name: 'Selected Options' });
  await chosen.focus();
  // Ten columns are chosen by now. End and two steps up reach Total Float in eighth place, and
  // Enter takes it out. The button reached by Shift+Tab then moves the last column up one place.
  await pressKeys(page, 'End', 'ArrowUp', 'ArrowUp', 'Enter', 'End', 'Shift+Tab', 'Shift+Tab', 'Space');
  const first = ['Activity ID', 'Activity Name', 'Original Duration', 'Remaining Duration', 'Schedule % Complete'];
  const expected = [...first, 'Start', 'Finish', 'Late Finish', 'Late Start'];
  await expect(chosen.getByRole('option')).toHaveText(expected);
  // The table behind the dialog still has its eight old columns, as nothing has been applied.
  await expect(columnTitles(page)).toHaveCount(8);
  await dialogButton(page, 'Apply').click();
  await expect(columnTitles(page)).toHaveText(expected);

  await dialogButton(page, 'Default').click();
  // Each double-click takes out whatever is first by then, so the list shrinks from the top down
  // to Total Float.
  for (let count = 0; count < 8; count++) await chosen.getByRole('option').first().dblclick();
  await expect(chosen.getByRole('option')).toHaveText(['Total Float']);
  // Cancel drops the default and the removals, but not what Apply has written before.
  await dialogButton(page, 'Cancel').click();
  await expect(columnTitles(page)).toHaveText(expected);
});

test('a layout is saved, exported, deleted and imported again; a wrong file is reported', async ({ page }) => {
  await openBuilding(page);
  const dialog = page.getByRole('dialog');
  // Returns an action and doesn't click yet, because the download and upload helpers start it
  // themselves. Where the click is wanted at once, the result is called directly.
  const click = (name: string) => () => dialog.getByRole('button', { name }).click();
  await fromMenu(page, 'View', 'Layout: Open…');
  await click('Open Logic Review')();
  await fromMenu(page, 'View', 'Timescale…');
  // Gives the layout a setting that can be recognised in the exported file, where it is stored as
  // "quarter".
  await dialog.getByLabel('Year / Quarter').check();
  await page.keyboard.press('Enter');

  await fromMenu(page, 'View', 'Layout: Save As…');
  // The outer spaces are dropped from the name. The slash stays in the name but cannot be part of
  // the file's name, which leaves two spaces in "Site  weekly".
  await page.keyboard.type(' Site / weekly ');
  await page.keyboard.press('Enter');
  await expect(dialog.locator('tr.selected')).toContainText('Site / weeklyUser');
  const file = await downloadedFile(page, click('Export layout…'));
  expect(file.name).toBe('Site  weekly.plf.json');
  expect(JSON.parse(file.content.toString()).layout.timescale).toBe('quarter');
  await click('Delete Site / weekly')();
  // Escape answers the question with no, so the layout has to be there still. Only the OK after
  // the second click deletes it.
  await page.keyboard.press('Escape');
  await expect(dialog.locator('tr.selected')).toContainText('Site / weeklyUser');
  await click('Delete Site / weekly')();
  await press(page, 'OK');
  await expect(dialog.getByRole('row').filter({ hasText: 'User' })).toHaveCount(0);
  // Opens a layout without the Predecessors column, so that its return at the end proves that the
  // import also opened the layout.
  await click('Open Classic Schedule Layout')();
  await expect(columnTitles(page)).not.toContainText(['Predecessors']);

  await fromMenu(page, 'View', 'Layout: Open…');
  // This is valid JSON with a layout in it, but an empty one. It is turned down by name and the
  // dialog stays open for another try.
  await chooseFile(page, { name: 'other.json', content: '{"layout":{}}' }, click('Import layout…'));
  await expect(dialog.getByRole('alert')).toHaveText('Could not import other.json: not a Vantrel layout file');
  await chooseFile(page, file, click('Import layout…'));
  await expect(dialog.getByRole('status')).toHaveText('Imported layout Site / weekly.');
  await expect(p6Status(page)).toContainText('Imported layout Site / weekly.');
  await expect(dialog.getByLabel('Save current layout as')).toHaveValue('Site / weekly');
  await expect(dialog.locator('tr.selected')).toContainText('Site / weeklyUser');
  await expect(columnTitles(page)).toContainText(['Predecessors']);
});

test('a layout from a colleague brings its filter along beside the one that has been changed here', async ({
  page,
}) => {
  await openBuilding(page);
  // Sets the text the filter looks for and closes two dialogs, the filter's own and the list of
  // filters behind it. The new name has to be typed before, while its field has the focus.
  const contains = async (text: string) => {
    await page.getByLabel('Value 1').fill(text);
    await dialogButton(page, 'OK').click();
    await dialogButton(page, 'OK').click();
  };
  await fromMenu(page, 'View', 'Filters…');
  await dialogButton(page, 'New...').click();
  await page.keyboard.type('My crew');
  await contains('Walls');
  await fromMenu(page, 'View', 'Layout: Save As…');
  await page.keyboard.type('Mine');
  await page.keyboard.press('Enter');
  const { name, content } = await downloadedFile(page, () => press(page, 'Export layout…'));
  await page.keyboard.press('Escape');
  // The filter changes only after the export, so the file holds "Walls" while the browser holds
  // "Columns" under the same name.
  await fromMenu(page, 'View', 'Filters…');
  await page.getByRole('dialog').getByText('My crew').dblclick();
  await contains('Columns');
  await expect(activityRows(page)).toHaveText([/Level 1 Columns/, /Level 2 Columns/]);

  await fromMenu(page, 'View', 'Layout: Open…');
  // Renames the layout inside the file, so that it comes in beside Mine and does not meet a layout
  // of the same name.
  const sent = { name, content: String(content).replace('"Mine"', '"Theirs"') };
  await chooseFile(page, sent, () => press(page, 'Import layout…'));
  await page.keyboard.press('Escape');
  // The imported layout filters with the version from its file.
  await expect(activityRows(page)).toHaveText([/External Walls/, /External Walls/]);
  await fromMenu(page, 'View', 'Layout: Open…');
  await press(page, 'Open Mine');
  // Mine still follows the filter as it was changed here; the import has not overwritten it.
  await expect(activityRows(page)).toHaveText([/Level 1 Columns/, /Level 2 Columns/]);
});

test('a layout and a filter that the browser has no room for are said to go with the page', async ({ page }) => {
  await openBuilding(page);
  // Has to come before anything is saved, so that every attempt to store a record below finds no
  // room.
  await fillLocalStorage(page);
  const dialog = page.getByRole('dialog');
  const isToldOf = (record: string) =>
    expect(dialog.getByRole('alert')).toContainText(`The ${record} lasts only until the page is closed`);
  await fromMenu(page, 'View', 'Layout: Save As…');
  await page.keyboard.type('Weekly');
  await page.keyboard.press('Enter');
  await isToldOf('layout Weekly');
  // The layout can be used in the open page although it was not stored, so it is listed and can be
  // exported.
  await expect(dialog.getByRole('row', { name: 'Weekly' })).toBeVisible();
  const file = await downloadedFile(page, () => press(page, 'Export layout…'));
  // Makes way for the import, which has a message of its own to show.
  await press(page, 'Delete Weekly');
  await press(page, 'OK');
  await chooseFile(page, file, () => press(page, 'Import layout…'));
  await isToldOf('imported layout Weekly');
  await page.keyboard.press('Escape');

  await fromMenu(page, 'View', 'Filters…');
  await dialogButton(page, 'New...').click();
  await page.keyboard.type('Long');
  await dialogButton(page, 'OK').click();
  await isToldOf('filter Long');
  await dialogButton(page, 'Cancel').click();

  // Hiding a column makes the open layout differ from what was saved, so choosing another one asks
  // first. Save closes that question, and the warning appears in the status line.
  await columnTitles(page).filter({ hasText: 'Total Float' }).click({ button: 'right' });
  await page.getByRole('menuitem', { name: 'Hide Total Float' }).click();
  await page.getByRole('combobox', { name: 'Quick layout' }).selectOption('Logic Review');
  await press(page, 'Save');
  await expect(p6Status(page)).toContainText('The layout Weekly lasts only until the page is closed');

  // The window for tracking saves layouts by a button of its own, and must give the same warning.
  await showWindow(page, 'Tracking');
  await paneTool(page, 'Save As…').click();
  await page.keyboard.type('Delays');
  await page.keyboard.press('Enter');
  await expect(p6Status(page)).toContainText('The layout Delays lasts only until the page is closed');
});

test('a quick layout is looked for with the arrows and opened by Enter', async ({ page }) => {
  await openBuilding(page);
  const bar = page.locator('.p6-layoutbar');
  await page.getByRole('combobox', { name: 'Quick layout' }).focus();
  // The arrows only move the choice in the box. The layout that is open stays until Enter, or
  // passing over the entries would open each of them.
  await pressKeys(page, 'ArrowDown', 'ArrowDown', 'ArrowDown');
  await expect(bar).toContainText('Classic Schedule Layout');
  await pressKeys(page, 'Enter');
  await expect(bar).toContainText('Update Progress');
});

test('changes to a layout are saved, dropped or kept in view before another one takes its place', async ({ page }) => {
  await openBuilding(page);
  const layoutBar = page.locator('.p6-layoutbar');
  const titles = columnTitles(page);
  const answer = (name: string) => page.getByRole('dialog').getByRole('button', { name, exact: true }).click();
  const choose = (name: string) => page.getByRole('combobox', { name: 'Quick layout' }).selectOption(name);
  // The change that the questions below are about: it leaves seven of the eight columns.
  const hideFloat = async () => {
    await titles.filter({ hasText: 'Total Float' }).click({ button: 'right' });
    await page.getByRole('menuitem', { name: 'Hide Total Float' }).click();
  };
  await hideFloat();
  await choose('Logic Review');
  // Cancel keeps both the open layout and its unsaved change.
  await answer('Cancel');
  await expect(layoutBar).toContainText('Classic Schedule Layout');
  await expect(titles).toHaveCount(7);

  await choose('Logic Review');
  await answer('Save As…');
  // Storing the change under a new name lets the switch go on to the layout that was asked for.
  await page.getByRole('dialog').getByLabel('Answer').fill('Weekly');
  await answer('OK');
  await expect(layoutBar).toContainText('Logic Review');

  await page.getByRole('button', { name: /^Layout: Logic/ }).click();
  await page.getByRole('button', { name: 'Open Weekly' }).click();
  // Seven columns again, so Weekly was stored with the change and not as the layout it came from.
  await expect(titles).toHaveCount(7);
  // A click on a column title changes the layout too, so leaving Weekly brings up the question.
  await titles.filter({ hasText: 'Start' }).click();
  await choose('Critical Path');
  await expect(page.getByRole('dialog')).toContainText('Save the changes to the layout "Weekly"?');
  await answer("Don't Save");
  await expect(layoutBar).toContainText('Critical Path');
});
