/*
 * Exports short animations and examines what comes out: a video is played back frame by frame in
 * the page, and an archive of images is unpacked in Node. Each test starts with a new animation of
 * 2 seconds, and some then make it longer. In the film test the hook for the first picture must be
 * in place before the export starts, and the project saved afterwards gives the dates that the
 * frames are held against. The other tests cancel an export, work on beside it, or take away what
 * recording needs.
 */
import { expect, type Page, test } from '@playwright/test';
import { unzipSync } from 'fflate';
import { dayInFilesAndReports } from '../src/basics/time';
import { animationDateAt, frameTimes } from '../src/core/model/animation';
import type { Animation } from '../src/core/model/records';
import { editor, openNewAnimation, press } from './animation-screen';
import { downloadedFile, fromFileMenu, projectFile } from './files';
import { failOnPageErrors, status } from './screen';
import { picture, view } from './view-screen';

declare global {
  interface Window {
    /**
     * The RGBA bytes that keepFirstPicture stores and readFilm compares later. They live in the
     * page, so a reload between the two would lose them.
     */
    firstPicture?: Uint8ClampedArray;
  }
}

/**
 * Both ends of the animation get a frame: 2 seconds make 2 × 15 + 1 = 31 frames, and 6 seconds
 * make 91.
 */
const framesPerSecond = 15;

const dialog = (page: Page) => page.getByRole('dialog', { name: 'Export animation' });

const exporting = (page: Page) => editor(page).getByText(/^Exporting frame/);

/** Exports the shortest film there is, in the smallest size. */
async function startExport(page: Page, output: string) {
  // Returns once the export has been asked for, not when it is done. The caller waits for the
  // download, or cancels.
  await press(page, 'Export…');
  await dialog(page).getByLabel('Resolution').selectOption('1280 × 720 (HD)');
  await dialog(page).getByLabel('Frame rate').selectOption(`${framesPerSecond} frames per second`);
  await dialog(page).getByLabel('Output').selectOption(output);
  await dialog(page).getByRole('button', { name: 'Export' }).click();
}

test.beforeEach(failOnPageErrors);
test.beforeEach(openNewAnimation);
// Hooks run in the order they are declared, and this one needs the editor that the one before it
// opens.
test.beforeEach(({ page }) => editor(page).getByLabel('Length').fill('2'));

test('a film with three camera keys shows each date in its time, and the view is as it was', async ({ page }) => {
  const head = editor(page).getByRole('slider', { name: 'Play head' });
  // Two keys are set here. The third one counted below is there from the start.
  for (const key of ['End', 'Shift+ArrowLeft']) {
    await head.press(key);
    for (let turn = 0; turn < 5; turn++) await view(page).press('a');
    await press(page, 'Key camera');
  }
  await expect(editor(page).getByRole('button', { name: /^Camera key at/ })).toHaveCount(3);
  await head.press('Home');
  const before = await picture(page);
  // The export has to find the changed requestFrame on its first frame, so this comes before it.
  await keepFirstPicture(page);
  const film = await downloadedFile(page, () => startExport(page, 'Video (WebM)'));
  await expect(status(page)).toContainText('Exported "Animation 1" (31 frames).');
  expect(film.name).toBe('DEMO-RC-Animation_1.webm');
  // The view may be drawn again a little after the message appears, hence the poll.
  await expect.poll(async () => (await picture(page)) === before).toBe(true);

  const saved = JSON.parse((await projectFile(page)).content.toString());
  const [animation]: Animation[] = saved.presentation.animations;
  // These dates come from the program's own functions, so the fixed first date, last date and
  // count below keep a fault in them from passing unseen. The 31 frames share 27 dates, so some
  // neighbours show the same one.
  const dates = frameTimes(2, framesPerSecond).map((t) => dayInFilesAndReports(animationDateAt(animation.time, t)!));
  expect([dates[0], dates.at(-1), new Set(dates).size]).toEqual(['02-Feb-26', '19-Jun-26', 27]);
  const shown = await readFilm(page, film.content as Buffer, dates);
  // The last frame is shown for its full fifteenth of a second too, so the film lasts 31 / 15,
  // about 2.07 seconds, and not 2.
  expect(shown.duration).toBeCloseTo(31 / framesPerSecond, 2);
  expect(shown.frames).toEqual(dates.map((date, frame) => [expect.closeTo(frame / framesPerSecond, 2), date]));
  // Players show the first picture before they begin. One that is smeared is off by 10.
  expect(shown.firstIsOff).toBeLessThan(6.5);
  // The building grows, and the camera moves.
  expect(shown.changes.filter((change) => change > 0.2).length).toBeGreaterThan(25);
});

