/*
 * Checks that work is neither lost nor overwritten: saving and reopening, two windows on one
 * project, a round trip through XER, full storage, and a layout whose code does not load. Version
 * numbers tell the copies apart, since a save raises the number and a new project starts again at
 * 1. Where storing fails, the tests show that the work can still be had as a file or a new
 * project.
 */
import { expect, type Page, test } from '@playwright/test';
import { exampleXer } from '../src/interchange/xer/example-file.fixture';
import { chooseFile, downloadedFile, fromFileMenu } from './files';
import { activityRow, activityRows, fromMenu, openBuilding, p6Status, renameActivity, startInP6 } from './p6-screen';
import { failOnPageErrors, openWindow, press, status } from './screen';

test.beforeEach(failOnPageErrors);

const list = (page: Page) => page.getByRole('dialog', { name: 'Projects' });
const storedRows = (page: Page) => list(page).locator('tbody tr');
const currentRow = (page: Page) => list(page).locator('tr:has([aria-current="true"])');
const question = (page: Page) => page.locator('dialog.question');

/**
 * Waiting for the message with its version makes sure the save has ended before the test reloads
 * or turns to the other window.
 */
async function save(page: Page, version: number): Promise<void> {
  await page.keyboard.press('Control+s');
  await expect(p6Status(page)).toContainText(`to This browser (version ${version}).`);
}

async function addActivity(page: Page): Promise<void> {
  await page.locator('.p6-rail-right').getByRole('button', { name: 'Add', exact: true }).click();
  await page.getByRole('textbox', { name: /^Activity Name of/ }).fill('Survey the site');
  await page.keyboard.press('Enter');
}

test('a sample is saved, found again with its model, copied and deleted', async ({ page }) => {
  await page.goto('/');
  // fromFileMenu returns a function for use as a file chooser's trigger; here it is called at
  // once.
  await fromFileMenu(page, /^Sample: .*RC/)();
  await press(page, 'Save');
  await expect(status(page)).toContainText(/^Saved .+ to This browser \(version 1\)\. · \d+ elements/);
  // Keeps what follows the version, the counts of the model, to compare with the status after
  // reopening.
  const counts = (await status(page).innerText()).split('(version 1).')[1];

  await page.reload();
  await press(page, 'Projects');
  // After a reload no project is open, so there is nothing to save yet.
  await expect(list(page).getByRole('button', { name: 'Save to database' })).toBeDisabled();
  await press(page, /^open /);
  await expect(status(page)).toContainText(/^Opened /);
  await expect(status(page)).toContainText(`(version 1).${counts}`);
  await expect(page.locator('.storage-text')).toHaveText('This browser · v1');

  await press(page, 'Projects');
  await expect(storedRows(page)).toHaveCount(1);
  // The shortcut has to work with the list open, and the list must show the new version without
  // being reopened.
  await page.keyboard.press('Control+s');
  await expect(storedRows(page)).toContainText(['(v2)']);
  await press(page, 'Save as new');
  await expect(list(page)).toContainText('Saved as a new project.');
  await expect(currentRow(page)).toContainText('(v1)');

  // The copy began at version 1, so "(v2)" now marks the original alone.
  const older = storedRows(page).filter({ hasText: '(v2)' });
  await older.getByRole('button', { name: 'delete' }).click();
  await expect(question(page)).toContainText(/^Delete .+ – .+ from the database\?/);
  // Nothing brings it back, so a quick Enter keeps it.
  await page.keyboard.press('Enter');
  await expect(question(page)).toBeHidden();
  await older.getByRole('button', { name: 'delete' }).click();
  await expect(question(page).locator('footer button')).toHaveText(['OK', 'Cancel']);
  await press(page, 'OK');
  // An array given to toHaveText must match in number as well, so this also proves that one row is
  // left.
  await expect(storedRows(page)).toHaveText([/\(v1\)/]);
});

