/*
 * Tests dashboards kept on a team server and used by several people. The first test ends a session
 * on the server so that changes cannot be saved, and follows them through a change of user and a
 * conflict. The second tells a passing look at a dashboard from a change to it, by comparing what
 * the page shows with what the server holds.
 */
import { expect, type Page } from '@playwright/test';
import type { RunningServer } from '../server/server';
import { addAccount } from '../server/server.fixture';
import type { Dashboard } from '../src/core/reports/dashboard/dashboard';
import { exampleBaseline, exampleProject } from '../src/core/schedule/example-project.fixture';
import { makeProjectFile } from '../src/interchange/project-file';
import { buildSampleProject } from '../src/interchange/samples/registry';
import { fromMenu } from './p6-screen';
import { barButton, cards, entry, startFrom } from './reports-screen';
import { failOnPageErrors, press, settings } from './screen';
import { askForServer, officeOf, signedIn, signIn, test } from './team-server';

test.use({ storageState: { cookies: [], origins: [] } });
test.beforeEach(failOnPageErrors);

const openReports = (page: Page) => page.getByRole('radio', { name: 'Reports' }).click();

/**
 * The rows are deleted behind the back of the open page, which notices only when it next asks the
 * server for something.
 */
const endSessions = ({ services }: RunningServer, name: string) =>
  services.database.query('delete from sessions where account_id = (select id from accounts where name = $1)', [name]);

async function removeCard(page: Page, place: number): Promise<void> {
  const count = await cards(page).count();
  // The click is aimed near the upper left corner, as one in the middle could land on something
  // inside the card.
  await cards(page)
    .nth(place)
    .click({ position: { x: 40, y: 16 } });
  await page.keyboard.press('Delete');
  // Waiting for the new count lets the next removal start from the cards as they then stand.
  await expect(cards(page)).toHaveCount(count - 1);
}

async function signInAgain(page: Page, name = 'ben'): Promise<void> {
  await press(page, 'Back to the schedule');
  await fromMenu(page, 'Admin', 'Users…');
  await press(page, 'Data & sign-in');
  await press(page, 'Sign out and use local storage');
  await signIn(page, `${name}@site.example`);
  await expect(settings(page)).toContainText(`signed in as ${name}@site.example`);
  await press(page, 'Close');
  await openReports(page);
}

test('what could not be saved of a dashboard waits for its maker, and is stored beside what others have made since', async ({
  server,
  page: ben,
  browser,
}) => {
  const cora = await signedIn(browser, server, 'cora');
  await addAccount(server.services.database, 'ben', 'planner');
  await askForServer(ben, server.url);
  await signIn(ben, 'ben@site.example');
  await press(ben, 'Start');
  await openReports(ben);
  await startFrom(ben, 'Planning dashboard');
  await expect(cards(ben)).toHaveCount(11);
  // The session ends first, so that neither removal can be saved. Place 1 is used twice, because
  // the next card moves up into it.
  const loseTwoCards = async () => {
    await endSessions(server, 'ben');
    await removeCard(ben, 1);
    await removeCard(ben, 1);
    await expect(ben.getByRole('alert')).toContainText('“Planning dashboard” could not be saved');
  };
  // Each pattern has to be found in an entry of its own, in the given order, so two patterns ask
  // for two dashboards of this name.
  const showsWidgets = (page: Page, ...counts: RegExp[]) =>
    expect(entry(page, 'Planning dashboard')).toContainText(counts);

  await loseTwoCards();
  // Somebody else borrows the page. The browser keeps what it holds for Ben.
  await signInAgain(ben, 'cora');
  // The server still has all 11 cards, and Cora must not be shown the 9 that wait for Ben.
  await showsWidgets(ben, /11 widgets/);
  await ben.reload();
  await openReports(ben);
  await showsWidgets(ben, /11 widgets/);
  await signInAgain(ben);
  await showsWidgets(ben, /9 widgets/);
  await openReports(cora);
  // Cora sees 9 as well, so Ben's waiting change was sent to the server once he had signed in
  // again.
  await showsWidgets(cora, /9 widgets/);

  await barButton(ben, 'Customise').click();
  await loseTwoCards();
  await barButton(cora, 'Customise').click();
  // The wait begins before the card is removed, as a quick answer could otherwise be missed.
  // Cora's change must be stored before Ben returns, or there would be no conflict.
  const isStored = cora.waitForResponse((response) => response.request().method() === 'PUT' && response.ok());
  await removeCard(cora, 3);
  await isStored;
  await signInAgain(ben);
  await expect(ben.locator('.reports')).toContainText('“Planning dashboard” has been changed elsewhere since.');
  // Both started from 9: Cora took one card away, which leaves 8, and Ben took two, which leaves
  // 7. Neither version replaces the other.
  const both = [/8 widgets/, /changes by ben, .*7 widgets/];
  await showsWidgets(ben, ...both);
  await press(cora, 'Back to the schedule');
  await openReports(cora);
  await showsWidgets(cora, ...both);
});

