import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, type Page, test } from '@playwright/test';
import { makeLargeProject } from '../../bench/large-project';
import { makeLargeXer } from '../../bench/large-xer';
import { chooseFile } from '../files';
import { activityRow, fromMenu, p6Status } from '../p6-screen';
import { press } from '../screen';
import { type MortalBrowser, startBrowser } from './mortal-browser';
import { type Course, layTripwire, type Mark, type Moment } from './tripwire';

const kills = 24;

// A trace cannot be fetched from a dead browser. Where there is none, a setting of their own would make these tests last.
if (process.env.TRACE) test.use({ trace: 'off' });
test.describe.configure({ timeout: 900_000 });

/** The two copies of a project in the browser, each as the name that its first activity has there. */
type Copies = Record<'stored' | 'autosaved', string>;

interface Work {
  writes: keyof Copies;
  /** What comes before the work, on a page where that copy is open. */
  prepare?: (page: Page, version: string) => Promise<void>;
  run: (page: Page, version: string) => Promise<void>;
}

const works: Record<string, Work> = {
  'a save': { writes: 'stored', prepare: rename, run: (page) => page.keyboard.press('Control+s') },
  'an autosave': { writes: 'autosaved', prepare: rename, run: autosave },
  // An import reaches the disk by the autosave that follows it, which replaces the XER tables too.
  'an import': {
    writes: 'autosaved',
    prepare: rename,
    run: async (page, version) => {
      await importXer(page, version);
      // One question is about the edits that are not saved, the other about the update.
      for (let question = 1; question <= 2; question++) await press(page, 'OK');
      await expect(p6Status(page)).toContainText('Updated LARGE');
      await autosave(page);
    },
  },
};

for (const [name, { writes, prepare, run }] of Object.entries(works)) {
  test(`a browser that is killed during ${name} keeps the old version or the new one`, async () => {
    const folder = await mkdtemp(join(tmpdir(), 'crash-'));
    let browser = await start(folder);
    try {
      await storeFirstVersion(browser.page);
      await browser.page.reload();
      await openCopies(browser.page, writes);
      await prepare?.(browser.page, 'Rehearsal');
      const course = await rehearse(browser.page, () => run(browser.page, 'Rehearsal'));
      let copies: Copies = { stored: 'First', autosaved: 'First', [writes]: 'Rehearsal' };

      for (const [round, moment] of momentsOf(course).entries()) {
        const version = `Round ${round + 1}`;
        await prepare?.(browser.page, version);
        const passed = await killAt(moment, browser, () => run(browser.page, version));
        browser = await start(folder);
        const found = await openCopies(browser.page, writes);
        const allowed = outcomesAt(moment, passed, copies, { ...copies, [writes]: version });
        expect(allowed, `after a kill at ${JSON.stringify(moment)}`).toContainEqual(found);
        copies = found;
      }
    } finally {
      await browser.close();
      await rm(folder, { recursive: true, force: true, maxRetries: 10 });
    }
  });
}

test('after a browser has been killed, the work of each tab is offered', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'crash-'));
  let browser = await start(folder);
  try {
    const other = await browser.page.context().newPage();
    await openIn(other);
    const names = ['By the first tab', 'By the second tab'];
    for (const [place, page] of [browser.page, other].entries()) {
      await importXer(page, 'First');
      await rename(page, names[place]);
      await rehearse(page, () => autosave(page));
    }
    const kill = await browser.aim();
    await kill();
    browser = await start(folder);
    for (const name of names.toReversed()) {
      await press(browser.page, 'Restore');
      // The other one is open by then, with work that no place has stored.
      if (name === names[0]) await press(browser.page, 'OK');
      await expect(nameCell(browser.page)).toHaveText(name);
    }
  } finally {
    await browser.close();
    await rm(folder, { recursive: true, force: true, maxRetries: 10 });
  }
});

