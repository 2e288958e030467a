import { expect, type Page } from '@playwright/test';
import { openMailbox } from '../server/mail/mailbox.fixture';
import { standInP6 } from '../server/p6/eppm/eppm.fixture';
import { password } from '../server/server.fixture';
import { rcSampleXer } from '../src/interchange/samples/rc-schedule';
import { parseXerTables } from '../src/interchange/xer/tables';
import { activityRow, fromMenu, p6Status } from './p6-screen';
import { readPdf } from './pdf';
import { barButton, openReports, startFrom } from './reports-screen';
import { failOnPageErrors, press, settings } from './screen';
import { askForServer, signIn, test } from './team-server';

// Empties the storage whatever the configuration sets, because askForServer clicks through the
// setup wizard of a new browser.
test.use({ storageState: { cookies: [], origins: [] } });
test.beforeEach(failOnPageErrors);

/**
 * The keys are labels, filled in the order written. Without exact, getByLabel takes parts of
 * labels too, so "Name" would also fit "Username".
 */
async function fill(page: Page, texts: Record<string, string>): Promise<void> {
  for (const [label, text] of Object.entries(texts)) await page.getByLabel(label, { exact: true }).fill(text);
}

const said = (page: Page) => settings(page).getByRole('status');

/** Under the dialog, the layout that is about to go may still have a button of this name. */
const saveSettings = (page: Page) => settings(page).getByRole('button', { name: 'Save', exact: true }).click();

test('from a new server to a report in a mailbox, and to progress that P6 gets once it is approved', async ({
  server,
  page: ann,
  browser,
}) => {
  const mailbox = await openMailbox();
  const p6 = await standInP6(parseXerTables(rcSampleXer()));

  await test.step('the administrator sets the server up', async () => {
    await askForServer(ann, server.url);
    await signIn(ann, 'ann@site.example', 'Create admin and connect');
    await press(ann, 'Set up email…');
    // The mail password gets another name because the imported password, with which the accounts
    // sign in, is needed for Ben further down in this step.
    const { host, port, user, password: mailPassword, from } = mailbox.account;
    await fill(ann, { 'SMTP server': host, Port: String(port), Username: user, 'Send as (From)': from });
    await fill(ann, { 'Password / app password': mailPassword });
    await saveSettings(ann);
    await expect(said(ann)).toHaveText('Saved.');

    await ann.getByRole('tab', { name: 'Primavera P6' }).click();
    await press(ann, 'Add connection');
    // The defaults turn fields that may be undefined into the strings that fill takes. User is
    // renamed since the mail account has already declared that name in this block.
    const { url = '', database = '', user: p6User = '', password: p6Password = '' } = p6.connection;
    await fill(ann, { 'REST API address': url, 'Database name (as on the P6 login page)': database });
    await fill(ann, { Username: p6User, Password: p6Password });
    await saveSettings(ann);
    await expect(ann.getByRole('button', { name: 'test Company P6' })).toBeVisible();

    await ann.getByRole('tab', { name: 'Users' }).click();
    await press(ann, 'Add user');
    await fill(ann, { Name: 'Ben', Email: 'ben@site.example', Password: password });
    await saveSettings(ann);
    await expect(ann.getByRole('row').filter({ hasText: 'ben@site.example' })).toBeVisible();
  });

  // A second context has its own cookies and local storage, so Ben can sign in while Ann stays
  // signed in with her settings open for the approval.
  const ben = await (await browser.newContext()).newPage();
  await test.step('a planner brings a project from P6, records progress and asks to send it back', async () => {
    await askForServer(ben, server.url);
    await signIn(ben, 'ben@site.example');
    await press(ben, 'Start');
    await fromMenu(ben, 'File', 'Import from P6 Connection…');
    await press(ben, 'List projects');
    await press(ben, 'import DEMO-RC');
    await activityRow(ben, 'Level 2 Columns').click();
    await ben.locator('.p6-tabs').getByText('Status', { exact: true }).click();
    await ben.locator('.p6-lowerbody').getByLabel('Status').selectOption('In progress');
    await ben.keyboard.press('ControlOrMeta+s');
    // Waits until the save is confirmed as version 1 before the progress is sent.
    await expect(p6Status(ben)).toContainText('(version 1).');
    await fromMenu(ben, 'Project', 'Send Progress to P6');
    await press(ben, 'OK');
    await expect(p6Status(ben)).toContainText('Sent for approval');
  });

  await test.step('the administrator approves it', async () => {
    await ann.getByRole('tab', { name: 'Security' }).click();
    await ann.getByRole('button', { name: /^review Progress of DEMO-RC/ }).click();
    // Has to stand before the approval: it shows that Ben's request alone has brought nothing to
    // P6.
    expect(p6.progress()).toEqual([]);
    await press(ann, 'Approve and send');
    await expect(ann.getByText('Approved. Sent progress for 1 activity to P6.')).toBeVisible();
    // Fields not named here are ignored, but the length of the array counts, so a second activity
    // in P6 would fail the test.
    expect(p6.progress()).toMatchObject([{ Id: 'ST-300', ActualStartDate: expect.stringMatching(/^2026-04-27/) }]);
  });

  await test.step('the planner has a report sent', async () => {
    await openReports(ben);
    await startFrom(ben, 'Planning dashboard');
    await barButton(ben, 'Done').click();
    await barButton(ben, 'Email').click();
    await press(ben, 'New email schedule');
    // Part of the label is enough for this call, whereas the fill helper above would demand the
    // whole of it.
    await ben.getByLabel('To (').fill('client@example.com');
    await press(ben, 'Save schedule');
    await press(ben, /^send now/);
    // The mailbox is read below without retries, so this message has to be awaited first, for up
    // to two minutes.
    await expect(ben.getByText('Sent to 1 recipient.').first()).toBeVisible({ timeout: 120_000 });
    const [{ subject, attachments }] = mailbox.mails;
    expect(subject).toContain('progress report');
    // Takes what follows the last dot, so "a.b.pdf" gives "pdf". The order is checked too, which
    // lets the next line read the first attachment as a PDF.
    expect(attachments.map(({ filename }) => filename?.split('.').pop())).toEqual(['pdf', 'xlsx']);
    expect((await readPdf(attachments[0].content)).text).toContain('DEMO-RC');
  });

  await p6.close();
  await mailbox.close();
});
