/*
 * Works through the dialogs for filters, for grouping and sorting, and for the bar chart options,
 * and checks what each keeps and when it takes effect. A filter is stored as soon as it is made
 * but reaches the table only by OK, grouping waits for OK as well, while curtains and notes are
 * kept as they are typed. Reloading the page or opening the building again shows what was stored
 * and what belongs to a project.
 */
import { expect, type Page, test } from '@playwright/test';
import { activityRows, dialogButton, fromMenu, openBuilding, startInP6 } from './p6-screen';
import { pressKeys } from './screen';

const filterBox = (page: Page, name: string) => page.getByRole('checkbox', { name: `Select ${name}`, exact: true });
/**
 * A condition that cannot be evaluated lets activities through and is marked with this picture,
 * whose name also gives the reason.
 */
const warnings = (page: Page) => page.getByRole('img', { name: /every activity passes/ });

test('a new filter is kept at once, applied only by OK, and taken out of the layout when deleted', async ({ page }) => {
  await openBuilding(page);
  await fromMenu(page, 'View', 'Filters…');
  await dialogButton(page, 'New...').click();
  await expect(dialogButton(page, 'OK')).toBeDisabled();
  // The focus is already in the name field of the new filter.
  await page.keyboard.type('Long');
  await page.getByLabel('Parameter 1').selectOption('Original Duration');
  await page.getByLabel('Operator 1').selectOption('is greater than');
  // The field expects a plain number of days, so "20d" is not understood.
  await page.getByPlaceholder('days').fill('20d');
  await expect(warnings(page)).toHaveAccessibleName(/cannot be read/);
  await page.getByLabel('Value 1').fill('20');
  await expect(warnings(page)).toHaveCount(0);
  // This OK belongs to the new filter. The Cancel after it closes the list, which keeps the filter
  // but does not apply it, so the milestone is still in the table.
  await dialogButton(page, 'OK').click();
  await expect(filterBox(page, 'Long')).toBeChecked();
  await dialogButton(page, 'Cancel').click();
  await expect(activityRows(page)).toContainText(['Notice to Proceed']);

  await fromMenu(page, 'View', 'Filters…');
  await filterBox(page, 'Long').check();
  await dialogButton(page, 'OK').click();
  // A list of patterns asks for exactly these rows, two and no more.
  await expect(activityRows(page)).toHaveText([/Mobile Crane Lifts/, /Scaffolding/]);

  await fromMenu(page, 'View', 'Filters…');
  await page.getByRole('dialog').getByText('Long', { exact: true }).dblclick();
  await page.getByRole('dialog', { name: 'Filter: Long' }).press('Escape');
  await dialogButton(page, 'Delete').click();
  // Deleting takes effect at once, even though the list is then left by Cancel, and the layout
  // goes back to showing its activities unfiltered.
  await page.getByRole('dialog', { name: 'Delete the filter "Long"?' }).getByRole('button', { name: 'OK' }).click();
  await expect(page.getByLabel('All Activities', { exact: true })).toBeChecked();
  await dialogButton(page, 'Cancel').click();
  await expect(activityRows(page)).toContainText(['Notice to Proceed']);
});

test('by keyboard and without a project, a lookahead is copied with its days from the data date', async ({ page }) => {
  await startInP6(page);
  await fromMenu(page, 'View', 'Filters…');
  await expect(page.getByLabel('All Activities', { exact: true })).toBeFocused();
  // Space folds up the group that contains Critical, and the next Space unfolds it. Three steps
  // down then reach the lookahead filter.
  await pressKeys(page, 'Tab', 'Tab', 'Space');
  await expect(filterBox(page, 'Critical')).toHaveCount(0);
  await pressKeys(page, 'Space', 'ArrowDown', 'ArrowDown', 'ArrowDown');
  // The list is one stop, so the highlight stays on the way to the buttons.
  await pressKeys(page, ...Array(7).fill('Tab'));
  await expect(dialogButton(page, 'Modify...')).toBeFocused();
  await expect(dialogButton(page, 'Paste')).toBeDisabled();
  // Modify... does not change the supplied filter but opens a copy. Its days are counted from the
  // data date, which is why the value is empty and DD+14 stands beside it.
  await pressKeys(page, 'Enter');
  await expect(page.getByLabel('Filter Name')).toHaveValue('Lookahead – next 2 weeks (copy)');
  await expect(page.getByLabel('Value 1')).toHaveValue('');
  await expect(page.getByText('DD+14')).toBeVisible();

  // The deleted row takes its button along, so the focus must move to the row before it and not
  // get lost.
  await page.getByLabel('Delete row 3').press('Enter');
  await expect(page.getByLabel('Delete row 2')).toBeFocused();
  await page.getByLabel('Filter Name').press('Enter');
  await expect(filterBox(page, 'Lookahead – next 2 weeks (copy)')).toBeFocused();
  await expect(page.getByTitle(/^start is less than or equal to DD\+14 and finish .* to DD$/)).toHaveCount(1);
  // The clipboard was empty before this, which is why Paste was disabled above. Pasting adds one
  // more "(copy)" to the name.
  await dialogButton(page, 'Copy').click();
  await dialogButton(page, 'Paste').click();
  await expect(filterBox(page, 'Lookahead – next 2 weeks (copy) (copy)')).toBeVisible();
});

