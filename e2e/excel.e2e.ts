/*
 * Takes a sample's activities out to a workbook, edits that workbook in memory and brings it back
 * through the import dialog, to check the preview, the import and the undo. One workbook object
 * lives through the whole test, so its edits add up from one upload to the next. The unchanged
 * file has to go first, because it shows that the round trip alone changes nothing.
 */
import { expect, test } from '@playwright/test';
import excel from 'exceljs';
import { downloadedFile } from './files';
import { activityRow, dialogButton, fromMenu, p6Status, startInP6 } from './p6-screen';
import { failOnPageErrors } from './screen';

test.beforeEach(failOnPageErrors);
// Local midnight here is still the day before in UTC, so a date that slipped between the two would
// show up as a changed value in the first preview.
test.use({ timezoneId: 'Pacific/Auckland' });

test('a foreman edits the exported layout, and one undo takes his import back', async ({ page }) => {
  await startInP6(page);
  await fromMenu(page, 'File', /^Sample: 220 kV GIS/);
  const file = await downloadedFile(page, () => fromMenu(page, 'File', 'Export to Excel (.xlsx) – current layout'));
  expect(file.name).toBe('GIS-220-activities.xlsx');
  await expect(p6Status(page)).toContainText('Exported 46 activities with 8 columns to Excel.');

  const workbook = new excel.Workbook();
  await workbook.xlsx.load(Buffer.from(file.content).buffer as ArrayBuffer);
  const [sheet] = workbook.worksheets;
  // ExcelJS numbers rows from 1 and leaves place 0 of a column's values empty, so the index of a
  // code is its row number.
  const rowOf = (code: string) => sheet.getRow((sheet.getColumn(1).values as string[]).indexOf(code));
  // Writes the workbook as it stands at the call, so edits must come before it.
  const edited = async () => ({
    name: 'foreman.xlsx',
    mimeType: 'application/octet-stream',
    buffer: Buffer.from(await workbook.xlsx.writeBuffer()),
  });

  await fromMenu(page, 'File', 'Import from Excel…');
  const choice = page.getByLabel('Spreadsheet (.xlsx, .csv)');
  const preview = page.locator('.p6-grid');
  await choice.setInputFiles(await edited());
  await expect(preview).toContainText('Activities updated0 (0 values change)');
  await expect(dialogButton(page, 'Import')).toBeDisabled();

  // C-6000 gets two new values. The word in C-6020 is no duration and is only reported, and the
  // unknown C-6030 is skipped until the box for adding is ticked.
  rowOf('C-6000').getCell(2).value = 'Site tests';
  rowOf('C-6000').getCell(3).value = 70;
  rowOf('C-6020').getCell(3).value = 'soon';
  sheet.addRow(['C-6030', 'Handover party']);
  await choice.setInputFiles(await edited());
  await expect(preview).toContainText('Activities updated1 (2 values change)');
  await expect(preview).toContainText('(skipped)1: C-6030');
  await expect(preview).toContainText('1: C-6020, Original Duration: soon');
  // The refused file does not take the place of the one before: the import below still brings in
  // foreman.xlsx.
  await choice.setInputFiles({ name: 'notes.xlsx', mimeType: '', buffer: Buffer.from('Call the crane driver') });
  await expect(page.getByRole('alert')).toHaveText(/^Could not read notes\.xlsx: It is no Excel workbook/);
  await page.getByLabel('Add activities whose Activity ID').check();
  await expect(preview).toContainText('Activities added1');
  await dialogButton(page, 'Import').click();

  await expect(p6Status(page)).toContainText(
    'Imported foreman.xlsx: 1 activity updated, 1 added, 3 values changed. Press F9 to reschedule.',
  );
  await page.getByPlaceholder('Find').fill('C-60');
  await expect(activityRow(page, 'Site tests')).toContainText('70');
  await expect(activityRow(page, 'Handover party')).toBeVisible();
  await fromMenu(page, 'Edit', 'Undo Import foreman.xlsx');
  await expect(activityRow(page, 'Handover party')).toHaveCount(0);
  await expect(activityRow(page, 'C-6000')).toContainText('Pre-commissioning');
});
