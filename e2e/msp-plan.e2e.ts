/*
 * Checks that rows, outline and links of a plan stay where they were put, whether the plan is
 * typed by hand or comes from an XML file. The first test types thirty rows column by column and
 * indents them afterwards; the second imports a file, edits and undoes, looks at the same project
 * in the P6 screen, and reads the exported file back with the application's own reader. Both
 * compare outlines as dotted names taken from the task rows. The last test marks a task on track
 * at a status date.
 */
import { expect, type Page, test } from '@playwright/test';
import { findActivity } from '../src/core/schedule/lookups';
import { currentOutlineRows } from '../src/core/tasks/outline/outline-rows';
import { mspXml } from '../src/interchange/mspdi/example-file.fixture';
import { readMspXml } from '../src/interchange/mspdi/read-schedule';
import { chooseFile, downloadedFile } from './files';
import {
  activeCell,
  choose,
  dialog,
  message,
  ribbonTab,
  sheet,
  startInMsp,
  taskCell,
  taskRow,
  taskRows,
  typeCells,
} from './msp-screen';
import { activityRows } from './p6-screen';
import { failOnPageErrors, pressKeys } from './screen';

test.beforeEach(failOnPageErrors);

/**
 * Gives the outline as plain text: the level that a row announces, less one, is the number of dots
 * before its name. A task at level 2 reads '.Survey', one at level 1 'Survey'.
 */
const outlineOf = (page: Page) =>
  taskRows(page).evaluateAll((rows) =>
    rows.map((row) => '.'.repeat(Number(row.ariaLevel) - 1) + row.querySelector('.msp-name')!.textContent),
  );

/** Five phases, each with five tasks: their names, and what is typed into the other columns. */
const phases = [1, 2, 3, 4, 5];
const steps = ['Set out', 'Excavate', 'Reinforce', 'Pour', 'Cure'];
/**
 * Thirty names in row order. Each phase takes six rows, so the phases stand at rows 1, 7, 13, 19
 * and 25, and the remainder of a row number divided by 6 tells which step it holds.
 */
const plan = phases.flatMap((phase) => [`Phase ${phase}`, ...steps.map((step) => `${step} ${phase}`)]);

test('a plan of thirty tasks that is typed from the top keeps every row, link and resource where it was put', async ({
  page,
}) => {
  // All rows are in view.
  await page.setViewportSize({ width: 1400, height: 1100 });
  // The clock has to be installed before the page starts, as runFor below drives the timers of the
  // page.
  await page.clock.install({ time: '2026-03-02T09:00' });
  await startInMsp(page);
  await page.getByRole('button', { name: 'start a new one' }).click();
  await typeCells(page, 'Bridge Enter');
  await expect(sheet(page)).toBeFocused();

  /** As a person does: the project is calculated between one cell and the next. */
  const typeDown = async (texts: readonly string[]) => {
    for (const text of texts) {
      // An empty text stands for a cell that is passed over. It gets an arrow key, because opening
      // and confirming it would be an edit.
      if (text !== '') await typeCells(page, `${text} Enter`);
      else await pressKeys(page, 'ArrowDown');
      // Lets timers that fall due within 800 ms fire before the next cell is typed, without
      // waiting that long in real time.
      await page.clock.runFor(800);
    }
  };
  await typeDown(plan);
  const down = async (column: number, textOf: (row: number) => string) => {
    // Goes back to the first row and first column, then tabs to the wanted column. This has to be
    // done anew for every column, since typing down leaves the active cell at the bottom.
    await pressKeys(page, 'Control+ArrowUp', 'Home', ...Array.from({ length: column }, () => 'Tab'));
    await typeDown(plan.map((name, place) => (name.startsWith('Phase') ? '' : textOf(place + 1))));
  };
  // Row 2 gets 4d, row 5 gets 7d and row 6 gets 2d, so neighbouring rows differ and a value that
  // slipped by a row would show.
  await down(4, (row) => `${(row % 6) + 2}d`);
  // The last phase is built first, so dates run against the rows.
  const predecessor = (row: number) => (row % 6 === 2 ? ({ 2: '30', 26: '' }[row] ?? `${row - 2}`) : `${row - 1}`);
  // Within a phase a step follows the row above it. The first step of a phase skips the phase row,
  // so row 8 follows row 6. Row 26 follows nothing and row 2 follows row 30, which puts phase 5
  // ahead of phase 1.
  await down(7, predecessor);
  await down(8, (row) => (row % 6 === 4 ? 'Fixers' : 'Crew,Crane[50%]'));

  for (const phase of phases) {
    await taskCell(page, `Set out ${phase}`, 'Task Name').click();
    // Four presses stretch the selection from Set out to Cure, five tasks in total, which are then
    // indented together beneath their phase. The links were typed before this, so they must
    // survive the change of outline.
    await pressKeys(page, ...steps.slice(1).map(() => 'Shift+ArrowDown'), 'Alt+Shift+ArrowRight');
    await page.clock.runFor(800);
  }
  expect(await outlineOf(page)).toEqual(plan.map((name) => (name.startsWith('Phase') ? name : `.${name}`)));
  // The same formulas that supplied the typed values now supply the expected ones, with the row
  // number counted from 1.
  for (const [place, name] of plan.entries()) {
    await expect(taskCell(page, name, 'ID')).toHaveText(`${place + 1}`);
    if (name.startsWith('Phase')) continue;
    await expect(taskCell(page, name, 'Predecessors')).toHaveText(predecessor(place + 1));
    await expect(taskCell(page, name, 'Duration')).toHaveText(`${((place + 1) % 6) + 2} days`);
  }
  await expect(taskCell(page, 'Reinforce 3', 'Resource Names')).toHaveText('Fixers');
});

