import { mkdtemp, rm, writeFile } from 'node:fs/promises';
import { createRequire } from 'node:module';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Page } from '@playwright/test';
import { fromFileMenu } from '../e2e/files';
import { status } from '../e2e/screen';
import { pageScript } from '../scripts/page-script';
import { type IfcBox, ifcFile } from '../src/interchange/models/ifc/ifc-file.fixture';
import { inBrowser, timeOfRun } from './browser';
import { median, once, type Subject } from './measure';
import { longestStall } from './stalls';

/** An IFC file of 50,000 elements, each with a storey and a property set of its own, through the File menu. */
export const ifcSubjects: Subject[] = [
  ratio('loading an IFC file / the IFC library alone', 2, 'load', 'library'),
  ratio('longest stall on loading an IFC file / scheduling run', 3, 'stall', 'run'),
];

type Round = Record<'load' | 'library' | 'stall' | 'run', number>;

function ratio(name: string, goal: number, subject: keyof Round, yardstick: keyof Round): Subject {
  const medianOf = async (figure: keyof Round) => median((await rounds()).map((round) => round[figure]));
  return {
    name,
    goal,
    measure: async () => ({ subject: await medianOf(subject), yardstick: await medianOf(yardstick) }),
  };
}

function boxAt(place: number): IfcBox {
  const storey = Math.floor(place / 2500);
  return {
    name: `Wall ${place}`,
    center: [(place % 50) * 2, storey * 3 + 1.5, (Math.floor(place / 50) % 50) * 2],
    size: [1.5, 3, 0.3],
    color: place % 2 ? '#b0a89c' : '#8fa3b8',
    storey: `Level ${storey}`,
    properties: { 'Works.Activity': `A${place % 10_000}`, 'Works.Zone': `Zone ${place % 8}`, 'Works.Mass': place / 7 },
  };
}

const rounds = once(async () => {
  const folder = await mkdtemp(join(tmpdir(), 'bench-'));
  const path = join(folder, 'large.ifc');
  const measured: Round[] = [];
  try {
    await writeFile(path, await ifcFile({ boxes: Array.from({ length: 50_000 }, (_, place) => boxAt(place)) }));
    // Each in a new browser, so that every load is the first, as it is for a planner.
    while (measured.length < 3) measured.push(await inBrowser((page) => round(page, path)));
  } finally {
    await rm(folder, { recursive: true });
  }
  return measured;
});

async function round(page: Page, path: string): Promise<Round> {
  page.setDefaultTimeout(300_000);
  await page.locator('.viewport canvas').waitFor();
  const library = await timeOfLibrary(page, path);
  const run = await timeOfRun(page);
  let load = 0;
  const stall = await longestStall(page, async () => {
    load = await timeOfLoad(page, path);
  });
  return { load, library, stall, run };
}

/** From the moment when the status line names the file until it reports the model, by the page's own clock. */
async function timeOfLoad(page: Page, path: string): Promise<number> {
  const watch = await status(page).evaluateHandle((line) => {
    let start: number | undefined;
    const time = new Promise<number>((resolve, reject) => {
      new MutationObserver(() => {
        start ??= performance.now();
        if (line.textContent.includes('Loaded large.ifc: 50000 elements')) resolve(performance.now() - start);
        else if (line.textContent.includes('failed')) reject(new Error(line.textContent));
      }).observe(line, { subtree: true, childList: true, characterData: true });
    });
    return () => time;
  });
  const [picker] = await Promise.all([page.waitForEvent('filechooser'), fromFileMenu(page, /^Import 3D model/)()]);
  await picker.setFiles(path);
  return watch.evaluate((time) => time());
}

const libraryScript = once(() => pageScript('bench/ifc-in-page.ts'));

async function timeOfLibrary(page: Page, path: string): Promise<number> {
  const tab = await page.context().browser()!.newPage();
  const wasmPath = createRequire(import.meta.url).resolve('web-ifc/web-ifc.wasm');
  await tab.route('**/empty', (route) => route.fulfill({ contentType: 'text/html', body: '' }));
  await tab.route('**/model', (route) => route.fulfill({ path }));
  await tab.route('**/library', (route) => route.fulfill({ path: wasmPath }));
  await tab.goto(new URL('empty', page.url()).href);
  await tab.addScriptTag({ content: await libraryScript() });
  const time = await tab.evaluate<number>("bench.timeOfLibrary('model', 'library')");
  await tab.close();
  return time;
}
