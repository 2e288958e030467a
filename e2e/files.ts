import { readFile } from 'node:fs/promises';
import type { Page } from '@playwright/test';
import { bridgeTables, xerText } from '../src/interchange/xer/example-file.fixture';

interface ChosenFile {
  name: string;
  content: string | Buffer;
  /** What the browser takes it for, where that matters. */
  mimeType?: string;
}

export const bridge: ChosenFile = { name: 'bridge.xer', content: xerText(bridgeTables) };

/** Answers the file picker that an action opens. */
export async function chooseFile(page: Page, file: ChosenFile, action: () => Promise<void>) {
  const { name, content, mimeType = 'application/octet-stream' } = file;
  const [picker] = await Promise.all([page.waitForEvent('filechooser'), action()]);
  await picker.setFiles({ name, mimeType, buffer: Buffer.from(content) });
}

export const fromFileMenu = (page: Page, entry: string | RegExp) => fromMenu(page, 'File', entry);

export function fromMenu(page: Page, menu: string, entry: string | RegExp): () => Promise<void> {
  return async () => {
    await page.getByRole('button', { name: menu, exact: true }).click();
    await page.getByRole('menuitem', { name: entry }).click();
  };
}

/** The open project as the 4D layout saves it to a file. */
export function projectFile(page: Page): Promise<ChosenFile> {
  return downloadedFile(page, fromFileMenu(page, 'Save project file'));
}

/** The file that an action offers for download. Making it may take as long as the test has, as a film does. */
export async function downloadedFile(page: Page, action: () => Promise<void>): Promise<ChosenFile> {
  const [download] = await Promise.all([page.waitForEvent('download', { timeout: 0 }), action()]);
  return { name: download.suggestedFilename(), content: await readFile(await download.path()) };
}