test('a look at a dashboard is stored for nobody, and outlasts a reload', async ({ server, browser }) => {
  const office = await officeOf(server);
  for (const code of ['TOWER', 'BRIDGE']) {
    const areas = { A: { codes: { Area: 'North' } }, B: { codes: { Area: 'South' } } };
    const schedule = exampleProject(areas, [], { projectCode: code, baselines: [exampleBaseline({ A: [0, 0] })] });
    await office.saveProject(code, makeProjectFile({ ...buildSampleProject('rc'), links: [], schedule }));
  }
  // The placeholder makes the card show the project it is drawn for, which is how the checks tell
  // TOWER from BRIDGE.
  const note = { kind: 'text', title: '', w: 12, h: 1, text: '{project}' } as const;
  const slicer = { kind: 'slicer', title: 'Area', w: 4, h: 1, dimension: 'code:Area' } as const;
  const widgets = [
    { ...note, id: 'old' },
    { ...note, id: 'note' },
    { ...slicer, id: 'slicer' },
  ];
  const weekly: Dashboard = { id: 'd', name: 'Weekly', projectId: 'TOWER', widgets, updatedAt: '' };
  await office.saveDashboard(weekly);
  const stored = async () => {
    // The time of saving is left out, so that only the content is compared.
    const { updatedAt: _, ...dashboard } = (await office.getDashboard('d'))!;
    return dashboard;
  };

  const cora = await signedIn(browser, server, 'cora');
  await openReports(cora);
  await expect(cards(cora)).toContainText(['TOWER', 'TOWER', 'North']);
  // Meanwhile its planner takes a card away.
  await office.saveDashboard({ ...weekly, widgets: widgets.slice(1) });
  // Taken after the planner's change, this is what the server must still hold when Cora has only
  // looked.
  const planned = await stored();
  const project = cora.getByTitle('Project shown by this dashboard');
  const baseline = cora.getByRole('region', { name: 'Readiness' }).getByLabel('Baseline');
  const south = cards(cora).getByRole('button', { name: 'South' });
  // A look has three parts here: the project, the baseline and the pressed area. The same check is
  // used before the reload, after it, and after customising.
  const showsLook = async () => {
    await expect(cards(cora).first()).toContainText('BRIDGE');
    await expect(baseline).toHaveValue('bl');
    await expect(south).toHaveAttribute('aria-pressed', 'true');
  };
  await project.selectOption('BRIDGE');
  await baseline.selectOption('bl');
  await south.click();
  await showsLook();
  // What waits to be saved is sent when the page is left.
  await cora.reload();
  await openReports(cora);
  // Two cards show that the planner's change has come through, though Cora's own look is kept on
  // top of it.
  await expect(cards(cora)).toHaveCount(2);
  await showsLook();
  // Had the look been saved, the project would now be BRIDGE, or the card taken away would be
  // back.
  expect(await stored()).toEqual(planned);

  await barButton(cora, 'Customise').click();
  // Customising shows the dashboard as it is stored, without the look, so that the look does not
  // slip into what is saved.
  await expect(cards(cora).first()).toContainText('TOWER');
  await cora.getByLabel('Dashboard name').fill('Monthly');
  await barButton(cora, 'Done').click();
  await showsLook();
  // Saving takes a while, hence the polling. The name is the only difference, so the look shown
  // again after Done was not stored with it.
  await expect.poll(stored).toEqual({ ...planned, name: 'Monthly' });

  await barButton(cora, 'Customise').click();
  // Pressed while customising, the area becomes part of the dashboard itself. The look then gives
  // way, and the cards are back at TOWER.
  await south.click();
  await barButton(cora, 'Done').click();
  await expect(cards(cora).first()).toContainText('TOWER');
  await expect(south).toHaveAttribute('aria-pressed', 'true');
  await expect.poll(stored).toMatchObject({ projectId: 'TOWER', slices: [{ values: ['South'] }] });
});
