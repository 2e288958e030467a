/*
 * Playwright tests that work the task sheet of the Microsoft Project layout as a user would, by
 * keys, mouse, clipboard and menus, and read the results from the page. A test starts either from
 * the sample building or from a small project built for it, and then shares one page through all
 * its steps, so a later step rests on where the earlier ones left the active cell and the
 * selection. Typing goes to the active cell through `typeCells`, whose closing key also decides
 * which cell comes next. Tests about delayed scheduling take over the page's clock, so that a run
 * falls in the middle of typing.
 */
import { expect, type Page, test } from '@playwright/test';
import { at, exampleAssignment, exampleProject, exampleResource } from '../src/core/schedule/example-project.fixture';
import {
  activeCell,
  cellEditor,
  choose,
  openBuildingInMsp,
  openProjectInMsp,
  ribbonTab,
  selected,
  sheet,
  taskCell,
  taskRow,
  taskRows,
  typeCells,
  undo,
} from './msp-screen';
import { failOnPageErrors, keepPrintDialogOpen, pressKeys } from './screen';

test.beforeEach(failOnPageErrors);

/**
 * Reads the names in the order of the rows, once and without waiting. Where rows may still be
 * changing, callers wrap it in `expect.poll`. The text of a summary row can hold more than its
 * name, which is why some checks below look for a part or an ending.
 */
const namesOf = (page: Page) => taskRows(page).locator('.msp-name').allInnerTexts();

test('tasks are typed below the last one, with their durations, links and resources, and indented', async ({
  page,
}) => {
  await openBuildingInMsp(page);
  // Control+ArrowDown stops at the last task, so one more ArrowDown is needed to reach the blank
  // row where typing adds a task.
  await pressKeys(page, 'Control+ArrowDown', 'ArrowDown');
  await typeCells(page, 'Finishes Enter', 'Paint Enter', 'Clean Tab', '3d Enter');
  // Enter after "3d" leaves the active cell in the Duration column of the blank row below Clean.
  // No task is there, so none is selected.
  await expect(selected(page)).toHaveText([]);
  // Two rows up from the blank row is Paint, still in the Duration column. Its "2w" comes out as
  // 10 days, at five working days a week.
  await pressKeys(page, 'ArrowUp', 'ArrowUp');
  await typeCells(page, '2w Enter');
  await pressKeys(page, 'ArrowDown');
  // Three Tabs lead from Duration over Start and Finish to Predecessors, and the Tab that ends the
  // link goes on to Resource Names.
  await pressKeys(page, 'ArrowUp', 'Tab', 'Tab', 'Tab');
  await typeCells(page, '20FS+1d Tab', 'Cleaners[50%] Enter');
  await expect(taskCell(page, 'Paint', 'Duration')).toHaveText('10 days');
  await expect(taskCell(page, 'Clean', 'Duration')).toHaveText('3 days');
  await expect(taskCell(page, 'Clean', 'Predecessors')).toHaveText('20FS+1 day');
  await expect(taskCell(page, 'Clean', 'Resource Names')).toHaveText('Cleaners[50%]');

  // From the blank row below Clean, two steps up reach Paint. Indenting it makes the row above,
  // Finishes, a summary task, which shows in its `aria-expanded`.
  await pressKeys(page, 'ArrowUp', 'ArrowUp', 'Alt+Shift+ArrowRight');
  await expect(taskRow(page, 'Finishes')).toHaveAttribute('aria-expanded', 'true');
  await expect(selected(page)).toHaveText(['Paint']);
});

