/*
 * Plays two people against one server at the same time, to show that what an administrator does to
 * an account reaches the person working under it. The administrator's page creates the planner and
 * changes him in the user table, while the other page signs in, saves and is refused. The steps
 * alternate, and a change must be seen in the table before the other page acts on it. The `row`
 * locator looks the account up afresh at each use, so one constant follows it from planner to
 * viewer to gone.
 */
import { expect } from '@playwright/test';
import { password } from '../server/server.fixture';
import { fromMenu, p6Status } from './p6-screen';
import { failOnPageErrors, press, settings } from './screen';
import { askForServer, signedIn, signIn, test } from './team-server';

test.use({ storageState: { cookies: [], origins: [] } });
test.beforeEach(failOnPageErrors);

test('an administrator adds a planner, makes him a viewer while he works, and deletes his account', async ({
  server,
  page: ben,
  browser,
}) => {
  const ann = await signedIn(browser, server, 'ann', 'admin');
  await fromMenu(ann, 'Admin', 'Users…');
  await press(ann, 'Add user');
  // No field is named here, so the dialog must have put the focus in the name field by itself.
  await ann.keyboard.type('Ben');
  await ann.getByLabel('Email').fill('ben@site.example');
  // Five characters are fewer than the eight the message asks for, and the form stays open with
  // the other fields kept.
  await ann.getByLabel('Password').fill('short');
  await ann.keyboard.press('Enter');
  await expect(settings(ann).getByRole('alert')).toContainText('8 characters');
  await ann.getByLabel('Password').fill(password);
  await ann.keyboard.press('Enter');
  const row = settings(ann).getByRole('row').filter({ hasText: 'ben@site.example' });
  await expect(row).toContainText('planner');
  await expect(ann.getByRole('button', { name: 'Add user' })).toBeFocused();

  await askForServer(ben, server.url);
  await signIn(ben, 'ben@site.example');
  await press(ben, 'Start');
  await press(ben, 'or a small RC building');
  await ben.keyboard.press('ControlOrMeta+s');
  await expect(p6Status(ben)).toContainText('(version 1).');

  await press(ann, 'edit ben@site.example');
  await ann.getByLabel('Role').selectOption('Viewer');
  await ann.getByLabel('Reason').fill('Left the project');
  await press(ann, 'Save');
  // Waits for the new role to be in force; a save sent earlier could still succeed.
  await expect(row).toContainText('viewer');

  // The change of role has ended the old sign-in, so the first refusal speaks of that. The
  // viewer's own refusal appears only after signing in again.
  await ben.keyboard.press('ControlOrMeta+s');
  await expect(ben.getByRole('alert')).toContainText('Your sign-in has ended.');
  await fromMenu(ben, 'Admin', 'Users…');
  await expect(settings(ben).getByRole('tabpanel')).toContainText(
    'Users are managed on a Vantrel Server by an administrator.',
  );
  await press(ben, 'Data & sign-in');
  await press(ben, 'Sign out and use local storage');
  await signIn(ben, 'ben@site.example');
  await expect(settings(ben)).toContainText('signed in as ben@site.example (viewer)');
  await press(ben, 'Close');
  await ben.keyboard.press('ControlOrMeta+s');
  await expect(ben.getByRole('alert')).toContainText(
    /^Save failed: Your account is a viewer's and cannot save to .* "Save project file" keeps your changes/,
  );
  // Each of the three layouts words its mark differently. The last needs an exact match, as a
  // loose one would also accept the other two.
  await expect(ben.getByText('Access Mode: Read only')).toBeVisible();
  await ben.getByRole('radio', { name: 'Project' }).click();
  await expect(ben.getByText('[Read only]')).toBeVisible();
  await ben.getByRole('radio', { name: '4D' }).click();
  await expect(ben.getByText('Read only', { exact: true })).toBeVisible();

  await press(ann, 'delete ben@site.example');
  await expect(ann.locator('dialog.question')).toContainText('Delete the account of Ben (ben@site.example)?');
  await press(ann, 'Cancel');
  await expect(row).toContainText('viewer');
  await press(ann, 'delete ben@site.example');
  await press(ann, 'OK');
  await expect(row).toBeHidden();
  // The button that was pressed went away with its row, so the focus must land on one that
  // remains.
  await expect(ann.getByRole('button', { name: 'Add user' })).toBeFocused();
});
