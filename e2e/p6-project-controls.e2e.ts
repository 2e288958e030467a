/*
 * Fills in the control data of one project, then proves that saving and reloading keep it. Three
 * steps enter budget and funding, estimated and spread units, and a stored period with a risk and
 * a threshold. A helper then walks through the same screens and returns their content as texts. It
 * is called once before the save and once after the reload, and the two results must be equal, so
 * the data is compared as the user sees it.
 */
import { expect, type Page, test } from '@playwright/test';
import { dialogButton, fromMenu, openBuilding, p6Status, paneTool, showWindow } from './p6-screen';
import { failOnPageErrors } from './screen';

test.beforeEach(failOnPageErrors);

const dialog = (page: Page) => page.getByRole('dialog');
const press = (page: Page, name: string) => dialog(page).getByRole('button', { name, exact: true }).click();
const turnTo = (page: Page, tab: string) => dialog(page).getByRole('tab', { name: tab }).click();
/**
 * The exact option concerns names given as strings. Playwright ignores it for a pattern, which
 * therefore has to anchor itself.
 */
const cell = (page: Page, name: string | RegExp) => page.locator('.p6-pane').getByLabel(name, { exact: true });

/** All that the planner has entered, as the screens tell it. */
async function whatIsKept(page: Page): Promise<Record<string, string>> {
  const kept: Record<string, string> = {};
  await fromMenu(page, 'Project', 'Budgets…');
  kept.budget = await dialog(page).getByRole('table').innerText();
  await turnTo(page, 'Spending Plan');
  kept.spending = await dialog(page).getByRole('grid').locator('tbody').innerText();
  await dialogButton(page, 'Close').click();
  await fromMenu(page, 'Tools', 'Store Period Performance…');
  kept.periods = await dialog(page).getByRole('grid', { name: 'Stored periods' }).innerText();
  await dialogButton(page, 'Close').click();
  await showWindow(page, 'Assignments');
  await page.getByRole('searchbox').fill('ST-310');
  // The filter needs a moment to take effect, so the row of ST-310 must be there before the table
  // is read.
  await expect(cell(page, /^Periods of .* on ST-310:/).first()).toBeVisible();
  kept.assignments = await page.getByRole('grid', { name: 'Assignments' }).locator('tbody').innerText();
  for (const register of ['Risks', 'Issues']) {
    await showWindow(page, register);
    const fields = page.locator('.p6-pane tbody').getByRole('textbox');
    // What is typed into text boxes is not part of innerText, so the values are read first and the
    // remaining text of the table is added after them.
    kept[register] = (await fields.evaluateAll((all) => all.map((one) => (one as HTMLInputElement).value))).join('|');
    kept[register] += await page.locator('.p6-pane tbody').innerText();
  }
  return kept;
}

test('money, periods, risks and thresholds of a project are kept under control', async ({ page }) => {
  await openBuilding(page);

  await test.step('a budget with an approved change, funded and spent as planned', async () => {
    await fromMenu(page, 'Project', 'Budgets…');
    await dialog(page)
      .getByLabel(/^Original budget of/)
      .fill('2500000');
    await turnTo(page, 'Budget Log');
    await press(page, 'Add change');
    // No field is clicked here, so the typing relies on the new change having the focus. 0.1M
    // stands for 100,000.
    await page.keyboard.type('0.1M');
    await dialog(page).getByLabel('Status').selectOption('Approved');
    await turnTo(page, 'Funding');
    await press(page, 'Add source');
    await press(page, 'Assign funding');
    // The proposed amount is the budget with its approved change: 2,500,000 + 100,000 = 2,600,000.
    await expect(dialog(page).getByLabel('Amount')).toHaveValue('2,600,000');
    await turnTo(page, 'Spending Plan');
    await press(page, 'Fill from schedule cost');
    await expect(dialog(page).getByRole('img', { name: 'Cumulative spending plan' })).toBeVisible();
    await dialogButton(page, 'Close').click();
  });

  await test.step('an estimate from the top, and one assignment planned by period', async () => {
    await fromMenu(page, 'Tools', 'Top-Down Estimation…');
    // Of the 800 units 200 fall to the substructure, which is complete, so 600 are booked.
    await dialog(page).getByLabel('Total units to spread').fill('800');
    await dialogButton(page, 'Apply').click();
    // What is complete takes no more units.
    await expect(p6Status(page)).toContainText(
      'Top-down estimate: 600 units over 3 WBS elements and 8 activities. Not booked: 200 units of 1 Substructure (complete).',
    );
    await showWindow(page, 'Assignments');
    await page.getByRole('searchbox').fill('ST-310');
    await cell(page, /^Periods of .* on ST-310:/)
      .first()
      .click();
    await press(page, 'Spread evenly');
    await dialogButton(page, 'OK').click();
    // The cell now tells the number of periods, whatever that number is.
    await expect(cell(page, /^Periods of .* on ST-310:/).first()).toHaveText(/^\d+ periods?$/);
  });

  await test.step('the performance of a period, a scored risk, and an issue that a threshold raises', async () => {
    await fromMenu(page, 'Tools', 'Store Period Performance…');
    await dialogButton(page, 'Store Period').click();
    await dialogButton(page, 'Close').click();
    await showWindow(page, 'Risks');
    await paneTool(page, 'Add').click();
    // The typed name becomes part of the labels by which the next fields are found.
    await page.keyboard.type('R1');
    await cell(page, 'Probability of R1').fill('High');
    await cell(page, 'Impact (Schedule) of R1').fill('20');
    // Score and rating stand in neighbouring cells, whose texts are read without a gap: 12, then
    // High.
    await expect(page.locator('.p6-pane tbody')).toContainText('12High');
    await showWindow(page, 'Thresholds');
    await paneTool(page, 'Add').click();
    await page.keyboard.type('Total Float');
    await cell(page, 'Upper Threshold of Total Float').fill('0');
    await paneTool(page, 'Monitor').click();
    // The pattern starts with 1 to 9, so a message about 0 new issues does not pass.
    await expect(p6Status(page)).toContainText(/[1-9]\d* new issues? in the Issues window\./);
  });

  const kept = await whatIsKept(page);
  // Makes sure that the raised issue is in the first reading. Otherwise two equally empty readings
  // would agree below.
  expect(kept.Issues).toContain('Total Float');
  await page.keyboard.press('Control+s');
  // The reload must wait for this message, or it could cut the saving short.
  await expect(p6Status(page)).toContainText(/[Ss]aved/);
  await page.reload();
  await page.getByRole('button', { name: 'Open one from the database' }).click();
  await page.getByRole('button', { name: /^open / }).click();
  // The dash stands there while no project is open. Reading starts only once a data date has taken
  // its place.
  await expect(p6Status(page)).not.toContainText('Data Date: —');
  expect(await whatIsKept(page)).toEqual(kept);
});
