import { once } from 'node:events';
import { createServer, type RequestListener } from 'node:http';
import type { AddressInfo } from 'node:net';
import { afterEach, describe, expect, test } from 'vitest';
import { hourMs } from '../../../src/basics/time';
import type { Schedule } from '../../../src/core/schedule/schedule';
import { exampleTables } from '../../../src/interchange/xer/example-file.fixture';
import { readXerSchedule } from '../../../src/interchange/xer/read-schedule';
import { progressOf } from '../progress';
import { type StandInP6, standInP6 } from './eppm.fixture';
import { eppmSource } from './eppm-source';
import { httpAnswer } from './http';
import { sendProgress } from './send-progress';

const cleanUps: (() => unknown)[] = [];
afterEach(async () => {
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

const ownSchedule = readXerSchedule(exampleTables);

describe('projects', () => {
  test('are listed in pages of any size, and with numbers as texts', async () => {
    const p6 = await begin(exampleTables, { pageSize: 1, numbersAsTexts: true });
    expect(await eppmSource(p6.connection).listProjects()).toEqual([
      { objectId: 1, code: 'BRIDGE', name: 'River bridge', dataDate: '2026-03-09T08:00:00.000Z' },
      { objectId: 2, code: 'ROAD', name: 'Access road', dataDate: '2026-04-01T08:00:00.000Z' },
    ]);
  });

  test('are read as P6 exports them', async () => {
    const p6 = await begin(exampleTables);
    const { ERMHDR, ...tables } = await eppmSource(p6.connection).readProject('1');
    expect(readXerSchedule(tables).activities).toEqual(ownSchedule.activities);
    expect(Object.keys(tables)).toEqual(Object.keys(exampleTables));
    expect(p6.requests).toEqual(['POST /login', 'POST /export/exportXERProject', 'POST /logout']);
  });

  test('are put together from single records where P6 refuses to export them', async () => {
    const p6 = await begin(exampleTables, { mayExport: false, pageSize: 2, numbersAsTexts: true });
    const schedule = readXerSchedule(await eppmSource(p6.connection).readProject('1'));
    expect(carried(schedule)).toEqual(carried(ownSchedule));
  });

  test.each(['99', '99 :or: ObjectId:eq:1'])('that are not there end in a sentence: %s', async (objectId) => {
    const p6 = await begin(exampleTables);
    await expect(eppmSource(p6.connection).readProject(objectId)).rejects.toThrow('P6 has no such project any more.');
    expect(p6.requests.at(-1)).toBe('POST /logout');
  });
});

/** What the single records of a project tell of it. */
function carried({ activities, resources, calendars, assignments, ...schedule }: Schedule) {
  const { projectId, projectCode, projectName, dataDate, plannedStart, defaultCalendarId, relationships } = schedule;
  const assigned = new Set(assignments.map(({ resourceId }) => resourceId));
  return {
    ...{ projectId, projectCode, projectName, dataDate, plannedStart, defaultCalendarId, relationships },
    wbs: schedule.wbs.map(({ id, parentId, code, name, seq }) => ({ id, parentId, code, name, seq })),
    activities: activities.map(({ codes, userFields, steps, notebook, ...activity }) => activity),
    calendars: calendars.filter(({ id }) => id === defaultCalendarId),
    resources: resources
      .filter(({ id }) => assigned.has(id))
      .map(({ id, code, name, type }) => ({ id, code, name, type })),
    assignments: assignments
      .filter(({ resourceId }) => resourceId)
      .map(({ curveId, costAccountId, ...assignment }) => assignment),
  };
}

describe('the check of a connection', () => {
  const https = { https: true };
  // biome-ignore format: a table
  test.each([
    ['works', https, {}, 'The connection works.', ''],
    ['works by token', {}, { auth: 'bearer' }, 'The connection works.', '! certificate'],
    ['warns of missing privileges', { ...https, mayExport: false, mayUpdate: false }, {}, 'The connection works.', '! import ! update'],
    ['finds a wrong password', https, { password: 'open sesame' }, 'Sign-in: P6 does not accept this user name and password (Invalid login).', '✕ sign-in'],
    ['finds an old token', https, { auth: 'bearer', token: 'open sesame' }, 'Sign-in: P6 does not accept the token.', '✕ sign-in'],
    ['finds a wrong database', https, { database: 'PMDB2' }, 'Sign-in: P6 refuses the sign-in with error 500 (Unknown database).', '✕ sign-in'],
    ['needs the company certificate', https, { caCert: '' }, /^Certificate: The certificate of .* is not trusted here\.$/, '✕ certificate'],
    ['finds a damaged certificate', https, { caCert: '-----BEGIN' }, /^Certificate: The company certificate .* cannot be read\.$/, '✕ certificate'],
    ['finds a closed port', https, { url: 'https://user:open-sesame@127.0.0.1:9/p6ws' }, 'Address: Nothing answers at 127.0.0.1:9.', '✕ address'],
    ['needs an address', https, { url: 'p6.site.example' }, /^Address: .* no REST API address/, '✕ address'],
  ] as const)('%s', async (_, switches, changes, summary, problems) => {
    const p6 = await begin(exampleTables, switches);
    const connection = { ...p6.connection, ...changes };
    const report = await eppmSource(connection).check();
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
        return task.task_code === 'A1010' ? { ...task, complete_pct_type: 'CP_Drtn' } : task;
      }),
    });
    const read = async () => readXerSchedule(await eppmSource(p6.connection).readProject('1'));
    const progress = {
      A1000: { actualStart: dayOne, actualFinish: dayOne + 9 * hourMs, remainingHours: 0, percent: 100 },
      A1010: { actualStart: dayOne, actualFinish: null, remainingHours: 16.5, percent: 60 },
    };
    const rows = [...progressOf(await read()), { ...row, code: 'NEW' }].map((old) => ({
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
  const tooSlow = /does not answer in time/;

  test('waits for neither silence nor a trickle, but for as long as much arrives', async () => {
    const url = await serve((request, response) => {
      if (request.url === '/silence') return;
      const part = Buffer.alloc(request.url === '/trickle' ? 1 : 300_000);
      let left = 8;
      const timer = setInterval(() => (left-- ? response.write(part) : response.end()), 100);
      response.on('close', () => clearInterval(timer));
    });
    const ask = (path: string) => httpAnswer(new URL(path, url), { patience: 400 });
    await expect(ask('/silence')).rejects.toThrow(tooSlow);
    await expect(ask('/trickle')).rejects.toThrow(tooSlow);
    expect((await ask('/project')).body).toHaveLength(2_400_000);
  });

  test('waits for an export for as long as P6 answers other questions', async () => {
    const url = await serve((_, response) => void setTimeout(() => response.end('done'), 500));
    let questions = 0;
    const answer = (last: number) =>
      httpAnswer(url, {
        patience: 100,
        isAlive: async () => {
          if (++questions > last) throw new Error('Silence');
        },
      });
    expect(String((await answer(100)).body)).toBe('done');
    questions = 0;
    await expect(answer(2)).rejects.toThrow(tooSlow);
  });

  test('does not take a web page for progress that has arrived', async () => {
    const p6 = await serve((request, response) => {
      const isSignIn = request.url!.startsWith('/login');
      response.end(isSignIn ? 'true' : '<!DOCTYPE html><title>Portal</title>');
    });
    const connection = { id: 'c', name: 'P6', kind: 'eppm', url: String(p6), user: 'a', password: 'b' } as const;
    await expect(sendProgress(connection, '1', [])).rejects.toThrow('A web page answers at this address');
  });

  test('takes the sign-in to no other server', async () => {
    const heard: unknown[] = [];
    const other = await serve((request, response) => {
      heard.push(request.headers);
      response.end();
    });
    const url = await serve((_, response) => void response.writeHead(307, { Location: `${other}login?key=7` }).end());
    const connection = { id: 'c', name: 'P6', kind: 'eppm', url: String(url), user: 'a', password: 'b' } as const;
    await expect(eppmSource(connection).listProjects()).rejects.toThrow(
      `refers to ${other}login instead of answering.`,
    );
    expect(heard).toEqual([]);
  });
});
