/*
 * Drives the register tables of the p6 screen through a real browser: issues, risks, expenses,
 * documents and thresholds are typed in, and read again after the project has gone through a file.
 * Two more tests are about the keyboard: arrows that scroll a table without rows, and typing,
 * copying and clearing down a column. The steps of the first test share one page and one project,
 * so a later step counts on the rows and on the undo history that an earlier one left, and their
 * order matters.
 */
import { expect, type Page, test } from '@playwright/test';
import {
  activityRow,
  activityRows,
  dialogButton,
  fromMenu,
  openBuilding,
  p6Status,
  paneTool,
  reopenFromFile,
  showWindow,
} from './p6-screen';
import { failOnPageErrors } from './screen';

test.beforeEach(failOnPageErrors);

const dialog = (page: Page) => page.getByRole('dialog');
const rows = (page: Page) => page.locator('.p6-pane tbody tr');
/**
 * A string has to be the whole label, which keeps "Priority of Crane late" apart from longer
 * labels. For a regular expression Playwright ignores exact, so those patterns carry their own ^.
 */
const cell = (page: Page, name: string | RegExp) => page.locator('.p6-pane').getByLabel(name, { exact: true });

test('registers are kept beside the activities, and come back with the project file', async ({ page }) => {
  await openBuilding(page);
  const { keyboard } = page;
  // The activity is selected before any register is opened. The issue added below takes it over,
  // which shows at the end, where its row has a button SW-110.
  await activityRow(page, 'SW-110').click();

  await test.step('an issue with its history', async () => {
    await showWindow(page, 'Issues');
    await expect(page.locator('.p6-pane')).toContainText('No issues yet.');
    await paneTool(page, 'Add').click();
    await keyboard.type('Crane late');
    await keyboard.press('Tab');
    await keyboard.type('High');
    // The search leads to the activities, and the cell is gone before it could lose the focus.
    await keyboard.press('Control+f');
    await expect(activityRows(page).first()).toBeVisible();
    await showWindow(page, 'Issues');
    await cell(page, 'Priority of Crane late').focus();
    // What is undone in a cell is no change to be noted, and can still be brought back once the cell is left.
    for (const keys of ['Control+z', 'Control+z', 'Tab', 'Control+y', 'Control+y']) await keyboard.press(keys);
    // The two redos are pressed after Tab has left the cell, so the value can't come from the
    // cell's own editing.
    await expect(cell(page, 'Priority of Crane late')).toHaveValue('High');
    await cell(page, /^History of Crane late/).click();
    await expect(dialog(page)).toHaveAccessibleName('Issue – Crane late');
    await keyboard.type('Permit asked for');
    await keyboard.press('Enter');
    const entries = dialog(page).getByRole('grid', { name: 'History' }).locator('tbody td:last-child');
    // An array has to match in number and order, so this also proves that the undoing and redoing
    // above left no entries. The newest entry comes first.
    await expect(entries).toHaveText([
      'Permit asked for',
      'Priority: (empty) → High',
      'Issue Name: (empty) → Crane late',
    ]);
    await keyboard.press('Escape');
    await expect(cell(page, /^History of Crane late/)).toHaveText('3 entries');
  });

  await test.step('a risk with its score and its response plan', async () => {
    await showWindow(page, 'Risks');
    await paneTool(page, 'Add').click();
    await cell(page, 'Risk ID').fill('R1');
    await cell(page, 'Probability of R1').fill('50%');
    // A cost that can't be read as a number is kept as typed and marked invalid, and the risk goes
    // without a score until the figure is mended.
    await cell(page, 'Impact (Cost) of R1').fill('60,000 apples');
    await expect(rows(page)).toContainText('not scored');
    await expect(cell(page, 'Impact (Cost) of R1')).toHaveAttribute('aria-invalid', 'true');
    await cell(page, 'Impact (Cost) of R1').fill('60,000');
    // The score 12 and its level High stand next to each other, and the text of the row is read
    // without a gap between them.
    await expect(rows(page)).toContainText('12High');
    await cell(page, /^Response Plan of R1/).click();
    for (const [step, status, cost] of [
      ['Step 1', 'Rejected', '500'],
      ['Step 2', 'Done', '$1.2k'],
    ]) {
      await dialogButton(page, 'Add Step').click();
      await dialog(page).getByLabel(`Status of ${step}`).selectOption(status);
      await dialog(page).getByLabel(`Cost of ${step}`).fill(cost);
    }
    // The rejected step still counts among the two steps, but its 500 is left out of the cost:
    // only the $1.2k of Step 2 remains, read as 1,200.
    await expect(dialog(page)).toContainText('Response cost: 1,200 (1 of 2 steps done)');
    await dialogButton(page, 'Close').click();
  });

  await test.step('an expense and a document', async () => {
    await showWindow(page, 'Expenses');
    await paneTool(page, 'Add').click();
    await keyboard.type('Insurance');
    await cell(page, 'Budgeted Cost of Insurance').fill('$1,200');
    await cell(page, 'Actual Cost of Insurance').fill('3 crates');
    // An actual cost that is no number takes nothing off the budget, so the remaining cost stays
    // at the full 1,200.
    await expect(cell(page, 'Remaining Cost of Insurance')).toHaveValue('1,200');
    await expect(rows(page).locator('[aria-invalid="true"]')).toHaveValue('3 crates');
    await showWindow(page, 'WPs & Docs');
    await paneTool(page, 'Add').click();
    await keyboard.type('Method statement');
    // Its choices are drawn once the focus has come to it.
    await cell(page, 'Status of Method statement').focus();
    await cell(page, 'Status of Method statement').selectOption('Under Review');
    await expect(rows(page).getByRole('button', { name: '1 act' })).toBeVisible();
  });

  await test.step('a threshold raises each issue once', async () => {
    await showWindow(page, 'Thresholds');
    await paneTool(page, 'Add').click();
    await keyboard.type('Total Float');
    await cell(page, 'Upper Threshold of Total Float').fill('0');
    await paneTool(page, 'Monitor').click();
    // How many issues arise depends on the example building, so the pattern asks for any number
    // that doesn't begin with 0.
    await expect(p6Status(page)).toContainText(/activity values: [1-9]\d* new issues? in the Issues window\./);
    await paneTool(page, 'Monitor').click();
    await expect(p6Status(page)).toContainText('0 new issues');
    // Monitor ran twice, yet a single undo leaves just the issue that was typed by hand. The
    // second run, which raised nothing, must therefore not become an undo step of its own.
    await fromMenu(page, 'Edit', 'Undo Monitor thresholds');
    await showWindow(page, 'Issues');
    await expect(rows(page)).toHaveCount(1);
    await fromMenu(page, 'Edit', /^Redo/);
    // The redo is also needed further down: the raised issues have to be in the project when it
    // goes into the file.
    await expect(rows(page)).not.toHaveCount(1);
  });

  // From here on everything is read from the reopened file. The unreadable "3 crates" has to
  // survive it as well.
  await reopenFromFile(page);
  await showWindow(page, 'Issues');
  await expect(rows(page).first().getByRole('button', { name: 'SW-110' })).toBeVisible();
  await expect(cell(page, /^History of Crane late/)).toHaveText('3 entries');
  await expect(rows(page)).not.toHaveCount(1);
  await showWindow(page, 'Risks');
  await expect(cell(page, /^Response Plan of R1/)).toHaveText('2 steps');
  await showWindow(page, 'Expenses');
  await expect(cell(page, 'Actual Cost of Insurance')).toHaveValue('3 crates');
  await showWindow(page, 'WPs & Docs');
  await expect(cell(page, 'Status of Method statement')).toHaveValue('Under Review');
});

