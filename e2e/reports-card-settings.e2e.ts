/*
 * Changes cards through the inspector beside the dashboard and checks that card, fields and undo
 * agree. The inspector shows the settings of the selected card, so a card is selected before its
 * fields are used, and the locator helpers find those fields by label. The first test goes through
 * a figure, a table and a bar chart with undo in between; the second restricts cards to groups and
 * rebuilds a table's columns and sort.
 */
import { expect, type Page, test } from '@playwright/test';
import { twoPhases } from '../src/core/reports/progress/two-phases.fixture';
import { openProject, startInP6 } from './p6-screen';
import { barButton, card, inspector, openDashboard } from './reports-screen';
import { failOnPageErrors } from './screen';

test.beforeEach(failOnPageErrors);

/**
 * Without `exact`, a name also matches longer labels that contain it.
 */
const choice = (page: Page, name: string) => inspector(page).getByRole('combobox', { name, exact: true });
const field = (page: Page, name: string) => inspector(page).getByLabel(name, { exact: true });
const select = (page: Page, title: string) =>
  card(page, title)
    .locator('h3')
    .click({ position: { x: 2, y: 8 } });
const undo = (page: Page) => barButton(page, 'Undo').click();

/** Changes in quick succession are one step; after an undo and a redo, the next one begins another. */
async function beginStep(page: Page): Promise<void> {
  // The pair leaves the dashboard as it was, but needs an earlier change that can be undone.
  await undo(page);
  await barButton(page, 'Redo').click();
}

test('a card shows what is set beside it, and what an undo brings back', async ({ page }) => {
  await startInP6(page);
  await openProject(page, twoPhases);
  await openDashboard(page, {
    widgets: [
      { id: 'f', kind: 'kpi', title: 'Figure', w: 3, h: 1, metric: 'activities' },
      { id: 't', kind: 'table', title: 'Work', w: 6, h: 2, filter: 'all' },
      { id: 'b', kind: 'groupbars', title: 'Phases', w: 6, h: 2 },
    ],
  });

  await select(page, 'Figure');
  await field(page, 'Title').fill('Done');
  await choice(page, 'Measure').selectOption('% complete');
  await field(page, 'Suffix').fill(' of all');
  await choice(page, 'Decimals').selectOption('0');
  // Found by the new title, so this locator works only after the title has been filled in above.
  const figure = card(page, 'Done');
  await expect(figure).toContainText('13 of all');
  // Typed key by key, so half-finished input such as "12," must survive in the field. The comma is
  // taken as a decimal point and reads 12.5 afterwards.
  await field(page, 'Green at').pressSequentially('12,5');
  await field(page, 'Red at').pressSequentially('10');
  await expect(field(page, 'Green at')).toHaveValue('12.5');
  // A figure shown as 13 without decimals is at least 12.5, so it reaches the green threshold.
  await expect(figure.locator('.good')).toBeVisible();
  // With one threshold empty there is no status at all, not even green.
  await field(page, 'Red at').fill('');
  await expect(figure.locator('.good')).toHaveCount(0);
  // Without a new step, the undo below would also take back the title, measure and suffix.
  await beginStep(page);
  await choice(page, 'Type').selectOption('Gauge');
  await expect(page.locator('.kind-gauge')).toHaveAccessibleName('Done');
  // Changing the type has replaced the measure as well, so the undo has to restore both together.
  await expect(choice(page, 'Measure')).toHaveValue('spi');
  await undo(page);
  await expect(figure).toContainText('13 of all');

  await select(page, 'Work');
  const activities = card(page, 'Work').locator('tbody tr');
  await expect(activities).toHaveCount(3);
  await field(page, 'Max rows').fill('1');
  await expect(activities).toHaveCount(1);
  // The limit has to go first, or the single row expected below could be due to it rather than to
  // the choice.
  await field(page, 'Max rows').fill('');
  await choice(page, 'Show').selectOption('Starting soon');
  await expect(activities).toHaveText([/Cables/]);
  // Cables starts within the initial window but not within 3 days, so the table runs empty.
  await field(page, 'Window (days)').fill('3');
  await expect(card(page, 'Work')).toContainText('None.');
  await field(page, 'Window (days)').fill('');
  // The field may stay empty while it is being edited; once it is left, it reads 14 again.
  await field(page, 'Window (days)').blur();
  await expect(field(page, 'Window (days)')).toHaveValue('14');

  await select(page, 'Phases');
  await expect(choice(page, 'Weight activities by')).toHaveValue('cost');
  // Separates the grouping from the edits of the table before it, so one undo returns to wbs1 and
  // nothing more.
  await beginStep(page);
  await choice(page, 'Group by').selectOption('Activity code: Area');
  await expect(card(page, 'Phases')).toContainText('North');
  await undo(page);
  await expect(card(page, 'Phases')).toContainText('Civil');
  await expect(choice(page, 'Group by')).toHaveValue('wbs1');

  const weight = field(page, 'Weight of Civil');
  await weight.fill('6');
  await choice(page, 'Type').selectOption('Discipline control table');
  // End focuses the field with the caret behind the 6. The first Backspace empties it, the second
  // meets an empty field, and the 7 arrives only if the field has kept its focus, as page.keyboard
  // types into whatever is focused.
  await weight.press('End');
  // Without the field, the second key would remove the card.
  for (const key of ['Backspace', 'Backspace', '7']) await page.keyboard.press(key);
  await expect(weight).toHaveValue('7');
  await expect(card(page, 'Phases')).toContainText('100.00%');
});

