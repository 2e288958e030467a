/*
 * Drives the Viewpoints panel in a browser: a view is saved, restored, overwritten, renamed and
 * deleted, and a viewpoint is exported as a picture. Results are checked on the screen and in the
 * project file, from which `stored` reads the viewpoints. The steps of the first test build on one
 * another, since they work on the one viewpoint saved near its start. The second test opens a
 * project written by hand, so that its viewpoint can lack a date.
 */
import { expect, type Page, test } from '@playwright/test';
import { at, exampleProject } from '../src/core/schedule/example-project.fixture';
import { chooseFile, downloadedFile, fromFileMenu, projectFile } from './files';
import { failOnPageErrors, press, status } from './screen';

const panel = (page: Page) => page.getByRole('region', { name: 'Viewpoints' });
const viewpoint = (page: Page, name: string) => panel(page).getByRole('listitem').filter({ hasText: name });
const date = (page: Page) => page.locator('.timeline strong');

async function answer(page: Page, text: string) {
  await page.getByRole('textbox', { name: 'Answer' }).fill(text);
  await press(page, 'OK');
}

/** The viewpoints as a project file has them. */
async function stored(page: Page) {
  const { content } = await projectFile(page);
  return JSON.parse(String(content)).presentation.viewpoints;
}

test.beforeEach(failOnPageErrors);
// Hooks run in the order of their declaration, so `failOnPageErrors` has run before the page
// loads.
test.beforeEach(({ page }) => page.goto('/'));

test('a viewpoint brings back its date, sections, colours and camera, and can be changed', async ({ page }) => {
  await fromFileMenu(page, /RC building/)();
  await press(page, 'Sections');
  await press(page, '+ Height');
  await press(page, 'Viewpoints');
  await expect(panel(page)).toContainText('No viewpoints yet.');
  await press(page, 'Save viewpoint');
  await expect(page.getByRole('textbox', { name: 'Answer' })).toHaveValue('Viewpoint 1 – 20-Apr-26');
  await answer(page, 'North / East 2');
  await expect(status(page)).toContainText('Saved viewpoint "North / East 2".');
  // Kept whole, to be compared in full after the restore and by its id and creation time after the
  // rename.
  const [kept] = await stored(page);

  // Sections, colours, camera and date are all changed here. Otherwise their return would prove
  // nothing.
  await press(page, 'Sections •');
  await press(page, 'Clear');
  await press(page, 'Viewpoints');
  await page.getByRole('tab', { name: 'Display' }).click();
  await page.getByRole('radio', { name: 'Task status vs baseline' }).check();
  await page.getByRole('combobox', { name: 'Look from a standard direction' }).selectOption('Top');
  await press(page, 'Go to start');
  await press(page, 'Play');
  await press(page, 'North / East 2');
  // The sequence plays on from there.
  await expect(date(page)).toHaveText(/(Apr|May|Jun) 2026/);
  // Once the sequence is paused, nothing moves the date on, so the second press can be held to the
  // exact day.
  await press(page, 'Pause');
  await press(page, 'North / East 2');
  await expect(date(page)).toHaveText('Mon, 20 Apr 2026');
  await expect(page.getByRole('button', { name: 'Sections •' })).toBeVisible();
  await expect(page.getByRole('radio', { name: 'Appearance profile' })).toBeChecked();

  // A double click does not fly, so the camera is there at once.
  await page.getByRole('combobox', { name: 'Look from a standard direction' }).selectOption('Left');
  await panel(page).getByRole('button', { name: 'North / East 2' }).dblclick();
  // The view has just been restored, so writing it over the viewpoint must give back `kept` in
  // full. A camera still in flight would be stored halfway and fail the comparison.
  await press(page, 'Update');
  expect(await stored(page)).toEqual([kept]);

  // This time the date differs from the stored one, so the update has something to change.
  await press(page, 'Go to start');
  await press(page, 'Update');
  await expect(viewpoint(page, 'North / East 2')).toContainText('02-Feb-26');
  await press(page, 'Rename');
  // The blank answer has to leave the panel usable, as the next step opens Rename again.
  await answer(page, ' ');
  await press(page, 'Rename');
  await answer(page, 'Site');
  // An array matches only at equal length, so this also proves that neither the update nor the
  // rename added a second viewpoint.
  expect(await stored(page)).toMatchObject([{ id: kept.id, name: 'Site', createdAt: kept.createdAt }]);
  await press(page, 'Delete');
  await expect(page.getByRole('dialog')).toContainText('Delete the viewpoint "Site"?');
  await press(page, 'OK');
  await expect(panel(page)).toContainText('No viewpoints yet.');
});

test('the picture of a viewpoint has one size, a caption and a name of its own; without a date it leaves that of the player', async ({
  page,
}) => {
  const camera = { pos: [30, 20, 30], target: [0, 0, 0], fov: 45 };
  const file = {
    format: 'vantrel-project',
    schedule: {
      ...exampleProject({ A: { start: at('2026-03-02 08:00'), finish: at('2026-03-06 16:30') } }),
      projectCode: 'A100',
    },
    presentation: { viewpoints: [{ id: 'vp1', name: 'North / East 2', time: null, camera }] },
  };
  await chooseFile(page, { name: 'a.json', content: JSON.stringify(file) }, fromFileMenu(page, 'Open project file…'));
  await press(page, 'Viewpoints');
  await expect(panel(page)).toContainText('any date');
  // Read before the export, because a viewpoint whose time is null must leave this day as it is.
  const day = await date(page).textContent();
  const picture = await downloadedFile(page, () => press(page, /Save as image/));
  // The project code comes first. In the viewpoint's name, the run " / " turns into a single
  // underscore, as does the space before the 2.
  expect(picture.name).toBe('A100-North_East_2.png');
  await expect(date(page)).toHaveText(day!);

  // The picture is decoded in the page, where canvas is at hand. Its bytes cross over as a plain
  // array of numbers, since arguments of `evaluate` are serialised.
  const { size, caption } = await page.evaluate(
    async (bytes) => {
      const image = await createImageBitmap(new Blob([new Uint8Array(bytes)]));
      const pen = new OffscreenCanvas(image.width, image.height).getContext('2d')!;
      pen.drawImage(image, 0, 0);
      // Reads a single pixel as red, green, blue and alpha; the check below looks at the red
      // alone.
      return { size: [image.width, image.height], caption: [...pen.getImageData(36, 80, 1, 1).data] };
    },
    [...(picture.content as Buffer)],
  );
  expect(size).toEqual([1920, 1080]);
  // Dark blue, which lets a little of the sky through.
  expect(caption[0]).toBeLessThan(60);
});
