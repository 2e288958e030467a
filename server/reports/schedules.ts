import { z } from 'zod';
import type { Dashboard } from '../../src/core/reports/dashboard/dashboard';
import { readDashboard } from '../../src/core/reports/dashboard/read-dashboard';
import { type ReportSchedule, withNextRun } from '../../src/core/reports/report-schedule';
import { type Deed, record } from '../audit/audit-log';
import type { Sql } from '../database/database';
import { anId, bodyOf, kilobyte } from '../http/body';
import type { Call, Route, SignedInCall } from '../http/route';
import { Refusal } from '../refusal';

export const scheduleRoutes: Route[] = [
  { method: 'GET', path: '/schedules', access: 'viewer', answer: listSchedules },
  { method: 'PUT', path: '/schedules/:id', access: 'planner', answer: saveSchedule },
  { method: 'DELETE', path: '/schedules/:id', access: 'planner', answer: deleteSchedule },
];

/** The times of the runs are the server's own: taken from a form that was open for long, they would send twice. */
export type SentSchedule = Omit<ReportSchedule, 'id' | 'lastRunAt' | 'nextRunAt'>;

const aSchedule: z.ZodType<SentSchedule> = z.object({
  name: z.string(),
  dashboardId: anId,
  projectId: anId.nullable().default(null),
  to: z.array(z.string()),
  cc: z.array(z.string()),
  subject: z.string(),
  body: z.string(),
  frequency: z.enum(['daily', 'weekly', 'monthly']),
  time: z.string().regex(/^(([01]?\d|2[0-3]):[0-5]\d)?$/, 'must be a time of day such as 08:00'),
  weekdays: z.array(z.int().min(0).max(6)).max(7),
  monthDay: z.int().min(-1).max(31),
  utcOffsetMinutes: z.int().gt(-1440).lt(1440),
  formats: z.array(z.enum(['pdf', 'xlsx'])),
  enabled: z.boolean(),
});

/** Everybody's list carries it, and each change writes its recipients into the log. */
const largestSchedule = 64 * kilobyte;

export interface ScheduleRow {
  id: string;
  schedule: SentSchedule;
  lastRunAt: Date | null;
  nextRunAt: Date | null;
}

export const columns = 'id, schedule, last_run_at as "lastRunAt", next_run_at as "nextRunAt"';

async function listSchedules({ database }: Call): Promise<ReportSchedule[]> {
  return (await database.query<ScheduleRow>(`select ${columns} from schedules order by id`)).map(scheduleOf);
}

async function saveSchedule({ database, vault, id, request, account }: SignedInCall): Promise<ReportSchedule> {
  const asked = await bodyOf(request, aSchedule, largestSchedule);
  return database.transaction(async (sql) => {
    // Pages of earlier builds leave it to the server to ask the dashboard.
    const projectId = asked.projectId ?? (await reportedDashboard(sql, asked))?.projectId ?? null;
    const sent = { ...asked, projectId };
    // By the clock that says when it is due. By another one, a report that has just been sent could be due once more.
    const [{ now }] = await sql.query<{ now: Date }>('select now()');
    const { nextRunAt } = withNextRun({ ...sent, id, lastRunAt: null, nextRunAt: null }, now.getTime());
    const [stored] = await sql.query<ScheduleRow>(
      `insert into schedules (id, dashboard_id, schedule, next_run_at)
       select $1, id, $3, $4 from dashboards where id = $2 for key share
       on conflict (id) do update
       set dashboard_id = excluded.dashboard_id, schedule = excluded.schedule,
         -- A report that is still owed is not put off by whoever corrects its recipients.
         next_run_at = case when schedules.owed_since is null or excluded.next_run_at is null then excluded.next_run_at
           else least(excluded.next_run_at, schedules.next_run_at) end,
         owed_since = case when excluded.next_run_at is not null then schedules.owed_since end
       returning ${columns}`,
      [id, sent.dashboardId, JSON.stringify(sent), nextRunAt],
    );
    if (!stored) throw new Refusal(404, 'The dashboard of this schedule is no longer on the server.');
    const { name, to, cc, enabled } = sent;
    const detail = { to, cc, enabled, id };
    await record(sql, vault, { actor: account.email, action: 'report.save', target: name, detail });
    return scheduleOf(stored);
  });
}

/** The dashboard of a schedule as it is stored; undefined where it is gone or cannot be read. */
export async function reportedDashboard(sql: Sql, { dashboardId }: SentSchedule): Promise<Dashboard | undefined> {
  const [row] = await sql.query<{ dashboard: unknown }>('select dashboard from dashboards where id = $1', [
    dashboardId,
  ]);
  return readDashboard(row?.dashboard);
}

async function deleteSchedule({ database, vault, id, account }: SignedInCall): Promise<void> {
  await database.transaction(async (sql) => {
    const [gone] = await deleteSchedules(sql, 'id', id);
    if (gone) await record(sql, vault, deletionOf(gone, account.email));
  });
}

export function deleteSchedules(sql: Sql, column: 'id' | 'dashboard_id', value: string): Promise<ScheduleRow[]> {
  return sql.query(`delete from schedules where ${column} = $1 returning ${columns}`, [value]);
}

/** The entry of the audit log for a schedule that is gone. */
export function deletionOf({ id, schedule }: ScheduleRow, actor: string): Deed {
  return { actor, action: 'report.delete', target: schedule.name, detail: { id } };
}

export function scheduleOf({ id, schedule, lastRunAt, nextRunAt }: ScheduleRow): ReportSchedule {
  return { id, ...schedule, lastRunAt: lastRunAt?.toISOString() ?? null, nextRunAt: nextRunAt?.toISOString() ?? null };
}
