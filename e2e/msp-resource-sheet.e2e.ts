/*
 * Tests the resource sheet of the MSP screen: typing resources and rates, deleting them, and
 * printing the list. Three small locators find the sheet, its rows and a row by name. The first
 * test follows a rate from the sheet through the information dialog to the cost of a task. The
 * second is concerned with where keys go: tasks selected in another view must stay untouched while
 * resources are deleted, restored and deleted again.
 */
import { expect, type Page, test } from '@playwright/test';
import { exampleProject, exampleResource } from '../src/core/schedule/example-project.fixture';
import {
  choose,
  dialog,
  field,
  openBuildingInMsp,
  openProjectInMsp,
  ribbonTab,
  taskCell,
  taskRows,
  turnTo,
  typeCells,
  undo,
} from './msp-screen';
import { failOnPageErrors, keepPrintDialogOpen, press } from './screen';

test.beforeEach(failOnPageErrors);

const sheet = (page: Page) => page.getByRole('treegrid', { name: 'Resource sheet' });
const resources = (page: Page) => sheet(page).locator('.msp-row');
/**
 * Matches part of the text and ignores case, so a name must not occur within another row of the
 * sheet.
 */
const resourceRow = (page: Page, name: string) => resources(page).filter({ hasText: name });

test('resources are typed one after the other, and a rate that comes later reaches the costs of tasks', async ({
  page,
}) => {
  await openBuildingInMsp(page);
  await taskCell(page, 'Level 2 Columns', 'Resource Names').click();
  // The name is typed into the task first, which creates the resource without a rate. Its price is
  // given later in the sheet.
  await typeCells(page, 'Surveyor Enter');

  await choose(page, 'Resource', 'Add Resources');
  // Enter after a name goes on to the next row, Tab to the next column. For Sand, 'm' is completed
  // to Material and 'm3' becomes its unit.
  await typeCells(page, 'Crane operator Enter', 'Sand Tab', 'm Tab', 'm3 Tab');
  // Type and initials are filled in without being typed; the cells follow one another without a
  // space in the row's text.
  await expect(resourceRow(page, 'Crane operator')).toContainText('WorkCRA');
  await expect(resourceRow(page, 'Sand')).toContainText('Materialm3SAN');
  await resourceRow(page, 'Crane operator').getByText('Prorated').dblclick();
  await sheet(page).getByLabel('Accrue At of Crane operator').selectOption('End');
  await expect(resourceRow(page, 'Crane operator')).toContainText('End');

  await resourceRow(page, 'Surveyor').getByText('0.00/hr').first().click();
  await typeCells(page, '1,200 Enter');
  await expect(resourceRow(page, 'Surveyor')).toContainText('1,200.00/hr');
  // Enter has moved the active cell one row down, so the way back to Surveyor is one step up.
  // Information would open for another row otherwise.
  await page.keyboard.press('ArrowUp');
  await press(page, 'Information');
  await field(page, 'Max. units (%):').fill('50');
  await turnTo(page, 'Costs');
  await expect(field(page, 'Standard rate:')).toHaveValue('1,200');
  await field(page, 'Standard rate:').fill('1.2.3');
  await press(page, 'OK');
  // A rate that cannot be read keeps the dialog open with its other entries, so the 50% from the
  // first tab is still there to be saved with the corrected rate.
  await expect(dialog(page).getByRole('alert')).toHaveText('"1.2.3" is not a number.');
  await field(page, 'Standard rate:').fill('10');
  await page.keyboard.press('Enter');
  await expect(resourceRow(page, 'Surveyor')).toContainText('50%10.00/hr');

  await press(page, 'Gantt Chart');
  await taskCell(page, 'Level 2 Columns', 'Task Name').dblclick();
  await turnTo(page, 'Resources');
  // At 10.00 an hour, 800.00 stands for 80 hours of work. The assignment was made before the rate
  // existed, so its cost must have been worked out again.
  await expect(dialog(page).getByRole('row').last()).toContainText('800.00');
});

