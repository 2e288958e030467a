/*
 * Takes one WBS element through the Budgets dialog: original budget, changes, funding and spending
 * plan, then undo and a round through the project file. The steps share one project and lean on
 * each other's figures, so their order matters. The last step opens the saved file and expects the
 * same sums again, which also proves that the undo worked.
 */
import { expect, type Page, test } from '@playwright/test';
import { dialogButton, openBuilding, reopenFromFile, showWindow } from './p6-screen';
import { failOnPageErrors } from './screen';

test.beforeEach(failOnPageErrors);

const dialog = (page: Page) => page.getByRole('dialog', { name: 'Budgets' });
const turnTo = (page: Page, name: string) => dialog(page).getByRole('tab', { name }).click();
const press = (page: Page, name: string) => dialog(page).getByRole('button', { name, exact: true }).click();
/**
 * The name of a row goes on with its figures, so only its beginning is compared.
 */
const figure = (page: Page, name: string) =>
  dialog(page)
    .getByRole('row', { name: new RegExp(`^${name}`) })
    .getByRole('cell');
const spending = (page: Page) =>
  dialog(page)
    .getByLabel(/^Spending plan of/)
    .first();

/**
 * Clicking the element first decides whose budget the dialog shows. The dialog is opened this way
 * again after the file is read.
 */
async function openFromWbs(page: Page): Promise<void> {
  await showWindow(page, 'WBS');
  await page.getByLabel('WBS Name of 1', { exact: true }).click();
  await page.getByRole('button', { name: 'Budgets…' }).click();
}

test('an element gets a budget, a change to it, funding and a plan, and all of it is kept', async ({ page }) => {
  await openBuilding(page);
  await openFromWbs(page);

  await test.step('approved changes add to the current budget, pending ones to the proposed', async () => {
    await dialog(page).getByLabel('Original budget of 1 Substructure').fill('10000');
    await turnTo(page, 'Budget Log');
    await expect(dialog(page)).toContainText('No budget changes for 1 Substructure yet.');
    // A new change takes the focus in its amount, so typing needs no click. "0.2k" is read as 200.
    for (const amount of ['500', '0.2k']) {
      await press(page, 'Add change');
      await page.keyboard.type(amount);
    }
    await dialog(page).getByLabel('Status').first().selectOption('Approved');
    await turnTo(page, 'Summary');
    // Only the first change is approved: 10,000 + 500 = 10,500. The pending 200 counts in the
    // proposed budget alone, which gives 10,700.
    await expect(figure(page, 'Current budget')).toHaveText('10,500');
    await expect(figure(page, 'Proposed budget')).toHaveText('10,700');
  });

  await test.step('what is not funded yet is proposed', async () => {
    await turnTo(page, 'Funding');
    await press(page, 'Add source');
    await page.keyboard.type('Bank');
    await press(page, 'Assign funding');
    // Nothing is funded yet, so the whole current budget is proposed. The pending 200 is left out,
    // and the unfunded rest is 0.
    await expect(dialog(page).getByLabel('Amount')).toHaveValue('10,500');
    await expect(dialog(page)).toContainText('Unfunded: 0');
    await expect(dialog(page).getByLabel('Source of Bank').locator('option:checked')).toHaveText('Bank');
  });

  await test.step('an amount that cannot be read is marked, and the one before it holds', async () => {
    await turnTo(page, 'Spending Plan');
    await press(page, 'Fill from schedule cost');
    await spending(page).fill('1,234');
    await page.keyboard.press('Tab');
    await page.keyboard.press('Shift+Tab');
    // A comma before a single digit does not make a number here. The text is marked but not
    // stored, so turning to another tab and back shows 1,234 again.
    await page.keyboard.type('1,5');
    await page.keyboard.press('Enter');
    await expect(spending(page)).toHaveAttribute('aria-invalid', 'true');
    await turnTo(page, 'Summary');
    await turnTo(page, 'Spending Plan');
    await expect(spending(page)).toHaveValue('1,234');
    // The left edge of the chart is the first month, where the cumulative plan equals the first
    // amount.
    await dialog(page)
      .getByRole('img', { name: 'Cumulative spending plan' })
      .hover({ position: { x: 5, y: 50 } });
    await expect(dialog(page)).toContainText(/\d{4}-\d\d: plan 1,234 · planned/);
  });

  await test.step('undo brings back a deleted change', async () => {
    await turnTo(page, 'Budget Log');
    // The first change is the approved 500. Without it the current budget would fall back to
    // 10,000, so the 10,500 in the last step depends on this undo.
    await dialog(page).getByRole('button', { name: 'Delete' }).first().click();
    await expect(dialog(page).getByLabel('Amount')).toHaveCount(1);
    await dialogButton(page, 'Close').click();
    await page.getByRole('navigation', { name: 'Commands' }).getByRole('button', { name: 'Undo' }).click();
  });

  await test.step('the project file holds it all', async () => {
    // From here on the figures come from the file and not from what the page still held.
    await reopenFromFile(page);
    await openFromWbs(page);
    await expect(figure(page, 'Current budget')).toHaveText('10,500');
    await expect(figure(page, 'Proposed budget')).toHaveText('10,700');
    await expect(figure(page, 'Funded')).toHaveText('10,500');
    await turnTo(page, 'Spending Plan');
    await expect(spending(page)).toHaveValue('1,234');
  });
});
