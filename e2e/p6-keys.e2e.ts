/*
 * Checks what the keyboard and the clipboard do to the activity table, and when they must leave it
 * alone. Each test starts from a freshly opened sample project, selects rows by click and then
 * presses keys. Results are read from row counts, cells, the status line and the clipboard itself.
 * The tests write to and read from the same clipboard, so they rely on running one after another
 * within this file.
 */
import { expect, type Page, test } from '@playwright/test';
import { activityRow, activityRows, fromMenu, openBuilding, p6Status } from './p6-screen';

// All pages of a browser share the system's clipboard.
test.describe.configure({ mode: 'default' });
// Without these permissions the page could not read or write the clipboard from the helpers below.
test.use({ permissions: ['clipboard-read', 'clipboard-write'] });
test.beforeEach(({ page }) => openBuilding(page));

/**
 * The number of rows the sample shows before a test changes it. Expected counts are given relative
 * to it.
 */
const sampleSize = 14;
const cell = (page: Page, code: string, column: number) => activityRow(page, code).locator('.p6t-td').nth(column);
/**
 * Positions count from 0, so the name is in the second cell of a row and the duration in the
 * third.
 */
const [nameColumn, durationColumn] = [1, 2];
const clipboardText = (page: Page) => page.evaluate(() => navigator.clipboard.readText());
const copyElsewhere = (page: Page, text: string) => page.evaluate((text) => navigator.clipboard.writeText(text), text);

test('activities are added, named, linked and deleted without leaving the keyboard', async ({ page }) => {
  const { keyboard } = page;
  await activityRow(page, 'EN-410').click();
  // Each new activity goes below the selected one and is selected in turn, so the three follow
  // EN-410 as EN-420, EN-430 and EN-440.
  for (const name of ['Glazing', 'Render', 'Paint']) {
    await keyboard.press('Insert');
    await keyboard.type(name);
    await keyboard.press('Enter');
  }
  await expect(p6Status(page)).toContainText('Added EN-440 after EN-430.');
  await expect(cell(page, 'EN-420', nameColumn)).toHaveText('Glazing');
  await expect(cell(page, 'EN-440', nameColumn)).toHaveText('Paint');

  await keyboard.press('Control+l');
  await expect(p6Status(page)).toContainText('Select two or more activities to link');
  // Extends the selection from EN-440 to EN-430. Adding them one after the other has linked them
  // already, so there is nothing left to link.
  await keyboard.press('Shift+ArrowUp');
  await keyboard.press('Control+l');
  await expect(p6Status(page)).toContainText('They are already linked.');

  // A key that is held down asks once.
  for (let i = 0; i < 3; i++) await keyboard.down('Delete');
  await keyboard.up('Delete');
  await expect(page.getByRole('dialog')).toContainText('Delete 2 activities and their relationships?');
  await keyboard.press('Enter');
  // Had the repeated key asked more than once, a second dialog would still be open after this
  // Enter.
  await expect(page.getByRole('dialog')).toHaveCount(0);
  // 14 rows and 3 added make 17; deleting 2 leaves 15. One undo brings both back, to 17.
  await expect(activityRows(page)).toHaveCount(sampleSize + 1);
  await keyboard.press('Control+z');
  await expect(activityRows(page)).toHaveCount(sampleSize + 3);
});

test('rows go to a spreadsheet and come back as activities; its cells come back as values', async ({ page }) => {
  await activityRow(page, 'ST-300').click();
  await activityRow(page, 'ST-310').click({ modifiers: ['Shift'] });
  await page.keyboard.press('Control+c');
  // Rows are copied as tab-separated lines under a line of column titles. The pattern accepts line
  // ends with or without a carriage return.
  expect(await clipboardText(page)).toMatch(/^Activity ID\t.*\r?\nST-300\tLevel 2 Columns\t10\t.*\r?\nST-310\t/);
  await page.keyboard.press('Control+v');
  await expect(activityRows(page)).toHaveCount(sampleSize + 2);

  // A single column as a spreadsheet copies it, with its title and a final line end. The title
  // selects no row of its own: 7 goes to the clicked EN-400 and 9 to the row below it.
  await copyElsewhere(page, 'Original Duration\r\n7\r\n9\r\n');
  await cell(page, 'EN-400', durationColumn).click();
  await page.keyboard.press('Control+v');
  await expect(cell(page, 'EN-400', durationColumn)).toHaveText('7');
  await expect(cell(page, 'EN-410', durationColumn)).toHaveText('9');
  // Fills the first value down the selected rows, so the 9 just pasted into EN-410 becomes 7.
  await page.keyboard.press('Control+e');
  await expect(cell(page, 'EN-410', durationColumn)).toHaveText('7');

  // Two pasted copies had made 16 rows. Cutting the two filled rows brings the count back to 14.
  await page.keyboard.press('Control+x');
  await expect(activityRows(page)).toHaveCount(sampleSize);
});

