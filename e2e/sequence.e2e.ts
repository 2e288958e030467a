/*
 * Plays a small construction sequence from end to end and judges the 3D view by the colours seen
 * at its left, middle and right. A schedule and an IFC model are built from the same three piers,
 * loaded by openPiers and joined by linkByRule or by hand. The tests then move the date, the
 * camera or the layout and compare the three colours. As the piers follow each other week by week,
 * a date can be read from the colours: green is under construction, blue is standing, red is being
 * removed.
 */
import { expect, type Page, test } from '@playwright/test';
import { ifcFile } from '../src/interchange/models/ifc/ifc-file.fixture';
import { exampleTables, xerText } from '../src/interchange/xer/example-file.fixture';
import { chooseFile, downloadedFile, fromFileMenu, fromMenu, projectFile } from './files';
import { button, failOnPageErrors, press, row, status } from './screen';
import { coloursSeen, expectColours, view } from './view-screen';

/** Three piers, built in the weeks from the 2nd, the 9th and the 16th of March. */
const piers = [
  { code: 'P10', days: ['02', '06'] },
  { code: 'P20', days: ['09', '13'] },
  { code: 'P30', days: ['16', '20'] },
];

/**
 * Each pier takes Monday to Friday, 5 days of 8 hours, which gives the 40. P20, for example, is
 * task 2, from 9 March 08:00 to 13 March 17:00. The data date is the start of P10, so the timeline
 * begins on 2 March.
 */
const schedule = xerText({
  PROJECT: [{ proj_id: '1', proj_short_name: 'PIERS', clndr_id: '10', last_recalc_date: '2026-03-02 08:00' }],
  CALENDAR: exampleTables.CALENDAR.slice(0, 1),
  TASK: piers.map(({ code, days: [first, last] }, place) => ({
    task_id: String(place + 1),
    proj_id: '1',
    task_code: code,
    task_name: `Build pier ${code}`,
    target_start_date: `2026-03-${first} 08:00`,
    target_end_date: `2026-03-${last} 17:00`,
    target_drtn_hr_cnt: '40',
    remain_drtn_hr_cnt: '40',
  })),
});

/** The piers are blue, and stand from left to right as the camera first sees them. */
const model = async () => ({
  name: 'piers.ifc',
  content: Buffer.from(
    await ifcFile({
      boxes: piers.map(({ code }, place) => ({
        name: `Pier ${place + 1}`,
        center: [11.5 * place, 3, -10 * place],
        size: [4, 6, 4],
        color: '#2050e0',
        properties: { 'Works.Task': code },
      })),
    }),
  ),
});

const switchTo = (page: Page, layout: string) => page.locator('.mode-switch').getByText(layout).click();

/** The colours of a film's first picture and of its last. */
async function coloursAtEnds(page: Page, film: Buffer | string): Promise<string[][]> {
  const player = page.locator('video');
  // The film is handed over as base64 inside a data URL, so the page can play it without a file or
  // a server.
  await page.evaluate(async (base64) => {
    const video = document.body.appendChild(document.createElement('video'));
    video.src = `data:video/webm;base64,${base64}`;
    // Waits for a picture to be presented, not just for data to arrive; before that there are no
    // colours to read.
    await new Promise((loaded) => video.requestVideoFrameCallback(loaded));
    // Browsers let a muted video play without a click of the user. Width and height take the
    // film's own size.
    Object.assign(video, { muted: true, hidden: true, width: video.videoWidth, height: video.videoHeight });
  }, film.toString('base64'));
  const first = await coloursSeen(player);
  await player.evaluate(async (video: HTMLVideoElement) => {
    const ended = new Promise((resolve) => video.addEventListener('ended', resolve));
    // A slow machine plays a short film to its end before it says that it has begun, which counts as broken off.
    await Promise.race([video.play().then(() => ended), ended]);
  });
  // A video that has ended stays on its last picture, so the same reading now gives the end of the
  // sequence.
  return [first, await coloursSeen(player)];
}

/**
 * Loads the page anew, so a test can call it again after adding an init script.
 */
