import { readFile } from 'node:fs/promises';
import { type Browser, expect, type Page } from '@playwright/test';
import type { Deed } from '../server/audit/audit-log';
import { addEntries } from '../server/audit/long-log.fixture';
import type { RunningServer } from '../server/server';
import type { ApprovalRequest } from '../src/interchange/team/administration';
import { fromMenu } from './p6-screen';
import { signedIn, test } from './team-server';

const tab = (page: Page) => page.getByRole('tabpanel', { name: 'Security' });
const press = (page: Page, name: string) => tab(page).getByRole('button', { name, exact: true }).click();
const entries = (page: Page) => tab(page).getByRole('table', { name: 'Audit log' }).locator('tbody tr');

async function openSecurity(browser: Browser, server: RunningServer): Promise<Page> {
  const page = await signedIn(browser, server, 'ada', 'admin');
  await fromMenu(page, 'Edit', 'Interface Settings…');
  await page.getByRole('tab', { name: 'Security' }).click();
  return page;
}

const aSignIn: Deed = { actor: 'ben@site.example', action: 'login.ok' };
const aSave: Deed = {
  actor: 'cleo@site.example',
  action: 'project.save',
  target: 'TOWER-2',
  detail: { id: 'prj-1', sha256: 'f'.repeat(64), note: 'a long note '.repeat(50) },
};

test('an administrator sets the policy, reads and exports the log, and sees that somebody has changed it', async ({
  browser,
  server,
}) => {
  await addEntries(server.services, [...Array(60).fill(aSignIn), ...Array(3000).fill(aSave)]);
  const page = await openSecurity(browser, server);
  await expect(entries(page)).toHaveCount(50);
  await press(page, 'Show older');
  await expect(entries(page)).toHaveCount(100);

  await tab(page).getByLabel('Keep audit entries').selectOption('1 year');
  await expect(tab(page).getByRole('status')).toHaveText('Saved.');
  await expect(entries(page).first()).toContainText('Security policyauditDaysfrom: 0 · to: 365');
  await tab(page).getByRole('combobox', { name: 'Show', exact: true }).selectOption('Sign-ins');
  await expect(entries(page).first()).toContainText('ben@site.exampleSigned in');
  await tab(page).getByRole('combobox', { name: 'Show', exact: true }).selectOption('Everything');

  await press(page, 'Verify the log');
  await expect(tab(page)).toContainText(/Verified: 30\d\d entries are intact \(latest 30\d\d, [0-9a-f]{12}…\)\./);
  const [download] = await Promise.all([page.waitForEvent('download'), press(page, 'Export CSV')]);
  expect(download.suggestedFilename()).toMatch(/^vantrel-audit-\d{4}-\d\d-\d\d\.csv$/);
  expect(await readFile(await download.path(), 'utf8')).toMatch(/^\ufeffNumber,.*\r\n1,.*(\r\n.*){3060,}/);

  await server.services.database.query("update audit_entries set actor = 'nobody' where seq = 2000");
  await press(page, 'Verify the log');
  await expect(tab(page)).toContainText('Not intact: entry 2000 was changed.');
  await expect(entries(page).first()).toContainText('LOG DOES NOT VERIFY');
});

test('what is approved is what is on the screen, once, and with its own reason', async ({ browser, server }) => {
  const request = (id: string, requestedBy: string): ApprovalRequest => ({
    id,
    title: `Progress of ${id}`,
    requestedBy,
    requestedAt: Date.UTC(2026, 4, 4),
    status: 'pending',
    decidedBy: null,
    reason: '',
    payloadHash: 'abcdef'.repeat(10),
  });
  const all = [request('A', 'ben@site.example'), request('B', 'ben@site.example'), request('C', 'Ada@site.example')];
  const decisions: object[] = [];
  const held: Record<string, () => void> = {};
  /** Answers to some requests wait until the test lets them go. */
  const whenLetGo = (id: string) => new Promise<void>((letGo) => Object.assign(held, { [id]: letGo }));
  const page = await openSecurity(browser, server);
  await page.route('**/api/security', (route) => route.fulfill({ json: { p6Approval: 'two-person', auditDays: 0 } }));
  await page.route('**/api/approvals', (route) => route.fulfill({ json: all }));
  await page.route('**/api/approvals/*', async (route) => {
    const id = route.request().url().at(-1)!;
    if (id === 'A') await whenLetGo('A');
    await route.fulfill({ json: all.find((one) => one.id === id) });
  });
  await page.route('**/api/approvals/*/*', async (route) => {
    decisions.push([route.request().url().slice(-9), route.request().postDataJSON()]);
    await whenLetGo('decision');
    all[1].status = 'approved';
    await route.fulfill({ json: { result: { updated: 7 } } });
  });
  await page.getByRole('tab', { name: 'Interface' }).click();
  await page.getByRole('tab', { name: 'Security' }).click();

  const review = tab(page).getByRole('region', { name: 'Review' });
  const reason = tab(page).getByLabel('Reason (required to reject)');
  await press(page, 'review Progress of A');
  await press(page, 'review Progress of B');
  await expect(review).toContainText('Progress of B');
  held.A();
  await expect(tab(page).getByRole('button', { name: 'Reject' })).toBeDisabled();
  await reason.fill('for B alone');
  await expect(review).toContainText('Progress of B');

  await press(page, 'Approve and send');
  await press(page, 'Approve and send');
  await press(page, 'review Progress of C');
  await expect(reason).toHaveValue('');
  await expect(review).toContainText('You asked for this change: another admin must approve it.');
  await expect(tab(page).getByRole('button', { name: 'Reject' })).toBeEnabled();
  held.decision();
  await expect(tab(page).getByRole('status')).toHaveText('Approved. Sent progress for 7 activities to P6.');
  expect(decisions).toEqual([['B/approve', { reason: 'for B alone' }]]);
  await expect(review).toContainText('Progress of C');
  await expect(tab(page).getByRole('table', { name: 'Requests' }).locator('tbody tr')).toHaveCount(2);
});
