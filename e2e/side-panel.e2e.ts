/*
 * Works the panel at the right of the window, where model elements are linked to tasks by rule or
 * by hand and where links and profiles are checked and edited. Each test begins with the same
 * sample of 58 elements and 58 links, and follows the counts in the panel and the status line as
 * links come and go. The expected numbers build on the steps before them, so a step cannot be
 * moved or dropped alone. Two tests also go through the project file, either to read what was
 * edited or to bring in broken links.
 */
import { expect, type Page, test } from '@playwright/test';
import { objCube } from '../src/interchange/models/meshes/mesh-files.fixture';
import { chooseFile, fromFileMenu, projectFile } from './files';
import { failOnPageErrors, press, row, status } from './screen';

const side = (page: Page) => page.locator('.right');
const openTab = (page: Page, name: string) => side(page).getByRole('tab', { name }).click();
/**
 * The name must match exactly, as "Link" is also found in "Unlink all" and "Select" in "Select
 * linked".
 */
const button = (page: Page, name: string) => side(page).getByRole('button', { name, exact: true });
const choice = (page: Page, name: string) => side(page).getByRole('combobox', { name, exact: true });

async function openSample(page: Page) {
  await page.goto('/');
  await fromFileMenu(page, 'Sample: Small RC building')();
  // Waits for the links to be there, because the tests start counting from them.
  await expect(status(page)).toContainText('58 links');
}

// Hooks run in the order they are declared, so page errors are already watched when the sample
// loads.
test.beforeEach(failOnPageErrors);
test.beforeEach(({ page }) => openSample(page));

test('a model is linked by a suggested rule, and the next model starts with a clean form', async ({ page }) => {
  await openTab(page, 'Rules');
  // With no links left, the 58 reported further down can come only from the rule.
  await button(page, 'Clear all links').click();
  await press(page, 'OK');
  await expect(side(page)).toContainText('0 links in project.');
  await button(page, 'Find matching properties').click();
  const best = side(page).getByRole('listitem').first();
  // The number follows "ID" without a space because the texts of neighbouring elements are read as
  // one.
  await expect(best).toContainText('Pset_Vantrel.ActivityID = Task ID58 elements → 12 tasks');
  await best.getByRole('button', { name: 'use' }).click();
  await button(page, 'Run once').click();
  await expect(status(page)).toContainText('Rules created 58 links on 58 elements.');
  await expect(side(page)).toContainText('58 links in project.');

  // Puts a task's ID inside the name of the cube, so that "contains" finds it where equality would
  // not.
  const content = objCube(10).replace('Cube', 'Block_ST-210_east');
  await chooseFile(page, { name: 'cube.obj', content }, fromFileMenu(page, /^Import 3D/));
  await press(page, 'OK');
  await expect(status(page)).toContainText('Loaded cube.obj');
  // Suggestions made for the previous model must not be offered for this one.
  await expect(button(page, 'use')).toHaveCount(0);
  await expect(choice(page, 'Element property')).toHaveValue('Name');
  await choice(page, 'Match').selectOption('contains');
  await button(page, 'Add rule').click();
  await expect(side(page)).toContainText('Name contains Task ID → Install');
  await button(page, 'Run all rules').click();
  await expect(status(page)).toContainText('Rules created 1 link on 1 element.');
});

test('elements are unlinked, found by the check and linked by hand under a profile that is remembered', async ({
  page,
}) => {
  await row(page, 'Roof Slab').click();
  await button(page, 'Select linked').click();
  await expect(side(page)).toContainText('→ ST-310 (Install');
  await button(page, 'Unlink from task').click();
  await expect(status(page)).toContainText('Unlinked selection from ST-310.');
  await expect(button(page, 'Unlink from task')).toBeDisabled();
  // Clears the selection, and the next step moves to another task, so that the buttons of the
  // check have to bring both back.
  await button(page, 'Clear selection').click();
  await row(page, 'Excavation').click();

  await openTab(page, 'Check');
  // The links covered 12 tasks and one has just lost its own: 11 of 12 is 91.7 percent, shown as
  // 92.
  await expect(side(page)).toContainText('Work tasks linked: 92%');
  await button(page, 'Select them in 3D').click();
  await button(page, 'ST-310').click();
  await choice(page, 'Profile').selectOption('Temporary');
  await button(page, 'Link').click();
  await expect(status(page)).toContainText('Linked 1 element to ST-310 (Temporary).');
  await expect(side(page).getByRole('row', { name: 'IfcType' })).toContainText('IfcSlab');

  await openSample(page);
  // The choice outlives the page load. `toHaveValue` compares the option's value, which is written
  // in lower case, while the option was selected by its label.
  await expect(choice(page, 'Profile')).toHaveValue('temporary');
  await choice(page, 'Value').selectOption('IfcColumn');
  await button(page, 'Select').click();
  await expect(status(page)).toContainText('Selected 24 elements where IfcType = IfcColumn.');
  await row(page, 'Roof Slab').click();
  await button(page, 'Link').click();
  // An element may have several links: 24 columns with one each gain a second to the roof task,
  // which makes 48.
  await expect(side(page)).toContainText('Links on selection (48)');

  await row(page, 'Excavation').click();
  await expect(button(page, 'Unlink from task')).toBeDisabled();
  await button(page, 'Unlink all').click();
  await press(page, 'OK');
  // The sample's 58 links and the 24 added make 82, and taking away the 48 on the selection leaves
  // 34.
  await expect(status(page)).toContainText('Removed all links from selection. · 58 elements · 34 links');
  await expect(button(page, 'Unlink all')).toBeDisabled();
});

