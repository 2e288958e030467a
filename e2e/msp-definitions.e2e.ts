/*
 * Works with what a user defines in the layout modelled on Microsoft Project: recurring tasks,
 * custom fields and filters. Each test enters something wrong on the way and corrects it in the
 * same dialog, then changes or removes the definition and checks that the table follows. Results
 * are read from the rows and column headers, so they show what the user would see.
 */
import { expect, test } from '@playwright/test';
import { exampleProject } from '../src/core/schedule/example-project.fixture';
import {
  activeCell,
  choose,
  dialog,
  field,
  openBuildingInMsp,
  openProjectInMsp,
  press,
  ribbonTab,
  selected,
  taskCell,
  taskRow,
  taskRows,
  undo,
} from './msp-screen';
import { failOnPageErrors } from './screen';

test.beforeEach(failOnPageErrors);

test('a series of meetings comes under the summary task of the selected task, in one step', async ({ page }) => {
  await openBuildingInMsp(page);
  // The selection decides where the series goes: Excavation lies under Substructure, so the new
  // summary task has to come there too.
  await taskCell(page, 'Excavation', 'Task Name').click();
  await choose(page, 'Task', 'Recurring Task');
  await field(page, 'Task Name:').fill('Safety walk');
  await field(page, 'Duration:').fill('short');
  await field(page, 'Monthly').check();
  await field(page, 'Day of month').fill('45');
  // What is typed as an end is the end that counts.
  await field(page, 'End by').fill('2026-06-30');
  await page.keyboard.press('Enter');
  await expect(dialog(page).getByRole('alert')).toHaveText('"short" is not a duration.');
  // Only the duration is corrected. The dialog has stayed open and kept the other entries.
  await field(page, 'Duration:').fill('2h');
  await page.keyboard.press('Enter');

  await expect(selected(page)).toHaveText('Safety walk');
  await expect(page.getByText("Added 3 occurrences of 'Safety walk' under a recurring summary task.")).toBeVisible();
  // No month has a day 45, and the last occurrence falls on the last day of June. That is also the
  // date typed as the end, so the end itself is included.
  await expect(taskCell(page, 'Safety walk 3', 'Start')).toHaveText('Tue 30/06/26');
  const rows = await taskRows(page).locator('.msp-name').allTextContents();
  // Superstructure is the next summary task. A row above it has not been added at the end of the
  // project.
  expect(rows.indexOf('Safety walk')).toBeLessThan(rows.indexOf('Superstructure'));
  // A single undo has to remove the summary task together with its three occurrences.
  await undo(page).click();
  await expect(taskRow(page, 'Safety walk')).toHaveCount(0);
});

