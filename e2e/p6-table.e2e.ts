/*
 * Works the activity table, and the chart beside it, by mouse and keyboard on a chain of 200
 * activities in two bands. Each test has openChain build the project in memory, open it as a file
 * and schedule it, so that dates exist before anything is clicked. The tests then act through
 * small locators such as cell and focusRow, which look their element up anew at each use, since
 * rows come and go in the document while the table scrolls. What must be there when the page
 * loads, a fake clock or stored preferences, is set up before openChain.
 */
import { expect, type Locator, type Page, test } from '@playwright/test';
import { at, exampleProject } from '../src/core/schedule/example-project.fixture';
import type { Schedule } from '../src/core/schedule/schedule';
import { chooseFile } from './files';
import { activityRow, activityRows, dialogButton, fromMenu, p6Status, startInP6 } from './p6-screen';
import { pressKeys } from './screen';

/** A chain of 200 activities from A100 on, the first of them under way, in two bands. */
async function openChain(page: Page, rest: Partial<Schedule> = {}): Promise<void> {
  // The codes run from A100 to A299. Index 149 is the last in W1, so the first band ends with A249
  // and the second starts with A250; many expectations below rest on this border.
  const codes = Array.from({ length: 200 }, (_, index) => `A${100 + index}`);
  const activities = Object.fromEntries(codes.map((code, index) => [code, { wbsId: index < 150 ? 'W1' : 'W2' }]));
  const started = {
    wbsId: 'W1',
    status: 'in-progress',
    actualStart: at('2026-03-02 08:00'),
    percentComplete: 40,
  } as const;
  const wbs = ['W1', 'W2'].map((id, seq) => ({ id, parentId: null, code: id, name: 'Wing', seq }));
  // The first link is A101 FS A102, as slice(2) starts at A102 and codes[index + 1] is the one
  // before it. A100 stays without links, so a change to its duration does not push the chain.
  const links = codes.slice(2).map((code, index) => `${codes[index + 1]} FS ${code}`);
  const schedule = exampleProject({ ...activities, A100: started }, links, { wbs, ...rest });
  const file = { name: 'chain.json', content: JSON.stringify({ format: 'vantrel-project', version: 2, schedule }) };
  await startInP6(page);
  await chooseFile(page, file, () => fromMenu(page, 'File', 'Open Project File…'));
  await expect(page.locator('.p6t-count')).toHaveText('200 of 200 activities');
  // F9 opens the dialog that the Schedule button belongs to. Waiting for the status keeps a test
  // from acting on rows that the run is still about to change.
  await page.keyboard.press('F9');
  await page.locator('.p6-dlg2-side').getByRole('button', { name: 'Schedule', exact: true }).click();
  await expect(p6Status(page)).toContainText('Scheduled');
}

/**
 * Positions of the cells within a row, counted from 0. The activity ID is at 0, and 3 is left out.
 */
const [name, duration, percent, start] = [1, 2, 4, 5];
const cell = (page: Page, code: string, column: number) => activityRow(page, code).locator('.p6t-td').nth(column);
const editor = (page: Page) => page.locator('.cell-edit');
const focusRow = (page: Page) => page.locator('.p6t-row.focus');
const header = (page: Page, title: string) => page.locator('.p6t-th').filter({ hasText: title });
const choose = (page: Page, entry: string) => page.getByRole('menuitem', { name: entry, exact: true }).click();
const topOf = async (element: Locator) => (await element.boundingBox())!.y;

test('a band has its own menu; beside what has one, only fields open that of the browser', async ({ page }) => {
  await openChain(page);
  // A bubbling event reaches the window last, so defaultPrevented tells by then whether the page
  // has taken the right click for itself. The handle keeps the array in the page, where it goes on
  // filling until it is read at the end.
  const byBrowser = await page.evaluateHandle(() => {
    const seen: boolean[] = [];
    window.addEventListener('contextmenu', ({ defaultPrevented }) => seen.push(!defaultPrevented));
    return seen;
  });
  for (const pane of ['.p6t', '.p6g-pane']) {
    await page.locator(`${pane} .band`).first().click({ button: 'right' });
    await choose(page, 'Collapse');
    await expect(activityRows(page).first()).toContainText('A250');
    await page.locator(`${pane} .band`).first().click({ button: 'right' });
    await choose(page, 'Expand');
    await expect(activityRows(page).first()).toContainText('A100');
  }
  for (const place of ['.p6-layoutbar', '.p6-status', '.p6-lower', '.p6-find']) {
    await page.locator(place).click({ button: 'right', position: { x: 3, y: 3 } });
    await expect(page.getByRole('menu')).toHaveCount(0);
  }
  // Two right clicks in each of two panes and three on plain places make seven that the browser's
  // menu is kept from. The search field comes last and is the one that gets it.
  expect(await byBrowser.jsonValue()).toEqual([...Array(7).fill(false), true]);
});

