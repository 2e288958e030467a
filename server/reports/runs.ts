import { makeId } from '../../src/basics/ids';
import { nextTry, type ReportRun, type ReportRunResult, withNextRun } from '../../src/core/reports/report-schedule';
import { projectTitle } from '../../src/core/schedule/project-title';
import type { ProjectSummary } from '../../src/interchange/team/project-list';
import { record } from '../audit/audit-log';
import type { Database, Sql } from '../database/database';
import { Refusal } from '../refusal';
import type { Services } from '../services';
import { columns, type ScheduleRow, type SentSchedule, scheduleOf } from './schedules';

/** A report that is under way. As long as it is, nobody else sends the same. */
export interface Run {
  id: string;
  /** When it began. */
  at: Date;
  /** Whether its time had come. Otherwise somebody has asked for it. */
  isDue: boolean;
}

/** Servers go by the clock of the database, which they share. */
const silence = '30 seconds';

/** So many of a schedule are kept. */
const keptRuns = 20;
const longestList = 1000;

/** Begins the report that is due for longest. One that was due several times during a stop is sent once. */
export function beginDueRun(database: Database): Promise<Run | undefined> {
  return database.transaction(async (sql) => {
    const [due] = await sql.query<ScheduleRow & { now: Date }>(
      `select ${columns}, now() from schedules
       where next_run_at <= now()
         and not exists (select from report_runs where schedule_id = schedules.id and status is null)
       order by next_run_at limit 1 for update skip locked`,
    );
    if (!due) return undefined;
    const { nextRunAt } = withNextRun(scheduleOf(due), due.now.getTime());
    await sql.query('update schedules set next_run_at = $2, owed_since = coalesce(owed_since, now()) where id = $1', [
      due.id,
      nextRunAt,
    ]);
    return begin(sql, due.id, true);
  });
}

/** Begins a report that somebody has asked for. Its next time stays as it is. */
export function beginRun(database: Database, scheduleId: string): Promise<Run> {
  return database.transaction(async (sql) => {
    const [schedule] = await sql.query('select from schedules where id = $1 for update', [scheduleId]);
    if (!schedule) throw new Refusal(404, 'This schedule is no longer on the server.');
    const run = await begin(sql, scheduleId, false);
    if (!run) throw new Refusal(409, 'This report is being sent already.');
    return run;
  });
}

async function begin(sql: Sql, scheduleId: string, isDue: boolean): Promise<Run | undefined> {
  const [begun] = await sql.query<{ id: string; at: Date }>(
    'insert into report_runs (id, schedule_id) values ($1, $2) on conflict do nothing returning id, at',
    [makeId('run'), scheduleId],
  );
  if (!begun) return undefined;
  await sql.query('update schedules set last_run_at = now() where id = $1', [scheduleId]);
  return { ...begun, isDue };
}

/** What a run has to send, as the schedule stands now. Refuses when it is to be sent no more. */
export async function scheduleOfRun(sql: Sql, { id, isDue }: Run): Promise<SentSchedule> {
  const [found] = await sql.query<{ schedule: SentSchedule }>(
    `select schedule from schedules join report_runs on schedule_id = schedules.id
     where report_runs.id = $1 and status is null`,
    [id],
  );
  if (!found) throw new Refusal(410, 'The schedule was deleted before the report was sent.');
  if (isDue && !found.schedule.enabled) {
    throw new Refusal(410, 'The schedule was switched off before the report was sent.');
  }
  return found.schedule;
}

export async function keepAlive(sql: Sql, { id }: Run): Promise<void> {
  await sql.query('update report_runs set alive_at = now() where id = $1', [id]);
}

/**
 * Records how a run has ended, unless that is known already or its schedule is gone. Where the mail server has failed and
 * nobody has got the report, it is still owed if it was due.
 */
export async function endRun(
  { database, vault }: Services,
  id: string,
  actor: string,
  { status, message }: ReportRunResult,
  isOwed = false,
): Promise<void> {
  await database.transaction(async (sql) => {
    const [ended] = await sql.query<{ scheduleId: string; schedule: SentSchedule }>(
      `update report_runs set status = $2, message = $3 from schedules
       where report_runs.id = $1 and status is null and schedules.id = schedule_id
       returning schedule_id as "scheduleId", schedule`,
      [id, status, JSON.stringify(message)],
    );
    if (!ended) return;
    await sql.query(
      `delete from report_runs where schedule_id = $1
       and id not in (select id from report_runs where schedule_id = $1 order by at desc limit $2)`,
      [ended.scheduleId, keptRuns],
    );
    await planOwed(sql, ended.scheduleId, isOwed);
    const { name, projectId, to, cc } = ended.schedule;
    const detail = { status, project: await titleOf(sql, projectId), message, to, cc, id: ended.scheduleId };
    await record(sql, vault, { actor, action: 'report.run', target: name, detail });
  });
}

/**
 * Decides after a run when the schedule goes out next, if it had a report due. A run that somebody has asked for counts too:
 * nobody gets the same report twice.
 */
async function planOwed(sql: Sql, scheduleId: string, isOwed: boolean): Promise<void> {
  const [due] = await sql.query<ScheduleRow & { owedSince: Date; now: Date }>(
    `select ${columns}, owed_since as "owedSince", now() from schedules
     where id = $1 and owed_since is not null for update`,
    [scheduleId],
  );
  if (!due) return;
  const { owedSince, now } = due;
  const usual = withNextRun(scheduleOf(due), now.getTime()).nextRunAt;
  const next = isOwed ? nextTry(scheduleOf(due), owedSince.getTime(), now.getTime()) : usual;
  await sql.query('update schedules set next_run_at = $2, owed_since = $3 where id = $1', [
    scheduleId,
    next,
    next === usual ? null : owedSince,
  ]);
}

/** A project as the log names it: by its id alone where it is gone. */
async function titleOf(sql: Sql, projectId: string | null): Promise<string | null> {
  const [row] = await sql.query<{ summary: ProjectSummary }>('select summary from projects where id = $1', [projectId]);
  return row ? projectTitle({ projectCode: row.summary.code, projectName: row.summary.name }) : projectId;
}

/** Ends the runs of servers that have ended themselves. */
export async function endAbandonedRuns(services: Services): Promise<void> {
  const abandoned = await services.database.query<{ id: string }>(
    'select id from report_runs where status is null and alive_at < now() - $1::interval',
    [silence],
  );
  for (const { id } of abandoned) {
    await endRun(services, id, 'server', {
      status: 'failed',
      message: 'The server ended while it was at this report. If it has not arrived, send it again.',
    });
  }
}

/** The runs that have ended, of one schedule or of all, the newest first. */
export async function listRuns(sql: Sql, scheduleId: string | null): Promise<ReportRun[]> {
  const rows = await sql.query<Omit<ReportRun, 'at'> & { at: Date }>(
    `select id, schedule_id as "scheduleId", at, status, message from report_runs
     where status is not null and ($1::text is null or schedule_id = $1)
     order by at desc limit $2`,
    [scheduleId, longestList],
  );
  return rows.map((run) => ({ ...run, at: run.at.toISOString() }));
}