/**
 * A task of a single working day, 8:00 to 17:00, holding eight hours of work.
 */
const day = (date: string) => ({
  Start: `2026-${date}T08:00:00`,
  Finish: `2026-${date}T17:00:00`,
  Duration: 'PT8H0M0S',
});
/**
 * The UIDs deliberately disagree with the row numbers, and links go by UID: Hand over in row 1 has
 * UID 9 and follows Pave, UID 3, further down. Sorting by UID, date or logic would therefore give
 * another order than that of the rows.
 */
const imported = mspXml(
  [
    { UID: 0, ID: 0, Name: 'Yard', OutlineNumber: 0, Summary: 1 },
    { UID: 9, ID: 1, Name: 'Hand over', OutlineNumber: 1, ...day('04-20'), PredecessorLink: { PredecessorUID: 3 } },
    { UID: 8, ID: 2, Name: 'Works', OutlineNumber: 2, Summary: 1 },
    { UID: 3, ID: 3, Name: 'Pave', OutlineNumber: '2.1', ...day('03-17'), PredecessorLink: { PredecessorUID: 5 } },
    { UID: 4, ID: 4, Name: 'Kerbs', OutlineNumber: '2.2', ...day('03-09') },
    { UID: 5, ID: 5, Name: 'Drains', OutlineNumber: 3, ...day('03-10') },
    { UID: 6, ID: 6, Name: 'Survey', OutlineNumber: 4, ...day('03-02') },
    { UID: 7, ID: 7, Name: 'Fence', OutlineNumber: 5, ...day('03-05'), PredecessorLink: { PredecessorUID: 6 } },
  ],
  { Name: 'Yard.xml', Title: 'Yard', StartDate: '2026-03-02T08:00:00' },
);