test('a custom field keeps its values and its column through a new name; a namesake begins empty', async ({ page }) => {
  // The project already has a field named Area, which the renaming further down runs into.
  await openProjectInMsp(page, exampleProject({ A1: { name: 'Dig', userFields: { Area: 'North' } } }));
  await taskCell(page, 'Dig', 'Task Name').click();
  // Found by its position, the tenth cell of the row, and not by a heading, so it remains the same
  // cell while the column changes its name.
  const custom = taskRow(page, 'Dig').locator('.msp-td').nth(9);
  const column = (name: string) => page.getByRole('columnheader', { name, exact: true });
  const openFields = () => choose(page, 'Project', 'Custom Fields');

  await openFields();
  await expect(field(page, 'Name:')).toBeFocused();
  await page.keyboard.type('Zone');
  await page.keyboard.press('Enter');
  await press(page, 'OK');
  await expect(column('Zone')).toBeInViewport();
  await expect(activeCell(page)).toBeInViewport();
  // Typed without clicking a cell: closing the dialog must leave the new column's cell of the
  // selected task active.
  await page.keyboard.type('East');
  await page.keyboard.press('Enter');
  await expect(custom).toHaveText('East');

  // What filters by the field goes on doing so.
  await ribbonTab(page, 'View').click();
  const filters = page.getByRole('combobox', { name: 'Filter', exact: true });
  await filters.selectOption('New Filter…');
  await field(page, 'Field Name 1').focus();
  await field(page, 'Field Name 1').selectOption('Zone');
  await field(page, 'Value 1').fill('East');
  await press(page, 'Apply');

  await openFields();
  await dialog(page).getByRole('gridcell', { name: 'Zone' }).click();
  // The name is taken by the field from the project, so it is refused and the dialog waits for
  // another.
  await field(page, 'Rename:').fill('Area');
  await page.keyboard.press('Enter');
  await expect(dialog(page).getByRole('alert')).toHaveText("Two fields are named 'Area'.");
  await field(page, 'Rename:').fill('Site');
  await page.keyboard.press('Enter');
  await expect(column('Site')).toBeVisible();
  await expect(column('Zone')).toHaveCount(0);
  // The filter for East is still on, so this row is visible only if the filter has followed the
  // field to its new name. The value must have moved along as well.
  await expect(custom).toHaveText('East');
  await undo(page).click();
  await expect(column('Zone')).toBeVisible();
  await expect(custom).toHaveText('East');
  await ribbonTab(page, 'View').click();
  // The last check reads this row without the value East, so the filter for it has to be lifted
  // first.
  await filters.selectOption('[No Filter]');

  await openFields();
  await dialog(page).getByRole('gridcell', { name: 'Zone' }).click();
  // Not for the task behind.
  await page.keyboard.press('Delete');
  await press(page, 'Delete Field');
  // The same name as the deleted field. Its old value must not come back, so the cell that held
  // East is expected to be empty.
  await field(page, 'Name:').fill('Zone');
  await page.keyboard.press('Enter');
  await press(page, 'OK');
  await expect(column('Zone')).toBeVisible();
  await expect(custom).toHaveText('');
});

test('an own filter is offered once it is saved, shows its tasks, is renamed while it does, and goes', async ({
  page,
}) => {
  await openBuildingInMsp(page);
  await ribbonTab(page, 'View').click();
  const filters = page.getByRole('combobox', { name: 'Filter', exact: true });
  // Looked up afresh at each check, so it follows the selection through saving, renaming and
  // deleting.
  const chosen = filters.locator('option:checked');
  // The empty rows below the tasks are left out, as they would add empty names to the lists
  // compared below.
  const names = page.locator('.msp-row:not(.blank) .msp-name');
  await filters.selectOption('New Filter…');
  await field(page, 'Value 1').fill('slab');
  await press(page, 'Add row');
  await expect(field(page, 'And/Or 2')).toBeFocused();
  // April has 30 days, so this has the right form but is no date. The error names the field, and
  // the corrected value is accepted in the same dialog.
  await field(page, 'Value 2').fill('31/04/26');
  await press(page, 'Apply');
  await expect(dialog(page).getByRole('alert')).toHaveText('Start: "31/04/26" is not a date. Type it as dd/mm/yy.');
  await field(page, 'Value 2').fill('30/04/26');
  await press(page, 'Save');
  await filters.selectOption('Filter 1');
  // Only Roof Slab meets both conditions. Superstructure has no "slab" in its name and is shown as
  // the summary task above it.
  await expect(names).toHaveText(['Superstructure', 'Roof Slab']);
  await expect(chosen).toHaveText('Filter 1');

  await filters.selectOption("Edit 'Filter 1'…");
  await field(page, 'Name:').fill('Late slabs');
  // The last row holds the condition on the start. Without it every slab fits, so the two earlier
  // ones and their summary task Substructure join the list.
  await dialog(page).getByRole('button', { name: 'Delete row' }).last().click();
  await press(page, 'Save');
  await expect(names).toHaveText(['Substructure', 'Ground Floor Slab', 'Superstructure', 'Level 1 Slab', 'Roof Slab']);
  // The filter is in use while it is renamed, so the selection has to move to the new name and not
  // fall back.
  await expect(chosen).toHaveText('Late slabs');

  await filters.selectOption("Edit 'Late slabs'…");
  await press(page, 'Delete');
  // Excavation has no "slab" in its name, so seeing it again proves that the deleted filter no
  // longer hides tasks.
  await expect(taskRow(page, 'Excavation')).toBeVisible();
  await expect(chosen).toHaveText('[No Filter]');
});
