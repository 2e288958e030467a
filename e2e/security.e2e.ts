import { readFile } from 'node:fs/promises';
import { type Browser, expect, type Page } from '@playwright/test';
import type { Deed } from '../server/audit/audit-log';
import { addEntries } from '../server/audit/long-log.fixture';
import { standInP6 } from '../server/p6/eppm/eppm.fixture';
import type { RunningServer } from '../server/server';
import { addAccount } from '../server/server.fixture';
import { makeActivity } from '../src/core/schedule/activity';
import type { Schedule } from '../src/core/schedule/schedule';
import { type ServerBackend, serverBackend } from '../src/storage/server-backend';
import { fromMenu } from './p6-screen';
import { holding } from './screen';
import { signedIn, test } from './team-server';

const tab = (page: Page) => page.getByRole('tabpanel', { name: 'Security' });
const press = (page: Page, name: string) => tab(page).getByRole('button', { name, exact: true }).click();
const entries = (page: Page) => tab(page).getByRole('grid', { name: 'Audit log' }).locator('tbody tr');

/**
 * The tab is opened after signing in as an administrator. Entries that a test adds to the log
 * beforehand are therefore there at its first load.
 */
async function openSecurity(browser: Browser, server: RunningServer): Promise<Page> {
  const page = await signedIn(browser, server, 'ada', 'admin');
  await fromMenu(page, 'Edit', 'Interface Settings…');
  await page.getByRole('tab', { name: 'Security' }).click();
  return page;
}

const aSignIn: Deed = { actor: 'ben@site.example', action: 'login.ok' };
/**
 * The note is 50 times 12 characters, 600 in all, so the list and the export also meet long
 * details.
 */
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
  // The sign-ins go in first and end up beneath 3000 saves. With 100 rows loaded they are far out
  // of sight, so the filter below has to search the whole log.
  await addEntries(server.services, [...Array(60).fill(aSignIn), ...Array(3000).fill(aSave)]);
  const page = await openSecurity(browser, server);
  await expect(entries(page)).toHaveCount(50);
  await press(page, 'Show older');
  await expect(entries(page)).toHaveCount(100);

  await tab(page).getByLabel('Keep audit entries').selectOption('1 year');
  await expect(tab(page).getByRole('status')).toHaveText('Saved.');
  // The newest entry comes first, and changing the policy is itself logged with the old and the
  // new value. The cells are read without a gap between them, hence the joined words.
  await expect(entries(page).first()).toContainText('Security policyauditDaysfrom: 0 · to: 365');
  await tab(page).getByRole('combobox', { name: 'Show', exact: true }).selectOption('Sign-ins');
  await expect(entries(page).first()).toContainText('ben@site.exampleSigned in');
  await tab(page).getByRole('combobox', { name: 'Show', exact: true }).selectOption('Everything');

  await press(page, 'Verify the log');
  await expect(tab(page)).toContainText(/Verified: 30\d\d entries are intact \(latest 30\d\d, [0-9a-f]{12}…\)\./);
  // The wait for the download starts together with the click, as a download that began earlier
  // would be missed.
  const [download] = await Promise.all([page.waitForEvent('download'), press(page, 'Export CSV')]);
  expect(download.suggestedFilename()).toMatch(/^vantrel-audit-\d{4}-\d\d-\d\d\.csv$/);
  // The file must start with a byte order mark and hold at least 3060 line breaks after entry 1,
  // so it has the whole log and not just the rows on the screen.
  expect(await readFile(await download.path(), 'utf8')).toMatch(/^\ufeffNumber,.*\r\n1,.*(\r\n.*){3060,}/);

  // Writes to the table behind the application's back. One changed field is enough for the next
  // check to name that entry.
  await server.services.database.query("update audit_entries set actor = 'nobody' where seq = 2000");
  await press(page, 'Verify the log');
  await expect(tab(page)).toContainText('Not intact: entry 2000 was changed.');
  // The failed check is logged as well, on top of the list.
  await expect(entries(page).first()).toContainText('LOG DOES NOT VERIFY');
});

