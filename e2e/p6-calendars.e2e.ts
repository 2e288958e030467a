/*
 * Edits work calendars in the dialog of the P6 screen and checks that typed hours and holidays
 * reach the dates of the plan. Activity A holds 40 hours of work, so its finish and its length in
 * days can be reckoned by hand from the hours a calendar offers. New working hours move dates with
 * the next run, which is why the tests call schedule before they read a row, whereas a change of
 * the hours per day shows in the table at once. Locators are resolved anew at each use, so one
 * made early still serves when the dialog is reopened.
 */
import { expect, type Page, test } from '@playwright/test';
import { standardCalendar } from '../src/core/calendar/calendar';
import { mergeProjects } from '../src/core/merged-projects/merge';
import { at, exampleProject } from '../src/core/schedule/example-project.fixture';
import { chooseFile, downloadedFile } from './files';
import { activityRow, dialogButton, fromMenu, openProject, p6Status, startInP6 } from './p6-screen';
import { failOnPageErrors, press } from './screen';

/** A takes a week from Monday, 9 March 2026. */
const project = exampleProject({ A: {} }, [], { calendars: [standardCalendar(), standardCalendar('night', 'Night')] });

/**
 * F9 opens the scheduling dialog and Enter accepts it. The wait tells that this run is done only
 * if another message stood in the status line before, as "Undid" does ahead of the second run in
 * the first test.
 */
const schedule = async (page: Page) => {
  await page.keyboard.press('F9');
  await page.keyboard.press('Enter');
  await expect(p6Status(page)).toContainText('Scheduled: finish');
};

test.beforeEach(failOnPageErrors);

test('a holiday and a shorter Friday move dates with the next run, and are saved and undone', async ({ page }) => {
  await startInP6(page);
  await openProject(page, project);
  const row = activityRow(page, 'Activity A');
  const friday = page.getByLabel('Working hours on Friday');

  await fromMenu(page, 'Enterprise', 'Calendars…');
  // The interval 8-12 is given twice but counts once: 4 + 4 hours make 8h, not 12h.
  await friday.fill('8-12, 8-12, 13-17');
  await expect(page.getByRole('row', { name: 'Friday' })).toContainText('8h');
  await friday.fill('');
  // Typing key by key passes through unfinished texts such as "8-", which fill would skip. The
  // field must not rewrite them while they are being typed.
  await friday.pressSequentially('8-12');
  await expect(page.getByRole('row', { name: 'Friday' })).toContainText('4h');
  // The trailing comma makes the text invalid, yet the last readable hours stay in force: the run
  // below still counts 4 hours on Friday.
  await friday.press(',');
  await expect(friday).toHaveAttribute('aria-invalid', 'true');
  const holiday = page.getByLabel('New holiday');
  // A day and month without a year are not enough to enable Add; the full date below is taken with
  // Enter.
  await holiday.pressSequentially('10 March');
  await expect(page.getByRole('dialog').getByRole('button', { name: 'Add', exact: true }).first()).toBeDisabled();
  await holiday.fill('2026-03-10');
  await holiday.press('Enter');
  await expect(page.getByRole('heading', { name: 'Holidays' })).toContainText('· 1');
  await dialogButton(page, 'Close').click();
  await schedule(page);
  // Monday gives 8 hours, Tuesday the 10th is the holiday, Wednesday and Thursday give 16 and the
  // short Friday 4. Of the 40 hours 12 are left: 8 on Monday the 16th and 4 on the 17th.
  await expect(row).toContainText('17-Mar-26');

  // Saved before anything is undone, so this file keeps the holiday that the open plan loses next.
  const file = await downloadedFile(page, () => fromMenu(page, 'File', /^Save project file/i));
  await expect(p6Status(page)).toContainText('Project saved.');
  // The run itself is undone first.
  for (const undone of ['Data date', 'Add holiday']) {
    await page.keyboard.press('Control+z');
    await expect(p6Status(page)).toContainText(`Undid: ${undone}`);
  }
  await schedule(page);
  // With the holiday undone but the short Friday kept, the first week gives 4 × 8 + 4 = 36 hours,
  // and the last 4 fall on Monday the 16th.
  await expect(row).toContainText('16-Mar-26');

  await chooseFile(page, file, () => fromMenu(page, 'File', 'Open Project File…'));
  await press(page, 'OK');
  // No run comes before this check: the finish is there as soon as the saved file is open.
  await expect(row).toContainText('17-Mar-26');
  await fromMenu(page, 'Enterprise', 'Calendars…');
  await expect(friday).toHaveValue('08:00-12:00');
  await expect(page.getByRole('row', { name: '10-Mar-26 Tuesday' })).toBeVisible();
});

