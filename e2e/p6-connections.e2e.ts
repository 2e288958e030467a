/*
 * Tests how the app, its server and a company's P6 work together, from setting up a connection to
 * importing projects and sending progress back. Each test gets a running server and a P6 that
 * answers from the tables of the sample building. Tests that need a stored connection call
 * connected first, then sign in and work through the pages. The backend it returns reaches the
 * server directly, past the browser, so it can show what is really stored or recorded whatever the
 * page displays. Delayed and failing answers are produced by intercepting requests of the page.
 */
import { type Browser, expect, type Page } from '@playwright/test';
import { standInP6 } from '../server/p6/eppm/eppm.fixture';
import { sendProgress } from '../server/p6/eppm/send-progress';
import type { RunningServer } from '../server/server';
import { addAccount } from '../server/server.fixture';
import { hourMs } from '../src/basics/time';
import { rcSampleXer } from '../src/interchange/samples/rc-schedule';
import type { P6Connection } from '../src/interchange/team/connections';
import { parseXerTables } from '../src/interchange/xer/tables';
import { serverBackend } from '../src/storage/server-backend';
import { activityRow, fromMenu, p6Status } from './p6-screen';
import { holding } from './screen';
import { test as onServer, signedIn } from './team-server';

/** A company's Primavera P6 with the small sample building in it. */
const test = onServer.extend<{ companyP6: P6Connection }>({
  // biome-ignore lint/correctness/noEmptyPattern: the test runner reads from this pattern which fixtures are needed
  companyP6: async ({}, use) => {
    // Set up anew for each test that asks for it, so progress sent in one test is not there in the
    // next. What follows use is the cleaning up after the test.
    const standIn = await standInP6(parseXerTables(rcSampleXer()));
    await use(standIn.connection);
    await standIn.close();
  },
});

/**
 * With a regular expression the exact option has no effect, and the pattern itself decides what
 * matches.
 */
const button = (page: Page, name: string | RegExp) =>
  page.getByRole('dialog').getByRole('button', { name, exact: true });

const field = (page: Page, label: string) => page.getByRole('dialog').getByLabel(label, { exact: true });

const openP6Settings = (page: Page) => fromMenu(page, 'Enterprise', 'P6 Connections…');

/** The server as its administrator reaches it, with these connections on it. */
async function connected({ url, services }: RunningServer, ...connections: P6Connection[]) {
  const { token, user } = await addAccount(services.database, 'root', 'admin');
  const backend = serverBackend(url, token, user);
  await backend.setP6(connections);
  return backend;
}

/** The small building is open, and the projects of the company's P6 are listed. */
async function planWithP6(browser: Browser, server: RunningServer): Promise<Page> {
  const page = await signedIn(browser, server, 'ann');
  await page.getByRole('button', { name: 'or a small RC building' }).click();
  await fromMenu(page, 'File', 'Import from P6 Connection…');
  await button(page, 'List projects').click();
  return page;
}

test('an administrator connects the server to P6, and a planner can only test the connection', async ({
  browser,
  server,
  companyP6,
}) => {
  const admin = await signedIn(browser, server, 'ada', 'admin');
  await openP6Settings(admin);
  await expect(admin.getByRole('tabpanel')).toContainText('No connections yet.');
  await button(admin, 'Add connection').click();
  const type = admin.getByRole('combobox', { name: 'Type' });
  // Both locators are looked up again after each change of the type, so they find the fields of
  // the form then shown.
  const [schema, port] = [field(admin, 'Schema / owner'), field(admin, 'Port')];
  await type.selectOption('P6 Professional – Oracle database');
  // Choosing a database type fills in its usual owner and port, and a second choice must replace
  // what the first one filled in.
  await expect(schema).toHaveValue('ADMUSER');
  await expect(port).toHaveValue('1521');
  await type.selectOption('P6 Professional – SQL Server database');
  await expect(schema).toHaveValue('dbo');
  await expect(port).toHaveValue('1433');
  await type.selectOption('P6 EPPM (web services / REST API)');

  await field(admin, 'REST API address').fill(companyP6.url!);
  await admin.getByLabel('Database name (as').fill('PMDB');
  await field(admin, 'Username').fill(companyP6.user!);
  // The test works on the form as it stands, before anything is saved: first it has to fail, then
  // succeed with the right password.
  await field(admin, 'Password').fill('a wrong guess');
  await button(admin, 'Test connection').click();
  await expect(admin.getByRole('tabpanel')).toContainText('Connection failed');
  await field(admin, 'Password').fill(companyP6.password!);
  await button(admin, 'Test connection').click();
  await expect(admin.getByRole('tabpanel')).toContainText('Connection works');
  // Enter saves the form, and the focus goes back to the button that opened it.
  await field(admin, 'Password').press('Enter');
  await expect(button(admin, 'Add connection')).toBeFocused();
  // No name was typed, so the connection carries the one the form proposes.
  await button(admin, 'edit Company P6').click();
  // The stored password is not shown again; the field is empty when the connection is edited.
  await expect(field(admin, 'Password')).toHaveValue('');

  const planner = await signedIn(browser, server, 'ben');
  await openP6Settings(planner);
  // Another account finds the connection that the administrator saved, so it comes from the
  // server.
  await button(planner, 'test Company P6').click();
  await expect(planner.getByRole('tabpanel')).toContainText('Connection works');
  await expect(button(planner, /^(edit|remove|\+ Add)/)).toHaveCount(0);
});