test('a column is typed with the arrows and filled down, and Alt leads the chart through time', async ({ page }) => {
  await openBuildingInMsp(page);
  await taskCell(page, 'Excavation', 'Duration').click();
  // An arrow takes the text just as Enter does, and sets the direction: 7d goes into Excavation,
  // 8d into the row below, and ArrowUp returns to Excavation.
  await typeCells(page, '7d ArrowDown', '8d ArrowUp');
  await expect(taskCell(page, 'Pile Caps & Footings', 'Duration')).toHaveText('8 days');
  await expect(activeCell(page)).toHaveText('7 days');
  // The selection covers two rows, and the upper value fills the lower one: 8 days become 7.
  // Ground Floor Slab, just below the selection, has to keep its 10 days.
  await pressKeys(page, 'Shift+ArrowDown', 'Control+d');
  await expect(taskCell(page, 'Pile Caps & Footings', 'Duration')).toHaveText('7 days');
  await expect(taskCell(page, 'Ground Floor Slab', 'Duration')).toHaveText('10 days');

  const chart = page.getByRole('region', { name: 'Chart', exact: true });
  // The scroll position is read once, without a retry, so the chart must have moved by the time
  // the key press has been handled.
  const place = () => chart.evaluate((pane) => pane.scrollLeft);
  await pressKeys(page, 'Alt+ArrowRight');
  expect(await place()).toBeGreaterThan(0);
  await pressKeys(page, 'Alt+Home');
  expect(await place()).toBe(0);
});

test('a list from a spreadsheet becomes tasks below the last row, and cells of others', async ({ page, context }) => {
  await context.grantPermissions(['clipboard-read', 'clipboard-write']);
  // Writes straight to the system clipboard, past the sheet, as another program would.
  const copyElsewhere = (text: string) => page.evaluate((text) => navigator.clipboard.writeText(text), text);
  await openBuildingInMsp(page);
  await taskCell(page, 'Roof Slab', 'Task Name').click();
  // The sheet first copies a row of its own. The paste below must take the newer text on the
  // clipboard and not this row.
  await pressKeys(page, 'Control+c');
  // The first line names the columns, so the values find their places by it, and the lines after
  // it become new tasks. The 2w of Clean reads as 10 days.
  await copyElsewhere('Task Name\tDuration\r\nPaint\t3d\r\nClean\t2w\r\n');
  await pressKeys(page, 'Control+ArrowDown', 'ArrowDown', 'Control+v');
  await expect(taskCell(page, 'Clean', 'Duration')).toHaveText('10 days');
  // Without a line of column names, the values run down from the active cell: 4d into Paint, 5d
  // into Clean below it.
  await copyElsewhere('4d\r\n5d\r\n');
  await taskCell(page, 'Paint', 'Duration').click();
  await pressKeys(page, 'Control+v');
  await expect(taskCell(page, 'Paint', 'Duration')).toHaveText('4 days');
  await expect(taskCell(page, 'Clean', 'Duration')).toHaveText('5 days');
});

test('a row comes back from a spreadsheet with one cell changed, and the others undo nothing', async ({
  page,
  context,
}) => {
  await context.grantPermissions(['clipboard-read', 'clipboard-write']);
  await openBuildingInMsp(page);
  // Copies the row of Roof Slab, changes one text in the copy and pastes it over the same row. A
  // click on the ID takes the whole row, so dates and duration are all in the text. If `before` is
  // not in it, the text stays as it was and the expectation after the call fails.
  const pasteWith = async (before: string, after: string) => {
    await taskCell(page, 'Roof Slab', 'ID').click();
    await pressKeys(page, 'Control+c');
    // This function is sent to the browser and runs there, so it cannot see `before` and `after`
    // and gets them as an argument. `replace` with a string changes the first match alone.
    const change = async ([from, to]: string[]) =>
      navigator.clipboard.writeText((await navigator.clipboard.readText()).replace(from, to));
    await page.evaluate(change, [before, after]);
    await pressKeys(page, 'Control+v');
  };
  // The start moves by a week while the other cells of the text are still those from before the
  // move. They must neither pull the start back nor alter the 15 days.
  await pasteWith('Mon 11/05/26', 'Mon 18/05/26');
  await expect(taskCell(page, 'Roof Slab', 'Start')).toHaveText('Mon 18/05/26');
  await expect(taskCell(page, 'Roof Slab', 'Duration')).toHaveText('15 days');
  await pasteWith('15 days', '20 days');
  await expect(taskCell(page, 'Roof Slab', 'Duration')).toHaveText('20 days');

  // In groups it comes with its rows in the others, which are not those below it.
  await ribbonTab(page, 'View').click();
  await page.getByLabel('Group by', { exact: true }).selectOption('Resource');
  // Kept from before the paste, so that the comparison at the end shows that no row was added,
  // renamed or moved in any group.
  const names = await namesOf(page);
  await pasteWith('20 days', '25 days');
  await expect(taskCell(page, 'Roof Slab', 'Duration')).toHaveText('25 days');
  expect(await namesOf(page)).toEqual(names);
});

