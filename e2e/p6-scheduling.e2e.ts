/*
 * Runs scheduling and levelling on small made-up projects, mostly from the keyboard with F9 and
 * F10, and reads the outcome from the activity rows, the status line, the dialogs and the log. The
 * expected dates can be worked out by hand: the data date is Monday 09-Mar-26, and an activity
 * takes five days of eight hours unless told otherwise. A followed by B thus ends on Friday
 * 20-Mar-26, and a data date one week later moves everything by a week. The two projects are
 * shared constants, so a test that needs another data date makes a copy.
 */
import { expect, test } from '@playwright/test';
import { mergeProjects } from '../src/core/merged-projects/merge';
import { exampleProject, exampleResource } from '../src/core/schedule/example-project.fixture';
import { downloadedFile } from './files';
import { activityRow, dialogButton, fromMenu, openProject, p6Status, startInP6 } from './p6-screen';
import { failOnPageErrors } from './screen';

test.beforeEach(failOnPageErrors);

/** B follows A for a week each; C, beside them, has two days of float. */
const project = exampleProject({ A: {}, B: {}, C: { hours: 64 } }, ['A FS B']);

/** A and B each need the one crew for a week, which levelling leaves alone. */
const oneCrew = exampleProject({ A: {}, B: {} }, [], {
  resources: [exampleResource('r', { code: 'CREW', name: 'The crew', maxUnitsPerHour: 1, notLeveled: true })],
  assignments: ['A', 'B'].map((code) => ({
    id: code,
    activityId: `id-${code}`,
    resourceId: 'r',
    budgetQty: 40,
    actualQty: 0,
    remainingQty: 40,
    budgetCost: 0,
    actualCost: 0,
    remainingCost: 0,
  })),
});

test('F9 asks for the data date, refuses a short year, schedules and saves the log', async ({ page }) => {
  await startInP6(page);
  // Without a project F9 must do nothing. A dialog opened too early would still be there once the
  // project is loaded.
  await page.keyboard.press('F9');
  await openProject(page, project);
  const dialog = page.getByRole('dialog');
  await expect(dialog).toBeHidden();

  await page.keyboard.press('F9');
  // Escape leaves the dialog without a run, so the status line must not report one.
  await page.keyboard.press('Escape');
  await expect(dialog).toBeHidden();
  await expect(p6Status(page)).not.toContainText('Scheduled');

  await page.keyboard.press('F9');
  await dialog.getByLabel('Log to file').check();
  const dataDate = dialog.getByLabel('Data date', { exact: true });
  // The digits are typed one by one because fill would want a complete date. Only two of them are
  // left for the year, and such a date is refused with the dialog still open.
  await dataDate.pressSequentially('031626');
  await page.keyboard.press('Enter');
  await expect(dialog.getByRole('alert')).toContainText('Data date needs');

  await dataDate.fill('2026-03-16');
  // "Log to file" has stayed ticked through the refusal, so this one Enter both schedules and
  // starts the download.
  const log = await downloadedFile(page, () => page.keyboard.press('Enter'));
  expect(log.name).toBe('SchedLog-EX.txt');
  expect(log.content.toString()).toContain('Project start 16-Mar-26, finish 27-Mar-26');
  await expect(activityRow(page, 'Activity B')).toContainText('23-Mar-26');
  // The new data date can be undone, which brings back 09-Mar-26.
  await page.keyboard.press('Control+Z');
  await expect(p6Status(page)).toContainText('Undid: Data date');
  await expect(p6Status(page)).toContainText('09-Mar-26');
});

