import { expect, type Page } from '@playwright/test';
import type { Schedule } from '../src/core/schedule/schedule';
import { serializeProjectFile } from '../src/interchange/project-file';
import { buildSampleProject } from '../src/interchange/samples/registry';
import { chooseFile, downloadedFile } from './files';

/** Starts the application in the P6 layout, without a project. */
export async function startInP6(page: Page): Promise<void> {
  await page.addInitScript(() => {
    localStorage['vantrel.config.v1'] = JSON.stringify({
      mode: 'p6',
      ...JSON.parse(localStorage['vantrel.config.v1']),
    });
  });
  await page.goto('/');
}

/** Starts in the P6 layout with the small sample building. */
export async function openBuilding(page: Page): Promise<void> {
  await startInP6(page);
  await page.getByRole('button', { name: 'or a small RC building' }).click();
  await expect(p6Status(page)).not.toContainText('Data Date: —');
}

/** Opens a project in place of the one that is there. */
export async function openProject(page: Page, schedule: Schedule): Promise<void> {
  const content = serializeProjectFile({ ...buildSampleProject('rc'), links: [], schedule });
  await chooseFile(page, { name: 'example.json', content }, () => fromMenu(page, 'File', 'Open Project File…'));
  await expect(activityRows(page).first()).toBeVisible();
}

/** Opens a project and keeps it in the browser. */
export async function storeProject(page: Page, schedule: Schedule): Promise<void> {
  await openProject(page, schedule);
  await expect(p6Status(page)).toContainText(`Opened ${schedule.projectCode}.`);
  await page.keyboard.press('Control+s');
  await expect(p6Status(page)).toContainText(`Saved ${schedule.projectCode} to This browser (version 1).`);
}

/** Saves the project into a file and opens that in a fresh page. */
export async function reopenFromFile(page: Page): Promise<void> {
  const file = await downloadedFile(page, () => fromMenu(page, 'File', 'Save Project File'));
  await page.reload();
  await chooseFile(page, file, () => fromMenu(page, 'File', 'Open Project File…'));
  await expect(activityRows(page).first()).toBeVisible();
}

/** Brings a window to the front by its button at the left. */
export async function showWindow(page: Page, name: string): Promise<void> {
  await page.getByRole('navigation', { name: 'Directory' }).getByRole('button', { name, exact: true }).click();
}

export async function fromMenu(page: Page, title: string, entry: string | RegExp): Promise<void> {
  await page.getByRole('menubar').getByRole('menuitem', { name: title, exact: true }).click();
  await page.getByRole('menu').getByRole('menuitem', { name: entry, exact: true }).click();
}

/** Types a new name into the activity table. */
export async function renameActivity(page: Page, name: string, newName: string): Promise<void> {
  await activityRow(page, name).getByRole('gridcell').nth(1).dblclick();
  await page.keyboard.press('ControlOrMeta+a');
  await page.keyboard.type(newName);
  await page.keyboard.press('Enter');
}

export const p6Status = (page: Page) => page.locator('.p6-status');
export const activityRows = (page: Page) => page.locator('.p6t-row.act');
export const activityRow = (page: Page, text: string) => activityRows(page).filter({ hasText: text });
/** A button above the records of a window. */
export const paneTool = (page: Page, name: string) =>
  page.locator('.p6-panetools').getByRole('button', { name, exact: true });
export const dialogButton = (page: Page, name: string) =>
  page.locator('.p6-dlg2-side').getByRole('button', { name, exact: true });