test('a profile is copied and edited, and cannot be deleted while a rule names it', async ({ page }) => {
  // As on a page that another machine serves over plain http.
  await page.evaluate(() => Reflect.deleteProperty(Crypto.prototype, 'randomUUID'));
  await openTab(page, 'Profiles');
  await expect(button(page, 'Delete')).toHaveAttribute('title', 'Profile is used by links');
  await button(page, 'Duplicate').click();
  const after = side(page).getByRole('group', { name: 'After task' });
  await after.getByLabel('Model colour').uncheck();
  await after.getByRole('slider').fill('0.35');
  await expect(after).toContainText('Transparency 35%');
  await choice(page, 'Growth during task').selectOption('Top down');
  const { profiles } = JSON.parse(String((await projectFile(page)).content));
  // The first profile still has no colour here, so editing the copy did not reach into the
  // original's nested settings.
  expect(profiles[0].after.color).toBeNull();
  // The copy stands last in the list. Its id must have the form of a UUID although the browser's
  // own function for making one was removed.
  expect(profiles.at(-1)).toMatchObject({
    id: expect.stringMatching(/^[\da-f]{8}(-[\da-f]{4}){3}-[\da-f]{12}$/),
    after: { color: '#888888', transparency: 0.35 },
    growth: 'top-down',
  });

  const showCopy = async () => {
    await openTab(page, 'Profiles');
    await button(page, 'Install copy').click();
  };
  await openTab(page, 'Rules');
  await choice(page, 'Profile').selectOption('Install copy');
  // No link uses the copy, so the rule alone is what keeps it from being deleted.
  await button(page, 'Add rule').click();
  await showCopy();
  await expect(button(page, 'Delete')).toBeDisabled();
  await openTab(page, 'Rules');
  await button(page, 'remove').last().click();
  await press(page, 'OK');
  await showCopy();
  await button(page, 'Delete').click();
  await press(page, 'OK');
  // With the copy gone, the editor falls back to a profile that still exists.
  await expect(side(page).getByLabel('Name')).toHaveValue('Install');

  await openTab(page, 'Display');
  await expect(side(page)).toContainText('Neutral (during task)');
  await side(page).getByLabel('Task status vs baseline').check();
  await expect(side(page).getByRole('listitem').first()).toHaveText('not started');
});

test('a link that lacks both ends is counted twice and removed once', async ({ page }) => {
  const project = JSON.parse(String((await projectFile(page)).content));
  // This link loses its task only, while the one added next lacks both ends. That gives two
  // missing tasks and one missing element, but just two links to remove: 59 less 2 is 57.
  project.links[0].activityId = 'gone';
  project.links.push({ elementId: 'gone', activityId: 'gone', profileId: 'install' });
  await chooseFile(page, { name: 'p.json', content: JSON.stringify(project) }, fromFileMenu(page, /^Open project/));
  await openTab(page, 'Check');
  await expect(side(page)).toContainText('2 to missing tasks · 1 to an element not in the loaded model');
  await button(page, 'Remove broken links').click();
  await press(page, 'OK');
  await expect(status(page)).toHaveText('Removed 2 broken links. · 58 elements · 57 links');
});

test('on a phone all commands are in reach, and the check brings its activity into sight', async ({ page }) => {
  await page.setViewportSize({ width: 360, height: 740 });
  await expect(button(page, 'Displays')).toBeHidden();
  // A phone has no other monitors.
  const controls = page.locator('.toolbar button:not([title^="Displays"])');
  // A ratio of 1 asks for the whole button to be visible, not merely an edge of it.
  for (const control of await controls.all()) await expect(control).toBeInViewport({ ratio: 1 });
  await openTab(page, 'Rules');
  // Without links the check has tasks to list, among them the one pressed below.
  await button(page, 'Clear all links').click();
  await press(page, 'OK');
  await openTab(page, 'Check');
  // The row has to be out of sight beforehand, or the last check would prove nothing.
  await expect(row(page, 'ST-310')).not.toBeInViewport();
  await button(page, 'ST-310').click();
  await expect(row(page, 'ST-310')).toBeInViewport();
});
