/*
 * Exercises the Gantt chart with a real mouse: dragging, linking, selecting, zooming and
 * scrolling, then its headings, baseline bars and notes. Most tests seed a stored layout before
 * the page loads and then open the sample building, so the chart starts at a known scale. Drags
 * are split in two: a helper presses and moves, and the test itself decides whether to release,
 * cancel, scroll or reschedule in between. Results are read from the status line, the table row
 * and the drawn bars.
 */
import { expect, type Locator, type Page, test } from '@playwright/test';
import { at } from '../src/core/schedule/example-project.fixture';
import { buildSampleProject } from '../src/interchange/samples/registry';
import { activityRow, dialogButton, fromMenu, openBuilding, openProject, p6Status, startInP6 } from './p6-screen';

const chart = (page: Page) => page.locator('.p6g-pane');
const chartRow = (page: Page, code: string) => page.locator(`.p6g-row[data-code="${code}"]`);
const bar = (page: Page, code: string) => chartRow(page, code).locator('.p6g-bar.remaining');
/**
 * `exact` keeps a name from matching buttons that only contain it.
 */
const tool = (page: Page, name: string) => page.getByRole('button', { name, exact: true });
/** With the timescale of weeks. */
const pxPerDay = 5;

/**
 * The given layout is spread last, so it overrides these defaults: `tableWidth: 800` replaces 240.
 * The script has to be added before the building is opened, since it acts only on pages loaded
 * afterwards.
 */
async function openWith(page: Page, layout: object): Promise<void> {
  await page.addInitScript(
    (kept) => {
      localStorage['vantrel.p6.layout.v1'] ??= kept;
    },
    JSON.stringify({ lower: 'none', tableWidth: 240, timescale: 'week', ...layout }),
  );
  await openBuilding(page);
}

async function middleOf(part: Locator): Promise<{ x: number; y: number }> {
  // Coordinates are those of the viewport, and nothing is scrolled into view here, unlike with
  // `click`. The part must already be on screen, or the mouse lands elsewhere; a part without a
  // box makes this line throw.
  const { x, y, width, height } = (await part.boundingBox())!;
  return { x: x + width / 2, y: y + height / 2 };
}

/** Presses a part of the chart and moves sideways, without letting go. */
async function pull(part: Locator, days: number): Promise<void> {
  const { mouse } = part.page();
  const { x, y } = await middleOf(part);
  await mouse.move(x, y);
  await mouse.down();
  // Several small moves instead of one jump, so the page sees a drag under way. Seven days are 7 ×
  // 5 = 35 pixels; at any other scale than weeks the sum is wrong.
  await mouse.move(x + days * pxPerDay, y, { steps: 3 });
}

test('bars are moved, resized and linked by dragging, and each drag is one undo step', async ({ page }) => {
  await openWith(page, { bars: { relationships: true } });
  const walls = activityRow(page, 'EN-400');
  const before = await walls.innerText();

  await pull(bar(page, 'EN-400'), 7);
  await expect(page.locator('.p6g-ghost-days')).toHaveText('+7d');
  // Escape comes while the button is still down. The release after it must not apply the drag, so
  // the row has to read as before.
  await page.keyboard.press('Escape');
  await page.mouse.up();
  await expect(page.locator('.p6g-ghost')).toHaveCount(0);
  // `before` was read as inner text, while this check compares `textContent` by default, which
  // spaces the cells differently.
  await expect(walls).toHaveText(before, { useInnerText: true });

  await pull(bar(page, 'EN-400'), 7);
  await page.mouse.up();
  // Seven days on from 27 April, where the bar began.
  await expect(p6Status(page)).toContainText('EN-400 moved to 04-May-26 with a Start On or After constraint.');

  // Pulling the end two days to the left takes the duration from 15 to 13 days.
  await pull(chartRow(page, 'EN-400').locator('.p6g-grip'), -2);
  await page.mouse.up();
  await expect(p6Status(page)).toContainText('EN-400 remaining duration set to 13 days.');

  const lines = page.locator('.p6g-rels path');
  const lineCount = await lines.count();
  // Shift is held until after the release and makes the link start to start (SS). The next test
  // links without it and gets FS.
  await page.keyboard.down('Shift');
  await pull(chartRow(page, 'EN-400').locator('.p6g-link'), 2);
  // The pull only begins the link; the pointer then goes to the bar that is to be the successor.
  const target = await middleOf(bar(page, 'ST-310'));
  await page.mouse.move(target.x, target.y);
  await page.mouse.up();
  await page.keyboard.up('Shift');
  await expect(p6Status(page)).toContainText('Linked EN-400 → ST-310 (SS).');
  await expect(lines).toHaveCount(lineCount + 1);
  await expect(page.locator('.p6g-row.selected')).toHaveAttribute('data-code', 'EN-400');

  // A started activity refuses the move, so this drag must leave no undo step behind.
  await pull(bar(page, 'TW-010'), 3);
  await page.mouse.up();
  await expect(p6Status(page)).toContainText('TW-010 has started; change its actual dates instead.');

  // Three steps for the three drags that took effect: move, resize and link. Had the cancelled or
  // the refused one left a step as well, three would not bring back the first state.
  for (let step = 0; step < 3; step++) await page.keyboard.press('Control+z');
  await expect(walls).toHaveText(before, { useInnerText: true });
  await expect(lines).toHaveCount(lineCount);
});

