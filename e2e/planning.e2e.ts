/*
 * Drives the planning side of the application in a browser, from an imported file to edited,
 * scheduled and saved work. The tests build most of their files from shared example tables, hand
 * them to the file chooser, then act through keys, tabs and fields and read the outcome in the
 * status line, the rows and the details. Each test opens the application afresh, so none relies on
 * what another left behind. Dates stay as imported until F9 runs the schedule, unless the project
 * asks for a run after each edit, so the order of edit, F9 and check matters.
 */
import { expect, type Locator, type Page, test } from '@playwright/test';
import { at, exampleProject } from '../src/core/schedule/example-project.fixture';
import { writeMspXml } from '../src/interchange/mspdi/write-schedule';
import { bridgeTables, exampleTables, exampleXer, xerText } from '../src/interchange/xer/example-file.fixture';
import { bridge, chooseFile, fromFileMenu, projectFile } from './files';
import { failOnPageErrors, row, status, stopDate, tab } from './screen';

/**
 * Fits both the button of the empty start page and the entry of the File menu, whose names begin
 * with the same words.
 */
const importSchedule = /^Import schedule/;

/**
 * Waits for a row of the imported schedule before it returns, because the import goes on after the
 * file is chosen and the callers act on rows at once.
 */
async function openBridge(page: Page) {
  await page.goto('/');
  await chooseFile(page, bridge, fromFileMenu(page, importSchedule));
  await expect(row(page, 'Drive piles')).toBeVisible();
}

test.beforeEach(failOnPageErrors);

test('a schedule is imported, scheduled, edited, saved and opened again', async ({ page }) => {
  await page.goto('/');
  const start = page.getByRole('button', { name: importSchedule });
  await chooseFile(page, { name: 'two projects.xer', content: exampleXer }, () => start.click());
  const question = page.getByRole('dialog');
  await expect(question).toContainText('This XER has 2 projects. Enter the number to import:');
  await expect(question).toContainText('2. ROAD – Access road');
  // OK is pressed without typing a number, so this also checks the answer that the dialog offers
  // by itself: it leads to BRIDGE, not to ROAD.
  await question.getByRole('button', { name: 'OK' }).click();
  await expect(status(page)).toHaveText(
    'Imported BRIDGE (P6): 3 tasks, 2 relationships, 3 resources. Data date 09-Mar-26. ' +
      'Not shown here, but kept for the export: 1 issue, 1 resource user field.',
  );

  // In the file this task runs from 12-Mar-26 to 18-Mar-26, as the logic loop test below sees it.
  // The run moves it to 16-Mar-26 to 20-Mar-26, which agrees with the +2d of the status.
  await page.keyboard.press('F9');
  await expect(status(page)).toHaveText(
    'Scheduled: finish 20-Mar-26 (+2d), 1 critical task, 2 warnings. See the Check tab.',
  );
  // The text of a row joins its cells without a space, so start and finish are expected as one
  // string.
  await expect(row(page, 'Pour pile caps')).toContainText('16-Mar-2620-Mar-26');

  await row(page, 'Pour pile caps').click();
  await tab(page, 'Task').click();
  // Seven working days from Monday 16 March are the five up to Friday the 20th, then the 23rd and
  // the 24th. That gives the finish expected after the next F9.
  await page.getByLabel('Original duration (days)').fill('7');
  await expect(page.getByText('The schedule has been edited.')).toBeVisible();
  await page.keyboard.press('F9');
  await tab(page, 'Gantt').click();
  await expect(row(page, 'Pour pile caps')).toContainText('24-Mar-26');

  // One undo brings back 20-Mar-26 although F9 ran after the edit: the computed dates belong to
  // the edit and are no step of their own. The remaining duration, which the edit changed along
  // with the original one, returns in the same step.
  await page.keyboard.press('Control+z');
  await expect(status(page)).toContainText('Undid: Edit original duration hours, remaining duration hours of A1010');
  await expect(row(page, 'Pour pile caps')).toContainText('20-Mar-26');
  await page.keyboard.press('Control+y');
  await expect(row(page, 'Pour pile caps')).toContainText('24-Mar-26');

  // The reload empties the application, which the heading proves, so the finish of 24-Mar-26 seen
  // at the end can come from nothing but the saved file.
  const saved = await projectFile(page);
  expect(saved.name).toBe('BRIDGE.vantrel.json');
  await page.reload();
  await expect(page.getByRole('heading', { name: 'No schedule loaded.' })).toBeVisible();
  await chooseFile(page, saved, fromFileMenu(page, /^Open project file/));
  await expect(status(page)).toHaveText('Opened project (0 links). Load the 3D model to see links.');
  await expect(row(page, 'Pour pile caps')).toContainText('24-Mar-26');
});

