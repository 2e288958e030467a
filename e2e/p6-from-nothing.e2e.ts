/*
 * Drives one browser page through the life of a small project: setup, activities, scheduling,
 * baseline, progress, a mass edit, saving and export. The steps form a chain on the same page, so
 * a step builds on what the ones before it left in the project, and moving one breaks those after
 * it. After the last edit the table's cells are kept as a snapshot, and the two closing steps
 * compare it with what the database and an XER file bring back.
 */
import { expect, type Page, test } from '@playwright/test';
import { chooseFile, downloadedFile } from './files';
import {
  activityRow,
  activityRows,
  dialogButton,
  fromMenu,
  p6Status,
  paneTool,
  showWindow,
  startInP6,
} from './p6-screen';
import { failOnPageErrors } from './screen';

test.beforeEach(failOnPageErrors);

const dialog = (page: Page) => page.getByRole('dialog');
/**
 * Returns only once the status line reports a finish date, because callers go on to read dates and
 * costs out of the table.
 */
const schedule = async (page: Page) => {
  await page.keyboard.press('F9');
  await dialogButton(page, 'Schedule').click();
  await expect(p6Status(page)).toContainText('Scheduled: finish');
};
/** What a planner would compare: the dates and the cost of every activity. */
const plan = (page: Page) =>
  activityRows(page).evaluateAll((rows) =>
    rows.map((row) => [...row.querySelectorAll('.p6t-td')].map((cell) => cell.textContent)),
  );

/**
 * The order counts: the wizard numbers the activities in steps of ten, so the tenth is A1090 and
 * A1050 is the sixth, Roof. The length also serves as the expected row count later on.
 */
const works = ['Excavate', 'Blinding', 'Footings', 'Slab', 'Walls', 'Roof', 'Windows', 'Plaster', 'Paint', 'Hand over'];

