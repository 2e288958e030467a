/*
 * Works in the tables of resources and assignments on an imported bridge project, and checks what
 * then stands in the exported XER file. Each test begins with a fresh import of three activities,
 * three resources and two assignments, so the codes, row places and counts below all rest on that
 * file. The first test follows one chain, from a new resource through the pricing of an assignment
 * to the export, where the figures typed on the way are compared. The second deletes a resource
 * that has recorded work, which takes two rounds.
 */
import { expect, type Locator, type Page, test } from '@playwright/test';
import { readXerText } from '../src/interchange/xer/read-schedule';
import { bridge, chooseFile, downloadedFile } from './files';
import { activityRows, fromMenu, p6Status, showWindow, startInP6 } from './p6-screen';
import { failOnPageErrors } from './screen';

const tools = (page: Page) => page.locator('.p6-panetools');
const rows = (page: Page) => page.locator('.p6-pane tbody tr');

/** The options of a list in a long table are drawn once somebody comes to it. */
async function choose(select: Locator, label: string): Promise<void> {
  await select.focus();
  await select.selectOption({ label });
}

test.beforeEach(failOnPageErrors);
// Hooks run in the order in which they are registered, so the import comes after the hook above.
test.beforeEach(async ({ page }) => {
  await startInP6(page);
  await chooseFile(page, bridge, () => fromMenu(page, 'File', 'Import…'));
  // Waits until the import has arrived. Otherwise a test could open its window on a project
  // without rows.
  await expect(activityRows(page)).toHaveCount(3);
});

test('a resource is added, priced and limited, an assignment is staffed and priced, and all reaches the XER file', async ({
  page,
}) => {
  const { keyboard } = page;
  await showWindow(page, 'Resources');
  await tools(page).getByRole('button', { name: 'Add' }).click();
  await expect(tools(page)).toContainText('4 resources');
  await expect(page.getByLabel('Name of R4')).toHaveValue('New Resource');
  // Typed straight after Add, without a click: the name of the new row has the focus, and the text
  // replaces "New Resource" instead of being added to it.
  await keyboard.type('Welders');
  await expect(page.getByLabel('Name of R4')).toHaveValue('Welders');
  await page.getByLabel('Price / Unit of R4').fill('42.5');
  const limit = page.getByLabel('Max Units / h of R4');
  // A limit that is emptied again means no limit, not a limit of zero.
  await limit.fill('3');
  await limit.fill('');
  await expect(limit).toHaveAttribute('placeholder', 'no limit');
  await limit.fill('2.5');
  await choose(page.getByLabel('Employer of R4'), 'SUB');
  // The field keeps the focus while the name of its row is typed.
  await page.getByLabel('Resource ID').last().fill('');
  await keyboard.type('WELD');
  await expect(page.getByLabel('Name of WELD')).toBeVisible();
  await expect(page.getByLabel('Max Units / h of CONC')).toBeDisabled();
  await expect(page.getByLabel('Shift of CONC')).toBeDisabled();

  await showWindow(page, 'Assignments');
  const staffing = page.getByRole('combobox', { name: 'Unstaffed role' }).first();
  await expect(page.getByLabel('Role of FOR on A1010')).toBeDisabled();
  await staffing.hover();
  // The list offers CREW and RIG, but neither CONC nor the new WELD.
  await expect(staffing.locator('option')).toHaveText(['(unstaffed)', 'CREW', 'RIG']);
  await choose(staffing, 'RIG');
  const row = rows(page).filter({ hasText: 'Pour pile caps' }).first();
  const cost = row.locator('td').nth(13);
  // The role has a price of its own, whoever does the work.
  await expect(cost).toHaveText('2.2k');
  await choose(page.getByLabel('Rate Source of RIG on A1010'), 'Resource');
  // The three sources of the price differ over the same 40 units: the resource costs 300 each,
  // which makes 12k, while the role's own price came to 2.2k.
  await expect(cost).toHaveText('12k');
  await choose(page.getByLabel('Rate Source of RIG on A1010'), 'Override');
  const price = page.getByRole('textbox', { name: 'Price / Unit of RIG on A1010' });
  // An override starts from the price that was in force, so the cost doesn't jump before a new
  // price is typed. After that 40 units at 50 make 2.0k, and 10 units at 50 make 500.
  await expect(price).toHaveValue('300.00');
  await expect(cost).toHaveText('12k');
  await price.fill('50');
  await expect(cost).toHaveText('2.0k');
  await page.getByLabel('Budgeted Units of RIG on A1010').fill('10');
  await expect(cost).toHaveText('500');
  // Nothing has been done on this assignment yet, so its remaining units follow the budgeted ones.
  await expect(page.getByLabel('Remaining Units of RIG on A1010')).toHaveValue('10');
  // Work that has begun keeps its budget, also while the field is emptied on the way to the same figure.
  const units = page.getByLabel('Budgeted Units of CREW on A1000');
  const budget = rows(page).filter({ has: units }).locator('td').nth(13);
  await expect(budget).toHaveText('50.00M');
  // At 0 units the cost is 0.0, and no price could be worked out from the two. The 50.00M must
  // come back with the 80 units all the same.
  await units.fill('0');
  await expect(budget).toHaveText('0.0');
  await units.fill('80');
  await expect(budget).toHaveText('50.00M');
  await page.getByLabel('Remaining Units of RIG on A1010').fill('7');
  // Who works on what is seen beside the last columns too.
  await page.getByLabel(/^Periods of RIG on A1010/).scrollIntoViewIfNeeded();
  await expect(row.getByText('Pour pile caps')).not.toBeInViewport();
  await expect(row.getByRole('button', { name: 'A1010', exact: true })).toBeInViewport();
  await expect(row.locator('td').nth(1)).toBeInViewport();
  // In these fields undo belongs to the project: the browser's own would put back what was typed into another one.
  await keyboard.press('Control+z');
  await expect(p6Status(page)).toContainText('Undid: Assignment RIG on A1010');

  const { content } = await downloadedFile(page, () => fromMenu(page, 'File', 'Export… (XER)'));
  // The exported text goes through the project's own XER reader, so values are compared and not
  // the layout of the file.
  const { resources, assignments } = readXerText(String(content));
  expect(resources.at(-1)).toMatchObject({
    code: 'WELD',
    pricePerUnit: 42.5,
    maxUnitsPerHour: 2.5,
    codes: { Employer: 'SUB' },
  });
  // This is RIG on A1010 after all the steps above: 10 units at the override of 50 cost 500, and
  // the 7 that was undone is gone.
  expect(assignments[1]).toMatchObject({
    resourceId: '22',
    rateSource: 'override',
    priceOverride: 50,
    budgetQty: 10,
    budgetCost: 500,
    remainingQty: 10,
  });
});