test('the keys walk the rows and cells, and table and chart stay level down to the last row', async ({ page }) => {
  await openChain(page);
  await cell(page, 'A101', name).click();
  // Enter opens the duration, and Tab commits the 7 and goes on to the next cell. The 3 typed
  // there is dropped by Escape, so that cell reads 7 as well.
  await pressKeys(page, 'ArrowRight', 'Enter', '7', 'Tab', '3', 'Escape');
  await expect(activityRow(page, 'A101').locator('.p6t-td')).toContainText(['A101', 'Activity A101', '7', '7']);
  await pressKeys(page, 'Shift+ArrowDown', 'Shift+ArrowDown', 'Shift+F10');
  await expect(page.getByRole('menuitem', { name: 'Delete 3 Activities' })).toBeVisible();
  await choose(page, 'Link Activities');
  await choose(page, 'Link SS');
  await expect(page.locator('.p6t')).toBeFocused();
  // End goes to the last row, where a difference in height between the two panes would show. They
  // are level when the selected chart row and the focused table row have the same top.
  await pressKeys(page, 'End');
  await expect(focusRow(page)).toContainText('A299');
  await expect(focusRow(page)).toBeInViewport({ ratio: 0.9 });
  expect(await topOf(page.locator('.p6g-row.selected'))).toBe(await topOf(focusRow(page)));
  // Of the 200 rows, just those around the visible part are in the document. A locator for a row
  // far away therefore finds nothing until the table is scrolled there.
  expect(await activityRows(page).count()).toBeLessThan(60);

  // Both panes have moved by the time the wheel's event has been heard.
  const offsets = await page.evaluateHandle(() => {
    const seen: number[] = [];
    const panes = [...document.querySelectorAll('.p6t-pane, .p6g-pane')];
    // Both panes are measured against the first one's position, so [-130, -130] also proves that
    // they were level before the wheel turned.
    const before = panes[0].scrollTop;
    window.addEventListener('wheel', () => seen.push(...panes.map((pane) => pane.scrollTop - before)));
    return seen;
  });
  await page.mouse.wheel(0, -130);
  await expect.poll(() => offsets.jsonValue()).toEqual([-130, -130]);

  await page.locator('.p6-find').fill('a120');
  await expect(activityRow(page, 'A120')).toBeInViewport();
  await page.locator('.p6-find').fill('nothing');
  await expect(page.getByText('No activity matches')).toBeVisible();
  await page.locator('.p6-find').fill('');
  await expect(focusRow(page)).toBeInViewport();
  await pressKeys(page, 'Enter', 'Home');
  await page.locator('.p6t-row.band', { hasText: 'W1' }).click();
  await expect(activityRows(page).first()).toContainText('A250');
});

test('single bands are closed and opened by key, and the focus goes on from a closed one', async ({ page }) => {
  await openChain(page);
  const lastBand = page.locator('.p6t-row.band', { hasText: 'W2' });
  // Closing W2 from its last row moves the focus to the band itself. ArrowUp then lands on A249,
  // the row just above it.
  await pressKeys(page, 'End', '-');
  await expect(lastBand).toBeInViewport();
  await pressKeys(page, 'ArrowUp');
  await expect(focusRow(page)).toContainText('A249');
  await pressKeys(page, '-');
  await expect(activityRows(page)).toHaveCount(0);
  // The first plus opens W1 and returns to A249, while W2 stays closed. It takes a second one to
  // open W2.
  await pressKeys(page, '+');
  await expect(focusRow(page)).toContainText('A249');
  await expect(lastBand).toHaveAttribute('aria-expanded', 'false');
  await pressKeys(page, '+');
  await expect(lastBand).toHaveAttribute('aria-expanded', 'true');
});

test('the splitter follows the pointer between its limits, without a dead way back', async ({ page }) => {
  await openChain(page);
  const pane = page.locator('.p6t-pane');
  // Looks up the splitter's place before each pull, so dx counts from where it really stands and
  // not from where the last pull let go.
  const drag = async (dx: number) => {
    const { x, y } = (await page.locator('.p6t-split').boundingBox())!;
    await page.mouse.move(x + 2, y + 90);
    await page.mouse.down();
    await page.mouse.move(x + 2 + dx, y + 90, { steps: 3 });
    await page.mouse.up();
    return (await pane.boundingBox())!.width;
  };
  expect(await drag(-750)).toBe(160);
  const widest = await drag(1000);
  expect(widest).toBeGreaterThan(600);
  // The pull by 1000 went beyond the limit. Had the surplus been kept, the first pixels of the way
  // back would move nothing; instead 50 to the left make the pane exactly 50 narrower.
  expect(await drag(-50)).toBe(widest - 50);
});

