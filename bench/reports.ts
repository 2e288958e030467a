/*
 * Drives the planning dashboard in a browser and sets the cost of drawing, filtering, pointing,
 * typing and exporting against a scheduling run. One session in `figures` yields all the numbers,
 * and each subject picks its own from the shared result. The steps in that session build on each
 * other: the dashboard drawn last stays open for the pointing, typing and export that follow.
 */
import type { Page } from '@playwright/test';
import { largeXer, openTable, painted, timeUntilPainted } from './activity-table';
import { inBrowser, timeOfRun, workDuring } from './browser';
import { median, once, type Subject } from './measure';
import { download, longestStall } from './stalls';

/** What the planning dashboard costs the browser with 50,000 activities and 100,000 assignments. */
export const reportSubjects: Subject[] = [
  subject('drawing the planning dashboard', 'drawing', 10),
  subject('a click on a filter button', 'filtering', 5),
  // Any figure that was computed anew would cost more.
  subject('pointing at another card', 'pointing', 0.15),
  subject('a key in the name of the dashboard', 'typing', 0.15),
  subject('a key in the title of a card', 'titling', 0.15),
  subject('longest stall on the Excel button', 'exporting', 3),
];

type Times = Record<'drawing' | 'filtering' | 'pointing' | 'typing' | 'titling' | 'exporting' | 'run', number>;

function subject(name: string, what: keyof Times, goal: number): Subject {
  const measure = async () => {
    // `figures` is a constant declared further down, so it may be read only when a measurement
    // runs, not while the list of subjects is being built.
    const times = await figures();
    return { subject: times[what], yardstick: times.run };
  };
  return { name: `reports: ${name} / scheduling run`, goal, measure };
}

const figures = once(() =>
  inBrowser(async (page): Promise<Times> => {
    // On a busy machine it takes a while to hand over the file.
    page.setDefaultTimeout(120_000);
    const drawing: number[] = [];
    const filtering: number[] = [];
    while (drawing.length < 3) {
      // A project remembers its figures, so each time it is a new one.
      drawing.push(await timeToDraw(page));
      // Three buttons in each of three rounds give nine times for the median. The filters are not
      // cleared between the clicks of a round.
      for (const place of [0, 1, 2]) {
        const button = page.locator('.slicer button').nth(place);
        filtering.push(await timeUntilPainted(page, 'click', () => button.click()));
      }
      // Not timed. After the last round it leaves the dashboard unfiltered for the steps below.
      await page.getByRole('button', { name: /^Clear filters/ }).click();
    }
    // The pointer alternates between two cards, so that each step enters another one. Hovering
    // over the same card again would change nothing.
    const pointing = await workOfStep(page, (step) =>
      page
        .locator(step % 2 === 0 ? '.kind-groupbars' : '.kind-donut')
        .first()
        .hover(),
    );
    await page.getByRole('button', { name: 'Customise' }).click();
    // Even steps type a character and odd ones delete it, so after twenty steps the text is as it
    // was.
    const type = (step: number) => page.keyboard.press(step % 2 === 0 ? '1' : 'Backspace');
    await page.getByLabel('Dashboard name').focus();
    const typing = await workOfStep(page, type);
    // The click selects the card, whose title can then be edited in the inspector. The keys go to
    // whichever field has the focus.
    await page.locator('.kind-lookahead h3').click();
    await page.locator('.inspector').getByLabel('Title', { exact: true }).focus();
    const titling = await workOfStep(page, type);
    await page.getByRole('button', { name: 'Done' }).click();
    const exporting: number[] = [];
    while (exporting.length < 3) {
      exporting.push(
        await longestStall(page, () => download(page, () => page.getByRole('button', { name: 'Excel' }).click())),
      );
    }
    return {
      drawing: median(drawing),
      filtering: median(filtering),
      pointing,
      typing,
      titling,
      exporting: median(exporting),
      run: await timeOfRun(page),
    };
  }),
);

/** Starts anew with the large project and shows its planning dashboard; tells how long the latter took. */
async function timeToDraw(page: Page): Promise<number> {
  await openTable(page, largeXer());
  await page.keyboard.press('Control+Alt+4');
  const list = page.getByRole('navigation', { name: 'Dashboards' });
  const planning = list.locator('.dash-entry', { hasText: 'Planning dashboard' });
  const empty = list.locator('.dash-entry', { hasText: 'New dashboard' });
  // `isVisible` answers at once without waiting, so the list must first show either the entry or
  // the notice that there is none.
  await planning.or(list.getByText('No dashboards yet')).first().waitFor();
  // They are kept from one project to the next.
  if (!(await planning.isVisible())) {
    // The blank one supplies the entry that `empty` looks for.
    for (const name of ['Planning dashboard', 'Blank dashboard']) {
      await list.locator('.dash-new', { hasText: name }).click();
      await page.getByRole('button', { name: 'Done' }).click();
    }
  }
  // With the empty dashboard open first, the timed click has to draw the planning dashboard in
  // full.
  await empty.click();
  return timeUntilPainted(page, 'click', () => planning.click());
}

async function workOfStep(page: Page, act: (step: number) => Promise<void>): Promise<number> {
  const costs: number[] = [];
  // `costs.length` is the number of steps done so far, so `act` gets 0 to 19. Waiting for the
  // paint keeps the drawing within the measured work.
  while (costs.length < 20) costs.push(await workDuring(page, () => act(costs.length).then(() => painted(page))));
  return median(costs);
}
