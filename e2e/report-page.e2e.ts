/*
 * Checks the page on which a stored dashboard is drawn for printing. The page reports its outcome
 * in data attributes of the body, either ready with an orientation or failed with a reason, and
 * the tests read them there. The first test saves a project and a dashboard and compares the sheet
 * with the screen. The second goes through reports that cannot be loaded.
 */
import { expect, type Page, test } from '@playwright/test';
import { fromMenu, p6Status, startInP6 } from './p6-screen';
import { cards, entry, openReport, openReports, startFrom, storedDashboardId } from './reports-screen';
import { failOnPageErrors } from './screen';

test.beforeEach(failOnPageErrors);

/**
 * The spread turns the data attributes into a plain object that can be compared as a whole, so an
 * unexpected extra one fails too.
 */
const outcome = (page: Page) => page.evaluate(() => ({ ...document.body.dataset }));

/** The figures and tables of a dashboard, without what the charts make of their size. */
const figures = (page: Page) => page.locator('.widget').locator('.kpi, td').allTextContents();

/** How high the curve and the histogram are drawn, in pixels. */
const chartHeights = (page: Page) =>
  page
    .locator('.chart.fitted svg[role=img]')
    .evaluateAll((all) => all.map((one) => one.getBoundingClientRect().height));

test('a stored dashboard is printed with the figures of the screen, for which nothing can be pressed', async ({
  page,
}) => {
  await startInP6(page);
  await fromMenu(page, 'File', /^Sample: .*GIS/);
  await expect(p6Status(page)).not.toContainText('Data Date: —');
  // The report reads what is stored, so the project has to be saved before its dashboard is opened
  // there.
  await page.keyboard.press('Control+s');
  await expect(p6Status(page)).toContainText('(version 1).');
  await openReports(page);
  await startFrom(page, 'Project status');
  await expect(entry(page, 'Project status')).toBeVisible();
  await page.getByRole('button', { name: 'Done' }).click();
  // Taken after Done, when editing has ended, as the figures that the sheet must repeat.
  const onScreen = await figures(page);
  expect(onScreen).toContain('+14 dayslate · Baseline 31-Jul-27');
  const heights = await chartHeights(page);
  const id = await storedDashboardId(page);

  await openReport(page, id);
  heights.push(...(await chartHeights(page)));
  // Two charts on the screen and the same two on the sheet make four. Comparing both facts at once
  // shows the count as well when a height is too small.
  expect([heights.length, Math.min(...heights) > 215]).toEqual([4, true]);
  expect(await outcome(page)).toEqual({ orientation: 'landscape', reportReady: '1' });
  expect(await figures(page)).toEqual(onScreen);
  await expect(cards(page).getByRole('button')).toHaveCount(0);
  // Its charts were measured on the sheet, so nothing has to change for the print.
  const drawing = () => cards(page).locator('svg').first().getAttribute('viewBox');
  const measured = await drawing();
  await page.emulateMedia({ media: 'print' });
  expect(await drawing()).toBe(measured);

  // Whatever cannot be drawn makes the report fail.
  await page.addInitScript(() => {
    // Takes effect on pages loaded from now on, which is why the report is opened once more.
    CSSStyleSheet.prototype.replaceSync = () => {
      throw new Error('No paper');
    };
  });
  await openReport(page, id);
  expect(await outcome(page)).toMatchObject({ reportReady: 'error', reportError: 'No paper' });
});

test('a report that cannot be read says why, and its token leaves the address', async ({ page }) => {
  // The part of the application that draws it may be out of reach too.
  await page.route(/report-sheet/, (request) => request.abort());
  await openReport(page, 'gone');
  expect(await outcome(page)).toMatchObject({
    reportReady: 'error',
    reportError: expect.stringContaining('The connection was interrupted'),
  });
  // Lifts the block, so the next failure comes from the missing dashboard and not from the
  // connection.
  await page.unrouteAll();

  await openReport(page, 'gone');
  expect(await outcome(page)).toEqual({ reportReady: 'error', reportError: 'Dashboard not found' });

  const server = 'http://127.0.0.1:9';
  // The text after the id adds two more parameters to the address: a token and a server that does
  // not answer. The token must be gone from the address even though the report fails.
  await openReport(page, `d&token=secret&server=${server}`);
  const message = `Cannot reach the Vantrel Server at ${server}. Check the address and your network.`;
  await expect(page.getByRole('alert')).toHaveText(`Report error: ${message}`);
  expect(await outcome(page)).toEqual({ reportReady: 'error', reportError: message });
  expect(page.url()).not.toContain('secret');
});
