import type { Page } from '@playwright/test';
import { againstSmall, largeXer, openTable, painted } from './activity-table';
import { inBrowser, timeOfRun, workDuring } from './browser';
import { type Figures, median, type Subject } from './measure';

/** What the task sheet and its chart cost the browser. */
export const taskSheetSubjects: Subject[] = [
  sheetAgainstSmall('one wheel step', (page, step) => page.mouse.wheel(0, isForth(step) ? 100 : -100)),
  sheetAgainstSmall('moving the active cell', (page, step) =>
    page.keyboard.press(isForth(step) ? 'ArrowDown' : 'ArrowUp'),
  ),
  sheetAgainstSmall(
    'opening a cell editor',
    (page) => page.keyboard.press('F2'),
    (page) => page.keyboard.press('Escape'),
  ),
  againstRun('a typed duration until the new dates are painted', 4, typeDuration),
  againstRun('indenting 1,000 rows', 2, indentRows),
];

const isForth = (step: number) => step % 20 < 10;

type Step = (page: Page, step: number) => Promise<void>;

function sheetAgainstSmall(name: string, act: Step, takeBack?: Step): Subject {
  return againstSmall(`task sheet: ${name}`, act, takeBack, openSheet);
}

/** The project in the Microsoft Project layout, with the active cell on the duration of a task. */
export async function openSheet(page: Page, xer: string): Promise<void> {
  await openTable(page, xer);
  await page.keyboard.press('Control+Alt+2');
  await page.locator('.msp-row.task .msp-td').nth(4).click();
}

function againstRun(name: string, goal: number, timeOf: (page: Page, round: number) => Promise<number>): Subject {
  const measure = async (page: Page): Promise<Figures> => {
    await openSheet(page, largeXer());
    const times: number[] = [];
    while (times.length < 7) times.push(await timeOf(page, times.length));
    return { subject: median(times), yardstick: await timeOfRun(page) };
  };
  return { name: `task sheet: ${name} / scheduling run`, goal, measure: () => inBrowser(measure) };
}

/** The work from Enter on, without the time for which edits rest before the project is calculated. */
async function typeDuration(page: Page, round: number): Promise<number> {
  await page.keyboard.type(`${round + 3}d`);
  const work = await workUntilQuiet(page, () => page.keyboard.press('Enter'));
  await page.keyboard.press('ArrowUp');
  return work;
}

async function indentRows(page: Page): Promise<number> {
  await page.keyboard.press('Control+Home');
  // The first task stays, and becomes the summary task of those after it.
  await page.locator('.msp-row.task .msp-td').nth(12).click();
  const rowsPerPage = 25;
  for (let rows = 0; rows < 1000; rows += rowsPerPage) await page.keyboard.press('Shift+PageDown');
  await page.keyboard.press('Alt+Shift+ArrowRight');
  await page.getByRole('dialog').waitFor();
  await painted(page);
  // From the answer to the question on; drawing that takes as long in any project.
  const work = await workDuring(page, async () => {
    await page.keyboard.press('Enter');
    // Before the project is calculated.
    await page.locator('.msp-titlebar [aria-label^="Undo"][aria-disabled="false"]').waitFor();
    await painted(page);
  });
  await page.waitForTimeout(quietMs);
  await page.keyboard.press('Control+z');
  await page.waitForTimeout(quietMs);
  return work;
}

/** Long enough for all that follows from an edit. */
const quietMs = 3000;

/** The work of an action and of all that follows from it. */
export function workUntilQuiet(page: Page, action: () => Promise<void>): Promise<number> {
  return workDuring(page, async () => {
    await action();
    await page.waitForTimeout(quietMs);
    await painted(page);
  });
}