async function openPiers(page: Page) {
  await page.goto('/');
  await chooseFile(page, { name: 'piers.xer', content: schedule }, fromFileMenu(page, /^Import schedule/));
  await chooseFile(page, await model(), () => press(page, 'Import model'));
  await expect(status(page)).toContainText('Loaded piers.ifc: 3 elements');
}

/**
 * Needs both files loaded. The search finds the property whose values are the activity codes, and
 * the rule then links each pier to its own activity.
 */
async function linkByRule(page: Page) {
  await press(page, 'Link by a rule');
  await press(page, 'Find matching properties');
  await press(page, 'use');
  await press(page, 'Run once');
  await expect(status(page)).toContainText('Rules created 3 links on 3 elements.');
}

test.beforeEach(failOnPageErrors);

test('an IFC model is linked by a rule and rises with the schedule', async ({ page }) => {
  await openPiers(page);
  await linkByRule(page);

  // One day from 2 March is 3 March: P10 is being built and the others are not there yet. A
  // further week gives 10 March, with P10 finished and P20 begun.
  await press(page, 'Forward 1 day');
  await expect(page.locator('.timeline')).toContainText('Tue, 03 Mar 2026');
  await expectColours(page, 'green', 'none', 'none');
  await press(page, 'Forward 1 week');
  await expectColours(page, 'blue', 'green', 'none');
  await press(page, 'Play');
  await expect(page.locator('.timeline')).toContainText('Fri, 20 Mar 2026');
  await expectColours(page, 'blue', 'blue', 'blue');

  // The same piers as something to be pulled down.
  await page.getByRole('combobox', { name: 'Profile' }).selectOption('Remove');
  // The profile takes effect on the links when the rule runs again. At the end of the schedule all
  // three piers are then gone.
  await press(page, 'Run once');
  await expectColours(page, 'none', 'none', 'none');
  // From 20 March, 8 days back is 12 March: P10 is already removed, P20 is being removed and P30
  // still stands.
  await press(page, 'Back 1 week');
  await press(page, 'Back 1 day');
  await expectColours(page, 'none', 'red', 'blue');
});

test('an element is clicked and linked by hand; view and links outlast another layout and a saved file', async ({
  page,
}) => {
  await openPiers(page);
  await view(page).click();
  await expect(status(page)).toContainText('Ghosted elements cannot be clicked.');
  await press(page, 'Link by hand');
  await expectColours(page, 'blue', 'blue', 'blue');
  // The click goes to the centre of the view, where the middle pier stands.
  await view(page).click();
  await expectColours(page, 'blue', 'orange', 'blue');
  // The middle pier is linked to P30, not to P20, so the colours below can come only from this
  // link and not from matching names.
  await row(page, 'Build pier P30').click();
  await press(page, 'Link');
  await expect(status(page)).toContainText('Linked 1 element to P30 (Install).');

  // A point with no pier behind it. Neither a click there with Shift nor a short drag may clear
  // the selection; a plain click may.
  const sky = { x: 20, y: 60 };
  await view(page).click({ position: sky, modifiers: ['Shift'] });
  await page.mouse.down();
  await page.mouse.move((await view(page).boundingBox())!.x + sky.x + 5, 110);
  await page.mouse.up();
  await expect(page.getByText('1 element selected')).toBeVisible();
  await view(page).click({ position: sky });
  await press(page, 'Fit view');
  // The date is still at the start and P30 has not begun, so the linked pier is absent while the
  // unlinked ones are shown in full.
  await expectColours(page, 'blue', 'none', 'blue');

  await switchTo(page, 'P6');
  await expect(view(page)).toBeHidden();
  await switchTo(page, '4D');
  await press(page, 'Go to finish');
  await press(page, 'Back 1 day');
  // The finish less one day is 19 March, within P30, so the middle pier is under construction.
  await expectColours(page, 'blue', 'green', 'blue');

  const saved = await projectFile(page);
  await page.reload();
  await chooseFile(page, saved, fromFileMenu(page, /^Open project file/));
  await expect(page.getByText('The links of this project belong to piers.ifc.')).toBeVisible();
  // The project file holds the links but asks for the model again, and the links must attach to it
  // once it is loaded.
  await chooseFile(page, await model(), () => press(page, 'Choose the file…'));
  await expect(status(page)).toContainText('1 existing link kept.');
  await press(page, 'Go to finish');
  await expectColours(page, 'none', 'blue', 'none');
});

