/*
 * Compares an exported Excel workbook with the dashboard on the screen, in the hardest case: the
 * dashboard shows a stored project while another is open, and a filter is on. The expected figures
 * are not written down; they are read from the file and looked for on the cards, so both sides
 * must agree.
 */
import { expect, test } from '@playwright/test';
import excel from 'exceljs';
import { buildSampleProject } from '../src/interchange/samples/registry';
import { downloadedFile } from './files';
import { fromMenu, p6Status, startInP6, storeProject } from './p6-screen';
import { card, openReports, startFrom } from './reports-screen';
import { failOnPageErrors } from './screen';

test.beforeEach(failOnPageErrors);

test('the workbook has the figures that the dashboard shows, filtered and of a project that is not open', async ({
  page,
}) => {
  await startInP6(page);
  const schedule = buildSampleProject('gis').schedule!;
  await storeProject(page, schedule);
  // Opening the hotel puts the stored substation in the background. A workbook made from the open
  // project would then carry other figures and another name.
  await fromMenu(page, 'File', /^Sample: .*[Hh]otel/);
  await expect(p6Status(page)).toContainText('Corvessa Bay Hotel');

  await openReports(page);
  await startFrom(page, 'Planning dashboard');
  await page.getByRole('button', { name: 'Done' }).click();
  await page
    .getByLabel('Project shown by this dashboard')
    .selectOption(`${schedule.projectCode} – ${schedule.projectName}`);
  await card(page, 'Discipline').getByRole('button', { name: 'Procurement' }).click();
  const file = await downloadedFile(page, () => page.getByRole('button', { name: 'Excel' }).click());
  // The name starts with the code of the project shown, not of the open one.
  expect(file.name).toBe('GIS-220_Planning_dashboard.xlsx');
  await expect(page.locator('.reports-message')).toHaveCount(0);

  const workbook = new excel.Workbook();
  await workbook.xlsx.load(Buffer.from(file.content).buffer as ArrayBuffer);
  // Column values keep their row numbers as indexes, so the place of a measure in column 1 is also
  // the place of its value in column 2. A missing measure gives index -1 and the text "undefined",
  // which no card should contain.
  const [measures, values] = [1, 2].map((place) => workbook.getWorksheet('Summary')!.getColumn(place).values);
  for (const [title, measure] of [
    ['Schedule performance (SPI)', 'SPI'],
    ['Cost performance (CPI)', 'CPI'],
    ['Forecast finish', 'Forecast finish'],
  ]) {
    await expect(card(page, title)).toContainText(String(values[measures.indexOf(measure)]));
  }
});
