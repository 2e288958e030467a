/*
 * Runs report schedules from end to end, against servers on a test database and a mailbox that
 * collects what they send. Before a test, project p, dashboard d and schedule s are stored afresh
 * and the mailbox is replaced; the servers, the database and the audit log live on through the
 * whole group. Most tests spoil or change something, run the report, and then look at the mails,
 * the listed runs and the next time of the schedule. The last test closes the shared servers, so a
 * test that needs them has to stand before it.
 */
import { Workbook } from 'exceljs';
import { afterAll, beforeAll, beforeEach, describe, expect, it, vi } from 'vitest';
import { minuteMs } from '../../src/basics/time';
import { newReportSchedule, type ReportSchedule } from '../../src/core/reports/report-schedule';
import { reportDay } from '../../src/core/reports/texts';
import type { Widget } from '../../src/core/reports/widget';
import { at, exampleBaseline, exampleProject } from '../../src/core/schedule/example-project.fixture';
import { projectNamed } from '../../src/storage/contract.fixture';
import { type ServerBackend, serverBackend } from '../../src/storage/server-backend';
import { testDatabases } from '../database/database.fixture';
import { openEmbedded } from '../database/embedded';
import { migrate } from '../database/migrations';
import { openPostgres } from '../database/postgres';
import { type Mailbox, openMailbox } from '../mail/mailbox.fixture';
import type { RunningServer } from '../server';
import { addAccount, type TestSite, testSite } from '../server.fixture';
import { beginRun } from './runs';
import { sendDueReports, sendReport } from './send-report';

// Printing is tested in a browser; here there is none.
vi.mock(import('../../scripts/chromium.mjs'), () => ({ findChromium: () => null }));
// Together with the mock above, this leaves the server no browser, so a real PDF report fails with
// the advice to install Chromium.
vi.stubEnv('PLAYWRIGHT_BROWSERS_PATH', '/none');

/**
 * Puts a sealed password in the mail settings that the server's key cannot open. The value goes
 * through jsonb because jsonb_set does not take plain json.
 */
const sealedElsewhere = `update settings set value = jsonb_set(value::jsonb, '{sealedPassword}', '"a.b.c"')::json where name = 'smtp'`;

