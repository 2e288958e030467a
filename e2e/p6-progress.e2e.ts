/*
 * Follows progress from an imported P6 project to its approval and back, with a P6 double whose
 * content comes from the sample tables. The planner and the administrator each have a signed-in
 * page on the same server. The planner's sending only files a request, and the double receives its
 * record after the administrator approves.
 */
import { expect } from '@playwright/test';
import { standInP6 } from '../server/p6/eppm/eppm.fixture';
import { addAccount } from '../server/server.fixture';
import { rcSampleXer } from '../src/interchange/samples/rc-schedule';
import { parseXerTables } from '../src/interchange/xer/tables';
import { serverBackend } from '../src/storage/server-backend';
import { activityRow, fromMenu, p6Status } from './p6-screen';
import { signedIn, test } from './team-server';

test('the progress of a project from P6 goes back there when an administrator has approved it', async ({
  browser,
  server,
}) => {
  const p6 = await standInP6(parseXerTables(rcSampleXer()));
  const { token } = await addAccount(server.services.database, 'root', 'admin');
  // The connection must be stored on the server before the planner can import through it.
  await serverBackend(server.url, token, null).setP6([p6.connection]);

  const planner = await signedIn(browser, server, 'ann');
  await fromMenu(planner, 'File', 'Import from P6 Connection…');
  await planner.getByRole('button', { name: 'List projects' }).click();
  await planner.getByRole('button', { name: 'import DEMO-RC' }).click();
  await activityRow(planner, 'Level 2 Columns').click();
  await planner.locator('.p6-tabs').getByText('Status', { exact: true }).click();
  await planner.locator('.p6-lowerbody').getByLabel('Status').selectOption('In progress');

  await fromMenu(planner, 'Project', 'Send Progress to P6');
  await planner.getByRole('button', { name: 'OK', exact: true }).click();
  await expect(p6Status(planner)).toContainText('Sent for approval');
  // The request has been filed, yet nothing may have reached P6 so far.
  expect(p6.progress()).toEqual([]);

  const admin = await signedIn(browser, server, 'ada', 'admin');
  await fromMenu(admin, 'Edit', 'Interface Settings…');
  await admin.getByRole('tab', { name: 'Security' }).click();
  await admin.getByRole('button', { name: 'review Progress of DEMO-RC to Company P6' }).click();
  await admin.getByRole('button', { name: 'Approve and send' }).click();
  await expect(admin.getByText('Approved. Sent progress for 1 activities to P6.')).toBeVisible();
  // toEqual allows one record with just these three fields, so no other progress goes along. The
  // start is compared up to the minute only.
  expect(p6.progress()).toEqual([
    { Id: 'ST-300', ObjectId: expect.any(Number), ActualStartDate: expect.stringMatching(/^2026-04-27T08:00/) },
  ]);
  await p6.close();
});
