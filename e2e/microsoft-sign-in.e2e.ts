import { expect, type Page, test } from '@playwright/test';
import { fakeMicrosoftAuthority } from './microsoft-authority';
import { fromMenu, p6Status } from './p6-screen';
import { failOnPageErrors, settings } from './screen';
import { offerStandIns } from './stand-ins';

test.beforeEach(failOnPageErrors);

const press = (page: Page, name: string) => settings(page).getByRole('button', { name }).click();

/** The sign-in window that something opens, once Microsoft's page stands in it. */
async function windowOpenedBy(page: Page, open: () => Promise<void>): Promise<Page> {
  const [popup] = await Promise.all([page.waitForEvent('popup'), open()]);
  await popup.getByRole('link').waitFor();
  return popup;
}

async function signInAsBen(popup: Page): Promise<void> {
  // The window closes by itself, perhaps before a click could be confirmed.
  const href = await popup.getByRole('link').getAttribute('href');
  // The timer lets `evaluate` return before the window navigates away. A direct change of address
  // could destroy the context while the call is still being answered.
  await Promise.all([
    popup.waitForEvent('close'),
    popup.evaluate((to) => void setTimeout(() => location.assign(to!)), href),
  ]);
}

async function saveSample(page: Page): Promise<void> {
  await page.getByRole('button', { name: 'or a small RC building' }).click();
  // The dash stands for a missing data date. Saving before it is gone could come too early, with
  // no project open.
  await expect(p6Status(page)).not.toContainText('Data Date: —');
  await page.keyboard.press('Control+s');
}

test("Microsoft's sign-in window: closed, used, not needed after a reload, blocked and used again", async ({
  page,
  context,
}) => {
  // Set on the context rather than the page, so that it also answers the sign-in windows and
  // hidden frames, and before anything can ask for it.
  const authority = await fakeMicrosoftAuthority(context);
  await offerStandIns(page);
  // Not `startInP6`: its script would also run in the library's hidden frame, which may not read the storage.
  await page.goto('/auth.html');
  await expect(page).toHaveTitle('Signing in…');
  await page.evaluate(() => localStorage.setItem('vantrel.config.v1', '{"configured":true,"mode":"p6"}'));
  await page.goto('/?stand-in=drives');
  await fromMenu(page, 'Edit', 'Interface Settings…');
  await page.getByRole('tab', { name: 'Data & sign-in' }).click();
  await settings(page).getByText('OneDrive', { exact: true }).click();
  await settings(page).getByLabel('Microsoft application (client) ID').fill('11111111-2222-3333-4444-555555555555');

  const signIn = () => press(page, 'Sign in to Microsoft');
  await (await windowOpenedBy(page, signIn)).close();
  await expect(settings(page)).toContainText('Microsoft sign-in was cancelled.');

  await signInAsBen(await windowOpenedBy(page, signIn));
  await expect(settings(page)).toContainText('Signed in as ben@example.com');
  await press(page, 'Shared with me');
  await press(page, 'Site team');
  await press(page, 'as the Vantrel folder');
  await expect(settings(page)).toContainText('Connected to OneDrive folder');

  // The access token lasts one second, so this save needs a new one. The refresh token still
  // belongs to the current session, and the library gets it without a window.
  await page.reload();
  await saveSample(page);
  await expect(p6Status(page)).toContainText('to OneDrive: Site team (version 1).');

  // From here the stored refresh token is answered with `invalid_grant`, and only a new sign-in in
  // a window helps.
  authority.endSessions();
  // Returning null is what a browser does when it blocks a window. The handle keeps a function in
  // the page that puts the real `open` back.
  const allowPopups = await page.evaluateHandle(() => {
    const { open } = window;
    window.open = () => null;
    return () => void Object.assign(window, { open });
  });
  await page.keyboard.press('Control+s');
  await expect(p6Status(page)).toContainText('The browser blocked the Microsoft sign-in window.');
  await allowPopups.evaluate((allow) => allow());
  // Version 2 follows directly on version 1, so the blocked attempt has stored nothing.
  await signInAsBen(await windowOpenedBy(page, () => page.keyboard.press('Control+s')));
  await expect(p6Status(page)).toContainText('to OneDrive: Site team (version 2).');
});
