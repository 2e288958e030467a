import { expect, type Page } from '@playwright/test';

/** Waits until the browser's database holds the autosave of a project, or none. */
export function expectAutosaved(page: Page, projectCode: string | undefined): Promise<void> {
  const readCode = async () => {
    const resultOf = <Result>(request: IDBRequest<Result>) =>
      new Promise<Result>((resolve) => request.addEventListener('success', () => resolve(request.result)));
    const database = await resultOf(indexedDB.open('vantrel'));
    return (await resultOf(database.transaction('autosave').objectStore('autosave').get('current')))?.projectCode;
  };
  return expect.poll(() => page.evaluate(readCode)).toBe(projectCode);
}
