import { reasonOf } from '../log';
import type { Database, Sql } from './database';

/**
 * The steps that make the tables, each known by its number. One that has been released is never changed: add another.
 * Records are kept as `json`, which takes any text; `text` and `jsonb` refuse the character NUL.
 */
const migrations: Record<number, string[]> = {
  1: [
    `create table accounts (
      id text primary key,
      email text not null,
      email_key text not null unique,
      name text not null,
      role text not null check (role in ('admin', 'planner', 'viewer')),
      password_hash text not null
    )`,
    `create table sessions (
      token_hash text primary key,
      account_id text not null references accounts on delete cascade,
      used_at timestamptz not null default now()
    )`,
    `create table sign_in_attempts (
      email_hash text primary key,
      attempts integer not null default 1,
      last_at timestamptz not null default now()
    )`,
    `create table projects (
      id text primary key,
      version integer not null default 1,
      summary json not null,
      updated_at timestamptz not null default now(),
      updated_by text not null,
      packed bytea not null
    )`,
    // It is compressed already.
    'alter table projects alter packed set storage external',
    'create table dashboards (id text primary key, dashboard json not null)',
    `create table schedules (
      id text primary key,
      dashboard_id text not null references dashboards on delete cascade,
      schedule json not null,
      last_run_at timestamptz,
      next_run_at timestamptz
    )`,
  ],
  2: [
    'create table settings (name text primary key, value json not null)',
    `create table audit_entries (
      seq integer primary key,
      at timestamptz not null,
      actor text not null,
      action text not null,
      target text not null,
      detail text not null,
      hash text not null
    )`,
    'create index on audit_entries (action, seq)',
  ],
  3: [
    `create table report_runs (
      id text primary key,
      schedule_id text not null references schedules on delete cascade,
      at timestamptz not null default now(),
      alive_at timestamptz not null default now(),
      status text,
      message json
    )`,
    // A run has its status when it has ended. Until then, no other can begin.
    'create unique index report_runs_under_way on report_runs (schedule_id) where status is null',
  ],
  4: [
    `create table approvals (
      id text primary key,
      requester_id text not null,
      target text not null,
      requested_at timestamptz not null default now(),
      request json not null,
      status text not null default 'pending',
      claimed_until timestamptz,
      decision json,
      packed bytea
    )`,
    'alter table approvals alter packed set storage external',
  ],
  5: [
    `create table aisoc_delivery (
      id integer primary key check (id = 1),
      sent_seq integer not null default 0,
      sent integer not null default 0,
      last_sent_at timestamptz,
      failures integer not null default 0,
      last_error text,
      last_error_at timestamptz,
      due_at timestamptz not null default now(),
      claimed_until timestamptz not null default '-infinity'
    )`,
    'insert into aisoc_delivery (id) values (1)',
  ],
  6: ['create table deleted_projects (id text primary key, version integer not null)'],
  7: [
    // The bytes of a packed project that can be left out where only figures are wanted. They count only in the version that
    // they are noted for: a server of the last release, which may still be running, notes none.
    'alter table projects add tables_from integer, add tables_length integer, add tables_version integer',
  ],
  8: [
    // When the page made the stored version, as the project itself says. It counts in the version that it is noted for.
    'alter table projects add saved_at text, add saved_at_version integer',
  ],
  9: [
    // A project can be understood without those bytes only if the limits of all its resources were read from them. They count
    // in the version that is noted here: a server of the last release goes on noting "tables_version".
    'alter table projects add limits_version integer',
  ],
  10: [
    // The same, if the names of its code types are also those of today. The last release notes "limits_version".
    'alter table projects add names_version integer',
  ],
  11: [
    // The same, if what scheduling goes by and works out was also read from them. The last release notes "names_version".
    'alter table projects add runs_version integer',
  ],
  12: [
    // What Primavera P6 has been told of a project, part by part. The origin stands for the import that it goes back to.
    `create table sent_progress (
      number serial primary key,
      origin text not null,
      sender text not null,
      progress json not null
    )`,
    'create index on sent_progress (origin, number)',
  ],
  13: [
    // Those that had none of their own keep what their dashboard reports on now, where that names a project. The texts are
    // changed as such: functions for JSON refuse a record that has the character NUL or half a character anywhere.
    `update schedules set schedule = replace(schedule::text, '"projectId":null', '"projectId":' || project)::json
     from (
       select id, (replace(dashboard::text, '\\u', '\\n')::json -> 'projectId')::text as project from dashboards
     ) as reporting
     where reporting.id = dashboard_id and project like '"_%"'`,
    // Since when a report has been due that nobody has got yet, because the mail server fails.
    'alter table schedules add owed_since timestamptz',
  ],
};

/** Any number will do that other programs in the same database do not lock. */
const migrationLock = 0x56344453;

/** The one that makes the audit log. */
const stepOfLog = 2;

/**
 * Takes the steps that a database has not had, all or none. Of servers that start at once, one does and the others wait.
 * Tells whether the audit log is new.
 */
export async function migrate(database: Database): Promise<boolean> {
  return database.transaction(takeMissingSteps).catch((error) => {
    throw new Error(`Cannot prepare the database (${reasonOf(error)}).`);
  });
}

async function takeMissingSteps(sql: Sql): Promise<boolean> {
  await sql.query('select pg_advisory_xact_lock($1)', [migrationLock]);
  await sql.query('create table if not exists vantrel_migrations (number integer primary key)');
  const taken = (await sql.query<{ number: number }>('select number from vantrel_migrations')).map((row) => row.number);
  if (taken.some((number) => !(number in migrations))) throw new Error('a newer Vantrel Server has changed it');

  for (const [number, statements] of Object.entries(migrations)) {
    if (taken.includes(Number(number))) continue;
    for (const statement of statements) await sql.query(statement);
    await sql.query('insert into vantrel_migrations values ($1)', [Number(number)]);
  }
  return taken.every((number) => number < stepOfLog);
}
