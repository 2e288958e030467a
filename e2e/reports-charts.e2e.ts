/*
 * Operates two charts the way a reader would: a progress curve is zoomed with its sliders and read
 * under the pointer, and groups of a ring are switched on and off while a tile beside it counts
 * the activities left. The tile is what shows that a choice in the ring reaches other cards.
 */
import { expect, test } from '@playwright/test';
import { openBuilding } from './p6-screen';
import { barButton, card, openDashboard } from './reports-screen';
import { failOnPageErrors } from './screen';

test.beforeEach(failOnPageErrors);

test('a progress curve is zoomed by keyboard, and reads out the period under the pointer', async ({ page }) => {
  await openBuilding(page);
  await openDashboard(page, { widgets: [{ id: 'c', kind: 'combo', title: 'Progress', w: 12, h: 4 }] });
  const progress = card(page, 'Progress');
  await expect(progress).toContainText('Feb 26 – Jun 26');
  // End would go to the last month, but From stops one month before To, so two months remain.
  await progress.getByRole('slider', { name: 'From' }).press('End');
  await expect(progress).toContainText('May 26 – Jun 26');
  // Likewise To cannot pass From: Home leaves it at June, and the range stays as it was.
  await progress.getByRole('slider', { name: 'To' }).press('Home');
  await expect(progress).toContainText('May 26 – Jun 26');
  const chart = progress.getByRole('img', { name: 'Progress S-curve with monthly histograms' });
  const { width, height } = (await chart.boundingBox())!;
  // Two months share the width, so a quarter of it lies in the first, May.
  await chart.hover({ position: { x: width / 4, y: height / 2 } });
  await expect(progress.locator('.chart-readout')).toContainText(/May 26.*Baseline in month: 29\.5%/);
  await progress.getByRole('button', { name: 'reset' }).click();
  await expect(progress).toContainText('Feb 26 – Jun 26');
});

test('several groups of a ring are chosen together, and left again one by one', async ({ page }) => {
  // The ring has to go on offering Envelope after Substructure is chosen, or no second group could
  // be added.
  const ring = { id: 'd', kind: 'donut', title: 'Weights', w: 4, h: 2, split: 'weight', ignoreSlicers: true };
  const tile = { id: 'k', kind: 'kpi', title: 'Count', w: 4, h: 1, metric: 'activities' };
  await openBuilding(page);
  await openDashboard(page, { widgets: [ring, tile] });
  await barButton(page, 'Done').click();
  const chosen = card(page, 'Weights').getByRole('button', { pressed: true });
  const group = (name: string) => card(page, 'Weights').getByRole('button', { name });
  const count = card(page, 'Count').locator('strong');
  const all = Number(await count.innerText());
  await group('Substructure').click();
  await expect(chosen).toHaveCount(1);
  // innerText does not wait for a new value, so the count is read after the choice has shown in
  // the ring.
  const few = Number(await count.innerText());
  await group('Envelope').press('Enter');
  await expect(chosen).toHaveText([/Substructure/, /Envelope/]);
  // Chosen groups add up: a second one lets more activities through, not fewer.
  expect(few).toBeLessThan(Number(await count.innerText()));
  await group('Substructure').click();
  await expect(chosen).toHaveText([/Envelope/]);
  await group('Envelope').click();
  await expect(count).toHaveText(String(all));
});
