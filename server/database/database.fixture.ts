import { randomBytes } from 'node:crypto';
import { existsSync } from 'node:fs';
import { cp, mkdtemp, rename, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join, resolve } from 'node:path';
import { PGlite } from '@electric-sql/pglite';
import { afterAll, beforeAll, describe } from 'vitest';
import type { Database } from './database';
import { openEmbedded } from './embedded';
import { migrate } from './migrations';
import { openPostgres } from './postgres';

/** A PostgreSQL in which tests may make schemas of their own. Without it, those that need one are skipped. */
export const testDatabaseUrl = process.env.VANTREL_TEST_DATABASE_URL;

/** The kinds of database that a server is tested with. Of those with an address, several servers can share one. */
export const testDatabases: [title: string, url?: string][] = [['the embedded database']];
if (testDatabaseUrl) testDatabases.push(['PostgreSQL', testDatabaseUrl]);

/** Runs tests that need no server on an empty database with all tables, of each kind that there is. */
export function describeOnDatabases(title: string, tests: (database: () => Database) => void): void {
  describe.each(testDatabases)(`${title}, in %s`, (_, url) => {
    let database: Database;
    let remove: () => Promise<unknown>;
    beforeAll(async () => {
      if (url) {
        const schema = await newSchema(url);
        database = await openPostgres(schema.url);
        remove = schema.drop;
      } else {
        const folder = await newDataFolder();
        database = await openEmbedded(folder);
        remove = () => rm(folder, { recursive: true });
      }
      await migrate(database);
    }, 180_000);
    afterAll(async () => {
      await database.close();
      await remove();
    });
    tests(() => database);
  });
}

/** A data folder with an empty database, as a server has it after its first start. Making one takes seconds, so it is copied. */
export async function newDataFolder(): Promise<string> {
  // Within the package, so that another version of it makes its own.
  const made = resolve('node_modules/@electric-sql/pglite/.empty-database');
  if (!existsSync(made)) {
    const draft = await mkdtemp(`${made}-`);
    await (await PGlite.create(draft)).close();
    // Another process may have been quicker.
    await rename(draft, made).catch(() => rm(draft, { recursive: true }));
  }
  const folder = await mkdtemp(join(tmpdir(), 'vantrel-test-'));
  await cp(made, join(folder, 'database'), { recursive: true });
  return folder;
}

export async function newSchema(postgresUrl: string) {
  const name = `vantrel_test_${randomBytes(6).toString('hex')}`;
  const database = await openPostgres(postgresUrl);
  await database.query(`create schema ${name}`);
  // With no other schema on its path, the server sees none of the tables that are there already.
  const url = new URL(postgresUrl);
  url.searchParams.set('options', `-c search_path=${name}`);
  return { url: url.href, drop: () => database.query(`drop schema ${name} cascade`).finally(database.close) };
}
