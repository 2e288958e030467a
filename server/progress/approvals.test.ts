/*
 * Sends progress to P6 through running servers, a test database and a simulated P6, once per test
 * database. Servers and database are shared by the tests; before each one, accounts, requests and
 * the P6 and security settings are wiped and a fresh P6 is started. A planner and two
 * administrators then push, approve or reject, the second administrator through another server
 * where there is one. The results are checked in what P6 received, in the state of the request and
 * in the newest entry of the audit log.
 */
import { afterAll, beforeAll, beforeEach, describe, expect, it } from 'vitest';
import { type Activity, makeActivity } from '../../src/core/schedule/activity';
import type { Schedule } from '../../src/core/schedule/schedule';
import type { SecurityPolicy } from '../../src/interchange/team/administration';
import { type ServerBackend, serverBackend } from '../../src/storage/server-backend';
import { testDatabases } from '../database/database.fixture';
import { type StandInP6, standInP6 } from '../p6/eppm/eppm.fixture';
import { sendProgress } from '../p6/eppm/send-progress';
import type { RunningServer } from '../server';
import { addAccount, type TestSite, testSite } from '../server.fixture';

const monday = Date.UTC(2026, 2, 2, 8);
const friday = Date.UTC(2026, 2, 6, 17);

/** What P6 holds: nothing has begun, but for "C", which counts as started. */
const tables = {
  PROJECT: [{ proj_id: '7', proj_short_name: 'BRIDGE' }],
  TASK: [...'ABCDE'].map((code, place) => ({
    task_id: String(place + 1),
    proj_id: '7',
    task_code: code,
    remain_drtn_hr_cnt: '40',
    ...(code === 'C' && { status_code: 'TK_Active', act_start_date: '2026-03-02 08:00' }),
    ...(code === 'D' && { task_type: 'TT_Mile' }),
    ...(code === 'E' && { task_type: 'TT_LOE' }),
  })),
};

/**
 * Spread into A, D and E, which makes three finished activities and, with B, four started ones:
 * the counts expected in the summary of a request.
 */
const done: Partial<Activity> = { status: 'complete', actualStart: monday, actualFinish: friday, percentComplete: 100 };
/**
 * C gets no progress here although P6 has it begun, so a push must clear its start. NEW has no
 * counterpart in the tables.
 */
const changes: Partial<Activity>[] = [
  { code: 'A', ...done },
  { code: 'B', status: 'in-progress', actualStart: monday, percentComplete: 25, remainingDurationHours: 30 },
  { code: 'C' },
  { code: 'D', type: 'milestone', ...done },
  { code: 'E', type: 'loe', ...done },
  { code: 'NEW' },
];
const activities = changes.map((fields) => makeActivity({ code: '', name: '', remainingDurationHours: 40, ...fields }));

const schedule = { projectId: '7', projectCode: 'BRIDGE', projectName: 'River bridge', dataDate: friday, activities };

