import { expect, type Page, test } from '@playwright/test';
import { mergeProjects } from '../src/core/portfolio/merge';
import { exampleProject } from '../src/core/schedule/example-project.fixture';
import type { Schedule } from '../src/core/schedule/schedule';
import { serializeProjectFile } from '../src/interchange/project-file';
import { buildSampleProject } from '../src/interchange/samples/registry';
import { chooseFile, downloadedFile } from './files';
import { activityRow, activityRows, dialogButton, fromMenu, p6Status, startInP6 } from './p6-screen';
import { failOnPageErrors } from './screen';

test.beforeEach(failOnPageErrors);

/** B follows A for a week each; C, beside them, has two days of float. */
const project = exampleProject({ A: {}, B: {}, C: { hours: 64 } }, ['A FS B']);

async function openProject(page: Page, schedule: Schedule): Promise<void> {
  const content = serializeProjectFile({ ...buildSampleProject('rc'), links: [], schedule });
  await chooseFile(page, { name: 'example.json', content }, () => fromMenu(page, 'File', 'Open Project File…'));
  await expect(activityRows(page).first()).toBeVisible();
}

test('F9 asks for the data date, refuses a short year, schedules and saves the log', async ({ page }) => {
  await startInP6(page);
  await page.keyboard.press('F9');
  await openProject(page, project);
  const dialog = page.getByRole('dialog');
  await expect(dialog).toBeHidden();

  await page.keyboard.press('F9');
  await page.keyboard.press('Escape');
  await expect(dialog).toBeHidden();
  await expect(p6Status(page)).not.toContainText('Scheduled');

  await page.keyboard.press('F9');
  await dialog.getByLabel('Log to file').check();
  const dataDate = dialog.getByLabel('Data date', { exact: true });
  await dataDate.pressSequentially('031626');
  await page.keyboard.press('Enter');
  await expect(dialog.getByRole('alert')).toContainText('Data date needs');

  await dataDate.fill('2026-03-16');
  const log = await downloadedFile(page, () => page.keyboard.press('Enter'));
  expect(log.name).toBe('SchedLog-EX.txt');
  expect(log.content.toString()).toContain('Project start 16-Mar-26, finish 27-Mar-26');
  await expect(activityRow(page, 'Activity B')).toContainText('23-Mar-26');
  await page.keyboard.press('Control+Z');
  await expect(p6Status(page)).toContainText('Undid: Data date');
  await expect(p6Status(page)).toContainText('09-Mar-26');
});

test('Schedule Options are stored by Close alone, and the next run follows them', async ({ page }) => {
  await startInP6(page);
  await openProject(page, project);
  const threshold = page.getByLabel('Critical float threshold in days');
  const runAfter = async (button: string) => {
    await dialogButton(page, button).click();
    await page.keyboard.press('F9');
    await page.keyboard.press('Enter');
  };

  await fromMenu(page, 'Project', 'Schedule Options…');
  await threshold.fill('2');
  await runAfter('Cancel');
  await expect(p6Status(page)).toContainText('2 critical activities');

  await fromMenu(page, 'Project', 'Schedule Options…');
  await threshold.fill('2');
  await runAfter('Close');
  await expect(p6Status(page)).toContainText('3 critical activities');

  await fromMenu(page, 'Project', 'Schedule Options…');
  await expect(threshold).toHaveValue('2');
  await dialogButton(page, 'Default').click();
  await runAfter('Close');
  await expect(p6Status(page)).toContainText('2 critical activities');
});

test('with several projects open, a forecast start is refused in the dialog, which stays open', async ({ page }) => {
  await startInP6(page);
  await openProject(
    page,
    mergeProjects([project, project].map((schedule) => ({ dbId: null, version: null, schedule }))),
  );
  await page.keyboard.press('F9');
  await expect(page.getByLabel('All Projects use their own data date')).toBeChecked();
  await page.getByLabel('Data date', { exact: true }).last().fill('2026-03-16');
  await expect(page.getByLabel('Apply selected data date to all open projects')).toBeChecked();

  await page.getByLabel('Project forecast start date').pressSequentially('04012026');
  await page.keyboard.press('Enter');
  await expect(page.getByRole('dialog').getByRole('alert')).toContainText('This belongs to a single project');
  await expect(p6Status(page)).not.toContainText('Scheduled');

  for (const key of ['Delete', 'ArrowLeft', 'Delete', 'ArrowLeft', 'Delete', 'Enter']) await page.keyboard.press(key);
  await expect(p6Status(page)).toContainText('Scheduled: finish 27-Mar-26');
});
