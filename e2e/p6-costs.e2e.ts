/*
 * Drives the Cost Accounts and Expense Categories dialogs of the P6 layout in a browser, with one
 * small project whose figures make each sum checkable by hand. The tests type into the tables,
 * then compare whole rows read from the page. What was changed is also undone and read back from
 * the saved project file. The helpers read the page at the moment they are called, so a waiting
 * check usually comes first to let a dialog settle.
 */
import { expect, type Page, test } from '@playwright/test';
import { mergeProjects } from '../src/core/merged-projects/merge';
import { exampleProject } from '../src/core/schedule/example-project.fixture';
import { downloadedFile } from './files';
import { dialogButton, fromMenu, openProject, reopenFromFile, showWindow, startInP6 } from './p6-screen';
import { failOnPageErrors } from './screen';

test.beforeEach(failOnPageErrors);

/**
 * Finds a dialog without asking for its name, so it is meant for moments when just one is open. A
 * click or check through it fails when two dialogs match.
 */
const dialog = (page: Page) => page.getByRole('dialog');
const field = (page: Page, name: string) => dialog(page).getByLabel(name, { exact: true });
const rows = (page: Page) => dialog(page).getByRole('row');
/** The rows below the head, each with what its fields hold. */
const shown = (page: Page) =>
  rows(page).evaluateAll((all) =>
    all
      .slice(1)
      .map((row) =>
        [...row.querySelectorAll('td')]
          .map((cell) => `${cell.querySelector('input')?.value ?? ''}${cell.textContent}`)
          .join(' | '),
      ),
  );

const expense = (id: string, item: string, values: Record<string, string>) => ({
  id,
  activityId: 'id-A',
  values: { 'Expense Item': item, ...values },
});
/**
 * The assignment and the first two expenses add up to 999.6 + 5,000 + 70 = 6,069.6, which the
 * dialog shows as 6,070. Account " 110 " has spaces around it and does not exist yet, "ask Tom" is
 * no amount, and Tea has no values beyond its name. Category "Travel" is also the beginning of
 * "Travel abroad", which matters when the longer one is renamed.
 */
const project = exampleProject({ A: {} }, [], {
  resources: [{ id: 'r', code: 'CREW', name: 'Crew', type: 'labor', unit: 'h', pricePerUnit: 10 }],
  assignments: [
    {
      id: 'w',
      activityId: 'id-A',
      resourceId: 'r',
      budgetQty: 100,
      actualQty: 40,
      remainingQty: 60,
      budgetCost: 999.6,
      actualCost: 400,
      remainingCost: 600,
    },
  ],
  registers: {
    expenses: [
      expense('e', 'Crane', { 'Cost Account': ' 110 ', 'Budgeted Cost': '$5,000', Category: 'Travel abroad' }),
      expense('f', 'Permit', { 'Budgeted Cost': '70', 'Actual Cost': 'ask Tom', Category: 'Travel' }),
      expense('g', 'Tea', {}),
    ],
  },
  expenseCategories: ['Travel', 'Travel abroad'],
});