describe.each(testDatabases)('reports by mail, with %s', (_, databaseUrl) => {
  let site: TestSite;
  /** Several share a PostgreSQL. */
  let servers: RunningServer[];
  let backend: ServerBackend;
  let mailbox: Mailbox;

  beforeAll(async () => {
    site = await testSite(databaseUrl);
    servers = [await site.start()];
    // Two servers on one PostgreSQL compete for the same due report. Without a database URL there
    // is a single one.
    if (databaseUrl) servers.push(await site.start());
    const { token } = await addAccount(servers[0].services.database, 'ann', 'admin');
    backend = serverBackend(servers[0].url, token, null);
  }, 180_000);
  afterAll(() => site.remove());

  // Goes past the API, for states that it does not offer, such as a time that has already come.
  const sql = (statement: string, ...values: unknown[]) => servers[0].services.database.query(statement, values);

  beforeEach(async () => {
    // Later tests expect no runs of earlier ones, so they count on schedules and runs going with
    // their dashboards. The audit log is not emptied.
    for (const table of ['projects', 'dashboards']) await sql(`delete from ${table}`);
    mailbox = await openMailbox();
    // Points the server at the new mailbox and also undoes what the test before did to the mail
    // settings.
    await backend.setSmtp(mailbox.account);
    await backend.saveProject('p', projectNamed('P'));
    await save();
    // Vitest calls the returned function after the test.
    return mailbox.close;
  });

  const report = { ...newReportSchedule('d'), id: 's', projectId: 'p', to: ['bob@site.example'] };

  // The ids stay the same, so a second call within a test edits the stored dashboard and schedule.
  // The format is xlsx unless a test says otherwise, as a PDF needs a browser.
  async function save(special: Partial<ReportSchedule> = {}, widgets: Widget[] = []): Promise<void> {
    const slices = [{ dimension: 'code:Area', values: ['North'] }];
    await backend.saveDashboard({
      id: 'd',
      name: 'Weekly',
      projectId: null,
      baselineId: 'b',
      slices,
      widgets,
      updatedAt: '',
    });
    // Comes after the dashboard, because a schedule is refused when its dashboard is not stored.
    await backend.saveSchedule({ ...report, formats: ['xlsx'], ...special });
  }

  it('bring the figures of the dashboard as a workbook, under its baseline and slicers', async () => {
    // Its id is the baselineId of the dashboard, and its finish for A, 6 March, is the date
    // expected in the workbook below.
    const baselines = [exampleBaseline({ A: [at('2026-03-02'), at('2026-03-06')] }, { id: 'b' })];
    // The dashboard is sliced to North, so B must not appear among the activities.
    const activities = { A: { codes: { Area: 'North' } }, B: { codes: { Area: 'South' } } };
    // The name holds a literal {date}, which has to reach the subject unfilled.
    const schedule = exampleProject(activities, [], { projectName: 'Quay {date}', baselines });
    await backend.saveProject('p', { ...projectNamed('P'), schedule });
    await backend.saveProject('other', projectNamed('OTHER'));
    // Without a schedule it yields no portfolio line, and the others must still get theirs.
    await backend.saveProject('empty', { ...projectNamed('EMPTY'), schedule: null });
    // 1439 is the largest offset that a schedule may have. A run at 10:00 UTC is then dated by
    // 09:59 of the next day.
    await save(
      { cc: ['eve@site.example'], subject: '{project}, {date}', body: 'As of {datadate}', utcOffsetMinutes: 1439 },
      [{ id: 'w', kind: 'portfolio', title: '', w: 12, h: 2 }],
    );
    expect(await backend.runScheduleNow('s')).toEqual({ status: 'sent', message: 'Sent to 2 recipients.' });

    const [run] = await backend.listRuns();
    const [{ recipients, subject, text, attachments }] = mailbox.mails;
    expect(recipients).toEqual(['bob@site.example', 'eve@site.example']);
    // Reckoned from the recorded start of the run, so midnight passing during the test does no
    // harm.
    const tomorrow = reportDay(Date.parse(run.at) + 1439 * minuteMs);
    const facts = 'Filter: Area = North · Baseline: Tender';
    expect([subject, text?.trim()]).toEqual([`EX – Quay {date}, ${tomorrow}`, `As of 09-Mar-26\n\n${facts}`]);
    expect(attachments.map(({ filename }) => filename)).toEqual(['EX_Weekly.xlsx']);

    const workbook = new Workbook();
    await workbook.xlsx.load(attachments[0].content.buffer as ArrayBuffer);
    // Reads cells by the title of their column. ExcelJS counts rows and cells from 1, so the empty
    // first entry is cut off the rows, while head and row keep the same shift and their indexes
    // match.
    const columns = (sheet: string, ...titles: string[]) => {
      const [head, ...rows] = workbook.getWorksheet(sheet)!.getSheetValues().slice(1) as unknown[][];
      return rows.map((row) => titles.map((title) => row[head.indexOf(title)]));
    };
    expect(columns('All Activities', 'Activity ID', 'Baseline Finish')).toEqual([['A', new Date('2026-03-06')]]);
    expect(columns('Portfolio', 'Project')).toEqual([['EX'], ['OTHER']]);
  });

  it('are sent once when their time has come, by however many servers and after however long a stop', async () => {
    await sql("update schedules set next_run_at = now() - interval '30 days'");
    const never = new AbortController().signal;
    // Asks each server twice at once. beginDueRun locks the schedule and moves its next time
    // ahead, so a single call gets the run.
    await Promise.all([...servers, ...servers].map(({ services }) => sendDueReports(services, never)));
    // The list holds ended runs only, so a first entry means that the sending is over.
    await vi.waitUntil(async () => (await backend.listRuns('s')).length > 0, 20_000);

    expect(mailbox.mails).toHaveLength(1);
    const [{ lastRunAt, nextRunAt }] = await backend.listSchedules();
    const [run] = await backend.listRuns('s');
    expect(run).toMatchObject({ at: lastRunAt, status: 'sent' });
    // The next time is reckoned from now, not from the 30 days that were passed over.
    expect(Date.parse(nextRunAt!)).toBeGreaterThan(Date.now());
    const entries = await sql(
      "select actor, target, detail from audit_entries where action = 'report.run' order by seq",
    );
    // The last entry is taken because the log still holds those of earlier tests.
    expect(entries.at(-1)).toMatchObject({ actor: 'server', target: report.name });
    const detail = JSON.parse(Object(entries.at(-1)).detail);
    expect(detail).toMatchObject({ to: report.to, status: 'sent', project: 'P – P works' });
  });

  /** Has the report fall due. The result is how many minutes later it is sent next, which is days for the usual time. */
  async function minutesToNext(): Promise<number> {
    // Counted first, so that the wait below ends with the new run and not with an older one.
    const before = (await backend.listRuns('s')).length;
    await sql('update schedules set next_run_at = now()');
    await sendDueReports(servers[0].services, new AbortController().signal);
    await vi.waitUntil(async () => (await backend.listRuns('s')).length > before, 20_000);
    const [{ lastRunAt, nextRunAt }] = await backend.listSchedules();
    return (Date.parse(nextRunAt!) - Date.parse(lastRunAt!)) / minuteMs;
  }

  // A weekday three days ahead keeps the usual time well apart from a retry after minutes: on a
  // Wednesday (3 + 3) % 7 is 6, on a Friday (5 + 3) % 7 is 1.
  const inDays = { weekdays: [(new Date().getUTCDay() + 3) % 7] };
  // Nothing is expected to listen on port 1, so the sending fails before a recipient has got the
  // mail.
  const stopMailServer = () => backend.setSmtp({ ...mailbox.account, port: 1 });

  it('are sent soon after the mail server has failed, once, whoever was quicker and whatever was corrected', async () => {
    await save(inDays);
    await stopMailServer();
    // The precision of 0 allows half a minute either way.
    expect(await minutesToNext()).toBeCloseTo(15, 0);
    await save({ ...inDays, cc: ['eve@site.example'] });
    expect(await minutesToNext()).toBeCloseTo(15, 0);
    await backend.setSmtp(mailbox.account);
    // A run by hand settles the owed report too: planOwed clears owed_since and goes back to the
    // usual time.
    await backend.runScheduleNow('s');
    const [{ nextRunAt }] = await backend.listSchedules();
    expect(Date.parse(nextRunAt!)).toBeGreaterThan(Date.now() + 60 * minuteMs);
    // Just one mail, to the corrected recipients; the two failed tries reached nobody.
    expect(mailbox.mails.map(({ recipients }) => recipients)).toEqual([['bob@site.example', 'eve@site.example']]);
  });

  // Either somebody has or may have the report, so that a retry could bring it twice, or the
  // failure is not a passing one of the mail server, or the retries have gone on for too long.
  it.each<[string, () => unknown]>([
    ['somebody has got it', () => mailbox.refused.push('eve@site.example')],
    ['the mail server may have taken it', () => Object.assign(mailbox, { hangsUp: true })],
    ['the password is wrong', () => backend.setSmtp({ ...mailbox.account, password: 'old' })],
    ['its project is gone', () => backend.deleteProject('p')],
    [
      'it has failed for hours',
      () => stopMailServer().then(() => sql("update schedules set owed_since = now() - interval '5 hours'")),
    ],
  ])('wait for their usual time when %s', async (_title, spoil) => {
    // The second address lets one case refuse eve while bob still gets the mail.
    await save({ ...inDays, cc: ['eve@site.example'] });
    await spoil();
    expect(await minutesToNext()).toBeGreaterThan(60);
    expect(await backend.listRuns('s')).toMatchObject([{ status: 'failed' }]);
  });

  it('keep the project that their dashboard had when the server was updated', async () => {
    const { database } = servers[0].services;
    const [kept, unknown] = ['p', null].map((projectId) => ({ id: `of ${projectId}`, projectId }));
    for (const { id, projectId } of [kept, unknown]) {
      // JSON writes the null character and the half surrogate as escapes that PostgreSQL's jsonb
      // rejects. The migration has to cope with such a name.
      await backend.saveDashboard({ id, name: '\0 \ud83d \\u', projectId, widgets: [], updatedAt: '' });
      await backend.saveSchedule({
        ...report,
        formats: ['xlsx'],
        id,
        dashboardId: id,
        name: '"projectId":null',
        projectId: 'x',
      });
    }
    // Takes the project from the two schedules made here. Schedule s has p and stays as it is.
    await sql(`update schedules set schedule = replace(schedule::text, '"projectId":"x"', '"projectId":null')::json`);
    // Dropping the column and the record of migration 13 makes migrate carry it out again on these
    // rows.
    await sql('alter table schedules drop owed_since');
    await sql('delete from vantrel_migrations where number = 13');
    await migrate(database);
    // The dashboard moves to a project that is not stored. If the schedule followed it, the run
    // below would fail.
    await backend.saveDashboard({ id: kept.id, name: '', projectId: 'other', widgets: [], updatedAt: '' });
    const schedules = await backend.listSchedules();
    // Sorted by id: "of null", "of p", "s". The name that looks like the replaced text has to
    // survive.
    expect(schedules).toMatchObject([{ ...unknown, name: '"projectId":null' }, kept, { id: 's', projectId: 'p' }]);
    expect(await backend.runScheduleNow(kept.id)).toMatchObject({ status: 'sent' });
    expect(await backend.runScheduleNow(unknown.id)).toMatchObject({ message: expect.stringContaining('no project') });
  });

  it('tell why they were not sent', async () => {
    mailbox.refused = report.to;
    const failures = [await backend.runScheduleNow('s')];
    await save({ formats: ['pdf'] });
    failures.push(await backend.runScheduleNow('s'));
    await backend.deleteProject('p');
    // The format is still pdf, yet the project is the reason given, since it is looked up before
    // the printing.
    failures.push(await backend.runScheduleNow('s'));
    expect(failures.map(({ message }) => message)).toEqual([
      expect.stringContaining('No such mailbox'),
      expect.stringContaining('Install Chromium'),
      expect.stringContaining('no longer on the server'),
    ]);
    // Runs are listed newest first, hence the reversed order.
    expect(await backend.listRuns('s')).toMatchObject(failures.toReversed());
  });

  it.each<[string, () => Promise<unknown>, string]>([
    ['no mail account', () => sql("delete from settings where name = 'smtp'"), 'No mail account'],
    ['a password of another key', () => sql(sealedElsewhere), 'is not stored'],
    ['a wrong address', () => save({ to: ['bob'], formats: ['pdf'] }), 'not an email address: bob'],
    ['no address', () => save({ to: [], formats: ['pdf'] }), 'no recipient'],
  ])('with %s are not even printed', async (_title, spoil, reason) => {
    // With a PDF asked for, printing would show whether the checks came too late.
    await save({ formats: ['pdf'] });
    await spoil();
    const { services } = servers[0];
    const print = vi.fn(async () => Buffer.from('%PDF'));
    const run = { ...(await beginRun(services.database, 's')), isDue: false };
    const result = await sendReport({ ...services, printer: { ...services.printer, print } }, run, 'ann');
    expect(result).toEqual({ status: 'failed', message: expect.stringContaining(reason) });
    expect(print).not.toHaveBeenCalled();
  });

  it.each<[string, () => Promise<unknown>, string[]]>([
    ['goes to whom it names by then', () => save({ to: ['new@site.example'] }), ['new@site.example']],
    ['is not sent when it was switched off', () => save({ enabled: false }), []],
    ['is not sent when it was deleted', () => backend.deleteSchedule('s'), []],
  ])('a schedule that is changed while its report is made %s', async (_title, change, recipients) => {
    await save({ formats: ['pdf'] });
    const { services } = servers[0];
    // The first print makes the change, so it falls between the start of the run and the sending.
    // A further print would just return the file.
    const print = vi
      .fn(async () => Buffer.from('%PDF'))
      .mockImplementationOnce(async () => {
        await change();
        return Buffer.from('%PDF');
      });
    // It must count as due: scheduleOfRun lets a switched-off schedule pass when somebody has
    // asked for the report.
    const run = { ...(await beginRun(services.database, 's')), isDue: true };
    await sendReport({ ...services, printer: { ...services.printer, print } }, run, 'server');
    expect(mailbox.mails.flatMap((mail) => mail.recipients)).toEqual(recipients);
  });

  it('are not sent twice by a second press', async () => {
    // Left open on purpose. The second begin then finds a run under way and is refused.
    await beginRun(servers[0].services.database, 's');
    await expect(backend.runScheduleNow('s')).rejects.toThrow('being sent already');
    expect(await backend.listRuns()).toEqual([]);
  });

  it('are listed as failed when the server was killed in the middle, and not sent again by themselves', async () => {
    // The mail server does not answer, which holds the run open until the process is killed.
    mailbox.isSilent = true;
    for (const server of servers) await server.close();
    // A process of its own can be killed without ending the test run.
    const first = await site.startProcess(mailbox.environment);
    const { token } = backend;
    // The answer begins at once: making a report takes longer than a browser waits for a silent server.
    const answer = await fetch(`${first.url}/api/schedules/s/run`, {
      method: 'POST',
      headers: { Authorization: `Bearer ${token}` },
    });
    // SIGKILL leaves the server no chance to record how the run ended.
    await first.end('SIGKILL');
    await expect(answer.json()).rejects.toThrow();

    const { databaseUrl: url, dataFolder } = site.settings;
    const database = await (url ? openPostgres(url) : openEmbedded(dataFolder));
    // One second more than the silence of 30 seconds after which a run counts as abandoned,
    // without waiting for it.
    await database.query("update report_runs set alive_at = now() - interval '31 seconds' where status is null");
    await database.close();

    mailbox.isSilent = false;
    const second = serverBackend((await site.startProcess(mailbox.environment)).url, token, null);
    // The new server has to find the abandoned run and end it by itself.
    await vi.waitUntil(async () => (await second.listRuns()).length > 0, { timeout: 20_000 });
    expect(await second.listRuns()).toMatchObject([
      { status: 'failed', message: expect.stringContaining('ended while') },
    ]);
    expect(mailbox.mails).toEqual([]);
    // Once the old run is ended, the report can be asked for again.
    expect(await second.runScheduleNow('s')).toMatchObject({ status: 'sent' });
  });
});