test('a project is started from nothing under a name of its own', async ({ page }) => {
  await page.goto('/');
  await page.getByRole('button', { name: 'New project' }).click();
  await page.getByRole('dialog').getByRole('textbox').fill('Sports hall');
  await page.keyboard.press('Enter');
  await tab(page, 'Task').click();
  await page.getByRole('button', { name: '+ New task' }).click();
  await page.keyboard.press('F9');
  await tab(page, 'Gantt').click();
  await expect(row(page, 'New task')).toBeVisible();
  await page.getByRole('button', { name: 'Save', exact: true }).click();
  await expect(status(page)).toContainText('Saved Sports hall to');

  // Whoever presses Enter too soon keeps the work.
  await tab(page, 'Task').click();
  // Adds a task after the save, so there is unsaved work to lose when a new project is asked for.
  await page.getByRole('button', { name: '+ New task after this' }).click();
  await fromFileMenu(page, 'New project')();
  await page.keyboard.press('Enter');
  await expect(page.getByRole('dialog')).toBeHidden();
  await tab(page, 'Gantt').click();
  // Counts the saved task and the one added since. A new project in their place would give 0.
  await expect(row(page, 'New task')).toHaveCount(2);
});

test('what cannot be read ends in one sentence and changes nothing', async ({ page }) => {
  await openBridge(page);
  // Takes TASK out and keeps the other tables, PROJECT among them, so the reader gets as far as
  // the project and can name BRIDGE in its sentence.
  const { TASK, ...withoutTasks } = bridgeTables;
  const photo = Buffer.from([0xff, 0xd8, 0xff, 0xe0, 0, 16, 0x4a, 0x46, 0x49, 0x46, 0, 1, 0x25, 0x54, 9, 10, 0, 0xff]);
  const noProject = 'Schedule import failed: No PROJECT table found. Is this a P6 XER export?';
  // Empty and binary content end in the same sentence, as neither has a PROJECT table. The third
  // file is the head of a good one, so its missing end is what gets reported.
  const files: [content: string | Buffer, sentence: string][] = [
    ['', noProject],
    [photo, noProject],
    [exampleXer.slice(0, 3000), 'Schedule import failed: The file ends too early, so a part of it is missing.'],
    [xerText(withoutTasks), 'Schedule import failed: The file holds no tasks of BRIDGE.'],
  ];
  // The bridge stays loaded throughout: its row has to be there after each refusal, which shows
  // that a failed import replaces nothing.
  for (const [content, sentence] of files) {
    await chooseFile(page, { name: 'a.xer', content }, fromFileMenu(page, importSchedule));
    await expect(status(page)).toContainText(sentence);
    await expect(row(page, 'Drive piles')).toBeVisible();
  }
  // This text does parse and names the right format, so the refusal comes from the check of the
  // schedule inside, where the one activity has no fields.
  const notJson = { name: 'a.json', content: '{"format":"vantrel-project","schedule":{"activities":[{}]}}' };
  await chooseFile(page, notJson, fromFileMenu(page, /^Open project file/));
  await expect(status(page)).toContainText('Could not open project: The schedule in the file is damaged');
  // The example file holds two projects and therefore asks for a number. Cancelling that question
  // must leave the loaded schedule in place as well.
  await chooseFile(page, { name: 'a.xer', content: exampleXer }, fromFileMenu(page, importSchedule));
  await page.getByRole('dialog').getByRole('button', { name: 'Cancel' }).click();
  await expect(status(page)).toHaveText('Import cancelled.');
  await expect(row(page, 'Drive piles')).toBeVisible();
});