/** Has the page remember what is drawn for the first picture of a film. */
function keepFirstPicture(page: Page) {
  return page.evaluate(() => {
    const track = CanvasCaptureMediaStreamTrack.prototype;
    const { requestFrame } = track;
    // A plain function, for "this" must be the track: it leads to the canvas, and the browser's
    // own method has to be called on it.
    track.requestFrame = function () {
      const { width, height } = this.canvas;
      // Read before the frame is requested, and kept only the first time. The canvas must be a 2D
      // one, as getContext gives null for any other kind.
      window.firstPicture ??= this.canvas.getContext('2d')!.getImageData(0, 0, width, height).data;
      requestFrame.call(this);
    };
  });
}

/** Reads a video frame by frame: when each one begins, which date it shows, and how much it differs from the last. */
function readFilm(page: Page, film: Buffer, dates: string[]) {
  // The function runs in the browser and sees nothing of this module. What it needs is passed in
  // as plain data, the film as base64.
  return page.evaluate(
    async ([base64, dates, framesPerSecond]) => {
      const video = document.createElement('video');
      const until = (event: string) => new Promise((resolve) => video.addEventListener(event, resolve, { once: true }));
      video.src = URL.createObjectURL(await (await fetch(`data:video/webm;base64,${base64}`)).blob());
      await until('loadeddata');
      document.body.append(video);
      const canvas = Object.assign(document.createElement('canvas'), { width: 1280, height: 720 });
      const pen = canvas.getContext('2d', { willReadFrequently: true })!;
      // Keeps one byte of four, the green one, as a measure of how light each pixel is.
      const greys = (x: number, y: number, width: number, height: number) =>
        pen.getImageData(x, y, width, height).data.filter((_, place) => place % 4 === 1);
      // The mean difference per pixel, from 0 to 255. Both pictures must have the same size.
      const difference = (one: Uint8ClampedArray, other: Uint8ClampedArray) =>
        one.reduce((sum, grey, place) => sum + Math.abs(grey - other[place]), 0) / one.length;

      const caption = [20, 20, 190, 35] as const;
      // Draws each date the way the film's caption looks, to have a pattern to compare with. The
      // text starts at about (30.7, 38), inside the box that reaches from (20, 20) to (210, 55).
      const captions = dates.map((date) => {
        pen.fillStyle = '#0b2545';
        pen.fillRect(...caption);
        pen.fillStyle = '#ffffff';
        pen.font = '700 20px Inter, Arial, sans-serif';
        pen.textBaseline = 'middle';
        pen.fillText(date, (28 + 18) / 1.5, (28 + 29) / 1.5);
        return { date, greys: greys(...caption) };
      });
      let firstIsOff = 0;
      const frames: [begins: number, date: string][] = [];
      const buildings: Uint8ClampedArray[] = [];
      for (let frame = 0; frame < dates.length; frame++) {
        // Asked for before the seek, so that the frame which the seek brings cannot be missed. Its
        // mediaTime is when that frame begins, not the time that was sought.
        const begins = new Promise<number>((resolve) => {
          video.requestVideoFrameCallback((_, { mediaTime }) => resolve(mediaTime));
        });
        // Aims at the middle of a frame, 0.033 s for the first and 2.033 s for the last, as
        // rounding at a border could give the neighbour.
        video.currentTime = (frame + 0.5) / framesPerSecond;
        const time = await begins;
        pen.drawImage(video, 0, 0);
        // The mean of the squared differences over all bytes. It needs the full picture, so it
        // comes before the small one is drawn over it.
        if (frame === 0) {
          const { data } = pen.getImageData(0, 0, 1280, 720);
          firstIsOff =
            data.reduce((sum, light, place) => sum + (light - window.firstPicture![place]) ** 2, 0) / data.length;
        }
        // Also read before the small picture covers this corner. The nearest pattern wins; where
        // frames share a date, the first of equal patterns has the right date anyway.
        const seen = greys(...caption);
        const differences = captions.map((one) => difference(one.greys, seen));
        frames.push([time, captions[differences.indexOf(Math.min(...differences))].date]);
        // Made small, for every pixel is compared.
        pen.drawImage(video, 320, 0, 960, 720, 0, 0, 96, 72);
        // The strip of 320 pixels cut off at the left holds the caption, so a new date alone does
        // not count as a change in the building.
        buildings.push(greys(0, 0, 96, 72));
      }
      video.remove();
      // Compares each picture with the one before it, so 31 frames give 30 changes.
      const changes = buildings.slice(1).map((building, place) => difference(buildings[place], building));
      return { duration: video.duration, firstIsOff, frames, changes };
    },
    [film.toString('base64'), dates, framesPerSecond] as const,
  );
}

