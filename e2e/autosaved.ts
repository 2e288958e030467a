import { expect, type Page } from '@playwright/test';

interface AutosaveRecord {
  projectCode: string;
  isUnsaved?: boolean;
}

/** Waits until the browser's database holds the autosave of a project, or none. */
export function expectAutosaved(page: Page, projectCode: string | undefined): Promise<void> {
  return expect.poll(() => autosaved(page).then((record) => record?.projectCode)).toBe(projectCode);
}

/** Waits until it holds work that no place has stored, or nothing but what is stored. */
export function expectUnsavedWork(page: Page, isThere: boolean): Promise<void> {
  return expect.poll(() => autosaved(page).then((record) => record?.isUnsaved)).toBe(isThere);
}

function autosaved(page: Page): Promise<AutosaveRecord | undefined> {
  return page.evaluate(async () => {
    const resultOf = <Result>(request: IDBRequest<Result>) =>
      new Promise<Result>((resolve) => request.addEventListener('success', () => resolve(request.result)));
    const database = await resultOf(indexedDB.open('vantrel'));
    return resultOf(database.transaction('autosave').objectStore('autosave').get('current'));
  });
}
