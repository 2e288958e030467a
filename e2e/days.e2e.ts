/*
 * Follows one duration through the places that show or take days: table, Global Change, filter,
 * details, workbook and dashboard. Three activities have calendars with days of different length,
 * and the project's default calendar has yet another. A conversion by the wrong calendar therefore
 * gives a wrong number somewhere. The steps build on each other: the 4 typed first is what Global
 * Change looks for, and its 5 is what all later steps expect.
 */
import { expect, type Page, test } from '@playwright/test';
import excel from 'exceljs';
import { standardCalendar, twentyFourHourCalendar } from '../src/core/calendar/calendar';
import { exampleProject } from '../src/core/schedule/example-project.fixture';
import { downloadedFile } from './files';
import { activityRow, activityRows, dialogButton, fromMenu, openProject, p6Status, startInP6 } from './p6-screen';
import { card, openDashboard } from './reports-screen';
import { failOnPageErrors } from './screen';

test.beforeEach(failOnPageErrors);

/** Calendars with days of 8, 10 and 24 hours; the day of the project itself has 22. */
const calendars = [
  { ...twentyFourHourCalendar('22'), hoursPerDay: 22 },
  standardCalendar('8'),
  { ...standardCalendar('10'), hoursPerDay: 10 },
  twentyFourHourCalendar('24'),
];
/**
 * The digits after the letter are the id of the calendar and also the hours of its day.
 */
const names = ['A8', 'A10', 'A24'];

/** What the table shows as Original Duration. */
const duration = (page: Page, code: string) => activityRow(page, `Activity ${code}`).getByRole('gridcell').nth(2);

test('five days are five days, on whatever calendar and wherever they are told or typed', async ({ page }) => {
  // All three get the same 240 hours, which make 30 days of 8 hours, 24 of 10 and 10 of 24. By the
  // project's 22 hours each would show about 10.9.
  const activities = Object.fromEntries(names.map((code) => [code, { hours: 240, calendarId: code.slice(1) }]));
  await startInP6(page);
  await openProject(page, exampleProject(activities, [], { calendars, defaultCalendarId: '22' }));

  await test.step('typed into the table', async () => {
    for (const [place, code] of names.entries()) {
      await expect(duration(page, code)).toHaveText(['30', '24', '10'][place]);
      await duration(page, code).dblclick();
      // Selects the old number, so that the 4 replaces it instead of joining it.
      await page.keyboard.press('ControlOrMeta+a');
      await page.keyboard.type('4');
      await page.keyboard.press('Enter');
    }
  });

  await test.step('changed by Global Change', async () => {
    await fromMenu(page, 'Tools', 'Global Change…');
    await page.getByRole('button', { name: 'Add If row' }).click();
    await page.getByLabel('Parameter 1').selectOption('Original Duration');
    // The condition is in days as well: 4 days are 32, 40 and 96 hours here, and all three have to
    // match for the count of 3 below.
    await page.getByLabel('Value 1', { exact: true }).fill('4');
    await page.getByLabel('Then column 1').selectOption('Original Duration');
    await page.getByLabel('Then operator 1').selectOption('set');
    await page.getByLabel('Then value 1').fill('5');
    await dialogButton(page, 'Change…').click();
    await dialogButton(page, 'Commit Changes').click();
    await expect(p6Status(page)).toContainText('Global Change applied: 3 values changed.');
  });

  await test.step('found by a filter', async () => {
    await fromMenu(page, 'View', 'Filters…');
    await dialogButton(page, 'New...').click();
    await page.keyboard.type('Five days');
    await page.getByLabel('Parameter 1').selectOption('Original Duration');
    // Five days are 40, 50 and 120 hours, so a filter that compared hours with one fixed figure
    // would not find all three rows.
    await page.getByLabel('Value 1').fill('5');
    await dialogButton(page, 'OK').click();
    // The first OK is for the new filter, the second for the list of filters.
    await dialogButton(page, 'OK').click();
    await expect(activityRows(page)).toHaveCount(3);
  });

  await test.step('told by the details', async () => {
    for (const code of names) {
      await expect(duration(page, code)).toHaveText('5');
      await duration(page, code).click();
      await page.locator('.p6-tabs').getByText('Status', { exact: true }).click();
      await expect(page.getByLabel('Original duration')).toHaveValue('5');
    }
  });

  await test.step('written into a workbook', async () => {
    const file = await downloadedFile(page, () => fromMenu(page, 'File', 'Export to Excel (.xlsx) – current layout'));
    const workbook = new excel.Workbook();
    await workbook.xlsx.load(Buffer.from(file.content).buffer as ArrayBuffer);
    // Columns count from 1 in exceljs, so this is the same third column as in the table. The last
    // three values leave out whatever heads the column.
    expect(workbook.worksheets[0].getColumn(3).values.slice(-3)).toEqual([5, 5, 5]);
  });

  await openDashboard(page, {
    widgets: [{ id: 't', kind: 'table', title: 'All', w: 12, h: 3, filter: 'all', columns: ['code', 'origDur'] }],
  });
  for (const code of names) {
    // The cells of a row join without a space, so A8 with 5 days reads A85.
    await expect(card(page, 'All').getByRole('row').filter({ hasText: code })).toHaveText(`${code}5`);
  }
});