test('a Microsoft Project file keeps its rows through inserting, indenting, undo and the way back', async ({
  page,
}) => {
  await startInMsp(page);
  await page.getByRole('button', { name: 'File', exact: true }).click();
  await page.getByRole('button', { name: 'New', exact: true }).click();
  await chooseFile(page, { name: 'yard.xml', content: imported }, () =>
    page.getByRole('button', { name: /New from an existing schedule/ }).click(),
  );
  await expect(message(page)).toContainText('Imported Yard (MS Project)');
  expect(await outlineOf(page)).toEqual(['Hand over', 'Works', '.Pave', '.Kerbs', 'Drains', 'Survey', 'Fence']);
  await page.keyboard.press('Control+Alt+1');
  await expect(activityRows(page)).not.toHaveCount(0);
  // Kept as the reference: after an insert that is undone, the P6 screen must show these very
  // texts again.
  const inP6 = await activityRows(page).allInnerTexts();
  await page.keyboard.press('Control+Alt+2');

  await taskCell(page, 'Survey', 'Task Name').click();
  await pressKeys(page, 'Insert');
  await expect(activeCell(page)).toHaveText('<New Task>');
  await pressKeys(page, 'Control+z');
  await expect(activeCell(page)).toHaveText('Survey');
  // Undo must bring back the selection as well as the rows, so that the next key works on the same
  // task as before.
  await expect(taskRow(page, 'Survey')).toHaveClass(/selected/);
  await page.keyboard.press('Control+Alt+1');
  await expect.poll(() => activityRows(page).allInnerTexts()).toEqual(inP6);
  await page.keyboard.press('Control+Alt+2');

  await taskCell(page, 'Survey', 'Task Name').click();
  await pressKeys(page, 'Insert');
  await typeCells(page, 'Outside works Enter');
  await taskCell(page, 'Survey', 'Task Name').click();
  // The selection covers Survey and Fence, so both end up under Outside works, which was inserted
  // just above them.
  await pressKeys(page, 'Shift+ArrowDown', 'Alt+Shift+ArrowRight', 'F9');
  const rows = ['Hand over', 'Works', '.Pave', '.Kerbs', 'Drains', 'Outside works', '.Survey', '.Fence'];
  await expect.poll(() => outlineOf(page)).toEqual(rows);

  await page.getByRole('button', { name: 'File', exact: true }).click();
  await page.getByRole('button', { name: 'Export', exact: true }).click();
  const file = await downloadedFile(page, () =>
    page.getByRole('button', { name: /Save Project as File: XML/ }).click(),
  );
  // The exported file is read back instead of being compared as text, so the check is on rows and
  // links and not on how the XML is written.
  const written = readMspXml(String(file.content));
  const outline = currentOutlineRows(written);
  const nameOf = (id: string) => findActivity(written.activities, id)?.name;
  expect(
    outline.map(
      ({ kind, id, depth }) =>
        '.'.repeat(depth) + (kind === 'wbs' ? written.wbs.find((node) => node.id === id)!.name : nameOf(id)),
    ),
  ).toEqual(rows);
  // Ids are turned into names, since the names identify the tasks on both sides of the export.
  // Survey and Fence keep their link although both were indented.
  expect(written.relationships.map((link) => `${nameOf(link.predecessorId)} → ${nameOf(link.successorId)}`)).toEqual([
    'Pave → Hand over',
    'Drains → Pave',
    'Survey → Fence',
  ]);
});

test('marked on track, half of eight days is done on the fourth, which is the status date', async ({ page }) => {
  await page.clock.install({ time: '2026-03-24T09:00' });
  await startInMsp(page);
  await page.getByRole('button', { name: 'start a new one' }).click();
  await typeCells(page, 'Quay Enter', 'Dig Tab', '8d Enter');
  // Eight working days from Tuesday 24 March are 24 to 27 March, then 30 March to 2 April. The
  // 27th is the fourth of them, and 4 of 8 gives the 50% expected below.
  await expect(taskCell(page, 'Dig', 'Finish')).toHaveText(/02\/04\/26$/);
  await ribbonTab(page, 'Project').click();
  const statusDate = page.getByRole('textbox', { name: 'Status Date' });
  await statusDate.fill('27-Mar-26');
  // Filling the date left the focus in the ribbon. The task has to be selected again, as marking
  // on track works on the selection.
  await taskCell(page, 'Dig', 'Task Name').click();
  await choose(page, 'Task', 'Mark on Track');
  await expect(message(page)).toContainText('Marked on track to 27-Mar-26: 1 started');
  await choose(page, 'Report', 'Project Statistics');
  await expect(dialog(page)).toContainText('Duration: 50%');
});
