/*
 * Works through the project dialogs of the MSP screen: baseline, update, move, statistics,
 * information, zoom, sort and date filter. Every test starts from the sample building, opened
 * before it, and the last one replaces that with two merged projects. Most steps fill a dialog,
 * confirm it by button or by Enter, and then look for the effect in the sheet, the chart or the
 * message line. Several wait until the dialog is gone, because the next key would otherwise still
 * reach it.
 */
import { expect, test } from '@playwright/test';
import { mergeProjects } from '../src/core/merged-projects/merge';
import { at, exampleProject } from '../src/core/schedule/example-project.fixture';
import {
  choose,
  dialog,
  field,
  message,
  openBuildingInMsp,
  press,
  ribbonTab,
  taskCell,
  taskRow,
  taskRows,
  undo,
} from './msp-screen';
import { openProject } from './p6-screen';
import { failOnPageErrors, row } from './screen';

test.beforeEach(async ({ page }) => {
  // Called before the project is opened, so that errors thrown during opening count too.
  failOnPageErrors({ page });
  await openBuildingInMsp(page);
});

test('a baseline is set, the project is updated and moved, and the statistics tell of it', async ({ page }) => {
  // The dates of the sample are not quite those of a calculation.
  await page.keyboard.press('F9');
  await expect(message(page)).toContainText('Scheduled: finish');
  const finish = taskCell(page, 'Roof Slab', 'Finish');
  // Read after the recalculation above, so that it can be compared with a finish that has been
  // calculated as well.
  const planned = await finish.innerText();
  await choose(page, 'Project', 'Set Baseline ▾', 'Set Baseline…');
  await press(page, 'OK');
  const question = page.getByRole('dialog', { name: "The 'Baseline' has already been used." });
  // Cancelling the question leads back to the baseline dialog, which is why OK can be pressed once
  // more. The second time, Enter answers the question with yes.
  await question.getByRole('button', { name: 'Cancel' }).click();
  await press(page, 'OK');
  await page.keyboard.press('Enter');
  await expect(dialog(page)).toHaveCount(0);
  await expect(message(page)).toContainText('Baseline set for the entire project.');

  await choose(page, 'Project', 'Update Project');
  await field(page, 'Complete through').fill('2026-05-08');
  await field(page, 'Set 0% or 100% complete only').check();
  await press(page, 'OK');
  await expect(message(page)).toContainText(/^Updated to 08-May-26: 1 started, .* Scheduled: finish/);
  // Two steps are taken back, after which the finish must read as it did before the update.
  await undo(page).click();
  await undo(page).click();
  await expect(finish).toHaveText(planned);

  await choose(page, 'Project', 'Move Project');
  // The sample starts on 2 February. A week later is five working days, which the statistics show
  // as the variance of both start and finish.
  await field(page, 'New project start date').fill('2026-02-09');
  await press(page, 'OK');
  // Selected on purpose before the dialog opens: the Delete pressed below must not reach this
  // task.
  await taskCell(page, 'Excavation', 'Task Name').click();
  await choose(page, 'Project', 'Project Information');
  await expect(field(page, 'Start date')).toHaveValue('09-Feb-26');
  await press(page, 'Statistics…');
  await expect(row(page, 'Variance')).toHaveText('Variance (days late)5 days5 days');
  // The dialog has no field, and the selected task lies behind it.
  await page.keyboard.press('Delete');
  await page.keyboard.press('Enter');
  await expect(dialog(page)).toHaveCount(0);
  await expect(taskRow(page, 'Excavation')).toBeVisible();
});

test('project information takes what was changed', async ({ page }) => {
  await choose(page, 'Project', 'Project Information');
  await field(page, 'Title:').fill('Tower');
  await dialog(page).getByRole('combobox', { name: 'Schedule from:' }).selectOption('Project Finish Date');
  // With the project scheduled from its finish, the start is a result and can no longer be typed.
  await expect(field(page, 'Start date')).toBeDisabled();
  await expect(dialog(page)).toContainText('All tasks begin as late as possible.');
  await field(page, 'Finish date').fill('2026-07-31');
  // Enter in a text field confirms the whole dialog, including the finish date filled in before.
  await field(page, 'Title:').press('Enter');
  // Looks just at month and year, as the last task need not end on the very day that was given.
  await expect(taskCell(page, 'Roof Slab', 'Finish')).toHaveText(/07\/26$/);
  await choose(page, 'Project', 'Project Information');
  await expect(field(page, 'Title:')).toHaveValue('Tower');
});

