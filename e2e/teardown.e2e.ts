/*
 * Checks the Teardown panel of the 4D view in two ways: by comparing still pictures of the model,
 * and by running tours on a clock that the test controls. The hooks load the sample building and
 * leave the panel open, so the first press of "Teardown" in a test closes it. The tour tests read
 * the state from the accessible name of the live panel and from which of the buttons "Start tour",
 * "Play" and "Pause" are there.
 */
import { expect, type Page, test } from '@playwright/test';
import { downloadedFile } from './files';
import { button, failOnPageErrors, status } from './screen';
import { stillPicture } from './view-screen';

const press = (page: Page, name: string) => button(page, name).click();
const workUnderWay = (page: Page) => page.getByRole('checkbox', { name: 'Work under way' });

/** The live panel by its first words, which say who leads the camera. */
const liveWords = (page: Page, words: RegExp) => page.getByRole('img', { name: words });

// Hooks run in the order of their registration, so errors while the page loads in the next one are
// noticed too.
test.beforeEach(failOnPageErrors);
test.beforeEach(async ({ page }) => {
  // Has to come before the page loads, so that the application starts its timers on the controlled
  // clock.
  await page.clock.install();
  await page.goto('/');
  await press(page, 'or a small RC building');
  await press(page, 'Teardown');
});

test('the model is pulled apart, cut and ghosted while the panel is open, which keeps its settings', async ({
  page,
}) => {
  await press(page, 'Teardown');
  const closed = await stillPicture(page);
  await press(page, 'Teardown');
  const whole = await stillPicture(page);
  await press(page, 'Plan');
  const cut = await stillPicture(page);
  await press(page, 'Keep the other side');
  const otherSide = await stillPicture(page);
  await workUnderWay(page).check();
  const inFocus = await stillPicture(page);
  // A set drops equal pictures, so a size of 4 means that each setting changed the view; if one
  // had no effect, the size would be 3.
  expect(new Set([whole, cut, otherSide, inFocus]).size).toBe(4);

  await press(page, 'Teardown');
  expect((await stillPicture(page)) === closed).toBe(true);
  await press(page, 'Teardown');
  expect((await stillPicture(page)) === inFocus).toBe(true);
  // "Plan" is a toggle: the second press takes the cut away. The picture is then the first one
  // again, although "Keep the other side" was not pressed back.
  await workUnderWay(page).uncheck();
  await press(page, 'Plan');
  expect((await stillPicture(page)) === whole).toBe(true);

  await page.getByRole('slider', { name: 'Explode' }).fill('0.5');
  const byStorey = await stillPicture(page);
  await page.getByRole('combobox', { name: 'Explode by' }).selectOption('From centre');
  expect(new Set([whole, byStorey, await stillPicture(page)]).size).toBe(3);
});

test('a tour gives way to the planner for 25 s, and ends with the player', async ({ page }) => {
  await page.getByLabel('Speed').selectOption('1 day/s');
  await press(page, 'Go to finish');
  // Page time runs on by itself until here. The target lies an hour ahead because the clock can be
  // paused at a later time, not an earlier one.
  await page.clock.pauseAt(Date.now() + 3_600_000);
  await press(page, 'Start tour');
  await page.clock.runFor(1100);
  await expect(liveWords(page, /^Tour: 0\d Feb 2026/)).toBeVisible();

  await page.keyboard.press('Shift');
  await page.clock.runFor(1100);
  await expect(liveWords(page, /^Tour paused · you have control/)).toBeVisible();
  // The key was pressed 1.1 s ago, so this makes 21.1 s, less than the 25 s of the pause. The
  // click starts the wait anew: after another 21.1 s the tour is still paused, 42.2 s after the
  // key. The last 6.1 s bring it to 27.2 s after the click, and the tour goes on.
  await page.clock.fastForward(20_000);
  await page.locator('.viewport canvas').click();
  await page.clock.fastForward(20_000);
  await page.clock.runFor(1100);
  await expect(liveWords(page, /^Tour paused .* Mar 2026/)).toBeVisible();
  await page.clock.fastForward(5000);
  await page.clock.runFor(1100);
  await expect(liveWords(page, /^Tour: /)).toBeVisible();
  await page.clock.fastForward(200_000);
  await expect(button(page, 'Start tour')).toBeVisible();
  await expect(button(page, 'Play')).toBeVisible();

  await press(page, 'Start tour');
  await expect(button(page, 'Pause')).toBeVisible();
  // Space on the focused slider pauses the player, and the tour ends with it.
  await page.getByRole('slider', { name: 'Explode' }).press('Space');
  await expect(button(page, 'Start tour')).toBeVisible();
  await expect(button(page, 'Play')).toBeVisible();
});

test('a tour is recorded to its end, or to a change of the layout, which closes the panel', async ({ page }) => {
  await page.getByLabel('Speed').selectOption('60 days/s');
  const film = await downloadedFile(page, () => press(page, 'Record tour'));
  expect(film.name).toMatch(/-4d\.webm$/);
  await expect(status(page)).toContainText('Video saved.');
  await expect(workUnderWay(page)).toBeChecked();
  await expect(button(page, 'Start tour')).toBeVisible();

  await page.getByLabel('Speed').selectOption('1 day/s');
  await press(page, 'Record tour');
  // A browser can take seconds for the first picture.
  await expect(liveWords(page, /^Tour: 0[6-9] Feb 2026/)).toBeVisible();
  // The change of layout is itself the action whose download is awaited, so a recording that is
  // cut short still has to deliver its file.
  await downloadedFile(page, () => page.getByRole('radio', { name: 'P6' }).click());
  await expect(button(page, 'Teardown')).toBeHidden();
  await page.getByRole('radio', { name: '4D' }).click();
  await expect(button(page, 'Teardown')).toHaveAttribute('aria-pressed', 'false');
  await press(page, 'Teardown');
  // The recorded tour had ticked this box. Closing the panel keeps its settings, as the first test
  // shows, but leaving the layout resets them.
  await expect(workUnderWay(page)).not.toBeChecked();
});
