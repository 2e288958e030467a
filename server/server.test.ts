/*
 * Tests the whole server from outside, over HTTP, once for each kind of test database. One server
 * is started per database and kept; before each test the accounts and most of the data are deleted
 * and three accounts signed in, whose tokens the helpers use. Requests go through the client of
 * the application where its behaviour counts, through `send` for plain statuses and through
 * `sendRaw` for what `fetch` would not send. Now and then a test changes the tables directly, to
 * move time on or to imitate another server.
 */
import { fsyncSync } from 'node:fs';
import { mkdir, writeFile } from 'node:fs/promises';
import { request as httpRequest, type IncomingMessage, type RequestOptions } from 'node:http';
import { join } from 'node:path';
import { text } from 'node:stream/consumers';
import { afterAll, beforeAll, beforeEach, describe, expect, it, vi } from 'vitest';
import { newReportSchedule } from '../src/core/reports/report-schedule';
import type { AccountRole } from '../src/interchange/team/accounts';
import { exampleTables } from '../src/interchange/xer/example-file.fixture';
import { headerRow } from '../src/interchange/xer/tables';
import { dashboardNamed, describeContract, projectNamed } from '../src/storage/contract.fixture';
import { serverBackend } from '../src/storage/server-backend';
import { serverLogin, serverSetup, serverStatus } from '../src/storage/server-request';
import { noForwarding } from './aisoc/forwarding';
import { testDatabases } from './database/database.fixture';
import { migrate } from './database/migrations';
import { writeP6Database } from './p6/database/p6-database.fixture';
import { sha256 } from './secrets/sha256';
import type { RunningServer } from './server';
import { addAccount, password, type TestSite, testSite } from './server.fixture';

// The real `fsyncSync` still runs; the wrapper only lets a test see whether it was called.
vi.mock(import('node:fs'), async (original) => {
  const real = await original();
  return { ...real, fsyncSync: vi.fn(real.fsyncSync) };
});

