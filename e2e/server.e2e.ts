/*
 * Follows projects from browser to server and back, with the name in the first activity row as the
 * mark that tells whose copy is on screen. The first test keeps two browsers on the same project,
 * so that a save by one makes the other's copy stale. The second fills the server through the
 * application's own storage client instead of the screen, then opens a report with nothing but an
 * address.
 */
import { expect, type Page } from '@playwright/test';
import { addAccount, password } from '../server/server.fixture';
import { buildSampleProject } from '../src/interchange/samples/registry';
import { serverBackend } from '../src/storage/server-backend';
import { serverSetup } from '../src/storage/server-request';
import { activityRows, fromMenu, p6Status } from './p6-screen';
import { press } from './screen';
import { askForServer, signIn, test } from './team-server';

test.use({ storageState: { cookies: [], origins: [] } });

/**
 * The index counts from zero, so this is the second cell of the first row.
 */
const firstName = (page: Page) => activityRows(page).first().getByRole('gridcell').nth(1);

async function renameAndSave(page: Page, name: string): Promise<void> {
  await firstName(page).dblclick();
  await page.keyboard.press('ControlOrMeta+a');
  await page.keyboard.type(name);
  // Enter ends the edit in the cell first, so that the save which follows includes the new name.
  await page.keyboard.press('Enter');
  await page.keyboard.press('ControlOrMeta+s');
}

async function openSavedBy(page: Page, email: string): Promise<void> {
  await fromMenu(page, 'File', /^Open…/);
  await page.getByRole('row').filter({ hasText: email }).getByRole('button', { name: /^open/ }).click();
  // Waits until the dialog has gone, so that the caller's next keys and clicks reach the project.
  await expect(page.getByRole('dialog')).toHaveCount(0);
}

test('a team sets up its server, and the later of two saves is told who was first and loses nothing', async ({
  server,
  page: ann,
  browser,
  baseURL,
}) => {
  await askForServer(ann, server.url);
  await ann.getByLabel('Your name').fill('Ann');
  await signIn(ann, 'ann@site.example', 'Create admin and connect');
  await press(ann, 'Start');
  await press(ann, 'or a small RC building');
  await renameAndSave(ann, 'Fence the site');
  await expect(p6Status(ann)).toContainText(`to Vantrel Server (${server.url}) (version 1).`);

  // Ben has the application from a plain web host, whose own address the wizard proposes.
  await addAccount(server.services.database, 'ben', 'planner');
  // A context of its own shares no cookies or local storage with the first page, which keeps the
  // two sign-ins apart.
  const bensBrowser = await browser.newContext();
  const ben = await bensBrowser.newPage();
  await askForServer(ben, baseURL!);
  await expect(ben.getByText(`There is no Vantrel Server at ${baseURL}, or it cannot answer.`)).toBeVisible();
  await ben.getByLabel('Server address').fill(server.url);
  await press(ben, 'Check');
  await signIn(ben, 'ben@site.example');
  await press(ben, 'Start');
  await openSavedBy(ben, 'ann@site.example');
  await expect(firstName(ben)).toHaveText('Fence the site');

  await renameAndSave(ann, 'By Ann');
  await expect(p6Status(ann)).toContainText('(version 2).');
  // This copy was opened at version 1 and the server now holds version 2, so the save is refused
  // instead of replacing the newer work.
  await renameAndSave(ben, 'By Ben');
  await expect(ben.getByRole('alert')).toContainText('Not saved: ann@site.example saved');
  // A new project starts its own count, hence version 1 again, and the refused edit lives on in
  // it.
  await fromMenu(ben, 'File', 'Save as New Project');
  await expect(p6Status(ben)).toContainText('(version 1).');

  await ann.reload();
  await openSavedBy(ann, 'ben@site.example');
  await expect(firstName(ann)).toHaveText('By Ben');
  await openSavedBy(ben, 'ann@site.example');
  await expect(firstName(ben)).toHaveText('By Ann');
  await bensBrowser.close();
});

test('the server’s printer sees a report by its token alone', async ({ server, page }) => {
  const { token } = await serverSetup(server.url, 'ann@site.example', 'Ann', password);
  const backend = serverBackend(server.url, token, null);
  await backend.saveProject('p', buildSampleProject('rc'));
  const note = { id: 'w', kind: 'text' as const, title: 'Note', w: 6, h: 1, text: 'All is well.' };
  await backend.saveDashboard({ id: 'd', name: 'Weekly', projectId: 'p', widgets: [note], updatedAt: '' });

  // The token stands after the "#", a part of the address that browsers do not send with the
  // request.
  await page.goto(`${server.url}/#report=d&token=${token}`);
  await expect(page.locator('[data-report-ready="1"]')).toContainText('DEMO-RC');
  // The address is read once without waiting, so this has to follow the check that the report is
  // ready.
  expect(page.url()).not.toContain(token);
});