test('a series of images is a ZIP archive of numbered frames, stored as they are', async ({ page }) => {
  const archive = await downloadedFile(page, () => startExport(page, 'Series of images (PNG, in a zip file)'));
  expect(archive.name).toBe('DEMO-RC-Animation_1-frames.zip');
  const packed: number[] = [];
  // The filter serves to note how each entry is packed. push returns the new length, which is
  // above 0, so every entry is unpacked as well. Method 0 means stored without compression.
  const files = unzipSync(archive.content as Buffer, { filter: ({ compression }) => packed.push(compression) > 0 });
  expect(new Set(packed)).toEqual(new Set([0]));
  const names = Array.from({ length: 31 }, (_, frame) => `frame_${String(frame).padStart(5, '0')}.png`);
  expect(Object.keys(files)).toEqual([...names, 'README.txt']);
  expect(Buffer.from(files['README.txt']).toString()).toBe(
    'Animation 1: 31 frames at 15 frames per second, 1280 x 720.\n',
  );
  // A PNG has its name in bytes 1 to 3, and its width and height as big-endian numbers at 16 and
  // 20. A set with one member then proves that all frames agree.
  const sizes = names.map((name) => {
    const image = Buffer.from(files[name]);
    return [image.toString('latin1', 1, 4), image.readUInt32BE(16), image.readUInt32BE(20)].join(' ');
  });
  expect(new Set(sizes)).toEqual(new Set(['PNG 1280 720']));
});

test('an export that is cancelled leaves no file, and gives the view back', async ({ page }) => {
  page.on('download', () => {
    throw new Error('A file was saved.');
  });
  // Ten minutes make 9001 frames, far too many to be done before Cancel is pressed.
  await editor(page).getByLabel('Length').fill('600');
  await editor(page).getByRole('slider', { name: 'Play head' }).press('Home');
  const before = await picture(page);
  await startExport(page, 'Video (WebM)');
  await expect(editor(page).getByRole('button', { name: 'Export…' })).toBeDisabled();
  await press(page, 'Cancel');
  await expect(status(page)).toContainText('Export cancelled.');
  await expect(exporting(page)).toBeHidden();
  await expect.poll(async () => (await picture(page)) === before).toBe(true);
  // The button that was pressed is gone.
  await expect(editor(page)).toBeFocused();
});

test('an export goes on to its end, whatever else the planner begins', async ({ page }) => {
  const player = page.locator('.timeline');
  const busy = 'The 3D view is busy with an export. Wait for its end, or cancel it first.';
  await editor(page).getByLabel('Length').fill('6');
  // Not awaited until the end of the test, so that the steps between happen while the export runs.
  const film = downloadedFile(page, () => startExport(page, 'Video (WebM)'));
  await expect(exporting(page)).toBeVisible();
  await page.locator('.left').getByText('Excavation').first().click();
  await page.keyboard.press('Space');
  await expect(status(page)).toContainText(busy);
  await expect(player.getByRole('button', { name: 'Play', exact: true })).toBeVisible();
  // Rescheduling replaces the message, so the same words after the next press must come from that
  // press.
  await page.keyboard.press('F9');
  await expect(status(page)).not.toContainText(busy);
  await press(page, 'Close the animation editor');
  await expect(status(page)).toContainText(busy);

  await page.keyboard.press('Control+Alt+1');
  await expect(view(page)).toBeHidden();
  await expect(page.locator('.p6-status')).toContainText('The export goes on.');
  await page.keyboard.press('Control+Alt+3');
  // Another project is opened in the middle of the export. The file name and the message at the
  // end still belong to the first one.
  await fromFileMenu(page, /220 kV GIS substation/)();
  await page.getByRole('dialog').getByRole('button', { name: 'OK' }).click();
  await expect(exporting(page)).toBeVisible();
  expect((await film).name).toBe('DEMO-RC-Animation_1.webm');
  await expect(status(page)).toContainText('Exported "Animation 1" (91 frames).');
});

test('where a browser cannot record, films are offered as images alone, and "Record" says why', async ({ page }) => {
  // Only the export of films needs requestFrame: "Record" stays enabled without it, and is refused
  // below for want of a video type.
  await page.evaluate(() => Reflect.deleteProperty(CanvasCaptureMediaStreamTrack.prototype, 'requestFrame'));
  await press(page, 'Export…');
  await expect(dialog(page).getByLabel('Output').locator('option')).toHaveText([/^Series of images/]);
  await expect(dialog(page)).toContainText('This browser cannot record a video frame by frame');
  await page.keyboard.press('Escape');

  const record = page.locator('.toolbar').getByRole('button', { name: 'Record' });
  await expect(record).toBeEnabled();
  await page.evaluate(() => {
    MediaRecorder.isTypeSupported = () => false;
  });
  // Forced, so that Playwright does not wait for the button to count as enabled.
  await record.click({ force: true });
  await expect(status(page)).toContainText('This browser cannot record WebM videos.');
});
