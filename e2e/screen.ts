import type { Page } from '@playwright/test';

export const status = (page: Page) => page.locator('.status');
export const row = (page: Page, text: string) => page.getByRole('row').filter({ hasText: text });
export const tab = (page: Page, name: string) => page.locator('.left-tabs').getByRole('button', { name });

export const settings = (page: Page) => page.getByRole('dialog', { name: 'Settings' });

export const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true });
export const press = (page: Page, name: string | RegExp) => button(page, name).click();

export async function pressKeys(page: Page, ...keys: string[]): Promise<void> {
  for (const key of keys) await page.keyboard.press(key);
}

export function failOnPageErrors({ page }: { page: Page }): void {
  page.on('pageerror', (error) => {
    throw error;
  });
}

/** Stops the date of the page, not its timers: edits that follow each other are then one undo step on a slow machine too. */
export async function stopDate(page: Page): Promise<void> {
  await page.clock.setFixedTime(new Date());
}

/** Another window of the same browser. As a second tab, one of the two would be hidden and drawn once a second. */
export async function openWindow(page: Page): Promise<Page> {
  const [window] = await Promise.all([
    page.waitForEvent('popup'),
    page.evaluate(() => void open('about:blank', '', 'popup,noopener')),
  ]);
  return window;
}

/** Keeps the server from hearing of some requests, until the function it returns is called. */
export async function holding(page: Page, requests: string): Promise<() => void> {
  let release = () => {};
  const isReleased = new Promise<void>((resolve) => {
    release = resolve;
  });
  await page.route(requests, (route) => isReleased.then(() => route.continue()));
  return release;
}

/** Leaves the page no room in its local storage. */
export async function fillLocalStorage(page: Page): Promise<void> {
  await page.evaluate(() => {
    for (let length = 2 ** 22, count = 0; length >= 1; ) {
      try {
        localStorage.setItem(`filler ${count++}`, 'x'.repeat(length));
      } catch {
        length /= 2;
      }
    }
  });
}

/** Like a browser that comes back from `print` while its dialog is still open. Making a PDF closes it. */
export async function keepPrintDialogOpen(page: Page): Promise<void> {
  await page.addInitScript(() => {
    window.print = () => window.dispatchEvent(new Event('beforeprint'));
  });
}