test('cost accounts gather what is booked to them and below them, and come back from the project file', async ({
  page,
}) => {
  const { keyboard } = page;
  await startInP6(page);
  await openProject(page, project);
  await fromMenu(page, 'Enterprise', 'Cost Accounts…');
  // This check waits for the dialog. The row comparison below it reads the page once and would not
  // wait.
  await expect(dialog(page)).toContainText('1 expense has an amount that cannot be read');
  expect(await shown(page)).toEqual(['(none) | Not booked to an account | 6,070 | 400 | 600 | 1,000']);

  for (const [code, name] of [
    ['200', 'Plant'],
    ['100', 'Labour'],
  ]) {
    await dialogButton(page, 'Add').click();
    await keyboard.type(code);
    await keyboard.press('Tab');
    await keyboard.type(name);
  }
  // The child goes below 100, the account added last, and so becomes 100.110.
  await dialogButton(page, 'Add child').click();
  // On its way to 110 the account is sorted anew, and the focus stays with it.
  await keyboard.type('110');
  await expect(field(page, 'Cost Account ID')).toBeFocused();
  // From here on 200 is the default account, which receives what names no account of its own, such
  // as the Permit expense.
  await rows(page).filter({ hasText: 'Plant' }).click();
  await dialogButton(page, 'Set default').click();
  await expect(dialogButton(page, 'Set default')).toBeDisabled();
  await dialogButton(page, 'Close').click();

  await showWindow(page, 'Assignments');
  const account = page.getByLabel('Cost Account of CREW on A');
  await account.hover();
  await expect(account.locator('option')).toHaveText(['–', '100 Labour', '100.110 New cost account', '200 Plant']);
  await account.selectOption('100.110 New cost account');

  // Crane came to 110 by itself once an account with that code existed, and the assignment was
  // booked there by hand: 5,000 + 999.6 gives 6,000. Account 100 has nothing of its own and
  // repeats the sum of its child. Plant holds the 70 of Permit, whose unreadable actual cost
  // counts as 0.
  const booked = [
    '100 | Labour | 6,000 | 400 | 600 | 1,000',
    '100.110 | New cost account | 6,000 | 400 | 600 | 1,000',
    '200 ★ | Plant | 70 | 0 | 0 | 0',
  ];
  await fromMenu(page, 'Enterprise', 'Cost Accounts…');
  expect(await shown(page)).toEqual(booked);

  await rows(page).filter({ hasText: 'Labour' }).click();
  await dialogButton(page, 'Delete').click();
  const question = page.getByRole('dialog', { name: 'Delete 100 and 1 child account?' });
  await question.getByRole('button', { name: 'OK' }).click();
  await expect(question).toBeHidden();
  // With both accounts gone, their bookings fall to the default account, so the whole 6,070 stands
  // there and nothing is lost.
  expect(await shown(page)).toEqual(['200 ★ | Plant | 6,070 | 400 | 600 | 1,000']);
  await dialogButton(page, 'Close').click();
  // One undo step brings back both accounts and the bookings, which the comparison after reopening
  // the file proves.
  await fromMenu(page, 'Edit', 'Undo Delete cost account');

  await reopenFromFile(page);
  await fromMenu(page, 'Enterprise', 'Cost Accounts…');
  expect(await shown(page)).toEqual(booked);
});

test('a category is renamed with its own expenses only, and takes them back on undo', async ({ page }) => {
  const { keyboard } = page;
  await startInP6(page);
  await openProject(page, project);
  await fromMenu(page, 'Enterprise', 'Expense Categories…');
  await field(page, 'Expense Category 2').focus();
  await keyboard.press('End');
  // The 13 characters go one by one. After seven of them the field reads "Travel", the name of the
  // other category. If the expenses were matched by name at that moment, Crane and Permit would
  // end up together, and the counts below would not be 1 and 1.
  for (let left = 'Travel abroad'.length; left > 0; left--) await keyboard.press('Backspace');
  await keyboard.type('Flights');
  expect(await shown(page)).toEqual(['Travel | 1', 'Flights | 1']);
  await dialogButton(page, 'Add').click();
  await keyboard.type('Fees');
  expect(await shown(page)).toEqual(['Travel | 1', 'Flights | 1', 'Fees | 0']);
  // Delete takes the row just added, Fees, and is disabled afterwards because no row is selected
  // for a second one.
  await dialogButton(page, 'Delete').click();
  await expect(dialogButton(page, 'Delete')).toBeDisabled();
  await dialogButton(page, 'Close').click();

  await fromMenu(page, 'Edit', 'Undo Delete expense category');
  const { content } = await downloadedFile(page, () => fromMenu(page, 'File', 'Save Project File'));
  const { schedule } = JSON.parse(String(content));
  expect(schedule.expenseCategories).toEqual(['Travel', 'Flights', 'Fees']);
  // The order is that of the expenses: Crane was moved to the new name, Permit kept its own, and
  // Tea still has no category at all.
  expect(schedule.registers.expenses.map(({ values }: { values: Record<string, string> }) => values.Category)).toEqual([
    'Flights',
    'Travel',
    undefined,
  ]);
});

test('with several projects open, both dialogs say what belongs to a single one', async ({ page }) => {
  await startInP6(page);
  // The same project twice is enough to make a merged one.
  const member = { schedule: project };
  await openProject(page, mergeProjects([member, member]));
  await fromMenu(page, 'Enterprise', 'Cost Accounts…');
  await dialogButton(page, 'Add').click();
  // The buttons can still be clicked in a merged project; the refusal comes as an alert in the
  // dialog.
  await dialogButton(page, 'Set default').click();
  await expect(dialog(page).getByRole('alert')).toContainText('This belongs to a single project');
  await dialogButton(page, 'Close').click();
  await fromMenu(page, 'Enterprise', 'Expense Categories…');
  await dialogButton(page, 'Add').click();
  await expect(dialog(page).getByRole('alert')).toContainText('This belongs to a single project');
});
