/*
 * Checks a table far longer than what is drawn of it at once. Made-up activities are opened as a
 * project, and the table is then printed, sorted, walked through by keys, filtered by an area and
 * used to reach the schedule. The data is built so that each order and filter has a known first
 * row.
 */
import { expect, test } from '@playwright/test';
import { at, exampleProject } from '../src/core/schedule/example-project.fixture';
import { activityRow, openProject, startInP6 } from './p6-screen';
import { barButton, card, openDashboard, openReports } from './reports-screen';
import { failOnPageErrors } from './screen';

test.beforeEach(failOnPageErrors);

const count = 600;

test('a long table is printed whole, sorted, gone through by keys and filtered by a group', async ({ page }) => {
  // Each activity starts an hour after the one before, while its float falls by 8 hours: A1000 has
  // 4800 and A1599 has 8. Even places are South, odd ones North.
  const activities = Array.from({ length: count }, (_, place) => {
    const start = at('2026-03-09') + place * 3_600_000;
    const codes = { Area: place % 2 ? 'North' : 'South' };
    return [`A${1000 + place}`, { start, finish: start, totalFloatHours: 8 * (count - place), codes }] as const;
  });
  const widgets = [
    { id: 'c', kind: 'controltable', title: 'Areas', w: 12, h: 2, dimension: 'code:Area' },
    { id: 't', kind: 'table', title: 'All', w: 6, h: 3, filter: 'all' },
  ];
  await startInP6(page);
  await openProject(page, exampleProject(Object.fromEntries(activities)));
  await openDashboard(page, { widgets });

  const table = page.getByRole('table', { name: 'Activities' });
  const rows = table.locator('tbody tr:not([aria-hidden])');
  await expect(rows.first()).toContainText('A1000');
  expect(await rows.count()).toBeLessThan(100);
  // The rows are counted between the two events within one call, so the table has to draw all of
  // them before the first dispatch returns. A later redraw would be too late for a printer.
  const printed = await page.evaluate(() => {
    dispatchEvent(new Event('beforeprint'));
    const drawn = document.querySelectorAll('[aria-label="Activities"] tbody tr').length;
    dispatchEvent(new Event('afterprint'));
    return drawn;
  });
  expect(printed).toBe(count);

  const float = table.getByRole('button', { name: 'TF (d)' });
  await expect(float).toBeInViewport({ ratio: 1 });
  // The first press sorts upwards, with the smallest float of A1599 on top, and the second turns
  // the order round.
  await float.click();
  await expect(rows.first()).toContainText('A1599');
  await float.click();
  await expect(rows.first()).toContainText('A1000');

  // While cards are arranged, a row is a part of its card.
  await rows.first().click();
  await expect(card(page, 'All')).toHaveClass(/selected/);
  await barButton(page, 'Done').click();

  // The last row was not drawn before, so the table has to scroll and draw it before it can take
  // the focus.
  await rows.first().getByRole('button').press('End');
  await expect(table.getByRole('button', { name: 'A1599' })).toBeFocused();
  await page.keyboard.press('ArrowUp');
  await expect(table.getByRole('button', { name: 'A1598' })).toBeFocused();

  const area = page.getByRole('button', { name: 'North' });
  await area.click();
  await expect(area).toHaveAttribute('aria-pressed', 'true');
  // North has the odd places, so A1001 comes first and A1003 follows it, which is where the arrow
  // key leads.
  await expect(rows.first()).toContainText('A1001');

  await rows.first().getByRole('button').press('ArrowDown');
  await page.keyboard.press('Enter');
  await expect(activityRow(page, 'A1003')).toHaveClass(/selected/);

  // Its second half must not reach the schedule.
  await openReports(page);
  await rows.first().dblclick();
  // A1003 was selected before, so A1001 shows that this press has arrived.
  await expect(activityRow(page, 'A1001')).toHaveClass(/selected/);
  await expect(page.locator('.cell-edit')).toBeHidden();
});