test('what is typed stays with its task when the rows are sorted by dates, and a scheduling run sorts that elsewhere', async ({
  page,
}) => {
  await page.clock.install();
  // Each task lasts one working day, on the 9th, 10th and 11th, so sorting by start gives A, B, C.
  const day = (date: string) => ({ start: at(`2026-03-${date} 08:00`), finish: at(`2026-03-${date} 17:00`) });
  const tasks = { A: { hours: 8, ...day('09') }, B: { hours: 8, ...day('10') }, C: { hours: 8, ...day('11') } };
  // Holds C at 11 March while a longer A pushes B past it. `as const` keeps the type of the
  // constraint a literal instead of a plain string.
  const started = { constraint: { type: 'start-on-or-after', date: at('2026-03-11 08:00') } } as const;
  await openProjectInMsp(
    page,
    exampleProject({ ...tasks, C: { ...tasks.C, ...started } }, ['A FS B'], {
      scheduleOptions: { autoSchedule: true },
    }),
  );
  await choose(page, 'View', 'Sort ▾', 'by Start Date');
  await taskCell(page, 'Activity A', 'Duration').click();
  // Pausing stops the page's timers, so the scheduling run cannot come before the "4" is typed.
  // The page's clock has gone on since it was installed and cannot be paused at a time already
  // past, hence the minute ahead.
  await page.clock.pauseAt(Date.now() + 60_000);
  await typeCells(page, '5d Enter');
  // Enter has moved on to the duration of B, and this opens its field with half a text. The two
  // seconds run by hand then let the scheduling happen around the open field.
  await page.keyboard.type('4');
  await page.clock.runFor(2000);
  await page.clock.resume();
  // With 5 days, A ends on Friday the 13th and B moves to Monday the 16th, behind C on the 11th.
  // The open field has to move along with B, or the "d" would complete a duration for C.
  await expect.poll(() => namesOf(page)).toEqual(['Activity A', 'Activity C', 'Activity B']);
  await typeCells(page, 'd Enter');
  await expect(taskCell(page, 'Activity B', 'Duration')).toHaveText('4 days');
  await expect(taskCell(page, 'Activity C', 'Duration')).toHaveText('1 day');
});

test('what is typed stays with its task also when that fails the filter meanwhile', async ({ page }) => {
  await page.clock.install();
  const critical = { critical: true, start: at('2026-03-09 08:00'), finish: at('2026-03-20 17:00') };
  // A and B take 10 + 1 days in a row and C takes 8, so A and B are critical at first. With A cut
  // to 2 days the chain is 3 days long, and C becomes the critical one.
  const tasks = { A: { hours: 80, ...critical }, B: { hours: 8, ...critical }, C: { hours: 64 } };
  await openProjectInMsp(page, exampleProject(tasks, ['A FS B']));
  await ribbonTab(page, 'View').click();
  await page.getByLabel('Filter', { exact: true }).selectOption({ label: 'Critical' });
  await expect.poll(() => namesOf(page)).toEqual(['Activity A', 'Activity B']);
  await taskCell(page, 'Activity A', 'Duration').click();
  await page.clock.pauseAt(Date.now() + 60_000);
  await typeCells(page, '2d Enter');
  await page.keyboard.type('4');
  await page.clock.runFor(2000);
  await page.clock.resume();
  // B no longer passes the filter, but stays in view as long as its field is open.
  await expect.poll(() => namesOf(page)).toEqual(['Activity C', 'Activity B']);
  await typeCells(page, 'd Enter');
  // Once the text is taken, B can go. Its 4 days make the chain 2 + 4 = 6 days, still shorter than
  // the 8 of C, so C alone remains critical.
  await expect.poll(() => namesOf(page)).toEqual(['Activity C']);
  await expect(taskCell(page, 'Activity C', 'Duration')).toHaveText('8 days');
  await page.getByLabel('Filter', { exact: true }).selectOption({ label: '[No Filter]' });
  await expect(taskCell(page, 'Activity B', 'Duration')).toHaveText('4 days');
});

