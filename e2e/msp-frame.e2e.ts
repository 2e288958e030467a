/*
 * Checks the window around the views: which commands can be pressed, where F6 and the shortcuts
 * lead, when edits are calculated, the File page, and what the layouts and reports share with the
 * sheet. The ribbon helpers look up controls by their exact names, while most results are read
 * from the selection, the cells and the message line. Many steps leave the focus where it is on
 * purpose, because the next key press is itself the check; an extra click between them would hide
 * a failure.
 */
import { expect, type Page, test } from '@playwright/test';
import { exampleProject } from '../src/core/schedule/example-project.fixture';
import {
  activeCell,
  choose,
  message,
  openBuildingInMsp,
  openProjectInMsp,
  ribbonTab,
  selected,
  sheet,
  startInMsp,
  taskCell,
  taskRow,
  typeCells,
} from './msp-screen';
import { activityRow } from './p6-screen';
import { openDashboard, openReports } from './reports-screen';
import { failOnPageErrors, press } from './screen';

test.beforeEach(failOnPageErrors);

const ribbon = (page: Page) => page.locator('.msp-ribbon');
/**
 * Kept to the ribbon and to the exact name, so that a button elsewhere, or one with a longer name,
 * is not pressed by mistake.
 */
const button = (page: Page, name: string) => ribbon(page).getByRole('button', { name, exact: true });
const entry = (page: Page, name: string) => page.getByRole('menuitem', { name, exact: true });

test('without a project, only what needs none can be pressed', async ({ page }) => {
  await startInMsp(page);
  await expect(page.locator('.msp-titlebar h1')).toHaveText('Vantrel 4D');
  // Opens a tab and lists what can be pressed on it, in page order. Buttons marked with
  // aria-disabled count as disabled too, although the browser itself would still let them be
  // clicked. The label comes first, and the visible text stands in where there is none.
  const enabled = async (name: string) => {
    await ribbonTab(page, name).click();
    return ribbon(page)
      .locator('button:not(:disabled, [aria-disabled="true"]), select:enabled')
      .evaluateAll((controls) => controls.map((control) => control.ariaLabel ?? control.textContent));
  };
  expect(await enabled('Task')).toEqual(['Gantt Chart ▾', 'Details']);
  expect(await enabled('Resource')).toEqual(['Details']);
  expect(await enabled('Report')).toEqual(['Dashboards', 'Resources', 'Costs']);
  expect(await enabled('Project')).toEqual(['Options', 'Import from P6']);
  const data = ['Sort ▾', 'Outline ▾', 'Tables ▾', 'Highlight', 'Filter', 'Group by'];
  expect(await enabled('View')).toEqual(['Gantt Chart', 'Other Views ▾', ...data, 'Timeline', 'Details']);
  await button(page, 'Other Views ▾').click();
  // Even without a project the view can be changed, which the twelve controls then found on Format
  // depend on.
  await entry(page, 'Tracking Gantt').click();
  expect(await enabled('Format')).toHaveLength(12);
});

