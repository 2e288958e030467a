/*
 * Checks the panel that shows progress over the 3D model, first on the page and then in a recorded
 * film. On the page its accessible name gives the figures, so they can be read as text. In the
 * film there is only a picture, so the recording is played in the browser and the panel is found
 * by its white area.
 */
import { expect, type Page, test } from '@playwright/test';
import { downloadedFile } from './files';
import { failOnPageErrors, press } from './screen';

const panel = (page: Page) => page.getByRole('img', { name: /^Demo RC Building: / });

// The ratio of 1.25 makes page pixels and picture pixels differ, so a size taken from the wrong
// one shows up in the film.
test.use({ viewport: { width: 1000, height: 640 }, deviceScaleFactor: 1.25 });
test.beforeEach(failOnPageErrors);
test.beforeEach(async ({ page }) => {
  await page.goto('/');
  await press(page, 'or a small RC building');
  await press(page, 'Teardown');
});

test('the live panel follows the date, in words too, and lets clicks through to the model', async ({ page }) => {
  await press(page, 'Go to start');
  // Days are calendar days with both ends counted: 2 February is day 1 and 19 June is day 138.
  await expect(panel(page)).toHaveAccessibleName(/02 Feb 2026, day 1 of 138\. .* 0 of 58\. Under way \(1\): SW-100/);
  await press(page, 'Go to finish');
  await expect(panel(page)).toHaveAccessibleName(
    'Demo RC Building: 19 Jun 2026, day 138 of 138. Planned 100.0%, earned 100.0% by duration. Elements in place: 58 of 58. No work under way',
  );
  const { x, y } = (await panel(page).boundingBox())!;
  // Runs in the page, so the point is passed as an argument. `elementFromPoint` skips elements
  // that take no pointer events, so it finds the canvas only if the panel lets clicks through.
  const isOnModel = ([left, top]: number[]) => document.elementFromPoint(left, top)?.matches('.viewport canvas');
  expect(await page.evaluate(isOnModel, [x + 20, y + 20])).toBe(true);
  await press(page, 'Teardown');
  await expect(panel(page)).toBeHidden();
});

test('a film has the live panel in its corner, as large as in a view of 900 pixels', async ({ page }) => {
  // At this speed the 138 days pass in about 2.3 seconds, which keeps the recording short.
  await page.getByLabel('Speed').selectOption('60 days/s');
  const film = await downloadedFile(page, () => press(page, 'Record'));
  const { size, white } = await page.evaluate(whiteAtEnd, film.content.toString('base64'));
  // The panel measures 320 by 196 with a margin of 24 in a view 900 high. In a film 450 high the
  // scale is 0.5, so it would reach from 172 to 12 pixels before the right edge, and from 340 to
  // 438 downwards.
  const scale = size.height / 900;
  const expected = {
    left: size.width - (24 + 320) * scale,
    right: size.width - 24 * scale,
    top: size.height - (24 + 196) * scale,
    bottom: size.height - 24 * scale,
  };
  for (const side of ['left', 'right', 'top', 'bottom'] as const) {
    expect(Math.abs(white[side] - expected[side]), side).toBeLessThan(3);
  }
});

/** Where the last picture of a film is white. On the dark ground, only the live panel is. */
async function whiteAtEnd(film: string) {
  // Browsers let a muted video play without a click by the user.
  const video = Object.assign(document.createElement('video'), { muted: true });
  video.src = `data:video/webm;base64,${film}`;
  await video.play();
  await new Promise((ended) => video.addEventListener('ended', ended));
  const size = { width: video.videoWidth, height: video.videoHeight };
  const copy = new OffscreenCanvas(size.width, size.height).getContext('2d')!;
  copy.drawImage(video, 0, 0);
  const { data } = copy.getImageData(0, 0, size.width, size.height);
  // Start values that the first white pixel replaces. If there is none, `left` and `top` stay
  // infinite and the comparison fails.
  const white = { left: Infinity, right: 0, top: Infinity, bottom: 0 };
  for (let at = 0; at < data.length; at += 4) {
    // The darkest channel decides, so strong colours are passed over, while slightly greyed white
    // still counts.
    if (Math.min(data[at], data[at + 1], data[at + 2]) < 225) continue;
    // Four bytes make a pixel, row by row. With a width of 1000, byte 8012 is pixel 2003, at x 3
    // and y 2. The added 1 below makes right and bottom the outer edges.
    const [x, y] = [(at / 4) % size.width, Math.floor(at / 4 / size.width)];
    white.left = Math.min(white.left, x);
    white.right = Math.max(white.right, x + 1);
    white.top = Math.min(white.top, y);
    white.bottom = Math.max(white.bottom, y + 1);
  }
  return { size, white };
}
