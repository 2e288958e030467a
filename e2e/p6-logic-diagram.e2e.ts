/*
 * Checks that the logic diagram shares its selection with the table and the details below, and
 * shows only the activities that pass the filters. Selecting a bar by mouse or arrow key is read
 * back from the Name field, and typing in that field is read back from the bar. The second test
 * combines the "Critical only" tick with the search text.
 */
import { expect, type Page, test } from '@playwright/test';
import { activityRow, fromMenu, openBuilding } from './p6-screen';
import { failOnPageErrors } from './screen';

test.beforeEach(failOnPageErrors);

const diagram = (page: Page) => page.getByRole('listbox', { name: 'Timescaled logic diagram' });
const bar = (page: Page, code: string) => diagram(page).getByRole('option', { name: code });
const selected = (page: Page) => diagram(page).getByRole('option', { selected: true });
const zoom = (page: Page) => page.getByRole('combobox', { name: 'Zoom' });
const activityName = (page: Page) => page.locator('.p6-lowerbody').getByLabel('Name');
const note = (page: Page) => page.getByText('No scheduled activities yet.');

test('the logic diagram goes on with the selection of the table, by mouse and keys, and gives it back', async ({
  page,
}) => {
  await openBuilding(page);
  await activityRow(page, 'EN-410').click();
  // In a narrow window the bar is in view only if the diagram scrolls to it when opened.
  await page.setViewportSize({ width: 800, height: 900 });
  await fromMenu(page, 'View', 'Show on Top: Timescaled Logic Diagram');
  await expect(selected(page)).toHaveText('EN-410 External Walls Level 1');
  await expect(selected(page)).toBeInViewport();
  await page.setViewportSize({ width: 1440, height: 900 });
  await expect(page.getByText('14 activities on 9 rows · 14 relationships')).toBeVisible();

  // From EN-410, Left goes to the bar before it and Up to a bar on a row above. The Name field
  // shows where the selection went.
  await page.keyboard.press('ArrowLeft');
  await expect(activityName(page)).toHaveValue('External Walls Ground Floor');
  await page.keyboard.press('ArrowUp');
  await expect(activityName(page)).toHaveValue('Level 1 Slab');
  await bar(page, 'ST-310').click();
  await expect(activityName(page)).toHaveValue('Roof Slab');
  await activityName(page).fill('Roof');
  await expect(selected(page)).toHaveText('ST-310 Roof');
  // The command works on the bar selected in the diagram, which the dialog names.
  await fromMenu(page, 'Edit', 'Assign Predecessors…');
  await expect(page.getByRole('dialog')).toContainText('ST-310');
  await page.keyboard.press('Escape');

  // At the finest zoom the project is wider than its pane; the selected bar stays where it is.
  const { x, width } = (await selected(page).boundingBox())!;
  await zoom(page).selectOption('Days');
  // Waits until the bar has more than doubled in width. Its left edge is compared only then, as it
  // would match trivially before the zoom has taken effect.
  await expect.poll(async () => (await selected(page).boundingBox())!.width).toBeGreaterThan(2 * width);
  expect(Math.abs((await selected(page).boundingBox())!.x - x)).toBeLessThan(2);
  await fromMenu(page, 'View', 'Fit Timescale');
  await expect(zoom(page)).toHaveValue('6');

  await fromMenu(page, 'View', 'Show on Top: Gantt Chart');
  await expect(diagram(page)).toBeHidden();
  await expect(page.locator('.p6t-row.selected')).toContainText('ST-310');
});

test('the diagram shows what the filters and "Critical only" let pass', async ({ page }) => {
  await openBuilding(page);
  await page.getByRole('button', { name: 'Timescaled Logic Diagram' }).click();
  const criticalOnly = page.getByLabel('Critical only');
  await criticalOnly.check();
  await expect(bar(page, 'ST-310')).toBeVisible();
  await expect(bar(page, 'EN-400')).toBeHidden();
  // Selects only what the diagram shows: the question speaks of 5 activities out of 14. Escape
  // leaves them in place.
  await page.keyboard.press('Control+A');
  await page.getByRole('button', { name: 'Delete', exact: true }).click();
  await expect(page.getByRole('dialog')).toContainText(/^Delete 5 activities/);
  await page.keyboard.press('Escape');

  // EN-400 matches the search, whatever the case of the letters, but is not critical. Both
  // conditions apply, so no bar is left until the tick is taken away.
  await page.getByLabel('Find activity ID or name').fill('en-400');
  await expect(note(page)).toBeVisible();
  await criticalOnly.uncheck();
  await expect(diagram(page).getByRole('option')).toHaveText(['EN-400 External Walls Ground Floor']);
  await page.getByLabel('Find activity ID or name').fill('nowhere');
  await expect(page.getByText('No activity matches the filter or the find text.')).toBeVisible();
});
