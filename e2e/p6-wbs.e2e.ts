/*
 * Edits the work breakdown structure of the sample building in the WBS window and follows the
 * effects into the activity table and the details pane. Elements are addressed by their path of
 * codes, through nameOf, and a click on that field selects the element which the tools above the
 * table then act on. The steps of the first test build on each other: the order and the elements
 * left by one are what the next starts from.
 */
import { expect, type Page, test } from '@playwright/test';
import { openBuilding, p6Status, paneTool, showWindow } from './p6-screen';
import { failOnPageErrors } from './screen';

test.beforeEach(failOnPageErrors);

const elements = (page: Page) => page.getByRole('grid', { name: 'WBS', exact: true }).locator('tbody tr');
const nameOf = (page: Page, path: string) => page.getByRole('textbox', { name: `WBS Name of ${path}`, exact: true });
const bands = (page: Page) => page.locator('.p6t-row.band');

test('a WBS is built, moved and taken down, and the activities follow', async ({ page }) => {
  await openBuilding(page);
  await showWindow(page, 'WBS');
  await expect(elements(page)).toHaveCount(4);

  await test.step('two new elements, one below the other', async () => {
    // Add puts the cursor into the name of the new element, so the text can be typed right away.
    // The sample has four elements, which makes Roof 5 and Skylights 6.
    for (const name of ['Roof', 'Skylights']) {
      await paneTool(page, 'Add').click();
      await page.keyboard.type(name);
    }
    await paneTool(page, 'Move right (indent)').click();
    // An element keeps its own code when it moves, so Skylights below Roof is 5.6 and not 5.1.
    await expect(nameOf(page, '5.6')).toHaveValue('Skylights');
    await paneTool(page, 'Move left (outdent)').click();
    await expect(nameOf(page, '6')).toHaveValue('Skylights');
    // Indented once more so that Roof holds an element, which the next step needs for its refusal.
    await paneTool(page, 'Move right (indent)').click();
  });

  await test.step('an element that holds others is not deleted', async () => {
    await nameOf(page, '5').click();
    await paneTool(page, 'Delete').click();
    await expect(p6Status(page)).toContainText('Delete or move the child WBS elements first.');
  });

  await test.step('the activity table has the order of the window', async () => {
    await nameOf(page, '4').click();
    // Three moves take the fourth element to the top. Its code does not follow its place, so it is
    // still found as 4 afterwards.
    for (let moves = 0; moves < 3; moves++) await paneTool(page, 'Move up').click();
    await showWindow(page, 'Activities');
    await expect(bands(page).first()).toContainText('Temporary Works');
    await showWindow(page, 'WBS');
  });

  await test.step('activities of a deleted element stay, and undo brings it back with its details', async () => {
    await nameOf(page, '4').click();
    // Chosen just before the deletion, to show below that undo restores the details along with the
    // element.
    await page.getByLabel('Status').selectOption('Planned');
    await paneTool(page, 'Delete').click();
    await expect(page.getByRole('dialog')).toContainText('Delete WBS 4? Its 3 activities move to the parent.');
    await page.getByRole('button', { name: 'OK', exact: true }).click();
    // Four elements and two new ones, less the deleted one. The count of 14 activities further
    // down shows that its three were moved, not lost.
    await expect(elements(page)).toHaveCount(5);
    await expect(paneTool(page, 'Delete')).toBeDisabled();
    await showWindow(page, 'Activities');
    await expect(bands(page).filter({ hasText: 'Temporary Works' })).toHaveCount(0);
    await expect(page.locator('.p6t-count')).toHaveText('14 of 14 activities');

    await page.getByRole('navigation', { name: 'Commands' }).getByRole('button', { name: 'Undo' }).click();
    await expect(bands(page).first()).toContainText('Temporary Works');
    await showWindow(page, 'WBS');
    await nameOf(page, '4').click();
    await expect(page.getByLabel('Status')).toHaveValue('planned');
  });
});

test('what is no budget is not stored, and an emptied one is none', async ({ page }) => {
  await openBuilding(page);
  await showWindow(page, 'WBS');
  const budget = page.getByRole('textbox', { name: 'Original Budget of 1', exact: true });
  // The amount in this column follows the budget while it is being typed, so it tells what has
  // been stored before the field is left.
  const current = elements(page).first().locator('td').nth(4);
  await budget.click();
  await page.keyboard.type('2500');
  await expect(current).toHaveText('2.5k');
  await budget.blur();
  await expect(budget).toHaveValue('2,500');
  await budget.press('Control+a');
  // A lone minus is not yet a number and leaves the 2,500 in force. With the 7 it becomes a
  // negative amount, which is no budget, and the figure drops to 0.0.
  await page.keyboard.type('-');
  await expect(current).toHaveText('2.5k');
  await page.keyboard.type('7');
  await expect(current).toHaveText('0.0');
  await budget.press('Control+a');
  await page.keyboard.press('Delete');
  // Selecting the element takes the focus out of the field. An emptied budget then stays empty
  // instead of turning into a zero.
  await nameOf(page, '1').click();
  await expect(budget).toHaveValue('');
});

test('the milestones of an element say how much of it is earned, and of what lies below it', async ({ page }) => {
  await openBuilding(page);
  await showWindow(page, 'WBS');
  await nameOf(page, '1').click();
  const details = page.locator('.p6-panedetails');
  await details.getByRole('tab', { name: 'WBS Milestones' }).click();
  for (const name of ['Design', 'Permit', 'Piles', 'Raft']) {
    await details.getByRole('button', { name: 'Add', exact: true }).click();
    await page.keyboard.type(name);
  }
  // One of four milestones is done, and they count alike, which makes 25.0%.
  await details.getByLabel('Permit done').check();
  await details.getByRole('tab', { name: 'Earned Value' }).click();
  await details.getByLabel('WBS milestones percent complete').check();
  await expect(details).toContainText('Performance % Complete: 25.0%');
  // Milestones do not move dates, so they must not raise the notice that the schedule was edited.
  await expect(page.getByText('The schedule has been edited.')).toBeHidden();

  await nameOf(page, '2').click();
  // Element 2 goes below element 1 and has no milestones of its own. It shows the setting and the
  // 25.0% of the element above it.
  await paneTool(page, 'Move right (indent)').click();
  await details.getByRole('tab', { name: 'Earned Value' }).click();
  await expect(details.getByLabel('WBS milestones percent complete')).toBeChecked();
  await expect(details).toContainText('Performance % Complete: 25.0%');
});