test('a typed task ID means the task that had it on the screen before any edit, although dates have moved since', async ({
  page,
}) => {
  await page.clock.install();
  const from = (date: string) => ({ start: at(`${date} 08:00`), finish: at(`${date} 17:00`), hours: 8 });
  // Keeps C at 11 March when B is pushed behind it, so that an order by dates would put C in
  // second place.
  const held = { constraint: { type: 'start-on-or-after', date: at('2026-03-11 08:00') } } as const;
  const tasks = {
    A: from('2026-03-09'),
    B: from('2026-03-10'),
    C: { ...from('2026-03-11'), ...held },
    D: from('2026-03-12'),
  };
  await openProjectInMsp(page, exampleProject(tasks, ['A FS B']));
  await taskCell(page, 'Activity A', 'Duration').click();
  await page.clock.pauseAt(Date.now() + 60_000);
  // 15 working days from Monday 9 March end on Friday the 27th, so B starts on Monday the 30th,
  // later than C and D.
  await typeCells(page, '15d Enter');
  await taskCell(page, 'Activity D', 'Predecessors').click();
  // On the screen, 2 is the ID of B. The run that moves B comes between this key and Enter, and
  // the number must still mean B afterwards. The clock stays paused to the end, so the second run
  // also has to be let through by hand.
  await page.keyboard.type('2');
  await page.clock.runFor(2000);
  await page.keyboard.press('Enter');
  await page.clock.runFor(2000);
  await expect(taskCell(page, 'Activity B', 'Start')).toHaveText('Mon 30/03/26');
  await expect(taskCell(page, 'Activity D', 'Predecessors')).toHaveText('2');
  expect(await namesOf(page)).toEqual(['Activity A', 'Activity B', 'Activity C', 'Activity D']);
});

test('a cell that is opened and left changes nothing; a text that cannot be taken stays until Escape', async ({
  page,
}) => {
  await openBuildingInMsp(page);
  await page.getByRole('columnheader', { name: 'Add New Column' }).click();
  await pressKeys(page, 'a', 'a', 'Enter');
  await expect(page.getByRole('columnheader', { name: 'Act. Finish' })).toBeVisible();
  await taskCell(page, 'Level 1 Slab', 'Task Mode').click();
  // Eight rounds open and leave the cells from Task Mode to Resource Names, seven in all, and then
  // the added column, where the active cell reads NA.
  for (let column = 2; column < 10; column++) await pressKeys(page, 'F2', 'Tab');
  await expect(activeCell(page)).toHaveText('NA');
  // Within an open field the arrow moves the caret and not the active cell. The click on another
  // row then closes the field with its text unaltered.
  await pressKeys(page, 'F2', 'ArrowLeft');
  await taskCell(page, 'Roof Slab', 'Duration').click();
  // A disabled Undo is the proof that none of the fields opened and left was recorded as a change.
  await expect(undo(page)).toBeDisabled();

  // "x" is no duration, so Enter does not take it. The field keeps its text and the focus, and the
  // click on another row does not move the selection either.
  await typeCells(page, 'x Enter');
  await taskCell(page, 'Excavation', 'Duration').click();
  await expect(cellEditor(page)).toBeFocused();
  await expect(cellEditor(page)).toHaveValue('x');
  await expect(selected(page)).toHaveText(['Roof Slab']);
  await pressKeys(page, 'Escape');
  await expect(taskCell(page, 'Roof Slab', 'Duration')).toHaveText('15 days');
  // 3w is 15 days, which the task has already. An equal value in another spelling must not count
  // as a change.
  await typeCells(page, '3w Enter');
  await expect(undo(page)).toBeDisabled();
  // Enter went on to the summary task Envelope, so one more step is needed to reach a task whose
  // duration can be typed.
  await pressKeys(page, 'ArrowDown');
  await typeCells(page, '2w Enter');
  await expect(undo(page)).toBeEnabled();
});

