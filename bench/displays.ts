import type { Page } from '@playwright/test';
import { largeXer, openTable } from './activity-table';
import { inBrowser } from './browser';
import { type Figures, median, type Subject } from './measure';

const twoFramesMs = 2000 / 60;

export const displaySubjects: Subject[] = [
  {
    name: 'display window: an edit of 50,000 activities until it is painted there / in the main window, and two frames',
    goal: 1,
    measure: () => inBrowser(measureEdit),
  },
];

async function measureEdit(main: Page): Promise<Figures> {
  await openTable(main, largeXer());
  const [display] = await Promise.all([
    main.waitForEvent('popup'),
    main.evaluate(() => void window.open(`${location.pathname}#display=table&id=bench`, '', 'popup=yes')),
  ]);
  await display.locator('.p6t-row.act').first().waitFor();
  await main.locator('.p6t-row.act .p6t-td[title]').first().click();
  const there: number[] = [];
  const here: number[] = [];
  for (let round = 0; round < 15; round++) {
    const name = `Name ${round}.`;
    await main.keyboard.press('F2');
    await main.keyboard.type(name);
    const pressed = await timeOfKey(main);
    const paints = await Promise.all([display, main].map((page) => timeOfPaint(page, name)));
    await main.keyboard.press('Enter');
    const [start, displayPaint, mainPaint] = await Promise.all(
      [pressed, ...paints].map((watch) => watch.evaluate(({ time }) => time)),
    );
    there.push(displayPaint - start);
    here.push(mainPaint - start);
  }
  return { subject: median(there), yardstick: median(here) + twoFramesMs };
}

/** When the next key is pressed in a window, by the clock that all windows share. The result is watching already. */
function timeOfKey(page: Page) {
  return page.evaluateHandle(() => {
    const time = new Promise<number>((resolve) => {
      const tell = ({ timeStamp }: Event) => resolve(performance.timeOrigin + timeStamp);
      window.addEventListener('keydown', tell, { capture: true, once: true });
    });
    return { time };
  });
}

/** When a window has painted an activity's new name, by the same clock. */
function timeOfPaint(page: Page, name: string) {
  return page.evaluateHandle((title) => {
    const time = new Promise<number>((resolve) => {
      const look = () => {
        if (!document.querySelector(`.p6t-row.act [title="${title}"]`)) requestAnimationFrame(look);
        else setTimeout(() => resolve(performance.timeOrigin + performance.now()));
      };
      look();
    });
    return { time };
  }, name);
}
