/*
 * Tests how resources are levelled and assigned to tasks in the MSP screen. The first test levels
 * two tasks that compete for one crew and follows their dates through a change of order, an edit
 * and the clearing. The others use the Assign Resources dialog, together with the cell in the
 * sheet and Task Information, and compare what these places show about the same assignment. Most
 * of them select the task in the sheet first, since the dialog works on that selection.
 */
import { expect, test } from '@playwright/test';
import { exampleAssignment, exampleProject, exampleResource } from '../src/core/schedule/example-project.fixture';
import {
  activeCell,
  choose,
  dialog,
  field,
  message,
  openBuildingInMsp,
  openProjectInMsp,
  ribbonTab,
  taskCell,
  turnTo,
  typeCells,
  undo,
} from './msp-screen';
import { failOnPageErrors, press, row } from './screen';

test.beforeEach(failOnPageErrors);

test('levelled dates last through edits, until the leveling is cleared', async ({ page }) => {
  // A full week of 40 hours, none of it done yet. Both tasks get it from the same crew and have no
  // link between them, so they collide in the week of 9 March.
  const week = { budgetQty: 40, remainingQty: 40 };
  const project = exampleProject({ A: { name: 'Dig' }, B: { name: 'Pour', priority: 900 } }, [], {
    resources: [exampleResource('crew', { name: 'Crew' })],
    assignments: [exampleAssignment('A', 'crew', week), exampleAssignment('B', 'crew', week)],
  });
  await openProjectInMsp(page, project);
  const start = (task: string) => taskCell(page, task, 'Start');
  await page.keyboard.press('F9');
  await ribbonTab(page, 'Resource').click();
  await press(page, 'Next Overallocation');
  await expect(message(page)).toContainText('Crew is overallocated on 09-Mar-26.');
  // The command also moves the active cell to a task that takes part in the collision.
  await expect(activeCell(page)).toHaveText('Dig');

  // Nobody has a limit until the one that is shown has been typed.
  await choose(page, 'Resource', 'Add Resources');
  await row(page, 'Crew').click();
  await press(page, 'Information');
  // Typing the value makes it a real limit, even though 100 may already be what the field shows.
  await field(page, 'Max. units (%):').fill('100');
  await press(page, 'OK');
  await choose(page, 'View', 'Gantt Chart');
  await choose(page, 'Resource', 'Level All');
  await expect(message(page)).toContainText('Levelled. Project finish 20-Mar-26.');
  // In the first order Dig keeps its week and Pour waits until Monday 16 March, ending on Friday
  // the 20th.
  await expect(start('Pour')).toHaveText('Mon 16/03/26');

  await press(page, 'Leveling Options');
  // By priority, Pour with 900 goes first and Dig is the one that waits. The dates swap although
  // Dig stands above it in the sheet.
  await dialog(page).getByLabel('Leveling order:').selectOption('Priority, Standard');
  await dialog(page).getByRole('button', { name: 'Level All' }).click();
  await expect(dialog(page)).toHaveCount(0);
  await expect(start('Dig')).toHaveText('Mon 16/03/26');
  await taskCell(page, 'Pour', 'Duration').click();
  // Six days from 9 March end on Monday the 16th, so Dig moves on to the 17th. Nobody levels
  // again: the order found before is kept when the project is recalculated.
  await typeCells(page, '6d Enter');
  await expect(start('Dig')).toHaveText('Tue 17/03/26');

  await press(page, 'Clear Leveling');
  // Both tasks are back in the same week, which is why an overallocation is found again.
  await expect(start('Dig')).toHaveText('Mon 09/03/26');
  await press(page, 'Next Overallocation');
  await expect(message(page)).toContainText('Crew is overallocated on');
});