test('a file without calendars is scheduled on the standard week, a logic loop is named', async ({ page }) => {
  await page.goto('/');
  const { CALENDAR, ...withoutCalendars } = bridgeTables;
  // Makes A1010 a predecessor of A1000. The tables already link the two the other way round, so
  // they now wait for each other.
  const back = { task_pred_id: '9', task_id: '1000', pred_task_id: '1001', pred_type: 'PR_FS' };
  const tables = { ...withoutCalendars, TASKPRED: [...bridgeTables.TASKPRED, back] };
  await chooseFile(page, { name: 'a.xer', content: xerText(tables) }, fromFileMenu(page, importSchedule));
  await expect(status(page)).toContainText('It has no calendars, so the standard five-day week applies.');
  await page.keyboard.press('F9');
  await expect(status(page)).toHaveText('Logic loop between: A1000, A1010');
  await expect(page.getByRole('tabpanel', { name: 'Check' })).toContainText('Logic loop between: A1000, A1010');
  // These are still the dates of the file: a run that meets a loop reports it and moves nothing.
  await expect(row(page, 'Pour pile caps')).toContainText('12-Mar-2618-Mar-26');

  await row(page, 'Drive piles').click();
  await tab(page, 'Task').click();
  // A1000 is now linked with A1010 in both directions, so two buttons carry this name and a plain
  // click would be refused as ambiguous. Removing either link opens the loop.
  await page.getByRole('button', { name: 'Remove the link with A1010' }).first().click();
  await page.keyboard.press('F9');
  await expect(status(page)).toContainText('Scheduled: finish 20-Mar-26');
});

test('the Gantt pane folds, filters, zooms and moves its date', async ({ page }) => {
  await openBridge(page);
  await row(page, 'FND Foundations').click();
  await expect(row(page, 'Drive piles')).toBeHidden();
  await page.getByPlaceholder('Filter tasks…').fill('a1000');
  // A single pattern demands a single matching row, so the summary row has to be gone too. The
  // filter ignores case and finds the task although its group is folded.
  await expect(page.locator('.gantt-row')).toHaveText(/^A1000Drive piles/);
  await page.getByPlaceholder('Filter tasks…').fill('');
  // The row was folded away before the filter was used, so it takes the plus key on the pane to
  // bring it back once the filter is empty.
  await page.locator('.gantt-body').press('+');
  await expect(row(page, 'Drive piles')).toBeVisible();

  const bar = page.locator('.bar.summary').first();
  // A function, not a value, because the bar has to be measured again after the zoom. A bar of 300
  // pixels, for example, must grow beyond 420.
  const width = async () => (await bar.boundingBox())!.width;
  const fitted = await width();
  await page.getByRole('button', { name: 'Zoom in' }).click();
  expect(await width()).toBeGreaterThan(1.4 * fitted);

  const date = page.locator('.gantt-now');
  // The keys reach the pane only while it has the focus. Home goes to 02-Mar-26 and Shift with the
  // arrow adds a week, giving 09-Mar-26, while the down arrow moves the selected row instead.
  await page.locator('.gantt-body').focus();
  await page.keyboard.press('Home');
  await expect(date).toHaveAttribute('title', 'Focus date 02-Mar-26');
  await page.keyboard.press('Shift+ArrowRight');
  await expect(date).toHaveAttribute('title', 'Focus date 09-Mar-26');
  await page.keyboard.press('ArrowDown');
  await expect(page.getByRole('row', { selected: true })).toContainText('A1020');
});

test('finished work that a file calls critical looks finished', async ({ page }) => {
  await page.goto('/');
  // Both tasks share their dates and are critical, so progress is the one thing in which A and B
  // differ. F9 is not pressed, which leaves the critical marks as the file gives them.
  const [start, finish] = [at('2026-03-02 08:00'), at('2026-03-06 17:00')];
  const done = { status: 'complete', percentComplete: 100, actualStart: start, actualFinish: finish } as const;
  const works = exampleProject({ A: { ...done, start, finish, critical: true }, B: { start, finish, critical: true } });
  const file = { name: 'works.xml', content: writeMspXml(works) };
  await chooseFile(page, file, fromFileMenu(page, importSchedule));
  // Reads the colour that the browser really applies, so it shows which rule wins on a bar that is
  // both critical and complete.
  const colours = (selector: string) =>
    page.locator(selector).evaluateAll((all) => [...new Set(all.map((one) => getComputedStyle(one).backgroundColor))]);
  // Reading the colours does not wait for elements to appear, so the bar has to be there first.
  await expect(page.locator('.bar.critical.complete').first()).toBeVisible();
  const finished = await colours('.complete');
  // Exactly one colour also rules out an empty list, for which the next check would pass without
  // comparing anything.
  expect(finished).toHaveLength(1);
  expect(await colours('.critical:not(.complete)')).not.toContain(finished[0]);
});