test('in the resource sheet the selected resource is deleted, never the tasks selected elsewhere', async ({ page }) => {
  await openBuildingInMsp(page);
  await taskCell(page, 'Excavation', 'Task Name').click();
  // Counted now and compared at the very end, after the deletions in the resource sheet.
  const tasks = await taskRows(page).count();
  await choose(page, 'Resource', 'Add Resources');
  // No resource has been selected yet, but a task in the Gantt Chart has. The keys are tried here
  // and again after a click on the status bar, which takes the focus out of the sheet.
  for (const key of ['Delete', 'Control+X', 'Insert']) await page.keyboard.press(key);
  await page.locator('.msp-status').click();
  for (const key of ['Delete', 'Control+X', 'Insert']) await page.keyboard.press(key);
  await ribbonTab(page, 'Task').click();
  for (const name of ['Cut', 'Indent Task']) {
    await expect(page.getByRole('button', { name, exact: true })).toBeDisabled();
  }
  // Undo being disabled proves that none of these keys changed the project.
  await expect(undo(page)).toBeDisabled();

  const count = await resources(page).count();
  await resourceRow(page, 'Scaffolders').getByText('Scaffolders').click();
  await page.keyboard.press('F2');
  // While a cell is being edited, Delete belongs to its text. Escape ends the editing, and the
  // same key then means the resource.
  await page.keyboard.press('Delete');
  await page.keyboard.press('Escape');
  await page.keyboard.press('Delete');
  await expect(dialog(page)).toContainText(/^This resource has \d+ assignments?\. Delete it and its assignments\?/);
  await page.keyboard.press('Escape');
  await expect(undo(page)).toBeDisabled();
  // What they have recorded keeps them in the list until they are deleted again.
  await page.keyboard.press('Delete');
  await page.keyboard.press('Enter');
  await expect(page.locator('.msp-status')).toContainText('that it has recorded stays');
  // The first deletion takes what is still to be done and leaves the row in place. The second asks
  // again and removes the row together with what was recorded.
  await expect(resources(page)).toHaveCount(count);
  await page.keyboard.press('Delete');
  await expect(dialog(page)).toContainText('that it has recorded goes with it.');
  await page.keyboard.press('Enter');
  await expect(resources(page)).toHaveCount(count - 1);
  await expect(sheet(page).locator('.selected')).toHaveCount(0);

  // The dialog of a resource that is deleted under it goes, and gives the keys back.
  await undo(page).click();
  await resourceRow(page, 'Scaffolders').getByText('Scaffolders').click();
  await page.keyboard.press('Shift+F2');
  // Redo repeats the deletion that was just undone, while the dialog of that resource is open.
  await dialog(page).getByRole('button', { name: 'Cancel' }).press('Control+y');
  await expect(dialog(page)).toHaveCount(0);
  await expect(sheet(page)).toBeFocused();

  await press(page, 'Gantt Chart');
  await expect(taskRows(page)).toHaveCount(tasks);
});

test('a view opened from the status bar by a key has the keys, and all resources are printed', async ({ page }) => {
  await keepPrintDialogOpen(page);
  const names = Array.from({ length: 120 }, (_, place) => `Crew ${place}`);
  await openProjectInMsp(
    page,
    exampleProject({ A: {} }, [], { resources: names.map((name) => exampleResource(name, { name })) }),
  );
  await page.locator('.msp-status').getByRole('button', { name: 'Resource Sheet' }).press('Enter');
  await expect(sheet(page)).toBeFocused();
  await page.keyboard.press('Control+p');
  await expect(page.locator('body')).toHaveClass(/printing/);
  const printed = page.locator('.paper-sheet .msp-row');
  // With a list of names, the printed rows must contain them in this order, from 'Crew 0' to 'Crew
  // 119'.
  await expect(printed).toContainText(names);
});
