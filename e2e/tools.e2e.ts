/*
 * Works on a model of a single wall and a schedule of two tasks, to check linking, splitting,
 * drawing paths and editing groups. The hook opens the project, imports the wall, selects it and
 * clicks the row West, so a test that begins with "Link" ties the wall to West. Later steps build
 * on the selection and the row that earlier ones leave behind. Results are read from the status
 * line, the side panel, the colours in the view and the saved project file.
 */
import { expect, type Page, test } from '@playwright/test';
import { at, exampleProject } from '../src/core/schedule/example-project.fixture';
import { ifcFile } from '../src/interchange/models/ifc/ifc-file.fixture';
import { objCube } from '../src/interchange/models/meshes/mesh-files.fixture';
import { chooseFile, fromFileMenu, projectFile } from './files';
import { button, failOnPageErrors, row, status } from './screen';
import { expectColours, view } from './view-screen';

/**
 * Spans the days from 08:00 on the first to 17:00 on the last.
 */
const week = (first: string, last: string) => ({ start: at(`${first} 08:00`), finish: at(`${last} 17:00`) });
/**
 * The two weeks do not overlap: West is finished on Friday 6 March, before East begins on Monday 9
 * March. On an early day, a part linked to East is therefore still missing from the view.
 */
const schedule = exampleProject({
  West: week('2026-03-02', '2026-03-06'),
  East: week('2026-03-09', '2026-03-13'),
});

/** A long blue wall, which runs from left to right as the camera first sees it. */
const model = () => ifcFile({ boxes: [{ name: 'Wall', center: [0, 3, 0], size: [30, 6, 4], color: '#2050e0' }] });

const side = (page: Page) => page.locator('.right');
const openTab = (page: Page, name: string) => side(page).getByRole('tab', { name }).click();
const switchTo = (page: Page, layout: string) => page.locator('.mode-switch').getByText(layout).click();

/**
 * Leaves the Selection tab open, so a test that goes on with the tools has to open their tab
 * again.
 */
async function selectWhere(page: Page, property: string, value: string) {
  await openTab(page, 'Selection');
  await page.getByLabel('Property').selectOption(property);
  await page.getByLabel('Value').selectOption(value);
  await button(page, 'Select').click();
}

test.beforeEach(failOnPageErrors);
test.beforeEach(async ({ page }) => {
  await page.goto('/');
  const project = JSON.stringify({ format: 'vantrel-project', schedule });
  await chooseFile(page, { name: 'wall.vantrel.json', content: project }, fromFileMenu(page, 'Open project file…'));
  const content = Buffer.from(await model());
  await chooseFile(page, { name: 'wall.ifc', content }, () => button(page, 'Import model').click());
  // The import goes on after the file is chosen. Until it has ended there is no wall to select.
  await expect(status(page)).toContainText('Loaded wall.ifc: 1 element');
  await selectWhere(page, 'Name', 'Wall');
  await row(page, 'West').click();
});

test('a linked wall is split, a part of it is built later, and it becomes whole again', async ({ page }) => {
  await button(page, 'Link').click();
  await openTab(page, 'Tools');
  const count = page.getByLabel('Number of parts');
  // Empties the field and types a key, as a person would. If the empty field were filled with a 1
  // at once, the typed 5 could become 15.
  await count.fill('');
  await count.pressSequentially('5');
  await expect(count).toHaveValue('5');
  await count.fill('2');
  await button(page, 'Split selection').click();
  await expect(status(page)).toContainText('Split 1 element into 2 parts each.');
  // Each part takes over the link of the whole: 1 element with 1 link, split in 2, gives 2
  // elements with 2 links.
  await expect(status(page)).toContainText('2 elements · 2 links');

  await selectWhere(page, 'Segment', 'Pour 2');
  // Pour 2 has inherited the link to West. It is taken away before East is linked, or the part
  // would belong to both tasks.
  await button(page, 'Unlink from task').click();
  await row(page, 'East').click();
  await button(page, 'Link').click();
  await expect(status(page)).toContainText('Linked 1 element to East');
  await button(page, 'Clear selection').click();
  await button(page, 'Go to start').click();
  await button(page, 'Forward 1 day').click();
  // One day after the start West is under way, and the part for East is not there yet. Once both
  // are finished, the wall shows the blue of the model in all three places.
  await expectColours(page, 'green', 'green', 'none');
  await button(page, 'Play').click();
  await expect(page.locator('.timeline')).toContainText('Fri, 13 Mar 2026');
  await expectColours(page, 'blue', 'blue', 'blue');

  // One part is enough to name the split. The whole wall keeps the links of both parts, one to
  // West and one to East, hence 1 element and 2 links.
  await selectWhere(page, 'Segment', 'Pour 1');
  await openTab(page, 'Tools');
  await button(page, 'Unsplit').click();
  await button(page, 'OK').click();
  await expect(status(page)).toContainText('1 element · 2 links');
  await expect(button(page, 'Unsplit')).toBeDisabled();
});

