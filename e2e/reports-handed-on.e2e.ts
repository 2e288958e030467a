import { expect, type Locator, type Page, test } from '@playwright/test';
import excel from 'exceljs';
import { strFromU8, unzipSync } from 'fflate';
import { downloadedFile } from './files';
import { activityRows, fromMenu, p6Status, startInP6 } from './p6-screen';
import { card, cards, openReports, startFrom } from './reports-screen';
import { failOnPageErrors } from './screen';

test.beforeEach(failOnPageErrors);

const inspector = (page: Page) => page.getByRole('complementary', { name: 'Inspector' });
const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();

async function drag(page: Page, from: Locator, to: Locator): Promise<void> {
  const { x, y, width, height } = (await to.boundingBox())!;
  await from.hover();
  await page.mouse.down();
  await page.mouse.move(x + width / 2, y + height / 2, { steps: 5 });
  await page.mouse.up();
}

/** The id under which the browser keeps the only dashboard. */
function dashboardId(page: Page): Promise<string> {
  return page.evaluate(async () => {
    const opening = indexedDB.open('vantrel-local');
    await new Promise((resolve) => {
      opening.onsuccess = resolve;
    });
    const reading = opening.result.transaction('dashboards').objectStore('dashboards').getAllKeys();
    await new Promise((resolve) => {
      reading.onsuccess = resolve;
    });
    return String(reading.result[0]);
  });
}

/** The figure beside a label, on the first sheet of a workbook. */
async function inWorkbook(content: string | Buffer, label: string): Promise<unknown> {
  const workbook = new excel.Workbook();
  await workbook.xlsx.load(Buffer.from(content).buffer as ArrayBuffer);
  const [summary] = workbook.worksheets;
  const labels = summary.getColumn(1).values as string[];
  return summary.getRow(labels.indexOf(label)).getCell(2).value;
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
  await expect(project).toHaveText('45 of 45 activities');
  await page.keyboard.press('Control+s');
  await expect(p6Status(page)).toContainText('(version 1).');

  await openReports(page);
  await startFrom(page, 'Blank dashboard');
  await inspector(page).getByRole('button', { name: 'Text / note' }).click();
  await press(page, 'Add / Page');
  await inspector(page).getByRole('button', { name: 'KPI tile' }).click();
  await inspector(page).getByLabel('Title', { exact: true }).fill('Value for money');
  await inspector(page).getByRole('combobox', { name: 'Measure' }).selectOption('CPI');
  const tile = card(page, 'Value for money');
  const figure = await tile.locator('.widget-body').innerText();
  expect(figure).toMatch(/^\d\.\d\d$/);

  await drag(page, tile.getByTitle('Drag to move'), cards(page).first());
  await expect(cards(page).first()).toContainText('Value for money');
  await drag(page, tile.getByTitle('Drag to resize'), card(page, 'Text / note'));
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
  await press(page, 'Underline');
  await press(page, 'Back to the schedule');
  await expect(project).toHaveText('45 of 45 activities');

  await openReports(page);
  const workbook = await downloadedFile(page, () => press(page, 'Excel'));
  expect(workbook.name).toBe('GIS-220_New_dashboard.xlsx');
  expect(await inWorkbook(workbook.content, 'CPI')).toBe(figure);
  const deck = await downloadedFile(page, () => press(page, 'PowerPoint'));
  expect(deck.name).toBe('GIS-220_New_dashboard.pptx');
  const slide = strFromU8(unzipSync(Buffer.from(deck.content))['ppt/slides/slide1.xml']);
  expect(slide).toContain(`>${figure}<`);
  expect(slide).toContain('>Value for money<');

  await page.goto(`/#report=${await dashboardId(page)}`);
  await page.reload();
  await expect(page.locator('body')).toHaveAttribute('data-report-ready', '1');
  await expect(tile).toHaveClass(/head-underline/);
  await expect(tile).toContainText(figure);

  await page.goto('/#');
  await page.reload();
  await expect(page.getByRole('menubar')).toBeVisible();
  await openReports(page);
  await press(page, 'Customise');
  await expect(cards(page).first()).toContainText('Value for money');
  await expect(size).toHaveText(sizeNow);
});
