/*
 * Checks that projects opened together are saved one by one, each against its own stored version,
 * so that trouble with one does not hold up the others. A shared scenario sets Ann against Ben and
 * runs on two tabs of one browser and on two accounts of a team server. The server test first lets
 * a single request fail and changes a priority from outside. It must put every activity name back
 * before the shared scenario, which looks for the names as first stored.
 */
import { expect, type Page } from '@playwright/test';
import { exampleProject } from '../src/core/schedule/example-project.fixture';
import { makeProjectFile } from '../src/interchange/project-file';
import { buildSampleProject } from '../src/interchange/samples/registry';
import { downloadedFile } from './files';
import {
  activityRow,
  activityRows,
  fromMenu,
  p6Status,
  paneTool,
  renameActivity,
  showWindow,
  startInP6,
  storeProject,
} from './p6-screen';
import { failOnPageErrors, openWindow, row } from './screen';
import { officeOf, signedIn, test } from './team-server';

/**
 * TUNNEL, the one that meets trouble, stands in the middle on purpose of the checks: BRIDGE before
 * it and ROAD after it must both still be saved.
 */
const codes = ['BRIDGE', 'TUNNEL', 'ROAD'];
/**
 * The id equals the code, so that the server's address and the backend can be asked for a project
 * by its code. Each activity name contains the code too, which keeps the three apart when they are
 * open as one.
 */
const example = (projectCode: string) =>
  exampleProject({ A: { name: `Dig ${projectCode}` } }, [], { projectId: projectCode, projectCode });

async function openFromWindow(page: Page, ...wanted: string[]): Promise<void> {
  await showWindow(page, 'Projects');
  await expect(row(page, wanted[0]).first()).toBeVisible();
  // Once all have been read, they move to their places.
  await expect(row(page, 'Being read')).toHaveCount(0);
  // The first click has no modifier and so drops any earlier selection; the others add to it. As
  // each example has one activity, the row count below also tells that every wanted project is
  // open.
  for (const [place, code] of wanted.entries()) {
    await row(page, code)
      .first()
      .locator('td')
      .first()
      .click({ modifiers: place > 0 ? ['ControlOrMeta'] : [] });
  }
  await paneTool(page, wanted.length > 1 ? `Open ${wanted.length} projects together` : 'Open').click();
  await expect(activityRows(page)).toHaveCount(wanted.length);
}

const save = (page: Page) => page.keyboard.press('ControlOrMeta+s');

/** Ann has three projects open as one when Ben saves the second. */
async function saveAfterBen(ann: Page, ben: Page, conflict: string): Promise<void> {
  await openFromWindow(ann, ...codes);
  await renameActivity(ann, 'Dig BRIDGE', 'Bridge by Ann');
  await renameActivity(ann, 'Dig TUNNEL', 'Tunnel by Ann');
  await openFromWindow(ben, 'TUNNEL');
  await renameActivity(ben, 'Dig TUNNEL', 'Tunnel by Ben');
  await save(ben);
  await expect(p6Status(ben)).toContainText('Saved TUNNEL');

  await save(ann);
  const notice = ann.getByRole('alert').filter({ hasText: 'Not saved: TUNNEL: ' });
  await expect(notice).toContainText(conflict);
  await expect(notice).toContainText('Saved: BRIDGE, ROAD.');
  // The refused change must not vanish from Ann's screen: the file written from it still contains
  // her name for the activity.
  const { content } = await downloadedFile(ann, () => fromMenu(ann, 'File', 'Save Project File'));
  expect(content.toString()).toContain('Tunnel by Ann');

  // Opening again reads the stored copies, which shows whose work was kept: Ann's in BRIDGE and
  // Ben's in TUNNEL.
  await openFromWindow(ann, ...codes);
  for (const name of ['Bridge by Ann', 'Tunnel by Ben']) await expect(activityRow(ann, name)).toBeVisible();
  await renameActivity(ann, 'Dig ROAD', 'Road by Ann');
  await save(ann);
  await expect(p6Status(ann)).toContainText('Saved 1 project (ROAD). Nothing has changed in BRIDGE, TUNNEL.');
  // Undo leads back to the name that was opened, but by now ROAD is stored as Road by Ann. The
  // save must compare with what was last stored and write the old name, or the last check would
  // find hers.
  await fromMenu(ann, 'Edit', /^Undo/);
  await save(ann);
  await openFromWindow(ann, 'ROAD');
  await expect(activityRow(ann, 'Dig ROAD')).toBeVisible();
}

test('several projects that are open as one go each to its own copy, and none over what another tab has saved', async ({
  page,
}) => {
  failOnPageErrors({ page });
  await startInP6(page);
  for (const code of codes) await storeProject(page, example(code));
  const other = await openWindow(page);
  await startInP6(other);
  await saveAfterBen(page, other, 'This project was saved in another tab.');
});

test('on the team server, a line that breaks in the middle costs nothing, and a colleague is not overwritten', async ({
  server,
  browser,
}) => {
  const backend = await officeOf(server);
  const parts = { ...buildSampleProject('rc'), links: [] };
  for (const code of codes) await backend.saveProject(code, makeProjectFile({ ...parts, schedule: example(code) }));
  const ann = await signedIn(browser, server, 'ann');
  const ben = await signedIn(browser, server, 'ben');

  await openFromWindow(ann, ...codes);
  await renameActivity(ann, 'Dig ROAD', 'Road at first');
  await renameActivity(ann, 'Dig TUNNEL', 'Tunnel at first');
  const tunnel = /\/projects\/TUNNEL$/;
  // Only writing TUNNEL is cut off. Reading it goes through, and so do the requests for the other
  // two.
  await ann.route(tunnel, (route) => (route.request().method() === 'PUT' ? route.abort() : route.continue()));
  await save(ann);
  const notice = ann.getByRole('alert').filter({ hasText: 'Save failed: TUNNEL: ' });
  await expect(notice).toContainText('Saved: BRIDGE, ROAD.');
  await ann.unroute(tunnel);
  // Both names go back to their first state, yet only ROAD needs saving. Road at first had reached
  // the server, whereas Tunnel at first never did, so TUNNEL equals its stored copy again.
  await renameActivity(ann, 'Road at first', 'Dig ROAD');
  await renameActivity(ann, 'Tunnel at first', 'Dig TUNNEL');
  await save(ann);
  await expect(p6Status(ann)).toContainText('Saved 1 project (ROAD). Nothing has changed in BRIDGE, TUNNEL.');
  await expect(notice).toBeHidden();

  // A priority is a new version of the project, which stops nobody who is at work there.
  await showWindow(ben, 'Projects');
  const priority = async () => (await backend.getProject('ROAD'))?.project.schedule?.strategicPriority;
  await ben.getByLabel('Strategic priority of ROAD').fill('20');
  await ben.keyboard.press('Tab');
  await expect.poll(priority).toBe(20);
  // Ann's copy was opened before Ben set the priority to 20. Her save has to go through without a
  // conflict and must not bring back the older value.
  await renameActivity(ann, 'Dig ROAD', 'Road at work');
  await save(ann);
  await expect(p6Status(ann)).toContainText('Saved 1 project (ROAD).');
  expect(await priority()).toBe(20);
  // The shared scenario renames Dig ROAD, so that name has to be stored again before it starts.
  await renameActivity(ann, 'Road at work', 'Dig ROAD');
  await save(ann);

  await saveAfterBen(ann, ben, 'ben@site.example saved');
  for (const page of [ann, ben]) await page.context().close();
});