test('a card is restricted to groups of the project, and a table gets other columns and another sort', async ({
  page,
}) => {
  const tile = { kind: 'kpi', metric: 'activities', w: 4, h: 1 };
  const where = [{ dimension: 'wbs1', values: ['Left out since'] }];
  await startInP6(page);
  await openProject(page, twoPhases);
  await openDashboard(page, {
    widgets: [
      { ...tile, id: 'part', title: 'Part' },
      { ...tile, id: 'old', title: 'Old', where },
      { ...tile, id: 'all', title: 'All' },
      { id: 't', kind: 'table', title: 'Work', w: 12, h: 2, filter: 'all' },
    ],
  });
  const figure = (title: string) => card(page, title).locator('.kpi strong');
  // Read once, as the count without any restriction that the other tiles are compared with.
  const whole = await figure('All').innerText();
  await expect(figure('Part')).toHaveText(whole);

  await select(page, 'Part');
  await inspector(page).getByRole('tab', { name: 'Filter' }).click();
  const group = inspector(page).getByRole('button', { name: 'Civil' });
  await group.click();
  await expect(inspector(page)).toContainText('Active: WBS level 1 = Civil clear');
  await expect(figure('Part')).not.toHaveText(whole);
  // The restriction belongs to the one card, so its neighbour still counts everything.
  await expect(figure('All')).toHaveText(whole);
  // A second click on the same group takes the restriction off again.
  await group.click();
  await expect(figure('Part')).toHaveText(whole);
  await expect(inspector(page)).not.toContainText('Active:');

  await select(page, 'Old');
  // The dot in the tab's name marks a card that has a restriction.
  await inspector(page).getByRole('tab', { name: 'Filter •' }).click();
  // The pressed button disappears with its value, so focus has to move on to a remaining group;
  // otherwise a keyboard user would lose their place.
  await inspector(page).getByRole('button', { name: 'Left out since' }).press('Enter');
  await expect(figure('Old')).toHaveText(whole);
  await expect(group).toBeFocused();

  const heads = card(page, 'Work').getByRole('columnheader');
  // Clicking the head sorts by Finish and also selects the card, which brings its columns into the
  // inspector. `exact` keeps BL Finish out.
  await card(page, 'Work').getByRole('button', { name: 'Finish', exact: true }).click();
  const columns = inspector(page).getByRole('group', { name: 'Columns' });
  const column = (name: string) => columns.getByRole('listitem').filter({ has: page.getByText(name, { exact: true }) });
  for (const name of ['BL Finish', 'Var (d)', 'TF (d)', 'Start']) {
    await column(name).getByRole('button', { name: 'Remove column' }).click();
  }
  await choice(page, '+ Add column…').selectOption('WBS level 1');
  // The new column starts at the end, so two moves take it past Finish and %. The second Enter
  // goes to the focused element and works only if the button keeps focus while its column moves.
  await column('WBS L1').getByRole('button', { name: 'Move left' }).press('Enter');
  await page.keyboard.press('Enter');
  await expect(heads).toHaveText(['ID', 'Name', 'WBS L1', '%', 'Finish ▴']);

  await choice(page, 'Default sort').selectOption('ID');
  await columns.getByRole('combobox', { name: /^Direction/ }).selectOption('Descending');
  await expect(heads).toHaveText(['ID ▾', 'Name', 'WBS L1', '%', 'Finish']);
  // Removing the column leaves the sort alone: the table stays sorted by a column it no longer
  // shows.
  await column('ID').getByRole('button', { name: 'Remove column' }).click();
  await expect(choice(page, 'Default sort')).toHaveValue('code');
});
