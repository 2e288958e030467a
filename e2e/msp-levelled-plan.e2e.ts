/*
 * Drives one small plan through its whole life in the MSP screen: two walls that share a mason are
 * typed, priced, levelled, baselined, given a day off, updated, saved and opened again. The steps
 * build on one another in a single page, so a date expected late in the test rests on what was
 * typed early. At the end the statistics, task rows and bar styles are read before saving and
 * again after a reload, and the two readings must be equal.
 */
import { expect, test } from '@playwright/test';
import { choose, dialog, message, press, startInMsp, taskCell, taskRows, typeCells } from './msp-screen';
import { failOnPageErrors, row } from './screen';

test.beforeEach(failOnPageErrors);

test('a mason with two tasks at once is levelled, and all figures are there again after saving', async ({ page }) => {
  // The page's date is set before the project is made, because the new tasks are expected to start
  // on it, Monday 2 March.
  await page.clock.setSystemTime('2026-03-02T09:00');
  await startInMsp(page);
  await page.getByRole('button', { name: 'start a new one' }).click();
  await page.keyboard.type('Boundary wall');
  await page.keyboard.press('Enter');
  await typeCells(page, 'North wall Enter', 'South wall Enter');
  for (const task of ['North wall', 'South wall']) {
    await taskCell(page, task, 'Duration').click();
    await typeCells(page, '1w Enter');
  }

  await choose(page, 'Resource', 'Add Resources');
  await typeCells(page, 'Mason Enter');
  await row(page, 'Mason').getByText('0.00/hr').first().dblclick();
  await typeCells(page, '40 Enter');
  await expect(row(page, 'Mason')).toContainText('40.00/hr');

  await choose(page, 'View', 'Gantt Chart');
  for (const task of ['North wall', 'South wall']) {
    await taskCell(page, task, 'Task Name').click();
    await choose(page, 'Resource', 'Assign Resources');
    await dialog(page).getByRole('row', { name: 'Mason' }).dblclick();
    await page.keyboard.press('Escape');
  }
  // A function rather than a value, so that polling reads both cells again until the screen has
  // caught up.
  const starts = () =>
    Promise.all(['North wall', 'South wall'].map((task) => taskCell(page, task, 'Start').innerText()));
  await expect.poll(starts).toEqual(['Mon 02/03/26', 'Mon 02/03/26']);

  // Two tasks of 40 hours in the same week make 80 hours for one mason. That cell must be there
  // before levelling and gone after it.
  const weekOf = (hours: string) => page.locator('.usage-row .over', { hasText: hours });
  await choose(page, 'View', 'Resource Usage');
  await expect(weekOf('80h')).toBeVisible();
  await choose(page, 'Resource', 'Level All');
  await expect(message(page)).toContainText('Levelled. Project finish 13-Mar-26.');
  await expect(weekOf('80h')).toHaveCount(0);

  await choose(page, 'View', 'Gantt Chart');
  // North wall keeps 2 to 6 March and South wall gets the following week, 9 to 13 March, which
  // gives the finish in the message.
  const levelled = ['Mon 02/03/26', 'Mon 09/03/26'];
  await expect.poll(starts).toEqual(levelled);
  await choose(page, 'Project', 'Set Baseline ▾', 'Set Baseline…');
  await press(page, 'OK');
  await expect(message(page)).toContainText('Baseline set for the entire project.');
  // An edit on which the project is calculated anew.
  await taskCell(page, 'North wall', 'Task Name').click();
  await choose(page, 'Task', 'Milestone');
  await typeCells(page, 'Handover Enter');
  await expect(message(page)).toContainText('Scheduled: finish');
  await expect.poll(starts).toEqual(levelled);

  await choose(page, 'Project', 'Change Working Time');
  await press(page, '4');
  await press(page, 'Add exception on 4 Mar');
  await press(page, 'OK');
  // Without 4 March, the five days of North wall are 2, 3, 5, 6 and 9 March. South wall therefore
  // starts on the 10th, although nobody has levelled again.
  await expect(taskCell(page, 'North wall', 'Finish')).toHaveText('Mon 09/03/26');
  await expect(taskCell(page, 'South wall', 'Start')).toHaveText('Tue 10/03/26');

  await choose(page, 'Project', 'Update Project');
  await dialog(page).getByLabel('Complete through', { exact: true }).fill('2026-03-09');
  await press(page, 'OK');
  await expect(message(page)).toContainText('Updated to 09-Mar-26:');

  const figures = async () => {
    await choose(page, 'Report', 'Project Statistics');
    const texts = await dialog(page).getByRole('row').allInnerTexts();
    // The statistics must be closed before the ribbon is used for the next view.
    await page.keyboard.press('Enter');
    await choose(page, 'View', 'Other Views ▾', 'Tracking Gantt');
    const bars = await page.locator('.msp-bar').evaluateAll((all) => all.map((bar) => bar.getAttribute('style')));
    return [texts, await taskRows(page).allInnerTexts(), bars];
  };
  const before = await figures();
  // Two tasks of 40 hours at 40.00 an hour cost 3,200.00; the milestone adds nothing. Tabs between
  // the cells become spaces so that the pattern can match them.
  expect(before[0].join('\n').replaceAll('\t', ' ')).toMatch(/Current .* 80 hrs .*3,200\.00/);
  await page.keyboard.press('Control+s');
  await expect(message(page)).toContainText('Saved Boundary wall');
  await page.reload();
  await page.getByRole('button', { name: 'Open one from the database' }).click();
  await page.getByRole('button', { name: 'open Boundary wall' }).click();
  // The two walls and Handover. Waiting for them keeps the second reading from starting on a sheet
  // that is still loading.
  await expect(taskRows(page)).toHaveCount(3);
  expect(await figures()).toEqual(before);
});
