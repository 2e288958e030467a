import { expect, type Page, test } from '@playwright/test';
import { activityRows, fromMenu, p6Status, paneTool, showWindow } from './p6-screen';
import { button, failOnPageErrors, settings } from './screen';
import { offerStandIns } from './stand-ins';

test.beforeEach(failOnPageErrors);

/**
 * The two entries differ in where projects live before a folder is chosen: the second also stands
 * in for the desktop application, so its local place is a database and not the browser.
 */
const drives = [
  {
    label: 'Google Drive',
    address: '/?stand-in=drives&account=ben',
    idField: 'Google OAuth client ID',
    signIn: 'Sign in to Google',
    localPlace: 'This browser',
  },
  {
    label: 'OneDrive',
    address: '/?stand-in=desktop,drives&account=ben',
    idField: 'Microsoft application (client) ID',
    signIn: 'Sign in to Microsoft',
    localPlace: 'This computer (local database)',
  },
];

const press = (page: Page, name: string | RegExp) => button(page, name).click();
const openDataSettings = (page: Page) => fromMenu(page, 'Admin', 'Database…');
const closeSettings = (page: Page) => settings(page).getByRole('button', { name: 'Close' }).click();

const node = (page: Page, name: string | RegExp) => page.getByRole('treegrid').getByRole('row', { name });

/**
 * The version proves that a save continued the right project: a copy mistaken for a new one would
 * not carry on the count.
 */
async function save(page: Page, place: string, version: number): Promise<void> {
  await page.keyboard.press('Control+s');
  await expect(p6Status(page)).toContainText(`to ${place} (version ${version}).`);
}

for (const { label, address, idField, signIn, localPlace } of drives) {
  test(`a folder of ${label} is chosen, filled, worked in and left`, async ({ page }) => {
    await offerStandIns(page);
    await page.addInitScript(() => {
      // The script runs at every load of the page. Once the configuration names a storage it must
      // be left alone, or the reload below would undo the choice of folder.
      if (localStorage['vantrel.config.v1'].includes('storage')) return;
      // A drive without a folder is no connection.
      localStorage['vantrel.config.v1'] = JSON.stringify({ configured: true, mode: 'p6', storage: 'gdrive' });
      localStorage['vantrel.eps.v1'] = '[["N|North"]]';
    });
    await page.goto(address);
    await press(page, 'or a small RC building');
    await expect(activityRows(page).first()).toBeVisible();
    await save(page, localPlace, 1);

    await openDataSettings(page);
    await press(page, label);
    await expect(button(page, signIn)).toBeDisabled();
    // The spaces around the id are there on purpose: the field later shows it without them.
    await page.getByLabel(idField).fill(' site-client ');
    await press(page, signIn);
    await expect(settings(page)).toContainText('Signed in as ben@example.com');
    // No folder is open yet, so the button has an ellipsis for a name and cannot be pressed.
    await expect(button(page, 'Use “…” as the Vantrel folder')).toBeDisabled();
    await press(page, 'Shared with me');
    // The list of shared items can be browsed but not used as the folder itself.
    await expect(button(page, 'Use “Shared with me” as the Vantrel folder')).toBeDisabled();
    await press(page, 'Site team');
    await expect(settings(page)).toContainText('No sub-folders.');
    await press(page, 'Create “Vantrel 4D” folder here and use it');
    await expect(settings(page)).toContainText(`Connected to ${label} folder "Vantrel 4D".`);

    const copy = button(page, "Copy this browser's projects to the folder");
    // The focus moves on to the copy button, the likely next step after connecting.
    await expect(copy).toBeFocused();
    await copy.click();
    await expect(settings(page)).toContainText('Copied 1 project from this browser to the cloud folder.');
    // The second copy meets the project that the first one has put there, so the application asks
    // before replacing it.
    await copy.click();
    await expect(page.locator('dialog.question')).toContainText('(last saved by Ben Okafor)');
    // A hasty Enter keeps the team's work.
    await page.keyboard.press('Enter');
    await expect(settings(page)).toContainText('Copied 0 projects');
    await closeSettings(page);

    // What is open goes on as the copy, whatever version it has in the local place.
    const folder = `${label}: Vantrel 4D`;
    // The copy counts as version 1 in the folder, so the first save there makes version 2.
    await save(page, folder, 2);
    await page.reload();
    await press(page, 'Open one from the database');
    // The pattern is case-sensitive and wants a small o, so it does not match the button pressed
    // just before.
    await press(page, /^open /);
    await expect(p6Status(page)).toContainText('Opened ');
    await showWindow(page, 'Projects');
    // The node was set up in the browser's own structure. It shows in the folder because copying
    // took it along; the next test, which copies nothing, expects the opposite.
    await expect(node(page, 'North')).toBeVisible();
    await showWindow(page, 'Activities');

    // Left and chosen again, with the client id that the emptied field goes on showing, it is the same place.
    await openDataSettings(page);
    await press(page, 'Disconnect (use this browser)');
    await expect(settings(page).getByRole('region', { name: 'Current' })).toContainText(localPlace);
    await page.getByLabel(idField).fill('');
    await expect(page.getByLabel(idField)).toHaveValue('site-client');
    await press(page, signIn);
    // The way leads into the existing folder this time, so it is used and not created again.
    for (const name of ['Shared with me', 'Site team', 'Vantrel 4D']) await press(page, name);
    await press(page, 'Use “Vantrel 4D” as the Vantrel folder');
    await expect(settings(page)).toContainText(`Using ${folder} as ben@example.com.`);
    await closeSettings(page);
    // Version 3 follows the 2 saved before the disconnection, so the folder was recognised with
    // its history.
    await save(page, folder, 3);
  });
}