/** Spread over the steps of the work, at each answer within its transaction, over the commit, and just after it. */
function momentsOf({ step, answer, commitMs }: Course): Moment[] {
  const shares = (length: number) => Array.from({ length }, (_, place) => place / length);
  const moments: Moment[] = [
    ...Array.from({ length: answer }, (_, place): Moment => ({ mark: 'answer', count: place + 1 })),
    ...shares(8).map((share): Moment => ({ mark: 'answer', count: answer, afterMs: share * commitMs })),
    { mark: 'committed', count: 1 },
  ];
  const inWork = shares(kills - moments.length).map((share) => Math.floor(share * step) + 1);
  expect(new Set(inWork).size, 'different steps to be killed at').toBeGreaterThan(5);
  return [...inWork.map((count): Moment => ({ mark: 'step', count })), ...moments];
}

/** Only a kill during the commit may go either way. That the others do not shows that they came where they should. */
function outcomesAt({ afterMs }: Moment, passed: Mark, before: Copies, after: Copies): Copies[] {
  if (passed === 'committed') return [after];
  return afterMs === undefined ? [before] : [before, after];
}

async function start(folder: string): Promise<MortalBrowser> {
  const browser = await startBrowser(folder);
  await openIn(browser.page);
  return browser;
}

async function openIn(page: Page): Promise<void> {
  await page.addInitScript(layTripwire);
  await page.addInitScript(() => {
    localStorage['vantrel.config.v1'] = JSON.stringify({ configured: true, mode: 'p6' });
  });
  await page.goto('/');
}

/** Lets a work run to the end of its transaction. */
async function rehearse(page: Page, work: () => Promise<void>): Promise<Course> {
  await page.evaluate(() => tripwire.arm(null));
  await work();
  await page.waitForFunction(() => tripwire.course.committed > 0);
  return page.evaluate(() => tripwire.course);
}

/** The result is the last mark that the page has passed. */
async function killAt(moment: Moment, { page, aim }: MortalBrowser, work: () => Promise<void>): Promise<Mark> {
  const kill = await aim();
  // An alert that nobody listens for would be dismissed, and rows that are still being drawn may set it off at once.
  page.on('dialog', () => {});
  const tripped = page.waitForEvent('dialog');
  await page.evaluate((at) => tripwire.arm(at), moment);
  // The work fails when its browser dies. Only a failure before that counts.
  const alert = await Promise.race([tripped, work().then(() => tripped)]);
  await kill();
  return alert.message() as Mark;
}

async function storeFirstVersion(page: Page): Promise<void> {
  await importXer(page, 'First');
  await expect(nameCell(page)).toHaveText('First');
  await rehearse(page, () => autosave(page));
  await page.keyboard.press('Control+s');
  await expect(p6Status(page)).toContainText('(version 1).');
}

/** Opens both copies as a planner does, the one that is to be worked on last. */
async function openCopies(page: Page, last: keyof Copies): Promise<Copies> {
  const copies = { stored: '', autosaved: '' };
  await expect(page.getByText('Restore your last session?')).toBeVisible();
  for (const copy of [last === 'stored' ? 'autosaved' : 'stored', last] as const) {
    if (copy === 'stored') await page.keyboard.press('Control+o');
    await press(page, copy === 'stored' ? /^open / : 'Restore');
    await expect(p6Status(page)).toContainText(copy === 'stored' ? 'Opened LARGE' : 'Previous session restored.');
    await expect(page.getByText(`${activityCount} of ${activityCount} activities`)).toBeVisible();
    copies[copy] = await nameCell(page).innerText();
  }
  return copies;
}

/** Enough for many steps, and for the database to keep a record in files of its own. */
const activityCount = 900;
const project = makeLargeProject(activityCount);
const [first, ...others] = project.activities;

const nameCell = (page: Page) => activityRow(page, first.code).locator('.p6t-td').nth(1);

function importXer(page: Page, name: string): Promise<void> {
  const { text } = makeLargeXer({ ...project, activities: [{ ...first, name }, ...others] });
  return chooseFile(page, { name: 'large.xer', content: text }, () => fromMenu(page, 'File', 'Import…'));
}

async function rename(page: Page, name: string): Promise<void> {
  await nameCell(page).dblclick();
  await page.locator('.cell-edit').fill(name);
  await page.keyboard.press('Enter');
  await expect(nameCell(page)).toHaveText(name);
}

function autosave(page: Page): Promise<void> {
  return page.evaluate(() => tripwire.autosave());
}
