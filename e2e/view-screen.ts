import { expect, type Locator, type Page } from '@playwright/test';

export const view = (page: Page) => page.locator('.viewport canvas');

/** What the 3D view shows, without what lies over it. */
export const picture = (page: Page) => view(page).evaluate((canvas: HTMLCanvasElement) => canvas.toDataURL());

/** The 3D view once it has come to rest. It needs the clock of the page, to have flights over at once. */
export async function stillPicture(page: Page): Promise<string> {
  let last = '';
  const isAtRest = async () => {
    const before = last;
    await page.clock.fastForward(1000);
    last = await picture(page);
    return last === before;
  };
  await expect.poll(isAtRest, { intervals: [50] }).toBe(true);
  return last;
}

/** The colour that stands out in each third of a picture, from left to right; ground, sky and ghosts have none. */
export function coloursSeen(picture: Locator): Promise<string[]> {
  return picture.evaluate((source: HTMLCanvasElement | HTMLVideoElement) => {
    const { width, height } = source;
    const copy = new OffscreenCanvas(width, height).getContext('2d')!;
    copy.drawImage(source, 0, 0);
    const third = Math.floor(width / 3);
    return [0, 1, 2].map((place) => {
      const { data } = copy.getImageData(place * third, 0, third, height);
      const counts = new Map([['none', 300]]);
      for (let at = 0; at < data.length; at += 4) {
        const [red, green, blue] = data.subarray(at, at + 3);
        const most = Math.max(red, green, blue);
        if (most - Math.min(red, green, blue) < 45) continue;
        const name = most === blue ? 'blue' : most === green ? 'green' : green > 1.5 * blue ? 'orange' : 'red';
        counts.set(name, (counts.get(name) ?? 0) + 1);
      }
      return [...counts].sort((a, b) => b[1] - a[1])[0][0];
    });
  });
}

export const expectColours = (page: Page, ...colours: string[]) =>
  expect.poll(() => coloursSeen(view(page))).toEqual(colours);
