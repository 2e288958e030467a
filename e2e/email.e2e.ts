/*
 * Tests the mail settings and the scheduled reports up to the mail that arrives. A mailbox fixture
 * supplies the account and collects what is sent, so recipients, file names and even the cells of
 * an attached workbook can be checked. Tests that need projects, dashboards or schedules on the
 * server first write them through `serverBackend`, and then sign in with a browser as the user in
 * question. The schedules are tried with the desktop app's features, on a team server, and in a
 * plain browser, which can make dashboards but not send them.
 */
import { expect, type Page } from '@playwright/test';
import excel from 'exceljs';
import { openMailbox } from '../server/mail/mailbox.fixture';
import { addAccount } from '../server/server.fixture';
import { dashboardTemplates } from '../src/core/reports/dashboard/templates';
import { newReportSchedule } from '../src/core/reports/report-schedule';
import { buildSampleProject } from '../src/interchange/samples/registry';
import { serverBackend } from '../src/storage/server-backend';
import { fromMenu, renameActivity } from './p6-screen';
import { barButton, entry, openReports, startFrom } from './reports-screen';
import { button, failOnPageErrors, press } from './screen';
import { offerStandIns } from './stand-ins';
import { bridge, openBridge, signedIn, test } from './team-server';

const said = (page: Page) => page.getByRole('dialog').getByRole('status');
const openMailSettings = (page: Page) => fromMenu(page, 'Admin', 'Email (SMTP)…');

test('an administrator sets up the mail account of a server; others see it and can try it', async ({
  browser,
  server,
}) => {
  const mailbox = await openMailbox();
  const { host, port, user, password, from } = mailbox.account;
  const admin = await signedIn(browser, server, 'ann', 'admin');
  const account = '**/api/settings/smtp';
  // Makes the first load of the settings fail. Save has to stay disabled then, or fields that were
  // never filled could replace the stored account. The route is removed before the second try,
  // which reaches the real server.
  await admin.route(account, (route) => route.fulfill({ status: 500, json: { error: 'The server failed.' } }));
  await openMailSettings(admin);
  await expect(admin.getByRole('alert')).toHaveText('The server failed.');
  await expect(button(admin, 'Save')).toBeDisabled();
  await admin.unroute(account);
  await button(admin, 'Try again').click();

  await admin.getByLabel('SMTP server').fill(host);
  await admin.getByLabel('Port', { exact: true }).fill(String(port));
  await admin.getByLabel('Username').fill(user);
  await admin.getByLabel('Password').fill('a wrong one');
  await admin.getByLabel('Send as').fill(from);
  await admin.getByPlaceholder('Send a test to…').fill('author@site.com');
  // The test uses what the form holds at that moment. Both attempts are made before anything is
  // saved, so an account can be proved first and stored afterwards.
  await button(admin, 'Test').click();
  await expect(admin.getByRole('alert')).toContainText('does not take the password');
  await admin.getByLabel('Password').fill(password);
  await button(admin, 'Test').click();
  await expect(said(admin)).toHaveText('Sent to author@site.com.');
  await button(admin, 'Save').click();
  await expect(said(admin)).toHaveText('Saved.');

  const planner = await signedIn(browser, server, 'ben');
  await openMailSettings(planner);
  await expect(planner.getByLabel('SMTP server')).toHaveValue(host);
  for (const label of ['SMTP server', 'Password']) await expect(planner.getByLabel(label)).toBeDisabled();
  await expect(planner.getByLabel('Password')).toHaveValue('');
  await expect(button(planner, 'Save')).toBeDisabled();
  // Nothing is entered as the recipient here, and the mail goes to the planner's own address.
  await button(planner, 'Test').click();
  await expect(said(planner)).toHaveText('Sent to ben@site.example.');
  // Two mails in all: the attempt with the wrong password must not have delivered one.
  expect(mailbox.mails.map(({ recipients }) => recipients)).toEqual([['author@site.com'], ['ben@site.example']]);
  await mailbox.close();
});

