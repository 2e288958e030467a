/*
 * Spreads a total of units over the work, plans one activity by month, and follows the figures
 * into the usage spreadsheet and the saved file. The project has two WBS elements and three
 * activities with known hours, so that each share can be worked out by hand. The single test
 * builds on its own results: the estimate sets the units that are then replaced by month, and undo
 * and reopening must bring those months back.
 */
import { expect, type Page, test } from '@playwright/test';
import { at, exampleProject } from '../src/core/schedule/example-project.fixture';
import { dialogButton, fromMenu, openProject, p6Status, reopenFromFile, showWindow, startInP6 } from './p6-screen';
import { failOnPageErrors } from './screen';

test.beforeEach(failOnPageErrors);

const element = (id: string, name: string, seq: number) => ({ id, parentId: null, code: id, name, seq });
const crew = { id: 'crew', code: 'CREW', name: 'Masons', type: 'labor', unit: 'h', pricePerUnit: 10 } as const;

/** Two parts of the work: three weeks of March, and April with half of May. */
const works = exampleProject(
  {
    FOOT: { wbsId: 'SUB', start: at('2026-03-09 08:00'), finish: at('2026-03-27 17:00'), hours: 120 },
    WALL: { wbsId: 'SUP', start: at('2026-04-01 08:00'), finish: at('2026-05-15 17:00'), hours: 240 },
    ROOF: { wbsId: 'SUP', start: at('2026-04-01 08:00'), finish: at('2026-04-14 17:00'), hours: 80 },
  },
  [],
  { wbs: [element('SUB', 'Substructure', 1), element('SUP', 'Superstructure', 2)], resources: [crew] },
);

const dialog = (page: Page) => page.getByRole('dialog');
const remaining = (page: Page) => page.getByRole('textbox', { name: /^Remaining Units of/ });
/**
 * The name goes on after the colon, and matching a part of it is enough.
 */
const periodsOf = (page: Page, activity: string) =>
  page.getByRole('button', { name: `Periods of CREW on ${activity}:` });
const unitsIn = (page: Page, period: string) => dialog(page).getByLabel(`Remaining Units of ${period}`);
/** The figures of an activity in the spreadsheet: the total, then month by month. */
const usage = (page: Page, activity: string) =>
  page.locator('.p6-lower').getByRole('row', { name: activity }).getByRole('cell');

/**
 * SUP gets the weight 3 against 1 for SUB. Waiting until the dialog is gone keeps the next menu
 * call from running into it.
 */
async function estimate(page: Page, total: string): Promise<void> {
  await fromMenu(page, 'Tools', 'Top-Down Estimation…');
  await dialog(page).getByLabel('Total units to spread').fill(total);
  await dialog(page).getByLabel('Weight of SUP').fill('3');
  await dialogButton(page, 'Apply').click();
  await expect(dialog(page)).toBeHidden();
}

test('units are estimated from the top down, planned by period, and followed by the usage', async ({ page }) => {
  await startInP6(page);
  await openProject(page, works);

  await fromMenu(page, 'Tools', 'Top-Down Estimation…');
  const total = dialog(page).getByLabel('Total units to spread');
  // The text is a number, but far too large for an estimate, so Apply stays disabled.
  await total.fill('1e99');
  await expect(dialogButton(page, 'Apply')).toBeDisabled();
  await total.fill('400');
  await dialog(page).getByLabel('Weight of SUP').fill('3');
  // Weights of 1 and 3 divide 400 into 100 and 300. Cancel then drops this, and the same figures
  // are applied afterwards.
  await expect(dialog(page).getByRole('row', { name: /Substructure|Superstructure/ })).toHaveText([/100$/, /300$/]);
  await dialogButton(page, 'Cancel').click();

  await estimate(page, '400');
  await expect(p6Status(page)).toContainText('Top-down estimate: 400 units over 2 WBS elements and 3 activities.');
  // The second estimate replaces the first instead of adding to it, and there are still three
  // assignments.
  await estimate(page, '800');
  await showWindow(page, 'Assignments');
  await expect(remaining(page)).toHaveCount(3);
  // Of 800 units SUB gets 200, all for FOOT. SUP gets 600, divided by hours: 600 × 240 / 320 = 450
  // for WALL and 150 for ROOF.
  for (const [activity, units] of Object.entries({ FOOT: '200', WALL: '450', ROOF: '150' })) {
    await expect(page.getByLabel(`Remaining Units of CREW on ${activity}`)).toHaveValue(units);
  }

  await periodsOf(page, 'WALL').click();
  await dialogButton(page, 'Spread evenly').click();
  await expect(dialog(page)).toContainText('Remaining units now 450 h; entered 450.');
  await dialogButton(page, 'Clear').click();
  // A locator is looked up anew at each use, so this one also serves when the dialog is opened
  // again later.
  const april = unitsIn(page, 'Apr-26');
  // A lone minus sign is no amount, and Enter must not close the dialog over it.
  await april.press('-');
  await april.press('Enter');
  await expect(dialog(page)).toBeVisible();
  await april.press('Control+a');
  // A comma is taken as the decimal sign, so 20 and a half for April and 100 for June make 120.5.
  await april.pressSequentially('20,5');
  await unitsIn(page, 'Jun-26').fill('100');
  await expect(dialog(page)).toContainText('entered 120.5.');
  await page.keyboard.press('Enter');
  await dialogButton(page, 'OK').click();
  await expect(periodsOf(page, 'WALL')).toHaveText('2 periods');
  await expect(page.getByLabel('Remaining Units of CREW on WALL')).toHaveValue('120.5');

  await showWindow(page, 'Activities');
  await fromMenu(page, 'View', 'Show on Bottom: Activity Usage Spreadsheet');
  // The total, then March to June. Figures are rounded for display, 120.5 to 121 and 20.5 to 21.
  // At 10 per unit the costs are 1,205, 205 and 1,000.
  const planned = ['121', '', '21', '', '100'];
  await expect(usage(page, 'WALL')).toHaveText(planned);
  await page.getByRole('combobox', { name: 'Figures' }).selectOption('Cost');
  await expect(usage(page, 'WALL')).toHaveText(['1.2k', '', '205', '', '1.0k']);
  await page.getByRole('combobox', { name: 'Figures' }).selectOption('Units');

  await showWindow(page, 'Assignments');
  await periodsOf(page, 'WALL').click();
  await expect(april).toHaveValue('20.5');
  await dialogButton(page, 'Clear').click();
  await dialogButton(page, 'OK').click();
  await expect(periodsOf(page, 'WALL')).toHaveText('Plan…');
  await showWindow(page, 'Activities');
  // Without periods the 120.5 units follow the dates of WALL again. April has 22 of its 33
  // weekdays and May has 11, which gives about 80 and 40, and the column for June is gone.
  await expect(usage(page, 'WALL')).toHaveText(['121', '', '80', '40']);
  await page.keyboard.press('Control+z');
  await expect(p6Status(page)).toContainText('Undid: Bucket planning WALL');
  await expect(usage(page, 'WALL')).toHaveText(planned);

  await reopenFromFile(page);
  await showWindow(page, 'Assignments');
  await expect(remaining(page)).toHaveCount(3);
  await periodsOf(page, 'WALL').click();
  await expect(april).toHaveValue('20.5');
  await expect(unitsIn(page, 'Jun-26')).toHaveValue('100');
});
