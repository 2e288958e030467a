import { once } from 'node:events';
import { createServer, type RequestListener } from 'node:http';
import type { AddressInfo } from 'node:net';
import { gunzipSync } from 'node:zlib';
import { afterEach, describe, expect, test } from 'vitest';
import { hourMs } from '../../../src/basics/time';
import type { Schedule } from '../../../src/core/schedule/schedule';
import { withCarriedOver } from '../../../src/interchange/update/carry-over';
import { exampleTables } from '../../../src/interchange/xer/example-file.fixture';
import { readXerSchedule } from '../../../src/interchange/xer/read-schedule';
import { progressOf } from '../../progress/packed-progress';
import { patience } from '../reach';
import { p6Check, p6Import, p6Projects } from '../works';
import { type StandInP6, standInP6 } from './eppm.fixture';
import { sendProgress } from './send-progress';

const cleanUps: (() => unknown)[] = [];
const usualPatience = { ...patience };
afterEach(async () => {
  Object.assign(patience, usualPatience);
  for (const cleanUp of cleanUps.splice(0)) await cleanUp();
});

async function begin(...options: Parameters<typeof standInP6>): Promise<StandInP6> {
  const p6 = await standInP6(...options);
  cleanUps.push(p6.close);
  return p6;
}

async function serve(answer: RequestListener): Promise<URL> {
  const server = createServer(answer);
  cleanUps.push(() => server.close().closeAllConnections());
  await once(server.listen(0, '127.0.0.1'), 'listening');
  return new URL(`http://127.0.0.1:${(server.address() as AddressInfo).port}`);
}

describe('projects', () => {
  test('are listed in pages of any size, and with numbers as texts', async () => {
    const p6 = await begin(exampleTables, { pageSize: 1, numbersAsTexts: true });
    expect(await p6Projects(p6.connection)).toEqual([
      { objectId: '1', code: 'BRIDGE', name: 'River bridge', dataDate: '2026-03-09T08:00:00.000Z' },
      { objectId: '2', code: 'ROAD', name: 'Access road', dataDate: '2026-04-01T08:00:00.000Z' },
    ]);
  });

  test('are read as P6 exports them', async () => {
    const p6 = await begin(exampleTables);
    const { code, packed } = await p6Import(p6.connection, '2');
    const { activities, p6Source } = JSON.parse(gunzipSync(packed).toString());
    expect(code).toBe('ROAD');
    expect(activities).toEqual(readXerSchedule(exampleTables, { projectId: '2' }).activities);
    expect(p6Source).toEqual({ connectionId: p6.connection.id, kind: 'eppm' });
    expect(p6.requests).toEqual(['POST /login', 'POST /export/exportXERProject', 'POST /logout']);
  });

  test('that P6 does not give end in a sentence that tells what to do', async () => {
    const p6 = await begin(exampleTables);
    await expect(p6Import(p6.connection, '99')).rejects.toThrow(
      'refuses to export the project: error 404 (No project).',
    );
    p6.switches.mayExport = false;
    await expect(p6Import(p6.connection, '1')).rejects.toThrow(
      /error 403 .* the project privilege "Export Project Data"/,
    );
    expect(p6.requests.at(-1)).toBe('POST /logout');
  });
});

describe('the check of a connection', () => {
  const https = { https: true };
  // biome-ignore format: a table
  test.each([
    ['works', https, {}, 'The connection works.', ''],
    ['works by token, but warns of an open line', {}, { auth: 'bearer' }, 'The connection works.', '! address'],
    ['finds a wrong password', https, { password: 'open sesame' }, 'Sign-in: P6 does not accept the user "planner" with this password (Invalid login).', '✕ sign-in'],
    ['finds an old token', https, { auth: 'bearer', token: 'open sesame' }, 'Sign-in: P6 does not accept the token.', '✕ sign-in'],
    ['finds a shortened token', https, { auth: 'bearer', token: 'open sesame…' }, 'Sign-in: P6 does not accept the token.', '✕ sign-in'],
    ['finds a wrong database', https, { database: 'PMDB2' }, 'Sign-in: P6 refuses the sign-in to the database "PMDB2" with error 500 (Unknown database).', '✕ sign-in'],
    ['needs the company certificate', https, { caCert: '' }, /^Sign-in: .* an authority that is not trusted here\.$/, '✕ sign-in'],
    ['finds a damaged certificate', https, { caCert: '-----BEGIN' }, /^Sign-in: The company certificate .* cannot be read\.$/, '✕ sign-in'],
    ['finds a closed port', https, { url: 'https://user:open-sesame@127.0.0.1:9/p6ws' }, 'Address: 127.0.0.1:9 takes no connections.', '✕ address'],
    ['needs an address', https, { url: 'p6.site.example' }, /^Address: .* no REST API address/, '✕ address'],
  ] as const)('%s', async (_, switches, changes, summary, problems) => {
    const p6 = await begin(exampleTables, switches);
    const connection = { ...p6.connection, ...changes };
    const report = await p6Check(connection);
    const marks = { ok: '', skip: '', warn: '!', fail: '✕' };
    const found = report.steps.filter(({ status }) => marks[status]).map(({ id, status }) => `${marks[status]} ${id}`);
    expect([report.summary, found.join(' ')]).toEqual([
      typeof summary === 'string' ? summary : expect.stringMatching(summary),
      problems,
    ]);
    for (const step of report.steps) if (marks[step.status]) expect(step.hint).toBeTruthy();
    for (const secret of [connection.password, connection.token, 'sesame']) {
      expect(JSON.stringify(report)).not.toContain(secret);
    }
    expect(p6.progress()).toEqual([]);
  });
});