test('the arrows scroll a table without rows that is wider than its window', async ({ page }) => {
  await openBuilding(page);
  // The window is made narrow so that the table runs over its edge. Without that there would be
  // nothing to scroll.
  await page.setViewportSize({ width: 640, height: 720 });
  await showWindow(page, 'Risks');
  const heads = page.locator('.p6-pane th');
  const left = async () => (await heads.nth(1).boundingBox())!.x;
  const before = await left();
  await heads.first().focus();
  // ArrowDown finds no row to go to. The heading must keep the focus all the same, or ArrowRight
  // would no longer reach the table.
  for (const key of ['ArrowDown', 'ArrowRight']) await page.keyboard.press(key);
  await expect.poll(left).toBeLessThan(before);
});

test('a table is typed by columns, and its cells are copied and cleared, not the activities above it', async ({
  page,
}) => {
  await openBuilding(page);
  const { keyboard } = page;
  // Takes several keys in one string, parted by blanks. A chord such as Control+c stays one key
  // press.
  const press = async (keys: string) => {
    for (const key of keys.split(' ')) await keyboard.press(key);
  };
  await activityRow(page, 'SW-110').click();
  const activities = await activityRows(page).count();
  await page.getByRole('tab', { name: 'Steps' }).click();
  const names = page.locator('.details-steps').getByLabel(/^Step name/);
  for (const name of ['Forms', 'Bars', 'Pour']) {
    await page.getByRole('button', { name: 'Add step' }).click();
    await keyboard.type(name);
  }
  // The focus starts in Pour, the last name typed. Escape ends the typing, two arrows lead up to
  // Forms, which is copied over Bars one row below, and Delete then empties Pour: Forms, Forms and
  // an empty name.
  await press('Escape ArrowUp ArrowUp Control+c ArrowDown Control+v ArrowDown Delete');
  await expect(names.nth(1)).toHaveValue('Forms');
  await expect(names.nth(2)).toHaveValue('');
  await activityRow(page, 'SW-110').click();
  await press('Control+c');
  await names.first().click();
  // The clipboard now holds a whole activity row. It is pasted once with the name clicked into and
  // once after Escape, and Forms has to outlast both.
  await press('Control+v Escape Control+v');
  await expect(p6Status(page)).toContainText('Nothing was pasted: the clipboard holds several cells');
  await expect(names.first()).toHaveValue('Forms');
  // Pressed in the table of steps, these keys must not reach the activities above: Insert adds no
  // activity, and SW-110 stays selected.
  await press('Control+a Control+ArrowRight Insert');
  await expect(activityRows(page)).toHaveCount(activities);
  await expect(activityRow(page, 'SW-110')).toHaveAttribute('aria-selected', 'true');
  const name = activityRow(page, 'SW-110').getByRole('gridcell').nth(1);
  const text = await name.innerText();
  await name.dblclick();
  await press('Control+v');
  // The copied row is still on the clipboard. Pasted into the open name field, it leaves the plain
  // name there and not the text of all its cells.
  await expect(name.getByRole('textbox')).toHaveValue(text);
  await press('Escape');

  await fromMenu(page, 'Project', 'Budgets…');
  await dialog(page).getByText('Spending Plan', { exact: true }).click();
  const plans = dialog(page).getByLabel(/^Spending plan of/);
  await plans.first().click();
  // The dialog would be closed by the first Enter, and by the Escape in the middle of a figure.
  for (const figure of ['100', '200', '300']) await press([...figure, 'Enter'].join(' '));
  // Each Enter has moved one row down, so the 4 lands in the fourth plan. This Escape ends the
  // typing, keeps the figure and leaves the dialog open; the next one, with nothing being typed,
  // closes it.
  await press('4 Escape');
  for (const [place, figure] of ['100', '200', '300', '4'].entries())
    await expect(plans.nth(place)).toHaveValue(figure);
  await press('Escape');
  await expect(dialog(page)).toHaveCount(0);
});