test('a drag goes on while the chart scrolls under it', async ({ page }) => {
  // A low window with tall rows, ungrouped and sorted by code, puts TW-020 last and out of sight.
  await page.setViewportSize({ width: 1200, height: 500 });
  await openWith(page, { rowHeight: 34, groupBy: 'none', sort: [{ field: 'code' }] });

  await pull(bar(page, 'EN-400'), 2);
  // The pointer stays where it is while the chart moves 25 pixels beneath it: two days dragged
  // plus five scrolled make seven.
  await page.mouse.wheel(5 * pxPerDay, 0);
  await expect(page.locator('.p6g-ghost-days')).toHaveText('+7d');
  await page.mouse.up();
  await expect(p6Status(page)).toContainText('EN-400 moved to 04-May-26');

  // The last row is out of sight until the pointer is held below the chart.
  await expect(chartRow(page, 'TW-020')).not.toBeInViewport();
  await pull(chartRow(page, 'EN-400').locator('.p6g-link'), 2);
  const pane = (await chart(page).boundingBox())!;
  await page.mouse.move(pane.x + 200, pane.y + pane.height + 20);
  // Held 20 pixels below the pane, the pointer makes the chart scroll by itself. Zero means the
  // end is reached; only then does the last row have the position that the next move asks for.
  await expect.poll(() => chart(page).evaluate((it) => it.scrollHeight - it.scrollTop - it.clientHeight)).toBe(0);
  await page.mouse.move(pane.x + 200, (await middleOf(chartRow(page, 'TW-020'))).y);
  await page.mouse.up();
  await expect(p6Status(page)).toContainText('Linked EN-400 → TW-020 (FS).');
  // The chart and the table scroll as one, so both halves of a row must sit at the same height.
  expect((await middleOf(chartRow(page, 'TW-020'))).y).toBe((await middleOf(activityRow(page, 'TW-020'))).y);
});

test('a drag outlasts a scheduling run and another scale, and counts from the dates that the run gave', async ({
  page,
}) => {
  await openWith(page, {});
  // Lengthens ST-300, which pushes ST-310 to a later start, but only once the schedule is run in
  // the middle of the next drag.
  await pull(chartRow(page, 'ST-300').locator('.p6g-grip'), 7);
  await page.mouse.up();

  await pull(bar(page, 'ST-310'), 3);
  await expect(page.locator('.p6g-ghost-days')).toHaveText('+3d');
  // By script, because the mouse is busy.
  await page.locator('.p6-rail-right').getByRole('button', { name: 'Schedule' }).dispatchEvent('click');
  await dialogButton(page, 'Schedule').dispatchEvent('click');
  await expect(activityRow(page, 'ST-310')).toContainText('15-May-26');
  // Another scale changes how many pixels a day takes. The drag must still count as three days,
  // and from the new date: 15 May + 3 = 18 May.
  await tool(page, 'Zoom in').dispatchEvent('click');
  await page.mouse.up();
  await expect(p6Status(page)).toContainText('ST-310 moved to 18-May-26');
});

test('a bar answers the mouse as its row does', async ({ page }) => {
  await openWith(page, {});
  const selected = page.locator('.p6t-row.selected');
  await bar(page, 'ST-300').click();
  await bar(page, 'EN-400').click({ modifiers: ['Control'] });
  // A list demands exactly these rows in this order, so an extra selected row fails as well.
  await expect(selected).toHaveText([/ST-300/, /EN-400/]);
  await bar(page, 'EN-400').click();
  await expect(selected).toHaveText([/EN-400/]);
  await bar(page, 'ST-310').click({ button: 'right' });
  await expect(selected).toHaveText([/ST-310/]);
  await expect(page.getByRole('menu')).toBeVisible();
  await page.keyboard.press('Escape');

  // A click on a summary bar folds its group, which takes the rows beneath it out of the table.
  await page.locator('.p6g-sum').first().click();
  await expect(activityRow(page, 'SW-100')).toHaveCount(0);
});

