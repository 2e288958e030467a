import { afterAll, beforeAll, describe } from 'vitest';
import { describeContract } from '../src/storage/contract.fixture';
import { serverBackend } from '../src/storage/server-backend';
import type { RunningServer } from './server';
import { addAccount, type TestSite, testSite } from './server.fixture';

describe('server', () => {
  let server: RunningServer;
  let site: TestSite;
  beforeAll(async () => {
    site = await testSite();
    server = await site.start();
  }, 60000);
  afterAll(() => site.remove());
  describeContract('contract', async () => {
    await server.database.query('truncate accounts, projects, dashboards cascade');
    const [a, b] = [await addAccount(server.database, 'a', 'admin'), await addAccount(server.database, 'b', 'planner')];
    return [serverBackend(server.url, a.token, a.user), serverBackend(server.url, b.token, b.user)];
  });
});
