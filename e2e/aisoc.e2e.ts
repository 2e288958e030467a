import { expect } from '@playwright/test';
import { standInForAisoc } from '../server/aisoc/aisoc.fixture';
import { signedIn, test } from './team-server';

test('an administrator hands the audit log on to AiSOC', async ({ browser, server }) => {
  const { ingestUrl, titles } = await standInForAisoc();
  const page = await signedIn(browser, server, 'ann', 'admin');
  // Puts the timers of the page under the test's control, so that the waits of 16 seconds below
  // pass at once.
  await page.clock.install();
  await page.getByRole('menuitem', { name: 'Edit' }).click();
  await page.getByRole('menuitem', { name: 'Interface Settings…' }).click();
  await page.getByRole('tab', { name: 'AiSOC' }).click();
  await expect(page.getByRole('button', { name: /Open AiSOC console/ })).toBeDisabled();
  await expect(page.getByText('Sending is off.')).toBeVisible();

  await page.getByLabel('Send Vantrel audit events').check();
  await page.getByLabel('Ingest address').fill(ingestUrl);
  await page.getByRole('button', { name: 'Save', exact: true }).click();
  await expect(page.getByRole('alert')).toContainText('a push token');
  await page.getByLabel('Push token').fill('push-token');
  await page.getByRole('button', { name: 'Send a test event' }).click();
  await expect(page.getByText('AiSOC has taken the test event.')).toBeVisible();
  await page.getByRole('button', { name: 'Save', exact: true }).click();
  await expect(page.getByText('Saved.')).toBeVisible();
  await expect(page.getByLabel('Push token')).toHaveValue('');

  // Typed but not saved: the status that arrives by itself must not overwrite what somebody is
  // entering.
  await page.getByLabel('Tenant ID').fill('typed meanwhile');
  await expect.poll(titles).toContainEqual(expect.stringContaining('AiSOC settings'));
  await page.clock.runFor(16_000);
  await expect(page.getByText(/Sending is on. \d+ events? sent since the server started, last at/)).toBeVisible();
  await expect(page.getByLabel('Tenant ID')).toHaveValue('typed meanwhile');

  // The requests now fail as if the network were gone. Once the route is lifted, the alert has to
  // vanish without a click.
  await page.route('**/api/aisoc', (route) => route.abort());
  await page.clock.runFor(16_000);
  await expect(page.getByRole('alert')).toContainText('Cannot reach the Vantrel Server');
  await page.unroute('**/api/aisoc');
  await page.clock.runFor(16_000);
  await expect(page.getByRole('alert')).toHaveCount(0);
});
