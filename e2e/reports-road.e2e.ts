/*
 * Walks the way of a planner: make a dashboard with the wizard, filter it, go from a late figure
 * to the activity in the schedule, and find the dashboard again after a reload. The filter set on
 * the first dashboard is left on while a second one is used, and checked at the very end.
 */
import { expect, type Page, test } from '@playwright/test';
import { activityRow, activityRows, fromMenu, startInP6 } from './p6-screen';
import { card, entry, openReports, startFrom, wizard } from './reports-screen';
import { failOnPageErrors } from './screen';

test.beforeEach(failOnPageErrors);

async function openSampleReports(page: Page): Promise<void> {
  await fromMenu(page, 'File', /^Sample: .*GIS/);
  await expect(activityRows(page).first()).toBeVisible();
  await openReports(page);
}

test('a dashboard made by the wizard is filtered, leads to a late activity, and is there the next time', async ({
  page,
}) => {
  await startInP6(page);
  await openSampleReports(page);
  await startFrom(page, 'Dashboard wizard…');
  const next = wizard(page).getByRole('button', { name: 'Next' });
  // The first two steps are passed with what is chosen already; only the template is picked by the
  // test.
  await next.click();
  await next.click();
  await wizard(page)
    .getByRole('radio', { name: /^Planning dashboard/ })
    .check();
  await next.click();
  await expect(wizard(page)).toContainText('All required prerequisites are met');
  await wizard(page).getByRole('button', { name: 'Create dashboard' }).click();
  const done = page.getByRole('button', { name: 'Done' });
  await done.click();
  const spi = card(page, 'Schedule performance (SPI)');
  const cpi = card(page, 'Cost performance (CPI)');
  // These are the figures without a filter. They have to change when a group is pressed and return
  // once the filter is cleared.
  await expect(spi).toContainText('0.96');
  await expect(cpi).toContainText('0.99');

  await card(page, 'Discipline').getByRole('button', { name: 'Procurement' }).click();
  await expect(spi).not.toContainText('0.96');
  // The number in the button counts the filters that are set, here the one group.
  await page.getByRole('button', { name: 'Clear filters (1)' }).click();
  await expect(spi).toContainText('0.96');
  // This group stays pressed on purpose, for the check after the reload.
  await card(page, 'Discipline').getByRole('button', { name: 'Construction' }).click();

  await startFrom(page, 'Project status');
  // While cards are arranged, a figure is a part of its card.
  await card(page, 'Late against baseline').getByText('open activities').click();
  await expect(card(page, 'Late against baseline')).toHaveClass(/selected/);
  await done.click();
  const late = card(page, 'Late against baseline').getByRole('button');
  // The match becomes a number through its text, so "7 open activities" gives 7. Without a digit
  // exec gives null and the count would be 0.
  const count = Number(/\d+/.exec(await late.innerText()));
  await late.click();
  const list = page.getByRole('dialog', { name: 'Late against the baseline' });
  await expect(list).toContainText(`${count} activities`);
  // Rows without a button, such as one of headings, are left out of the count.
  const activities = list.getByRole('row').filter({ has: page.getByRole('button') });
  await expect(activities).toHaveCount(count);
  const last = activities.last();
  // The code has to be read before the click, because the list closes with it. The last row is
  // taken and must be in view afterwards.
  const code = await last.getByRole('button').innerText();
  await last.click();
  await expect(list).toBeHidden();
  await expect(activityRow(page, code)).toBeInViewport();
  await expect(activityRow(page, code)).toHaveAttribute('aria-selected', 'true');

  await page.reload();
  await openSampleReports(page);
  await entry(page, 'Planning dashboard').click();
  await expect(card(page, 'Discipline').getByRole('button', { name: 'Construction' })).toHaveAttribute(
    'aria-pressed',
    'true',
  );
});