test('what is approved is what is on the screen, once, and with its own reason', async ({ browser, server }) => {
  const p6 = await standInP6({
    PROJECT: [{ proj_id: '7', proj_short_name: 'BRIDGE' }],
    TASK: [{ task_id: '1', proj_id: '7', task_code: 'A10', remain_drtn_hr_cnt: '40' }],
  });
  const page = await openSecurity(browser, server);
  // Takes the token of the signed-in page, so the calls below act as the same administrator who is
  // at the screen.
  const { token } = await page.evaluate(() => JSON.parse(localStorage['vantrel.config.v1']));
  const ada = serverBackend(server.url, token, null);
  const ben = serverBackend(server.url, (await addAccount(server.services.database, 'ben', 'planner')).token, null);
  await ada.setP6([p6.connection]);
  // From here on a push to P6 waits for approval by a second person, which is what makes ask leave
  // a request behind.
  await ada.setSecurity({ p6Approval: 'two-person' });
  const begun = makeActivity({
    code: 'A10',
    name: 'Piers',
    status: 'in-progress',
    actualStart: Date.UTC(2026, 4, 4, 8),
  });
  // Returns the id of the first pending request. For A this is certain, being the only one at that
  // time; the ids of B and C are not used.
  const ask = async (backend: ServerBackend, projectCode: string) => {
    const project = { projectId: '7', projectCode, projectName: projectCode, dataDate: null, activities: [begun] };
    await backend.p6Push(p6.connection.id, project as unknown as Schedule);
    return (await ada.listApprovals('pending'))[0].id;
  };
  const first = await ask(ben, 'A');
  await ask(ben, 'B');
  await ask(ada, 'C');
  // Leaving the tab and coming back loads the requests that were made through the API.
  await page.getByRole('tab', { name: 'Interface' }).click();
  await page.getByRole('tab', { name: 'Security' }).click();

  const review = tab(page).getByRole('region', { name: 'Review' });
  const reason = tab(page).getByLabel('Reason (required to reject)');
  // Holds the details of A while B is opened. A's answer then arrives last and must not replace B
  // on the screen, or the administrator would approve something unseen.
  const letAnswer = await holding(page, `**/api/approvals/${first}`);
  await press(page, 'review Progress of A to Company P6');
  await press(page, 'review Progress of B to Company P6');
  await expect(review).toContainText('Progress of B');
  await Promise.all([page.waitForResponse(`**/api/approvals/${first}`), letAnswer()]);
  await expect(tab(page).getByRole('button', { name: 'Reject' })).toBeDisabled();
  await reason.fill('for B alone');
  await expect(review).toContainText('Progress of B');

  const decisions: unknown[] = [];
  page.on('request', (request) => request.method() === 'POST' && decisions.push(request.postDataJSON()));
  const letDecide = await holding(page, '**/api/approvals/*/approve');
  // The first approval is still held when the second click comes, and the list of decisions below
  // proves that one request was sent.
  await press(page, 'Approve and send');
  await press(page, 'Approve and send');
  await press(page, 'review Progress of C to Company P6');
  // B's reason must not stay in the field for C, where it could be sent with the wrong request.
  await expect(reason).toHaveValue('');
  await expect(review).toContainText('You asked for this change: another admin must approve it.');
  letDecide();
  await expect(tab(page).getByRole('status')).toHaveText('Approved. Sent progress for 1 activity to P6.');
  expect(decisions).toEqual([{ reason: 'for B alone' }]);
  expect(p6.progress()).toHaveLength(1);

  // Ada asked for C herself. The button can be pressed, but the approval is refused.
  await press(page, 'Approve and send');
  await expect(tab(page).getByRole('alert')).toContainText('another administrator must approve it');
  await press(page, 'review Progress of C to Company P6');
  // Turning down her own request goes through with no reason typed, whereas for B the button
  // stayed disabled without one.
  await press(page, 'Reject');
  await expect(tab(page).getByRole('status')).toHaveText('Rejected.');
  await p6.close();
});