test('the sheet waits until a text that cannot be taken is mended, or gone with its column', async ({ page }) => {
  await openBuildingInMsp(page);
  await taskCell(page, 'Excavation', 'Duration').click();
  await typeCells(page, 'x Enter');
  // Neither collapsing rows nor a double click elsewhere may take the focus from the field while
  // its text is refused.
  await taskRow(page, 'Substructure').getByRole('button', { name: 'Collapse' }).click();
  await taskCell(page, 'Roof Slab', 'Task Name').dblclick();
  await expect(cellEditor(page)).toBeFocused();

  await page.getByRole('button', { name: 'View', exact: true }).click();
  await page.getByRole('button', { name: 'Tables' }).click();
  // The Cost table does not have the column being typed into, so the field goes with it and the
  // sheet obeys again.
  await page.getByRole('menuitem', { name: 'Cost', exact: true }).click();
  // `taskCell` counts the columns of the Entry table, so under the Cost table the cell is found by
  // its name instead.
  await taskRow(page, 'Roof Slab').locator('.name').click();
  await pressKeys(page, 'ArrowUp');
  await expect(activeCell(page)).toHaveText('Level 2 Columns');
});

test('keys go on in the row that comes into the place of a deleted one, and undo leads back', async ({ page }) => {
  await openBuildingInMsp(page);
  await taskCell(page, 'Level 1 Columns', 'Task Name').click();
  // The first Delete brings Level 1 Slab into the place of Level 1 Columns, and the second removes
  // that too without any move in between.
  await pressKeys(page, 'Delete', 'Delete');
  await expect(selected(page)).toHaveText(['Level 2 Columns']);
  await pressKeys(page, 'Insert');
  await typeCells(page, 'New Enter');
  await expect
    .poll(async () => (await namesOf(page)).slice(5, 9))
    .toEqual([expect.stringContaining('Superstructure'), 'New', 'Level 2 Columns', 'Roof Slab']);
  // Three steps take back the name, the inserted row and the second deletion, so Level 1 Slab is
  // there again and selected. A fourth brings back the first deletion.
  await pressKeys(page, 'Control+z', 'Control+z', 'Control+z');
  await expect(selected(page)).toHaveText(['Level 1 Slab']);
  await pressKeys(page, 'Control+z');
  await expect(selected(page)).toHaveText(['Level 1 Columns']);
  await expect(activeCell(page)).toHaveText('Level 1 Columns');
});

