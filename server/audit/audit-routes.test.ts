/*
 * Calls the audit and policy routes through the client, signed in as an administrator, against a
 * running server on each test database. The tests share one server and one log, which grows from
 * test to test, so they compare with the newest entry or filter by action rather than expect fixed
 * numbers. The server runs in this process, which lets tests replace its clock and its database
 * queries.
 */
import { afterAll, beforeAll, describe, expect, it, vi } from 'vitest';
import { dayMs } from '../../src/basics/time';
import type { SecurityPolicy } from '../../src/interchange/team/administration';
import { type ServerBackend, serverBackend } from '../../src/storage/server-backend';
import { testDatabases } from '../database/database.fixture';
import { auditDaysAt, readPolicy } from '../security/policy';
import type { RunningServer } from '../server';
import { addAccount, type TestSite, testSite } from '../server.fixture';
import { type Deed, record } from './audit-log';
import { addEntries } from './long-log.fixture';

/**
 * Enough to exceed the 500 entries that one listing gives, and to fill several pages of 1000 in
 * `entryPages`.
 */
const manyDeeds = Array.from(
  { length: 5000 },
  (_, n): Deed => ({ actor: 'cleo', action: 'project.save', detail: { n, note: 'long '.repeat(100) } }),
);

describe.each(testDatabases)('what administrators do with the audit log, in %s', (_, databaseUrl) => {
  let site: TestSite;
  let server: RunningServer;
  let ada: ServerBackend;

  beforeAll(async () => {
    site = await testSite(databaseUrl);
    server = await site.start();
    ada = serverBackend(server.url, (await addAccount(server.services.database, 'ada', 'admin')).token, null);
  }, 180_000);
  afterAll(() => site.remove());

  const sql = (statement: string, ...values: unknown[]) => server.services.database.query(statement, values);
  const add = (action: 'login.ok' | 'login.failed' | 'p6.push', target = '', detail = {}) =>
    server.services.database.transaction((sql) =>
      record(sql, server.services.vault, { actor: 'ben', action, target, detail }),
    );

  it('changes one field of the policy at a time, and records what it was', async () => {
    expect(await ada.getSecurity()).toEqual({ p6Approval: 'admin', auditDays: 0 });
    // Both changes are under way at once, and neither may overwrite the other's field. The second
    // save of 365 changes nothing, so only two entries are expected below.
    await Promise.all([ada.setSecurity({ p6Approval: 'two-person' }), ada.setSecurity({ auditDays: 365 })]);
    expect(await ada.setSecurity({ auditDays: 365 })).toEqual({ p6Approval: 'two-person', auditDays: 365 });

    const refused: object[] = [{}, { auditDays: 30 }, { auditDays: '90' }, { p6Approval: 'nobody' }, { more: 1 }];
    for (const change of [...refused, { p6Approval: 'off', auditDays: 0 }]) {
      await expect(ada.setSecurity(change as Partial<SecurityPolicy>)).rejects.toThrow('The server cannot use');
    }
    expect(await ada.getSecurity()).toEqual({ p6Approval: 'two-person', auditDays: 365 });
    const entries = await ada.listAudit({ action: 'security' });
    // Sorted by target, because either of the two simultaneous changes may have been recorded
    // first.
    expect(entries.sort((a, b) => a.target.localeCompare(b.target))).toMatchObject([
      { actor: 'ada@site.example', target: 'auditDays', detail: { from: 0, to: 365 } },
      { actor: 'ada@site.example', target: 'p6Approval', detail: { from: 'admin', to: 'two-person' } },
    ]);
  });

  it('leaves a day to put a shorter time back, and takes a longer one at once', async () => {
    const now = Date.now();
    // Only `Date` is replaced: timers stay real, as the requests to the server still need them.
    vi.useFakeTimers({ toFake: ['Date'], now });
    const choose = async (auditDays: SecurityPolicy['auditDays']) => {
      await ada.setSecurity({ auditDays });
      const policy = await readPolicy(server.services.database);
      // The days in force right away, after 23 hours and after 24, which shows on which side of
      // the one-day delay a choice takes effect.
      return [0, 23, 24].map((hours) => auditDaysAt(Date.now() + (hours * dayMs) / 24, policy));
    };
    try {
      expect(await choose(0)).toEqual([0, 0, 0]);
      // 0 counts as the longest time, so 90 is shorter and has to wait.
      expect(await choose(90)).toEqual([0, 0, 90]);
      vi.setSystemTime(now + dayMs / 2);
      // Half a day later 90 is not in force yet. The choice of 365 is measured against 0, replaces
      // 90 and waits a full day of its own.
      expect(await choose(365)).toEqual([0, 0, 365]);
      vi.setSystemTime(now + 2 * dayMs);
      // By now 365 has been in force for half a day, so 90 waits again, while 1825 is longer than
      // 365 and holds at once.
      expect(await choose(90)).toEqual([365, 365, 90]);
      expect(await choose(1825)).toEqual([1825, 1825, 1825]);
    } finally {
      vi.useRealTimers();
    }
  });

  it('lists the newest entries whose action begins with some letters, and only those', async () => {
    for (const action of ['login.ok', 'p6.push', 'login.failed'] as const) await add(action);
    const [latest] = await ada.listAudit({ limit: 1 });
    // Gives how far each entry lies behind the latest, whatever the log held before:
    // `login.failed` is 0, `p6.push` 1 and `login.ok` 2.
    const numbersOf = async (filters: object) => (await ada.listAudit(filters)).map(({ seq }) => latest.seq - seq);
    expect(await numbersOf({ action: 'login', limit: 2 })).toEqual([0, 2]);
    expect(await numbersOf({ action: 'p6', before: latest.seq })).toEqual([1]);
    // Nothing in it stands for other letters.
    for (const action of ['log%', 'login_', "'", '.']) expect(await numbersOf({ action })).toEqual([]);

    await addEntries(server.services, manyDeeds);
    // A limit that is too high is lowered to 500, whereas the filters below are refused. `2 ** 40`
    // would not fit the `integer` column.
    expect(await ada.listAudit({ limit: 10_000 })).toHaveLength(500);
    for (const filters of [{ limit: 0 }, { limit: -1 }, { before: 1.5 }, { before: 2 ** 40 }, { action: '\0' }]) {
      await expect(ada.listAudit(filters)).rejects.toThrow('The server cannot use');
    }
  });

  it('exports all entries, none of which a spreadsheet runs', async () => {
    for (const target of ['=1+1', '\t=1+1', '\n@SUM(A1)', 'plain, "quoted"']) await add('p6.push', target, { a: 1 });
    await addEntries(server.services, manyDeeds);
    const text = await (await ada.exportAudit()).text();
    // Takes the number at the start of a line when a year beginning with 2 follows. Comparing with
    // `place + 1` then finds any entry lost or repeated where two pages meet.
    const numbers = text.match(/^\d+(?=,2)/gm)!.map(Number);
    expect(numbers).toEqual(numbers.map((_, place) => place + 1));
    expect(numbers.length).toBeGreaterThan(manyDeeds.length);
    // `record` has already turned the tab and the line break into blanks, yet the cells still get
    // the leading `'`, as a formula may follow the blank.
    for (const cells of [`'=1+1,"{""a"":1}",`, "' =1+1,", "' @SUM(A1),", '"plain, ""quoted""",']) {
      expect(text).toContain(`,ben,p6.push,${cells}`);
    }
    expect(await ada.listAudit({ action: 'audit.export' })).toHaveLength(1);
  });

  it('breaks an export off that fails on its way, or it would pass for the whole log', async () => {
    await addEntries(server.services, manyDeeds);
    const { database } = server.services;
    // Taken before the spy is set, or the replacement would call itself without end.
    const { query } = database;
    let pages = 0;
    // The library that listens prints the failure.
    vi.spyOn(console, 'error').mockReturnValue();
    vi.spyOn(database, 'query').mockImplementation(async (statement, values) => {
      // This wording is in the query of `entryPages`, while listings have `seq desc`. Two pages
      // get through before the third fails, when the response has long begun and its status can no
      // longer tell of a failure.
      if (statement.includes('order by seq limit') && ++pages === 3) throw new Error('The disk is gone.');
      return query(statement, values) as Promise<never>;
    });
    try {
      await expect(ada.exportAudit()).rejects.toThrow('Cannot reach');
    } finally {
      vi.restoreAllMocks();
    }
    // No further page was asked for after the failure, and the export was not tried a second time.
    expect(pages).toBe(3);
  });

  it('verifies the log, and shows and records when somebody has changed it', async () => {
    expect(await ada.verifyAudit()).toMatchObject({ ok: true, head: { seq: expect.any(Number) } });
    // `verify` records its result after checking, so the newest entry is the one about that check,
    // and it is the one changed next.
    const [verified] = await ada.listAudit({ limit: 1 });
    expect(verified).toMatchObject({ actor: 'ada@site.example', action: 'audit.verify' });

    // Neither column can be read as usual now: the details are no JSON and the time is no date.
    // The listing must show the raw text, and the export an empty time, rather than fail.
    await sql("update audit_entries set detail = 'no json', at = 'infinity' where seq = $1", verified.seq);
    const reason = `entry ${verified.seq} was changed`;
    expect(await ada.verifyAudit()).toMatchObject({ ok: false, reason });
    expect(await ada.listAudit({ limit: 2 })).toMatchObject([
      { action: 'audit.broken', detail: { reason } },
      { seq: verified.seq, detail: { text: 'no json' } },
    ]);
    expect(await (await ada.exportAudit()).text()).toContain(`\n${verified.seq},,ada@site.example,`);
  });
});
