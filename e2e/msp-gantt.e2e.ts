/*
 * Exercises the chart beside the sheet: dragging and splitting bars, the tracking view, which
 * dates the chart opens on, and what drives a task. Bars are found by the task name at the start
 * of their title, and pull drags them by a number of days turned into pixels. Results are mostly
 * read back from the sheet or the message line. Several tests build small plans with one stray
 * date far from the rest, to show that it does not decide what is in view.
 */
import { expect, type Locator, type Page, test } from '@playwright/test';
import { at, exampleProject } from '../src/core/schedule/example-project.fixture';
import { choose, message, openBuildingInMsp, openProjectInMsp, ribbonTab, taskCell, taskRow } from './msp-screen';
import { failOnPageErrors } from './screen';

test.beforeEach(failOnPageErrors);

const chart = (page: Page) => page.getByRole('region', { name: 'Chart', exact: true });
/** The bar of a task, or its parts. */
const bar = (page: Page, task: string) => chart(page).locator(`.msp-bar[title^="${task}"]`);
const says = (page: Page) => page.locator('.msp-status');
/**
 * Width of a calendar day at the zoom the chart starts with. Drags and click positions are
 * computed from it, so they would miss their dates after zooming.
 */
const pxPerDay = 12;

/** Presses a part of the chart, some pixels from its left end, and moves sideways without letting go. */
async function pull(part: Locator, days: number, from = 4): Promise<void> {
  const { mouse } = part.page();
  // Must come before measuring, because the box is given relative to the window and scrolling
  // would make it stale.
  await part.scrollIntoViewIfNeeded();
  const { x, y, height } = (await part.boundingBox())!;
  await mouse.move(x + from, y + height / 2);
  await mouse.down();
  // Ten days are 120 pixels to the right, and a negative number goes left. The button stays down,
  // so the caller has to release it.
  await mouse.move(x + from + days * pxPerDay, y + height / 2, { steps: 3 });
}

test('the date of a task follows its dragged bar, or the rule of the date says why not', async ({ page }) => {
  await openBuildingInMsp(page);
  const task = 'External Walls Ground Floor';
  const start = taskCell(page, task, 'Start');
  const finish = taskCell(page, task, 'Finish');
  // Calculated first, so that the drag begins from a known date.
  await page.keyboard.press('F9');
  await expect(start).toHaveText('Fri 24/04/26');

  // Ten calendar days, weekends included: Friday 24 April becomes Monday 4 May.
  await pull(bar(page, task), 10);
  await expect(page.locator('.msp-dragged-date')).toHaveText('Start: Mon 04/05/26');
  // The rows move up under the pointer; the drag stays with its task.
  await taskRow(page, 'Substructure').getByRole('button', { name: 'Collapse' }).dispatchEvent('click');
  await expect(taskRow(page, 'Excavation')).toHaveCount(0);
  await page.mouse.up();
  await expect(start).toHaveText('Mon 04/05/26');
  await expect(taskRow(page, task)).toHaveAttribute('aria-selected', 'true');

  await pull(bar(page, task).locator('[data-drag=resize]'), -3);
  await page.mouse.up();
  await expect(finish).toHaveText('Tue 19/05/26');
  // Thirty days back from 19 May would be 19 April, before the start on 4 May, so the drag is
  // refused and the finish stays.
  await pull(bar(page, task).locator('[data-drag=resize]'), -30);
  await page.mouse.up();
  await expect(says(page)).toContainText('The finish must be after the start.');
  await expect(finish).toHaveText('Tue 19/05/26');

  // The keys go on in the sheet, from the pressed task.
  await page.keyboard.press('Control+z');
  // Two undos are enough for the move and the resize; the refused drag left no step of its own.
  await page.keyboard.press('Control+z');
  await expect(start).toHaveText('Fri 24/04/26');
  await page.keyboard.press('ArrowDown');
  await expect(taskRow(page, 'External Walls Level 1')).toHaveAttribute('aria-selected', 'true');
});

test('a click in split mode interrupts a task, or says where it can', async ({ page }) => {
  await openBuildingInMsp(page);
  const task = 'External Walls Ground Floor';
  const split = page.getByRole('button', { name: 'Split Task' });
  await split.click();
  // Where it is done already.
  await bar(page, 'Level 1 Slab').click({ position: { x: pxPerDay, y: 4 } });
  // The refused click also ends split mode, so the button has to be pressed again for the next
  // try.
  await expect(says(page)).toContainText('Click inside the bar, away from its ends');
  await expect(split).toHaveAttribute('aria-pressed', 'false');

  await split.click();
  // Four days, or 48 pixels, into the bar, well away from its ends.
  await bar(page, task).click({ position: { x: 4 * pxPerDay, y: 4 } });
  // Both pieces carry the title of the task, so the one locator now finds two bars with a gap
  // between them.
  await expect(bar(page, task)).toHaveCount(2);
  await expect(chart(page).locator('.msp-split-gap')).toHaveCount(1);
});

