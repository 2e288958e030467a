/*
 * Proves how a server finds, makes, checks and replaces its key, against real files and each of
 * the test databases. Each call of `open` stands for one start of a server on the same data, so a
 * test changes the key file or the tables between two calls and looks at what the next start makes
 * of it. The tables and the key folder are cleared before each test, which makes its first `open`
 * the first start of new data.
 */
import { mkdtemp, readFile, rm, stat, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, beforeEach, describe, expect, it } from 'vitest';
import { createAccount } from '../accounts/accounts';
import { record, type StoredEntry } from '../audit/audit-log';
import { verifyLog } from '../audit/verify';
import { describeOnDatabases } from '../database/database.fixture';
import { migrate } from '../database/migrations';
import { settingsOf } from '../settings';
import { openVault } from './key';
import type { Vault } from './vault';

describeOnDatabases('the key of a server', (database) => {
  let folder: string;
  let keyFile: string;
  // What a test passes comes last and so wins over the key file named here.
  const open = (environment = {}) => openVault(settingsOf({ VANTREL_KEY_FILE: keyFile, ...environment }), database());

  beforeAll(async () => {
    folder = await mkdtemp(join(tmpdir(), 'vantrel-test-'));
  });
  afterAll(() => rm(folder, { recursive: true }));
  beforeEach(async () => {
    // The folder `made` does not exist at first, so the start has to make it along with the file.
    keyFile = join(folder, 'made', 'key');
    await rm(join(folder, 'made'), { recursive: true, force: true });
    for (const table of ['settings', 'audit_entries', 'accounts']) await database().query(`delete from ${table}`);
  });

  it('is made once for servers that start together, and can move into the environment', async () => {
    // They race twice: for the name of the key file, where the losers read the winner's key, and
    // for the row with the mark, where the losers compare theirs with it.
    const vaults = await Promise.all([open(), open(), open()]);
    const sealed = vaults[0].seal('secret', 'host');
    expect(vaults.map((vault) => vault.open(sealed, 'host'))).toEqual(['secret', 'secret', 'secret']);
    // The mask picks the rights of the group and of others: 0o600 & 0o077 is 0, whereas 0o644
    // would leave 0o044.
    if (process.platform !== 'win32') expect((await stat(keyFile)).mode & 0o077).toBe(0);

    const key = await readFile(keyFile, 'utf8');
    await writeFile(keyFile, `${key}\n`);
    expect((await open()).open(sealed, 'host')).toBe('secret');
    // A folder cannot be read as a key file, so this passes only if the key in the environment
    // keeps the file from being read.
    expect((await open({ VANTREL_KEY: key, VANTREL_KEY_FILE: folder })).open(sealed, 'host')).toBe('secret');
  });

  it('must be a real one', async () => {
    await open();
    await writeFile(keyFile, '');
    await expect(open()).rejects.toThrow('less than 32 characters');
  });

  it('is replaced only when that is asked for, and the audit log tells of it', async () => {
    const sealed = (await open()).seal('secret', 'host');
    await rm(keyFile);
    // Without a file this start makes a new key, and the mark signed with that differs from the
    // stored one.
    await expect(open()).rejects.toThrow('is not the one that this data was first used with');
    // The refused start has left its new key in the file, and this one takes it up.
    const vault = await open({ VANTREL_REPLACE_KEY: 'yes' });
    expect(vault.open(sealed, 'host')).toBeNull();
    // The one entry is that of the replacement itself, as nothing was recorded before it.
    expect(await verifyLog(database(), await open())).toMatchObject({ ok: true, checked: 1 });
    expect(await database().query('select action from audit_entries')).toEqual([{ action: 'audit.broken' }]);
  });

  it('cannot be forgotten by the data to have the audit log begin anew unseen', async () => {
    const vault = await open();
    await database().transaction((sql) => record(sql, vault, { actor: 'ann', action: 'login.ok' }));
    // With no mark and no accounts the data looks new to `openVault`, yet the entry from before is
    // still in the log.
    await database().query('delete from settings');
    expect(await verifyLog(database(), await open())).toMatchObject({ ok: false });
    await database().transaction((sql) => record(sql, vault, { actor: 'ann', action: 'login.ok' }));
    expect(await verifyLog(database(), vault)).toMatchObject({ ok: false });
  });

  describe('when a server with accounts has lost its mark', () => {
    let vault: Vault;
    beforeEach(async () => {
      // Opened before there is an account, so that the log begins as that of new data. Each test
      // below then starts with one account and one entry.
      vault = await open();
      await createAccount(database(), { email: 'ann@site.example', name: 'Ann', role: 'admin' }, 'hash');
      await database().transaction((sql) => record(sql, vault, { actor: 'ann', action: 'login.ok' }));
    });

    it('still proves the log', async () => {
      // The account rules out new data, so the start looks for the ends of the log, finds them and
      // leaves the log as it is.
      await database().query("delete from settings where name = 'key'");
      await open();
      expect(await verifyLog(database(), vault)).toMatchObject({ ok: true, checked: 1 });
    });

    it('does not let an emptied log pass for a new one', async () => {
      await database().query('delete from audit_entries');
      await database().query("delete from settings where name in ('audit', 'key')");
      // Two starts at once must still leave one entry: only the one that inserts the mark restarts
      // the log, and the other finds the mark there.
      await Promise.all([open(), open()]);
      const reason = expect.stringContaining('was missing');
      expect(await verifyLog(database(), vault)).toMatchObject({ ok: false, checked: 1, reason });
      const [entry, ...others] = await database().query<StoredEntry>('select * from audit_entries');
      expect([entry.action, JSON.parse(entry.detail), others]).toEqual(['audit.broken', { reason }, []]);

      // Only an administrator of the server itself can put an end to that.
      await rm(keyFile);
      const next = await open({ VANTREL_REPLACE_KEY: 'yes' });
      expect(await verifyLog(database(), next)).toMatchObject({ ok: true, checked: 1 });
    });

    it('is suspected when the tables of the log are missing, unless it comes from a release without a log', async () => {
      const openAnew = (hasNewLog: boolean) =>
        openVault(settingsOf({ VANTREL_KEY_FILE: keyFile }), database(), hasNewLog);
      // With its row gone as well, the migration runs again and the tables are back, but empty.
      // What `migrate` returns decides whether `openVault` may take that for a new log.
      await database().query('drop table settings, audit_entries');
      await database().query('delete from vantrel_migrations where number = 2');
      vault = await openAnew(await migrate(database()));
      expect(await verifyLog(database(), vault)).toMatchObject({ ok: false });

      // The account is still there, so it is `hasNewLog` alone that lets the log begin anew here.
      for (const table of ['settings', 'audit_entries']) await database().query(`delete from ${table}`);
      vault = await openAnew(true);
      expect(await verifyLog(database(), vault)).toMatchObject({ ok: true, checked: 0 });
    });
  });
});
