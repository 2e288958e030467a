/*
 * Follows dashboard figures out of the app and compares them with what the cards show. The first
 * test builds a tile, moves, sizes and styles it, then looks for its figure in a workbook, in
 * slides and in a report, and for its place and size after a reload. The second exports a filtered
 * dashboard of a stored project while another one is open. Both read the workbook through
 * summaryOf, which turns its first sheet into a map from label to value.
 */
import { expect, type Locator, type Page, test } from '@playwright/test';
import excel from 'exceljs';
import { strFromU8, unzipSync } from 'fflate';
import { buildSampleProject } from '../src/interchange/samples/registry';
import { downloadedFile } from './files';
import { activityRows, fromMenu, p6Status, startInP6, storeProject } from './p6-screen';
import {
  card,
  cards,
  inspector,
  openDashboard,
  openReport,
  openReports,
  startFrom,
  storedDashboardId,
} from './reports-screen';
import { failOnPageErrors, press } from './screen';

test.beforeEach(failOnPageErrors);

async function drag(page: Page, from: Locator, to: Locator): Promise<void> {
  // The target is measured before the button goes down, so the aim is its middle as it stood then.
  // Five steps give the page several moves to follow instead of one jump.
  const { x, y, width, height } = (await to.boundingBox())!;
  await from.hover();
  await page.mouse.down();
  await page.mouse.move(x + width / 2, y + height / 2, { steps: 5 });
  await page.mouse.up();
}

/** The figures on the first sheet of a workbook, by the labels beside them. */
async function summaryOf(content: string | Buffer): Promise<Map<unknown, unknown>> {
  const workbook = new excel.Workbook();
  await workbook.xlsx.load(Buffer.from(content).buffer as ArrayBuffer);
  const figures = new Map<unknown, unknown>();
  // Empty rows are passed over, and of two rows with the same label the later one wins.
  workbook.getWorksheet('Summary')!.eachRow((row) => figures.set(row.getCell(1).value, row.getCell(2).value));
  return figures;
}

test("a card is made one's own, and its figure is handed on in a workbook, on slides and in a report", async ({
  page,
}) => {
  await startInP6(page);
  await fromMenu(page, 'File', /^Sample: 220 kV GIS/);
  await activityRows(page).first().click();
  await page.keyboard.press('Delete');
  await page.getByRole('dialog').getByRole('button', { name: 'OK' }).click();
  const project = page.locator('.p6t-count');
  // This count comes back further down, to show that an undo at the dashboard has not brought the
  // deleted row back.
  await expect(project).toHaveText('45 of 45 activities');
  await page.keyboard.press('Control+s');
  await expect(p6Status(page)).toContainText('(version 1).');

  const drawing = '<svg xmlns="http://www.w3.org/2000/svg" width="40" height="10"><rect width="40" height="10"/></svg>';
  const image = `data:image/svg+xml;base64,${btoa(drawing)}`;
  await openDashboard(page, {
    name: 'Weekly',
    widgets: [{ id: 'logo', kind: 'image', title: 'Logo', w: 6, h: 1, image }],
  });
  await card(page, 'Logo').click();
  await press(page, 'Add / Page');
  await inspector(page).getByRole('button', { name: 'KPI tile' }).click();
  await inspector(page).getByLabel('Title', { exact: true }).fill('Value for money');
  await inspector(page).getByRole('combobox', { name: 'Measure' }).selectOption('CPI');
  const tile = card(page, 'Value for money');
  // This text is the reference for the workbook, the slide and the report. The pattern wants one
  // digit, a point and two more, so "0.99" passes and an empty tile or a placeholder does not.
  const figure = await tile.locator('.widget-body').innerText();
  expect(figure).toMatch(/^\d\.\d\d$/);

  await drag(page, tile.getByTitle('Drag to move'), cards(page).first());
  await expect(cards(page).first()).toContainText('Value for money');
  // The size that comes of this depends on the layout, so the test asks only that it is no longer
  // 3×1, and keeps the text to compare after the reload.
  await drag(page, tile.getByTitle('Drag to resize'), card(page, 'Logo'));
  const size = tile.getByTitle('Width × height');
  await expect(size).not.toHaveText('3×1');
  const sizeNow = await size.innerText();
  await inspector(page).getByRole('tab', { name: 'Look' }).click();
  // What follows each other at once is taken back as one.
  await page.waitForTimeout(800);
  await press(page, 'Filled');
  await expect(tile).toHaveClass(/head-filled/);
  await cards(page).first().click();
  await page.keyboard.press('Control+z');
  await expect(tile).toHaveClass(/head-plain/);
  // This look is the last one given, and the one the report has to show later.
  await press(page, 'Underline');
  await press(page, 'Back to the schedule');
  // Control+Z was pressed at the dashboard. Had it reached the schedule, the deleted activity
  // would be back and the count would differ.
  await expect(project).toHaveText('45 of 45 activities');

  await openReports(page);
  const workbook = await downloadedFile(page, () => press(page, 'Excel'));
  expect(workbook.name).toBe('GIS-220_Weekly.xlsx');
  expect((await summaryOf(workbook.content)).get('CPI')).toBe(figure);
  const deck = await downloadedFile(page, () => press(page, 'PowerPoint'));
  expect(deck.name).toBe('GIS-220_Weekly.pptx');
  await expect(page.locator('.reports-message')).toContainText('PowerPoint saved');
  // A presentation is a zip archive, so its slides and pictures can be read as single entries.
  const parts = unzipSync(Buffer.from(deck.content));
  const slide = strFromU8(parts['ppt/slides/slide1.xml']);
  // The angle brackets make the figure the whole text of an element, so that a longer number
  // containing it does not pass.
  expect(slide).toContain(`>${figure}<`);
  expect(slide).toContain('>Value for money<');
  // Not every program can show a drawing.
  expect(Object.keys(parts).filter((path) => /media\/.+png$/.test(path))).toHaveLength(1);

  // The report is loaded anew, so its look and figure come from what was stored and not from the
  // page used so far.
  await openReport(page, await storedDashboardId(page));
  await expect(tile).toHaveClass(/head-underline/);
  await expect(tile).toContainText(figure);

  // Leaving the report changes only the fragment, which loads nothing, hence the reload.
  await page.goto('/#');
  await page.reload();
  await expect(page.getByRole('menubar')).toBeVisible();
  await openReports(page);
  await press(page, 'Customise');
  await expect(cards(page).first()).toContainText('Value for money');
  // The locator finds the tile of the reloaded page, while sizeNow is still the text from before.
  await expect(size).toHaveText(sizeNow);
});

test('the workbook has the figures that the dashboard shows, filtered and of a project that is not open', async ({
  page,
}) => {
  await startInP6(page);
  const schedule = buildSampleProject('gis').schedule!;
  // The sample is only stored here. The hotel is opened next, so the dashboard has to take its
  // figures from a project that is not the open one.
  await storeProject(page, schedule);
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
  // The name starts with the code of the project shown, not with that of the open hotel, and the
  // blank in the dashboard's name becomes an underscore.
  expect(file.name).toBe('GIS-220_Planning_dashboard.xlsx');
  await expect(page.locator('.reports-message')).toHaveCount(0);

  const summary = await summaryOf(file.content);
  for (const [title, measure] of [
    ['Schedule performance (SPI)', 'SPI'],
    ['Cost performance (CPI)', 'CPI'],
    ['Forecast finish', 'Forecast finish'],
  ]) {
    // A label that the sheet lacks gives the text "undefined", which no card shows, so a missing
    // row fails as well.
    await expect(card(page, title)).toContainText(String(summary.get(measure)));
  }
});
