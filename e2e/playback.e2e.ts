/*
 * Checks how the playback date moves: by buttons, slider, keys and rows, and by itself while the
 * clock runs. Before each test the clock of the page is replaced, the page loaded and a small
 * project opened, so the date begins at the data date. The tests on speed and on Space then hold
 * the clock, so that playback moves by the milliseconds they name and not by the time the browser
 * takes.
 */
import { expect, type Page, test } from '@playwright/test';
import { at, exampleProject } from '../src/core/schedule/example-project.fixture';
import { chooseFile, fromFileMenu } from './files';
import { failOnPageErrors, row } from './screen';

const dates = (start: string, finish: string) => ({ start: at(`${start} 08:00`), finish: at(`${finish} 16:30`) });

/** Seven activities in the second week of March, inside one that lasts from 2 March to 29 May. */
const schedule = exampleProject(
  {
    Site: dates('2026-03-02', '2026-05-29'),
    ...Object.fromEntries([...'ABCDEF'].map((code) => [code, dates('2026-03-09', '2026-03-13')])),
    Roof: dates('2026-04-20', '2026-04-24'),
  },
  [],
  { dataDate: at('2026-02-16 08:00') },
);

const player = (page: Page) => page.locator('.timeline');
/**
 * The exact match keeps a short name from also finding a longer one that contains it.
 */
const button = (page: Page, name: string) => player(page).getByRole('button', { name, exact: true });
const date = (page: Page) => player(page).locator('strong');

/**
 * The date shown is the data date, two weeks before the first activity starts, and waiting for it
 * proves that the project is open.
 */
async function openProject(page: Page) {
  const content = JSON.stringify({ format: 'vantrel-project', schedule });
  await chooseFile(page, { name: 'site.vantrel.json', content }, fromFileMenu(page, 'Open project file…'));
  await expect(date(page)).toHaveText('Mon, 16 Feb 2026');
}

/** From here on, time passes only when the test says so. */
async function stopClock(page: Page) {
  // The clock can be paused ahead of its present time but not behind it. One hour leaves room for
  // the time that has passed since it was installed.
  await page.clock.pauseAt(Date.now() + 3_600_000);
}

test.beforeEach(failOnPageErrors);
test.beforeEach(async ({ page }) => {
  // Has to come before the page loads, so that the application takes its timers from the replaced
  // clock.
  await page.clock.install();
  await page.goto('/');
  await expect(player(page)).toHaveText('Load a schedule to use the timeline.');
  await openProject(page);
});

test('buttons, slider and keys move the date within the schedule, and nothing shifts', async ({ page }) => {
  const count = player(page).locator('.timeline-count');
  // The place of the count before any move. The dates differ in width, yet none may push it by
  // half a pixel or more.
  const countPlace = (await count.boundingBox())!.x;
  for (const [name, day] of [
    ['Go to finish', 'Fri, 29 May 2026'],
    ['Forward 1 day', 'Fri, 29 May 2026'],
    ['Back 1 week', 'Fri, 22 May 2026'],
    ['Back 1 day', 'Thu, 21 May 2026'],
    ['Data Date', 'Mon, 16 Feb 2026'],
    ['Go to start', 'Mon, 02 Mar 2026'],
    ['Forward 1 week', 'Mon, 09 Mar 2026'],
  ]) {
    // At the finish, a day forward changes nothing. The data date is reached although it lies
    // before the start of the schedule.
    await button(page, name).click();
    await expect(date(page)).toHaveText(day);
    expect((await count.boundingBox())!.x).toBeCloseTo(countPlace, 0);
  }
  // On 9 March the long activity and the six of that week are active, while Roof starts in April.
  // The label names six of the seven and ends in dots for the last.
  await expect(count).toHaveText('7 active');
  await expect(page.locator('.timeline-ends > *')).toHaveText(['02-Mar-26', 'Site · A · B · C · D · E …', '29-May-26']);

  const slider = page.getByRole('slider', { name: 'Playback date' });
  const { width } = (await slider.boundingBox())!;
  // One pixel inside the right edge leads to the finish, where even the long activity no longer
  // counts as active. The click also gives the slider the focus, which the keys below need.
  await slider.click({ position: { x: width - 1, y: 9 } });
  await expect(count).toHaveText('0 active');
  for (const [key, day] of [
    ['ArrowLeft', 'Thu, 28 May 2026'],
    ['Home', 'Mon, 02 Mar 2026'],
    ['Shift+ArrowRight', 'Mon, 09 Mar 2026'],
  ]) {
    await page.keyboard.press(key);
    await expect(date(page)).toHaveText(day);
  }
  await row(page, 'Activity Roof').dblclick();
  await expect(date(page)).toHaveText('Mon, 20 Apr 2026');
});

