import { chromium, type Page } from '@playwright/test';
import { build, preview } from 'vite';
import { browserOptions, installChromium } from '../scripts/chromium.mjs';
import { once } from './measure';

const buildApplication = once(() => build({ logLevel: 'warn' }));

/** Measures something in Chromium, on the start page of the built application. */
export async function inBrowser<Result>(measure: (page: Page) => Promise<Result>): Promise<Result> {
  installChromium();
  await buildApplication();
  const server = await preview({ preview: { port: 4187, strictPort: false, host: '127.0.0.1' }, logLevel: 'error' });
  const browser = await chromium.launch(browserOptions());
  try {
    const page = await browser.newPage({ viewport: { width: 1440, height: 900 } });
    await page.goto(server.resolvedUrls!.local[0]);
    return await measure(page);
  } finally {
    await browser.close();
    await server.close();
  }
}