test('the keys turn, move and zoom the view, and leave playback its own', async ({ page }) => {
  await openPiers(page);
  await linkByRule(page);
  const type = async (key: string, times: number) => {
    for (let count = 0; count < times; count++) await page.keyboard.press(key);
  };
  // Tab from the separator reaches the 3D view, as the keys below are sent to whatever has the
  // focus.
  await page.getByRole('separator', { name: 'Width of the schedule pane' }).press('Tab');
  await expect(page.getByRole('application', { name: '3D model' })).toBeFocused();
  // The arrow keeps its playback meaning here: 8 steps of a day lead to 10 March, the same colours
  // as in the first test.
  await type('ArrowRight', 8);
  await expectColours(page, 'blue', 'green', 'none');
  await type('a', 24);
  // Seen from the other side, the order is reversed: finished P10 is on the right, and P30, not
  // yet begun, on the left.
  await expectColours(page, 'none', 'green', 'blue');
  await type('-', 6);
  // A colour is read once per call, so the poll repeats it until the view has come to rest far
  // enough away.
  await expect.poll(async () => (await coloursSeen(view(page)))[2]).toBe('none');
  await type('Shift+A', 6);
  await expect
    .poll(async () => (await coloursSeen(view(page))).map((colour) => colour !== 'none'))
    .toEqual([true, false, false]);
});

test('the view is saved as a picture and the sequence as a video', async ({ page }) => {
  await openPiers(page);
  await linkByRule(page);
  const picture = await downloadedFile(page, fromMenu(page, 'Export', 'Snapshot PNG'));
  expect(picture.name).toBe('vantrel-2026-03-02.png');
  // Latin-1 turns each byte into one character, so the dot stands for the first byte of the PNG
  // signature, which is not a letter.
  expect(picture.content.toString('latin1')).toMatch(/^.PNG/);

  // The second of the two clicks meets the button that stops the recording.
  const film = await downloadedFile(page, () => page.getByRole('button', { name: 'Record', exact: true }).dblclick());
  expect(film.name).toBe('PIERS-4d.webm');
  await expect(status(page)).toContainText('Video saved.');
  // The last picture shows all piers finished, so the second click did not cut the film short.
  expect(await coloursAtEnds(page, film.content)).toEqual([
    ['green', 'none', 'none'],
    ['blue', 'blue', 'blue'],
  ]);

  // Without the player nothing would end the recording.
  await page.getByLabel('Speed').selectOption('1 day/s');
  await press(page, 'Record');
  await expect(page.getByRole('button', { name: 'Stop' })).toBeVisible();
  await expect(page.locator('.timeline')).not.toContainText('02 Mar 2026');
  // Leaving the 4D layout has to end the recording and still deliver the film.
  await downloadedFile(page, () => switchTo(page, 'P6'));
});

test('a browser that cannot record or cannot draw in 3D says so, and all else works', async ({ page }) => {
  // Init scripts run before the page's own code at each load, so this has to come before
  // openPiers.
  await page.addInitScript(() => Object.assign(window, { MediaRecorder: undefined }));
  await openPiers(page);
  await expect(view(page)).toBeVisible();
  // With force the click is made without waiting for the button to be ready for it, so the message
  // can be asked for even if it is disabled.
  await button(page, 'Record').click({ force: true });
  await expect(status(page)).toContainText('This browser cannot record WebM videos.');

  await page.addInitScript(() => {
    const { getContext } = HTMLCanvasElement.prototype;
    HTMLCanvasElement.prototype.getContext = function (this: HTMLCanvasElement, type: string) {
      // Only the 2D context is still given. Null is what a browser returns for a context type it
      // cannot provide.
      return type === '2d' ? getContext.call(this, type) : null;
    } as typeof getContext;
  });
  await openPiers(page);
  await expect(page.getByText('The 3D view is not available: this browser has 3D graphics')).toBeVisible();
  await expect(row(page, 'Build pier P10')).toBeVisible();
});