test('of two tabs, the later save is told so and loses nothing', async ({ page }) => {
  await openBuilding(page);
  await save(page, 1);
  const later = await openWindow(page);
  await startInP6(later);
  await press(later, 'Open one from the database');
  await press(later, /^open /);
  // The later window holds version 1 with an unsaved activity. Only then does the first window
  // store version 2, which makes the later one out of date. In the opposite order there would be
  // no conflict.
  await addActivity(later);
  await save(page, 2);

  // Under a dialog, where the status line is out of sight.
  await later.keyboard.press('F9');
  await later.keyboard.press('Control+s');
  await expect(later.getByRole('alert')).toContainText('Not saved: This project was saved in another tab.');
  await later.keyboard.press('Escape');
  await fromMenu(later, 'File', /^Commit Changes/);
  await expect(question(later)).toContainText('Use "Save as new" to keep your version, or reopen the project.');
  await press(later, 'OK');
  await fromMenu(later, 'File', 'Save as New Project');
  await expect(p6Status(later)).toContainText('(version 1).');

  await page.keyboard.press('Control+o');
  await expect(currentRow(page)).toContainText('(v2)');
  // The row with "(v1)" is the project that the later window saved as new, and its added activity
  // shows that the refused save cost nothing.
  await storedRows(page).filter({ hasText: '(v1)' }).dblclick();
  await expect(activityRows(page).filter({ hasText: 'Survey the site' })).toBeVisible();
});

test('a project from an XER file comes back with all that the file held', async ({ page }) => {
  const exported = async () => {
    const { content } = await downloadedFile(page, () => press(page, 'Export XER'));
    // The first line holds the day of writing.
    return String(content).split('\n').slice(1);
  };
  await startInP6(page);
  await chooseFile(page, { name: 'a.xer', content: exampleXer }, () => press(page, 'Import XER / XML'));
  await question(page).getByRole('textbox').fill('1');
  await press(page, 'OK');
  await expect(p6Status(page)).toContainText('Imported');
  const before = await exported();
  await save(page, 1);
  await page.reload();
  // The reloaded page must have reached its database before the list is asked for.
  await expect(p6Status(page)).toContainText('DB: This browser');
  await page.keyboard.press('Control+o');
  await press(page, /^open /);
  // The list closes once the project is open. Exporting sooner could write whatever was open
  // before.
  await expect(list(page)).toBeHidden();
  expect(await exported()).toEqual(before);
});

test('a full browser says so, and the work can be had as a file even when another project is open', async ({
  page,
  context,
}) => {
  await startInP6(page);
  const tools = await context.newCDPSession(page);
  // Sets the quota through the Chromium protocol, for the origin of the loaded page, so the page
  // has to be open first. 2,000 bytes are too few for the sample.
  await tools.send('Storage.overrideQuotaForOrigin', { origin: new URL(page.url()).origin, quotaSize: 2_000 });
  await press(page, '220 kV GIS substation (UAE)');
  await page.keyboard.press('Control+s');
  await expect(page.getByRole('alert')).toContainText('Save failed: This browser has no room left.');

  await fromMenu(page, 'File', /^Sample: .*RC/);
  await page.keyboard.press('Control+s');
  // One alert is about the project that was left unsaved, the other about the failed save of the
  // new one; neither may push the other away.
  await expect(page.getByRole('alert')).toHaveCount(2);
  const closed = page.getByRole('alert').filter({ hasText: 'are no longer open.' });
  const { content } = await downloadedFile(page, () =>
    closed.getByRole('button', { name: 'Save project file' }).click(),
  );
  // The RC sample is open by now, so finding GIS in the file proves that the alert kept the
  // earlier work.
  expect(JSON.parse(String(content)).schedule.projectName).toContain('GIS');
});

test('with a layout that cannot be loaded, the work can be had as a file, and goes on in another layout', async ({
  page,
}) => {
  await openBuilding(page);
  await renameActivity(page, 'Level 1 Slab', 'Typed before');
  // Breaks the script of one layout by name. The route is set before the switch, because the
  // script is asked for when the layout is first shown.
  await page.route(/\/msp-frame-/, (route) => route.abort());
  await page.getByRole('radio', { name: 'Project' }).click();
  const { content } = await downloadedFile(page, () => press(page, 'Save project file'));
  expect(String(content)).toContain('Typed before');
  // The edit was never saved, so seeing it here shows that the failed layout left the project in
  // memory.
  await page.getByRole('radio', { name: 'P6' }).click();
  await expect(activityRow(page, 'Typed before')).toBeVisible();
});
