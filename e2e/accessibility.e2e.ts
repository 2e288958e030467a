import { expect, type Page, test } from '@playwright/test';
import { barriers } from './accessibility.ts';
import { press } from './screen.ts';

/** What a planner has open, layout by layout, and how to get there from the sample "220 kV GIS substation". */
const screens: [layout: 'p6' | 'msp' | '4d', name: string, open: (page: Page) => Promise<void>][] = [
  ['msp', 'the task sheet', async () => {}],
];

for (const theme of ['light', 'dark'])
  for (const layout of ['p6', 'msp', '4d'] as const)
    test(`the ${layout} layout has no barriers in the ${theme} theme`, async ({ page }) => {
      const own = screens.filter(([of]) => of === layout);
      await page.addInitScript(
        (config) => localStorage.setItem('vantrel.config.v1', config),
        JSON.stringify({ configured: true, mode: layout, theme }),
      );
      await page.goto('/');
      await press(page, /^220 kV GIS substation/);
      for (const [, name, open] of own) {
        await open(page);
        expect.soft(await barriers(page), name).toEqual([]);
      }
    });
