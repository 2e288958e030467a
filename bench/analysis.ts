import type { Page } from '@playwright/test';
import { largeXer, openTable, timeUntilPainted } from './activity-table';
import { inBrowser, timeOfRun } from './browser';
import { type Figures, median, type Subject } from './measure';

/** What it takes to open the analysis views, with 100,000 assignments. */
export const analysisSubjects: Subject[] = [
  opening('earned value', 'activityProfile'),
  opening('resource profile', 'resourceProfile'),
];

function opening(name: string, view: string): Subject {
  const measure = async (page: Page): Promise<Figures> => {
    const times: number[] = [];
    while (times.length < 3) {
      // A view remembers its figures, so each time the project is a new one.
      await openTable(page, largeXer());
      times.push(await timeUntilPainted(page, 'change', () => choose(page, view)));
      await page.locator('.chart-drawing').waitFor();
    }
    return { subject: median(times), yardstick: await timeOfRun(page) };
  };
  return { name: `analysis: opening the ${name} / scheduling run`, goal: 2, measure: () => inBrowser(measure) };
}

async function choose(page: Page, view: string): Promise<void> {
  await page.locator('.p6-lowersel').selectOption(view);
}