test('it plays by the clock at the chosen speed, and stops at the finish', async ({ page }) => {
  await button(page, 'Go to start').click();
  await stopClock(page);
  await button(page, 'Play').click();
  // The speed at the start is a week per second, so just over one second leads from 2 to 9 March.
  await page.clock.runFor(1020);
  await expect(date(page)).toHaveText('Mon, 09 Mar 2026');

  await page.getByLabel('Speed').selectOption('1 day/s');
  // One slow frame comes as far as many quick ones.
  await page.clock.fastForward(3000);
  await expect(date(page)).toHaveText('Thu, 12 Mar 2026');

  await button(page, 'Pause').click();
  // A minute in pause must not be caught up on. After Play, 50 milliseconds at a day per second
  // are a twentieth of a day, so it is still 12 March.
  await page.clock.fastForward(60_000);
  await button(page, 'Play').click();
  await page.clock.runFor(50);
  await expect(date(page)).toHaveText('Thu, 12 Mar 2026');

  // From 12 March to the finish are 78 days. A hundred seconds would go past it, so the date stops
  // there and Play is offered again.
  await page.clock.fastForward(100_000);
  await expect(date(page)).toHaveText('Fri, 29 May 2026');
  await expect(button(page, 'Play')).toBeVisible();
});

test('Space plays and pauses after any use of the mouse, but presses a button and types into a field', async ({
  page,
}) => {
  await stopClock(page);
  // A clicked button or slider keeps no hold on Space: the key starts and pauses playback instead
  // of using the control again.
  for (const clicked of [button(page, 'Go to start'), row(page, 'Activity Roof'), page.getByRole('slider')]) {
    await clicked.click();
    await page.keyboard.press('Space');
    await expect(button(page, 'Pause')).toBeVisible();
    await page.keyboard.press('Space');
    await expect(button(page, 'Play')).toBeVisible();
  }
  // Here the button gets its focus without the mouse, and Space presses it.
  await button(page, 'Go to finish').press('Space');
  await expect(date(page)).toHaveText('Fri, 29 May 2026');
  const filter = page.getByRole('searchbox', { name: 'Filter tasks' });
  await filter.press('Space');
  await expect(filter).toHaveValue(' ');
  await expect(button(page, 'Play')).toBeVisible();
});

test('another layout and another project stop playback', async ({ page }) => {
  // At this speed the 88 days from start to finish take 88 seconds, so playback does not reach its
  // end by itself during the test.
  await page.getByLabel('Speed').selectOption('1 day/s');
  await button(page, 'Play').click();
  await page.getByRole('radio', { name: 'P6' }).click();
  await expect(player(page)).toBeHidden();
  await page.getByRole('radio', { name: '4D' }).click();
  await button(page, 'Go to start').click();
  // While playback runs, this button is called Pause. That it can be clicked as Play shows that
  // the change of layout stopped it.
  await button(page, 'Play').click();
  await expect(button(page, 'Pause')).toBeVisible();
  await openProject(page);
  await expect(button(page, 'Play')).toBeVisible();
});

test('an Alt-click on a row of the Gantt pane selects the elements of its activity', async ({ page }) => {
  await fromFileMenu(page, /220 kV GIS substation/)();
  await page.getByRole('searchbox', { name: 'Filter tasks' }).fill('C-4010');
  await row(page, 'C-4010').click({ modifiers: ['Alt'] });
  await expect(page.getByText('Links on selection (27)')).toBeVisible();
});
