/*
 * Follows one document from its creation through assignment and review to its complete undoing,
 * working by keyboard once the activity is chosen. The dialog and the pane below the table show
 * the same document, so results are checked in both. Each undo relies on the exact order of the
 * edits before it.
 */
import { expect, test } from '@playwright/test';
import { keyboardOn } from './hands';
import { activityRows, dialogButton, openBuilding } from './p6-screen';
import { failOnPageErrors, stopDate } from './screen';

test.beforeEach(failOnPageErrors);

test('a document is made, assigned and reviewed by keyboard, and all of it can be undone', async ({ page }) => {
  await stopDate(page);
  await openBuilding(page);
  const { keyboard } = page;
  const { press, choose } = keyboardOn(page);
  await activityRows(page).first().click();
  const pane = page.locator('.p6-lowerbody');
  // End goes to the last tab, which is the one with the documents.
  await page.locator('.p6-tabs .active').press('End');
  await expect(pane).toContainText('No assigned documents yet.');

  await press(pane.getByRole('button', { name: 'New document' }));
  const box = page.getByRole('dialog');
  await expect(box.getByLabel('Title')).toBeFocused();
  await keyboard.type('Method statement');
  // The name of the dialog follows the title as it is typed.
  await expect(box).toHaveAccessibleName('Work Product / Document – Method statement');
  await expect(dialogButton(page, 'Open Document')).toBeHidden();
  await box.getByLabel('Public Location').focus();
  await keyboard.type('https://docs.example/ms');
  await expect(dialogButton(page, 'Open Document')).toBeVisible();

  await box.getByRole('tab', { name: 'General' }).focus();
  await keyboard.press('ArrowRight');
  // A document made from an activity is already assigned to it, so there is nothing to assign
  // until it has been unassigned.
  await expect(dialogButton(page, 'Assign Activity')).toBeDisabled();
  await press(box.getByRole('button', { name: 'Unassign' }));
  await expect(box).toContainText('No assigned activities yet.');
  await press(dialogButton(page, 'Assign Activity'));
  const elements = box.getByRole('grid', { name: 'WBS' }).getByRole('row');
  // The choice is made by its text, so the text of the second option is read from the list first.
  await choose(
    box.getByTitle('Assign to WBS…'),
    await box.getByTitle('Assign to WBS…').locator('option').nth(1).innerText(),
  );
  await press(box.getByRole('button', { name: 'Assign', exact: true }));
  // The head and one assigned element.
  await expect(elements).toHaveCount(2);

  await box.getByRole('tab', { name: 'Assignments' }).focus();
  await keyboard.press('ArrowRight');
  await choose(box.getByLabel('Decision'), 'Rejected');
  await box.getByRole('textbox', { name: 'Comment' }).focus();
  await keyboard.type('No shoring');
  await press(box.getByRole('button', { name: 'Record review' }));
  // The texts of neighbouring cells are joined without a space.
  await expect(box.getByRole('grid', { name: 'Review log' })).toContainText('RejectedNo shoring');

  await keyboard.press('Escape');
  const row = pane.getByRole('row').filter({ hasText: 'Method statement' });
  await expect(row).toContainText('Rejected');
  await expect(page.locator('.banner')).toBeHidden();
  // The steps are taken back from the last to the first: the review, the four named in the loop,
  // then the title, which leaves an untitled document, and finally the document itself.
  await keyboard.press('Control+z');
  await expect(row).not.toContainText('Rejected');
  for (const undone of ['Assign document to WBS', 'Assign document', 'Unassign document', 'Document Public Location']) {
    await keyboard.press('Control+z');
    await expect(page.locator('.p6-status')).toContainText(`Undid: ${undone}`);
  }
  await keyboard.press('Control+z');
  await expect(pane.getByRole('button', { name: 'Untitled document' })).toBeVisible();
  await keyboard.press('Control+z');
  await expect(pane).toContainText('No assigned documents yet.');
});
