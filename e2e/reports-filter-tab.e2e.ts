/*
 * Runs two browser tests of what the inspector does to a single dashboard card: its filter, and
 * the columns and sort of an activity table. Both begin with openSampleDashboard, which loads the
 * sample project and then imports a dashboard made of the given widgets. After that a test selects
 * a card, acts in the inspector and reads the outcome from the cards themselves.
 */
import { expect, type Page, test } from '@playwright/test';
import { activityRows, fromMenu, startInP6 } from './p6-screen';
import { card, openDashboard } from './reports-screen';
import { failOnPageErrors } from './screen';

test.beforeEach(failOnPageErrors);

const inspector = (page: Page) => page.getByRole('complementary', { name: 'Inspector' });

async function openSampleDashboard(page: Page, widgets: object[]): Promise<void> {
  await startInP6(page);
  await fromMenu(page, 'File', /^Sample: .*GIS/);
  // The sample has to be there before the reports are opened, so that the cards show its
  // activities.
  await expect(activityRows(page).first()).toBeVisible();
  await openDashboard(page, { widgets });
}

test('a card is restricted to groups of the project, and the others stay as they are', async ({ page }) => {
  const tile = { kind: 'kpi', metric: 'activities', w: 12, h: 1 };
  // This filter comes with the imported card, and is later taken away by its own button.
  const where = [{ dimension: 'wbs1', values: ['Left out since'] }];
  await openSampleDashboard(page, [
    { ...tile, id: 'part', title: 'Part' },
    { ...tile, id: 'old', title: 'Old', where },
    { ...tile, id: 'all', title: 'All' },
  ]);
  const figure = (title: string) => card(page, title).locator('.widget-body');
  // The text is read once, while figure() gives a locator that is looked up again at each check.
  // The card All gets no filter, so it also shows that the others are left alone.
  const whole = await figure('All').innerText();
  await expect(figure('Part')).toHaveText(whole);

  await card(page, 'Part').getByRole('heading').click();
  await inspector(page).getByRole('tab', { name: 'Filter' }).click();
  const group = inspector(page).getByRole('button', { name: 'Procurement' });
  await group.click();
  await expect(inspector(page)).toContainText('Active: WBS level 1 = Procurement clear');
  await expect(figure('Part')).not.toHaveText(whole);
  await expect(figure('All')).toHaveText(whole);
  await group.click();
  await expect(figure('Part')).toHaveText(whole);
  await expect(inspector(page)).not.toContainText('Active:');

  await card(page, 'Old').getByRole('heading').click();
  // A name given as a string matches in part, so a plain "Filter" would pass without the dot as
  // well.
  await inspector(page).getByRole('tab', { name: 'Filter •' }).click();
  // Pressed by key, because the focus is checked afterwards: it has to land on another button and
  // not get lost.
  await inspector(page).getByRole('button', { name: 'Left out since' }).press('Enter');
  await expect(figure('Old')).toHaveText(whole);
  await expect(inspector(page).getByRole('button', { name: 'General' })).toBeFocused();
});

test('a table of activities gets other columns and another sort', async ({ page }) => {
  await openSampleDashboard(page, [{ id: 't', kind: 'table', title: 'Work', w: 12, h: 2, filter: 'all' }]);
  const heads = card(page, 'Work').getByRole('columnheader');
  await card(page, 'Work').getByRole('button', { name: 'Finish', exact: true }).click();
  const columns = inspector(page).getByRole('group', { name: 'Columns' });
  // The match is exact, since a loose one ignores case and would find "ID" within other words.
  const column = (name: string) => columns.getByRole('listitem').filter({ has: page.getByText(name, { exact: true }) });
  for (const name of ['BL Finish', 'Var (d)', 'TF (d)', 'Start']) {
    await column(name).getByRole('button', { name: 'Remove column' }).click();
  }
  await columns.getByRole('combobox', { name: '+ Add column…' }).selectOption('WBS level 1');
  // The new column starts at the end, after % and Finish. Two moves bring it before %, and the
  // second Enter reaches the same button only if the focus has moved along with the column.
  await column('WBS L1').getByRole('button', { name: 'Move left' }).press('Enter');
  await page.keyboard.press('Enter');
  await expect(heads).toHaveText(['ID', 'Name', 'WBS L1', '%', 'Finish ▴']);

  await columns.getByRole('combobox', { name: 'Default sort', exact: true }).selectOption('ID');
  await columns.getByRole('combobox', { name: /^Direction/ }).selectOption('Descending');
  await expect(heads).toHaveText(['ID ▾', 'Name', 'WBS L1', '%', 'Finish']);
  // The sort outlives its column: with ID no longer shown, the choice still has the value "code".
  await column('ID').getByRole('button', { name: 'Remove column' }).click();
  await expect(columns.getByRole('combobox', { name: 'Default sort', exact: true })).toHaveValue('code');
});
