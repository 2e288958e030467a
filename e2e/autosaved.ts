import { expect, type Page } from '@playwright/test';

interface SessionRecord {
  projectCode: string;
  savedAt: string;
  isUnsaved?: boolean;
}

/** Waits until what the browser has autosaved last is a project with this code, or until there is nothing. */
export function expectAutosaved(page: Page, projectCode: string | undefined): Promise<void> {
  return expect.poll(() => autosaved(page).then((record) => record?.projectCode)).toBe(projectCode);
}

/** Waits until that holds work that no place has stored, or nothing but what is stored. */
export function expectUnsavedWork(page: Page, isThere: boolean): Promise<void> {
  return expect.poll(() => autosaved(page).then((record) => record?.isUnsaved)).toBe(isThere);
}

async function autosaved(page: Page): Promise<SessionRecord | undefined> {
  const records = await page.evaluate(async () => {
    const resultOf = <Result>(request: IDBRequest<Result>) =>
      new Promise<Result>((resolve) => request.addEventListener('success', () => resolve(request.result)));
    const database = await resultOf(indexedDB.open('vantrel-sessions'));
    // The page makes the stores when it first autosaves.
    if (database.objectStoreNames.length === 0) return [];
    const all = await resultOf<SessionRecord[]>(database.transaction('sessions').objectStore('sessions').getAll());
    database.close();
    return all;
  });
  return records.sort((one, other) => one.savedAt.localeCompare(other.savedAt)).at(-1);
}
