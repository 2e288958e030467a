/*
 * Covers user defined fields from their definition to their values: calculated and indicator
 * fields, typed input, deletion with undo, and Global Change. Both tests store a layout with
 * columns for the fields before the application starts, since the table would otherwise not show
 * what they look for. They then open a tiny project and compare what a dialog or field accepts
 * with what the row of A1 displays.
 */
import { expect, test } from '@playwright/test';
import { exampleProject } from '../src/core/schedule/example-project.fixture';
import { activityRow, dialogButton, fromMenu, openProject, startInP6 } from './p6-screen';
import { failOnPageErrors } from './screen';

test.beforeEach(failOnPageErrors);

test('a formula and an indicator become columns, and a field goes with its values', async ({ page }) => {
  await page.addInitScript(() => {
    // Crew days and Light have columns here before the fields exist. Once the dialog adds them,
    // their values appear in the row without any change to the layout.
    const columns = ['code', 'user:Crew days', 'user:Light', 'user:Zone'].map((id) => ({ id, width: 90 }));
    localStorage['vantrel.p6.layout.v1'] = JSON.stringify({ columns });
  });
  await startInP6(page);
  await openProject(page, exampleProject({ A1: { userFields: { Zone: 'East' } } }));
  const dialog = page.getByRole('dialog');
  const row = activityRow(page, 'A1');
  const add = async (title: string, type: string) => {
    // The title is filled in first but Enter is pressed in it last, because that adds the field
    // and the type must be chosen by then.
    await page.getByLabel('New field title').fill(title);
    await page.getByLabel('Data type of the new field').selectOption(type);
    await page.getByLabel('New field title').press('Enter');
  };

  await fromMenu(page, 'Enterprise', 'User Defined Fields…');
  await add('Crew days', 'number');
  const formula = page.getByLabel('Formula of Crew days');
  await formula.fill('[Original Duration] * 3 + [Zones]');
  await formula.press('Tab');
  // Positions count from 1: the first bracket pair takes 19 characters and " * 3 + " another 7, so
  // [Zones] starts at 27.
  await expect(dialog.getByText('Unknown field [Zones] at position 27')).toBeVisible();
  // Field names are found regardless of case. A1 has a duration of 5, which gives 15.
  await formula.fill('[original duration] * 3');
  await formula.press('Enter');
  await expect(row).toContainText('15');
  await add('Light', 'indicator');
  await dialog.getByLabel('Based on field').selectOption('Original Duration');
  await expect(row).toContainText('🟡');
  // The duration of 5 now meets the second value, and the indicator changes from yellow to green.
  await dialog.getByLabel('Value 2').fill('5');
  await expect(row).toContainText('🟢');

  await expect(row).toContainText('East');
  await dialog.getByRole('button', { name: 'Delete Zone' }).click();
  await expect(page.getByText('Delete Zone and its values on 1 activity?')).toBeVisible();
  await page.keyboard.press('Enter');
  await expect(row).not.toContainText('East');
  await dialogButton(page, 'Close').click();
  // Undo brings back the field together with its value, as the column could not show East without
  // both.
  await page.keyboard.press('Control+z');
  await expect(row).toContainText('East');
});

test('a field takes what its type says, in the table and beside it, and is calculated by Global Change', async ({
  page,
}) => {
  await page.addInitScript(() => {
    const columns = ['code', 'user:Quantity', 'user:Due'].map((id) => ({ id, width: 90 }));
    localStorage['vantrel.p6.layout.v1'] = JSON.stringify({ columns });
  });
  await startInP6(page);
  const udfDefs = [
    { name: 'Quantity', type: 'number' },
    { name: 'Due', type: 'date' },
  ] as const;
  // The stored text is no number although the field is one. It is displayed as it stands, while
  // the date takes the format of the table.
  const userFields = { Quantity: 'some', Due: '2026-03-05' };
  await openProject(page, exampleProject({ A1: { userFields }, A2: {} }, [], { udfDefs: [...udfDefs] }));
  const row = activityRow(page, 'A1');
  const cell = row.getByRole('gridcell').nth(1);
  await expect(row).toContainText('some05-Mar-26');
  const type = async (text: string) => {
    await cell.dblclick();
    await page.getByLabel('Quantity of A1').fill(text);
    await page.getByLabel('Quantity of A1').press('Enter');
  };
  await type('ten');
  await expect(page.getByText('Quantity of A1 is unchanged: "ten" is not a valid number.')).toBeVisible();
  // The comma between the thousands is accepted as part of a number.
  await type('2,279');
  await expect(cell).toHaveText('2,279');

  await page.getByRole('tab', { name: 'UDFs' }).click();
  const quantity = page.getByLabel('Quantity', { exact: true });
  // Beside the table, unreadable text stays in the field and is marked invalid, while the activity
  // keeps its last good value. Readable text reaches the table at once, without Enter.
  await quantity.fill('much');
  await expect(quantity).toHaveAttribute('aria-invalid', 'true');
  await expect(cell).toHaveText('2,279');
  await quantity.fill('2000');
  await expect(cell).toHaveText('2,000');

  await fromMenu(page, 'Tools', 'Global Change…');
  await page.getByLabel('Then column 1').selectOption('Quantity');
  await page.getByLabel('Then operator 1').selectOption('×');
  await page.getByLabel('Then value 1').fill('1.1');
  await dialogButton(page, 'Change…').click();
  // 2,000 × 1.1 is 2,200. A2 has no quantity to multiply, so the report counts one change. The
  // table gets the value when the report is committed.
  await expect(page.getByRole('dialog', { name: 'Global Change Report: 1 change' })).toContainText('2,200');
  await dialogButton(page, 'Commit Changes').click();
  await expect(cell).toHaveText('2,200');
});
