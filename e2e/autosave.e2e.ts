/*
 * Checks that work survives reloads, crashes and sign-outs through the autosave that the browser
 * keeps. Work is typed or opened, the test waits until its record is written, and the page is then
 * reloaded or killed. What the banner about the last session offers is restored or discarded. The
 * waits matter: a reload before the record is written would test a different case. The last two
 * tests run against a team server, where restored work must also respect stored versions.
 */
import { expect, type Page } from '@playwright/test';
import { addAccount } from '../server/server.fixture';
import { makeProjectFile } from '../src/interchange/project-file';
import { buildSampleProject } from '../src/interchange/samples/registry';
import { expectAutosaved, expectUnsavedWork } from './autosaved';
import { chooseFile } from './files';
import { activityRow, fromMenu, openBuilding, p6Status, renameActivity, startInP6 } from './p6-screen';
import { failOnPageErrors, press, status } from './screen';
import { bridge, officeOf, openBridge, signedIn, test } from './team-server';

test.beforeEach(failOnPageErrors);

const banner = (page: Page) => page.getByRole('region', { name: 'Last session' });
const answer = (page: Page, name: string) => banner(page).getByRole('button', { name }).click();

function openFile(page: Page, projectCode: string): Promise<void> {
  // The schedule is taken apart so that its project code can be replaced, which lets one sample
  // stand for several projects.
  const { schedule, ...parts } = buildSampleProject('road');
  // The file names its model without containing it, so a session restored from it cannot bring the
  // model back by itself.
  const project = makeProjectFile({ ...parts, schedule: { ...schedule!, projectCode }, modelFileName: 'road.ifc' });
  const file = { name: 'road.json', content: JSON.stringify(project) };
  return chooseFile(page, file, () => fromMenu(page, 'File', /^Open Project File/i));
}

test('the last session comes back with its model, also after new work has been autosaved over it', async ({ page }) => {
  await openBuilding(page);
  await expectAutosaved(page, 'DEMO-RC');
  await page.reload();
  // Right after the sentence with the time comes the Restore button. A request to re-open a model
  // file would stand in between and fail the match.
  await expect(banner(page)).toContainText(/Restore your last session\? \S+, 58 links, saved .*\d:\d\d[^.]*\.Restore/);

  // The new project gets an autosave of its own while the banner still offers the earlier session,
  // which is what Restore must bring back.
  await openFile(page, 'ROAD');
  await expectAutosaved(page, 'ROAD');
  await page.locator('.mode-switch').getByText('4D').click();
  await expect(page.locator('.toolbar')).toContainText(/Autosaved \d\d:\d\d/);
  await answer(page, 'Restore');
  await expect(status(page)).toHaveText('Previous session restored. · 58 elements · 58 links');
  await expect(banner(page)).toBeHidden();
});

test('a reload asks first while the last edit is not in the autosave yet', async ({ page }) => {
  await openBuilding(page);
  await expectAutosaved(page, 'DEMO-RC');
  await renameActivity(page, 'ST-210', 'Typed last');
  // The wait for the dialog is set up before the reload, or the event could be missed.
  const question = page.waitForEvent('dialog');
  // The timer lets the evaluate call return first. A reload from within it would leave the call
  // hanging on the question.
  await page.evaluate(() => void setTimeout(() => location.reload()));
  await (await question).dismiss();
  // Dismissing the question keeps the page, which gives the autosave time to take in the edit
  // before the next reload.
  await expectUnsavedWork(page, true);

  await page.reload();
  await answer(page, 'Restore');
  await expect(activityRow(page, 'Typed last')).toBeVisible();
});

test('a restored session is not saved over the project that was stored meanwhile', async ({ page }) => {
  await openBuilding(page);
  await expectAutosaved(page, 'DEMO-RC');
  await page.reload();
  // The banner stays unanswered while another project is opened and stored, so the later Restore
  // replaces a project that has a place in storage.
  await openFile(page, 'ROAD');
  await expect(p6Status(page)).toContainText('Opened project');
  await page.keyboard.press('Control+s');
  await expect(p6Status(page)).toContainText('Saved ROAD to This browser (version 1).');

  await answer(page, 'Restore');
  await expect(activityRow(page, 'ST-210')).toBeVisible();
  await page.keyboard.press('Control+s');
  // The lookahead rejects a code that begins with ROAD. Version 1 shows that the restored session
  // was stored as a project of its own.
  await expect(p6Status(page)).toContainText(/Saved (?!ROAD)\S+ to This browser \(version 1\)/);
});

