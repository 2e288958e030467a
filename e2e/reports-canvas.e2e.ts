/*
 * Drives the dashboard canvas in a browser: cards are arranged by mouse and keys, a click selects
 * or filters depending on the mode, a baseline is chosen, and colours and printed sheets are
 * compared. In these tests a project is opened first and a dashboard second, its widgets given as
 * plain objects, and the cards are then found by title or by position. Locators are resolved anew
 * at each use, so a position such as nth(1) means whichever card stands there at that moment.
 */
import { expect, type Locator, type Page, test } from '@playwright/test';
import { at, exampleBaseline, exampleProject } from '../src/core/schedule/example-project.fixture';
import { openBuilding, openProject, startInP6 } from './p6-screen';
import { barButton, card, cards, openDashboard } from './reports-screen';
import { failOnPageErrors } from './screen';

test.beforeEach(failOnPageErrors);

const titles = (page: Page) => cards(page).locator('h3');

/** Opens Reports with a dashboard of three notes beside each other, and whatever else a test needs. */
async function openNotes(page: Page, special: object = {}, widgets: object[] = []): Promise<void> {
  // Widths of 4 + 4 + 4 make 12, the width that full-width cards have in these tests, so the three
  // share one row.
  const notes = ['One', 'Two', 'Three'].map((title) => ({ id: title, kind: 'text', title, w: 4, h: 1, text: 'Note' }));
  // `special` is spread last, so a key in it replaces the one given here.
  await openDashboard(page, { name: 'Notes', widgets: [...notes, ...widgets], ...special });
}

async function drag(page: Page, from: Locator, by: { x: number; y: number }): Promise<void> {
  // A box is measured from the viewport's corner, as the mouse expects. It is null for an
  // invisible element, and the destructuring then throws.
  const { x, y, width, height } = (await from.boundingBox())!;
  const [left, top] = [x + width / 2, y + height / 2];
  await page.mouse.move(left, top);
  await page.mouse.down();
  // Four intermediate moves reach the page, so code that follows the pointer sees a drag rather
  // than a single jump.
  await page.mouse.move(left + by.x, top + by.y, { steps: 4 });
  await page.mouse.up();
}

test('cards are moved, resized, copied and removed, by the mouse and by keys', async ({ page }) => {
  await openBuilding(page);
  await openNotes(page);
  // These are locators by position, not fixed cards, so both boxes have to be measured before the
  // first drag changes the order.
  const [one, , three] = await cards(page).all();
  const { x: from } = (await one.boundingBox())!;
  const { x: to, width } = (await three.boundingBox())!;

  // Moving by the distance between the first and third card drops the pointer on the third, which
  // sends One to the end.
  await drag(page, one.locator('h3'), { x: to - from, y: 0 });
  await expect(titles(page)).toHaveText(['Two', 'Three', 'One']);

  // The first card is now Two, 4 wide and 1 high. Half its width adds 2 columns and 64 pixels add
  // half a row, hence 6×1.5.
  await drag(page, cards(page).first().getByTitle('Drag to resize'), { x: width / 2, y: 64 });
  await expect(cards(page).first()).toHaveClass(/selected/);
  await expect(cards(page).first().getByTitle('Width × height')).toHaveText('6×1.5');

  // The copy is put directly behind its original and becomes the selected card. Removing nth(1)
  // then brings back Two, Three, One for the steps by key.
  await cards(page).first().getByTitle('Duplicate').click();
  await expect(titles(page)).toHaveText(['Two', 'Two', 'Three', 'One']);
  await expect(cards(page).nth(1)).toHaveClass(/selected/);
  await cards(page).nth(1).getByTitle('Remove').click();

  await cards(page).first().getByTitle('Drag to move').press('ArrowRight');
  await expect(titles(page)).toHaveText(['Three', 'Two', 'One']);
  // Focus has to travel with the moved card, otherwise a second arrow key would act on another
  // card or on none.
  await expect(cards(page).nth(1).getByTitle('Drag to move')).toBeFocused();
  // One key press takes away one column, 6 to 5, and leaves the height at 1.5.
  await cards(page).nth(1).getByTitle('Drag to resize').press('ArrowLeft');
  await expect(cards(page).nth(1).getByTitle('Width × height')).toHaveText('5×1.5');
});

