/*
 * Edits and previews an animation through its editor, with real mouse and keyboard input. Keys are
 * placed by turning seconds into pixels on a track, and the outcome is read both from the editor
 * and from the saved project file. The second test checks that a preview yields to the player, to
 * other screens and to its own end.
 */
import { expect, type Page, test } from '@playwright/test';
import type { Animation } from '../src/core/model/records';
import { editor, openNewAnimation } from './animation-screen';
import { projectFile } from './files';
import { failOnPageErrors, status } from './screen';
import { view } from './view-screen';

const cameraKeys = (page: Page) => editor(page).getByRole('button', { name: /^Camera key at/ });
const clock = (page: Page) => editor(page).locator('.anim-clock');
const field = (page: Page) => editor(page).getByLabel('Length');

/** A place on a track, given in seconds of a film of 30 s. */
async function placeAt(page: Page, track: number, seconds: number): Promise<[x: number, y: number]> {
  // On a track 600 pixels wide that starts at 100, 10 s gives 100 + 600 × 10 / 30 = 300. Negative
  // seconds land left of the track, which the drag test uses.
  const { x, y, width, height } = (await editor(page).locator('.anim-track').nth(track).boundingBox())!;
  return [x + (width * seconds) / 30, y + height / 2];
}

async function clickTrack(page: Page, track: number, seconds: number) {
  await page.mouse.click(...(await placeAt(page, track, seconds)));
}

/** The animation as it is saved. */
async function savedAnimation(page: Page): Promise<Animation> {
  const { content } = await projectFile(page);
  return JSON.parse(content.toString()).presentation.animations[0];
}

test.beforeEach(failOnPageErrors);
// Hooks run in the order of their registration, so page errors are already watched when the
// application opens.
test.beforeEach(openNewAnimation);

test('camera keys are added, dragged past each other and removed; the length moves them all', async ({ page }) => {
  await expect(status(page)).toContainText('New animation: the whole schedule in 30 s.');
  await expect(clock(page)).toHaveText('0.0 s · 02-Feb-26');
  // The view is moved before each click because a new key takes the camera of the moment. Without
  // that the keys could not be told apart below.
  for (const [place, seconds] of [10, 20].entries()) {
    await view(page).press(place ? 'd' : 'a');
    await clickTrack(page, 0, seconds);
  }
  const before = await savedAnimation(page);
  // Two added keys and the one that the new animation starts with make three different cameras.
  expect(new Set(before.camera.map(({ camera }) => JSON.stringify(camera))).size).toBe(3);

  // Over the first key, past the left end, and back.
  await page.mouse.move(...(await placeAt(page, 0, 10)));
  await page.mouse.down();
  for (const seconds of [5, 0, -3, 4]) await page.mouse.move(...(await placeAt(page, 0, seconds)), { steps: 3 });
  await page.mouse.up();
  await expect(editor(page)).toContainText('Camera key at 4.0 s');
  const { camera: dragged } = await savedAnimation(page);
  // The cameras keep their order although the dragged key was pulled onto the first key and beyond
  // the start.
  expect(dragged.map(({ camera }) => camera)).toEqual(before.camera.map(({ camera }) => camera));

  await field(page).click();
  await field(page).press('ControlOrMeta+a');
  await page.keyboard.type('1');
  // A key at 4 s of 30 shows 0.3 s for a length of 2 s, as 4 × 2 / 30 = 0.27; a length of 1 s
  // would give 0.1.
  await expect(editor(page)).toContainText('Camera key at 0.3 s');
  // The field now reads 120, and the key stands at 4 × 120 / 30 = 16 s. The short length in
  // between has cost no precision.
  await page.keyboard.type('20');
  await expect(editor(page)).toContainText('Camera key at 16.0 s');
  await page.keyboard.press('Backspace');
  await page.keyboard.type('0');
  const longer = await savedAnimation(page);
  expect(longer.duration).toBe(120);
  expect(longer.time.map(({ t }) => t)).toEqual([0, 8, 112, 120]);
  // The times are compared to nine digits because scaling them leaves floating-point remainders.
  expect(longer.camera.map(({ t }) => t)).toEqual(dragged.map(({ t }) => expect.closeTo(4 * t, 9)));

  await editor(page).getByLabel('Camera movement to the next key').selectOption('Jump');
  // The helper still reckons with 30 s, so 4 s means 4/30 of the width. In the film of 120 s that
  // is 16 s, just where the key is.
  await clickTrack(page, 0, 4);
  await page.keyboard.press('Backspace');
  await expect(cameraKeys(page)).toHaveCount(2);
  await cameraKeys(page).last().press('Delete');
  await expect(cameraKeys(page)).toHaveCount(1);
});

test('a preview shows the dates of its keys, and gives way to whatever else moves or covers the view', async ({
  page,
}) => {
  const player = page.locator('.timeline');
  const previewButton = editor(page).getByTitle('Preview');
  await editor(page).getByRole('slider', { name: 'Play head' }).press('End');
  await expect(clock(page)).toHaveText('30.0 s · 19-Jun-26');
  await expect(player).toContainText('Fri, 19 Jun 2026');
  // From the end it begins anew.
  await previewButton.click();
  // The clock stood at 30.0 s, so a time below 10 s in February or March proves a new start.
  await expect(clock(page)).toHaveText(/^[1-9]\.\d s · \d\d-(Feb|Mar)-26/);
  // Starting the player itself ends the preview, whose button then offers Preview again.
  await player.getByRole('button', { name: 'Play', exact: true }).click();
  await expect(previewButton).toHaveText('Preview');

  for (const [cover, key] of [
    ['.reports', 'Control+Alt+4'],
    ['.mode-p6', 'Control+Alt+1'],
  ]) {
    await previewButton.click();
    // The player still offers Play, so it is the preview and not the player that is running when
    // the view gets covered.
    await expect(player.getByRole('button', { name: 'Play', exact: true })).toBeVisible();
    await expect(previewButton).toHaveText('Pause');
    await page.keyboard.press(key);
    await expect(page.locator(cover)).toBeVisible();
    await page.keyboard.press('Control+Alt+3');
    // The second argument names the covering screen in the failure message, as the loop checks two
    // of them.
    await expect(previewButton, cover).toHaveText('Preview');
  }

  await clickTrack(page, 0, 29);
  // A film of 2 s soon runs out by itself, and has to stop on its last date instead of starting
  // over.
  await field(page).fill('2');
  await previewButton.click();
  await expect(clock(page)).toHaveText('2.0 s · 19-Jun-26');
  await expect(previewButton).toHaveText('Preview');
  await expect(player).toContainText('Fri, 19 Jun 2026');
});
