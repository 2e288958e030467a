/*
 * Tries the administration of users over HTTP against running servers, once for each test
 * database. Before each test the accounts are deleted and ann is added as administrator. Her
 * backend makes the changes, and sessions of other people, or further ones of her own, show by
 * listing projects whether they still let somebody in. What the API does not tell is read with SQL
 * from the first server's database. The servers serve the whole suite, so what a test leaves
 * outside the accounts, such as audit entries, stays.
 */
import { afterAll, beforeAll, beforeEach, describe, expect, it } from 'vitest';
import type { ServerUserChange } from '../../src/interchange/team/administration';
import { type ServerBackend, serverBackend } from '../../src/storage/server-backend';
import { serverLogin } from '../../src/storage/server-request';
import { testDatabases } from '../database/database.fixture';
import type { RunningServer } from '../server';
import { addAccount, password, type TestSite, testSite } from '../server.fixture';

describe.each(testDatabases)('the users of a server, with %s', (_, databaseUrl) => {
  let site: TestSite;
  let servers: RunningServer[];
  let ann: ServerBackend;

  beforeAll(async () => {
    site = await testSite(databaseUrl);
    servers = [await site.start()];
    // Two servers share a database only where it has a URL. Otherwise the second entry is the
    // first server again, so tests can use servers[1] in both cases.
    servers.push(databaseUrl ? await site.start() : servers[0]);
  }, 180_000);
  afterAll(() => site.remove());

  beforeEach(async () => {
    await sql('delete from accounts');
    ann = await join('ann', 'admin');
  });

  const sql = (statement: string, ...values: unknown[]) => servers[0].services.database.query(statement, values);
  const as = (token: string, server = servers[0]) => serverBackend(server.url, token, null);
  const join = async (name: string, role: 'admin' | 'planner', server = servers[0]) =>
    as((await addAccount(servers[0].services.database, name, role)).token, server);
  const idOf = async (name: string) => (await ann.listUsers()).find((user) => user.name === name)!.id;
  // Takes the fixture's password, so it fails for an account that has been given another one.
  const signIn = async (name: string) =>
    as((await serverLogin(servers[0].url, `${name}@site.example`, password)).token);
  // Any failure counts as signed out, as a rejected request becomes false here.
  const works = (backend: ServerBackend) =>
    backend.listProjects().then(
      () => true,
      () => false,
    );

  // The capital B matters: sign-in must accept the address in lower case, and the audit log must
  // show a change of case alone.
  const ben: ServerUserChange = { email: 'Ben@site.example', name: 'ben', role: 'planner' };

  it('adds an account that can sign in, and refuses what would make none', async () => {
    await ann.saveUser('usr-1', { ...ben, password });
    expect(await ann.listUsers()).toMatchObject([{ name: 'ann' }, { id: 'usr-1', ...ben }]);
    expect((await serverLogin(servers[1].url, 'ben@site.example', password)).user).toEqual(ben);

    // Each row is laid over ben, so it breaks one rule at a time. usr-1 exists by now and usr-2
    // does not, which is why only usr-2 can lack a password. For ANN@ the message quotes the
    // address as it is stored, ann@.
    const refused: [id: string, change: Partial<ServerUserChange>, reason: string][] = [
      ['usr-2', { password }, 'Ben@site.example has an account already.'],
      ['usr-1', { email: 'ANN@site.example' }, 'ann@site.example has an account already.'],
      ['usr-2', { email: 'cat@site.example' }, 'A new account needs a password.'],
      ['usr-1', { password: '1234567' }, '8 characters'],
      ['usr-1', { email: 'ben' }, 'The email address is invalid.'],
    ];
    for (const [id, change, reason] of refused) {
      await expect(ann.saveUser(id, { ...ben, ...change })).rejects.toThrow(reason);
    }
    expect(await ann.listUsers()).toHaveLength(2);
  });

  it('keeps one administrator, also when two remove each other at the same moment', async () => {
    const cat = await join('cat', 'admin', servers[1]);
    const [annId, catId] = [await idOf('ann'), await idOf('cat')];
    const asViewer = (name: string) => ({ email: `${name}@site.example`, name, role: 'viewer' as const });
    // Either request may get the lock on the accounts first. If ann is deleted first, making cat a
    // viewer would leave no administrator and is refused; if cat becomes a viewer first, ann has
    // to stay. One of them may therefore fail, and only the outcome is checked.
    await Promise.allSettled([ann.saveUser(catId, asViewer('cat')), cat.deleteUser(annId)]);
    expect(await sql("select 1 from accounts where role = 'admin'")).toHaveLength(1);

    await sql('delete from accounts');
    ann = await join('ann', 'admin');
    const id = await idOf('ann');
    await expect(ann.deleteUser(id)).rejects.toThrow('only administrator');
    // The new password comes with the refused role, so it must be undone as well: the sign-in
    // below still works with the old one.
    await expect(ann.saveUser(id, { ...asViewer('ann'), password: 'another password' })).rejects.toThrow('only admin');
    expect(await works(await signIn('ann'))).toBe(true);
  });

  it('signs a person out elsewhere for a new password or role, and for good when the account is deleted', async () => {
    const sessions = [await join('ben', 'planner'), await signIn('ben')];
    const id = await idOf('ben');
    // Only the name differs here, which ends no session. The new role below ends both, as neither
    // belongs to ann's request.
    await ann.saveUser(id, { ...ben, name: 'Benjamin' });
    expect(await Promise.all(sessions.map(works))).toEqual([true, true]);
    await ann.saveUser(id, { ...ben, role: 'viewer' });
    expect(await Promise.all(sessions.map(works))).toEqual([false, false]);

    const again = await signIn('ben');
    await ann.deleteUser(id);
    expect(await works(again)).toBe(false);

    const elsewhere = await signIn('ann');
    const own = { email: 'ann@site.example', name: 'ann', role: 'admin' as const };
    await ann.saveUser(await idOf('ann'), { ...own, password: 'another password' });
    // The session that sent the new password goes on, and the other one of the same account ends.
    expect([await works(ann), await works(elsewhere)]).toEqual([true, false]);
  });

  it('lets nobody in with a password that is changed while it is checked', async () => {
    await join('ben', 'planner');
    const id = await idOf('ben');
    // Not awaited yet, so that the sign-ins below overlap with the change.
    const change = ann.saveUser(id, { ...ben, password: 'another password' });
    const signIns = await Promise.allSettled(Array.from({ length: 8 }, () => signIn('ben')));
    await change;
    // A sign-in may succeed before the change is committed, but then the change ends its session.
    // Later ones are refused, so none that got a token may still work.
    const sessions = signIns.flatMap((result) => (result.status === 'fulfilled' ? result.value : []));
    expect(await Promise.all(sessions.map(works))).not.toContain(true);
  });

  it('lifts the lock on an address with a new password', async () => {
    await join('ben', 'planner');
    const id = await idOf('ben');
    // Ten failures are allowed, and the eleventh attempt finds the address locked.
    const guesses = Array.from({ length: 11 }, () => serverLogin(servers[0].url, ben.email, 'guess').catch(() => {}));
    await Promise.all(guesses);
    // Saving without a password leaves the lock in place.
    await ann.saveUser(id, { ...ben, reason: 'No new password' });
    await expect(signIn('ben')).rejects.toThrow('Too many failed sign-ins');
    await ann.saveUser(id, { ...ben, password });
    expect(await works(await signIn('ben'))).toBe(true);
  });

  it('writes into the audit log what was changed and why, but no password', async () => {
    await sql('delete from audit_entries');
    await ann.saveUser('usr-1', { ...ben, password, reason: 'New planner' });
    const change = { ...ben, email: 'ben@site.example', role: 'viewer' as const };
    await ann.saveUser('usr-1', { ...change, password: 'another password', reason: 'Left the project' });
    await ann.deleteUser('usr-1');

    const entries = await sql('select actor, action, target, detail from audit_entries order by seq');
    // The detail is compared as JSON text, so the order of its keys counts too: changed fields
    // first, then the password, then the reason.
    const entry = (action: string, target: string, detail: object) => ({
      actor: 'ann@site.example',
      action,
      target,
      detail: JSON.stringify(detail),
    });
    // An update is filed under the address from before it. The unchanged name is left out, and so
    // is a reason that was not given.
    expect(entries).toEqual([
      entry('user.create', 'Ben@site.example', { name: 'ben', role: 'planner', reason: 'New planner' }),
      entry('user.update', 'Ben@site.example', {
        email: 'Ben@site.example → ben@site.example',
        role: 'planner → viewer',
        password: 'changed',
        reason: 'Left the project',
      }),
      entry('user.delete', 'ben@site.example', { name: 'ben', role: 'viewer' }),
    ]);
  });
});
