import { expect, type Locator, type Page } from '@playwright/test';
import type { Schedule } from '../src/core/schedule/schedule';
import { openProject, startInP6 } from './p6-screen';

/** Starts the application in the Microsoft Project layout, without a project. */
export async function startInMsp(page: Page): Promise<void> {
  await page.addInitScript(() => {
    localStorage['vantrel.config.v1'] = JSON.stringify({
      mode: 'msp',
      ...JSON.parse(localStorage['vantrel.config.v1']),
    });
  });
  await page.goto('/');
}

/** Starts in the Microsoft Project layout with the small sample building. */
export async function openBuildingInMsp(page: Page): Promise<void> {
  await startInMsp(page);
  await page.getByRole('button', { name: 'or a small RC building' }).click();
  await expect(taskRow(page, 'Excavation')).toBeVisible();
}

/** Starts in the P6 layout with a project, and goes on in the Microsoft Project layout. */
export async function openProjectInMsp(page: Page, schedule: Schedule): Promise<void> {
  await startInP6(page);
  await openProject(page, schedule);
  await page.keyboard.press('Control+Alt+2');
  await expect(sheet(page)).toBeVisible();
}

export const sheet = (page: Page) => page.getByRole('treegrid', { name: 'Task sheet' });
/** The rows of tasks and summary tasks, without the blank ones below them. */
export const taskRows = (page: Page) => page.locator('.msp-row:not(.blank)');
export const taskRow = (page: Page, name: string) =>
  taskRows(page).filter({ has: page.locator('.msp-name').getByText(name, { exact: true }) });

/** The columns of the Entry table. */
const entryColumns = [
  'ID',
  'Indicators',
  'Task Mode',
  'Task Name',
  'Duration',
  'Start',
  'Finish',
  'Predecessors',
  'Resource Names',
] as const;
type EntryColumn = (typeof entryColumns)[number];

/** A cell of a task in the Entry table. */
export function taskCell(page: Page, task: string, column: EntryColumn): Locator {
  return taskRow(page, task).locator('.msp-td').nth(entryColumns.indexOf(column));
}

export const selected = (page: Page) => page.locator('.msp-row.selected .msp-name');

export const ribbonTab = (page: Page, name: string) =>
  page.locator('.msp-tabrow').getByRole('button', { name, exact: true });
export const undo = (page: Page) => page.locator('.msp-titlebar').getByRole('button', { name: /^Undo/ });

/** Presses a button of the ribbon, and then an entry of its menu. */
export async function choose(page: Page, tab: string, button: string, entry?: string): Promise<void> {
  await ribbonTab(page, tab).click();
  await page.locator('.msp-ribbon').getByRole('button', { name: button, exact: true }).click();
  if (entry) await page.getByRole('menuitem', { name: entry, exact: true }).click();
}

/** What the status bar says. */
export const message = (page: Page) => page.locator('.msp-status [role="status"]');

export const dialog = (page: Page) => page.getByRole('dialog');
export const field = (page: Page, label: string) => dialog(page).getByLabel(label, { exact: true });
export const turnTo = (page: Page, name: string) => dialog(page).getByRole('tab', { name }).click();
/** Presses a button of the dialog. */
export const press = (page: Page, name: string) => dialog(page).getByRole('button', { name, exact: true }).click();

/** The cell that keys act on, and the field in it while it is typed into. */
export const activeCell = (page: Page) => page.locator('.msp-td.active');
export const cellEditor = (page: Page) => sheet(page).locator('.cell-edit');

/** Types texts into cells one after the other. Each ends with the key that takes it: "3d Tab", "Excavate Enter". */
export async function typeCells(page: Page, ...cells: string[]): Promise<void> {
  for (const cell of cells) {
    const [, text, key] = /^(.*) (\S+)$/.exec(cell)!;
    await page.keyboard.type(text);
    await page.keyboard.press(key);
  }
}
