import type { BrowserContext, Page } from '@playwright/test';
import { pageScript } from '../scripts/page-script';

let script: Promise<string> | undefined;

/** Lets an address switch stand-ins on, as in "/?stand-in=desktop", like the development server does. */
export async function offerStandIns(where: Page | BrowserContext): Promise<void> {
  script ??= pageScript('stand-ins/main.ts', 'standIns');
  await where.addInitScript(await script);
}
