/*
 * Checks where a save goes and which version it follows, when a user moves between a team server
 * and the browser's own storage, and when the server's database falls back to an earlier version.
 * The office client plays the colleague, while ann works through the page.
 */
import { expect, type Page } from '@playwright/test';
import { fromMenu, p6Status, renameActivity } from './p6-screen';
import { failOnPageErrors, press, settings } from './screen';
import { bridge, officeOf, openBridge, signedIn, signIn, test } from './team-server';

async function save(page: Page, answer: string): Promise<void> {
  await page.keyboard.press('Control+s');
  await expect(p6Status(page)).toContainText(answer);
}

test('a project goes on as the one that it came from after a save elsewhere, and over no work from after a restore', async ({
  server,
  browser,
}) => {
  const office = await officeOf(server);
  await office.saveProject('bridge', bridge());
  const ann = await signedIn(browser, server, 'ann');
  failOnPageErrors({ page: ann });
  await openBridge(ann);

  await renameActivity(ann, 'Dig', 'Dig deeper');
  await fromMenu(ann, 'Admin', 'Users…');
  await press(ann, 'Data & sign-in');
  await press(ann, 'Sign out and use local storage');
  await press(ann, 'Close');
  await save(ann, 'to This browser (version 1).');
  await fromMenu(ann, 'Admin', 'Users…');
  await press(ann, 'Data & sign-in');
  await signIn(ann, 'ann@site.example');
  await expect(settings(ann)).toContainText('signed in as ann@site.example');
  await press(ann, 'Close');
  // Version 2 follows version 1 of the server; the save to the browser in between does not count
  // here.
  await save(ann, `${server.url}) (version 2).`);
  expect(await office.listProjects()).toMatchObject([{ id: 'bridge', version: 2 }]);

  // As if a backup had been put back, and a colleague had saved since.
  await server.services.database.query('update projects set version = 1');
  // The office's save brings the count from 1 back to 2, the very number that ann's page saved
  // last. So the number alone cannot show that the work is another's, and the page must still
  // refuse.
  await office.saveProject('bridge', bridge(), 1);
  await renameActivity(ann, 'Dig deeper', 'Dig by Ann');
  await save(ann, 'Not saved: office@site.example saved BRIDGE (version 2)');
  // The refused save must have left the office's project in place, with the name that `bridge()`
  // gives.
  expect((await office.getProject('bridge'))?.project.schedule?.activities[0].name).toBe('Dig');
  await ann.context().close();
});