test('a connection is added to those that are stored, though the list has not arrived', async ({
  browser,
  server,
  companyP6,
}) => {
  const backend = await connected(server, companyP6);
  const page = await signedIn(browser, server, 'ada', 'admin');
  // The list fails to load even before the dialog opens, so the page does not know that a
  // connection is stored already.
  await page.route('**/api/settings/p6', (route) => route.abort());
  await openP6Settings(page);
  await expect(page.getByRole('alert')).toContainText('Cannot reach the Vantrel Server');
  await button(page, 'Add connection').click();
  await field(page, 'Name').fill('Second P6');

  await page.unroute('**/api/settings/p6');
  // Reading now fails with an answer from the server while writing would pass. Save has to read
  // the stored list first and stop when it cannot, or it would write a list without Company P6.
  await page.route('**/api/settings/p6', (route) =>
    route.request().method() === 'GET' ? route.fulfill({ status: 500, json: { error: 'Busy.' } }) : route.continue(),
  );
  await button(page, 'Save').click();
  await expect(page.getByRole('alert')).toHaveText('Busy.');
  // This request does not come from the page, so the interception above leaves it alone.
  expect(await backend.getP6()).toHaveLength(1);

  await page.unroute('**/api/settings/p6');
  await button(page, 'Save').click();
  await expect(page.getByRole('list', { name: 'P6 connections' }).getByRole('listitem')).toHaveCount(2);
  // Both names count here: the new connection was added behind the stored one and did not replace
  // it.
  expect(await backend.getP6()).toMatchObject([{ name: 'Company P6' }, { name: 'Second P6' }]);
});

test('a project of P6 updates the open one, which keeps its links, or comes as a new one', async ({
  browser,
  server,
  companyP6,
}) => {
  await connected(server, companyP6);
  const page = await planWithP6(browser, server);
  // The filter finds DEMO-RC although case and hyphen differ.
  await field(page, 'Filter').fill('demo rc');
  await button(page, 'import DEMO-RC').click();
  // The question opens above the import dialog, hence the last one.
  await expect(page.getByRole('dialog').last()).toContainText('14 activities match');
  await button(page, 'OK').click();
  await expect(p6Status(page)).toContainText(/Updated DEMO-RC: .* 58 links kept\. Pulled from Company P6\./);
  await expect(page.getByRole('dialog')).toHaveCount(0);

  await page.getByRole('button', { name: 'P6 Import' }).click();
  await button(page, 'List projects').click();
  await button(page, 'import DEMO-RC').click();
  // The update has not been saved.
  await expect(page.getByRole('dialog').last()).toContainText('if this updates the open project');
  // The first OK accepts the warning about unsaved changes. Cancel at the next question then means
  // not to update the open plan, and the project comes in as a new one.
  await button(page, 'OK').click();
  await expect(page.getByRole('dialog').last()).toContainText('14 activities match');
  await button(page, 'Cancel').click();
  await expect(p6Status(page)).toContainText(/Imported DEMO-RC \(P6 EPPM\): .* Pulled from Company P6\./);
});

