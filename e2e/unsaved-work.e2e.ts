/*
 * Lets two signed-in people work on one stored project and checks that nobody's work is lost
 * without a yes. Ben's unsaved edit has to survive each way of opening something else, then a save
 * that is refused because Ann was first, until he gets it back from a file. The second test makes
 * slips with the keyboard and with a model file and looks at what the next colleague receives. The
 * projects are put on the server directly, and the versions count on from there.
 */
import { expect, type Locator, type Page } from '@playwright/test';
import { exampleProject } from '../src/core/schedule/example-project.fixture';
import { objCube } from '../src/interchange/models/meshes/mesh-files.fixture';
import { makeProjectFile, serializeProjectFile } from '../src/interchange/project-file';
import { rcSampleXer } from '../src/interchange/samples/rc-schedule';
import { buildSampleProject } from '../src/interchange/samples/registry';
import { chooseFile, downloadedFile, fromFileMenu } from './files';
import { activityRow, activityRows, fromMenu, p6Status, paneTool, renameActivity, showWindow } from './p6-screen';
import { failOnPageErrors, press, row } from './screen';
import { officeOf, signedIn, test } from './team-server';

const bridge = exampleProject({ A: { name: 'Dig' } }, [], { projectId: 'BRIDGE', projectCode: 'BRIDGE' });
/**
 * The schedule replaces that of the sample, so the sample's links, which belong to its own
 * activities, are emptied with it. The order matters, as later properties win over the spread
 * ones.
 */
const parts = { ...buildSampleProject('rc'), links: [], schedule: bridge };

const question = (page: Page) => page.locator('dialog.question');

async function openStored(page: Page, code = 'BRIDGE'): Promise<void> {
  // This ends with the click and does not wait for the project, because a question may come up
  // instead. The caller checks which of the two happened.
  await showWindow(page, 'Projects');
  await row(page, code).first().locator('td').first().click();
  await paneTool(page, 'Open').click();
}

test('of two people on one project, nobody loses work by opening another one, nor by a save that is refused', async ({
  server,
  browser,
}) => {
  await (await officeOf(server)).saveProject('BRIDGE', makeProjectFile(parts));
  const ann = await signedIn(browser, server, 'ann');
  const ben = await signedIn(browser, server, 'ben');
  for (const page of [ann, ben]) {
    failOnPageErrors({ page });
    await openStored(page);
    await expect(activityRow(page, 'Dig')).toBeVisible();
  }

  await test.step('another project takes the place of unsaved work only after a yes', async () => {
    await renameActivity(ben, 'Dig', 'By Ben');
    const sample = () => fromMenu(ben, 'File', /^Sample: Small RC/);
    const xer = { name: 'plan.xer', content: rcSampleXer() };
    const file = { name: 'other.json', content: serializeProjectFile(parts) };
    // Each way of opening is a function, so it starts only in its own turn, after the question
    // before it has been cancelled.
    for (const [ask, action] of [
      [sample, 'Open the sample'],
      [() => chooseFile(ben, xer, () => fromMenu(ben, 'File', 'Import…')), 'Import plan.xer'],
      [() => chooseFile(ben, file, () => fromMenu(ben, 'File', 'Open Project File…')), 'Open other.json'],
      [() => openStored(ben), 'Open the stored project'],
    ] as const) {
      await ask();
      await expect(question(ben)).toContainText(`${action} in the place of BRIDGE?`);
      await press(ben, 'Cancel');
    }
    // The last way led to the Projects window, so the activities have to be shown again before the
    // edit can be looked for.
    await showWindow(ben, 'Activities');
    await expect(activityRow(ben, 'By Ben')).toBeVisible();
  });

  await test.step('what a colleague was first with does not take away the work that could not be saved', async () => {
    await renameActivity(ann, 'Dig', 'By Ann');
    await ann.keyboard.press('ControlOrMeta+s');
    // Ann's save must be through before Ben presses his keys. Both opened version 1, so his save
    // is then based on a version that is no longer the latest.
    await expect(p6Status(ann)).toContainText('(version 2)');
    await ben.keyboard.press('ControlOrMeta+s');
    const notice = ben.getByRole('alert').filter({ hasText: 'Not saved: ' });
    await expect(notice).toContainText('ann@site.example saved');
    // A low window makes the dialog and the notice compete for the height, which is where they
    // could overlap.
    await ben.setViewportSize({ width: 1280, height: 720 });
    await fromMenu(ben, 'Enterprise', 'Calendars…');
    const box = async (locator: Locator) => (await locator.boundingBox())!;
    const dialog = await box(ben.getByRole('dialog', { name: 'Calendars' }));
    // Screen positions grow downwards: the lower edge of the dialog must come before the upper
    // edge of the notice.
    expect(dialog.y + dialog.height, 'no dialog lies under the notice').toBeLessThan((await box(notice)).y);
    await ben.keyboard.press('Escape');
    await openStored(ben);
    await expect(question(ben)).toContainText('The notice that says so keeps them');
    await press(ben, 'OK');
    await expect(activityRow(ben, 'By Ann')).toBeVisible();
    await fromMenu(ben, 'File', /^Sample: Small RC/);
    // The bridge has a single activity, so a fourth row proves that the sample has opened.
    await expect(activityRows(ben).nth(3)).toBeVisible();

    // The sample is open by now, so the file has to come from what the notice kept and not from
    // the project on the screen. Opening it below must bring back Ben's name for the activity.
    const kept = await downloadedFile(ben, () => notice.getByRole('button', { name: 'Save project file' }).click());
    await notice.getByRole('button', { name: 'Dismiss' }).click();
    await expect(notice).toBeHidden();
    await chooseFile(ben, kept, () => fromMenu(ben, 'File', 'Open Project File…'));
    await expect(activityRow(ben, 'By Ben')).toBeVisible();
  });
  for (const page of [ann, ben]) await page.context().close();
});

