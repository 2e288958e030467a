/*
 * Plays a planner's day with a large project in a browser and turns its timings into benchmark
 * subjects, each a figure set against a yardstick. The rounds of that day are shared, so eight
 * subjects read their medians from the same runs. Within a round the order matters: the empty
 * start comes before the import, and the restart needs the edits and saves made before it. Listing
 * many projects is measured apart, in a browser profile of its own.
 */
import { chromium, type Page } from '@playwright/test';
import { row, status, tab } from '../e2e/screen';
import { browserOptions } from '../scripts/chromium.mjs';
import { pageScript } from '../scripts/page-script';
import { inBrowser, timeOfRun } from './browser';
import { type Figures, median, once, type Subject } from './measure';
import { importXer, inRounds, longestStall } from './stalls';

/**
 * Follows the object that workingDay returns, so a misspelt figure in the list below does not
 * compile.
 */
type Figure = keyof Awaited<ReturnType<typeof workingDay>>;

/** Keeping a large project in the browser. All but the last are figures of the same three rounds. */
export const storageSubjects: Subject[] = [
  ofDay('longest stall on an autosave / scheduling run', 3, 'autosaveStall', 'run'),
  ofDay('kilobytes of a later autosave / of the first, with the XER tables', 0.6, 'laterKilobytes', 'firstKilobytes'),
  ofDay('longest stall on three saves / scheduling run', 3, 'saveStall', 'run'),
  ofDay('a save / scheduling run', 30, 'save', 'run'),
  ofDay('longest stall on opening / scheduling run', 3, 'openStall', 'run'),
  ofDay('opening / scheduling run', 75, 'open', 'run'),
  ofDay('longest stall on restoring / scheduling run', 3, 'restoreStall', 'run'),
  ofDay('a start up to the offer of the last session / an empty start', 1.5, 'startWithOffer', 'emptyStart'),
  { name: 'browser storage: listing 200 large projects / opening one', goal: 0.05, measure: listing },
];

/**
 * ofDay is called above while this constant has no value yet. That works because it is read inside
 * measure, which runs later.
 */
const days = once(() => inRounds(workingDay));

function ofDay(name: string, goal: number, subject: Figure, yardstick: Figure): Subject {
  // Each figure gets its own median, so subject and yardstick may stem from different rounds:
  // stalls of 30, 50 and 40 ms over runs of 10, 20 and 15 ms give 40 / 15.
  const of = async (figure: Figure) => median((await days()).map((day) => day[figure]));
  const measure = async () => ({ subject: await of(subject), yardstick: await of(yardstick) });
  return { name: `browser storage: ${name}`, goal, measure };
}

/** A project is imported, edited and saved three times with autosaves between, and taken up again after a restart. */
async function workingDay(page: Page, xerPath: string) {
  const press = (name: string | RegExp) => page.getByRole('button', { name, exact: true }).click();
  const told = (text: string) => status(page).getByText(text).waitFor();
  // In the page, performance.now() counts from the start of the navigation, so after the reload it
  // covers the whole start up to the button.
  const startUpTo = async (name: string) => {
    await page.reload();
    await page.getByRole('button', { name, exact: true }).waitFor();
    return page.evaluate(() => performance.now());
  };
  const timed = async (action: () => Promise<unknown>) => {
    const start = performance.now();
    const stall = await longestStall(page, async () => void (await action()));
    return { stall, ms: performance.now() - start };
  };

  const emptyStart = await startUpTo('Open project file…');
  // Must come after the reload, since the patch lives in the page and the next reload drops it.
  const nextAutosave = await watchAutosaves(page);
  const kilobytes: number[] = [];
  const autosave = () => timed(async () => kilobytes.push(await nextAutosave()));
  await importXer(page, xerPath);
  const autosaves = [await autosave()];
  await row(page, 'A10000').click();
  await tab(page, 'Task').click();
  const saves = [];
  for (const version of [1, 2, 3]) {
    await page.getByLabel('Name', { exact: true }).fill(`Version ${version}`);
    autosaves.push(await autosave());
    saves.push(await timed(() => page.keyboard.press('Control+s').then(() => told(`(version ${version}).`))));
  }

  const startWithOffer = await startUpTo('Restore');
  const restore = await timed(() => press('Restore').then(() => told('Previous session restored.')));
  // Another restart, so that opening is not measured on top of the session just restored.
  await startUpTo('Restore');
  await press('Projects');
  const open = await timed(() => press(/^open /).then(() => told('Opened LARGE (version 3).')));
  await page.goto('about:blank');
  // Four autosaves are behind these numbers, one after the import and three after the new names.
  // The first gives firstKilobytes, the largest of the other three laterKilobytes.
  return {
    autosaveStall: Math.max(...autosaves.map(({ stall }) => stall)),
    firstKilobytes: kilobytes[0],
    laterKilobytes: Math.max(...kilobytes.slice(1)),
    saveStall: Math.max(...saves.map(({ stall }) => stall)),
    save: median(saves.map(({ ms }) => ms)),
    openStall: open.stall,
    open: open.ms,
    restoreStall: restore.stall,
    startWithOffer,
    emptyStart,
    run: await timeOfRun(page),
  };
}

/** The result waits for the next autosave, and tells how many kilobytes that has handed to the database. */
async function watchAutosaves(page: Page): Promise<() => Promise<number>> {
  const next = await page.evaluateHandle(() => {
    let bytes = 0;
    let onWritten = () => {};
    const { put } = IDBObjectStore.prototype;
    IDBObjectStore.prototype.put = function (value, key) {
      if (this.name === 'packed') {
        bytes += value.byteLength;
        // Adding the same listener again has no effect, so several puts in one transaction end the
        // wait once, with their bytes summed.
        this.transaction.addEventListener('complete', onWritten);
      }
      return put.call(this, value, key);
    };
    return () =>
      new Promise<number>((resolve, reject) => {
        setTimeout(reject, 120_000, new Error('Nothing was autosaved.'));
        bytes = 0;
        onWritten = () => resolve(bytes / 1000);
      });
  });
  return () => next.evaluate((written) => written());
}

async function listing(): Promise<Figures> {
  const content = await pageScript('bench/storage-in-page.ts');
  return inBrowser(async (startPage) => {
    // With a profile on the disk: a private window has no room for so many.
    const profile = await chromium.launchPersistentContext('', browserOptions());
    try {
      const [page] = profile.pages();
      // IndexedDB belongs to an origin, and a blank page has none to keep it under.
      await page.goto(startPage.url());
      await page.addScriptTag({ content });
      return await page.evaluate<Figures>('bench.listAndOpen()');
    } finally {
      await profile.close();
    }
  });
}