test('summary tasks are selected and deleted with the tasks between, but never a forgotten one', async ({ page }) => {
  await openBuildingInMsp(page);
  await taskCell(page, 'Level 2 Columns', 'Task Name').click();
  await taskCell(page, 'External Walls Ground Floor', 'ID').click({ modifiers: ['Shift'] });
  await expect(selected(page)).toHaveText(['Level 2 Columns', 'Roof Slab', 'Envelope', 'External Walls Ground Floor']);
  // A Control click on a selected row takes it out of the selection: four rows become three.
  await taskCell(page, 'Roof Slab', 'Duration').click({ modifiers: ['Control'] });
  await expect(selected(page)).toHaveCount(3);
  // A press that is drawn over rows selects them as well.
  await taskCell(page, 'Excavation', 'Duration').hover();
  await page.mouse.down();
  await taskCell(page, 'Ground Floor Slab', 'Start').hover({ force: true });
  await page.mouse.up();
  await expect(selected(page)).toHaveText(['Excavation', 'Pile Caps & Footings', 'Ground Floor Slab']);

  await taskCell(page, 'Envelope', 'Task Name').click();
  await expect(selected(page)).toHaveText(['Envelope']);
  // Collapsing Envelope hides its tasks. It was selected before the step up to Roof Slab, and the
  // deletion that follows must not reach it or what it hides.
  await pressKeys(page, 'Alt+Shift+-');
  await expect(taskRow(page, 'External Walls Level 1')).toHaveCount(0);
  await pressKeys(page, 'ArrowUp', 'Shift+F10');
  await page.getByRole('menuitem', { name: 'Delete Task' }).click();
  await expect(taskRow(page, 'Roof Slab')).toHaveCount(0);
  await expect(taskRow(page, 'Envelope')).toBeVisible();
  await pressKeys(page, 'Control+a', 'Shift+F10');
  await page.getByRole('menuitem', { name: 'Delete Task' }).click();
  await pressKeys(page, 'Enter');
  await expect(taskRows(page)).toHaveCount(0);
  // With all tasks gone, typing must still find a row to begin with.
  await typeCells(page, 'Start again Enter');
  await expect(taskRows(page)).toHaveCount(1);
});

test('under a filter, what is shown is deleted and cut, and nothing else', async ({ page }) => {
  await openBuildingInMsp(page);
  // The full list is the measure for both rounds. The second depends on Control+z having restored
  // everything in the first.
  const whole = await namesOf(page);
  await ribbonTab(page, 'View').click();
  const filter = (label: string) => page.getByLabel('Filter', { exact: true }).selectOption({ label });
  for (const key of ['Delete', 'Control+x']) {
    await filter('Completed Tasks');
    await taskCell(page, 'Excavation', 'Task Name').click();
    const shown = await namesOf(page);
    await pressKeys(page, 'Control+a', key);
    // The filter is still on here, so this tells that nothing shown was spared. What was hidden is
    // checked after the filter is lifted.
    await expect(taskRows(page)).toHaveCount(0);
    await filter('[No Filter]');
    // Some of it is still to be done.
    const left = whole.filter((name) => !shown.includes(name) || name.endsWith('Superstructure'));
    await expect.poll(() => namesOf(page)).toEqual(left);
    // A single undo must bring back all rows, so deleting or cutting many tasks counts as one
    // step.
    await pressKeys(page, 'Control+z');
    await expect.poll(() => namesOf(page)).toEqual(whole);
  }
});

test('what is typed after a row was added names that row, also where a search would hide it', async ({ page }) => {
  await openBuildingInMsp(page);
  await taskCell(page, 'Level 2 Columns', 'Task Name').click();
  await page.locator('.msp-ribbon').getByRole('button', { name: 'Summary', exact: true }).click();
  await typeCells(page, 'Upper floors Enter');
  await expect(taskRow(page, 'Upper floors')).toBeVisible();
  await page.locator('.msp-find').fill('Slab');
  await taskCell(page, 'Roof Slab', 'Duration').click();
  await expect(taskRow(page, 'Level 2 Columns')).toHaveCount(0);
  // "Parapet" does not contain "Slab", so the search would hide the new row at once. That Level 2
  // Columns shows again means the search no longer narrows the rows.
  await pressKeys(page, 'Insert');
  await typeCells(page, 'Parapet Enter');
  for (const name of ['Parapet', 'Roof Slab', 'Level 2 Columns']) await expect(taskRow(page, name)).toBeVisible();
  // Joining the names with commas checks that the three rows are direct neighbours, in this order.
  expect((await namesOf(page)).join()).toContain('Level 2 Columns,Parapet,Roof Slab');

  // On its way through the rows of summary tasks, the active cell keeps to its column, and Enter goes on.
  await taskCell(page, 'Roof Slab', 'Duration').click();
  await pressKeys(page, 'ArrowDown', 'Enter');
  await typeCells(page, '3d Enter');
  await expect(taskCell(page, 'External Walls Ground Floor', 'Duration')).toHaveText('3 days');
});