test('the tracking view compares tasks with their baseline, at the dates that were in view until another task is sought', async ({
  page,
}) => {
  await openBuildingInMsp(page);
  await expect(chart(page).locator('.msp-baseline, .msp-bar.critical')).toHaveCount(0);
  const place = () => chart(page).evaluate((pane) => pane.scrollLeft);
  expect(await place()).toBe(0);
  // The assignment yields 800 whatever the pane could really scroll to, so the comparison after
  // the change of view demands exactly that position.
  const before = await chart(page).evaluate((pane) => (pane.scrollLeft = 800));
  await page.getByRole('button', { name: /^Gantt Chart ▾/ }).click();
  await page.getByRole('menuitem', { name: 'Tracking Gantt' }).click();
  await expect(chart(page).locator('.msp-baseline').first()).toBeVisible();
  await expect(chart(page).locator('.msp-bar.critical').first()).toBeVisible();
  await expect(
    chart(page)
      .locator('.msp-bar-text')
      .getByText(/^\d+%$/)
      .first(),
  ).toBeVisible();
  expect(await place()).toBe(before);

  // Excavation lies outside the dates kept in view, which gives Scroll to Task something to do.
  await expect(bar(page, 'Excavation')).not.toBeInViewport();
  await taskRow(page, 'Excavation').click();
  await page.getByRole('button', { name: 'Scroll to Task' }).click();
  await expect(bar(page, 'Excavation')).toBeInViewport();
});

test('the chart opens on the first bars in view, though some other date lies years before', async ({ page }) => {
  const week = { start: at('2026-03-09 08:00'), finish: at('2026-03-13 17:00') };
  // B has an actual start seven years before both bars. Opening at the earliest date of any kind
  // would leave an empty chart.
  await openProjectInMsp(page, exampleProject({ A: week, B: { ...week, actualStart: at('2019-03-04 08:00') } }));
  await expect(bar(page, 'Activity A')).toBeInViewport();
});

test('both charts open on the first tasks in sight, though one below them was done months before', async ({ page }) => {
  const later = { start: at('2026-11-02 08:00'), finish: at('2026-11-06 17:00'), wbsId: 'phase' };
  const [start, finish] = [at('2026-04-13 08:00'), at('2026-04-17 17:00')];
  const done = { start, finish, actualStart: start, actualFinish: finish, status: 'complete' } as const;
  // Makes T10 to T39 with seq 0 to 29, all in November. T99 follows with seq 30, below the rows in
  // sight.
  const tasks = Object.fromEntries(Array.from({ length: 30 }, (_, seq) => [`T${10 + seq}`, { ...later, seq }]));
  const wbs = [{ id: 'phase', parentId: null, code: 'P', name: 'Phase', seq: 0 }];
  // The order of the spreads counts: done comes last, so its April dates replace those of
  // November.
  const plan = exampleProject({ ...tasks, T99: { ...later, ...done, seq: 30 } }, [], { wbs });
  await openProjectInMsp(page, plan);
  await expect(bar(page, 'Activity T10')).toBeInViewport();
  await page.keyboard.press('Control+Alt+1');
  await page.getByRole('columnheader', { name: 'Activity ID' }).click();
  // Until it is zoomed in, this chart has room for the whole project.
  for (const tool of [...Array(4).fill('Zoom in'), ...Array(2).fill('Show/hide the Gantt chart')])
    await page.getByRole('button', { name: tool, exact: true }).click();
  // Hiding and showing the chart makes it choose its dates afresh, now that the zoom no longer
  // fits the whole project.
  await expect(page.locator('.p6g-row[data-code="T10"] .p6g-bar')).toBeInViewport();
});

test('a mistyped year costs nothing, and the whole project is brought into view', async ({ page }) => {
  const week = { start: at('2026-03-09 08:00'), finish: at('2026-03-13 17:00') };
  // The deadline is nine hundred years late, while both bars lie in the same week of March 2026.
  await openProjectInMsp(page, exampleProject({ A: { ...week, deadline: at('2926-03-13 17:00') }, B: week }));
  await expect(chart(page).locator('.msp-bar')).toHaveCount(2);
  // Drawing a scale up to 2926 would take far more elements than this. The bars are awaited first,
  // because a count does not wait.
  expect(await chart(page).locator('*').count()).toBeLessThan(300);
  await ribbonTab(page, 'View').click();
  await page.getByRole('button', { name: 'Entire Project' }).click();
  // The range is taken from the bars, so it starts in their month and not somewhere on the way to
  // the deadline.
  await expect(chart(page).locator('.tier.top').first()).toHaveText('Mar 2026');
  expect(await chart(page).evaluate((pane) => pane.scrollLeft)).toBe(0);
});

test('what drives a task is known before the first run, and a loop is told by task IDs and names', async ({ page }) => {
  const dates = { start: at('2026-03-09 08:00'), finish: at('2026-03-13 17:00') };
  const later = { start: at('2026-03-16 08:00'), finish: at('2026-03-20 17:00') };
  // A and B show the same dates, but B has just 8 hours of work. It is over long before Friday, so
  // A alone holds C to Monday 16 March.
  const plan = exampleProject({ A: dates, B: { ...dates, hours: 8 }, C: later }, ['A FS C', 'B FS C']);
  await openProjectInMsp(page, plan);
  await taskCell(page, 'Activity C', 'Task Name').click();
  await choose(page, 'Task', 'Inspect');
  await expect(message(page)).toContainText('Predecessors driving it: Activity A.');
  await choose(page, 'Format', 'Task Path ▾', 'Driving Predecessors');
  await expect(page.locator('.msp-bar.driving')).toHaveCount(1);

  await page.keyboard.press('F9');
  // The critical two are A and C, since B has days to spare.
  await expect(message(page)).toHaveText('Scheduled: finish 20-Mar-26, 2 critical tasks.');
  await taskCell(page, 'Activity A', 'Predecessors').click();
  // ID 3 is Activity C, which already follows A, so the new link closes a loop. B is no part of it
  // and is not named.
  await page.keyboard.type('3');
  await page.keyboard.press('Enter');
  await expect(message(page)).toContainText('Logic loop between: 1 Activity A, 3 Activity C');
});