test('what is being typed survives scrolling and a scheduling run that sorts its row away', async ({ page }) => {
  // The clock has to be in place before the page loads, or the page's timers would run on real
  // time.
  await page.clock.install();
  await openChain(page, { scheduleOptions: { autoSchedule: true } });
  await header(page, 'Finish').click();
  await cell(page, 'A100', duration).click();
  // With the time standing still, no scheduling run can start between two keys. The moment lies a
  // minute ahead because pauseAt moves the clock forward, not back.
  await page.clock.pauseAt(Date.now() + 60_000);
  // The 400 goes into the cell right of the duration. Each Shift+Tab steps one cell to the left,
  // so the second one ends in the name, whose editor is then open.
  await pressKeys(page, 'ArrowRight', 'F2', '4', '0', '0', 'Shift+Tab', 'Shift+Tab');
  await page.keyboard.type('Long ');
  // Lets the run that was waiting take place in the middle of the typing. A100 now finishes much
  // later and sorts down; that A101 is gone from the document shows that the table has followed
  // the editor.
  await page.clock.runFor(1000);
  await page.clock.resume();
  await expect(activityRow(page, 'A101')).toHaveCount(0);
  await expect(editor(page)).toBeInViewport();
  await page.keyboard.type('lead ');

  // Scrolls the edited row far out of sight. The text typed next must still reach its editor, or
  // the name would lack its last word.
  await page.mouse.wheel(0, -3000);
  await expect(activityRow(page, 'A101')).toBeVisible();
  await page.keyboard.type('item');
  await pressKeys(page, 'Enter');
  await expect(cell(page, 'A100', name)).toHaveText('Long lead item');
  await expect(focusRow(page)).toBeInViewport();
  await expect(page.locator('.p6t')).toBeFocused();
  await pressKeys(page, 'Control+z');
  await expect(cell(page, 'A100', name)).toHaveText('Activity A100');
});

test('a value that cannot be read changes nothing, and leaving the editor commits', async ({ page }) => {
  await openChain(page);
  await cell(page, 'A100', percent).dblclick();
  // Neither 1e nor 5 can be read where it is typed. Tab goes on from the percentage to the start,
  // so the message in the status is the later of the two.
  await pressKeys(page, '1', 'e', 'Tab', '5', 'Enter');
  await expect(p6Status(page)).toContainText('Start of A100 is unchanged');
  await expect(cell(page, 'A100', percent)).toHaveText('40%');
  await expect(cell(page, 'A100', start)).toHaveText('02-Mar-26 A');

  await cell(page, 'A100', start).dblclick();
  // Day and month are the same, so the text means 3 March in either order.
  await page.keyboard.type('3/3/26');
  await cell(page, 'A105', name).click();
  await expect(cell(page, 'A100', start)).toHaveText('03-Mar-26 A');
  await expect(focusRow(page)).toContainText('A105');

  // The X is still in the open editor when the menu is clicked. That it is committed first shows
  // in the undo entry, which already names the change.
  await pressKeys(page, 'F2', 'X');
  await page.getByRole('menuitem', { name: 'Edit', exact: true }).click();
  await choose(page, 'Undo Edit Activity Name of A105');
  await expect(cell(page, 'A105', name)).toHaveText('Activity A105');
  await expect(page.locator('.p6t')).toBeFocused();
});

test('an editor whose row is filtered away does not come back', async ({ page }) => {
  await openChain(page);
  await cell(page, 'A102', name).dblclick();
  // By script, as a tour does: the editor keeps the focus.
  await page.locator('.p6-layoutbar select').selectOption('in-progress');
  // A100 is the one activity under way, so the filter takes the row of A102 away together with its
  // open editor.
  await expect(activityRows(page)).toHaveCount(1);
  await page.locator('.p6-layoutbar select').selectOption('all');
  await expect(cell(page, 'A102', name)).toHaveText('Activity A102');
  await expect(editor(page)).toHaveCount(0);
});

