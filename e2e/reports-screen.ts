import { expect, type Page } from '@playwright/test';
import { chooseFile } from './files';

/** Opens the reports by their key, which works once the switch of layouts is there. */
export async function openReports(page: Page): Promise<void> {
  await page.locator('.mode-switch').first().waitFor({ state: 'attached' });
  await page.keyboard.press('Control+Alt+4');
}

/** Opens the reports with a dashboard from a file, which can then be customised. */
export async function openDashboard(page: Page, dashboard: { widgets: object[]; name?: string }): Promise<void> {
  const content = JSON.stringify(dashboard);
  await openReports(page);
  await chooseFile(page, { name: 'dashboard.json', content }, () => startFrom(page, 'Import…'));
  await expect(cards(page)).toHaveCount(dashboard.widgets.length);
}

/** Presses a button that begins a new dashboard. */
export const startFrom = (page: Page, name: string) => page.locator('.dash-new', { hasText: name }).click();

/** A dashboard in the list. */
export const entry = (page: Page, name: string) => page.locator('.dash-entry', { hasText: name });

export const cards = (page: Page) => page.locator('.widget');
export const card = (page: Page, title: string) => page.getByRole('region', { name: title, exact: true });
export const wizard = (page: Page) => page.getByRole('dialog', { name: 'Dashboard wizard' });

/** A button over the dashboard: the schedule below has an undo of its own. */
export const barButton = (page: Page, name: string) => page.locator('.dash-bar').getByRole('button', { name });

/** What stands beside a dashboard that is customised. */
export const inspector = (page: Page) => page.getByRole('complementary', { name: 'Inspector' });

/** The id under which the browser keeps its only dashboard. */
export function storedDashboardId(page: Page): Promise<string> {
  return page.evaluate(async () => {
    const answerOf = <Result>(request: IDBRequest<Result>) =>
      new Promise<Result>((resolve) => request.addEventListener('success', () => resolve(request.result)));
    const database = await answerOf(indexedDB.open('vantrel-local'));
    const [id] = await answerOf(database.transaction('dashboards').objectStore('dashboards').getAllKeys());
    database.close();
    return String(id);
  });
}

/** Opens a stored dashboard as a report, and waits until a printer would take it. */
export async function openReport(page: Page, id: string): Promise<void> {
  // With another fragment alone, the page would not be loaded anew.
  await page.goto('/favicon.svg');
  await page.goto(`/#report=${id}`);
  await page.locator('[data-report-ready]').waitFor();
}
