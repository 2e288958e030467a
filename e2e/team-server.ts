import { resolve } from 'node:path';
import { type Browser, test as base, expect, type Page } from '@playwright/test';
import type { RunningServer } from '../server/server';
import { addAccount, password, testSite } from '../server/server.fixture';
import { exampleProject } from '../src/core/schedule/example-project.fixture';
import { makeProjectFile, type ProjectFile } from '../src/interchange/project-file';
import { buildSampleProject } from '../src/interchange/samples/registry';
import type { AccountRole } from '../src/interchange/team/accounts';
import type { StorageBackend } from '../src/storage/backend';
import { serverBackend } from '../src/storage/server-backend';
import { activityRow, fromMenu } from './p6-screen';
import { row } from './screen';

/** Tests in which the built application is served by a Vantrel Server with data of its own. */
export const test = base.extend<{ server: RunningServer }>({
  server: [
    // biome-ignore lint/correctness/noEmptyPattern: the test runner reads from this pattern which fixtures are needed
    async ({}, use) => {
      const site = await testSite();
      await use(await site.start(resolve('dist')));
      await site.remove();
    },
    { timeout: 180_000 },
  ],
});

/** The server as a colleague in the office reaches it. */
export async function officeOf({ url, services }: RunningServer): Promise<StorageBackend> {
  const { token } = await addAccount(services.database, 'office', 'planner');
  return serverBackend(url, token, null);
}

/** A small project, BRIDGE, in which there is something to dig. */
export function bridge(): ProjectFile {
  const schedule = exampleProject({ A: { name: 'Dig' } }, [], { projectCode: 'BRIDGE' });
  return makeProjectFile({ ...buildSampleProject('rc'), links: [], schedule });
}

/** Opens it from the list of stored projects. */
export async function openBridge(page: Page): Promise<void> {
  await fromMenu(page, 'File', /^Open…/);
  await row(page, 'BRIDGE').dblclick();
  await expect(activityRow(page, 'Dig')).toBeVisible();
}

/** Somebody of the team in a browser of their own, who works in the P6 layout. */
export async function signedIn(
  browser: Browser,
  { url, services }: RunningServer,
  name: string,
  role: AccountRole = 'planner',
): Promise<Page> {
  const { token, user } = await addAccount(services.database, name, role);
  const context = await browser.newContext({ storageState: { cookies: [], origins: [] } });
  const config = { configured: true, mode: 'p6', storage: 'server', serverUrl: url, token, user };
  await context.addInitScript((text) => {
    localStorage['vantrel.config.v1'] = text;
  }, JSON.stringify(config));
  const page = await context.newPage();
  await page.goto(url);
  return page;
}

/** Goes through the setup wizard of a new browser, up to what the check of the address that it proposes says. */
export async function askForServer(page: Page, address: string): Promise<void> {
  await page.goto(address);
  await page.getByRole('dialog').getByText('P6 style').click();
  await page.getByRole('button', { name: 'Next' }).click();
  await page.getByText('Vantrel Server (shared)').click();
  await page.getByRole('button', { name: 'Check', exact: true }).click();
}

export async function signIn(page: Page, email: string, button = 'Sign in'): Promise<void> {
  await page.getByLabel('Email').fill(email);
  await page.getByLabel('Password').fill(password);
  await page.getByRole('button', { name: button, exact: true }).click();
}