test('neither a wrong model file nor a wrong button takes links and splits without a question', async ({ page }) => {
  await button(page, 'Link').click();
  await openTab(page, 'Tools');
  await button(page, 'Split selection').click();
  // No number is entered here, so the number of parts that the field offers applies: three, each
  // with the link of the wall.
  await expect(status(page)).toContainText('3 elements · 3 links');
  const saved = await projectFile(page);
  // After the reload the project comes from the saved file, and the model has to be chosen again,
  // while its links and split are already there.
  await page.reload();
  await chooseFile(page, saved, fromFileMenu(page, 'Open project file…'));

  const choose = (name: string, content: string | Buffer, way: string) =>
    chooseFile(page, { name, content }, () => button(page, way).click());
  // Offers another model under the button given, and declines. The question counts the split once,
  // although it made three parts.
  const refuseWrongModel = async (way: string) => {
    await choose('crane.obj', objCube(10), way);
    await expect(page.getByRole('dialog')).toContainText('3 links and 1 split that belong to wall.ifc');
    await button(page, 'Cancel').click();
    await expect(status(page)).toContainText('Model not loaded.');
  };
  await refuseWrongModel('Choose the file…');
  await choose('wall.ifc', Buffer.from(await model()), 'Choose the file…');
  await expect(status(page)).toContainText('3 existing links kept.');
  await refuseWrongModel('Import model');
  await button(page, 'Go to finish').click();
  // The wall still stands in its own colour, so the model that was refused the second time has not
  // replaced it.
  await expectColours(page, 'blue', 'blue', 'blue');

  await openTab(page, 'Rules');
  await button(page, 'Clear all links').click();
  await button(page, 'Cancel').click();
  await expect(side(page)).toContainText('3 links in project.');
});

test('a path is drawn in the view, outlasts a look at another layout, and is saved', async ({ page }) => {
  await openTab(page, 'Tools');
  await page.getByLabel('Path name').fill('Delivery');
  await button(page, 'Draw path in 3D').click();
  const { width, height } = (await view(page).boundingBox())!;
  // Positions are shares of the view, so they hold for any window size. Nine tenths of the height
  // is near the lower edge.
  const clickAt = (x: number) => view(page).click({ position: { x: width * x, y: height * 0.9 } });
  await clickAt(0.2);
  await clickAt(0.3);
  await button(page, 'Undo point').click();
  // Two points less one leaves a single point, which is not enough for a path.
  await expect(button(page, 'Finish')).toBeDisabled();
  await switchTo(page, 'P6');
  // Escape in the other layout must not end the drawing. Back in 4D, a single click more allows
  // "Finish", and the path has 2 points, so the one at 0.2 has survived.
  await page.keyboard.press('Escape');
  await expect(page.getByText('Drawing a path')).toBeHidden();
  await switchTo(page, '4D');
  await clickAt(0.8);
  await button(page, 'Finish').click();
  await expect(status(page)).toContainText('Path saved. Play the timeline to see it move.');
  await expect(side(page)).toContainText('Delivery · West · 1 element, 2 points');

  const { paths } = JSON.parse(String((await projectFile(page)).content));
  // The empty object stands for the second point, of which only the presence matters. The middle
  // coordinate of the first is 0.
  expect(paths).toMatchObject([
    { name: 'Delivery', orient: false, points: [[expect.any(Number), 0, expect.any(Number)], {}] },
  ]);
});

test('after a group is deleted, the keyboard goes on in the list, while Space after a click only plays', async ({
  page,
}) => {
  await openTab(page, 'Tools');
  for (const name of ['Crane', 'Gate', 'Mast']) {
    await page.getByLabel('Group name').fill(name);
    await page.keyboard.press('Enter');
  }
  // Deleting by keyboard moves the focus to a button that remains, so the list can be worked on
  // without the mouse.
  await button(page, 'delete').first().press('Enter');
  await button(page, 'OK').press('Enter');
  await expect(button(page, 'delete').first()).toBeFocused();
  await button(page, 'delete').first().click();
  await button(page, 'OK').click();
  // After a deletion by mouse, Space has to start the player and not press a button in the list.
  // Three groups less two leave one.
  await page.keyboard.press('Space');
  await expect(button(page, 'Pause')).toBeVisible();
  await expect(side(page)).toContainText('Groups (1)');
});
