/*
 * Counts reads of the stored projects in IndexedDB while a portfolio is built, edited and
 * reopened. The counters are installed before the app loads, two projects are stored, and later
 * readings are compared with earlier ones. The counters live on the window, so a page load in
 * between would start them again from zero.
 */
import { expect, type Page, test } from '@playwright/test';
import { exampleProject } from '../src/core/schedule/example-project.fixture';
import { activityRow, startInP6, storeProject } from './p6-screen';
import { inspector, openReports, startFrom, wizard } from './reports-screen';
import { failOnPageErrors } from './screen';

test.beforeEach(failOnPageErrors);

/** Counts in the page how often the list of stored projects is read, and how often one of them. */
function countReads(): void {
  // Playwright sends the source of this function to the page, so it can use nothing from the
  // module around it.
  const counts = { list: 0, one: 0 };
  Object.assign(window, { reads: counts });
  // The originals are kept before they are replaced, as the wrappers pass each call on to them.
  const { get, getAll } = IDBObjectStore.prototype;
  // A plain function, not an arrow, because `this` has to be the object store whose name is
  // checked.
  IDBObjectStore.prototype.get = function (...args) {
    if (this.name === 'projects') counts.one++;
    return get.apply(this, args);
  };
  IDBObjectStore.prototype.getAll = function (...args) {
    if (this.name === 'projects') counts.list++;
    return getAll.apply(this, args);
  };
}

/**
 * The result is a copy, so an earlier reading stays as it was while the page counts on.
 */
const readsOf = (page: Page) =>
  page.evaluate(() => (window as unknown as { reads: { list: number; one: number } }).reads);

async function store(page: Page, projectCode: string): Promise<void> {
  const day = (date: string) => ({ start: Date.parse(`${date}T08:00Z`), finish: Date.parse(`${date}T17:00Z`) });
  // LAST decides the finish, 20 March; without it the project would end with FIRST on 9 March.
  const activities = { FIRST: day('2026-03-09'), LAST: day('2026-03-20') };
  await storeProject(page, exampleProject(activities, ['FIRST FS LAST'], { projectCode }));
}

test('projects that were stored from here are not read again, and the open one is shown as it is', async ({ page }) => {
  // Has to come before the app is opened, or reads during its start would be missed.
  await page.addInitScript(countReads);
  await startInP6(page);
  await store(page, 'TOWER');
  await store(page, 'BRIDGE');
  // A save looks at what is stored.
  const { one: known } = await readsOf(page);

  await openReports(page);
  await startFrom(page, 'Dashboard wizard…');
  await wizard(page).getByRole('combobox', { name: 'Project' }).selectOption('TOWER – Example');
  await wizard(page).getByRole('button', { name: '3. Template' }).click();
  await wizard(page).getByRole('radio', { name: 'Planning dashboard' }).check();
  await wizard(page).getByRole('button', { name: '4. Check' }).click();
  await wizard(page).getByRole('button', { name: 'Create anyway' }).click();
  await inspector(page)
    .getByRole('button', { name: /^Portfolio/ })
    .click();
  const portfolio = page.locator('.kind-portfolio');
  const projects = portfolio.first().getByRole('row');
  await expect(projects).toContainText(['Project', 'BRIDGE', 'TOWER']);
  await expect(projects).toContainText(['Finish', '20-Mar-26', '20-Mar-26']);

  const before = await readsOf(page);
  // Showing both projects in the portfolio has read neither of them singly since they were stored.
  expect(before.one).toBe(known);
  await page.getByLabel('Dashboard name').pressSequentially(' of May');
  const filter = page.locator('.slicer button').first();
  await filter.click();
  await expect(filter).toHaveAttribute('aria-pressed', 'true');
  await page.getByTitle('Duplicate').last().click();
  await expect(portfolio).toHaveCount(2);
  // Both counters are compared: renaming, filtering and duplicating a card cause no read whatever.
  expect(await readsOf(page)).toEqual(before);

  await page.getByRole('button', { name: 'Back to the schedule' }).click();
  await activityRow(page, 'LAST').click();
  await page.keyboard.press('Delete');
  await page.getByRole('dialog').getByRole('button', { name: 'OK' }).click();
  await expect(activityRow(page, 'LAST')).toHaveCount(0);
  await openReports(page);
  // BRIDGE, stored last, is the open project, so its row follows the deletion while TOWER keeps
  // its date. The list may be read again on reopening, so the check below is on single reads.
  await expect(projects).toContainText(['Finish', '09-Mar-26', '20-Mar-26']);
  expect((await readsOf(page)).one).toBe(before.one);
});