test('a plan keeps to whole weeks when its site begins at 07:00, with a deadline on a Friday', async ({ page }) => {
  // The data date lies one hour after the 07:00 at which the site begins. Counted strictly from
  // 08:00, the 40 hours of A would end on Monday the 16th at 08:00 and push B along too; both must
  // still finish on their Fridays.
  const start = at('2026-03-09 08:00');
  await startInP6(page);
  await openProject(page, exampleProject({ A: {}, B: {} }, ['A FS B'], { dataDate: start, plannedStart: start }));
  await fromMenu(page, 'Enterprise', 'Calendars…');
  for (const day of ['Monday', 'Tuesday', 'Wednesday', 'Thursday', 'Friday']) {
    const hours = page.getByLabel(`Working hours on ${day}`);
    await hours.fill('');
    await hours.pressSequentially('7-12, 13-16');
  }
  await dialogButton(page, 'Close').click();
  await schedule(page);
  await expect(activityRow(page, 'Activity A')).toContainText('13-Mar-26');
  await expect(activityRow(page, 'Activity B')).toContainText('20-Mar-26');

  await activityRow(page, 'Activity B').click();
  await page.getByRole('tab', { name: 'Status' }).click();
  await page.getByRole('combobox', { name: 'Constraint' }).selectOption('Finish on or before');
  const date = page.getByLabel('Constraint date');
  await date.fill('27-Mar-26');
  await date.press('Tab');
  // Only a day was typed. As a finish deadline it takes the end of that Friday's work, 16:00 in
  // the hours set above.
  await expect(date).toHaveValue('27-Mar-26 16:00');
});

test('what is typed stays in its field, and the table and the details follow it', async ({ page }) => {
  await startInP6(page);
  await openProject(page, project);
  const row = activityRow(page, 'Activity A');
  await row.click();
  await fromMenu(page, 'Enterprise', 'Calendars…');
  const hours = page.getByLabel(/^Hours per day/);
  await hours.press('End');
  // The field goes from 8 through empty and 1 to 10, and must not put a value of its own in
  // between.
  for (const key of ['Backspace', '1', '0']) await hours.press(key);
  await expect(hours).toHaveValue('10');
  // A's 40 hours make 4 days of 10 hours. The table behind the open dialog has to follow without a
  // run.
  await expect(row.locator('.p6t-td').nth(2)).toHaveText('4');
  // A comma serves as the decimal sign: 40 hours at 2,5 a day are 16 days.
  for (const key of ['Backspace', 'Backspace', '2', ',', '5']) await hours.press(key);
  await expect(row.locator('.p6t-td').nth(2)).toHaveText('16');

  await page.getByRole('dialog').getByRole('option', { name: 'Night' }).click();
  await page.getByLabel('Calendar name').fill('Night shift');
  await page.keyboard.press('Enter');
  // The details below the table show Activity A because its row was clicked at the start. They
  // must offer the calendar under its new name, and this choice gives it the one activity that the
  // question before deletion counts.
  await page.locator('.p6-lowerbody').getByLabel('Calendar').selectOption('Night shift');

  await fromMenu(page, 'Enterprise', 'Calendars…');
  const list = page.getByRole('listbox', { name: 'Project calendars' });
  await list.getByRole('option', { name: 'Night shift' }).click();
  await page.getByRole('dialog').getByRole('button', { name: 'Delete', exact: true }).click();
  await expect(page.getByText('Delete Night shift? Its 1 activity moves to the default calendar.')).toBeVisible();
  await page.getByRole('button', { name: 'OK', exact: true }).click();
  await expect(list.getByRole('option')).toHaveCount(1);
});

test('with several projects open, another default calendar is refused in the dialog', async ({ page }) => {
  await startInP6(page);
  // Merging a single project is enough to get a plan of the kind that refuses another default
  // calendar.
  await openProject(page, mergeProjects([{ schedule: project }]));
  await fromMenu(page, 'Enterprise', 'Calendars…');
  await page.getByRole('option', { name: 'Night' }).click();
  await page.getByRole('button', { name: 'Set default' }).click();
  await expect(page.getByRole('dialog').getByRole('alert')).toContainText('This belongs to a single project');
});