describe.each(testDatabases)('progress for P6, with %s', (_, databaseUrl) => {
  let site: TestSite;
  let server: RunningServer;
  let other: RunningServer;
  let p6: StandInP6;
  let planner: ServerBackend;
  let admin: ServerBackend;
  let second: ServerBackend;

  beforeAll(async () => {
    site = await testSite(databaseUrl);
    server = await site.start();
    // With a database address, a second server works on the same database, so claims are tried
    // between two servers. Otherwise both names mean one server.
    other = databaseUrl ? await site.start() : server;
  }, 180_000);
  afterAll(() => site.remove());

  beforeEach(async () => {
    // An entry is pasted after `delete from` and may bring its own `where`, so other settings
    // stay. With the security setting gone, the default rule applies: a planner's progress waits,
    // an administrator's goes.
    for (const rows of ['accounts', 'approvals', "settings where name in ('p6', 'security')"]) {
      await sql(`delete from ${rows}`);
    }
    const signedIn = async ({ url, services }: RunningServer, name: string, role: 'planner' | 'admin') =>
      serverBackend(url, (await addAccount(services.database, name, role)).token, null);
    planner = await signedIn(server, 'planner', 'planner');
    admin = await signedIn(server, 'admin', 'admin');
    second = await signedIn(other, 'second', 'admin');
    p6 = await standInP6(tables);
    await admin.setP6([p6.connection]);
    // Vitest runs a function returned from `beforeEach` as cleanup after the test.
    return () => p6.close();
  });

  // Looks up `server` when called, so it still works after a test has replaced the server.
  const sql = (statement: string, ...values: unknown[]) => server.services.database.query(statement, values);
  // Here `other` holds fields laid over the schedule, not the second server of that name.
  const push = (backend: ServerBackend, other = {}) =>
    backend.p6Push(p6.connection.id, { ...schedule, ...other } as Schedule);
  const setRule = (p6Approval: SecurityPolicy['p6Approval']) => admin.setSecurity({ p6Approval });
  const lastEntry = async () => (await admin.listAudit({ limit: 1 }))[0];

  /** The id of a request that has just been made. */
  async function asked(backend = planner): Promise<string> {
    expect(await push(backend)).toEqual({ pendingApproval: true });
    // The newest request comes first: the test that asks three times relies on it to get three
    // different ids.
    const [{ id }] = await admin.listApprovals('pending');
    return id;
  }

  it('leaves P6 with the progress that the project has', async () => {
    // A to D are updated. E, a `loe`, is neither sent nor reported, and NEW is skipped.
    expect(await push(admin)).toEqual({ updated: 4, skipped: ['NEW'] });
    const start = { ActualStartDate: '2026-03-02T08:00:00' };
    // Matching an array checks its length too, so E has no entry. The 25 percent of B arrive as
    // 0.25, and the null takes back the start of C.
    expect(p6.progress()).toMatchObject([
      { Id: 'A', ...start, ActualFinishDate: '2026-03-06T17:00:00', RemainingDuration: 0 },
      { Id: 'B', ...start, RemainingDuration: 30, PhysicalPercentComplete: 0.25 },
      { Id: 'C', ActualStartDate: null },
      { Id: 'D', ...start, RemainingDuration: 0 },
    ]);
    // `toMatchObject` ignores extra properties, so the missing finish of milestone D needs its own
    // check.
    expect(p6.progress()[3]).not.toHaveProperty('ActualFinishDate');
    expect(await lastEntry()).toMatchObject({
      action: 'p6.push',
      target: 'BRIDGE',
      detail: { updated: 4, sha256: expect.stringMatching(/^[0-9a-f]{64}$/) },
    });
  });

  describe('of an imported project', () => {
    const begun: Partial<Activity> = { status: 'in-progress', actualStart: monday, remainingDurationHours: 30 };
    let imported: Schedule;

    beforeEach(async () => {
      imported = await planner.p6Import(p6.connection.id, 7);
    });

    /** Sends it with other progress of some activities. */
    const send = (backend: ServerBackend, changes: Record<string, Partial<Activity>>) => {
      // `changes` is looked up by the imported code, while the fields laid over may hold a new
      // one. Activities that are not named keep their imported progress.
      const changed = imported.activities.map((activity) => ({ ...activity, ...changes[activity.code] }));
      return backend.p6Push(p6.connection.id, { ...imported, activities: changed });
    };
    // Goes to P6 past the server, so `sent_progress` knows nothing of it and it counts as recorded
    // by the site.
    const finishInP6 = async (code: string) => {
      const row = { actualStart: monday, actualFinish: friday, remainingHours: 0, percent: 100 };
      await sendProgress(p6.connection, '7', [{ code, ...row }]);
    };
    const statusInP6 = async () => {
      const { activities } = await planner.p6Import(p6.connection.id, 7);
      return Object.fromEntries(activities.map(({ code, status }) => [code, status]));
    };

    it('leaves what the site has recorded in P6 since', async () => {
      await finishInP6('A');
      expect(await send(admin, { B: begun })).toEqual({ updated: 1, skipped: [] });
      expect(await statusInP6()).toMatchObject({ A: 'complete', B: 'in-progress', C: 'in-progress' });
    });

    it('names what was changed both here and in P6, also after an approval', async () => {
      await finishInP6('A');
      const changes = { A: begun, B: begun };
      // A was begun here but finished in P6 after the import, so it is named and left alone while
      // B goes through.
      expect(await send(admin, changes)).toEqual({ updated: 1, skipped: [], changedInP6: ['A'] });

      // P6 already has B as it stands here, so D is the one update left, and A is still in
      // conflict.
      await send(planner, { ...changes, D: done });
      const [{ id }] = await admin.listApprovals('pending');
      expect(await admin.decideApproval(id, true, '')).toEqual({ result: { updated: 1, changedInP6: ['A'] } });
      expect(await lastEntry()).toMatchObject({ action: 'p6.push', detail: { updated: 1, changedInP6: ['A'] } });
      expect(await statusInP6()).toMatchObject({ A: 'complete', B: 'in-progress', D: 'complete' });
    });

    it('goes on from what was sent, and takes it back', async () => {
      await send(planner, { B: begun });
      const [{ id }] = await admin.listApprovals('pending');
      await admin.decideApproval(id, true, '');
      // The import had B not started and P6 now has it begun with 30 hours left. As that was noted
      // under this import, 10 hours go on from it and are no conflict, though the planner had
      // asked for the 30.
      expect(await send(admin, { B: { ...begun, remainingDurationHours: 10 } })).toEqual({ updated: 1, skipped: [] });
      // B is as imported again. This account has just sent B itself, so that takes the progress
      // back.
      expect(await send(admin, {})).toEqual({ updated: 1, skipped: [] });
      expect(await statusInP6()).toMatchObject({ B: 'not-started' });
    });

    it('finds activities that have been renumbered', async () => {
      // The two codes are swapped, and the former B is begun. Rows are matched by id, so P6, which
      // keeps its own codes, shows B in progress.
      expect(await send(admin, { A: { code: 'B' }, B: { ...begun, code: 'A' } })).toEqual({ updated: 1, skipped: [] });
      expect(await statusInP6()).toMatchObject({ A: 'not-started', B: 'in-progress' });
    });

    it('takes back nothing that a colleague has sent from a newer copy', async () => {
      await send(admin, { B: begun });
      // `second` has not sent B, so its untouched B is reported instead of undoing what the admin
      // sent.
      expect(await send(second, { A: begun })).toEqual({ updated: 1, skipped: [], changedInP6: ['B'] });
      expect(await statusInP6()).toMatchObject({ A: 'in-progress', B: 'in-progress' });
      expect(await send(second, { A: begun, B: done })).toEqual({ updated: 1, skipped: [] });
      // P6 has meanwhile got a finished B from `second`, so the begun one from the admin is out of
      // date.
      expect(await send(admin, { A: begun, B: begun })).toEqual({ updated: 0, skipped: [], changedInP6: ['B'] });
      // Equals what P6 has, so there is nothing to update and no conflict. After this the admin
      // can take B back, which is the one update below.
      expect(await send(admin, { A: begun, B: done })).toEqual({ updated: 0, skipped: [] });
      expect(await send(admin, { A: begun })).toEqual({ updated: 1, skipped: [] });
    });

    it('goes out as it stands where the tables of the import are missing, as in requests of earlier releases', async () => {
      await finishInP6('A');
      // Without these tables the rows carry no `known` to compare with. A goes back to not started
      // although P6 had it finished; A and B make the 2 updates, as C and D are equal already.
      imported = { ...imported, sourceXer: null };
      await send(planner, { B: begun });
      const [{ id }] = await admin.listApprovals('pending');
      expect(await admin.decideApproval(id, true, '')).toEqual({ result: { updated: 2 } });
      expect(await statusInP6()).toMatchObject({ A: 'not-started', B: 'in-progress' });
    });

    it('takes nothing back that was sent from another import', async () => {
      // Imported before B is sent, so B is not started in this copy. The sending is noted under
      // the other import, and so the untouched B does not undo it.
      const colleague = await planner.p6Import(p6.connection.id, 7);
      await send(admin, { B: begun });
      expect(await push(admin, colleague)).toEqual({ updated: 0, skipped: [] });
      expect(await statusInP6()).toMatchObject({ B: 'in-progress' });
    });
  });

  it.each([
    ['admin', 'planner', 'waits'],
    ['admin', 'admin', 'goes'],
    ['two-person', 'admin', 'waits'],
    ['off', 'planner', 'goes'],
  ] as const)('under the rule "%s", what the %s sends %s', async (rule, role, fate) => {
    await setRule(rule);
    const answer = await push(role === 'admin' ? admin : planner);
    expect(answer).toEqual(fate === 'waits' ? { pendingApproval: true } : { updated: 4, skipped: ['NEW'] });
    expect([p6.progress().length, (await admin.listApprovals()).length]).toEqual(fate === 'waits' ? [0, 1] : [4, 0]);
  });

  it('sends a request once, however many approve it at once', async () => {
    const id = await asked();
    expect(await admin.getApproval(id)).toMatchObject({
      title: 'Progress of BRIDGE to Company P6',
      requestedBy: 'planner@site.example',
      summary: { projectCode: 'BRIDGE', activities: 6, started: 4, finished: 3, dataDate: friday },
      payloadHash: (await lastEntry()).detail.sha256,
    });
    const presses = [admin, second, admin, second, admin].map((backend) => backend.decideApproval(id, true, 'Checked'));
    const answers = await Promise.allSettled(presses);
    // "fulfilled" sorts before "rejected", so the one success comes first.
    const [approved, ...others] = answers.sort((a, b) => a.status.localeCompare(b.status));
    expect(approved).toMatchObject({ value: { result: { updated: 4 } } });
    // A late call may meet a request on its way or one that is decided; both messages contain
    // "already".
    for (const late of others) expect(late).toMatchObject({ reason: { message: expect.stringContaining('already') } });
    expect(p6.progress()).toHaveLength(4);
    expect(await admin.listApprovals()).toMatchObject([{ status: 'approved', reason: 'Checked' }]);
    expect(await sql('select packed from approvals')).toEqual([{ packed: null }]);
  });

  it('never takes P6 back to what was asked for before newer progress went there', async () => {
    const ids = [await asked(), await asked(), await asked()];
    const statuses = () => Promise.all(ids.map(async (id) => (await admin.getApproval(id)).status));
    // Approving the second request ends the first, which is older, and leaves the third, which is
    // newer.
    await admin.decideApproval(ids[1], true, '');
    expect(await statuses()).toEqual(['outdated', 'approved', 'pending']);
    expect(await lastEntry()).toMatchObject({ action: 'p6.push', detail: { outdated: [ids[0]] } });
    await expect(admin.decideApproval(ids[0], true, '')).rejects.toThrow('Newer progress of this project has gone');

    // Another project id gives another target, so the requests for project 7 stay as they are.
    await push(admin, { projectId: '8' });
    expect(await statuses()).toEqual(['outdated', 'approved', 'pending']);
    await push(admin);
    expect(await statuses()).toEqual(['outdated', 'approved', 'outdated']);
  });

  it.each<[string, () => Promise<unknown>]>([
    ['address is new', () => sql("update accounts set email = 'new@site.example' where name = 'admin'")],
    [
      'account was deleted and made again',
      async () => {
        // The new account has a new id but the same address, so the address shows whose request it
        // is. In the case above, the id does.
        await sql("delete from accounts where name = 'admin'");
        const { token } = await addAccount(server.services.database, 'admin', 'admin');
        admin = serverBackend(server.url, token, null);
      },
    ],
  ])('lets nobody approve their own request under the two-person rule, even if their %s', async (_, change) => {
    await setRule('two-person');
    const id = await asked(admin);
    await change();
    await expect(admin.decideApproval(id, true, '')).rejects.toThrow('another administrator');
    // The refusal comes after the claim but in the same transaction, which undoes the claim and
    // leaves the request to others.
    expect(await admin.getApproval(id)).toMatchObject({ status: 'pending', decidedBy: null });
    expect(await second.decideApproval(id, true, '')).toEqual({ result: { updated: 4 } });
  });

  it('wants a reason for rejecting what somebody else has asked for', async () => {
    const id = await asked();
    // The blank is trimmed away, which leaves no reason. The refusal undoes the claim, so the next
    // call can still reject.
    await expect(admin.decideApproval(id, false, ' ')).rejects.toThrow('Give a reason');
    await admin.decideApproval(id, false, 'Wrong data date');
    expect(await lastEntry()).toMatchObject({ action: 'approval.reject', detail: { reason: 'Wrong data date' } });
    await expect(admin.decideApproval(id, true, '')).rejects.toThrow('admin@site.example has already decided');

    await setRule('two-person');
    // Rejecting one's own request needs no reason, even under the two-person rule.
    await admin.decideApproval(await asked(admin), false, '');
    expect((await admin.listApprovals()).map(({ status }) => status)).toEqual(['rejected', 'rejected']);
    expect(p6.progress()).toEqual([]);
  });

  // Bytes that do not unzip and another database in the address both break the hash. A changed
  // name keeps the hash intact but differs from the actor in the signed log.
  it.each<[string, () => Promise<unknown>]>([
    ['the progress', () => sql("update approvals set packed = 'x'")],
    [
      'the progress with its fingerprint',
      async () => {
        // Without A, this payload has a hash of its own. Copied onto the first request, the two
        // fit each other, but not the hash that the log has signed for that request's id.
        await push(planner, { activities: activities.slice(1) });
        await sql(`update approvals set packed = newest.packed, request = newest.request
          from (select packed, request from approvals order by requested_at desc limit 1) as newest`);
      },
    ],
    ['who has asked', () => sql("update approvals set request = replace(request::text, 'planner@', 'ben@')::json")],
    ['the address', () => admin.setP6([{ ...p6.connection, database: 'OTHER' }])],
  ])('sends nothing when %s has changed since', async (_, change) => {
    const id = await asked();
    await change();
    await expect(admin.decideApproval(id, true, '')).rejects.toThrow('Nothing was sent');
    // The checks run before P6 is contacted, so it has seen no request.
    expect(p6.requests).toEqual([]);
    expect(await lastEntry()).toMatchObject({ action: 'approval.tampered', detail: { sha256: expect.any(String) } });
    expect(await admin.getApproval(id)).toMatchObject({ status: 'changed', decidedBy: 'admin@site.example' });
  });

  it('tells why P6 did not take the progress', async () => {
    p6.switches.mayUpdate = false;
    const id = await asked();
    const failure = await admin.decideApproval(id, true, '').catch((error) => error.message);
    expect(failure).toMatch(/^[A-Z].+\.$/);
    expect(await admin.getApproval(id)).toMatchObject({ status: 'failed', reason: failure });
    expect(await lastEntry()).toMatchObject({ action: 'approval.failed', detail: { reason: failure } });

    await expect(push(admin)).rejects.toThrow(failure);
    expect(await lastEntry()).toMatchObject({ action: 'p6.push', detail: { failed: failure } });
  });

  it('takes large projects, and refuses damaged ones and those that did not come through EPPM', async () => {
    const many = Array.from({ length: 20_000 }, (_, place) => ({ ...activities[0], code: `A${place}` }));
    expect(await push(planner, { activities: many })).toEqual({ pendingApproval: true });
    expect(await admin.listApprovals()).toMatchObject([{ summary: { activities: 20_000 } }]);

    await expect(push(planner, { projectId: '7 :or: ObjectId:gt:0' })).rejects.toThrow('import the project from P6');
    // Finite, but beyond 8.64e15, the furthest that a JavaScript date reaches.
    await expect(push(planner, { dataDate: 1e300 })).rejects.toThrow('cannot use "schedule.dataDate"');
    await admin.setP6([{ id: p6.connection.id, name: 'Copy', kind: 'p6-sqlite', file: 'p6.db' }]);
    await expect(push(planner)).rejects.toThrow('"Copy" only reads');
  });

  it('has a request wait again when its server was killed while sending it', async () => {
    const id = await asked();
    // P6 stops answering at this path, which keeps the sending open until the server is killed.
    p6.switches.silentAt = '/activity';
    await server.close();
    const killed = await site.startProcess();
    const lost = serverBackend(killed.url, admin.token, null).decideApproval(id, true, '');
    // Attached before the kill, so that the rejection has a handler when it comes.
    const failure = expect(lost).rejects.toThrow('Cannot reach');
    // The claim is committed before P6 is contacted, so it is in the database once this request
    // has arrived.
    await expect.poll(() => p6.requests, { timeout: 20_000 }).toContain('GET /activity');
    await killed.end('SIGKILL');
    await failure;

    server = await site.start();
    admin = serverBackend(server.url, admin.token, null);
    // Nobody has ended the request, so its claim outlives the server and also holds up a direct
    // push of the project.
    expect(await admin.listApprovals()).toMatchObject([{ status: 'sending' }]);
    await expect(push(admin)).rejects.toThrow('already on its way to P6');
    // Moves the end of the claim into the past instead of waiting for it; the request then counts
    // as pending and can be claimed again.
    await sql("update approvals set claimed_until = claimed_until - interval '1 minute'");
    expect(await admin.listApprovals('pending')).toMatchObject([{ id }]);
    p6.switches.silentAt = null;
    expect(await admin.decideApproval(id, true, '')).toEqual({ result: { updated: 4 } });
  }, 60_000);
});