test('Discard forgets the last session, but not the work since', async ({ page }) => {
  await startInP6(page);
  await openFile(page, 'MONDAY');
  await expectAutosaved(page, 'MONDAY');
  await page.reload();
  await openFile(page, 'TUESDAY');
  await expectAutosaved(page, 'TUESDAY');
  // The banner goes on speaking of the session before the reload, although this page has autosaved
  // TUESDAY since.
  await expect(banner(page)).toContainText('MONDAY');
  await answer(page, 'Discard');
  await expect(banner(page)).toBeHidden();

  // After Discard has removed MONDAY, the reload offers the record of the later work, which
  // Discard left alone.
  await page.reload();
  await expect(banner(page)).toContainText(/TUESDAY, .* Re-open road.ifc afterwards to see the links./);
  await answer(page, 'Discard');
  await expectAutosaved(page, undefined);
});

/** The page dies without a chance to tidy up, and its user opens the application again. */
async function crash(page: Page): Promise<Page> {
  // The address is read while the page still lives. Callers have to go on with the returned page,
  // since the old one is dead.
  const address = page.url();
  const died = page.waitForEvent('crash');
  // This navigation ends in the crash and is not awaited. The empty catch keeps its failure from
  // surfacing as an unhandled rejection.
  void page.goto('chrome://crash').catch(() => {});
  await died;
  // A new page in the same context shares the browser's stored data with the dead one, so it can
  // find the autosave.
  const next = await page.context().newPage();
  await next.goto(address);
  return next;
}

test('after a crash, a stored project goes on as itself, and not over what a colleague has saved meanwhile', async ({
  server,
  browser,
}) => {
  const backend = await officeOf(server);
  await backend.saveProject('bridge', bridge());
  let ann = await signedIn(browser, server, 'ann');
  await openBridge(ann);

  await renameActivity(ann, 'Dig', 'Dig deeper');
  await expectUnsavedWork(ann, true);
  ann = await crash(ann);
  await answer(ann, 'Restore');
  await expect(activityRow(ann, 'Dig deeper')).toBeVisible();
  await ann.keyboard.press('Control+s');
  // The restored work still knows the project it came from, so it is saved as version 2 of bridge
  // and not as a second project.
  await expect(p6Status(ann)).toContainText('(version 2).');
  expect(await backend.listProjects()).toMatchObject([{ id: 'bridge', version: 2 }]);
  await expectUnsavedWork(ann, false);

  await renameActivity(ann, 'Dig deeper', 'Dig by Ann');
  await expectUnsavedWork(ann, true);
  ann = await crash(ann);
  // Ann's unsaved work is based on version 2. Ben stores version 3 before she restores, which
  // makes her copy outdated.
  const ben = await signedIn(browser, server, 'ben');
  await openBridge(ben);
  await renameActivity(ben, 'Dig deeper', 'Dig by Ben');
  await ben.keyboard.press('Control+s');
  await expect(p6Status(ben)).toContainText('(version 3).');

  await answer(ann, 'Restore');
  await expect(activityRow(ann, 'Dig by Ann')).toBeVisible();
  await ann.keyboard.press('Control+s');
  // The save is refused, Ann keeps her edit on the screen, and the server still holds Ben's
  // version 3.
  await expect(ann.getByRole('alert')).toContainText('Not saved: ben@site.example saved');
  await expect(activityRow(ann, 'Dig by Ann')).toBeVisible();
  expect(await backend.listProjects()).toMatchObject([{ id: 'bridge', version: 3 }]);
  // These contexts were opened by the sign-in helper and not by the page fixture, so the test
  // closes them itself.
  for (const page of [ann, ben]) await page.context().close();
});

test('after a sign-out, nothing but unsaved work stays in the browser', async ({ server, context, page }) => {
  await (await officeOf(server)).saveProject('bridge', bridge());
  const { token, user } = await addAccount(server.services.database, 'ann', 'planner');
  const config = { configured: true, mode: 'p6', storage: 'server', serverUrl: server.url, token, user };
  // Local storage belongs to an origin, so the page has to be on the server's address before the
  // configuration can be written. The loop below loads the address again to start with it.
  await page.goto(server.url);
  await page.evaluate((text) => localStorage.setItem('vantrel.config.v1', text), JSON.stringify(config));
  // Both pages share one context and therefore one storage, yet each has its own autosave record.
  const other = await context.newPage();
  for (const tab of [other, page]) {
    await tab.goto(server.url);
    await openBridge(tab);
    await expectAutosaved(tab, 'BRIDGE');
  }
  await page.reload();
  await expect(banner(page)).toContainText('BRIDGE');

  await fromMenu(other, 'Admin', 'Users…');
  await press(other, 'Data & sign-in');
  await press(other, 'Sign out and use local storage');
  // The sign-out in one page removes the records of both, and the other page withdraws its banner
  // as well.
  await expectAutosaved(other, undefined);
  await expect(banner(page)).toBeHidden();
  await press(other, 'Close');
  await renameActivity(other, 'Dig', 'Dig deeper');
  // Work typed after the sign-out is in no store, so its autosave has to stay and be offered after
  // the reload.
  await expectUnsavedWork(other, true);
  await other.reload();
  await expect(banner(other)).toContainText('It holds changes that no place has stored.');
});
