/*
 * Presses save or F9 while a cell or field is still being edited, and checks that the typed text
 * is taken first. A text that is refused must hold the save back, stay in its field and keep the
 * focus. saveTyped plays that round for the editors of both layouts, and the version number in the
 * message proves how many saves went through. Each test therefore counts its versions on from 1.
 */
import { expect, type Locator, type Page, test } from '@playwright/test';
import { exampleProject, exampleResource } from '../src/core/schedule/example-project.fixture';
import { message, openProjectInMsp, ribbonTab, taskCell, taskRows, typeCells } from './msp-screen';
import { activityRow, openProject, p6Status, startInP6 } from './p6-screen';
import { failOnPageErrors, pressKeys } from './screen';

test.beforeEach(failOnPageErrors);

/**
 * Both tests open this project. The ID of activity B serves as the one already in use, and the
 * crane gives the resource sheet a rate to edit.
 */
const project = exampleProject({ A: {}, B: {} }, ['A FS B'], { resources: [exampleResource('Crane')] });
const editor = (page: Page) => page.locator('.cell-edit');

/** Types a text that cannot be taken and tries to save, then mends it and saves: the next version has it. */
async function saveTyped(
  page: Page,
  typed: { field: Locator; bad: string; refusal: string | RegExp; good: string; version: number },
): Promise<void> {
  const { field, bad, refusal, good, version } = typed;
  // The keys go to the focused element, so the caller must have selected the cell or opened its
  // field beforehand.
  await page.keyboard.type(bad);
  await page.keyboard.press('Control+s');
  // The refusal may stand in more than one place, and a locator that matches several elements
  // would fail without first().
  await expect(page.getByText(refusal).first()).toBeVisible();
  await expect(field).toBeFocused();
  await expect(field).toHaveValue(bad);
  await pressKeys(page, 'Control+a');
  await page.keyboard.type(good);
  await page.keyboard.press('Control+s');
  // The refused attempt must not have stored anything: had it done so, the number would be one
  // higher than the caller expects.
  await expect(page.getByText(`(version ${version}).`)).toBeVisible();
}

test('saving takes what is being typed in the Project layout, and waits while that is refused', async ({ page }) => {
  await openProjectInMsp(page, project);
  await taskCell(page, 'Activity A', 'Duration').click();
  await saveTyped(page, { field: editor(page), bad: '5x', refusal: '"5x" is not a duration.', good: '5d', version: 1 });
  await expect(taskCell(page, 'Activity A', 'Duration')).toHaveText('5 days');

  // The new task keeps the keys, for its other cells.
  await pressKeys(page, 'Control+ArrowDown', 'ArrowDown');
  await taskCell(page, 'Activity B', 'Task Name').click();
  // This goes to the empty row below the last task, where a typed name makes a new one.
  await pressKeys(page, 'ArrowDown');
  await page.keyboard.type('Paint');
  // F9 takes the name and schedules, and Tab must still go on from the name to the duration, where
  // '3d' is typed next.
  await pressKeys(page, 'F9', 'Tab');
  await expect(message(page)).toContainText('Scheduled');
  await typeCells(page, '3d Enter');
  await expect(taskCell(page, 'Paint', 'Duration')).toHaveText('3 days');

  // Enter goes on from what was taken; typing there would be in place of it.
  await taskCell(page, 'Paint', 'Task Name').click();
  await pressKeys(page, 'ArrowDown');
  await page.keyboard.type('Clean');
  await pressKeys(page, 'F9');
  await expect(taskCell(page, 'Clean', 'Duration')).toBeVisible();
  // F9 has already taken 'Clean', so Enter only has to move down. If it stayed on the row, 'Hand
  // over' would overwrite that name and the list below would lack a task.
  await pressKeys(page, 'Enter');
  await typeCells(page, 'Hand over Enter');
  await expect(taskRows(page)).toContainText(['Activity A', 'Activity B', 'Paint', 'Clean', 'Hand over']);

  await ribbonTab(page, 'View').click();
  await page.getByRole('checkbox', { name: 'Details' }).check();
  await taskCell(page, 'Activity B', 'Task Name').click();
  const duration = page.getByRole('region', { name: 'TASK FORM' }).getByRole('textbox', { name: 'Duration:' });
  // The field has to be empty and focused, since saveTyped types at the cursor and then expects
  // nothing but the bad text in it.
  await duration.fill('');
  await saveTyped(page, { field: duration, bad: '2x', refusal: '"2x" is not a duration.', good: '2d', version: 2 });
  await expect(taskCell(page, 'Activity B', 'Duration')).toHaveText('2 days');

  await page.locator('.msp-ribbon').getByRole('button', { name: 'Resource Sheet' }).click();
  await page.locator('.resource-sheet').getByText('0.00/hr').first().click();
  await saveTyped(page, {
    field: editor(page),
    bad: '1.2.3',
    refusal: 'not a valid Std. Rate',
    good: '40',
    version: 3,
  });
  await expect(page.locator('.resource-sheet')).toContainText('40.00/hr');
});

test('saving and F9 take what is being typed in the P6 layout, and wait while that is refused', async ({ page }) => {
  await startInP6(page);
  await openProject(page, project);
  await activityRow(page, 'Activity A').locator('.p6t-td').first().click();
  await pressKeys(page, 'F2');
  // B is a good ID in itself and is refused only because the other activity has it.
  await saveTyped(page, { field: editor(page), bad: 'B', refusal: 'already used', good: 'A10', version: 1 });
  await pressKeys(page, 'F2');
  await page.keyboard.type('A20');
  await pressKeys(page, 'F9');
  await expect(page.getByRole('dialog', { name: 'Schedule' })).toBeVisible();
  // The new ID is already in the table while the dialog is open, so F9 has taken it before asking
  // how to schedule.
  await expect(activityRow(page, 'A20')).toBeVisible();
  await pressKeys(page, 'Escape');

  const id = page.locator('.details-id input');
  await id.fill('B');
  await page.keyboard.press('Control+s');
  await expect(p6Status(page)).toContainText('Save has to wait: what stands in the marked field cannot be taken.');
  await expect(id).toHaveValue('B');
  await id.fill('A30');
  await page.keyboard.press('Control+s');
  // Only the second save with a good ID counts. Neither F9, which took A20, nor the refused save
  // has made a version.
  await expect(p6Status(page)).toContainText('(version 2).');
});
