/*
 * Covers three dialogs of the Enterprise menu: roles that are priced, assigned and merged,
 * resource rates that apply from a date, and resource curves. Each test opens the example building
 * for itself and needs nothing from the others. The locators are looked up anew at each use, so
 * one that is made early still fits after rows have been added, sorted or merged away.
 */
import { expect, type Page, test } from '@playwright/test';
import { activityRow, dialogButton, fromMenu, openBuilding, p6Status } from './p6-screen';
import { failOnPageErrors } from './screen';

test.beforeEach(failOnPageErrors);

const dialog = (page: Page) => page.getByRole('dialog');
const field = (page: Page, name: string) => dialog(page).getByLabel(name, { exact: true });
const table = (page: Page, name: string) => dialog(page).getByRole('grid', { name, exact: true });
const roleRows = (page: Page) => table(page, 'Roles').locator('tbody tr');

test('a role is made, priced, assigned and merged into another, and one undo brings it back', async ({ page }) => {
  await openBuilding(page);
  await fromMenu(page, 'Enterprise', 'Roles…');
  for (const [code, name] of [
    ['ELEC', 'Electrician'],
    ['FIT', 'Fitter'],
  ]) {
    await dialogButton(page, 'Add').click();
    await field(page, 'Role ID').fill(code);
    await field(page, 'Role Name').fill(name);
  }
  await dialog(page).getByRole('tab', { name: 'Units & Prices' }).click();
  // fill needs exactly one match, so this also relies on the price table showing a single price
  // field for the role added last.
  await table(page, 'Prices')
    .getByLabel(/^Price \/ Unit of/)
    .fill('50');
  await dialogButton(page, 'Close').click();

  await activityRow(page, 'SW-100').click();
  await fromMenu(page, 'Edit', 'Assign Roles…');
  await expect(dialog(page)).toHaveAccessibleName('Assign Roles – 1 activity');
  await roleRows(page).filter({ hasText: 'FIT' }).click();
  await dialogButton(page, 'Assign').click();
  await expect(p6Status(page)).toContainText('Assigned role FIT to 1 activity.');

  await fromMenu(page, 'Enterprise', 'Roles…');
  await roleRows(page).filter({ hasText: 'FIT' }).click();
  await dialogButton(page, 'Del. / Merge').click();
  const question = page.getByRole('dialog', { name: 'FIT is used by 1 assignment.' });
  // An answer that names no role changes nothing: both roles are still there, and FIT keeps its
  // assignment.
  await question.getByLabel('Answer').fill('NONE');
  await question.getByRole('button', { name: 'OK' }).click();
  await page.getByRole('dialog', { name: 'No role NONE.' }).getByRole('button', { name: 'OK' }).click();
  // The cells of a row are read without gaps: the ID, the name and the number of assignments, so
  // "FITFitter1" is FIT, Fitter, 1.
  await expect(roleRows(page)).toHaveText(['ELECElectrician0', 'FITFitter1']);
  await dialogButton(page, 'Del. / Merge').click();
  // The question suggests the other role by itself, so OK alone merges FIT into ELEC, whose count
  // goes from 0 to 1.
  await expect(question.getByLabel('Answer')).toHaveValue('ELEC');
  await question.getByRole('button', { name: 'OK' }).click();
  await expect(roleRows(page)).toHaveText(['ELECElectrician1']);
  await dialogButton(page, 'Close').click();

  await fromMenu(page, 'Edit', 'Undo Merge role into ELEC');
  await fromMenu(page, 'Enterprise', 'Roles…');
  await expect(roleRows(page)).toHaveText(['ELECElectrician0', 'FITFitter1']);
});

test('a date that is typed stays with its rate, and the rates are in order once it is left', async ({ page }) => {
  await openBuilding(page);
  await fromMenu(page, 'Enterprise', 'Resource Rates and Shifts…');
  const rates = table(page, 'Prices and limits over time').locator('tbody tr');
  for (const price of ['10', '20']) {
    await dialog(page).getByRole('button', { name: 'Add rate' }).click();
    await rates
      .last()
      .getByLabel(/^Price \/ Unit of/)
      .fill(price);
  }
  // Reads date and price of each rate from the flat list of inputs. A row has seven of them, and a
  // remainder below 2 keeps the first two: places 0 and 1, then 7 and 8. It reads once and doesn't
  // wait, so the focus is checked first each time.
  const shown = () =>
    rates
      .locator('input')
      .evaluateAll((inputs) =>
        inputs.map((input) => (input as HTMLInputElement).value).filter((_, place) => place % 7 < 2),
      );
  await rates.first().getByLabel('Effective date').fill('2026-01-02');
  await rates.last().getByLabel('Effective date').fill('2026-01-04');

  // The rate passes the other one while the field still has the focus.
  await rates.first().getByLabel('Effective date').focus();
  await page.keyboard.press('ControlOrMeta+a');
  await page.keyboard.type('30-Jan-26');
  await expect(rates.first().getByLabel('Effective date')).toBeFocused();
  // 30-Jan is already later than 04-Jan, but the rows keep their places as long as the date has
  // the focus. Sorting now would pull the field away from under the typing.
  expect(await shown()).toEqual(['30-Jan-26', '10.00', '04-Jan-26', '20.00']);
  await page.keyboard.press('Tab');
  // Leaving the date sorts the rates. The focus goes along with the moved row to the price next to
  // the date.
  await expect(rates.last().getByLabel(/^Price \/ Unit of/)).toBeFocused();
  // The price with the focus is shown as the bare "10", the other one with its two decimals.
  expect(await shown()).toEqual(['04-Jan-26', '20.00', '30-Jan-26', '10']);
});

test('a curve is copied and changed, and its line follows the bars', async ({ page }) => {
  await openBuilding(page);
  await fromMenu(page, 'Enterprise', 'Resource Curves…');
  await dialog(page).getByRole('option', { name: 'Linear (standard)' }).click();
  // A standard curve can't be changed, hence the copy.
  await expect(field(page, '50%')).toBeDisabled();
  await dialog(page).getByRole('button', { name: 'Add (copy)' }).click();
  await field(page, 'Curve name').fill('Late');
  const chart = dialog(page).getByRole('img', { name: 'Late curve' });
  // The points are x and y in turn, so place 21 is the y of the eleventh point, which at steps of
  // 5% is the one at 50%. In SVG y grows downwards: a larger number is a lower line.
  const halfway = async () => Number((await chart.locator('polyline').getAttribute('points'))!.split(/[ ,]/)[21]);
  expect(await halfway()).toBeCloseTo(48);
  // Empties the ten bars from 0% to 45%. With nothing spent in the first half, the line at 50%
  // sinks from 48 to beyond 80.
  for (let percent = 0; percent < 50; percent += 5) await field(page, `${percent}%`).fill('0');
  expect(await halfway()).toBeGreaterThan(80);
  await dialog(page).getByRole('button', { name: 'Delete' }).click();
  await page.getByRole('dialog', { name: 'Delete Late?' }).getByRole('button', { name: 'OK' }).click();
  await expect(dialog(page).getByRole('option')).toHaveCount(8);
});