test('zooming keeps the selected bar in place, else the data date, else the middle, and works while the chart is hidden', async ({
  page,
}) => {
  await openWith(page, { timescale: 'day', tableWidth: 800 });
  // Measured from the chart's left edge and not the window's, so the width of the table beside it
  // does not matter.
  const fromLeft = async (part: Locator) => (await part.boundingBox())!.x - (await chart(page).boundingBox())!.x;
  // The wheel acts on what lies under the pointer, hence the hover. A part at 500 that should be
  // at 100 needs a turn of 400.
  const scrollTo = async (part: Locator, left: number) => {
    await chart(page).hover();
    await page.mouse.wheel((await fromLeft(part)) - left, 0);
    await expect.poll(async () => Math.abs((await fromLeft(part)) - left)).toBeLessThan(1);
  };
  // Two steps in and one out are checked, with less than three pixels of drift allowed. The last
  // step out restores the scale, so the next case starts from the same one.
  const expectSteady = async (part: Locator) => {
    const before = await fromLeft(part);
    for (const name of ['Zoom in', 'Zoom in', 'Zoom out']) {
      await tool(page, name).click();
      expect(Math.abs((await fromLeft(part)) - before)).toBeLessThan(3);
    }
    await tool(page, 'Zoom out').click();
  };
  const dataDate = page.locator('.p6g-dd');
  await scrollTo(dataDate, 100);
  await expectSteady(dataDate);

  // ST-310 is not selected yet. It keeps its place here only because it lies in the middle, which
  // is what zooming holds on to when there is nothing better.
  const middle = await chart(page).evaluate((it) => it.clientWidth / 2);
  await scrollTo(bar(page, 'ST-310'), middle);
  await expectSteady(bar(page, 'ST-310'));

  await bar(page, 'ST-310').click();
  // Now that the bar is selected, it is put away from the middle, so that only the selection can
  // explain why it stays.
  await scrollTo(bar(page, 'ST-310'), 200);
  await expectSteady(bar(page, 'ST-310'));
  await tool(page, 'Zoom in').click();

  const day = page.locator('.tier.bottom').first();
  // One step in turns a day of 22 pixels into 33. The step out is made while the chart is hidden,
  // and 22 after its return shows that it counted.
  await expect(day).toHaveCSS('width', '33px');
  await fromMenu(page, 'View', /Gantt/);
  await expect(chart(page)).toHaveCount(0);
  await tool(page, 'Zoom out').click();
  await fromMenu(page, 'View', /Gantt/);
  await expect(day).toHaveCSS('width', '22px');
});

test('no name above the chart is ever cut, wherever it is scrolled to', async ({ page }) => {
  await openWith(page, {});
  await tool(page, 'Zoom in').click();
  const seen = await chart(page).evaluate(async (pane) => {
    const { left, right } = pane.getBoundingClientRect();
    const cut: string[] = [];
    const first = new Set<string | null>();
    for (pane.scrollLeft = 0; pane.scrollLeft < 250; pane.scrollLeft += 9) {
      // Waits for a frame and a little longer, so that the headings are measured after they have
      // been drawn for the new position.
      await new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve, 20)));
      const cells = [...pane.querySelectorAll('.tier')].filter((cell) => {
        const box = cell.getBoundingClientRect();
        return box.right > left && box.left < right;
      });
      first.add(cells[0].textContent);
      for (const cell of cells) {
        // A range around the contents measures the text itself; the box of its element may be
        // wider or narrower than the name.
        const text = document.createRange();
        text.selectNodeContents(cell.firstElementChild!);
        const [name, box] = [text.getBoundingClientRect(), cell.getBoundingClientRect()];
        const isWhole = name.left >= Math.max(left, box.left) && name.right <= Math.min(right, box.right);
        // A heading may drop its name where there is no room, so an empty cell is fine; a name
        // that sticks out of its cell or the pane is not.
        if (cell.textContent && !isWhole) cut.push(cell.textContent);
      }
    }
    return { cut, first: [...first] };
  });
  // A set keeps the order in which its values first came. The list thus tells how the leftmost
  // heading shrinks as January leaves the view, until February takes over.
  expect(seen).toEqual({ cut: [], first: ['Jan 2026', 'Jan', 'J', '', 'Feb 2026'] });
});