test('resources are assigned, changed, removed and made one after the other', async ({ page }) => {
  await openBuildingInMsp(page);
  await taskCell(page, 'Roof Slab', 'Task Name').click();
  await page.keyboard.press('Alt+F10');
  // Hides the imported helper of the same name, since here just the rows within the dialog are
  // meant. The tests further down do the same.
  const row = (name: string) => dialog(page).getByRole('row').filter({ hasText: name });
  const names = taskCell(page, 'Roof Slab', 'Resource Names');
  await row('Concrete Gang').click();
  await expect(dialog(page).getByLabel('Units')).toHaveValue('600%');
  // The units are typed while Concrete Gang is selected but not applied to it. The double click on
  // Blockwork Masons then assigns that resource with the 50% that stands in the field.
  await dialog(page).getByLabel('Units').fill('50');
  await row('Blockwork Masons').dblclick();
  await expect(row('Blockwork Masons')).toContainText('50%');
  await expect(names).toContainText('Blockwork Masons[50%]');
  // The filter finds 'mas' within Masons. The selected row stays in the list, and Remove works on
  // it.
  await dialog(page).getByLabel('Filter resources').fill('mas');
  await expect(row('Scaffolders')).toHaveCount(0);
  await dialog(page).getByRole('button', { name: 'Remove' }).click();
  await expect(row('Blockwork Masons')).not.toContainText('✔');
  // The key would mean the task behind the dialog.
  await row('Blockwork Masons').click();
  await page.keyboard.press('Delete');

  await dialog(page).getByLabel('Filter resources').fill('');
  // Two names at once: Painter does not exist and is made with 25%, while 'scaffolders' finds the
  // existing Scaffolders in spite of the small letter.
  await dialog(page).getByLabel('New resource').fill('Painter[25%], scaffolders');
  await page.keyboard.press('Enter');
  await expect(dialog(page).getByLabel('New resource')).toHaveValue('');
  await expect(row('Painter')).toContainText('25%');
  await expect(row('Scaffolders')).toContainText('✔');
  await dialog(page).getByLabel('Units').press('Enter');
  await expect(dialog(page)).toHaveCount(0);
  // A single undo takes back the whole entry from the field for new resources.
  await undo(page).click();
  await expect(names).not.toContainText('Painter');
});

test('the quantity of a material is typed in its cell, in Assign Resources and in Task Information', async ({
  page,
}) => {
  const resources = [
    exampleResource('Mason', { name: 'Mason' }),
    exampleResource('Concrete', { name: 'Concrete', type: 'material', unit: 'm3', pricePerUnit: 120 }),
  ];
  await openProjectInMsp(page, exampleProject({ A: { name: 'Pour' } }, [], { resources }));
  const names = taskCell(page, 'Pour', 'Resource Names');
  await names.click();
  // Typed without a unit, the quantity is shown with the one that the resource has.
  await typeCells(page, 'Concrete[80] Enter');
  await expect(names).toHaveText('Concrete[80 m3]');

  await names.click();
  await page.keyboard.press('Alt+F10');
  const row = (name: string) => dialog(page).getByRole('row').filter({ hasText: name });
  await row('Concrete').click();
  await expect(field(page, 'Units')).toHaveValue('80 m3');
  // A comma is read as the decimal point. 90.5 m3 at 120 makes the 10,860.00 expected in the row.
  await field(page, 'Units').fill('90,5');
  await dialog(page).getByRole('button', { name: 'Assign', exact: true }).click();
  await expect(row('Concrete')).toContainText('90.5 m310,860.00');
  await row('Mason').dblclick();
  // Mason starts at 100%; the quantity typed for the material must not carry over to a resource
  // that works by time.
  await expect(row('Mason')).toContainText('100%');
  await dialog(page).getByRole('button', { name: 'Close' }).last().click();

  await page.keyboard.press('Shift+F2');
  await turnTo(page, 'Resources');
  // The raised ³ is accepted for a unit that is written 'm3', and the cell goes on showing the
  // unit of the resource.
  await field(page, 'Units 1').fill('100 m³');
  await press(page, 'OK');
  await expect(names).toHaveText('Concrete[100 m3],Mason');
  await choose(page, 'View', 'Resource Usage');
  // The usage view must give the same quantity with its unit, 100 m3, and not convert it to hours.
  await expect(page.getByRole('row').filter({ hasText: 'Concrete' })).toHaveText(/^Concrete100 m3Work[\d.]+$/);
});

test('whoever leaves a task midway is no longer listed, and who comes to it gets what is left', async ({ page }) => {
  await openBuildingInMsp(page);
  const names = taskCell(page, 'Level 1 Slab', 'Resource Names');
  await names.click();
  await page.keyboard.press('Alt+F10');
  const row = (name: string) => dialog(page).getByRole('row').filter({ hasText: name });
  await row('Concrete Gang').click();
  // The task is already under way, so removing the gang ends its part in what is left. It
  // disappears from the names, while its row in Task Usage is looked for at the end.
  await dialog(page).getByRole('button', { name: 'Remove' }).click();
  await expect(row('Concrete Gang')).not.toContainText('✔');
  // Of 15 days, 36 hours are left.
  await row('Blockwork Masons').dblclick();
  // The new resource gets just the remaining 36 hours. At 1,620.00 that is 45.00 an hour.
  await expect(row('Blockwork Masons')).toContainText('100%1,620.00');
  await expect(names).toHaveText('Formwork Carpenters[600%],Concrete C40/50[66.96 m3],Blockwork Masons');
  await dialog(page).getByRole('button', { name: 'Close' }).last().click();
  await press(page, 'Task Usage');
  const gang = page.getByRole('row').filter({ hasText: 'Concrete Gang' });
  // The figure 544.32 is still listed for the gang in one row, so what it did before leaving has
  // not been lost.
  await expect(gang.filter({ hasText: '544.32' })).toHaveCount(1);
});
