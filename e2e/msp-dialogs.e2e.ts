/*
 * Works the task dialog and Project Options the way a user does, across their pages, and judges
 * the outcome from the sheet, the undo button and a reopened dialog. openTask brings up the dialog
 * of a named task, turnTo changes its page, and Enter, OK or Escape ends it. Within a test the
 * steps build on one another: a deadline or a setting saved early is what a later check expects to
 * find, so they cannot be reordered freely.
 */
import { expect, type Page, test } from '@playwright/test';
import { dialog, field, openBuildingInMsp, press, ribbonTab, startInMsp, taskCell, turnTo, undo } from './msp-screen';
import { failOnPageErrors } from './screen';

test.beforeEach(failOnPageErrors);

/**
 * Opens the dialog from the keyboard, with the clicked task as its subject. Waiting for the focus
 * in Name matters, because keys sent earlier could still reach the sheet.
 */
async function openTask(page: Page, name: string): Promise<void> {
  await taskCell(page, name, 'Task Name').click();
  await page.keyboard.press('Shift+F2');
  await expect(field(page, 'Name:')).toBeFocused();
}

test('a task is changed on all pages of its dialog in one step; what was not touched stays', async ({ page }) => {
  await openBuildingInMsp(page);
  await openTask(page, 'Roof Slab');
  await field(page, 'Name:').fill('Roof');
  await field(page, 'Duration:').fill('4w');
  // Another layout, or another dialog, would take all this away.
  for (const key of ['Control+Alt+1', 'Control+Alt+4', 'Alt+F10']) await page.keyboard.press(key);

  await turnTo(page, 'Predecessors');
  await press(page, 'Add predecessor');
  await expect(field(page, 'ID 2')).toBeFocused();
  // Escape gives up the typed 1 but must leave the dialog open, as the next keys go on in the same
  // row: one cell to the right, then Enter to start a search by name.
  for (const key of ['1', 'Escape', 'ArrowRight', 'Enter']) await page.keyboard.press(key);
  await page.keyboard.type('ground floor sl');
  // The unfinished name is enough to pick Ground Floor Slab, and this Enter must not close the
  // dialog.
  await page.keyboard.press('Enter');
  await expect(dialog(page).getByRole('button', { name: 'Task Name: Ground Floor Slab' })).toBeFocused();
  await field(page, 'Type 2').selectOption('Start-to-Start (SS)');
  await field(page, 'Lag 2').fill('-1w');

  await turnTo(page, 'Resources');
  await press(page, 'Add resource');
  await field(page, 'Resource Name 4').selectOption('Blockwork Masons');
  await field(page, 'Units 4').fill('50');
  await turnTo(page, 'Notes');
  const notes = dialog(page).getByRole('textbox', { name: 'Notes' });
  await notes.fill('Pour at night');
  // In the notes Enter starts a new line instead of accepting the dialog; the newline is checked
  // below.
  await page.keyboard.press('Enter');
  await page.keyboard.type('Ask for light');
  await turnTo(page, 'General');
  // In a plain field Enter accepts the edits of all pages together.
  await field(page, 'Priority:').press('Enter');
  await expect(dialog(page)).toHaveCount(0);

  // 4w is shown as 20 days and the lag of -1w as -5 days, so a week counts five days. The 9 is the
  // link that was there before, and it has to survive the added 5SS.
  await expect(taskCell(page, 'Roof', 'Duration')).toHaveText('20 days');
  await expect(taskCell(page, 'Roof', 'Predecessors')).toHaveText('9,5SS-5 days');
  await expect(taskCell(page, 'Roof', 'Resource Names')).toContainText('Blockwork Masons[50%]');
  await page.getByRole('button', { name: 'Notes', exact: true }).click();
  await expect(notes).toHaveValue('Pour at night\nAsk for light');
  await page.keyboard.press('Escape');
  await undo(page).click();
  await expect(taskCell(page, 'Roof Slab', 'Duration')).toHaveText('15 days');
  // With one undo the history is empty again, so the edits from all pages went in as a single
  // step.
  await expect(undo(page)).toBeDisabled();
  await openTask(page, 'Roof Slab');
  await page.keyboard.press('Enter');
  await expect(dialog(page)).toHaveCount(0);
  await expect(undo(page)).toBeEnabled();
});

test('a refused dialog stays as it was typed, a half-typed date takes nothing away, and Escape drops all', async ({
  page,
}) => {
  await openBuildingInMsp(page);
  await openTask(page, 'Roof Slab');
  await turnTo(page, 'Advanced');
  // Saved first, so that the refused entry later has a date it could wrongly wipe out.
  await field(page, 'Deadline').fill('2026-06-30');
  await press(page, 'OK');
  await openTask(page, 'Roof Slab');
  await turnTo(page, 'Advanced');
  // No year is given, so OK is refused and the dialog stays open for the next steps.
  await field(page, 'Deadline').fill('30 June');
  await press(page, 'OK');
  await expect(dialog(page).getByRole('alert')).toContainText('Deadline needs a day, a month and a year');
  await turnTo(page, 'Predecessors');
  await field(page, 'Lag 1').fill('50%');
  await press(page, 'OK');
  await expect(dialog(page).getByRole('alert')).toHaveText('"50%" is not a lag. Use e.g. 2d or -1w.');
  await field(page, 'Lag 1').fill('1d');
  // No task answers to 99, which turns the name into a dash while the dialog is still open.
  await field(page, 'ID 1').fill('99');
  await expect(dialog(page).getByRole('button', { name: 'Task Name: —' })).toBeVisible();
  await turnTo(page, 'Advanced');
  await expect(field(page, 'Deadline')).toHaveValue('30-Jun-26');
  await page.keyboard.press('Escape');
  await expect(dialog(page)).toHaveCount(0);
  // The link is still plain 9: neither the lag of 1d nor the ID 99 got out of the dialog.
  await expect(taskCell(page, 'Roof Slab', 'Predecessors')).toHaveText('9');
});

test('dialogs open without a task or a project; Project Options holds the options of the one that is open', async ({
  page,
}) => {
  const openOptions = async () => {
    await ribbonTab(page, 'Project').click();
    await page.getByRole('button', { name: 'Options', exact: true }).click();
  };
  await startInMsp(page);
  await openOptions();
  await expect(dialog(page).getByRole('combobox', { name: 'New tasks created:' })).toBeDisabled();
  // Set while no project is open, and expected to be still checked after one has been opened.
  await field(page, 'Off (press F9 to calculate)').check();
  await press(page, 'OK');
  await openBuildingInMsp(page);
  await ribbonTab(page, 'Resource').click();
  await page.getByRole('button', { name: 'Information', exact: true }).click();
  await expect(dialog(page)).toContainText('Select a task in the sheet first.');
  await page.keyboard.press('Escape');
  await openOptions();
  await expect(field(page, 'Off (press F9 to calculate)')).toBeChecked();
  await turnTo(page, 'Advanced');
  await field(page, 'Tasks are critical if slack is less than or equal to (days):').fill('3');
  await turnTo(page, 'Display');
  // Pressed right after the page is turned, this Enter must not accept the dialog, since the
  // Symbol field is used next.
  await page.keyboard.press('Enter');
  await field(page, 'Symbol:').press('Enter');
  await openOptions();
  await turnTo(page, 'Advanced');
  await expect(field(page, 'Tasks are critical if slack is less than or equal to (days):')).toHaveValue('3');
});
