/*
 * Edits settings in a dialog of the MSP screen and reads their effect from the task table and the
 * bars. The first test changes a calendar and follows one task's finish; the second changes
 * colours and text size. In both, edits on different tabs or calendars gather in the dialog until
 * OK, and the first also shows that Escape drops them.
 */
import { expect, type Page, test } from '@playwright/test';
import { standardCalendar } from '../src/core/calendar/calendar';
import { exampleProject } from '../src/core/schedule/example-project.fixture';
import {
  choose,
  dialog,
  field,
  openBuildingInMsp,
  openProjectInMsp,
  press,
  taskCell,
  taskRow,
  turnTo,
  undo,
} from './msp-screen';
import { failOnPageErrors } from './screen';

test.beforeEach(failOnPageErrors);

const list = (page: Page, label: string) => dialog(page).getByRole('combobox', { name: label });

test('a holiday and a shorter Friday move a task; each calendar keeps its own edits until OK', async ({ page }) => {
  // A takes a week from Monday, 9 March 2026.
  const calendars = [standardCalendar(), standardCalendar('night', 'Night')];
  await openProjectInMsp(page, exampleProject({ A: {} }, [], { calendars }));
  const openWorkingTime = () => choose(page, 'Project', 'Change Working Time');
  await openWorkingTime();
  await expect(list(page, 'For calendar:')).toBeFocused();
  await press(page, 'OK');
  // OK with nothing changed must not leave an undo step.
  await expect(undo(page)).toBeDisabled();

  await openWorkingTime();
  await press(page, '10');
  await press(page, 'Add exception on 10 Mar');
  await page.keyboard.type('Storm');
  // The year passes through 2020.
  await field(page, 'Finish of Storm').fill('');
  await field(page, 'Finish of Storm').pressSequentially('11/03/2026');
  await field(page, 'Finish of Storm').blur();
  await expect(field(page, 'Finish of Storm')).toHaveValue('11-Mar-26');
  // The exception runs from 10 to 11 March, so its second day has to name it as well.
  await press(page, '11');
  await expect(dialog(page)).toContainText("Based on: Exception 'Storm' on calendar 'Standard 5-day'.");

  await list(page, 'For calendar:').selectOption('Night');
  await expect(dialog(page)).toContainText('No exceptions yet.');
  await press(page, 'Create New Calendar…');
  await page.getByRole('textbox', { name: 'Answer' }).fill('Weekend');
  await page.keyboard.press('Enter');
  await expect(list(page, 'For calendar:').locator(':checked')).toHaveText('Weekend');
  await list(page, 'For calendar:').selectOption('Standard 5-day (Project Calendar)');
  await expect(field(page, 'Name 1')).toHaveValue('Storm');

  await turnTo(page, 'Work Weeks');
  // The times below belong to the ticked days. With Monday off and Friday on, only Friday is
  // changed.
  await field(page, 'Mon').uncheck();
  await field(page, 'Fri').check();
  // A lone "1" is no time: Friday keeps its old hours, and OK is refused with the dialog left
  // open.
  await field(page, 'To 2').fill('1');
  await expect(dialog(page).locator('.choice', { hasText: 'Fri' })).toContainText('13:00–17:00');
  await press(page, 'OK');
  await expect(dialog(page).getByRole('alert')).toContainText('two times such as 08:00 and 17:00');
  // Emptying both ends removes the second shift, which leaves Friday with four hours. Enter in a
  // field then acts as OK.
  await field(page, 'To 2').fill('');
  await field(page, 'From 2').fill('');
  await field(page, 'To 2').press('Enter');
  await expect(dialog(page)).toHaveCount(0);
  // The task needs 40 hours. Monday 9 March gives 8, the two days of the storm none, Thursday 8,
  // the short Friday 4, Monday and Tuesday 16, which makes 36; the last 4 fall on Wednesday 18
  // March.
  await expect(taskCell(page, 'Activity A', 'Finish')).toHaveText('Wed 18/03/26');
  // Four days of 8 hours and one of 4 make 36 hours, and 36 / 5 = 7.2.
  await expect(page.getByRole('status')).toContainText('A day of "Standard 5-day" now counts 7.2 hours.');

  await openWorkingTime();
  await expect(list(page, 'For calendar:').locator('option')).toHaveText([/^Standard/, 'Night', 'Weekend']);
  await expect(field(page, 'Name 1')).toHaveValue('Storm');
  await press(page, 'Delete');
  // Escape drops the deletion, so the undo that follows meets the earlier OK and takes back
  // holiday and short Friday in one step.
  await page.keyboard.press('Escape');
  await undo(page).click();
  await expect(taskCell(page, 'Activity A', 'Finish')).toHaveText('Fri 13/03/26');
});

test('the colours of bars and the size of texts are chosen together, and reset apart', async ({ page }) => {
  await openBuildingInMsp(page);
  const bar = page.locator('.msp-bar.plain').first();
  const sizeOfTexts = () => taskRow(page, 'Excavation').evaluate((row) => getComputedStyle(row).fontSize);
  // Read before anything is changed, as the last line compares the reset bar with it.
  const usual = await bar.evaluate((element) => getComputedStyle(element).backgroundColor);
  await choose(page, 'Format', 'Text Styles');
  await list(page, 'Size (all text):').selectOption('16');
  // The size chosen on the other tab has to survive this turn, since one OK applies both.
  await turnTo(page, 'Bar Styles');
  await expect(page.getByRole('dialog', { name: 'Bar Styles' })).toBeVisible();
  await field(page, 'Task colour').fill('#ff0000');
  await press(page, 'OK');
  await expect(bar).toHaveCSS('background-color', 'rgb(255, 0, 0)');
  expect(await sizeOfTexts()).toBe('16px');

  await choose(page, 'Format', 'Text Styles');
  await press(page, 'Reset');
  await press(page, 'OK');
  expect(await sizeOfTexts()).toBe('12px');
  // Reset on the tab for texts must leave the colour of the bars alone.
  await expect(bar).toHaveCSS('background-color', 'rgb(255, 0, 0)');
  await choose(page, 'Format', 'Bar Styles');
  await press(page, 'Reset');
  await press(page, 'OK');
  await expect(bar).toHaveCSS('background-color', usual);
});