test('commands never mean what a search hides, which leads to the task that it finds', async ({ page }) => {
  await openBuildingInMsp(page);
  await taskCell(page, 'Excavation', 'Task Name').click();
  await pressKeys(page, 'Control+f');
  await page.keyboard.type('Roof');
  await expect(selected(page)).toHaveText(['Roof Slab']);
  // Enter leads from the search box to the sheet, so that Delete removes a task and not a letter.
  // It must mean the task found, not Excavation, which was selected before the search.
  await pressKeys(page, 'Enter', 'Delete');
  await expect(taskRow(page, 'Roof Slab')).toHaveCount(0);
  await page.locator('.msp-find').fill('');
  await expect(taskRow(page, 'Excavation')).toBeVisible();
});

test('all tasks are printed on pages of whole rows, with the heads of the columns on each', async ({ page }) => {
  await keepPrintDialogOpen(page);
  const dates = { start: at('2026-03-09 08:00'), finish: at('2026-03-13 17:00') };
  const codes = Array.from({ length: 120 }, (_, place) => `A${place}`);
  // All tasks get the same dates, so each row has a bar, which the pairing of rows and bars by
  // position below relies on.
  await openProjectInMsp(page, exampleProject(Object.fromEntries(codes.map((code) => [code, dates]))));
  await pressKeys(page, 'Control+ArrowDown');
  // Renames the last task, Activity A119, right before printing, so the pages must already show
  // the latest edit.
  await typeCells(page, 'Hand over Enter');
  await pressKeys(page, 'Control+p');
  await expect(page.locator('body')).toHaveClass(/printing/);
  // Switches to the print styles before anything is measured, as the positions on the screen would
  // be others.
  await page.emulateMedia({ media: 'print' });
  const pages = await page.locator('.paper-sheet').evaluateAll((sheets) =>
    sheets.map((sheet) => {
      const rows = [...sheet.querySelectorAll('.msp-row')];
      // The legend stands below the rows, so its upper edge is the limit that a row must not cross
      // to count as whole.
      const bottom = sheet.querySelector('.msp-legend')!.getBoundingClientRect().top;
      const bars = [...sheet.querySelectorAll('.msp-bar[title]')].map((bar) => bar.getBoundingClientRect());
      return {
        title: sheet.querySelector('header')!.textContent,
        heads: [...sheet.querySelectorAll('.msp-th')].map((head) => head.textContent).filter(Boolean),
        names: rows.map((row) => row.querySelector('.msp-name')!.textContent),
        areRowsWhole: rows.every((row) => row.getBoundingClientRect().bottom <= bottom),
        areBarsLevel: rows.every((row, place) => {
          // This `bottom` is that of the row and hides the one of the sheet. A bar is level if it
          // lies strictly between the edges of the row at the same position.
          const { top, bottom } = row.getBoundingClientRect();
          return bars[place].top > top && bars[place].bottom < bottom;
        }),
      };
    }),
  );
  expect(pages.length).toBeGreaterThan(2);
  for (const printed of pages) {
    expect(printed).toMatchObject({ title: 'EX – Example', areRowsWhole: true, areBarsLevel: true });
    expect(printed.heads).toEqual(['ID', 'Task Name', 'Duration', 'Start', 'Finish']);
  }
  const names = codes.map((code) => `Activity ${code}`).with(-1, 'Hand over');
  // Sorting both sides leaves the order out of the comparison, but a task that is lost or printed
  // twice still fails it.
  expect(pages.flatMap((printed) => printed.names).toSorted()).toEqual(names.toSorted());
});