test('the names of the months keep apart at every zoom and place', async ({ page }) => {
  await page.goto('/');
  await page.getByRole('button', { name: '220 kV GIS substation' }).click();
  for (let zoom = 0; zoom < 5; zoom++) {
    const narrowestGap = await page.locator('.gantt-body').evaluate((body) => {
      const gaps: number[] = [];
      // Tries the 29 places from 0 to 196 pixels within one call. Asking for a rectangle makes the
      // browser lay out the page at once, so each place is measured as scrolled.
      for (let left = 0; left < 200; left += 7) {
        body.scrollLeft = left;
        const names = [...body.querySelectorAll('.gantt-scale span:not(:empty)')].map((name) => {
          // A range around the contents measures the text itself, where the box of the element may
          // be wider than its name.
          const text = document.createRange();
          text.selectNodeContents(name);
          return text.getBoundingClientRect();
        });
        // Without the first name, index 0 is the second one, so each name is paired with the one
        // before it. A name ending at 120 and a next one starting at 135 give a gap of 15.
        gaps.push(...names.slice(1).map((name, index) => name.left - names[index].right));
      }
      // With no start value this throws on an empty list, so a scale that never shows two names
      // fails the test.
      return gaps.reduce((a, b) => Math.min(a, b));
    });
    expect(narrowestGap).toBeGreaterThanOrEqual(10);
    await page.getByRole('button', { name: 'Zoom in' }).click();
  }
});

test('links and progress are edited in the details', async ({ page }) => {
  await stopDate(page);
  await openBridge(page);
  await row(page, 'Drive piles').click();
  // Enter on the selected row leads to the details with the focus in the name, without a click on
  // the tab.
  await page.keyboard.press('Enter');
  await expect(page.getByLabel('Name', { exact: true })).toBeFocused();
  const successor = page.getByLabel('Task ID of a new successor');
  // Small letters and the trailing space still lead to A1000, the task itself, hence the refusal.
  // The same field then takes a1020 as a second successor.
  await successor.fill('a1000 ');
  await successor.press('Enter');
  await expect(status(page)).toHaveText('A task cannot be its own successor.');
  await successor.fill('a1020');
  await successor.press('Enter');
  await expect(page.getByRole('heading', { name: 'Successors (2)' })).toBeVisible();

  await page.getByRole('combobox', { name: 'Status' }).selectOption('Complete');
  await expect(page.getByLabel('Actual finish')).toHaveValue('11-Mar-26 17:00');
  await expect(page.getByLabel('Remaining (days)')).toHaveValue('0');
  // Going back to Not started restores the 5 days that Complete had set to 0.
  await page.getByRole('combobox', { name: 'Status' }).selectOption('Not started');
  await expect(page.getByLabel('Remaining (days)')).toHaveValue('5');

  await page.getByLabel('Name', { exact: true }).fill('Drive all piles');
  await page.keyboard.press('Control+z');
  await expect(page.getByLabel('Name', { exact: true })).toHaveValue('Drive piles');
  await page.keyboard.press('Control+z');
  // Both changes of the status came in quick succession, so they are one step.
  await expect(page.getByRole('combobox', { name: 'Status' })).toHaveValue('in-progress');
  await page.getByLabel('Remaining (days)').focus();
  // Typing key by key passes through "0" and "0.", which must not disturb the entry. Half a day
  // from the data date of 09-Mar-26 ends on that same day.
  await page.keyboard.press('ControlOrMeta+a');
  await page.keyboard.type('0.5');
  await expect(page.getByRole('row', { name: /^Start \/ Finish/ })).toContainText('→ 09-Mar-26');

  await page.getByRole('button', { name: 'Delete' }).click();
  await page.getByRole('dialog').getByRole('button', { name: 'OK' }).click();
  // Nothing is clicked between the button and the typing, so a new task has to put the focus into
  // its name.
  await page.getByRole('button', { name: '+ New task', exact: true }).press('Enter');
  await page.keyboard.type('Cap beam');
  await tab(page, 'Gantt').click();
  await expect(row(page, 'Drive piles')).toBeHidden();
  await expect(row(page, 'Cap beam')).toBeVisible();
});