test('F9 and Enter keep the data dates of several projects; a date typed between is that of all', async ({ page }) => {
  // Months count from 0 in Date.UTC, so 2 is March: the same project, one week later.
  const later = { ...project, dataDate: Date.UTC(2026, 2, 16, 8) };
  await startInP6(page);
  await openProject(page, mergeProjects([project, later].map((schedule) => ({ schedule }))));
  await page.keyboard.press('F9');
  await page.keyboard.press('Enter');
  // The array is compared row by row: each project has its own Activity B, and each keeps the
  // finish that follows from its own data date.
  await expect(activityRow(page, 'Activity B')).toContainText(['20-Mar-26', '27-Mar-26']);

  await page.keyboard.press('F9');
  // Typed without a click, since the dialog opens with the focus in the date. Two weeks from
  // 23-Mar-26 end on 03-Apr-26, now in both projects.
  await page.keyboard.type('23-Mar-26');
  await page.keyboard.press('Enter');
  await expect(activityRow(page, 'Activity B')).toContainText(['03-Apr-26', '03-Apr-26']);
});

test('Schedule Options are stored by Close alone, and the next run follows them', async ({ page }) => {
  await startInP6(page);
  await openProject(page, project);
  const threshold = page.getByLabel('Critical float threshold in days');
  // Leaves the options by the given button and schedules at once, so that the number of critical
  // activities shows whether the threshold was stored.
  const runAfter = async (button: string) => {
    await dialogButton(page, button).click();
    await page.keyboard.press('F9');
    await page.keyboard.press('Enter');
  };

  await fromMenu(page, 'Project', 'Schedule Options…');
  await threshold.fill('2');
  await runAfter('Cancel');
  // Cancel has dropped the 2, so just A and B are critical.
  await expect(p6Status(page)).toContainText('2 critical activities');

  await fromMenu(page, 'Project', 'Schedule Options…');
  await threshold.fill('2');
  await runAfter('Close');
  // C has 64 hours, eight days beside the ten of A and B. Its float of two days equals the
  // threshold, and that is enough to make it critical.
  await expect(p6Status(page)).toContainText('3 critical activities');

  await fromMenu(page, 'Project', 'Schedule Options…');
  await expect(threshold).toHaveValue('2');
  await dialogButton(page, 'Default').click();
  // Default changes the fields of the dialog. It is Close that stores them, and the count falls
  // back to 2.
  await runAfter('Close');
  await expect(p6Status(page)).toContainText('2 critical activities');
});

test('with several projects open, a forecast start is refused in the dialog, which stays open', async ({ page }) => {
  await startInP6(page);
  await openProject(page, mergeProjects([project, project].map((schedule) => ({ schedule }))));
  await page.keyboard.press('F9');
  await expect(page.getByLabel('All Projects use their own data date')).toBeChecked();
  await page.getByLabel('Data date', { exact: true }).last().fill('2026-03-16');
  // Typing a date switches from the projects' own dates to one date for all, without a click on
  // that choice.
  await expect(page.getByLabel('Apply selected data date to all open projects')).toBeChecked();

  await page.getByLabel('Project forecast start date').fill('2026-04-01');
  await page.keyboard.press('Enter');
  await expect(page.getByRole('dialog').getByRole('alert')).toContainText('This belongs to a single project');
  await expect(p6Status(page)).not.toContainText('Scheduled');

  // The dialog is still the one that refused the run. With the forecast start emptied, Enter goes
  // through, and the data date typed before still holds.
  await page.getByLabel('Project forecast start date').fill('');
  await page.keyboard.press('Enter');
  await expect(p6Status(page)).toContainText('Scheduled: finish 27-Mar-26');
});