test('commands rest in a view that cannot answer them, and tasks are found wherever there are some', async ({
  page,
}) => {
  await openBuildingInMsp(page);
  await ribbonTab(page, 'View').click();
  // Switches to a view and returns the buttons it puts to rest through aria-disabled. Buttons
  // disabled by the plain attribute are not in the list.
  const resting = async (view: string) => {
    await button(page, view).click();
    const disabled = ribbon(page).locator('button[aria-disabled="true"]');
    return disabled.evaluateAll((buttons) => buttons.map(({ textContent }) => textContent));
  };
  const ofSheet = ['Sort ▾', 'Outline ▾', 'Tables ▾'];
  const ofScale = ['Timescale ▾', 'Zoom ▾', 'Entire Project'];
  // A task is selected beforehand, so that Selected Tasks rests because of the view and not for
  // want of a selection. Among these four views it rests in the Resource Sheet alone.
  await taskRow(page, 'Excavation').click();
  expect(await resting('Task Usage')).toEqual(ofSheet);
  expect(await resting('Team Planner')).toEqual(ofSheet);
  expect(await resting('Resource Sheet')).toEqual([...ofSheet, ...ofScale, 'Selected Tasks']);
  await expect(page.getByLabel('Find tasks')).toBeDisabled();
  expect(await resting('Network Diagram')).toEqual([...ofSheet, ...ofScale]);

  // The last view opened above was the Network Diagram, so the hits are looked for among its
  // boxes.
  await page.keyboard.press('Control+f');
  await page.keyboard.type('slab');
  const found = page.locator('.msp-task-box.selected');
  // Three tasks match, and the fourth Enter comes round to the first of them again.
  for (const name of ['Ground Floor Slab', 'Level 1 Slab', 'Roof Slab', 'Ground Floor Slab']) {
    await page.keyboard.press('Enter');
    await expect(found).toContainText(name);
    await expect(found).toBeInViewport();
  }
});

test('F6 goes from the sheet to the ribbon and round the window, and back with Shift', async ({ page }) => {
  await openBuildingInMsp(page);
  await taskCell(page, 'Excavation', 'Duration').click();
  await page.keyboard.press('F6');
  // Exactly one element inside the ribbon holds the focus; the test does not care which.
  await expect(ribbon(page).locator(':focus')).toHaveCount(1);
  await page.keyboard.press('Shift+F6');
  await expect(sheet(page)).toBeFocused();
  await page.keyboard.press('F6');
  // Escape is the short way back from the ribbon to the sheet.
  await page.keyboard.press('Escape');
  await expect(sheet(page)).toBeFocused();
  // This is the order of the ring. Each press must land in the next part, and after the timeline
  // the sheet follows again.
  for (const part of ['ribbon', 'tabrow', 'titlebar', 'status', 'timeline']) {
    await page.keyboard.press('F6');
    await expect(page.locator(`.msp-${part} :focus`)).toHaveCount(1);
  }
  await page.keyboard.press('F6');
  await expect(sheet(page)).toBeFocused();
  // The cell left at the start is still the active one: Duration of Excavation.
  await expect(activeCell(page)).toHaveText('10 days');

  await choose(page, 'View', 'Resource Graph');
  for (const part of ['panes', 'ribbon']) {
    await page.keyboard.press('F6');
    await expect(page.locator(`.msp-${part} :focus`)).toHaveCount(1);
  }
});

test('a press of a key is answered once, and by nothing that is covered', async ({ page }) => {
  await openProjectInMsp(page, exampleProject({ A: {}, B: {}, C: {} }));
  const { keyboard } = page;
  await taskCell(page, 'Activity A', 'Task Name').click();
  await taskCell(page, 'Activity B', 'Task Name').click({ modifiers: ['Shift'] });
  // The same keys are tried from the sheet and from a ribbon button. A press answered twice would
  // not report one added link, and unlinking afterwards gives the second round the same start.
  for (const focus of [sheet(page), button(page, 'Paste')]) {
    await focus.focus();
    await keyboard.press('Control+F2');
    await expect(message(page)).toContainText('1 link added.');
    await keyboard.press('Control+Shift+F2');
    await expect(taskCell(page, 'Activity B', 'Predecessors')).toHaveText('');
  }
  // Under the reports, a question and a menu nothing happens.
  await openReports(page);
  // The project is covered by the reports now. If one of these keys got through, the two selected
  // tasks would be gone, or the rows changed, when the selection is compared below.
  for (const key of ['Delete', 'Control+z', 'Insert']) await keyboard.press(key);
  await page.getByRole('button', { name: 'Back to the schedule' }).click();
  await button(page, 'Clear ▾').click();
  // The open menu keeps Delete from the tasks, and Escape then closes the menu.
  await keyboard.press('Delete');
  await keyboard.press('Escape');
  await expect(selected(page)).toHaveText(['Activity A', 'Activity B']);
  // In the search box Delete belongs to the text, so both tasks stay selected.
  await page.getByLabel('Find tasks').press('Delete');
  await expect(selected(page)).toHaveCount(2);
  // A dialog of the layout leaves the keys at work.
  await page.locator('.msp-titlebar').getByRole('button').first().press('Shift+F2');
  // Here the key does reach the tasks, though the focus is on a button of the dialog: both
  // selected tasks are deleted.
  await page.getByRole('dialog', { name: 'Task Information' }).getByRole('button').last().press('Delete');
  await expect(taskRow(page, 'Activity A')).toBeHidden();
  await expect(message(page)).toContainText('Deleted 2 tasks. Ctrl+Z brings them back.');
  await keyboard.press('Control+Shift+Z');
  await expect(taskRow(page, 'Activity A')).toBeVisible();
});