test('actual dates are one entry: each starts from the task as it was before the typing', async ({ page }) => {
  await openBridge(page);
  await page.keyboard.press('F9');
  await row(page, 'Pour pile caps').click();
  await tab(page, 'Task').click();
  await page.getByRole('combobox', { name: 'Status' }).selectOption('Complete');
  const [start, finish] = [page.getByLabel('Actual start'), page.getByLabel('Actual finish')];
  // Tab leaves the field, which completes the entry. Both dates are then compared, because an
  // entry in one may move the other.
  const type = async (field: Locator, text: string, dates: [start: string, finish: string]) => {
    await field.fill(text);
    await field.press('Tab');
    await expect(start).toHaveValue(dates[0]);
    await expect(finish).toHaveValue(dates[1]);
  };
  // The finish lies before the scheduled start of 16-Mar-26, so the start moves back and keeps the
  // five working days, 2 to 6 March. Hours that are not typed become 08:00 for a start and 17:00
  // for a finish.
  await type(finish, '06-Mar-26', ['02-Mar-26 08:00', '06-Mar-26 17:00']);
  await page.keyboard.press('F9');
  await expect(status(page)).toContainText('Scheduled');
  // The start is 16-Mar-26 again and not 02-Mar-26, although F9 ran in between: the entry still
  // begins from the task before the typing.
  await type(finish, '18-Mar-26', ['16-Mar-26 08:00', '18-Mar-26 17:00']);
  // From 16 to 18 March are three working days, and so are 5 to 7 January. The next start fits the
  // finish of 18-Mar-26, which therefore comes back instead of following from January.
  await type(start, '05-Jan-27', ['05-Jan-27 08:00', '07-Jan-27 17:00']);
  await type(start, '17-Mar-26', ['17-Mar-26 08:00', '18-Mar-26 17:00']);

  // Neither is lost: the finish waits for a start that it fits.
  await type(finish, '12-Mar-26', ['17-Mar-26 08:00', '12-Mar-26']);
  // The waiting finish had no hour yet. Now that the start fits, it is taken and gets its 17:00.
  await type(start, '11-Mar-26', ['11-Mar-26 08:00', '12-Mar-26 17:00']);

  // Without a finish the task cannot stay complete, so it drops to 99 percent and in progress. A
  // new finish completes it again.
  await finish.fill('');
  await expect(page.getByRole('combobox', { name: 'Status' })).toHaveValue('in-progress');
  await expect(page.getByLabel('% complete', { exact: true })).toHaveValue('99');
  await type(finish, '13-Mar-26', ['11-Mar-26 08:00', '13-Mar-26 17:00']);
  await expect(page.getByRole('combobox', { name: 'Status' })).toHaveValue('complete');
});

test('a date that cannot be taken stays in its field, marked once it is left, and says why', async ({ page }) => {
  await openBridge(page);
  await row(page, 'Drive piles').click();
  await tab(page, 'Task').click();
  await page.getByRole('combobox', { name: 'Status' }).selectOption('Complete');
  const finish = page.getByLabel('Actual finish');
  const before = await finish.inputValue();
  for (const [text, why] of [
    ['31-Feb-27', /^Actual finish needs a day, a month and a year/],
    ['10-Feb-26', 'The finish must be after the start.'],
  ] as const) {
    // Emptied first and then typed key by key, so the field passes through unfinished dates, none
    // of which may be marked while the typing goes on.
    await finish.fill('');
    await finish.pressSequentially(text);
    await expect(finish).toHaveAttribute('aria-invalid', 'false');
    await finish.press('Tab');
    // Coming back shows that the text and its mark outlast the loss of focus. Escape then gives
    // both up, and the value from before returns.
    await finish.focus();
    await expect(finish).toHaveValue(text);
    await expect(finish).toHaveAttribute('aria-invalid', 'true');
    await expect(finish).toHaveAccessibleDescription(why);
    await expect(page.getByText(why)).toBeVisible();
    await finish.press('Escape');
    await expect(finish).toHaveAttribute('aria-invalid', 'false');
  }
  await expect(finish).toHaveValue(before);
});

