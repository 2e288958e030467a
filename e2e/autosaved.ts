import { expect, type Page } from '@playwright/test';

interface SessionRecord {
  page: string;
  projectCode: string;
  isUnsaved?: boolean;
}

/** Waits until a page has autosaved a project with this code, or until the browser holds no autosave of any page. */
export function expectAutosaved(page: Page, projectCode: string | undefined): Promise<void> {
  if (projectCode === undefined) return expect.poll(() => autosaved(page)).toEqual([]);
  return expect.poll(() => ownRecord(page).then((record) => record?.projectCode)).toBe(projectCode);
}

/** Waits until the autosave of a page holds work that no place has stored, or nothing but what is stored. */
export function expectUnsavedWork(page: Page, isThere: boolean): Promise<void> {
  return expect.poll(() => ownRecord(page).then((record) => record?.isUnsaved)).toBe(isThere);
}

async function ownRecord(page: Page): Promise<SessionRecord | undefined> {
  const name = await page.evaluate(() => sessionStorage['vantrel.displays.session']);
  return (await autosaved(page)).find((record) => record.page === name);
}

function autosaved(page: Page): Promise<SessionRecord[]> {
  return page.evaluate(async () => {
    const resultOf = <Result>(request: IDBRequest<Result>) =>
      new Promise<Result>((resolve) => request.addEventListener('success', () => resolve(request.result)));
    const database = await resultOf(indexedDB.open('vantrel-sessions'));
    const records = await resultOf(database.transaction('sessions').objectStore('sessions').getAll());
    database.close();
    return records;
  });
}