test('a resource goes with its assignments once it has left them, and an assignment leads to its activity', async ({
  page,
}) => {
  await showWindow(page, 'Assignments');
  await expect(tools(page)).toContainText('2 assignments');
  // The search overlooks the blank in front and the small letters, and still finds "Drive piles".
  await tools(page).getByRole('searchbox').fill(' drive piles');
  await expect(tools(page)).toContainText('1 assignment');
  await page.getByRole('button', { name: 'A1000', exact: true }).click();
  await expect(activityRows(page).and(page.locator('.focus'))).toContainText('Drive piles');

  await showWindow(page, 'Resources');
  await page.getByRole('button', { name: 'Delete CREW' }).click();
  const question = page.getByRole('dialog', { name: 'Delete CREW and its 1 assignment?' });
  await question.getByRole('button', { name: 'Cancel' }).click();
  await expect(rows(page)).toHaveCount(3);
  await page.getByRole('button', { name: 'Delete CREW' }).click();
  await question.getByRole('button', { name: 'OK' }).click();
  // The first OK doesn't remove CREW. Its recorded work stays, and with it the assignment and the
  // resource's row.
  await expect(p6Status(page)).toContainText('that it has recorded stays');
  await expect(rows(page)).toHaveCount(3);
  // The focus stays on the same button, so the second round can follow at once. When the row is
  // gone at last, the focus moves to the button of a row that is left.
  await expect(page.getByRole('button', { name: 'Delete CREW' })).toBeFocused();
  await page.getByRole('button', { name: 'Delete CREW' }).click();
  // The title is the same as in the first round, but the text now says that the recorded work goes
  // too. This OK removes both.
  await expect(question).toContainText('that it has recorded goes with it.');
  await question.getByRole('button', { name: 'OK' }).click();
  await expect(rows(page)).toHaveCount(2);
  await expect(page.getByRole('button', { name: 'Delete CONC' })).toBeFocused();
  await showWindow(page, 'Assignments');
  await expect(tools(page)).toContainText('1 assignment');
});