test('a wrong key and a wrong model file take nothing from the colleagues who open the project next', async ({
  server,
  browser,
}) => {
  const office = await officeOf(server);
  const building = buildSampleProject('rc');
  // The server keeps the project under RC, while the lists show its code, DEMO-RC. That is why the
  // two are used side by side below.
  await office.saveProject('RC', makeProjectFile(building));
  const ann = await signedIn(browser, server, 'ann');
  const ben = await signedIn(browser, server, 'ben');
  for (const page of [ann, ben]) failOnPageErrors({ page });

  await openStored(ben, 'DEMO-RC');
  await activityRow(ben, 'ST-300').click();
  await ben.keyboard.press('Control+f');
  await ben.keyboard.type('EN-410');
  await expect(activityRows(ben)).toHaveCount(1);
  // ST-300 was selected before the search and is now filtered out. After Enter, the cut must take
  // the one row that is shown, EN-410, and not the hidden one.
  for (const key of ['Enter', 'Control+x']) await ben.keyboard.press(key);
  await expect(p6Status(ben)).toContainText('Cut 1 activity.');
  await ben.keyboard.press('Control+z');
  // This also needs the undo to have worked, as the activity would otherwise be missing.
  await renameActivity(ben, 'EN-410', 'Walls by Ben');

  await ben.locator('.mode-switch').getByText('4D').click();
  await chooseFile(ben, { name: 'crane.obj', content: objCube(10) }, fromFileMenu(ben, 'Import 3D model…'));
  // The small model has none of the linked elements, so the question counts all links of the
  // building.
  await expect(question(ben)).toContainText(`crane.obj lacks the elements of ${building.links.length} links`);
  await press(ben, 'Cancel');
  await ben.keyboard.press('ControlOrMeta+s');
  await expect(ben.locator('.status')).toContainText('(version 2)');

  await openStored(ann, 'DEMO-RC');
  await expect(activityRow(ann, 'Walls by Ben')).toBeVisible();
  await expect(activityRows(ann)).toHaveCount(building.schedule!.activities.length);
  // The links are compared as stored on the server: the cut that was undone and the import that
  // was cancelled must not have cost a single one.
  expect((await office.getProject('RC'))?.project.links).toEqual(building.links);
  for (const page of [ann, ben]) await page.context().close();
});