test('a click on a group selects its card while cards are arranged, and filters the dashboard afterwards', async ({
  page,
}) => {
  const widgets = [
    { id: 't', kind: 'controltable', title: 'Table', w: 6, h: 2 },
    { id: 'b', kind: 'groupbars', title: 'Bars', w: 6, h: 2 },
    { id: 'r', kind: 'donut', title: 'Ring', w: 6, h: 2, split: 'weight' },
    { id: 's', kind: 'slicer', title: 'Buttons', w: 6, h: 1 },
  ];
  await openBuilding(page);
  await openDashboard(page, { widgets });
  const group = (title: string) => card(page, title).getByText('Substructure', { exact: true });
  // The count is part of the name, so this button is found only while exactly one filter is set.
  const clear = barButton(page, 'Clear filters (1)');
  for (const title of ['Table', 'Bars', 'Ring']) {
    await group(title).click();
    await expect(card(page, title)).toHaveClass(/selected/);
    // An absent button counts as hidden too. Waiting for the selection first makes sure that the
    // click has been handled by now.
    await expect(clear).toBeHidden();
  }
  // The slicer is the exception: its buttons filter even while cards are arranged. Clicking the
  // clear button proves that and leaves no filter behind.
  await group('Buttons').click();
  await clear.click();

  await barButton(page, 'Done').click();
  for (const title of ['Table', 'Bars', 'Ring']) {
    await group(title).click();
    // The click waits for the button, so it fails if the group set no filter; it also lets the
    // next card start unfiltered.
    await clear.click();
  }
});

test('the baseline of a dashboard is chosen among true coverages, and cards wait for one', async ({ page }) => {
  const [start, finish] = [at('2026-03-09 08:00'), at('2026-03-13 17:00')];
  // The baseline is stored with the project but not assigned to it, which is why the curve has
  // nothing to compare with at first.
  const tender = exampleBaseline({ A: [start, finish] });
  await startInP6(page);
  await openProject(page, exampleProject({ A: { start, finish, totalFloatHours: 0 } }, [], { baselines: [tender] }));
  await openNotes(page, {}, [{ id: 'w', kind: 'pscurve', title: 'Curve', w: 12, h: 2 }]);
  const bar = page.getByRole('region', { name: 'Readiness' });
  const curve = card(page, 'Curve');
  await expect(curve).toContainText('Baseline assigned missing. Open Setup to choose a baseline.');
  await bar.getByRole('button', { name: '1 prerequisite missing' }).click();
  await expect(bar.getByRole('listitem').first()).toContainText('0% of activities have baseline dates.');

  // The label has to match in full, so this also checks the coverage: the one activity has
  // baseline dates, 1 of 1 or 100%.
  await bar.getByLabel('Baseline').selectOption({ label: 'Tender (100% of activities)' });
  await expect(curve).not.toContainText('missing');
  // Coverage belongs to each option, so the assigned baseline still reads 0% after another one is
  // chosen.
  await expect(bar.getByLabel('Baseline')).toContainText('Project baseline (as assigned) (0% of activities)');
});

