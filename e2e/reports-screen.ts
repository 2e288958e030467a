import { expect, type Page } from '@playwright/test';
import { chooseFile } from './files';

export const openReports = (page: Page) => page.keyboard.press('Control+Alt+4');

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