test('a project that asks for it is scheduled after each edit', async ({ page }) => {
  await openBridge(page);
  const saved = await projectFile(page);
  const record = JSON.parse(String(saved.content));
  // Sets the option in the saved file and opens that. Six working days from 16 March end on Monday
  // the 23rd, and the status says so without F9.
  record.schedule.scheduleOptions = { autoSchedule: true };
  const content = JSON.stringify(record);
  await chooseFile(page, { name: 'auto.json', content }, fromFileMenu(page, /^Open project file/));
  await expect(status(page)).toContainText('Opened project');
  await row(page, 'Pour pile caps').click();
  await tab(page, 'Task').click();
  await page.getByLabel('Original duration (days)').fill('6');
  await expect(status(page)).toContainText('Scheduled: finish 23-Mar-26');
});

test('the theme follows the layout until the user chooses', async ({ page }) => {
  await page.goto('/');
  await expect(page.locator('html')).toHaveAttribute('data-theme', 'dark');
  await page.getByRole('button', { name: 'Switch to light theme' }).click();
  await page.reload();
  await expect(page.locator('html')).toHaveAttribute('data-theme', 'light');
});

test('a file that the desktop host delivers is imported', async ({ page }) => {
  // Runs before the scripts of the page, so the application finds a desktop host when it starts.
  // The callback it registers is kept on the window for the test to call.
  await page.addInitScript(() => {
    const onOpenFile = (deliver: unknown) => {
      Object.assign(window, { deliver });
    };
    Object.assign(window, { vantrelDesktop: { onOpenFile } });
  });
  await page.goto('/');
  await page.evaluate((text) => {
    const { deliver } = window as unknown as { deliver: (file: object) => void };
    // A file of another kind comes first and must not stop the import of the next, whose ending is
    // in capitals.
    deliver({ name: 'notes.txt', bytes: new Uint8Array() });
    deliver({ name: 'BRIDGE.XER', bytes: new TextEncoder().encode(text) });
  }, xerText(bridgeTables));
  await expect(status(page)).toContainText('Imported BRIDGE (P6)');
});

test('on the phone a file goes to Documents and the share sheet', async ({ page }) => {
  await page.addInitScript(() => {
    const calls: unknown[] = [];
    const methods = (name: string) => [{ name, rtype: 'promise' }];
    // Stands in for the native side: the two plugins are announced, and their calls are recorded
    // instead of carried out. The address returned for the written file is the one that the share
    // sheet must receive.
    Object.assign(window, {
      calls,
      androidBridge: { postMessage: () => {} },
      Capacitor: {
        isNativePlatform: () => true,
        PluginHeaders: [
          { name: 'Filesystem', methods: methods('writeFile') },
          { name: 'Share', methods: methods('share') },
        ],
        nativePromise: async (plugin: string, method: string, options: object) => {
          calls.push({ plugin, method, ...options });
          return { uri: 'file:///documents/a' };
        },
      },
    });
  });
  // The colon, the slash and the question mark each become an underscore in the file name, while
  // the space stays: "B_ 1_2_".
  const project = [{ ...exampleTables.PROJECT[0], proj_short_name: 'B: 1/2?' }];
  await page.goto('/');
  const file = { name: 'b.xer', content: xerText({ ...bridgeTables, PROJECT: project }) };
  await chooseFile(page, file, fromFileMenu(page, importSchedule));
  await expect(row(page, 'Drive piles')).toBeVisible();
  await fromFileMenu(page, 'Save project file')();
  // Saving and sharing follow each other in their own time, so the list is read until it fits. It
  // has to hold these two calls in this order, and may carry further options.
  await expect
    .poll(() => page.evaluate(() => (window as unknown as { calls: object[] }).calls))
    .toMatchObject([
      { plugin: 'Filesystem', path: 'Vantrel 4D/B_ 1_2_.vantrel.json', directory: 'DOCUMENTS', recursive: true },
      { plugin: 'Share', title: 'B_ 1_2_.vantrel.json', url: 'file:///documents/a' },
    ]);
});
