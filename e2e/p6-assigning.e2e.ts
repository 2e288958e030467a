/*
 * Links activities and assigns resources through the dialogs of the P6 screen, and reads the
 * outcome from the status line and the details tabs. The tests cover ticks that outlast a search,
 * Activity IDs shared by several open projects, and assigning what is already there. The first and
 * the last assign the same thing twice, so the second round relies on the first.
 */
import { expect, type Page, test } from '@playwright/test';
import { mergeProjects } from '../src/core/merged-projects/merge';
import { exampleProject } from '../src/core/schedule/example-project.fixture';
import { activityRow, dialogButton, fromMenu, openBuilding, openProject, p6Status, startInP6 } from './p6-screen';
import { failOnPageErrors } from './screen';

test.beforeEach(failOnPageErrors);

const dialog = (page: Page) => page.getByRole('dialog');

test('ticked activities become predecessors, whatever is searched for meanwhile', async ({ page }) => {
  await openBuilding(page);
  await activityRow(page, 'EN-410').click();
  await fromMenu(page, 'Edit', 'Assign Predecessors…');
  await expect(dialog(page)).toHaveAccessibleName('Assign Predecessors – EN-410');
  await expect(dialog(page).getByLabel('Search Activity ID or name')).toBeFocused();
  await page.keyboard.type('scaffolding');
  await dialog(page).getByText('Scaffolding Erect & Strike').click();
  await dialog(page).getByLabel('Search Activity ID or name').fill('mobile crane');
  await dialog(page).getByRole('checkbox', { name: 'LG-100' }).press('Space');
  // An empty search lists everything again, and both ticks made under different searches are still
  // set.
  await dialog(page).getByLabel('Search Activity ID or name').fill('');
  await expect(dialog(page).getByRole('checkbox', { checked: true })).toHaveCount(2);
  // An activity is not offered as its own predecessor.
  await expect(dialog(page).getByText('EN-410', { exact: true })).toHaveCount(0);
  await dialog(page).getByLabel('Lag (days)').press('Control+A');
  // The comma is taken as a thousands separator: "1,500" becomes 1500, not one and a half.
  await page.keyboard.type('1,500');
  await expect(dialog(page).getByLabel('Lag (days)')).toHaveValue('1500');
  await dialog(page).getByLabel('Lag (days)').fill('1.5');
  await dialogButton(page, 'Assign (2)').click();
  await expect(p6Status(page)).toContainText('Assigned 2 predecessors to EN-410.');
  await page.getByRole('tab', { name: 'Predecessors' }).click();
  const links = page.locator('.details-links tr');
  const crane = links.filter({ hasText: 'LG-100' });
  await expect(crane.getByTitle('Lag (days)')).toHaveValue('1.5');

  await fromMenu(page, 'Edit', 'Assign Predecessors…');
  await dialog(page).getByRole('checkbox', { name: 'LG-100' }).check();
  await dialogButton(page, 'Assign (1)').click();
  // The link exists already, so nothing is assigned.
  await expect(p6Status(page)).toContainText('Assigned 0 predecessors to EN-410.');
  // That empty assignment left no undo step: this one undo reaches the first assignment and
  // removes the crane's link.
  await fromMenu(page, 'Edit', /^Undo/);
  await expect(crane).toHaveCount(0);
});

test('of several open projects with the same Activity IDs, each list says to which one a link leads', async ({
  page,
}) => {
  // Makes a project whose activities are named after their codes, so ROOF becomes "ROOF work". The
  // project code is then the one thing that tells equal activities apart.
  const member = (projectCode: string, ...codes: string[]) => ({
    schedule: exampleProject(Object.fromEntries(codes.map((code) => [code, { name: `${code} work` }])), [], {
      projectCode,
    }),
  });
  await startInP6(page);
  await openProject(
    page,
    mergeProjects([
      member('NORTH', 'GATE', 'ROOF'),
      member('EAST', 'ROOF', 'SLAB', 'WALL'),
      member('WEST', 'ROOF', 'SLAB'),
    ]),
  );
  await activityRow(page, 'GATE').click();
  await fromMenu(page, 'Edit', 'Assign Successors…');
  await expect(dialog(page).getByRole('columnheader', { name: 'Project ID' })).toBeVisible();
  await dialog(page).getByRole('searchbox').fill('slab');
  await expect(dialog(page).getByRole('checkbox')).toHaveCount(2);
  await dialog(page).getByRole('row', { name: 'SLAB work WEST' }).click();
  await dialogButton(page, 'Assign (1)').click();

  await page.getByRole('tab', { name: 'Successors' }).click();
  const typed = page.getByLabel('Activity ID of a new successor');
  const links = page.locator('.details-links tr td:first-child');
  // Capitals do not matter. "roof" finds the one in GATE's own project first, "wall" the only one
  // elsewhere, and "slab" fits both EAST and WEST, so it is refused with a message and adds no
  // link.
  for (const code of ['roof', 'wall', 'slab']) {
    await typed.fill(code);
    await typed.press('Enter');
  }
  await expect(p6Status(page)).toContainText('Several other projects have an activity with ID slab: EAST, WEST.');
  // The project stands in brackets only where the link leaves GATE's own.
  await expect(links).toHaveText(['SLAB (WEST) SLAB work', 'ROOF ROOF work', 'WALL (EAST) WALL work']);
});

test('a resource is put to work on all selected activities that lack it', async ({ page }) => {
  await openBuilding(page);
  await activityRow(page, 'SW-100').click();
  // Shift takes in the range between the two, which makes three activities.
  await activityRow(page, 'SW-120').click({ modifiers: ['Shift'] });
  await fromMenu(page, 'Edit', 'Assign Resources…');
  await expect(dialog(page)).toHaveAccessibleName('Assign Resources – 3 activities');
  // Row 0 is the header. The first resource has the focus but is not chosen yet, so Assign stays
  // disabled until Space.
  await expect(dialog(page).getByRole('row').nth(1)).toBeFocused();
  await expect(dialogButton(page, 'Assign')).toBeDisabled();
  await page.keyboard.press('Space');
  await expect(dialogButton(page, 'Assign')).toBeEnabled();
  // The locator is looked up anew at each use, so it also finds the row in the second dialog.
  const last = dialog(page).getByRole('row').last();
  const code = await last.getByRole('gridcell').first().innerText();
  await last.click();
  await dialogButton(page, 'Assign').click();
  await expect(p6Status(page)).toContainText(`Assigned ${code} to`);
  await fromMenu(page, 'Edit', 'Assign Resources…');
  await last.click();
  await dialogButton(page, 'Assign').click();
  // All three have the resource by now and are passed over.
  await expect(p6Status(page)).toContainText(`Assigned ${code} to 0 activities.`);
});
