import { beforeEach, expect, it } from 'vitest';
import { describeOnDatabases } from '../database/database.fixture';
import { vaultOf } from '../secrets/vault';
import { record, resealLog, startLog } from './audit-log';
import { verifyLog, watchLog } from './verify';

const vault = vaultOf('a key of this test');

describeOnDatabases('the audit log', (database) => {
  const sql = (statement: string, ...values: unknown[]) => database().query(statement, values);
  const add = (target: string) =>
    database().transaction((sql) => record(sql, vault, { actor: 'ann', action: 'project.save', target }));
  const verified = () => verifyLog(database(), vault);

  beforeEach(async () => {
    for (const table of ['audit_entries', 'audit_ends']) await sql(`delete from ${table}`);
    await database().transaction((sql) => startLog(sql, vault));
  });

  it('verifies with entries of any text, however many are added at once', async () => {
    expect(await verified()).toEqual({ ok: true, checked: 0, checkpoints: [] });
    const targets = ['NUL \0', 'half a character \ud83d', 'ü'.repeat(2000), ...'abcdefgh'];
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
    ['delete from audit_ends'],
    ['update audit_ends set head_seq = 4, head_hash = (select hash from audit_entries where seq = 4)'],
    ['update audit_ends set start_seq = 2, start_hash = (select hash from audit_entries where seq = 2)'],
  ])('finds what was done by "%s"', async (tampering, reason = '') => {
    for (const target of 'abcde') await add(target);
    await sql(tampering);
    expect(await verified()).toMatchObject({ ok: false, reason: expect.stringContaining(reason) });
    // The next entry must not cover it up.
    await add('f');
    expect(await verified()).toMatchObject({ ok: false });
  });

  it('finds an entry that was slipped in under a number that is taken', async () => {
    for (const target of 'ab') await add(target);
    await sql('alter table audit_entries drop constraint audit_entries_pkey');
    await sql(
      "insert into audit_entries select seq, at, 'ben', action, target, detail, hash from audit_entries where seq = 2",
    );
    expect(await verified()).toMatchObject({ ok: false, reason: 'entry 2 is there twice' });
    await sql("delete from audit_entries where actor = 'ben'");
    await sql('alter table audit_entries add primary key (seq)');
  });

  it('finds that the whole log was put back to an earlier moment', async () => {
    // What a server has seen belongs to its connection.
    const server = { query: database().query };
    for (const target of 'ab') await add(target);
    await sql('create table copy_of_ends as select * from audit_ends');
    for (const target of 'cd') await add(target);
    await watchLog(server, vault);

    await sql('delete from audit_entries where seq > 2');
    await sql('delete from audit_ends');
    await sql('insert into audit_ends select * from copy_of_ends');
    await sql('drop table copy_of_ends');
    await watchLog(server, vault);
    const reason = 'the newest entries up to 4 were removed';
    expect(await verifyLog(server, vault)).toMatchObject({ ok: false, reason });
    for (const target of 'efg') await add(target);
    await watchLog(server, vault);
    expect(await verifyLog(server, vault)).toMatchObject({ ok: false, reason });
  });

  it('goes on after its ends were deleted, with many at once', async () => {
    await sql('delete from audit_ends');
    await Promise.all([...'abcdef'].map(add));
    expect(await sql('select count(*)::integer as count from audit_entries')).toEqual([{ count: 6 }]);
    expect(await verified()).toMatchObject({ ok: false });
  });

  it('goes on under another key, and says from where on it proves anything', async () => {
    for (const target of 'abc') await add(target);
    const other = vaultOf('the key after that');
    expect(await verifyLog(database(), other)).toMatchObject({ ok: false });
    await database().transaction((sql) => resealLog(sql, other));
    expect(await verifyLog(database(), other)).toMatchObject({ ok: true, checked: 4 });
    expect(await sql('select action from audit_entries where seq = 4')).toEqual([{ action: 'audit.broken' }]);
  });
});
