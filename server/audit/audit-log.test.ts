/*
 * Runs the audit log against the test databases: entries are added with `record`, then the table
 * or the signed ends are changed by plain SQL, and `verifyLog` must notice. Each test starts from
 * an empty log, so the entry numbers in the expectations can be fixed.
 */
import { beforeEach, expect, it } from 'vitest';
import { describeOnDatabases } from '../database/database.fixture';
import { vaultOf } from '../secrets/vault';
import { record, restartLog, startLog } from './audit-log';
import { verifyLog } from './verify';

const vault = vaultOf('a key of this test');

describeOnDatabases('the audit log', (database) => {
  const sql = (statement: string, ...values: unknown[]) => database().query(statement, values);
  const add = (target: string) =>
    database().transaction((sql) => record(sql, vault, { actor: 'ann', action: 'project.save', target }));
  const verified = () => verifyLog(database(), vault);

  beforeEach(async () => {
    await sql('delete from audit_entries');
    // Without new ends, the old head would still count, and numbering would go on from there
    // instead of from 1.
    await database().transaction((sql) => startLog(sql, vault));
  });

  it('verifies with entries of any text, however many are added at once', async () => {
    expect(await verified()).toEqual({ ok: true, checked: 0, checkpoints: [] });
    const targets = ['NUL \0', 'half a character \ud83d', 'ü'.repeat(2000), ...'abcdefgh'];
    // Three special texts and eight letters make 11. Transactions that overlap must still get
    // numbers without a gap or a double, each hash built on the one before.
    await Promise.all(targets.map(add));
    expect(await verified()).toMatchObject({ ok: true, checked: 11, head: { seq: 11 } });
  });

  it.each([
    ["update audit_entries set actor = 'ben' where seq = 3", 'entry 3 was changed'],
    ["update audit_entries set at = at + interval '1 second' where seq = 1", 'entry 1 was changed'],
    [`update audit_entries set detail = '{"version":1}' where seq = 5`, 'entry 5 was changed'],
    ["update audit_entries set at = 'infinity' where seq = 2", 'entry 2 was changed'],
    ['delete from audit_entries where seq = 1', 'entry 1 was removed'],
    ['delete from audit_entries where seq = 3', 'entry 3 was removed'],
    ['delete from audit_entries where seq = 5', 'entry 5 was removed'],
    ['delete from audit_entries', 'entry 1 was removed'],
    ['insert into audit_entries select 6, at, actor, action, target, detail, hash from audit_entries where seq = 5'],
    ['insert into audit_entries select 0, at, actor, action, target, detail, hash from audit_entries where seq = 5'],
    ["delete from settings where name = 'audit'"],
    [`update settings set value = replace(value::text, '"seq":5', '"seq":4')::json where name = 'audit'`],
  ])('finds what was done by "%s"', async (tampering, reason = '') => {
    // Five entries, so the numbers 1 to 5 in the statements above exist. Rows without a reason
    // fall back on `''`, which any reason contains.
    for (const target of 'abcde') await add(target);
    await sql(tampering);
    expect(await verified()).toMatchObject({ ok: false, reason: expect.stringContaining(reason) });
    // The next entries must not cover it up.
    await Promise.all([...'fgh'].map(add));
    // With entry 5 deleted, for example, the signed head still says 5, so the next entry becomes 6
    // and the gap stays. Where the ends themselves were changed, `record` leaves them as they are.
    expect(await verified()).toMatchObject({ ok: false });
  });

  it('begins anew under another key, after what it holds', async () => {
    for (const target of 'abc') await add(target);
    const other = vaultOf('the key after that');
    expect(await verifyLog(database(), other)).toMatchObject({ ok: false });
    await database().transaction((sql) => restartLog(sql, other));
    // The three old entries stay unproved. `restartLog` sets the start at 3 and adds one entry of
    // its own, number 4, the only one checked.
    expect(await verifyLog(database(), other)).toMatchObject({ ok: true, checked: 1, head: { seq: 4 } });
  });
});
