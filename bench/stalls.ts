import { mkdtemp, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Page } from '@playwright/test';
import { fromFileMenu, fromMenu } from '../e2e/files';
import { status } from '../e2e/screen';
import { encodeWindows1252 } from '../src/basics/windows-1252';
import { inBrowser, timeOfRun } from './browser';
import { makeLargeXer } from './large-xer';
import { type Figures, median, once, type Subject } from './measure';
import { resourcedProject } from './projects';

/** How long the page stands still at most while a large project goes in or out. */
export const stallSubjects: Subject[] = [
  stall('importing an XER file', importXer),
  stall('exporting an XER file', exportXer, importAndSchedule),
  stall('saving the project file', save, importAndSchedule),
];

/** Something that a planner does, up to the moment when its result is there. */
type Action = (page: Page, xerPath: string) => Promise<void>;

export async function importXer(page: Page, xerPath: string): Promise<void> {
  const [picker] = await Promise.all([page.waitForEvent('filechooser'), fromFileMenu(page, /^Import schedule/)()]);
  // By its path: bytes would be unpacked by a script in the page, and that would count.
  await picker.setFiles(xerPath);
  await page.locator('.gantt-row').first().waitFor();
}

async function importAndSchedule(page: Page, xerPath: string): Promise<void> {
  await importXer(page, xerPath);
  await page.keyboard.press('F9');
  await status(page).getByText('Scheduled: finish').waitFor();
}

function exportXer(page: Page): Promise<void> {
  return download(page, fromMenu(page, 'Export', 'P6 XER'));
}

function save(page: Page): Promise<void> {
  return download(page, fromMenu(page, 'File', 'Save project file'));
}

export async function download(page: Page, action: () => Promise<void>): Promise<void> {
  const [file] = await Promise.all([page.waitForEvent('download'), action()]);
  await file.delete();
}

/** A letter beyond ASCII, as most real files have one, takes reading and writing the slower way. */
const xerBytes = once(() => encodeWindows1252(makeLargeXer(resourcedProject()).text.replace('Crew', 'Équipe')).bytes);

function stall(name: string, action: Action, prepare?: Action): Subject {
  const round = async (page: Page, xerPath: string): Promise<Figures> => {
    await prepare?.(page, xerPath);
    return { subject: await longestStall(page, () => action(page, xerPath)), yardstick: await timeOfRun(page) };
  };
  const measure = async (): Promise<Figures> => {
    const rounds = await inRounds(round);
    return {
      subject: median(rounds.map(({ subject }) => subject)),
      yardstick: median(rounds.map(({ yardstick }) => yardstick)),
    };
  };
  return { name: `longest stall on ${name} / scheduling run`, goal: 3, measure };
}

/** Three results of a round with the large XER file, each from a new browser, which holds no files of the one before. */
export async function inRounds<Result>(round: (page: Page, xerPath: string) => Promise<Result>): Promise<Result[]> {
  const folder = await mkdtemp(join(tmpdir(), 'bench-'));
  const xerPath = join(folder, 'large.xer');
  const results: Result[] = [];
  const patiently = (page: Page) => {
    page.setDefaultTimeout(120_000);
    return round(page, xerPath);
  };
  try {
    await writeFile(xerPath, xerBytes());
    while (results.length < 3) results.push(await inBrowser(patiently));
  } finally {
    await rm(folder, { recursive: true });
  }
  return results;
}

/** The longest time from one frame to the next, from before an action until its result has been drawn. */
export async function longestStall(page: Page, action: () => Promise<void>): Promise<number> {
  const watch = await page.evaluateHandle(async () => {
    const nextFrame = () => new Promise<number>((resolve) => requestAnimationFrame(() => resolve(performance.now())));
    let last = await nextFrame().then(nextFrame);
    let framesLeft = Number.POSITIVE_INFINITY;
    const watching = (async () => {
      let longest = 0;
      while (framesLeft-- > 0) {
        const now = await nextFrame();
        longest = Math.max(longest, now - last);
        last = now;
      }
      return longest;
    })();
    return () => {
      framesLeft = 10;
      return watching;
    };
  });
  await action();
  return watch.evaluate((end) => end());
}
