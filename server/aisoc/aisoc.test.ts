import { afterAll, beforeAll, expect, it, onTestFinished, vi } from 'vitest';
import type { AisocSettings } from '../../src/interchange/team/administration';
import { type ServerBackend, serverBackend } from '../../src/storage/server-backend';
import { record } from '../audit/audit-log';
import { testDatabaseUrl } from '../database/database.fixture';
import type { RunningServer } from '../server';
import { addAccount, type TestSite, testSite } from '../server.fixture';
import { standInForAisoc } from './aisoc.fixture';

let site: TestSite;
let server: RunningServer;
let backend: ServerBackend;
beforeAll(async () => {
  site = await testSite();
  server = await site.start();
  backend = serverBackend(server.url, (await addAccount(server.services.database, 'ann', 'admin')).token, null);
}, 180_000);
afterAll(() => site.remove());

const settings: AisocSettings = {
  enabled: true,
  consoleUrl: 'http://soc.example:3000',
  ingestUrl: '',
  token: 'push-token',
  tenantId: 'tenant',
  forward: 'security',
  connectorId: 'plans',
};
/**
 * Written as the server itself does it, inside a transaction, but without a request that would
 * cause the event.
 */
const add = (action: 'login.failed' | 'project.save', target: string) =>
  server.services.database.transaction((sql) => record(sql, server.services.vault, { actor: 'ben', action, target }));

it('sends what concerns security as it happens, again after a failure, and never the token to another address', async () => {
  const { ingestUrl, batches, answer, titles } = await standInForAisoc();
  // Recorded before forwarding is switched on, so it must not be sent later either.
  await add('login.failed', 'before');
  await backend.setAisoc({ ...settings, ingestUrl });
  await add('login.failed', 'one');
  await add('project.save', 'two');
  // Nobody asks for a sending here: the event has to go out by itself.
  await vi.waitFor(() => expect(titles()).toContain('Wrong password: one'), 20_000);
  expect(titles().join()).not.toMatch(/before|two/);
  expect(batches[0]).toMatchObject({
    headers: { authorization: 'Bearer push-token', 'x-tenant-id': 'tenant' },
    body: { connector_id: 'plans' },
  });

  // A batch of which nothing was accepted stays queued and is tried again.
  answer.body = () => ({ accepted: 0, rejected: 1 });
  await add('login.failed', 'three');
  // The sending of the event before may still be coming to its end, and then nothing else is sent.
  const rejected = { queued: 1, lastError: 'AiSOC rejected 1 of 1 event' };
  await vi.waitFor(async () => expect(await backend.flushAisoc()).toEqual(rejected), 20_000);
  answer.status = 403;
  answer.body = () => ({ error: 'push-token is of another tenant' });
  // The answer repeats the push token, which the reported error must replace with "…".
  const lastError = 'AiSOC refuses the push token or the tenant ID (403): … is of another tenant';
  expect(await backend.flushAisoc()).toEqual({ queued: 1, lastError });
  answer.status = 200;
  await add('login.failed', 'four');
  // Two events are queued now, three and four. With one accepted and one rejected, the batch
  // counts as delivered: the queue is empty and only the error remains.
  answer.body = (count) => ({ accepted: count - 1, rejected: 1 });
  expect(await backend.flushAisoc()).toEqual({ queued: 0, lastError: 'AiSOC rejected 1 of 2 events' });
  expect(titles()).toContain('Wrong password: three');
  answer.body = (count) => ({ accepted: count, rejected: 0 });
  await add('login.failed', 'five');
  // A sending without rejections also clears the last error.
  expect(await backend.flushAisoc()).toEqual({ queued: 0 });

  const stored = await backend.getAisoc();
  expect(stored).toMatchObject({ token: '', tenantId: 'tenant', status: { queued: 0 } });
  // The token comes back empty, and sending it empty means the stored one. That is accepted only
  // while address and tenant stay the same, so the two changed settings below are refused and the
  // unchanged ones pass.
  const { status: _, ...unchanged } = stored;
  const other = await standInForAisoc();
  await expect(backend.testAisoc({ ...unchanged, ingestUrl: other.ingestUrl })).rejects.toThrow('Enter the push token');
  await expect(backend.setAisoc({ ...unchanged, tenantId: 'other' })).rejects.toThrow('Enter the push token');
  expect(await backend.testAisoc(unchanged)).toEqual({ message: 'AiSOC has taken the test event.' });
  // The refusal must come before any request, as even a single one would have carried the token.
  expect(other.batches).toEqual([]);
  const kept = await server.services.database.query("select value from settings where name = 'aisoc'");
  expect(JSON.stringify(kept)).not.toContain('push-token');
});

it.runIf(testDatabaseUrl)(
  'sends each event once, also when two servers on one PostgreSQL are told to',
  async () => {
    const shared = await testSite(testDatabaseUrl);
    onTestFinished(shared.remove);
    const servers = [await shared.start(), await shared.start()];
    const { database, vault } = servers[0].services;
    const { token } = await addAccount(database, 'ann', 'admin');
    const backends = servers.map(({ url }) => serverBackend(url, token, null));
    const { ingestUrl, titles } = await standInForAisoc();
    await backends[0].setAisoc({ ...settings, ingestUrl });
    const targets = Array.from({ length: 250 }, (_, n) => `Wrong password: ${n}`);
    // One transaction makes all 250 events visible at once, so both servers find the full queue.
    await database.transaction(async (sql) => {
      for (const n of targets.keys()) {
        await record(sql, vault, { actor: 'ben', action: 'login.failed', target: `${n}` });
      }
    });
    await Promise.all(backends.map((backend) => backend.flushAisoc()));
    // A server may return from its flush while the other is still sending, so the empty queue is
    // waited for.
    await vi.waitFor(async () => expect(await backends[0].getAisoc()).toMatchObject({ status: { queued: 0 } }), 30_000);
    // Compared without sorting, so this fails for an event that is missing, sent twice or out of
    // order.
    expect(titles().filter((title) => title.startsWith('Wrong'))).toEqual(targets);
  },
  180_000,
);