test('columns are added from a long list in a small window, sized, hidden and brought back', async ({ page }) => {
  const head = (name: string) => page.getByRole('columnheader', { name, exact: true });
  // Takes the place of the imported `choose` within this test, and clicks an entry of a menu that
  // is already open.
  const choose = (entry: string) => page.getByRole('menuitem', { name: entry, exact: true }).click();
  await page.setViewportSize({ width: 900, height: 500 });
  await openBuildingInMsp(page);
  await head('Add New Column ▾').press('Enter');
  await pressKeys(page, 'End');
  // The last entry of the list must be scrolled fully into view in the low window, not just in
  // part.
  await expect(page.getByRole('menuitem', { name: 'Work Variance' })).toBeInViewport({ ratio: 1 });
  await pressKeys(page, 'Enter');
  await expect(head('Work Variance')).toBeInViewport({ ratio: 1 });

  const grip = (await head('Work Variance').locator('.msp-grip').boundingBox())!;
  // The grip is held 2 pixels from its left edge and let go at 32, which makes the column 30
  // pixels wider, up to 116.
  await page.mouse.move(grip.x + 2, grip.y + 9);
  await page.mouse.down();
  await page.mouse.move(grip.x + 32, grip.y + 9, { steps: 2 });
  await page.mouse.up();
  await expect(head('Work Variance')).toHaveCSS('width', '116px');
  await head('Work Variance').click({ button: 'right' });
  await choose('Hide Column');
  await expect(head('Work Variance')).toHaveCount(0);

  await head('ID').press('Shift+F10');
  await choose('Hide Column');
  await expect(head('ID')).toHaveCount(0);
  // The head that had the focus is gone with its column, so the focus must pass to the sheet for
  // the keys to go on working.
  await expect(sheet(page)).toBeFocused();
  await head('Task Name').click({ button: 'right' });
  await expect(page.getByRole('menuitem', { name: 'Hide Column' })).toBeDisabled();
  await choose('Show All Columns');
  await expect(head('ID')).toBeVisible();
});

test('amounts of many figures are shown whole', async ({ page }) => {
  const cost = { budgetCost: 217_559_996, remainingCost: 217_559_996 };
  await openProjectInMsp(
    page,
    exampleProject({ A: { hours: 8 } }, [], {
      resources: [exampleResource('r')],
      assignments: [exampleAssignment('A', 'r', cost)],
    }),
  );
  await choose(page, 'View', 'Tables ▾', 'Cost');
  const amounts = taskRow(page, 'Activity A').getByText('217,559,996.00');
  await expect(amounts).toHaveCount(3);
  const widths = () => amounts.evaluateAll((cells) => cells.map((cell) => (cell as HTMLElement).offsetWidth));
  // Has to be measured before the style below lets the cells grow to the width of their text. Each
  // width from before must be at least the one needed after.
  const room = await widths();
  await page.addStyleTag({ content: '.msp-td { width: max-content !important }' });
  for (const [place, needed] of (await widths()).entries()) expect(room[place]).toBeGreaterThanOrEqual(needed);
});

test('notes keep their paragraphs when a letter of them is mended', async ({ page }) => {
  await openBuildingInMsp(page);
  await taskCell(page, 'Roof Slab', 'Task Name').click();
  await page.getByRole('columnheader', { name: 'Add New Column' }).click();
  await pressKeys(page, 'n', 'Enter');
  // `typeCells` splits at the last space, so the first text ends with Shift+Enter, which breaks
  // the line within the field, and Enter then takes both lines together.
  await typeCells(page, 'Crane on site Shift+Enter', 'from Mondy Enter');
  await expect(taskRow(page, 'Roof Slab').locator('.msp-td').last()).toHaveText('Crane on site from Mondy');
  // F2 puts the caret at the end of the text. One step left is before the "y", so typing "a" turns
  // "Mondy" into "Monday".
  await pressKeys(page, 'ArrowUp', 'F2', 'ArrowLeft');
  await typeCells(page, 'a Enter');
  await pressKeys(page, 'ArrowUp', 'F2');
  // The cell shows the note in one line, so the line break is looked for in the value of the
  // reopened field.
  await expect(cellEditor(page)).toHaveValue('Crane on site\nfrom Monday');
});