test('resources are levelled within their limits, and a run undoes it unless it levels itself', async ({ page }) => {
  await startInP6(page);
  await openProject(page, oneCrew);
  const dialog = page.getByRole('dialog', { name: 'Level Resources' });
  const overloadedDays = dialog.getByRole('row', { name: 'CREW' }).getByRole('gridcell').last();
  const undoLevelling = dialogButton(page, 'Schedule (undo levelling)');
  await page.keyboard.press('F10');
  // Before the first run there is nothing to count, so the cell is empty rather than 0.
  await expect(overloadedDays).toBeEmpty();
  // The crew is marked as not to be levelled. Once a limit is entered here, Level takes it into
  // account all the same and moves B.
  await dialog.getByLabel('Max units / hour of CREW').fill('1');
  await undoLevelling.click();
  await expect(dialog.getByRole('status').last()).toContainText('Scheduled: finish 13-Mar-26');
  // A and B share the week from 09-Mar to 13-Mar. Each takes 40 units in 40 hours, together 2 an
  // hour against a limit of 1, so all five days are overloaded.
  await expect(overloadedDays).toHaveText('5');
  await dialogButton(page, 'Level').click();
  // B waits until A is done and gets the following week, which takes the finish from 13-Mar to
  // 20-Mar.
  await expect(p6Status(page)).toContainText('Levelled: 1 activity delayed. Finish 20-Mar-26.');
  await expect(activityRow(page, 'Activity B')).toContainText('16-Mar-26');

  await page.keyboard.press('F10');
  await expect(overloadedDays).toHaveText('0');
  // A plain run puts both activities back into the same week, and the five overloaded days return.
  await undoLevelling.click();
  await expect(overloadedDays).toHaveText('5');
  await page.keyboard.press('Escape');
  await expect(activityRow(page, 'Activity B')).not.toContainText('16-Mar-26');

  await fromMenu(page, 'Project', 'Schedule Options…');
  await page.getByLabel('Level resources during scheduling').check();
  await dialogButton(page, 'Close').click();
  await page.keyboard.press('F10');
  // With this option each run levels by itself, so scheduling could no longer undo a levelling.
  // The title of the button says so.
  await expect(undoLevelling).toBeDisabled();
  await expect(undoLevelling).toHaveAttribute('title', /levels again/);
});

test('the log of a run leads to the activities of a section, and goes into a file', async ({ page }) => {
  await startInP6(page);
  await openProject(page, project);
  await page.keyboard.press('F9');
  // There is no log before the first run. The menu still opens the window, which then says that
  // nothing has been scheduled.
  await expect(dialogButton(page, 'View Log')).toBeDisabled();
  await page.keyboard.press('Escape');
  await fromMenu(page, 'Tools', 'Schedule Log…');
  const log = page.getByRole('dialog');
  await expect(log).toContainText('Schedule Log (not scheduled yet)');
  await page.keyboard.press('Escape');

  await page.keyboard.press('F9');
  await page.keyboard.press('Enter');
  await page.keyboard.press('F9');
  await dialogButton(page, 'View Log').click();
  await expect(log).toContainText(/Schedule Log – .*20/);
  const file = await downloadedFile(page, () => dialogButton(page, 'Save as text file').click());
  expect(file.name).toBe('schedule-log-EX.txt');
  expect(file.content.toString()).toContain('Project start 09-Mar-26, finish 20-Mar-26');

  const section = log.locator('section').filter({ hasText: 'B Activity B: no successor' });
  // The section lists what has no successor. That is B at the end of its chain and C, which has no
  // links, hence two selected.
  await section.getByRole('button', { name: 'select these' }).click();
  await expect(log).toBeHidden();
  await expect(page.locator('.p6t-count')).toContainText('2 selected');

  await openProject(page, exampleProject({ A: {}, B: {}, C: {}, D: {} }, ['B FS C', 'C FS B', 'C FS D']));
  // The project before had no D, so its row shows that the new one is in place before F9 is
  // pressed.
  await expect(activityRow(page, 'Activity D')).toBeVisible();
  await page.keyboard.press('F9');
  await page.keyboard.press('Enter');
  // B and C each wait for the other. D merely follows C and is not part of the loop, so it isn't
  // named, and the section counts two.
  await expect(p6Status(page)).toContainText('Logic loop between: B, C');
  await page.keyboard.press('F9');
  await dialogButton(page, 'View Log').click();
  await expect(log).toContainText('Logic loop (2)');
  await log.getByRole('button', { name: 'select these' }).click();
  await expect(page.locator('.p6t-count')).toContainText('2 selected');
});
