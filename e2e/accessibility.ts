import { readFileSync } from 'node:fs';
import type { Page } from '@playwright/test';
import type { AxeResults, RunOptions } from 'axe-core';

const checker = readFileSync(new URL(import.meta.resolve('axe-core/axe.min.js')), 'utf8');

const options: RunOptions = {
  runOnly: ['wcag2a', 'wcag2aa', 'wcag21a', 'wcag21aa', 'wcag22aa'],
  // Speech control finds a button by the words that stand on it. The checker still calls this rule an experiment.
  rules: { 'label-content-name-mismatch': { enabled: true } },
};

/** What keeps somebody from using the page as it stands, by WCAG 2.2 AA: one line for each element. */
export async function barriers(page: Page): Promise<string[]> {
  await page.evaluate(checker);
  const { violations } = await page.evaluate(
    (options) => (window as unknown as { axe: { run(o: RunOptions): Promise<AxeResults> } }).axe.run(options),
    options,
  );
  return violations.flatMap(({ id, nodes }) =>
    nodes.map(({ target, html, any }) => `${id}: ${target.join(' ')} ${html.slice(0, 160)} ${any[0]?.message ?? ''}`),
  );
}