test('the chart is zoomed to its real width, and the sheet is sorted and filtered by dates', async ({ page }) => {
  // Waits for the dialog to close, so that the chart is not measured or scrolled while the choice
  // is still being applied.
  const zoomTo = async (choice: string) => {
    await choose(page, 'View', 'Zoom ▾', 'Zoom…');
    await field(page, choice).check();
    await page.keyboard.press('Enter');
    await expect(dialog(page)).toHaveCount(0);
  };
  const chart = page.getByRole('region', { name: 'Chart', exact: true });
  await zoomTo('3 months');
  // A week of the timescale takes its share of the 13.
  const shown = await chart.evaluate((pane) => pane.clientWidth);
  // Three months are taken as 13 weeks. A precision of -1 accepts a difference of less than 5
  // pixels: in a pane of 1040 pixels a week should be 80 wide, and anything between 75 and 85
  // passes.
  await expect
    .poll(async () => (await chart.locator('.tier.bottom').nth(2).boundingBox())!.width)
    .toBeCloseTo(shown / 13, -1);
  const bar = chart.locator('.msp-bar[title^="Roof Slab"]').first();
  await zoomTo('1 week');
  // Scrolled to the far left at one week, the chart cannot show Roof Slab. Its bar appearing later
  // is then due to the zoom to the selected task.
  await chart.evaluate((pane) => pane.scrollTo(0, 0));
  await expect(bar).not.toBeInViewport();
  await taskCell(page, 'Roof Slab', 'Task Name').click();
  await zoomTo('Selected task');
  await expect(bar).toBeInViewport();
  await zoomTo('Entire project');
  // Nothing is left to scroll sideways once the whole project fits the pane.
  await expect.poll(() => chart.evaluate((pane) => pane.scrollWidth - pane.clientWidth)).toBe(0);

  await choose(page, 'View', 'Sort ▾', 'Sort By…');
  await dialog(page).getByRole('combobox', { name: 'Sort by' }).selectOption('Task Name');
  await field(page, 'Descending').check();
  await press(page, 'OK');
  const names = taskRows(page).locator('.msp-name');
  // The descending order is remembered so that Reset can be seen to change it.
  const sorted = await names.allInnerTexts();
  await choose(page, 'View', 'Sort ▾', 'Sort By…');
  await press(page, 'Reset');
  await expect(names).not.toHaveText(sorted);

  const count = await taskRows(page).count();
  await ribbonTab(page, 'View').click();
  const filters = page.getByRole('combobox', { name: 'Filter' });
  await filters.selectOption('Date Range…');
  await field(page, 'Show tasks that start or finish after').fill('2026-02-01');
  await field(page, 'And before').fill('2026-02-20');
  await press(page, 'OK');
  // Fewer rows are left than before, and Roof Slab, whose dates lie in May, is not among them.
  await expect.poll(() => taskRows(page).count()).toBeLessThan(count);
  await expect(taskRow(page, 'Roof Slab')).toHaveCount(0);
  await filters.selectOption('Date Range…');
  // Choosing the filter again must offer the dates typed last time.
  await expect(field(page, 'And before')).toHaveValue('20-Feb-26');
});

test('an update of selected tasks goes on from the status date of their own project', async ({ page }) => {
  // Two projects with one task each, whose data dates are a year apart. Code, task and date share
  // the same text, so the task name tells which project it belongs to.
  const schedules = ['2026-03-02', '2027-03-01'].map((day) =>
    exampleProject({ [day]: {} }, [], { projectCode: day, dataDate: at(day) }),
  );
  // The opening helper belongs to the P6 screen, so the test switches there and back.
  await page.keyboard.press('Control+Alt+1');
  await openProject(page, mergeProjects(schedules.map((schedule) => ({ schedule }))));
  await page.keyboard.press('Control+Alt+2');
  await taskCell(page, 'Activity 2026-03-02', 'Duration').click();
  await choose(page, 'Project', 'Update Project');
  // For the entire merged project the later of the two dates is offered. Limiting the update to
  // the selected task brings up 2 March 2026, the date of that task's project.
  await expect(field(page, 'Complete through')).toHaveValue('01-Mar-27');
  await field(page, 'Selected tasks').check();
  await expect(field(page, 'Complete through')).toHaveValue('02-Mar-26');
});
