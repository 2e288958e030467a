import { resolve } from 'node:path';
import { test as base } from '@playwright/test';
import type { RunningServer } from '../server/server';
import { testSite } from '../server/server.fixture';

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
