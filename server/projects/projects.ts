import { compareText } from '../../src/basics/texts';
import type { ProjectListEntry, ProjectSummary } from '../../src/interchange/team/project-list';
import { record } from '../audit/audit-log';
import type { Sql } from '../database/database';
import { type Call, queryOf, type Route, type SignedInCall } from '../http/route';
import { Refusal } from '../refusal';
import type { Services } from '../services';
import { receiveProject, sendProject } from './transfer';
import { noTables } from './upload';

/** Projects with their versions. */
export const projectRoutes: Route[] = [
  { method: 'GET', path: '/projects', access: 'viewer', answer: listProjects },
  { method: 'GET', path: '/projects/:id', access: 'viewer', answer: getProject },
  { method: 'PUT', path: '/projects/:id', access: 'planner', answer: saveProject },
  { method: 'DELETE', path: '/projects/:id', access: 'planner', answer: deleteProject },
];

interface ListedRow {
  id: string;
  version: number;
  summary: ProjectSummary;
  updatedAt: Date;
  updatedBy: string;
}

const listed = 'id, version, summary, updated_at as "updatedAt", updated_by as "updatedBy"';

export async function listProjects({ database }: Services): Promise<ProjectListEntry[]> {
  const rows = await database.query<ListedRow>(`select ${listed} from projects order by id`);
  return rows
    .map(({ summary, updatedAt, ...row }) => ({ ...row, ...summary, updatedAt: updatedAt.toISOString() }))
    .sort((a, b) => compareText(a.code, b.code));
}

/** A project, on request without its XER tables, where it can be understood without. */
async function getProject({ database, id, request }: Call): Promise<Response> {
  const leavesOut = queryOf(request).get('without') === 'tables';
  const [stored] = await database.query<{ packed: Uint8Array; version: number }>(
    // The database reads no more of a value than the parts that are asked for.
    `select version, case when $2 and tables_length is not null and runs_version = version
       then substring(packed from 1 for tables_from) || $3 || substring(packed from tables_from + tables_length + 1)
       else packed end as packed
     from projects where id = $1`,
    [id, leavesOut, noTables],
  );
  if (!stored) throw new Refusal(404, 'There is no such project on this server.');
  return sendProject(request, stored.packed, stored.version);
}

async function saveProject({ database, vault, heavyWork, id, request, account }: SignedInCall) {
  const upload = await receiveProject(request, heavyWork);
  const { packed, tables, summary, savedAt, expectedVersion, expectedSavedAt } = upload;
  return database.transaction(async (sql) => {
    // Test and write are one statement, so of any number of saves from one version exactly one wins.
    const [saved] = await sql.query<{ version: number }>(
      `insert into projects as stored
         (id, summary, updated_by, packed, tables_from, tables_length, runs_version, saved_at, saved_at_version)
       values ($1, $2, $3, $4, $6, $7, 1, $8, 1)
       on conflict (id) do update
       set version = stored.version + 1, summary = excluded.summary, packed = excluded.packed,
           tables_from = excluded.tables_from, tables_length = excluded.tables_length, runs_version = stored.version + 1,
           saved_at = excluded.saved_at, saved_at_version = stored.version + 1,
           updated_at = now(), updated_by = excluded.updated_by
       where $5::integer is null or stored.version = $5 and ($9::text is null
         or stored.saved_at is null or stored.saved_at_version <> stored.version or stored.saved_at = $9)
       returning version`,
      [
        ...[id, JSON.stringify(summary), account.email, packed, expectedVersion],
        ...[tables?.from, tables?.length, savedAt, expectedSavedAt],
      ],
    );
    if (saved) {
      if (saved.version === 1) saved.version = await countedOn(sql, id);
      await record(sql, vault, {
        actor: account.email,
        action: 'project.save',
        target: summary.code,
        detail: { version: saved.version, id },
      });
      return saved;
    }
    // The statement has locked the row, so this is the one that it met.
    const [met] = await sql.query<ListedRow>(`select ${listed} from projects where id = $1`, [id]);
    throw new Refusal(409, whoWasFirst(met, account.email, expectedVersion), { version: met.version });
  });
}

/** The version of a project that is new, or was deleted: whoever still holds it from before must be stopped. */
async function countedOn(sql: Sql, id: string): Promise<number> {
  // A statement of its own also sees a deletion that the save has waited for.
  const [again] = await sql.query<{ version: number }>(
    `update projects set
       version = deleted.version + 1, runs_version = deleted.version + 1, saved_at_version = deleted.version + 1
     from deleted_projects as deleted
     where projects.id = $1 and deleted.id = $1
     returning projects.version`,
    [id],
  );
  return again?.version ?? 1;
}

function whoWasFirst(
  { summary, version, updatedBy }: ListedRow,
  email: string,
  expectedVersion: number | null,
): string {
  const what = `${summary.code} (version ${version})`;
  // The numbers only go up, until a backup is put back.
  if (expectedVersion !== null && version <= expectedVersion) {
    const who = updatedBy === email ? 'You' : updatedBy;
    return `${who} saved ${what}, which is not the version that you opened: the server was set back to a backup.`;
  }
  if (updatedBy !== email) return `${updatedBy} saved ${what} after you opened it.`;
  const saves = version - (expectedVersion ?? 0);
  // The work of a colleague may lie under one's own last save, such as a move in the Projects window.
  if (saves > 1) return `${what} was saved ${saves} times after you opened it, the last time by you.`;
  return `You saved ${what} in another window, or by a save whose answer did not arrive.`;
}

async function deleteProject({ database, vault, id, account }: SignedInCall): Promise<void> {
  await database.transaction(async (sql) => {
    const [gone] = await sql.query<ListedRow>(`delete from projects where id = $1 returning ${listed}`, [id]);
    if (!gone) return;
    await sql.query(
      'insert into deleted_projects values ($1, $2) on conflict (id) do update set version = excluded.version',
      [id, gone.version],
    );
    await record(sql, vault, {
      actor: account.email,
      action: 'project.delete',
      target: gone.summary.code,
      detail: { version: gone.version, id },
    });
  });
}
