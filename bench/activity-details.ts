import type { Locator, Page } from '@playwright/test';
import { largeXer, openTable, timeUntilPainted } from './activity-table';
import { inBrowser, timeOfRun } from './browser';
import { type Figures, median, type Subject } from './measure';

/** What a key press in the details of an activity costs, with 50,000 activities and 100,000 assignments. */
export const detailSubjects: Subject[] = [keyIn('the name', 'General', (details) => details.getByLabel('Name'))];

function keyIn(what: string, tab: string, field: (details: Locator) => Locator): Subject {
  const measure = async (page: Page): Promise<Figures> => {
    await openTable(page, largeXer());
    await page.getByRole('tab', { name: tab }).click();
    await field(page.locator('.p6-lowerbody')).focus();
    await page.keyboard.press('End');
    const times: number[] = [];
    for (let round = 0; round < 30; round++) {
      const key = round % 2 === 0 ? '1' : 'Backspace';
      times.push(await timeUntilPainted(page, 'keydown', () => page.keyboard.press(key)));
    }
    return { subject: median(times.slice(10)), yardstick: await timeOfRun(page) };
  };
  return {
    name: `activity details: a key in ${what} until it is painted / scheduling run`,
    goal: 0.5,
    measure: () => inBrowser(measure),
  };
}