test('grouping, styles and sorting reach the table on OK and outlast a reload', async ({ page }) => {
  const bands = page.locator('.gantt-row.wbs');
  await openBuilding(page);
  await fromMenu(page, 'View', 'Group and Sort…');
  await page.getByLabel('Group by level 1').selectOption('Activity Type');
  await page.getByLabel('Background level 1').fill('#123456');
  await page.getByLabel('Sort field 1').selectOption('Activity ID');
  await page.getByLabel('Sort order 1').selectOption('Descending');
  // Until OK the table keeps its old bands, whatever is chosen in the dialog.
  await expect(bands.first()).toContainText('Substructure');
  await dialogButton(page, 'OK').click();
  await expect(bands.last()).toContainText('Task');
  await expect(activityRows(page)).toContainText(['TW-020', 'TW-010', 'SW-120']);

  await fromMenu(page, 'View', 'Group and Sort…');
  // Default only changes what the dialog shows. After Cancel the chosen grouping is still stored,
  // as the check after the reload confirms.
  await dialogButton(page, 'Default').click();
  await expect(page.getByLabel('Group by level 1')).toHaveValue('wbs');
  await dialogButton(page, 'Cancel').click();
  await page.reload();
  await fromMenu(page, 'View', 'Group and Sort…');
  await expect(page.getByLabel('Group by level 1')).toHaveValue('type');
  await expect(page.getByLabel('Background level 1')).toHaveValue('#123456');
});

test('curtains and notes are kept as they are typed, and a note stays with its project', async ({ page }) => {
  const dialog = page.getByRole('dialog');
  const field = (name: string) => dialog.getByLabel(name, { exact: true });
  await openBuilding(page);
  await activityRows(page).filter({ hasText: 'SW-100' }).click();
  await fromMenu(page, 'View', 'Bar Chart Options…');
  await dialog.getByRole('button', { name: 'Add curtain' }).click();
  await expect(field('To 1')).toHaveValue('26-Apr-26');
  // The curtain may end on 20 April but not on 19 April. The alert explains why nothing is drawn,
  // and the entry itself stays.
  await field('To 1').fill('2026-04-19');
  await expect(dialog.getByRole('alert')).toContainText('is not drawn');
  await field('To 1').fill('2026-04-20');
  await expect(dialog.getByRole('alert')).toBeHidden();
  await dialog.getByRole('button', { name: 'Add text' }).click();
  // A date that is emptied does not remain so: once another field is filled in, the old date is
  // back.
  await field('Date 1').fill('');
  await field('Text 1').fill('Client refused');
  await expect(field('Date 1')).toHaveValue('20-Apr-26');
  await page.keyboard.press('Escape');
  await expect(page.locator('.gantt-body').getByText('Client refused')).toBeVisible();

  // Without its project the note is not listed, and what is done to other notes does not touch it.
  await page.reload();
  await fromMenu(page, 'View', 'Bar Chart Options…');
  // The curtain is listed without a project, unlike the note.
  await expect(field('To 1')).toHaveValue('20-Apr-26');
  await dialog.getByRole('button', { name: 'Add text' }).click();
  // The new text is number 1, so the note made for the building is not in this list. Deleting it
  // must leave the hidden one alone.
  await expect(field('Text 1')).toHaveValue('Note');
  await field('Text attachments').getByLabel('Delete row 1').click();
  await expect(dialog.getByRole('button', { name: 'Add text' })).toBeFocused();

  await openBuilding(page);
  await fromMenu(page, 'View', 'Bar Chart Options…');
  await expect(field('Text 1')).toHaveValue('Client refused');
  await expect(field('Text attachments')).toContainText('SW-100');
});
