/*
 * Checks two results that leave the P6 screen as files: a comparison of the open schedule with an
 * earlier export, and a project published as web pages. Both tests examine the downloaded bytes
 * outside the page that made them. The first feeds the export back into the comparison and then
 * reads the CSV made from it; the second unpacks the archive into a temporary folder and opens its
 * pages from disk. Activity ST-310 of the sample building is followed through both.
 */
import { mkdir, mkdtemp, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { pathToFileURL } from 'node:url';
import { expect, type Page, test } from '@playwright/test';
import { strFromU8, unzipSync } from 'fflate';
import { downloadedFile } from './files';
import { activityRow, dialogButton, fromMenu, openBuilding, p6Status } from './p6-screen';
import { failOnPageErrors } from './screen';

test.beforeEach(failOnPageErrors);

/**
 * Returns the click as a function instead of doing it, so that downloadedFile can run it when it
 * is ready for the download.
 */
const press = (page: Page, name: string) => () => dialogButton(page, name).click();

test('a planner shows what has changed since an earlier issue', async ({ page }) => {
  // Runs before the scripts of the page, so the app already starts with this date format. The
  // dialog must use it, while the CSV must not.
  await page.addInitScript(() => {
    localStorage['vantrel.p6.prefs.v1'] = '{"dateFormat":"mm/dd/yyyy"}';
  });
  await openBuilding(page);
  // The earlier issue has to be exported before the edits below, or there would be no difference
  // to find.
  const issue = await downloadedFile(page, () => fromMenu(page, 'File', 'Export… (XER)'));
  await activityRow(page, 'ST-310').click();
  // A name that begins with an equals sign would be read as a formula by a spreadsheet. The dialog
  // shows it as typed, and the CSV puts an apostrophe before it.
  await page.locator('.p6-lowerbody').getByLabel('Name', { exact: true }).fill('=Roof Slab');
  await page.locator('.p6-tabs').getByRole('tab', { name: 'Status' }).click();
  await page.getByLabel('Original duration (days)').fill('20');
  await page.keyboard.press('F9');
  await dialogButton(page, 'Schedule').click();
  await expect(p6Status(page)).toContainText('Scheduled: finish');

  await fromMenu(page, 'Tools', 'Claim Digger (compare schedules)…');
  const dialog = page.getByRole('dialog', { name: 'Claim Digger' });
  const file = dialog.getByLabel('Compare with a file (XER / XML)');
  await file.setInputFiles({ name: issue.name, mimeType: '', buffer: Buffer.from(issue.content) });
  // Duration grows from 15 to 20 working days. Those five days carry the finish from Friday, 29
  // May to Friday, 5 June, which is 7 days on the calendar.
  await expect(dialog.getByRole('row', { name: 'Current DEMO-RC DD 04/20/2026' })).toContainText('(+7d)');
  // The text of a row joins its cells without a space: the field, the earlier value and the
  // current one.
  await expect(dialog.getByRole('row', { name: 'ST-310' })).toContainText('Activity NameRoof Slab=Roof Slab');
  await expect(dialog.getByRole('row', { name: 'Original Duration' })).toContainText('15d20d');
  await expect(dialog.getByRole('row', { name: 'Finish 05/29/2026 06/05/2026' }).first()).toBeVisible();
  await expect(dialog.getByRole('tab', { name: 'Relationships (0)' })).toBeVisible();

  const csv = await downloadedFile(page, press(page, 'Export CSV (Excel)'));
  expect(csv.name).toBe('claim-digger-DEMO-RC.csv');
  // The byte order mark at the start lets Excel recognise the file as UTF-8.
  expect(String(csv.content)).toMatch(/^\ufeff"Type",/);
  expect(String(csv.content)).toContain(`"ST-310","'=Roof Slab","Original Duration","15d","20d"`);
  expect(String(csv.content), 'a file has the same dates for everybody').toContain('"29-May-26","05-Jun-26"');

  await file.setInputFiles({ name: 'notes.xer', mimeType: '', buffer: Buffer.from('Dear all') });
  await expect(dialog.getByRole('alert')).toHaveText(
    'Could not read notes.xer: No PROJECT table found. Is this a P6 XER export?',
  );
  await expect(dialog.getByRole('row', { name: 'ST-310' }), 'the comparison stays').toBeVisible();
});

test('a published site opens from a folder, without a server', async ({ page }) => {
  await openBuilding(page);
  await fromMenu(page, 'File', 'Publish Project Web Site…');
  // The heading of the site must show these tags as plain characters and not turn them into bold
  // text.
  await page.getByLabel('Web site name').fill('Building <b>one</b>');
  await page.getByLabel('Web site description').fill('Issue 7\nfor the client');
  const archive = await downloadedFile(page, press(page, 'Publish'));
  expect(archive.name).toBe('DEMO-RC-website.zip');
  await expect(p6Status(page)).toContainText('Published 7 pages to DEMO-RC-website.zip. Unzip it and open index.html');

  const folder = await mkdtemp(join(tmpdir(), 'site-'));
  // The archive comes as a flat map from path to bytes, so the folder of each entry is made first.
  // Contents are written as UTF-8 text, which suits pages and style sheets but would garble an
  // image.
  for (const [path, content] of Object.entries(unzipSync(archive.content as Buffer))) {
    await mkdir(join(folder, dirname(path)), { recursive: true });
    await writeFile(join(folder, path), strFromU8(content));
  }
  const site = await page.context().newPage();
  await site.goto(pathToFileURL(join(folder, 'DEMO-RC-website', 'index.html')).href);
  await expect(site.getByRole('heading', { level: 1 })).toHaveText('Building <b>one</b>');
  await expect(site.getByRole('main')).toContainText('Issue 7 for the client');
  const tabs = site.getByRole('navigation').getByRole('link');
  // The names are read once, before the first click leaves the page; the locator then finds the
  // links again on each page that opens.
  for (const tab of await tabs.allTextContents()) {
    await tabs.getByText(tab, { exact: true }).click();
    // This waits until the new page marks its own tab. The colour below is read just once, so it
    // must not be taken from the page before.
    await expect(site.locator('nav .on')).toHaveText(tab);
    expect(
      await site.locator('header').evaluate((one) => getComputedStyle(one).color),
      'the style sheet is there',
    ).toBe('rgb(255, 255, 255)');
  }
  await tabs.getByText('Activities').click();
  await expect(site.getByRole('row', { name: 'ST-310' })).toContainText('Roof Slab');
});
