/*
 * Tests the project details dialog from two sides. A new project is given names, dates and
 * defaults, which a new activity and a progress update must then take up. With two projects merged
 * into one view, the same fields refuse changes and give the reason. The first test fixes the
 * clock before the app starts, since the first data date comes from today's date.
 */
import { expect, type Page, test } from '@playwright/test';
import { mergeProjects } from '../src/core/merged-projects/merge';
import { exampleProject } from '../src/core/schedule/example-project.fixture';
import { activityRow, activityRows, dialogButton, fromMenu, openProject, p6Status, startInP6 } from './p6-screen';
import { failOnPageErrors } from './screen';

// Where the evening is the next day elsewhere.
test.use({ timezoneId: 'America/Denver' });
test.beforeEach(failOnPageErrors);

const dialog = (page: Page) => page.getByRole('dialog');
const showTab = (page: Page, name: string) => dialog(page).getByRole('tab', { name }).click();

test('a new project is named and dated, gives its defaults to a new activity, and gets on by a week', async ({
  page,
}) => {
  // Seven in the evening in Denver is already 02:00 on 6 March in UTC. The data date must still be
  // 5 March, so the day has to be taken from local time. Timers go on running with a fixed time.
  await page.clock.setFixedTime('2026-03-05T19:00-07:00');
  await startInP6(page);
  await fromMenu(page, 'Enterprise', 'Projects');
  await expect(page.getByText('No projects in the database yet.')).toBeVisible();
  await fromMenu(page, 'File', 'New…');
  await expect(p6Status(page)).toContainText('Data Date: 05-Mar-26');
  await page.getByLabel('Project ID').fill('HALL');
  await page.getByLabel('Project Name').fill('Sports hall');
  // The title of the dialog follows the ID as it is typed.
  await expect(dialog(page)).toHaveAccessibleName('Project Details – HALL');

  await showTab(page, 'Dates');
  await dialog(page).getByLabel('Data Date').fill('2026-03-09');
  await page.getByLabel('Project Planned Start').fill('2026-03-09');
  await showTab(page, 'Defaults');
  const duration = page.getByLabel('Original Duration (days)');
  const increment = page.getByLabel('Increment', { exact: true });
  await duration.fill('20');
  await page.getByLabel('Activity ID Prefix').fill('H');
  // An emptied field counts as the usual value, but must not show it before it has been left.
  await increment.press('ControlOrMeta+A');
  await page.keyboard.press('Delete');
  await expect(increment).toHaveValue('');
  await page.keyboard.press('Tab');
  await expect(increment).toHaveValue('10');
  await dialogButton(page, 'Close').click();
  await expect(page.getByRole('row', { name: 'HALL Sports hall 0 500 <Current Project> 09-Mar-26' })).toBeVisible();

  await fromMenu(page, 'Enterprise', 'Projects');
  // The window may be reached through a tab or a button. Where both are there, first() keeps the
  // click from failing on two matches.
  await page
    .getByRole('tab', { name: 'Activities' })
    .or(page.getByRole('button', { name: 'Activities' }))
    .first()
    .click();
  await fromMenu(page, 'Edit', 'Add');
  await page.keyboard.press('Escape');
  // The prefix H and the duration of 20 days come from the defaults entered above.
  await expect(activityRow(page, 'H1000')).toContainText('20');

  await fromMenu(page, 'Tools', 'Update Progress…');
  const newDate = page.getByLabel('New data date');
  // The proposal is the data date and a week: 9 March becomes 16 March.
  await expect(newDate).toHaveValue('16-Mar-26');
  // A slip in the year must be refused with a message, and the dialog stays open for the
  // correction.
  await newDate.fill('1026-03-16');
  await dialogButton(page, 'Apply').click();
  await expect(page.getByRole('alert')).toContainText('New data date needs a day, a month and a year');
  await newDate.fill('2026-03-16');
  await dialogButton(page, 'Apply').click();
  await expect(p6Status(page)).toContainText('Progress updated to 16-Mar-26: 1 started, 0 finished, 1 in progress.');
  // From 9 to 16 March lie five working days, and 5 of 20 give 25%.
  await expect(activityRow(page, 'H1000')).toContainText('25%');
});

test('with several projects open, the dialog says why a detail cannot be changed', async ({ page }) => {
  await startInP6(page);
  // The same project goes in twice, so its single activity must appear as two rows.
  const member = { schedule: exampleProject({ A: {} }) };
  await openProject(page, mergeProjects([member, member]));
  await expect(activityRows(page)).toHaveCount(2);
  await fromMenu(page, 'Project', 'Project Details…');
  await page.getByLabel('Strategic Priority').fill('7');
  await expect(dialog(page).getByRole('alert')).toContainText('This belongs to a single project');
  // A single key press is enough to bring up the reason, without leaving the field.
  await page.getByLabel('Project Name').press('X');
  await expect(dialog(page).getByRole('alert')).toContainText('This belongs to a single project');

  await showTab(page, 'Dates');
  const deadline = page.getByLabel('Must Finish By');
  await deadline.fill('31-Dec-26');
  await deadline.press('Tab');
  // The refused date stays in the field after it has been left, and the reason is tied to the
  // field as its description, so the user sees what was not taken and why.
  await expect(deadline).toHaveValue('31-Dec-26');
  await expect(deadline).toHaveAccessibleDescription(/^This belongs to a single project/);
});