test.describe('the e-mail schedules of a dashboard', () => {
  // The card prints the offset of the time zone, so the zone is fixed. São Paulo has no summer
  // time now, which keeps UTC-03:00 right all year.
  test.use({ timezoneId: 'America/Sao_Paulo' });
  test.beforeEach(failOnPageErrors);

  const panel = (page: Page) => page.getByRole('complementary', { name: 'Email reports' });
  const project = (page: Page) => panel(page).getByLabel('Project (reports need a saved project)');

  test('are filled in, sent at once, changed and deleted', async ({ page }) => {
    await offerStandIns(page);
    // Runs before the scripts of the page, so that the app starts already configured and in the P6
    // layout, whose menus the test uses.
    await page.addInitScript(() => {
      localStorage['vantrel.config.v1'] = '{"configured":true,"mode":"p6"}';
    });
    await page.goto('/?stand-in=desktop');
    await button(page, 'or a small RC building').click();
    await fromMenu(page, 'Tools', 'Scheduled Emails');
    await startFrom(page, 'Planning dashboard');
    await barButton(page, 'Done').click();
    await barButton(page, 'Email').click();
    await button(page, 'New email schedule').click();
    // Tries to save and expects one particular message. The calls below mend one fault at a time,
    // so they also fix the order of the checks: recipients, their form, the project, and at last
    // the file type.
    const refusal = async (words: string) => {
      await button(page, 'Save schedule').click();
      await expect(panel(page).getByRole('alert')).toHaveText(words);
    };
    await refusal('Add at least one recipient.');
    // Semicolons and commas both separate addresses, and empty parts between them are passed over.
    // Just `ben@site` is refused, as its domain has no dot.
    await panel(page).getByLabel('To (').fill('ann@site.example; ; ben@site,');
    await refusal('Not an email address: ben@site');
    await panel(page).getByLabel('To (').fill('ann@site.example; ben@site.example');
    await refusal('Choose the project to report on.');
    // Reports need a saved project. Saving the sample is what gives the list below an entry to
    // choose.
    await page.keyboard.press('Control+s');
    await project(page).selectOption({ index: 1 });
    // It goes on sending the project that it was made for, and says so.
    await page.getByTitle('Project shown by this dashboard').selectOption({ index: 1 });
    await expect(project(page)).not.toHaveValue('');
    await panel(page).getByLabel('PDF').uncheck();
    await panel(page).getByLabel('Excel').uncheck();
    await refusal('Choose PDF and/or Excel.');
    await panel(page).getByLabel('PDF').check();
    // Monday is already ticked in a new schedule, which is why the card below says `Mon, Thu`.
    await panel(page).getByLabel('Thu').check();
    await panel(page).getByLabel('Name').press('Enter');
    const card = panel(page).getByRole('article', { name: 'Weekly progress report' });
    await expect(card).toContainText('Mon, Thu 08:00 UTC-03:00 · 2 recipients · PDF');

    await button(page, /^send now/).click();
    await expect(panel(page).getByRole('alert')).toContainText('Failed: No mail server is set up.');
    // The failure is not just announced: the card keeps it as the result of the last run.
    await expect(card.locator('.bad')).toContainText('Last: ');

    await button(page, /^edit/).click();
    await expect(project(page)).not.toHaveValue('');
    // Switches to another dashboard while the form is open. The form has to close and the card to
    // go, since both belong to the first dashboard, where the schedule is found again below.
    await startFrom(page, 'Project status');
    await barButton(page, 'Done').click();
    await expect(panel(page)).toContainText('Set up the mail server');
    await expect(button(page, 'Save schedule')).toBeHidden();
    await expect(card).toBeHidden();

    await entry(page, 'Planning dashboard').click();
    await button(page, /^delete/).click();
    await press(page, 'OK');
    await expect(card).toBeHidden();
  });

  test('are not for viewers to change, and go one at a time', async ({ browser, server }) => {
    const { token, user } = await addAccount(server.services.database, 'ann', 'planner');
    const backend = serverBackend(server.url, token, user);
    await backend.saveDashboard({ ...dashboardTemplates[0].make(null), id: 'd' });
    // Both schedules name the dashboard `d` that was saved just before, so they appear together in
    // its panel.
    for (const id of ['1', '2']) await backend.saveSchedule({ ...newReportSchedule('d'), id });
    const [viewer, planner] = [
      await signedIn(browser, server, 'eve', 'viewer'),
      await signedIn(browser, server, 'ben'),
    ];
    for (const page of [viewer, planner]) {
      await openReports(page);
      await barButton(page, 'Email').click();
      await expect(panel(page).getByRole('article')).toHaveCount(2);
    }
    // The locator has to match one element, so Close is the only button that a viewer gets: none
    // to add, edit, send or delete.
    await expect(panel(viewer).getByRole('button')).toHaveAccessibleName('Close');

    const deletions: string[] = [];
    planner.on('request', (request) => request.method() === 'DELETE' && deletions.push(request.url()));
    // The second click of the pair must neither ask for another deletion nor reach the schedule
    // that moves up into the place of the first.
    await button(planner, /^delete/)
      .first()
      .dblclick();
    await button(planner, 'OK').click();
    await expect(panel(planner).getByRole('article')).toHaveCount(1);
    // One more round trip to the server, which gives a stray second deletion time to be sent and
    // recorded before they are counted.
    await planner.evaluate(() => fetch('/api/status'));
    expect(deletions).toHaveLength(1);
  });

  test('report on the project that they were made for, as the screen shows it', async ({ browser, server }) => {
    const { token, user } = await addAccount(server.services.database, 'admin', 'admin');
    const office = serverBackend(server.url, token, user);
    const mailbox = await openMailbox();
    await office.setSmtp(mailbox.account);
    await office.saveProject('bridge', bridge());
    await office.saveProject('gis', buildSampleProject('gis'));
    const slices = [{ dimension: 'code:Area', values: ['(none)'] }];
    await office.saveDashboard({ ...dashboardTemplates[0].make('bridge'), id: 'd', slices });

    const page = await signedIn(browser, server, 'ann');
    await openBridge(page);
    // Changes the project without saving it, so the browser and the server now differ. What the
    // mail contains will show which of the two it was made from.
    await renameActivity(page, 'Dig', 'Excavate');
    await openReports(page);
    await barButton(page, 'Email').click();
    await button(page, 'New email schedule').click();
    const form = panel(page).getByRole('form');
    await expect(project(page)).toHaveValue('bridge');
    // The dots around `none` stand for the brackets, and the `s` flag lets the match run over line
    // breaks up to the baseline.
    await expect(form).toContainText(/Filter: Area = .none..*Baseline: Current dates/s);
    await panel(page).getByLabel('To (').fill('client@site.example');
    await panel(page).getByLabel('PDF').uncheck();
    await button(page, 'Save schedule').click();
    await page.getByTitle('Project shown by this dashboard').selectOption('gis');
    // The page shows the other project by now, but the schedule still names the one it was made
    // for.
    await expect(panel(page).getByRole('article')).toContainText('BRIDGE');

    await button(page, /^send now/).click();
    await expect(page.getByRole('dialog')).toContainText('Save the changes to BRIDGE first?');
    // Cancel must send nothing. The single mail counted below is the one that follows Save.
    await press(page, 'Cancel');
    await button(page, /^send now/).click();
    await press(page, 'Save');
    await expect(panel(page).getByRole('status')).toHaveText('Sent to 1 recipient.');
    expect(mailbox.mails).toHaveLength(1);
    const workbook = new excel.Workbook();
    await workbook.xlsx.load(mailbox.mails[0].attachments[0].content.buffer as ArrayBuffer);
    // PDF was unticked, so the first attachment is the workbook. The new name in it proves that
    // the change was saved before the report was made, since the server held `Dig` until then.
    expect(workbook.getWorksheet('All Activities')!.getColumn(2).values).toContain('Excavate');
    await mailbox.close();
  });

  test('begin with the project on the page, and tell where that shows another filter than mails have', async ({
    browser,
    server,
  }) => {
    const { token, user } = await addAccount(server.services.database, 'admin', 'admin');
    const office = serverBackend(server.url, token, user);
    const mailbox = await openMailbox();
    await office.setSmtp(mailbox.account);
    await office.saveProject('bridge', bridge());
    await office.saveProject('gis', buildSampleProject('gis'));
    const slices = [{ dimension: 'code:Area', values: ['(none)'] }];
    await office.saveDashboard({ ...dashboardTemplates[0].make('bridge'), id: 'd', slices });

    const page = await signedIn(browser, server, 'ann');
    await openReports(page);
    // The dashboard was made for the bridge but is switched before the schedule is created. A new
    // schedule takes the project on the page, not the one stored with the dashboard.
    await page.getByTitle('Project shown by this dashboard').selectOption('gis');
    await barButton(page, 'Email').click();
    await button(page, 'New email schedule').click();
    await expect(project(page)).toHaveValue('gis');
    const others = panel(page).getByText('The page shows another filter.');
    await expect(others).toBeHidden();
    // Clears the filter on the page alone. From here it differs from the one that mails use, and
    // the form has to say so; before this the two agreed and the note was hidden.
    await barButton(page, 'Clear filters (1)').click();
    await expect(others).toBeVisible();
    await panel(page).getByLabel('To (').fill('client@site.example');
    await panel(page).getByLabel('PDF').uncheck();
    await button(page, 'Save schedule').click();
    await button(page, /^send now/).click();
    await expect(panel(page).getByRole('status')).toHaveText('Sent to 1 recipient.');
    expect(mailbox.mails[0].attachments[0].filename).toMatch(/^GIS-220_/);
    await mailbox.close();
  });

  test('need more than a browser', async ({ page }) => {
    await page.goto('/');
    await openReports(page);
    await startFrom(page, 'Blank dashboard');
    await barButton(page, 'Done').click();
    await barButton(page, 'Email').click();
    // There is neither a desktop app nor a server here to send at a set time. The panel still
    // opens and explains this, but offers no way to create a schedule.
    await expect(panel(page)).toContainText('Scheduled emails need the Vantrel desktop app or a Vantrel Server.');
    await expect(button(page, 'New email schedule')).toBeHidden();
  });
});
