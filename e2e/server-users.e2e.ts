import { expect, type Page } from '@playwright/test';
import { password } from '../server/server.fixture';
import { fromMenu, p6Status } from './p6-screen';
import { failOnPageErrors } from './screen';
import { test } from './team-server';

test.use({ storageState: { cookies: [], origins: [] } });
test.beforeEach(failOnPageErrors);

const settings = (page: Page) => page.getByRole('dialog', { name: 'Settings' });
const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();

async function signIn(page: Page, email: string, button: string): Promise<void> {
  await page.getByLabel('Email').fill(email);
  await page.getByLabel('Password').fill(password);
  await press(page, button);
}

async function connectInWizard(page: Page, url: string): Promise<void> {
  await page.goto(url);
  await page.getByRole('dialog').getByText('P6 style').click();
  await press(page, 'Next');
  await page.getByText('Vantrel Server (shared)').click();
  await press(page, 'Check');
}

test('a new administrator goes on to the email settings, adds a planner and makes him a viewer', async ({
  server,
  page: ann,
  browser,
}) => {
  await connectInWizard(ann, server.url);
  await signIn(ann, 'ann@site.example', 'Create admin and connect');
  await press(ann, 'Set up email…');
  await expect(settings(ann).getByRole('tab', { selected: true })).toHaveText('Email');

  await settings(ann).getByRole('tab', { name: 'Users' }).click();
  await press(ann, 'Add user');
  await ann.keyboard.type('Ben');
  await ann.getByLabel('Email').fill('ben@site.example');
  await ann.getByLabel('Password').fill('short');
  await ann.keyboard.press('Enter');
  await expect(settings(ann).getByRole('alert')).toContainText('8 characters');
  await ann.getByLabel('Password').fill(password);
  await ann.keyboard.press('Enter');
  const row = settings(ann).getByRole('row').filter({ hasText: 'ben@site.example' });
  await expect(row).toContainText('planner');
  await expect(ann.getByRole('button', { name: 'Add user' })).toBeFocused();

  const ben = await (await browser.newContext()).newPage();
  await connectInWizard(ben, server.url);
  await signIn(ben, 'ben@site.example', 'Sign in');
  await press(ben, 'Start');
  await press(ben, 'or a small RC building');
  await ben.keyboard.press('ControlOrMeta+s');
  await expect(p6Status(ben)).toContainText('(version 1).');

  await press(ann, 'edit ben@site.example');
  await ann.getByLabel('Role').selectOption('Viewer');
  await ann.getByLabel('Reason').fill('Left the project');
  await press(ann, 'Save');
  await expect(row).toContainText('viewer');

  await ben.keyboard.press('ControlOrMeta+s');
  await expect(ben.getByRole('alert')).toContainText('Your sign-in has ended.');
  await fromMenu(ben, 'Admin', 'Users…');
  await expect(settings(ben).getByRole('tabpanel')).toHaveText(
    'Users are managed on a Vantrel Server by an administrator.',
  );
  await settings(ben).getByRole('tab', { name: 'Data & sign-in' }).click();
  await press(ben, 'Sign out and use local storage');
  await signIn(ben, 'ben@site.example', 'Sign in');
  await expect(settings(ben)).toContainText('signed in as ben@site.example (viewer)');
  await press(ben, 'Close');
  await ben.keyboard.press('ControlOrMeta+s');
  await expect(ben.getByRole('alert')).toContainText("Your account is a viewer's and cannot do this.");
});
