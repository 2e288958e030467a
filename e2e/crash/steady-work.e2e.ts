/*
 * Kills a browser in the middle of steady editing, starts it again on the same folder and restores
 * the session. Every edit older than a set age at the kill must then be there. Each entry of the
 * table supplies a mode, a beginning, a list of edits with their pace, and a check for a single
 * edit; one loop turns the entries into tests.
 */
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, type Page, test } from '@playwright/test';
import { fromFileMenu } from '../files';
import { taskRow, typeCells } from '../msp-screen';
import { press, row, status } from '../screen';
import { startBrowser } from './mortal-browser';

// A trace cannot be fetched from a dead browser.
if (process.env.TRACE) test.use({ trace: 'off' });

/** How old an edit is at most that is in no copy yet. */
const longestMs = 12_000;

interface Work {
  mode: 'msp' | '4d';
  begin: (page: Page) => Promise<void>;
  edits: readonly string[];
  /** More often than every two seconds. */
  everyMs: number;
  edit: (page: Page, name: string) => Promise<void>;
  expectDone: (page: Page, name: string) => Promise<void>;
}

const works: Record<string, Work> = {
  'while tasks are typed without a pause': {
    mode: 'msp',
    begin: async (page) => {
      await press(page, 'start a new one');
      await typeCells(page, 'Sports hall Enter');
    },
    edits: Array.from({ length: 20 }, (_, place) => `Task No. ${place + 1}`),
    everyMs: 1000,
    edit: (page, name) => typeCells(page, `${name} Enter`),
    expectDone: (page, name) => expect(taskRow(page, name)).toBeVisible(),
  },
  'while links are removed during playback': {
    mode: '4d',
    begin: async (page) => {
      await fromFileMenu(page, 'Sample: Small RC building')();
      await expect(status(page)).toContainText('58 links');
      await page.getByLabel('Speed').selectOption('1 day/s');
      await press(page, 'Play');
    },
    edits: [
      'Excavation',
      'Pile Caps & Footings',
      'Ground Floor Slab',
      'Level 1 Columns',
      'Level 1 Slab',
      'Level 2 Columns',
      'Roof Slab',
      'Level 1 Falsework Erect & Strike',
      'External Walls Ground Floor',
      'External Walls Level 1',
    ],
    everyMs: 1800,
    // Selecting first matters, as the unlinking works on the elements that are selected.
    edit: async (page, name) => {
      await selectLinked(page, name);
      await press(page, 'Unlink from task');
    },
    // Once its links are gone, a task has nothing to select, so a count of 0 shows that the
    // removal was kept.
    expectDone: async (page, name) => {
      await selectLinked(page, name);
      await expect(page.getByText('0 elements selected')).toBeVisible();
    },
  },
};

async function selectLinked(page: Page, name: string): Promise<void> {
  await row(page, name).click();
  await press(page, 'Select linked');
}

for (const [when, { mode, begin, edits, everyMs, edit, expectDone }] of Object.entries(works)) {
  test(`a browser that is killed ${when} has kept all but the last seconds`, async () => {
    const folder = await mkdtemp(join(tmpdir(), 'crash-'));
    const start = async () => {
      const browser = await startBrowser(folder);
      // Set for both starts, so the restored session opens in the same mode.
      await browser.page.addInitScript(
        (config) => {
          localStorage['vantrel.config.v1'] = JSON.stringify(config);
        },
        { configured: true, mode },
      );
      await browser.page.goto('/');
      return browser;
    };
    let browser = await start();
    try {
      await begin(browser.page);
      // Aimed before the edits, so that nothing has to be asked of the browser between the last
      // edit and the kill.
      const kill = await browser.aim();
      const doneAt = new Map<string, number>();
      for (const name of edits) {
        await edit(browser.page, name);
        doneAt.set(name, Date.now());
        await browser.page.waitForTimeout(everyMs);
      }
      const killedAt = Date.now();
      await kill();

      browser = await start();
      await press(browser.page, 'Restore');
      // With 20 edits a second apart, the eighth is at least 13 seconds old at the kill and must
      // be kept, while the last is about one second old and may be lost. With 10 edits 1.8 seconds
      // apart, at least the first four are old enough.
      const kept = edits.filter((name) => killedAt - doneAt.get(name)! > longestMs);
      // Keeps the loop below from passing with next to nothing to check.
      expect(kept.length).toBeGreaterThan(2);
      for (const name of kept) await expectDone(browser.page, name);
    } finally {
      // By now this is the second browser, unless something failed before the restart.
      await browser.close();
      await rm(folder, { recursive: true, force: true, maxRetries: 10 });
    }
  });
}