test('headers sort, move, size, rename and hide their columns', async ({ page }) => {
  await openChain(page);
  await header(page, 'Activity ID').click();
  await header(page, 'Activity ID').click();
  // The second click on Activity ID has turned it to descending. Shift adds Finish as a second key
  // instead of replacing the first. Bands keep their order, so the top row is A249, the highest
  // code in W1.
  await header(page, 'Finish').click({ modifiers: ['Shift'] });
  await expect(page.locator('.p6t-sort')).toHaveText(['▼1', '▲2']);
  await expect(activityRows(page).first()).toContainText('A249');

  await header(page, 'Finish').dragTo(header(page, 'Activity Name'));
  await expect(page.locator('.p6t-title').nth(1)).toHaveText('Finish');

  const { width: before } = (await header(page, 'Finish').boundingBox())!;
  // Pulls the grip 40 pixels to the right and leaves the button down, so that the caller decides
  // between Escape, which restores the width, and letting go, which keeps it.
  const pullGrip = async () => {
    const grip = (await header(page, 'Finish').locator('.p6t-grip').boundingBox())!;
    await page.mouse.move(grip.x + 2, grip.y + 9);
    await page.mouse.down();
    await page.mouse.move(grip.x + 42, grip.y + 9);
    await expect(header(page, 'Finish')).toHaveCSS('width', `${before + 40}px`);
  };
  await pullGrip();
  await pressKeys(page, 'Escape');
  await page.mouse.up();
  await expect(header(page, 'Finish')).toHaveCSS('width', `${before}px`);
  await pullGrip();
  await page.mouse.up();
  // Letting go of the grip must not count as a click on the header, which would change the sort
  // order.
  await expect(page.locator('.p6t-sort')).toHaveText(['▼1', '▲2']);

  await header(page, 'Finish').click({ button: 'right' });
  await choose(page, 'Rename Column Title…');
  await page.keyboard.type('Done by');
  await pressKeys(page, 'Enter');
  await expect(header(page, 'Done by')).toHaveCSS('width', `${before + 40}px`);
  await header(page, 'Done by').press('Shift+F10');
  // The menu calls the column by its own title, not by the new one.
  await choose(page, 'Hide Finish');
  await expect(header(page, 'Done by')).toHaveCount(0);
  await expect(page.locator('.p6t')).toBeFocused();
});

test('columns are as wide as their texts, but stay as they are while something is typed', async ({ page }) => {
  // A text is cut when it needs more width than its cell has. Returning the texts rather than a
  // count lets a failure show which ones.
  const cutTexts = () =>
    page
      .locator('.p6t-td, .p6t-indented > :last-child')
      .evaluateAll((cells) =>
        cells.filter((cell) => cell.scrollWidth > cell.clientWidth).map((cell) => cell.textContent),
      );
  // The set holds the distinct left edges of the IDs; a single one means that they line up.
  const startsOfIds = () =>
    page
      .locator('.p6t-row.act .p6t-indented > :last-child')
      .evaluateAll((ids) => [...new Set(ids.map((id) => id.getBoundingClientRect().left))]);
  await page.addInitScript(() => {
    // Long dates with a time make wide texts. The script runs at each load, and ??= leaves
    // preferences alone that are already stored.
    localStorage['vantrel.p6.prefs.v1'] ??= JSON.stringify({ dateFormat: 'dd-Mmm-yyyy', showTime: true });
  });
  await openChain(page);
  await activityRow(page, 'A100').click();
  await pressKeys(page, 'ControlOrMeta+a');
  await fromMenu(page, 'Edit', 'Renumber Activity IDs…');
  await page.getByLabel('Prefix').fill('P1EWCC-PWP01-');
  await dialogButton(page, 'OK').click();
  await expect(activityRows(page).first()).toContainText('P1EWCC-PWP01-');
  await expect.poll(cutTexts).toEqual([]);
  expect(await startsOfIds()).toHaveLength(1);

  const widthOfIds = async () => (await header(page, 'Activity ID').boundingBox())!.width;
  const before = await widthOfIds();
  await activityRows(page).first().click();
  const field = page.locator('.p6-lowerbody').getByLabel('Activity ID');
  await field.fill('P1EWCC-PWP01-PHASE2-A1000');
  await expect(activityRows(page).first()).toContainText('PHASE2');
  // The longer ID is in the table by now, but the column waits for the field to lose the focus, so
  // that nothing shifts under the typing.
  expect(await widthOfIds()).toBe(before);
  await field.blur();
  await expect.poll(widthOfIds).toBeGreaterThan(before);
  await expect.poll(cutTexts).toEqual([]);

  // A width of the layout's own holds, and the tooltip tells what it cuts.
  const grip = header(page, 'Activity ID').locator('.p6t-grip');
  const { x, y } = (await grip.boundingBox())!;
  await page.mouse.move(x + 2, y + 9);
  await page.mouse.down();
  // From x + 2 to x - 98 the column gets 100 pixels narrower, which cuts the longest ID. A double
  // click on the grip below fits it to its texts again.
  await page.mouse.move(x - 98, y + 9);
  await page.mouse.up();
  await activityRows(page).first().locator('.p6t-td').first().hover();
  await expect(page.getByTitle('P1EWCC-PWP01-PHASE2-A1000')).toBeVisible();
  expect(await startsOfIds()).toHaveLength(1);
  await grip.dblclick();
  await expect.poll(cutTexts).toEqual([]);
});
