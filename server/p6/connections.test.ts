import type { IncomingMessage } from 'node:http';
import { Readable } from 'node:stream';
import { beforeEach, expect, it } from 'vitest';
import type { P6Connection } from '../../src/interchange/team/connections';
import { startLog } from '../audit/audit-log';
import { describeOnDatabases } from '../database/database.fixture';
import type { Route, SignedInCall } from '../http/route';
import { vaultOf } from '../secrets/vault';
import type { Services } from '../services';
import { connectionOf, p6ConnectionRoutes } from './connections';

const eppm: P6Connection = {
  id: 'web',
  name: 'Company P6',
  kind: 'eppm',
  url: 'https://p6.site.example/p6ws/restapi',
  database: 'PMDB',
  user: 'ann',
  password: 'first secret',
};
const oracle: P6Connection = {
  id: 'db',
  name: 'Old P6',
  kind: 'p6-oracle',
  host: 'db.site.example',
  user: 'reader',
  password: 'second secret',
};
const blank = { password: '', token: '' };

describeOnDatabases('the P6 connections', (database) => {
  let services: Services;
  /** What was handed over to be tried. */
  let tried: unknown[];

  beforeEach(async () => {
    const vault = vaultOf('a key of this test');
    tried = [];
    const heavyWork = async (...work: unknown[]) => void tried.push(work);
    services = { database: database(), vault, heavyWork } as unknown as Services;
    for (const table of ['settings', 'audit_entries']) await database().query(`delete from ${table}`);
    await database().transaction((sql) => startLog(sql, vault));
    await ask('PUT /settings/p6', [eppm, oracle]);
  });

  function ask(line: string, body?: unknown, role = 'admin') {
    const route = p6ConnectionRoutes.find(({ method, path }) => `${method} ${path}` === line) as Route;
    const request = Object.assign(Readable.from([Buffer.from(JSON.stringify(body ?? null))]), { headers: {} });
    const account = { id: 'a', name: '', email: 'admin@site.example', role };
    return route.answer({ ...services, account, request: request as unknown as IncomingMessage } as SignedInCall);
  }

  it('open their secrets for the server alone', async () => {
    expect(await ask('GET /settings/p6')).toEqual([
      { ...eppm, ...blank },
      { ...oracle, ...blank },
    ]);
    expect(await connectionOf(services, 'db')).toEqual(oracle);
    await expect(connectionOf(services, 'gone')).rejects.toMatchObject({ status: 404 });
    const kept = await Promise.all(['settings', 'audit_entries'].map((table) => database().query(`table ${table}`)));
    expect(JSON.stringify(kept)).toContain('Company P6');
    expect(JSON.stringify(kept)).not.toMatch(/first secret|second secret/);
  });

  it('keep no password that was written into an address', async () => {
    await ask('PUT /settings/p6', [{ ...eppm, url: 'https://ann:first%20secret@p6.site.example/p6ws/restapi' }]);
    expect(await ask('GET /settings/p6')).toEqual([{ ...eppm, ...blank }]);
  });

  it('take an address of any length without a pause', async () => {
    const from = performance.now();
    await ask('POST /p6/test', { connection: { ...eppm, url: `${' '.repeat(200_000)}x` } }, 'viewer');
    expect(performance.now() - from).toBeLessThan(1000);
  });

  it.each<[string, Partial<P6Connection>]>([
    ['name', { name: 'P6 at the office' }],
    ['database', { database: 'PMDB2', caCert: 'PEM' }],
    ['path', { url: 'https://p6.site.example/other/restapi' }],
  ])('keep a password that is not typed again with another %s', async (_, change) => {
    await ask('PUT /settings/p6', [{ ...eppm, ...blank, ...change }]);
    expect(await connectionOf(services, 'web')).toEqual({ ...eppm, ...change });
  });

  it.each<[string, Partial<P6Connection>]>([
    ['host', { url: 'https://elsewhere.example/p6ws/restapi' }],
    ['unencrypted address', { url: 'http://p6.site.example/p6ws/restapi' }],
    ['account', { user: 'ben' }],
    ['kind of sign-in', { auth: 'bearer' }],
    ['kind', { kind: 'p6-oracle' }],
  ])('send no stored password to another %s', async (_, change) => {
    const changed = { ...eppm, ...blank, ...change };
    await expect(ask('PUT /settings/p6', [changed])).rejects.toThrow(/^Type the \w+ of .*"Company P6" again\./);
    expect(await connectionOf(services, 'web')).toEqual(eppm);

    // Nor when the record was changed in the database itself.
    const [{ value }] = await database().query<{ value: object[] }>("select value from settings where name = 'p6'");
    const tampered = JSON.stringify([{ ...value[0], ...change }]);
    await database().query("update settings set value = $1 where name = 'p6'", [tampered]);
    await expect(connectionOf(services, 'web')).rejects.toThrow('"Company P6" again');

    const typed = { ...changed, password: 'third secret', token: 'third secret' };
    await ask('PUT /settings/p6', [typed]);
    expect(Object.values(await connectionOf(services, 'web'))).toContain('third secret');
  });

  it('are tried as an administrator has typed them, and by others only as they are stored', async () => {
    const typed = { ...eppm, ...blank, url: 'https://elsewhere.example/p6ws/restapi' };
    await expect(ask('POST /p6/test', { connection: typed })).rejects.toThrow('"Company P6" again');
    for (const role of ['planner', 'viewer']) await ask('POST /p6/test', { connection: typed }, role);
    await ask('POST /p6/test', { connection: { ...typed, password: 'third secret' } });
    await ask('POST /p6/test', { connection: { ...eppm, ...blank, database: 'PMDB2' } });
    expect(tried).toEqual([
      ['p6Check', eppm],
      ['p6Check', eppm],
      ['p6Check', { ...eppm, url: typed.url, password: 'third secret' }],
      ['p6Check', { ...eppm, database: 'PMDB2' }],
    ]);
  });

  it('are changed with an entry in the audit log that names them', async () => {
    const file: P6Connection = { id: 'file', name: 'Laptop', kind: 'p6-sqlite', file: 'C:\\P6.db' };
    await ask('PUT /settings/p6', [{ ...eppm, ...blank }, { ...oracle, password: 'new' }, file]);
    await ask('PUT /settings/p6', [{ ...oracle, ...blank }, file]);
    const entries = await database().query<{ detail: string }>('select detail from audit_entries order by seq');
    expect(entries.map(({ detail }) => JSON.parse(detail))).toEqual([
      { added: 'Company P6, Old P6' },
      { added: 'Laptop', changed: 'Old P6' },
      { removed: 'Company P6' },
    ]);
  });
});