describe('progress', () => {
  const row = { actualStart: null, actualFinish: null, remainingHours: 40, percent: 0 };
  const dayOne = Date.UTC(2026, 2, 10, 8);

  test('is sent where it differs from that of P6, which then has it', async () => {
    const p6 = await begin({
      ...exampleTables,
      TASK: exampleTables.TASK.map((task) => {
        // P6 gives both dates to a complete milestone, but not always a percentage.
        if (task.task_code === 'A1020') {
          return { ...task, act_end_date: task.act_start_date, remain_drtn_hr_cnt: '0' };
        }
        return { ...task, complete_pct_type: task.task_code === 'A1010' ? 'CP_Drtn' : 'CP_Phys' };
      }),
    });
    const read = async () => JSON.parse(gunzipSync((await p6Import(p6.connection, '1')).packed).toString()) as Schedule;
    const progress = {
      A1000: { actualStart: dayOne, actualFinish: dayOne + 9 * hourMs, remainingHours: 0, percent: 100 },
      A1010: { actualStart: dayOne, actualFinish: null, remainingHours: 16.5, percent: 60 },
    };
    const rows = [...progressOf((await read()).activities), { ...row, code: 'NEW' }].map((old) => ({
      ...old,
      ...progress[old.code as keyof typeof progress],
    }));
    expect(await sendProgress(p6.connection, '1', rows)).toEqual({ updated: 2, skipped: ['NEW'] });
    expect(p6.progress()).toEqual([
      {
        Id: 'A1000',
        ObjectId: 1000,
        ActualStartDate: '2026-03-10T08:00:00',
        ActualFinishDate: '2026-03-10T17:00:00',
        RemainingDuration: 0,
        PhysicalPercentComplete: 1,
      },
      { Id: 'A1010', ObjectId: 1001, ActualStartDate: '2026-03-10T08:00:00', RemainingDuration: 16.5 },
    ]);
    expect((await read()).activities.map(({ status }) => status)).toEqual(['complete', 'in-progress', 'complete']);
    expect(await sendProgress(p6.connection, '1', rows)).toEqual({ updated: 0, skipped: ['NEW'] });
  });

  test('comes back without the data date of here, which stays until P6 has scheduled', async () => {
    const p6 = await begin(exampleTables);
    const read = async () => JSON.parse(gunzipSync((await p6Import(p6.connection, '1')).packed).toString()) as Schedule;
    const open = await read();
    const done = { status: 'complete', percentComplete: 100, remainingDurationHours: 0 } as const;
    const activities = open.activities.map((activity) =>
      activity.code === 'A1000'
        ? { ...activity, ...done, actualStart: dayOne, actualFinish: dayOne + hourMs }
        : activity,
    );
    const here = { ...open, activities, dataDate: dayOne + 24 * hourMs };
    expect(withCarriedOver(here, await read()).dataDate).toBe(open.dataDate);
    await sendProgress(p6.connection, '1', progressOf(activities));
    const updated = withCarriedOver(here, await read());
    expect(updated.dataDate).toBe(here.dataDate);
    expect(withCarriedOver(updated, await read()).dataDate).toBe(here.dataDate);
    expect(withCarriedOver(updated, { ...(await read()), dataDate: dayOne }).dataDate).toBe(dayOne);
  });

  test('tells how much has arrived when P6 refuses a part, and goes on from there', async () => {
    const TASK = Array.from({ length: 250 }, (_, index) => ({
      task_id: String(index + 1),
      proj_id: '1',
      task_code: `A${index}`,
      task_name: '',
      remain_drtn_hr_cnt: '40',
    }));
    const p6 = await begin({ ...exampleTables, TASK }, { refusedBatch: 2 });
    const rows = TASK.map(({ task_code }) => ({ ...row, code: task_code, actualStart: dayOne }));
    await expect(sendProgress(p6.connection, '1', rows)).rejects.toThrow(
      'P6 has taken the progress of 100 of 250 activities. P6 refuses to take progress: error 500 (Activity is locked).',
    );
    expect(p6.requests.at(-1)).toBe('POST /logout');
    expect(await sendProgress(p6.connection, '1', rows)).toEqual({ updated: 150, skipped: [] });
  });
});

describe('a request', () => {
  const connectionTo = (url: URL) =>
    ({ id: 'c', name: 'P6', kind: 'eppm', url: String(url), user: 'a', password: 'b' }) as const;

  test.each(['in place of an answer', 'in the middle of one'])('waits for no silence %s', async (when) => {
    patience.signInMs = 200;
    const url = await serve((_, response) => void (when.includes('middle') && response.write('tr')));
    await expect(p6Projects(connectionTo(url))).rejects.toThrow(`${url.host} does not answer in time.`);
  });

  test('does not take a web page for progress that has arrived', async () => {
    const p6 = await serve((request, response) => {
      const isSignIn = request.url!.startsWith('/login');
      response.end(isSignIn ? 'true' : '<!DOCTYPE html><title>Portal</title>');
    });
    await expect(sendProgress(connectionTo(p6), '1', [])).rejects.toThrow('There is no REST interface of P6');
  });

  test('takes the sign-in to no other server', async () => {
    const heard: unknown[] = [];
    const other = await serve((request, response) => {
      heard.push(request.headers);
      response.end();
    });
    const url = await serve((_, response) => void response.writeHead(307, { Location: `${other}login?key=7` }).end());
    await expect(p6Projects(connectionTo(url))).rejects.toThrow(`refers to ${other}login instead of answering.`);
    expect(heard).toEqual([]);
  });
});