test('after a search, and after a command pressed by a key, letters name the selected row', async ({ page }) => {
  await openBuildingInMsp(page);
  const { keyboard } = page;
  await taskCell(page, 'Roof Slab', 'Task Name').click();
  await keyboard.press('Control+f');
  // The search hides rows that do not match, among them the one selected before, so the active
  // cell has to move to a row still in sight.
  await keyboard.type('excav');
  await expect(taskRow(page, 'Excavation')).toBeVisible();
  await expect(taskRow(page, 'Roof Slab')).toBeHidden();
  await expect(activeCell(page)).toHaveText('Excavation');
  await page.getByLabel('Find tasks').fill('');
  // Enter in the emptied box hands the keys back to the sheet, where the letters that follow
  // replace a task name.
  await keyboard.press('Enter');
  await typeCells(page, 'Roof Enter');
  // Enter went one row down after the edit, so this returns to the renamed task.
  await keyboard.press('ArrowUp');
  await expect(selected(page)).toHaveText(['Roof']);
  // Pressed by key, the button has the focus. The name typed next arrives in the sheet only if the
  // command gives the focus back.
  await button(page, 'Summary').press('Enter');
  await typeCells(page, 'Top floor Enter');
  await expect(taskRow(page, 'Top floor')).toBeVisible();
});

test('edits are calculated once they rest', async ({ page }) => {
  await openProjectInMsp(page, exampleProject({ A: {}, B: {} }, ['A FS B']));
  await taskCell(page, 'Activity A', 'Duration').click();
  // No F9 follows. Six working days from Monday 9 March end on Monday the 16th, so B starts on the
  // 17th, and its five days end on the 23rd.
  await typeCells(page, '6d Enter');
  await expect(taskCell(page, 'Activity B', 'Start')).toHaveText('Tue 17/03/26');
  await expect(message(page)).toContainText('Scheduled: finish 23-Mar-26');
});

test('without automatic calculation an edit says that one is wanted, and the sheet stands still', async ({ page }) => {
  // Runs before the scripts of the page, so the setting is already stored when the program first
  // reads it.
  await page.addInitScript(() => {
    localStorage['vantrel.msp.ui.v1'] = JSON.stringify({ autoCalc: false });
  });
  await openProjectInMsp(page, exampleProject({ A: {}, B: {} }, ['A FS B']));
  // Measured before the edit, to show that the banner appearing later does not push the rows down.
  const place = await taskRow(page, 'Activity A').boundingBox();
  await taskCell(page, 'Activity A', 'Duration').click();
  await typeCells(page, '6d Enter');
  await expect(page.locator('.msp-flag')).toHaveText('Calculate');
  await expect(page.locator('.banner')).toBeVisible();
  expect(await taskRow(page, 'Activity A').boundingBox()).toEqual(place);
  // Gives the same start for B as the automatic calculation does, and the flag goes away.
  await page.keyboard.press('F9');
  await expect(page.locator('.msp-flag')).toHaveCount(0);
  await expect(taskCell(page, 'Activity B', 'Start')).toHaveText('Tue 17/03/26');
});