test('a background lies behind the cards and carries legible words; headings stay bands where cards have no panel', async ({
  page,
}) => {
  await openBuilding(page);
  const band = { id: 'band', kind: 'banner', title: 'Band', w: 12, h: 0.5 };
  // Its own style takes the panel away, so this card's words stand directly on the page
  // background.
  const flat = { id: 'flat', kind: 'text', title: 'Flat', w: 12, h: 1, style: { border: 'none' } };
  await openNotes(page, { page: { header: 'Weekly', background: '#0b2a8a' } }, [flat]);
  await expect(card(page, 'One')).toHaveCSS('background-color', 'rgb(255, 255, 255)');
  const light = 'rgb(230, 235, 242)';
  // One keeps its white panel, on which the light colour could not be read; only words on the dark
  // background change.
  await expect(card(page, 'One')).not.toHaveCSS('color', light);
  for (const onPage of [page.getByRole('heading', { name: 'Weekly' }), card(page, 'Flat')]) {
    await expect(onPage).toHaveCSS('color', light);
  }

  // Here the whole page drops the panels: notes turn transparent, while the banner keeps its own
  // dark band.
  await openNotes(page, { page: { border: 'none' } }, [band]);
  await expect(card(page, 'One')).toHaveCSS('background-color', 'rgba(0, 0, 0, 0)');
  await expect(card(page, 'Band')).toHaveCSS('background-color', 'rgb(27, 36, 48)');
});

test('a dashboard prints alone, in its columns, on the paper and in the colours of its page', async ({ page }) => {
  await openBuilding(page);
  await openNotes(page, { theme: 'executive', page: { orientation: 'portrait' } });
  // The PDF is searched as text for its page sizes, in points. One match per sheet means that a
  // single entry also proves a single sheet, here A4 upright.
  const sizes = async () => `${await page.pdf({ preferCSSPageSize: true })}`.match(/\/MediaBox \[[^\]]*\]/g);
  expect(await sizes()).toEqual(['/MediaBox [0 0 594.95996 841.91998]']);

  await page.setViewportSize({ width: 718, height: 1000 });
  // Print styles are applied to the live page, so that texts, positions and colours can be read
  // from its elements.
  await page.emulateMedia({ media: 'print' });
  const texts = await page.locator('body').innerText();
  // innerText leaves out what is not rendered, and the anchors at both ends allow nothing besides
  // the header and the three notes.
  expect(texts).toMatch(/^DEMO-RC – .*\s+Notes · Data date .*\s+One\s+Note\s+Two\s+Note\s+Three\s+Note$/);
  const tops = await cards(page).evaluateAll((all) => all.map((card) => card.getBoundingClientRect().top));
  // Equal tops collapse into one entry, so a size of 1 means that the notes still share a row.
  expect(new Set(tops).size).toBe(1);
  await expect(cards(page).first()).toHaveCSS('background-color', 'rgb(23, 34, 52)');
});

test('on paper, a card that is longer than a sheet stands alone, and charts fit the sheet whatever the window', async ({
  page,
}) => {
  await openBuilding(page);
  await openNotes(page, {}, [
    { id: 'long', kind: 'text', title: 'Long', w: 6, h: 1, text: 'Line\n'.repeat(90) },
    { id: 'curve', kind: 'pscurve', title: 'Curve', w: 6, h: 3 },
  ]);
  const long = card(page, 'Long');
  const chart = card(page, 'Curve').getByRole('img').first();
  // The view box is the size the chart was drawn for, so it shows whether the chart was drawn anew
  // or merely scaled.
  const chartBox = () => chart.getAttribute('viewBox');
  const printed: (string | null)[] = [];
  for (const width of [1500, 1100]) {
    await page.setViewportSize({ width, height: 700 });
    // The event is sent by hand, without a print dialog. The reads that follow do not retry, so
    // the layout must have changed by then.
    await page.evaluate(() => dispatchEvent(new Event('beforeprint')));
    printed.push(await chartBox());
    // On paper the card takes the full width, with 0.99 leaving room for rounding. On screen, 6 of
    // 12 columns come to less than half.
    expect(await long.evaluate((card) => card.clientWidth / card.parentElement!.clientWidth)).toBeGreaterThan(0.99);
    await page.evaluate(() => dispatchEvent(new Event('afterprint')));
    expect(await long.evaluate((card) => card.clientWidth / card.parentElement!.clientWidth)).toBeLessThan(0.5);
    expect(await chartBox()).not.toBe(printed.at(-1));
  }
  // Windows of 1500 and 1100 pixels have to give the same drawing on paper.
  expect(printed[0]).toBe(printed[1]);
});