test('each day is named, also where days are as narrow as their numbers allow', async ({ page }) => {
  // A day has 22 pixels at zoom 1, so 18 / 22 brings it to 18. The small extra keeps it just above
  // that limit: 22 × 0.8192 is about 18.02.
  await openWith(page, { timescale: 'day', zoom: 18 / 22 + 0.001 });
  const days = page.locator('.tier.bottom');
  await expect(days.first()).toHaveCSS('width', '18px');
  expect((await days.allTextContents()).slice(0, 31)).toEqual(Array.from({ length: 31 }, (_, day) => String(day + 1)));
});

test('baseline bars follow their switch, and a note shows only in its own project', async ({ page }) => {
  // Months count from zero in `Date.UTC`, so this is 2 March 2026. The two notes made from it
  // differ in their project, and the opened one is 100.
  const note = { date: Date.UTC(2026, 2, 2), activityId: null, color: '#0b2545', show: true };
  const texts = [
    { ...note, id: 'a', text: 'Ours', projectId: '100' },
    { ...note, id: 'b', text: 'Theirs', projectId: '200' },
  ];
  await openWith(page, { bars: { legend: true, texts } });
  await expect(page.locator('.p6g-text')).toHaveText(['Ours']);

  const legend = page.locator('.p6g-legend');
  await page.locator('.p6-blbtn').click();
  await expect(chartRow(page, 'ST-300').locator('.p6g-bl')).toHaveAttribute('title', 'Baseline 20-Apr-26 – 01-May-26');
  // MS-999 has a single date where ST-300 has a range, so both forms of the title are covered.
  await expect(chartRow(page, 'MS-999').locator('.p6g-bl')).toHaveAttribute('title', 'Baseline 19-Jun-26');
  await expect(legend).toContainText('Project Baseline');
  await page.locator('.p6-blbtn').click();
  await expect(page.locator('.p6g-bl')).toHaveCount(0);
  await expect(legend).not.toContainText('Project Baseline');
});

test('choosing "Fit to window" undoes a zoom, though it was chosen before', async ({ page }) => {
  // "Fit to window" is already the stored choice, so picking it changes no value; the zoom has to
  // be dropped because of the click itself.
  await openWith(page, { timescale: 'auto', zoom: 3 });
  const overhang = () => chart(page).evaluate((pane) => pane.scrollWidth - pane.clientWidth);
  // Shows first that the zoom really makes the chart wider than its pane. Otherwise the zero at
  // the end would prove nothing.
  await expect.poll(overhang).toBeGreaterThan(0);
  await fromMenu(page, 'View', 'Timescale…');
  await page.getByRole('radio', { name: 'Fit to window' }).click();
  await expect.poll(overhang).toBe(0);
});

test('a mistyped year leaves the chart readable, and the log leads to where it is corrected', async ({ page }) => {
  const { baselineInfo: _, ...schedule } = buildSampleProject('rc').schedule!;
  const activities = schedule.activities.map((activity) =>
    activity.code === 'ST-310' ? { ...activity, baselineFinish: at('4637-11-24 17:00') } : activity,
  );
  await page.addInitScript(() => {
    // The baseline finish is the second column, which is why the cell to correct is found at index
    // 1 below.
    localStorage['vantrel.p6.layout.v1'] ??=
      '{"columns": [{"id": "code"}, {"id": "blFinish"}], "bars": {"baseline": true}}';
  });
  await startInP6(page);
  await openProject(page, { ...schedule, activities });
  // The headings still show 2026, so one date in the year 4637 does not stretch the chart beyond
  // use.
  await expect(chart(page).locator('.tier.top')).toContainText(['2026']);

  await fromMenu(page, 'Tools', 'Schedule Log…');
  const section = page.locator('.log-section', { hasText: 'Dates decades away from all others (1)' });
  await expect(section).toContainText('ST-310 Roof Slab: baseline finish 24-Nov-4637');
  await section.getByRole('button', { name: 'select these' }).click();
  // Looked up anew at each use, through the row that the log's button has just selected; it needs
  // that row to stay selected during the edit.
  const planned = page.locator('.p6t-row.selected .p6t-td').nth(1);
  await planned.dblclick();
  await page.keyboard.type('22/5/26');
  await page.keyboard.press('Enter');
  await expect(planned).toHaveText('22-May-26');
  // The log is opened again after the correction, and the section has to be gone, since it had
  // listed this one date only.
  await fromMenu(page, 'Tools', 'Schedule Log…');
  await expect(page.getByRole('dialog')).not.toContainText('Dates decades away');
});