test('a small building is planned from nothing, updated, saved and handed on', async ({ page }) => {
  test.setTimeout(180_000);
  // Set before the app loads, so that its idea of today is Monday 2 March 2026. The dates expected
  // further down are counted from that day.
  await page.clock.install({ time: new Date('2026-03-02T07:30:00') });
  await page.addInitScript(
    (columns) => {
      // An init script runs again on every load, and this test reloads twice; `??=` writes the
      // layout only where none is stored. Fixed columns and the sort by code give `plan` the same
      // cells in the same order each time.
      localStorage['vantrel.p6.layout.v1'] ??= JSON.stringify({ columns, groupBy: 'none', sort: [{ field: 'code' }] });
    },
    ['code', 'name', 'od', 'pct', 'start', 'finish', 'budgetCost'].map((id) => ({ id, width: 90 })),
  );
  await startInP6(page);

  await test.step('a new project with a name of its own', async () => {
    await page.getByRole('button', { name: 'start a new one' }).click();
    await dialog(page).getByLabel('Project ID').fill('HUT');
    // The ID is expected to fill in the name as well, so this is checked before the name gets a
    // text of its own.
    await expect(dialog(page).getByLabel('Project Name')).toHaveValue('HUT');
    await dialog(page).getByLabel('Project Name').fill('Site hut');
    await dialogButton(page, 'Close').click();
  });

  await test.step('a calendar with a holiday', async () => {
    await fromMenu(page, 'Enterprise', 'Calendars…');
    // This Wednesday lies inside the first activity's five days, so it shifts a finish that the
    // scheduling step checks.
    await dialog(page).getByLabel('New holiday').fill('2026-03-04');
    await page.keyboard.press('Enter');
    await expect(dialog(page)).toContainText('Wednesday');
    await dialogButton(page, 'Close').click();
  });

  await test.step('a WBS', async () => {
    await showWindow(page, 'WBS');
    for (const name of ['Structure', 'Finishes']) {
      await paneTool(page, 'Add').click();
      // Typed keys go to whatever has the focus, so this relies on Add leaving the new element's
      // name open for typing.
      await page.keyboard.type(name);
    }
    await expect(page.locator('.p6-panetools')).toContainText('2 WBS elements');
  });

  await test.step('two resources with rates', async () => {
    await showWindow(page, 'Resources');
    for (const [code, price] of [
      ['R1', '40'],
      ['R2', '65.5'],
    ]) {
      await paneTool(page, 'Add').click();
      // The codes R1 and R2 are not typed anywhere: the app hands them out in the order of adding,
      // and the label is found by them.
      await page.getByLabel(`Price / Unit of ${code}`).fill(price);
    }
  });

  await test.step('ten linked activities, by the wizard', async () => {
    await showWindow(page, 'Activities');
    await fromMenu(page, 'Edit', 'User Preferences…');
    await page.getByRole('tab', { name: 'Assistance' }).click();
    // With this preference on, Insert opens the dialog that the loop below fills in.
    await page.getByLabel('Use New Activity Wizard').check();
    await dialogButton(page, 'Close').click();
    for (const name of works) {
      await page.keyboard.press('Insert');
      // Without `exact`, a label that merely contains these words would match too.
      await dialog(page).getByLabel('Activity Name', { exact: true }).fill(name);
      await dialogButton(page, 'Finish').click();
      await expect(activityRow(page, name)).toBeVisible();
    }
    // The one relationship comes from the wizard, which ties a new activity to the one before it;
    // the test never asks for a link here.
    await expect(p6Status(page)).toContainText('Added A1090 with 1 relationship and 0 resources.');
  });

  await test.step('resources, a further link and a code, by the assign dialogs', async () => {
    // Everything is selected first, so R1 goes to all ten activities. The click on Paint then
    // narrows the selection, and R2 goes to that one alone.
    await page.keyboard.press('Control+a');
    await fromMenu(page, 'Edit', 'Assign Resources…');
    await dialog(page).getByRole('row', { name: 'R1' }).click();
    await dialogButton(page, 'Assign').click();
    await activityRow(page, 'Paint').click();
    await fromMenu(page, 'Edit', 'Assign Resources…');
    await dialog(page).getByRole('row', { name: 'R2' }).click();
    await dialogButton(page, 'Assign').click();
    // Five days make 40 units of each resource: 40 × 40 + 40 × 65.5 = 1,600 + 2,620 = 4,220.
    await expect(activityRow(page, 'Paint')).toContainText('4,220');
    await fromMenu(page, 'Edit', 'Assign Predecessors…');
    await dialog(page).getByRole('checkbox', { name: 'A1050' }).check();
    await dialog(page).getByLabel('Lag (days)').fill('2');
    // The button's label counts the ticked predecessors, so finding it by this name also proves
    // that just one is ticked.
    await dialogButton(page, 'Assign (1)').click();
    await fromMenu(page, 'Enterprise', 'Activity Codes…');
    await dialog(page).getByLabel('New code type').fill('Phase');
    await page.keyboard.press('Enter');
    await dialogButton(page, 'Close').click();
    await page.locator('.p6-tabs').getByText('Codes').click();
    // Nobody has a value of it yet.
    await page.locator('.p6-lowerbody').getByLabel('Phase').fill('Finishes');
    await fromMenu(page, 'Edit', 'Assign Activity Codes…');
    // Neither this type nor its value exists yet; typing them creates both. Paint is still the
    // selected row, and the global change below finds it by this very pair.
    await dialog(page).getByLabel('Activity Code type').fill('Trade');
    await dialog(page).getByLabel('Code value (empty removes it)').fill('Painters');
    await dialogButton(page, 'Assign').click();
  });

  await test.step('schedule, and keep the plan as the baseline', async () => {
    await schedule(page);
    // Five working days from Monday on, around the holiday.
    await expect(activityRow(page, 'Excavate')).toContainText('09-Mar-26');
    await fromMenu(page, 'Project', 'Maintain Baselines…');
    await dialog(page).getByRole('button', { name: 'Add (copy of current project)' }).click();
    await dialog(page).getByRole('button', { name: 'Assign as Project Baseline' }).click();
    // The baseline is copied after scheduling, so its activities carry dates and all ten find
    // their counterpart.
    await expect(p6Status(page)).toContainText('10 activities matched, 0 without baseline dates.');
    await dialogButton(page, 'Close').click();
  });

  await test.step('a week of progress', async () => {
    await fromMenu(page, 'Tools', 'Update Progress…');
    await dialogButton(page, 'Apply').click();
    await expect(p6Status(page)).toContainText('Scheduled: finish');
    await expect(p6Status(page)).toContainText('09-Mar-26');
    // The trailing A marks an actual date, so the start is no longer a planned one.
    await expect(activityRow(page, 'Excavate')).toContainText('02-Mar-26 A');
  });

  await test.step('a global change to what the painters do', async () => {
    const before = await activityRow(page, 'Paint').innerText();
    await fromMenu(page, 'Tools', 'Global Change…');
    await page.getByRole('button', { name: 'Add If row' }).click();
    await page.getByLabel('Parameter 1').selectOption('Trade');
    await page.getByLabel('Operator 1', { exact: true }).selectOption('equals');
    await page.getByLabel('Value 1', { exact: true }).fill('Painters');
    await dialogButton(page, 'Change…').click();
    await expect(dialog(page)).toHaveAccessibleName(/Report: [12] changes?/);
    await dialogButton(page, 'Commit Changes').click();
    // Costs and dates are compared after a fresh run, so that the row shows the outcome of the
    // change and not a state in between.
    await schedule(page);
    expect(await activityRow(page, 'Paint').innerText()).not.toBe(before);
  });

  await test.step('the check finds no activity without logic but the ends', async () => {
    await fromMenu(page, 'Project', 'Check Schedule…');
    await expect(dialog(page).getByRole('grid', { name: 'Metrics' }).locator('tbody tr')).toHaveCount(14);
    await dialogButton(page, 'Close').click();
  });

  // Taken after the last edit. The length check keeps the later comparisons from passing on two
  // empty tables.
  const planned = await plan(page);
  expect(planned).toHaveLength(works.length);

  await test.step('saved, it is there after a reload', async () => {
    await page.keyboard.press('Control+s');
    await expect(p6Status(page)).toContainText(/[Ss]aved/);
    await page.reload();
    await page.getByRole('button', { name: 'Open one from the database' }).click();
    await page.getByRole('button', { name: 'open HUT' }).click();
    // `plan` reads the rows once and does not wait, so the full count has to be there first.
    await expect(activityRows(page)).toHaveCount(works.length);
    expect(await plan(page)).toEqual(planned);
  });

  await test.step('an XER file of it brings the same dates and costs', async () => {
    const file = await downloadedFile(page, () => fromMenu(page, 'File', 'Export… (XER)'));
    // A reload leaves no project open, so what the table shows next can only come from the file.
    await page.reload();
    await chooseFile(page, file, () => fromMenu(page, 'File', 'Import…'));
    await expect(activityRows(page)).toHaveCount(works.length);
    expect(await plan(page)).toEqual(planned);
    // The first comparison covers the dates as the file states them. Calculating them anew must
    // give the same ones, which needs the calendar, links and progress to have come along too.
    await schedule(page);
    expect(await plan(page)).toEqual(planned);
  });
});
