import type { Locator, Page } from '@playwright/test';
import type { Schedule } from '../src/core/schedule/schedule';
import { openTable, timeUntilPainted } from './activity-table';
import { inBrowser, timeOfRun } from './browser';
import { makeLargeXer } from './large-xer';
import { type Figures, median, once, type Subject } from './measure';
import { resourcedProject } from './projects';

/** What a key press in the details of an activity costs, with 50,000 activities and 100,000 assignments. */
export const detailSubjects: Subject[] = [
  keyIn('the name', 'General', (details) => details.getByLabel('Name')),
  keyIn('a code value', 'Codes', (details) => details.getByLabel('Lot', { exact: true })),
  keyIn('a quantity', 'Resources', (details) => details.getByLabel(/^Budget of/).first()),
];

function keyIn(what: string, tab: string, field: (details: Locator) => Locator): Subject {
  const measure = async (page: Page): Promise<Figures> => {
    await openTable(page, codedXer());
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

const codedXer = once(() => makeLargeXer(withCodes(resourcedProject())).text);

/** Three code types, the first with a value for every twenty-five activities. */
function withCodes(schedule: Schedule): Schedule {
  const codesOf = (place: number) => ({
    Lot: `L${Math.floor(place / 25)}`,
    Shift: `S${place % 3}`,
    Area: `A${place % 20}`,
  });
  return { ...schedule, activities: schedule.activities.map((activity, i) => ({ ...activity, codes: codesOf(i) })) };
}
