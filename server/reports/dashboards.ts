/*
 * Serves stored dashboards over HTTP and keeps each as one JSON document in a database row. Reads
 * take no transaction: the list streams row by row through `sendJson`, while a single dashboard is
 * returned as a value. Saving and deleting run in a transaction together with their audit records,
 * so a change and its record stand or fall together.
 */
import { setImmediate as nextTurn } from 'node:timers/promises';
import { z } from 'zod';
import type { Dashboard } from '../../src/core/reports/dashboard/dashboard';
import { record } from '../audit/audit-log';
import type { Sql } from '../database/database';
import { bodyOf, megabyte } from '../http/body';
import type { Call, Route, SignedInCall } from '../http/route';
import { sendJson } from '../projects/transfer';
import { Refusal } from '../refusal';
import { deleteSchedules, deletionOf } from './schedules';

export const dashboardRoutes: Route[] = [
  { method: 'GET', path: '/dashboards', access: 'viewer', answer: listDashboards },
  { method: 'GET', path: '/dashboards/:id', access: 'viewer', answer: getDashboard },
  { method: 'PUT', path: '/dashboards/:id', access: 'planner', answer: saveDashboard },
  { method: 'DELETE', path: '/dashboards/:id', access: 'planner', answer: deleteDashboard },
];

/** What else it holds is the application's business, and is kept as it comes. */
const aDashboard = z.looseObject({ name: z.string(), widgets: z.array(z.looseObject({})) });

/** Its logo and its pictures are inside it. */
const largestDashboard = 20 * megabyte;

type Row = { dashboard: Dashboard };

async function listDashboards({ database, request }: Call): Promise<Response> {
  return sendJson(request, listText(database));
}

/** Each may hold pictures of megabytes, so one is read when the one before has been taken. */
async function* listText(sql: Sql): AsyncGenerator<string> {
  yield '[';
  // Each round asks for the smallest id above the last one sent, so rows that come or go meanwhile
  // shift nothing. The list is no snapshot, though: what is saved during it may or may not appear.
  for (let last = ''; ; ) {
    const [next] = await sql.query<{ id: string; text: string }>(
      'select id, dashboard::text as text from dashboards where id > $1 order by id limit 1',
      [last],
    );
    if (!next) break;
    // Only the first row goes without a comma: rows a and b give `[a,b]`, and an empty table gives
    // `[]`.
    yield last === '' ? next.text : `,${next.text}`;
    last = next.id;
    // The embedded database answers at once, and others would never have their turn.
    await nextTurn();
  }
  yield ']';
}

async function getDashboard({ database, id }: Call): Promise<Dashboard> {
  const [row] = await database.query<Row>('select dashboard from dashboards where id = $1', [id]);
  if (!row) throw new Refusal(404, 'There is no such dashboard on this server.');
  return row.dashboard;
}

async function saveDashboard({ database, vault, id, request, account }: SignedInCall): Promise<void> {
  const sent = await bodyOf(request, aDashboard, largestDashboard);
  // `id` and `updatedAt` come after the spread, so the path and the server's clock override what
  // the body says of them.
  const dashboard = JSON.stringify({ ...sent, id, updatedAt: new Date().toISOString() });
  await database.transaction(async (sql) => {
    // The last save wins: unlike projects, no version is compared.
    await sql.query(
      'insert into dashboards (id, dashboard) values ($1, $2) on conflict (id) do update set dashboard = excluded.dashboard',
      [id, dashboard],
    );
    await record(sql, vault, { actor: account.email, action: 'dashboard.save', target: sent.name, detail: { id } });
  });
}

/** Its schedules go with it. */
async function deleteDashboard({ database, vault, id, account }: SignedInCall): Promise<void> {
  await database.transaction(async (sql) => {
    const schedules = await deleteSchedules(sql, 'dashboard_id', id);
    const [gone] = await sql.query<Row>('delete from dashboards where id = $1 returning dashboard', [id]);
    // Deleting an unknown id succeeds silently and leaves no record.
    if (!gone) return;
    for (const schedule of schedules) await record(sql, vault, deletionOf(schedule, account.email));
    // The row is gone by now, so its name comes from what the delete returned.
    const target = gone.dashboard.name;
    await record(sql, vault, { actor: account.email, action: 'dashboard.delete', target, detail: { id } });
  });
}
