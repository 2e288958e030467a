/*
 * Corrects activity names in the spell check dialog by keyboard alone, then looks for the outcome
 * in the activity table and takes it back with one undo.
 */
import { expect, test } from '@playwright/test';
import { activityRow, dialogButton, fromMenu, openBuilding, p6Status } from './p6-screen';
import { failOnPageErrors } from './screen';

test.beforeEach(failOnPageErrors);

test('names are corrected down the list by keyboard, and in one undo step', async ({ page }) => {
  await openBuilding(page);
  const { keyboard } = page;
  const names = page.getByRole('dialog').getByRole('textbox');
  await fromMenu(page, 'Tools', 'Spell Check…');
  const first = await names.first().inputValue();
  await expect(names.first()).toBeFocused();
  await keyboard.press('Control+a');
  await keyboard.type('Slabb');
  await expect(dialogButton(page, 'Apply 1')).toBeEnabled();
  // With the first name typed back as it was, nothing is left to apply: the button loses its count
  // and is disabled.
  await keyboard.press('Control+a');
  await keyboard.type(first);
  await expect(dialogButton(page, 'Apply')).toBeDisabled();

  for (const [key, name] of [
    ['ArrowDown', 'Second'],
    ['Tab', 'Third'],
  ]) {
    await keyboard.press(key);
    await keyboard.press('Control+a');
    await keyboard.type(`${name} name`);
  }
  // Two fields differ from their names now, the second and the third, hence the 2 in the status.
  // Enter applies both from whichever field has the focus.
  await keyboard.press('ArrowUp');
  await expect(names.nth(1)).toBeFocused();
  await keyboard.press('Enter');
  await expect(p6Status(page)).toContainText('Corrected the names of 2 activities.');
  await expect(activityRow(page, 'Third name')).toBeVisible();
  await keyboard.press('Control+z');
  await expect(activityRow(page, 'Third name')).toHaveCount(0);
});