// The embedded database takes seconds to make, so all these tests share one server.
describe.each(testDatabases)('a server with %s', (_, databaseUrl) => {
  let site: TestSite;
  let server: RunningServer;
  let tokens: Record<AccountRole, string>;

  beforeAll(async () => {
    site = await testSite(databaseUrl);
    // One level below the data folder, so that there is a place outside the application for a file
    // that must not be served.
    const application = join(site.settings.dataFolder, 'application');
    await mkdir(join(application, 'assets'), { recursive: true });
    // Each file contains its own name. The last one lands beside the application folder and is
    // what the tests on leaving that folder ask for.
    for (const name of ['index.html', 'sw.js', 'app.webmanifest', 'assets/ifc-1a2b.wasm', '../private.txt']) {
      await writeFile(join(application, name), name);
    }
    server = await site.start(application);
  }, 180_000);
  afterAll(() => site.remove());

  beforeEach(async () => {
    // Each of these is put after `delete from`, so the last can carry a condition. The state of
    // the audit log stays because its entries, which are not in the list, stay too.
    const kept = ['projects', 'deleted_projects', 'dashboards', "settings where name <> 'audit'"];
    for (const rows of ['accounts', 'sign_in_attempts', ...kept]) await sql(`delete from ${rows}`);
    const tokenOf = async (role: AccountRole) => (await addAccount(server.services.database, role, role)).token;
    tokens = { admin: await tokenOf('admin'), planner: await tokenOf('planner'), viewer: await tokenOf('viewer') };
  });

  const sql = (statement: string, ...values: unknown[]) => server.services.database.query(statement, values);
  const backendOf = (role: AccountRole) => serverBackend(server.url, tokens[role], null);

  /** Sends a line such as "GET /api/projects". A body that is a text goes as it is. */
  async function send(line: string, token?: string, body?: unknown) {
    const [method, path] = line.split(' ');
    const response = await fetch(server.url + path, {
      method,
      headers: token ? { Authorization: `Bearer ${token}` } : {},
      body: typeof body === 'string' ? body : JSON.stringify(body),
    });
    const answer = await response.text();
    const isJson = response.headers.get('Content-Type')?.startsWith('application/json');
    // Spreading `false` adds nothing, so an answer that is not JSON leaves the status alone. The
    // status comes last and wins over a field of the same name.
    return { ...(isJson && JSON.parse(answer)), status: response.status };
  }

  /** For what `fetch` would tidy up or refuse. Without a body it sends the head alone. */
  function sendRaw(options: RequestOptions, body?: string): Promise<IncomingMessage> {
    // Resolves with the head of the answer. The body is still to be read or destroyed by the test.
    return new Promise((answered, failed) => {
      // Without a shared agent each request has a connection of its own, so a test can break one
      // off and disturb no other.
      const request = httpRequest(server.url, { ...options, agent: false }, answered).on('error', failed);
      // The request stays open after this, so an answer shows that the server did not wait for the
      // body.
      if (body === undefined) request.flushHeaders();
      else request.end(body);
    });
  }

  // A function, as the tokens exist only once `beforeEach` has run.
  describeContract('the contract', async () => [backendOf('admin'), backendOf('planner')]);

  describe('who may call what', () => {
    const login = { email: 'viewer@site.example', password };
    const aisoc = { ...noForwarding, token: '' };
    const mailAccount = { host: '127.0.0.1', port: 1, secure: false, user: '', password: '', from: 'a@site.example' };
    // The statuses for nobody, an ended token, a viewer, a planner and an administrator.
    const table: [route: string, statuses: number[], body?: object][] = [
      ['GET /status', [200, 200, 200, 200, 200]],
      ['POST /setup', [403, 403, 403, 403, 403], { ...login, email: 'new@site.example' }],
      ['POST /login', [200, 200, 200, 200, 200], login],
      ['POST /logout', [401, 401, 204, 204, 204]],
      ['GET /users', [401, 401, 403, 403, 200]],
      ['PUT /users/:id', [401, 401, 403, 403, 204], { ...login, email: 'new@site.example', role: 'admin' }],
      ['DELETE /users/:id', [401, 401, 403, 403, 204]],
      ['GET /projects', [401, 401, 200, 200, 200]],
      ['GET /projects/:id', [401, 401, 200, 200, 200]],
      ['PUT /projects/:id', [401, 401, 403, 200, 200], { project: projectNamed('P') }],
      ['DELETE /projects/:id', [401, 401, 403, 204, 204]],
      ['GET /dashboards', [401, 401, 200, 200, 200]],
      ['GET /dashboards/:id', [401, 401, 200, 200, 200]],
      ['PUT /dashboards/:id', [401, 401, 403, 204, 204], dashboardNamed('x')],
      ['DELETE /dashboards/:id', [401, 401, 403, 204, 204]],
      ['GET /schedules', [401, 401, 200, 200, 200]],
      ['PUT /schedules/:id', [401, 401, 403, 200, 200], newReportSchedule('x')],
      ['DELETE /schedules/:id', [401, 401, 403, 204, 204]],
      ['POST /schedules/:id/run', [401, 401, 403, 404, 404]],
      ['GET /schedules/:id/runs', [401, 401, 200, 200, 200]],
      ['GET /runs', [401, 401, 200, 200, 200]],
      ['GET /settings/p6', [401, 401, 200, 200, 200]],
      ['PUT /settings/p6', [401, 401, 403, 403, 204], []],
      // Others than an administrator can only name a stored connection, and there is none.
      ['POST /p6/test', [401, 401, 404, 404, 200], { connection: { id: 'x', name: 'P6', kind: 'p6-sqlite' } }],
      // There is no such connection.
      ['GET /p6/:id/projects', [401, 401, 403, 404, 404]],
      ['POST /p6/:id/import', [401, 401, 403, 404, 404], { objectId: 1 }],
      ['POST /p6/:id/push', [401, 401, 403, 404, 404], {}],
      ['GET /approvals', [401, 401, 403, 403, 200]],
      ['GET /approvals/:id', [401, 401, 403, 403, 404]],
      ['POST /approvals/:id/approve', [401, 401, 403, 403, 404], {}],
      ['POST /approvals/:id/reject', [401, 401, 403, 403, 404], {}],
      ['GET /aisoc', [401, 401, 403, 403, 200]],
      ['PUT /aisoc', [401, 401, 403, 403, 204], aisoc],
      ['POST /aisoc/test', [401, 401, 403, 403, 400], aisoc],
      ['POST /aisoc/flush', [401, 401, 403, 403, 200]],
      ['GET /settings/smtp', [401, 401, 200, 200, 200]],
      ['PUT /settings/smtp', [401, 401, 403, 403, 204], mailAccount],
      // Nobody but an administrator can try what is not stored.
      ['POST /settings/smtp/test', [401, 401, 404, 404, 424], { smtp: mailAccount }],
      ['GET /security', [401, 401, 403, 403, 200]],
      ['PUT /security', [401, 401, 403, 403, 200], { auditDays: 365 }],
      ['GET /audit', [401, 401, 403, 403, 200]],
      ['GET /audit/verify', [401, 401, 403, 403, 200]],
      ['GET /audit/export.csv', [401, 401, 403, 403, 200]],
    ];

    // A route added to the server without a line in the table fails here, so its access has to be
    // decided on and written down.
    it('is told here for every route', () => {
      expect(table.map(([route]) => route).sort()).toEqual(server.routes.map((r) => `${r.method} ${r.path}`).sort());
    });

    // The five callers take their turn on the same data, those with the fewest rights first. So
    // where the planner has deleted something, the administrator's 204 also shows that deleting
    // what is gone is no error.
    it.each(table)('%s answers %j', async (route, statuses, body) => {
      // All the ids in the table become `x`, so the project and the dashboard of that id must be
      // there before the calls.
      await backendOf('admin').saveProject('x', projectNamed('P'));
      await backendOf('admin').saveDashboard(dashboardNamed('x'));
      const ended = (await addAccount(server.services.database, 'away', 'admin')).token;
      // One day past the 30 that a session lasts unused. The table holds the digest of a token,
      // not the token, and is searched by that.
      await sql("update sessions set used_at = now() - interval '31 days' where token_hash = $1", sha256(ended));

      const answers = [];
      for (const token of [undefined, ended, tokens.viewer, tokens.planner, tokens.admin]) {
        // "GET /projects/:id" becomes "GET /api/projects/x".
        answers.push(await send(route.replace(' ', ' /api').replace(':id', 'x'), token, body));
      }
      expect(answers.map(({ status }) => status)).toEqual(statuses);
      // Each refusal has to be a sentence for people: a capital letter first and a full stop at
      // the end.
      for (const { status, error } of answers) if (status >= 400) expect(error).toMatch(/^[A-Z].+\.$/);
    });

    // The token stays the same throughout. A changed role counts from the next request on, and a
    // deleted account takes its sessions with it.
    it('follows the account as it is now', async () => {
      await sql("update accounts set role = 'viewer' where name = 'planner'");
      expect(await send('DELETE /api/projects/x', tokens.planner)).toMatchObject({ status: 403 });
      await sql("delete from accounts where name = 'planner'");
      expect(await send('GET /api/projects', tokens.planner)).toMatchObject({ status: 401 });
    });

    // The viewer's 1000 bytes would be few enough, so it is the role that refuses them. The
    // planner may save, but not a gigabyte.
    it.each([
      ['viewer', 1000, 403],
      ['planner', 2 ** 30, 413],
    ] as const)("refuses a %s's %i bytes before any has come", async (role, length, status) => {
      // The length is announced, but no byte of the body follows.
      const headers = { Authorization: `Bearer ${tokens[role]}`, 'Content-Length': length };
      const response = await sendRaw({ method: 'PUT', path: '/api/projects/x', headers });
      // The promised body will not come, so the connection is broken off.
      response.destroy();
      expect(response.statusCode).toBe(status);
    });
  });

  describe('signing in', () => {
    const tryLogin = (email: string, typed: string) => send('POST /api/login', undefined, { email, password: typed });

    it('makes one administrator, however many try at once', async () => {
      // Without accounts the server is back in the state before its setup.
      await sql('delete from accounts');
      expect(await serverStatus(server.url)).toMatchObject({ needsSetup: true });
      // Seven characters are one too few. The eight used further down are just enough.
      await expect(serverSetup(server.url, 'a@site.example', '', '1234567')).rejects.toThrow('8 characters');
      await expect(serverSetup(server.url, 'nobody', '', password)).rejects.toThrow('invalid');

      const tries = [...'abcd'].map((name) => serverSetup(server.url, `${name}@site.example`, '', '12345678'));
      // Waits for the losers as well, so that none of them can still add an account after the
      // table has been read. `Promise.any` then picks the one that succeeded.
      await Promise.allSettled(tries);
      const { user, token } = await Promise.any(tries);
      // Exactly one row, and it belongs to the one who got the answer.
      expect(await sql('select email, name, role from accounts')).toEqual([{ ...user, role: 'admin' }]);
      expect(await send('GET /api/projects', token)).toMatchObject({ status: 200 });
      expect(await serverStatus(server.url)).toMatchObject({ needsSetup: false });
    });

    it('takes an address in any case, and keeps neither password nor token', async () => {
      const { user, token } = await serverLogin(server.url, ' Planner@Site.example ', password);
      expect(user).toEqual({ email: 'planner@site.example', name: 'planner', role: 'planner' });
      // A password typed as the address is a failed attempt like any other, and what is stored
      // about it must not contain that text.
      await tryLogin(password, 'typed into the wrong field');
      // `table x` is short for `select * from x`, so whole rows are searched, whatever their
      // columns are.
      const stored = await Promise.all(['accounts', 'sessions', 'sign_in_attempts'].map((t) => sql(`table ${t}`)));
      for (const secret of [password, token]) expect(JSON.stringify(stored)).not.toContain(secret);
    });

    it('locks an address for a while after ten failures, and answers alike whether it has an account', async () => {
      const guess = async (email: string) => {
        // Small and capital letters alternate, and all at once: the thirteen must count as guesses
        // at one address, with none slipping past the limit.
        const guesses = Array.from({ length: 13 }, (_, n) =>
          tryLogin(n % 2 ? email.toUpperCase() : email, `guess ${n}`),
        );
        return (await Promise.all(guesses)).sort((a, b) => a.status - b.status);
      };
      const answers = await guess('planner@site.example');
      // Sorted by status, since the order in which they are answered is open: ten wrong passwords,
      // then three refusals.
      expect(answers.map(({ status }) => status)).toEqual([...Array(10).fill(401), 429, 429, 429]);
      // Compares the texts too, so that neither wording nor count tells a stranger's address from
      // a real one.
      expect(await guess('stranger@site.example')).toEqual(answers);

      // While the address is locked even the right password does not help. Other addresses are not
      // affected.
      expect(await tryLogin('planner@site.example', password)).toMatchObject({ status: 429 });
      expect(await tryLogin('admin@site.example', password)).toMatchObject({ status: 200 });
      // Moves the last failure back instead of waiting.
      await sql("update sign_in_attempts set last_at = last_at - interval '16 minutes'");
      expect(await tryLogin('planner@site.example', password)).toMatchObject({ status: 200 });
      // Signing in has cleared the failures of both spellings. Those of the stranger must be gone
      // as well, since the table is empty.
      expect(await sql('table sign_in_attempts')).toEqual([]);
    });

    it('ends the session that signs out, and no other of the account', async () => {
      // A second session for the planner, beside the one that `beforeEach` began.
      const here = await serverLogin(server.url, 'planner@site.example', password);
      await serverBackend(server.url, here.token, here.user).signOut();
      expect(await send('GET /api/projects', here.token)).toMatchObject({ status: 401 });
      expect(await send('GET /api/projects', tokens.planner)).toMatchObject({ status: 200 });
    });

    it('refuses at once when too many want to, and writes nothing about it', async () => {
      const counted = async (table: string) => (await sql(`table ${table}`)).length;
      const entriesBefore = await counted('audit_entries');
      // Each address is tried once, so the lock after ten failures cannot be what refuses them.
      const strangers = Array.from({ length: 80 }, (_, n) => tryLogin(`${n}@elsewhere.example`, 'guess'));
      const refused = (await Promise.all(strangers)).filter(({ status }) => status !== 401);
      // How many are refused depends on timing, so there is only a lower bound here, and the
      // counts below are worked out from the actual number.
      expect(refused.length).toBeGreaterThan(20);
      for (const answer of refused) {
        expect(answer).toEqual({ status: 503, error: expect.stringContaining('Try again in a minute.') });
      }
      // If 50 of the 80 are refused, 30 entries and 30 attempts are added. A flood of requests can
      // so not fill the tables at the same rate.
      expect(await counted('audit_entries')).toBe(entriesBefore + 80 - refused.length);
      expect(await counted('sign_in_attempts')).toBe(80 - refused.length);
      expect(await tryLogin('planner@site.example', password)).toMatchObject({ status: 200 });
    });

    it('ends a session 30 days after its last use', async () => {
      // Moves the last use back from where it is now, then makes a request and returns its status.
      const idle = async (time: string) => {
        await sql('update sessions set used_at = used_at - $1::interval', time);
        return (await send('GET /api/projects', tokens.viewer)).status;
      };
      // The second 29 days pass only because the first request has renewed the session; otherwise
      // they would add up to 58. The calls run one after the other, as each is awaited before the
      // next.
      expect([await idle('29 days'), await idle('29 days'), await idle('30 days 1 minute')]).toEqual([200, 200, 401]);
    });
  });

  describe('what is sent', () => {
    const project = projectNamed('P');
    // In UTF-8 an "ü" takes two bytes, so this name alone is about 4 MB and cuts between bytes of
    // a letter become likely.
    const large = { ...project, modelFileName: 'ü'.repeat(2_000_000) };
    // Properly closed and so valid JSON, but nested 100,000 deep, where code that calls itself for
    // each level would run out of stack.
    const deep = `${'['.repeat(100_000)}${']'.repeat(100_000)}`;
    // Belongs to the dashboard `d`, which does not exist unless a test saves it.
    const schedule = newReportSchedule('d');

    // Each row has a name, the request, its body and the status. Bodies given as a text are sent
    // unchanged, which allows for broken JSON.
    it.each<[string, string, unknown, number]>([
      ['nothing', 'PUT /api/projects/p', '', 400],
      ['half a project', 'PUT /api/projects/p', JSON.stringify({ project }).slice(0, 5000), 400],
      ['half a large project', 'PUT /api/projects/p', JSON.stringify({ project: large }).slice(0, -9), 400],
      ['no project', 'PUT /api/projects/p', { project: [] }, 400],
      ['a project of a later release', 'PUT /api/projects/p', { project: { ...large, version: 99 } }, 400],
      [
        'a project that nobody could open',
        'PUT /api/projects/p',
        { project: { ...project, schedule: { ...project.schedule, activities: [{ id: 'A' }] } } },
        400,
      ],
      ['endless brackets', 'PUT /api/projects/p', `{"project":{"format":"vantrel-project","x":${deep}}}`, 400],
      ['a version beyond counting', 'PUT /api/projects/p', { project, expectedVersion: 2 ** 40 }, 400],
      ['NUL in its id', 'PUT /api/projects/p%00', { project }, 400],
      ['an endless id', `PUT /api/projects/${'p'.repeat(4000)}`, { project }, 400],
      ['a broken id', 'GET /api/projects/%E0%A4%A', undefined, 404],
      ['a line break in its id', 'GET /api/projects/a%0Ab', undefined, 400],
      ['null', 'PUT /api/dashboards/d', 'null', 400],
      ['endless brackets', 'PUT /api/dashboards/d', `{"name":"","widgets":[],"x":${deep}}`, 400],
      ['nothing but brackets', 'PUT /api/dashboards/d', '['.repeat(20_000_000), 400],
      ['endless widgets', 'PUT /api/dashboards/d', { name: '', widgets: Array(300_000).fill(0) }, 413],
      ['no time of day', 'PUT /api/schedules/s', { ...schedule, time: '1e99:00' }, 400],
      ['an endless mail', 'PUT /api/schedules/s', { ...schedule, body: 'x'.repeat(100_000) }, 413],
      ['NUL in an id', 'PUT /api/schedules/s', { ...schedule, dashboardId: '\0' }, 400],
      ['a dashboard that is not there', 'PUT /api/schedules/s', schedule, 404],
      ['NUL in a question', 'GET /api/approvals?status=%00', undefined, 400],
      ['NUL in the address', 'POST /api/login', { email: '\0', password }, 400],
      ['megabytes', 'POST /api/login', large, 413],
      ['no such route', 'GET /api/nothing', undefined, 404],
    ])('refuses %s with a sentence', async (_, line, body, status) => {
      // A good project is there first, so that the last check can tell whether a refused request
      // has changed or added anything.
      await backendOf('admin').saveProject('p', project);
      // `toEqual` allows no further fields, so no details of an error leak out beside the
      // sentence.
      expect(await send(line, tokens.admin, body)).toEqual({ status, error: expect.stringMatching(/^[A-Z].+\.$/) });
      expect(await backendOf('admin').listProjects()).toMatchObject([{ id: 'p', version: 1 }]);
    });

    it('refuses too much also when its length was not told', async () => {
      // In chunks there is no length in the head to refuse, so the server has to count the bytes
      // as they come.
      const headers = { 'Transfer-Encoding': 'chunked', Connection: 'keep-alive' };
      const response = await sendRaw({ method: 'POST', path: '/api/login', headers }, JSON.stringify(large));
      expect([response.statusCode, await text(response)]).toEqual([413, expect.stringContaining('16 kB')]);
    });

    it('keeps a large project, hands it out compressed or not, and says who was first', async () => {
      await backendOf('planner').saveProject('p', large);
      // The stored version is 1, so expecting 7 is a conflict. The message names the one who saved
      // last, or says "You" if that is who asks.
      await expect(backendOf('admin').saveProject('p', large, 7)).rejects.toThrow('planner@site.example saved P');
      await expect(backendOf('planner').saveProject('p', project, 7)).rejects.toThrow('You saved P (version 1)');
      expect(await backendOf('viewer').getProject('p')).toEqual({ project: large, version: 1 });
      // `fetch` asks for a compressed answer by itself, whereas a bare request of `node:http` does
      // not. Both must give the same project.
      const plain = await sendRaw({ path: '/api/projects/p', headers: { Authorization: `Bearer ${tokens.viewer}` } });
      expect(JSON.parse(await text(plain))).toEqual({ project: large, version: 1 });
      expect(await backendOf('viewer').listProjects()).toMatchObject([{ updatedBy: 'planner@site.example' }]);
    });

    it('refuses a save from before a backup was put back, though the version has the same number again', async () => {
      const [mine, theirs] = [backendOf('planner'), backendOf('admin')];
      // Minute 3 gives 08:03, which serves below as the time of a save that the stored data knows
      // nothing of.
      const savedAt = (minute: number) => ({ ...project, savedAt: `2026-03-02T08:0${minute}:00.000Z` });
      // Always expects version 2; only the time of the version it claims to start from varies.
      const save = async (from: string | undefined) => mine.saveProject('p', savedAt(4), 2, undefined, from);
      // Leaves version 2, saved at 08:02.
      for (const minute of [1, 2]) await theirs.saveProject('p', savedAt(minute));
      // The number 2 fits, but the time 08:03 does not: this page has seen another version 2 than
      // the one now stored.
      await expect(save(savedAt(3).savedAt)).rejects.toThrow('the server was set back to a backup.');
      expect((await mine.getProject('p'))?.project.savedAt).toBe(savedAt(2).savedAt);
      // With number and time both right the save goes through and makes version 3.
      expect(await save(savedAt(2).savedAt)).toBe(3);
      // Pages of earlier builds send no time.
      await expect(save(undefined)).rejects.toThrow('saved P');
      // Without a time the number alone decides, and 3 is the current one.
      expect(await mine.saveProject('p', savedAt(5), 3)).toBe(4);
    });

    it("keeps any text in a schedule and its dashboard, but the times of the runs are the server's", async () => {
      // PostgreSQL takes no NUL in a text, and half a surrogate pair has no valid UTF-8, so both
      // must be stored in some other form and come back unchanged.
      const name = 'NUL \0 and half a character \ud83d';
      const backend = backendOf('planner');
      await backend.saveDashboard(dashboardNamed('d', name));
      // The time of the last run sent here is made up, and the answer must not take it over.
      const first = await backend.saveSchedule({ ...schedule, name, lastRunAt: '2001-01-01T00:00:00.000Z' });
      expect([first, await backend.getDashboard('d')]).toMatchObject([{ name, lastRunAt: null }, { name }]);

      const lastRunAt = '2020-02-02T08:00:00.000Z';
      // Stands for a run by the server itself.
      await sql('update schedules set last_run_at = $1', lastRunAt);
      // Sends a next run in the past. The server has to keep its own last run and work out a next
      // one that is still to come.
      const second = await backend.saveSchedule({ ...first, nextRunAt: lastRunAt });
      expect(second.lastRunAt).toBe(lastRunAt);
      expect(Date.parse(second.nextRunAt!)).toBeGreaterThan(Date.now());
    });

    it('lists dashboards with their pictures one after the other, as fast as they are read', async () => {
      // Twenty dashboards, d10 to d29, each with a logo of 2 MB. The 40 MB in all are more than
      // the buffers between server and client take in, so the answer cannot be sent off in one go.
      await sql(`insert into dashboards
        select 'd' || n, json_build_object('id', 'd' || n, 'name', 30 - n, 'widgets', '[]'::json, 'logo', repeat('x', 2000000))
        from generate_series(10, 29) as n`);
      const headers = { Authorization: `Bearer ${tokens.viewer}` };
      // Only the head has been read at this point. As long as nobody reads the body, the server is
      // held up in sending it.
      const begun = await sendRaw({ path: '/api/dashboards', headers });
      // The server has not come so far yet, as nobody takes what it sends.
      await sql("delete from dashboards where id = 'd29'");
      // The row deleted in the meantime is missing from the answer, so it had not been read in
      // advance. That the text parses shows that the list is still well formed.
      expect(JSON.parse(await text(begun))).toHaveLength(19);
      // Swaps the large rows for small ones with a text as their name before the client of the
      // application reads them.
      await sql("update dashboards set dashboard = json_build_object('id', id, 'name', id, 'widgets', '[]'::json)");
      expect(await backendOf('viewer').listDashboards()).toHaveLength(19);
    });

    it('deletes the schedules of a dashboard with it, and records each', async () => {
      const backend = backendOf('planner');
      await backend.saveDashboard(dashboardNamed('d', 'Weekly'));
      await backend.saveSchedule({ ...schedule, name: 'To the client' });
      await backend.deleteDashboard('d');
      expect(await backend.listSchedules()).toEqual([]);
      // Two entries are enough to show both deletions, that of the dashboard and that of its
      // schedule, each under its own name.
      const entries = await backendOf('admin').listAudit({ limit: 2 });
      expect(entries.map(({ action, target }) => `${action} ${target}`)).toEqual([
        'dashboard.delete Weekly',
        'report.delete To the client',
      ]);
    });
  });

  it('imports a project from a P6 database, and records who did', async () => {
    // The database file lies in the data folder of the site and goes away with it.
    const file = join(site.settings.dataFolder, 'PPMDBSQLite.db');
    await writeP6Database(file, exampleTables);
    // Setting up connections is for administrators; importing through one is open to a planner.
    await backendOf('admin').setP6([{ id: 'p6-1', name: 'Laptop', kind: 'p6-sqlite', file }]);

    const [bridge] = await backendOf('planner').p6Projects('p6-1');
    const schedule = await backendOf('planner').p6Import('p6-1', bridge.objectId);
    // The schedule has to remember the connection it came through.
    expect(schedule).toMatchObject({
      projectCode: 'BRIDGE',
      sourceFormat: 'p6-db',
      p6Source: { connectionId: 'p6-1' },
    });
    // The highest `seq` belongs to the latest entry.
    const [entry] = await sql('select * from audit_entries order by seq desc limit 1');
    expect(entry).toMatchObject({ actor: 'planner@site.example', action: 'p6.import', target: 'BRIDGE' });
    // The example has no project with this number, which is also what a project deleted in P6
    // since looks like.
    await expect(backendOf('planner').p6Import('p6-1', 3)).rejects.toThrow('no longer in P6');
  });

  describe("the application's files", () => {
    // A file in `assets` with a digest in its name may be kept for good, since changed content
    // gets another name. The others have fixed names and must be asked for again. A missing asset
    // has to be a 404 and not the page, and must not be kept either.
    it.each([
      ['/', 200, 'text/html', 'no-cache'],
      ['/sw.js', 200, 'text/javascript', 'no-cache'],
      ['/app.webmanifest', 200, 'application/manifest+json', 'no-cache'],
      ['/assets/ifc-1a2b.wasm', 200, 'application/wasm', 'immutable'],
      ['/assets/gone.js', 404, 'text/plain', 'no-cache'],
    ])('answers %s with %i, %s, %s', async (path, status, type, caching) => {
      const response = await fetch(server.url + path);
      expect(response.status).toBe(status);
      expect(response.headers.get('Content-Type')).toContain(type);
      expect(response.headers.get('Cache-Control')).toContain(caching);
      // Under a foreign page, a click that seems to be meant for that would be one in here.
      expect(response.headers.get('Content-Security-Policy')).toBe("frame-ancestors 'self'");
    });

    // The same step upwards in several spellings: %2e is a dot, %2f a slash, %5c a backslash, and
    // %25 a percent sign, so %252e becomes a dot only when decoded twice.
    it.each(['/../', '/%2e%2e/', '/..%2f', '/assets/..%5c..%5c', '/%252e%252e/', '/%00/../../'])(
      'lets nobody out of their folder by %s',
      async (way) => {
        // `fetch` would resolve the dots before sending, and the server would not get to see them.
        const response = await sendRaw({ path: `${way}private.txt` });
        response.destroy();
        // It does not matter whether the path is refused as malformed or merely not found, as long
        // as the file is not served.
        expect(response.statusCode).toBeOneOf([400, 404]);
      },
    );
  });

  // Only the embedded database writes its files from this process. A PostgreSQL does so in its
  // own, where the wrapped function sees nothing.
  it.skipIf(databaseUrl)('has a change flushed to the disk before it answers', async () => {
    // Forgets the calls of earlier tests, so that the one found below belongs to this save.
    vi.mocked(fsyncSync).mockClear();
    await backendOf('planner').saveProject('p', projectNamed('P'));
    expect(fsyncSync).toHaveBeenCalled();
  });

  it('gives the schedule of a project that a server of the last release has saved since', async () => {
    const project = projectNamed('P');
    // These tables are in the first save only. Should they turn up in the answer, it was made from
    // something kept since then.
    const sourceXer = { ERMHDR: [headerRow()], TASK: exampleTables.TASK };
    const backend = backendOf('planner');
    await backend.saveProject('p', { ...project, schedule: { ...project.schedule!, sourceXer } });
    await backend.saveProject('theirs', project);
    // Imitates the save of the older server: the packed project and the two version numbers
    // change, and all other columns stay as the first save left them.
    await sql(
      `update projects set version = 2, names_version = 2, packed = theirs.packed from projects theirs
       where projects.id = 'p' and theirs.id = 'theirs'`,
    );
    // Must be the schedule of the project copied in, without the source tables.
    expect(await backend.getSchedule!('p')).toEqual(project.schedule);
  });

  it('leaves a database alone that a newer server has changed', async () => {
    // A number beyond the migrations known here. Nothing takes the row away again, and
    // `beforeEach` does not either, so this test has to stay the last one on the shared server.
    await sql('insert into vantrel_migrations values (9999)');
    await expect(migrate(server.services.database)).rejects.toThrow('newer Vantrel Server');
  });
});