test('the File page opens, starts and prints projects', async ({ page }) => {
  await startInMsp(page);
  const file = page.locator('.msp-backstage');
  const tile = (name: RegExp) => file.locator('main').getByRole('button', { name });
  await ribbonTab(page, 'File').click();
  await expect(file.getByRole('heading')).toHaveText('New');
  // With no project open there is nothing these could work on.
  for (const name of ['Info', 'Save', 'Save As', 'Print', 'Export']) {
    await expect(file.getByRole('button', { name, exact: true })).toBeDisabled();
  }
  await tile(/^Blank Project/).click();
  await page.getByRole('dialog').getByRole('textbox').fill('Bridge');
  await page.keyboard.press('Enter');
  await expect(sheet(page)).toBeVisible();

  // Opened with a key this time, so that Escape has a tab to return the focus to.
  await ribbonTab(page, 'File').press('Enter');
  await expect(file).toContainText('Bridge');
  await page.keyboard.press('Escape');
  await expect(ribbonTab(page, 'File')).toBeFocused();

  // Replaces the browser's print with a note on the body: the document title and how many File
  // pages exist at that moment. The test can read this without a print window.
  await page.evaluate(() => {
    window.print = () => {
      document.body.dataset.printed = `${document.title}, ${document.querySelectorAll('.msp-backstage').length}`;
    };
  });
  // The focus is still on the File tab, so Enter opens the page again.
  await page.keyboard.press('Enter');
  await file.getByRole('button', { name: 'Export', exact: true }).click();
  await tile(/^Create PDF/).click();
  // The 0 means that the File page had gone before printing began, so it cannot end up on the
  // paper.
  await expect(page.locator('body')).toHaveAttribute('data-printed', /^\S+, 0$/);
  // Printed from the schedule itself, the title also carries the name of the view.
  await page.keyboard.press('Control+p');
  await expect(page.locator('body')).toHaveAttribute('data-printed', /^\S+ – Gantt Chart, 0$/);
});

test('the three layouts share the selection and the history', async ({ page }) => {
  await openBuildingInMsp(page);
  await taskCell(page, 'Roof Slab', 'Task Name').click();
  await typeCells(page, 'Roof Enter');
  await page.keyboard.press('ArrowUp');
  await expect(selected(page)).toHaveText(['Roof']);
  await page.keyboard.press('Control+Alt+3');
  await expect(page.getByRole('row', { selected: true })).toContainText('Roof');
  await page.keyboard.press('Control+Alt+1');
  // ST-310 is the code under which this layout lists the same task.
  await expect(activityRow(page, 'ST-310')).toHaveClass(/selected/);
  // Undone in one layout, seen in another, and redone there: the history belongs to the project,
  // not to the layout.
  await page.keyboard.press('Control+z');
  await page.keyboard.press('Control+Alt+2');
  await expect(selected(page)).toHaveText(['Roof Slab']);
  await page.keyboard.press('Control+y');
  await expect(selected(page)).toHaveText(['Roof']);
});

test('a task of a report is shown in the sheet, whatever hides it there', async ({ page }) => {
  await openBuildingInMsp(page);
  await ribbonTab(page, 'View').click();
  await button(page, 'Outline ▾').click();
  // Hides the task in two ways: its parent is collapsed here, and the next step leaves the Gantt
  // view altogether. The double click in the report has to overcome both.
  await entry(page, 'Level 1').click();
  await expect(taskRow(page, 'Roof Slab')).toBeHidden();
  await button(page, 'Resource Graph').click();
  await openDashboard(page, { widgets: [{ id: 't', kind: 'table', title: 'All', w: 6, h: 3, filter: 'all' }] });
  await press(page, 'Done');
  await page.getByRole('row', { name: /Roof Slab/ }).dblclick();
  await expect(selected(page)).toHaveText(['Roof Slab']);
});