test('after a search or under a filter, the keys act on what is listed, never on what is hidden', async ({ page }) => {
  const { keyboard } = page;
  const find = page.locator('.p6-find');
  await activityRow(page, 'ST-300').click();
  await keyboard.press('Control+f');
  await keyboard.type('EN-4');
  await expect(activityRows(page)).toHaveCount(2);
  // The first Escape empties the search and keeps the focus in the field; the second one leaves
  // the field.
  await keyboard.press('Escape');
  await expect(activityRows(page)).toHaveCount(sampleSize);
  await expect(find).toBeFocused();
  await keyboard.press('Escape');
  await expect(find).not.toBeFocused();
  await find.fill('EN-4');
  await find.blur();
  // ST-300 is still selected but not listed. Each of these keys would change it if hidden rows
  // counted, so each has to be refused with a message.
  for (const key of ['Control+x', 'Delete', 'Control+ArrowRight']) {
    await keyboard.press(key);
    await expect(p6Status(page)).toContainText(
      'Nothing was done: the current filter or grouping hides what is selected.',
    );
  }
  // Moves from the search field into the list, which selects a listed row. The cut then takes
  // EN-400, one of the two matches, and spares the hidden ST-300.
  await find.press('ArrowDown');
  await keyboard.press('Control+x');
  await expect(p6Status(page)).toContainText('Cut 1 activity.');
  await expect(activityRows(page)).toHaveCount(1);
  await find.fill('');
  await expect(activityRow(page, 'ST-300')).toBeVisible();
  await expect(activityRow(page, 'EN-400')).toHaveCount(0);

  await activityRow(page, 'ST-300').click();
  await page.getByLabel('Filter:').selectOption('complete');
  await expect(page.locator('.p6t-count')).toContainText('1 selected (1 hidden)');
  await keyboard.press('Control+x');
  await page.getByLabel('Filter:').selectOption('all');
  // Still 13 rows, as after the first cut: the one pressed under the filter took nothing.
  await expect(activityRows(page)).toHaveCount(sampleSize - 1);
});

test('marked text is copied as text, until a row is clicked', async ({ page }) => {
  await activityRow(page, 'ST-300').click();
  // A triple click marks the whole text. Marked text goes before the selected row when copying.
  await p6Status(page).getByText('DB: This browser').click({ clickCount: 3 });
  await page.keyboard.press('Control+c');
  expect(await clipboardText(page)).toContain('DB: This browser');
  await activityRow(page, 'ST-310').click();
  await page.keyboard.press('Control+c');
  expect(await clipboardText(page)).toContain('Roof Slab');

  // The search field has text and the focus when the row is clicked, yet the copy has to hold the
  // row.
  await page.locator('.p6-find').fill('Excav');
  await page.keyboard.press('Control+f');
  await activityRow(page, 'SW-100').click();
  await page.keyboard.press('Control+c');
  expect(await clipboardText(page)).toContain('SW-100');
});

test('Cut from the menu replaces older text in the clipboard', async ({ page }) => {
  await copyElsewhere(page, 'older text');
  await activityRow(page, 'ST-310').click();
  await fromMenu(page, 'Edit', 'Cut');
  expect(await clipboardText(page)).toContain('Roof Slab');
  await activityRow(page, 'EN-400').click();
  // The focus is on a button, not in the table, and the paste still has to reach the schedule.
  await page.getByRole('button', { name: 'Expand All' }).focus();
  await page.keyboard.press('Control+v');
  await expect(p6Status(page)).toContainText('Pasted 1 activity. Press F9 to schedule.');
  // The cut left ST-310 unused, so the pasted activity has its old ID again.
  await expect(activityRow(page, 'ST-310')).toContainText('Roof Slab');
});

test('keys and clipboard leave the schedule alone in a field, under a menu or a dialog, and during a drag', async ({
  page,
}) => {
  // A word that is easy to recognise when the paste lands in the search field.
  await copyElsewhere(page, 'Level');
  await activityRow(page, 'ST-310').click();
  const tryKeys = async () => {
    for (const key of ['Insert', 'Delete', 'Control+v', 'Control+x']) await page.keyboard.press(key);
  };

  await page.keyboard.press('Control+f');
  await tryKeys();
  // Only the paste shows in the field. With nothing marked, the cut that follows it takes no text
  // away.
  await expect(page.locator('.p6-find')).toHaveValue('Level');
  await page.locator('.p6-find').clear();

  // Selects an activity again, so that the keys would have something to act on if the open menu
  // let them through.
  await activityRow(page, 'ST-310').click();
  await page.getByRole('menuitem', { name: 'View', exact: true }).click();
  await tryKeys();
  await page.keyboard.press('F9');
  await expect(page.getByRole('dialog')).toHaveCount(0);
  await page.keyboard.press('Escape');

  await page.keyboard.press('F9');
  // Focuses the dialog itself, so that the keys are not simply swallowed by one of its fields.
  await page.getByRole('dialog', { name: 'Schedule' }).focus();
  await tryKeys();
  await page.keyboard.press('Escape');

  await page.locator('.p6t-split').hover();
  // The button stays down while the keys are pressed, which keeps the drag going.
  await page.mouse.down();
  await page.mouse.move(500, 300);
  await tryKeys();
  await page.mouse.up();

  await expect(page.getByRole('dialog')).toHaveCount(0);
  // One check for all four situations: Undo would be enabled if any of the keys had changed the
  // schedule.
  await expect(page.getByRole('button', { name: 'Undo', exact: true }).last()).toBeDisabled();
});