test('progress that is sent leaves to P6 what the site has recorded there', async ({ browser, server, companyP6 }) => {
  const backend = await connected(server, companyP6);
  const page = await signedIn(browser, server, 'ada', 'admin');
  await fromMenu(page, 'File', 'Import from P6 Connection…');
  await button(page, 'List projects').click();
  await button(page, 'import DEMO-RC').click();
  await expect(p6Status(page)).toContainText('Pulled from Company P6.');

  const [{ objectId }] = await backend.p6Projects(companyP6.id);
  // Taken before the site reports anything, as the state to compare with at the end.
  const { activities } = await backend.p6Import(companyP6.id, objectId);
  // Months count from zero, so this is 2 March 2026 at 08:00 UTC; nine hours later the work ends
  // at 17:00.
  const day = Date.UTC(2026, 2, 2, 8);
  const finished = { actualStart: day, actualFinish: day + 9 * hourMs, remainingHours: 0, percent: 100 };
  const onSite = ['ST-300', 'ST-310'].map((code) => ({ code, ...finished }));
  // Goes straight to P6 after the page has imported the project, so the open plan knows nothing of
  // it. The order matters: an import made later would already contain this progress, and ST-310
  // would not be in conflict.
  await sendProgress(companyP6, String(objectId), onSite);
  // ST-310 is now changed on both sides, EN-400 only in the plan and ST-300 only in P6.
  for (const code of ['ST-310', 'EN-400']) {
    await activityRow(page, code).click();
    await page.getByRole('tab', { name: 'Status' }).click();
    await page.getByRole('combobox', { name: 'Status', exact: true }).selectOption('In progress');
  }
  await fromMenu(page, 'Project', 'Send Progress to P6');
  await button(page, 'OK').click();
  await expect(p6Status(page)).toContainText(
    'Sent progress for 1 activity to P6. Not sent (changed in P6 since, update from there first): ST-310.',
  );
  const before = new Map(activities.map(({ code, status }) => [code, status]));
  const { activities: now } = await backend.p6Import(companyP6.id, objectId);
  // Just the activities whose status differs from the first import are listed. ST-300 and ST-310
  // keep what the site recorded, and EN-400 alone comes from the plan.
  expect(
    now.filter(({ code, status }) => status !== before.get(code)).map(({ code, status }) => [code, status]),
  ).toEqual([
    ['ST-300', 'complete'],
    ['ST-310', 'complete'],
    ['EN-400', 'in-progress'],
  ]);
});

test('a list that comes late is dropped for the connection chosen since; an import goes on behind the other tab', async ({
  browser,
  server,
  companyP6,
}) => {
  // Both entries lead to the same P6; the different id gives each its own addresses, so one can be
  // held back without the other.
  await connected(server, companyP6, { ...companyP6, id: 'other', name: 'Other P6' });
  const page = await signedIn(browser, server, 'ann');
  // Must be in place before the list is asked for. The function it returns lets the held request
  // go.
  const release = await holding(page, `**/api/p6/${companyP6.id}/projects`);
  await fromMenu(page, 'File', 'Import from P6 Connection…');
  await button(page, 'List projects').click();
  await expect(page.getByRole('dialog')).toContainText('Connecting to P6…');
  await field(page, 'P6 connection').selectOption('Other P6');
  // The wait starts before the release and is awaited after it, so the answer cannot slip by
  // unnoticed.
  const answered = page.waitForResponse(`**/api/p6/${companyP6.id}/projects`);
  release();
  // Once the body has arrived completely, the dialog must still invite to list the projects of
  // Other P6 and not show the late list.
  await (await answered).finished();
  await expect(page.getByRole('dialog')).toContainText('List the projects of this connection');

  const deliver = await holding(page, '**/api/p6/other/import');
  await button(page, 'List projects').click();
  await button(page, 'import DEMO-RC').click();
  // The import is still held back when its tab is left. It has to finish all the same and report
  // in the status line.
  await page.getByRole('tab', { name: 'Database' }).click();
  deliver();
  await expect(p6Status(page)).toContainText('Pulled from Other P6.');
});
