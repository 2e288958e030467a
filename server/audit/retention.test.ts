/*
 * Runs the removal of old entries against a real log on each kind of test database. Entries are
 * recorded under a set clock, the days to keep are written to the settings, and the removal gets
 * the same `now` that the ages count from. What is left is then read by number and followed by
 * `verifyLog`.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { dayMs } from '../../src/basics/time';
import { describeOnDatabases } from '../database/database.fixture';
import { writeSetting } from '../database/stored-settings';
import { vaultOf } from '../secrets/vault';
import { record, startLog } from './audit-log';
import { removeOldEntries } from './retention';
import { verifyLog } from './verify';

const vault = vaultOf('a key of this test');

describeOnDatabases('old entries of the audit log', (database) => {
  const sql = (statement: string, ...values: unknown[]) => database().query(statement, values);
  const now = Date.now();
  /** Adds entries of some ages in days. */
  const add = async (...ages: number[]) => {
    // Only `Date` is faked, so timers that the database may wait for still run.
    vi.useFakeTimers({ toFake: ['Date'] });
    for (const age of ages) {
      vi.setSystemTime(now - age * dayMs);
      await database().transaction((sql) => record(sql, vault, { actor: 'ann', action: 'login.ok' }));
    }
    vi.useRealTimers();
  };
  const keepFor = (auditDays: number) => writeSetting(database(), 'security', { p6Approval: 'off', auditDays });
  const numbers = async () => (await sql('select seq from audit_entries order by seq')).map((row) => Object(row).seq);

  beforeEach(async () => {
    await sql('delete from audit_entries');
    // The emptied table needs a new beginning and end as well, or the next entry would not be
    // number 1.
    await database().transaction((sql) => startLog(sql, vault));
  });

  it('go from the oldest on up to the first that stays, and the log still verifies', async () => {
    await add(400, 399, 300, 380, 5);
    await keepFor(0);
    await removeOldEntries(database(), vault, now);
    expect(await numbers()).toEqual([1, 2, 3, 4, 5]);

    await keepFor(365);
    // Whoever comes second finds the start already moved, or nothing old left, so a single entry
    // tells of the removal.
    await Promise.all([1, 2, 3].map(() => removeOldEntries(database(), vault, now)));
    // The ages belong to entries 1 to 5 in that order. Entry 4, at 380 days, is over the limit
    // too, but following the log stops at entry 3 with its 300 days.
    expect(await numbers()).toEqual([3, 4, 5, 6]);
    expect(await sql('select action, detail::json from audit_entries where seq = 6')).toMatchObject([
      { action: 'audit.retention', detail: { removed: 2, olderThanDays: 365 } },
    ]);
    expect(await verifyLog(database(), vault)).toMatchObject({
      ok: true,
      checked: 4,
      checkpoints: [{ removed: 2, at: new Date(now).toISOString() }],
    });
  });

  it('all go when nothing has happened since, but for the entry that says so', async () => {
    await add(400, 399);
    await keepFor(90);
    await removeOldEntries(database(), vault, now);
    expect(await numbers()).toEqual([3]);
    // The start has moved to 2 and the head to 3, which leaves one to check.
    expect(await verifyLog(database(), vault)).toMatchObject({ ok: true, checked: 1 });
  });

  it.each([
    ["update audit_entries set actor = 'ben' where seq = 2", 'entry 2 was changed'],
    // Dated back, it would be gone with the old ones.
    ["update audit_entries set at = at - interval '1 year' where seq = 3", 'entry 3 was changed'],
    ['delete from audit_entries where seq = 1', 'entry 1 was removed'],
  ])('stay from where on somebody has tampered, as by "%s"', async (tampering, reason) => {
    await add(400, 399, 50, 5);
    await keepFor(90);
    await sql(tampering);
    // Entries 1 and 2 are past 90 days. With entry 2 changed only entry 1 goes; with entry 3 dated
    // back both go, as its hash is compared before its age; with entry 1 missing none goes.
    await removeOldEntries(database(), vault, now);
    expect(await verifyLog(database(), vault)).toMatchObject({ ok: false, reason });
  });
});
