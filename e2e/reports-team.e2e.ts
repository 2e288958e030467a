import { expect, type Page } from '@playwright/test';
import type { RunningServer } from '../server/server';
import { addAccount } from '../server/server.fixture';
import { fromMenu } from './p6-screen';
import { barButton, cards, entry, startFrom } from './reports-screen';
import { failOnPageErrors, press, settings } from './screen';
import { askForServer, signedIn, signIn, test } from './team-server';

test.use({ storageState: { cookies: [], origins: [] } });
test.beforeEach(failOnPageErrors);

const openReports = (page: Page) => page.getByRole('radio', { name: 'Reports' }).click();

const endSessions = ({ services }: RunningServer, name: string) =>
  services.database.query('delete from sessions where account_id = (select id from accounts where name = $1)', [name]);

async function removeCard(page: Page, place: number): Promise<void> {
  const count = await cards(page).count();
  await cards(page)
    .nth(place)
    .click({ position: { x: 40, y: 16 } });
  await page.keyboard.press('Delete');
  await expect(cards(page)).toHaveCount(count - 1);
}

async function signInAgain(page: Page): Promise<void> {
  await press(page, 'Back to the schedule');
  await fromMenu(page, 'Admin', 'Users…');
  await press(page, 'Data & sign-in');
  await press(page, 'Sign out and use local storage');
  await signIn(page, 'ben@site.example');
  await expect(settings(page)).toContainText('signed in as ben@site.example');
  await press(page, 'Close');
  await openReports(page);
}

test('what could not be saved of a dashboard is stored after the next sign-in, beside what others have made of it', async ({
  server,
  page: ben,
  browser,
}) => {
  await addAccount(server.services.database, 'ben', 'planner');
  await askForServer(ben, server.url);
  await signIn(ben, 'ben@site.example');
  await press(ben, 'Start');
  await openReports(ben);
  await startFrom(ben, 'Planning dashboard');
  await expect(cards(ben)).toHaveCount(11);

  await endSessions(server, 'ben');
  await removeCard(ben, 1);
  await removeCard(ben, 1);
  await expect(ben.getByRole('alert')).toContainText('“Planning dashboard” could not be saved');
  await signInAgain(ben);
  await expect(entry(ben, 'Planning dashboard')).toContainText('9 widgets');
  const cora = await signedIn(browser, server, 'cora');
  await openReports(cora);
  await expect(entry(cora, 'Planning dashboard')).toContainText('9 widgets');

  // This time others go on with the dashboard, and the page is left: the browser keeps what could not be saved.
  await endSessions(server, 'ben');
  await barButton(ben, 'Customise').click();
  await removeCard(ben, 1);
  await removeCard(ben, 1);
  await expect(ben.getByRole('alert')).toContainText('“Planning dashboard” could not be saved');
  await barButton(cora, 'Customise').click();
  const isStored = cora.waitForResponse((response) => response.request().method() === 'PUT' && response.ok());
  await removeCard(cora, 3);
  await isStored;
  await ben.reload();
  await openReports(ben);
  await signInAgain(ben);
  await expect(ben.locator('.reports')).toContainText('“Planning dashboard” has been changed by others since.');
  await expect(entry(ben, 'Planning dashboard')).toContainText([/8 widgets/, /changes by ben, .*7 widgets/]);
  await press(cora, 'Back to the schedule');
  await openReports(cora);
  await expect(entry(cora, 'Planning dashboard')).toContainText([/8 widgets/, /changes by ben, .*7 widgets/]);
});