test('the structure of a folder goes neither into the browser nor into the next folder', async ({ page }) => {
  await offerStandIns(page);
  await page.addInitScript(() => {
    // The structure is set only where none is stored, since this script runs again at the reload
    // and must not overwrite what the application has kept.
    localStorage['vantrel.eps.v1'] ??= '[["OWN"]]';
    if (!localStorage['vantrel.config.v1'].includes('storage'))
      localStorage['vantrel.config.v1'] = JSON.stringify({
        configured: true,
        mode: 'p6',
        googleClientId: 'site-client',
      });
  });
  await page.goto('/?stand-in=drives');
  await showWindow(page, 'Projects');
  await expect(node(page, 'OWN')).toBeVisible();

  // The argument is a path whose parts are pressed in turn: My Drive/Site team opens the first and
  // then the second.
  const createFolderIn = async (drive: string) => {
    await press(page, 'Sign in to Google');
    for (const name of drive.split('/')) await press(page, name);
    await press(page, 'Create “Vantrel 4D” folder here and use it');
    await expect(settings(page)).toContainText('Connected to');
    await closeSettings(page);
  };
  await openDataSettings(page);
  await createFolderIn('My Drive');
  // The new folder starts with an empty structure, and the browser's own node is not carried into
  // it.
  await expect(node(page, 'OWN')).toBeHidden();
  await paneTool(page, 'Add EPS…').click();
  await page.getByLabel('Answer').fill('CLIENT');
  await page.keyboard.press('Enter');
  await expect(node(page, 'CLIENT')).toBeVisible();

  await openDataSettings(page);
  await press(page, 'Disconnect (use this browser)');
  // Back in the browser its own node returns, and the one added in the folder stays behind.
  await expect(node(page, 'OWN')).toBeVisible();
  await expect(node(page, 'CLIENT')).toBeHidden();
  await createFolderIn('My Drive/Site team');
  await page.reload();
  await showWindow(page, 'Projects');
  // The tool is awaited first because the check for absent nodes would also pass on a window that
  // has not finished loading.
  await expect(paneTool(page, 'Add EPS…')).toBeEnabled();
  await expect(node(page, /OWN|CLIENT/)).toBeHidden();
});
